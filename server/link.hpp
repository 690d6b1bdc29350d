// A link is what players connect to: the gateway, matchmaking, the hub. Each is a file that registers a class; every
// server has one of each:
//   struct HubLink : Link { ... };     static const bool registered = link<HubLink>("hub");
// Whatever comes or goes passes the switches first (server/switches.hpp), so a link needs to say what its frames are.
#pragma once
#include <algorithm>
#include <deque>
#include <functional>
#include <iterator>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/net.hpp"
#include "engine/runtime/time.hpp"
#include "engine/storage/json.hpp"

namespace server {

class Link;
class Server;

// One player's connection to a link. It lives until `Link::ended` has returned.
class Line {
 public:
  Line(Link& link, net::Link wire);
  int account = 0;                                        // his number, as soon as the link knows it
  const std::string& here() const { return wire_.here; }  // the address under which he reached the server
  const std::string& peer() const { return wire_.peer; }  // his own
  const std::string& key() const { return wire_.key; }    // that he has shown
  void send(net::Bytes frame);
  void close() { closing_ = true; }  // what was sent before still leaves

 private:
  friend class Link;
  Link& link_;
  struct Due {
    rt::Real at;
    std::function<void()> work;
  };
  net::Link wire_;
  std::deque<net::Bytes> unheard_;  // everybody is heard in turn
  std::size_t unheard_bytes_ = 0;
  rt::Real heard_at_{0};            // last
  std::deque<Due> coming_, going_;  // held up by a switch
  bool closing_ = false, gone_ = false, over_ = false;
};

// What orders and `show` call a frame, and whose it is.
struct Label {
  std::string message = {};                // "7"; in the other direction it has another name: "OnJoin"
  int account = 0;                         // 0: the line's
  std::function<std::string()> text = {};  // as JSON, for who watches; only as long as the frame is there
  bool vital = false;                      // no storm touches it: the result of a match
};
enum class Way { comes, goes };

class Link {
 public:
  explicit Link(Server& server) : server(server) {}
  virtual ~Link() = default;
  Server& server;
  std::string name;

  // Begins to listen on this address, on all of the link's ports. `welcome` takes each connection.
  using Listeners = std::vector<std::unique_ptr<net::Listener>>;
  virtual Listeners listen(const std::string& address) = 0;

  virtual void opened(Line&) {}
  virtual void frame(Line& from, const net::Bytes& bytes) = 0;
  virtual void ended(Line&) {}
  virtual void step() {}                       // once a frame of the server's clock
  virtual bool busy() const { return false; }  // the server mustn't go now
  virtual std::string state() { return {}; }   // searches, rooms: a line each, for the order `state`
  virtual Label label(const Line& line, const net::Bytes& bytes, Way way) = 0;

  // What the switches put in place of a frame. A frame that came was asked: they give its answer. One that goes is
  // replaced. No bytes: such a frame can't be had.
  virtual net::Bytes refusal(const Line&, const net::Bytes&, Way) { return {}; }
  virtual net::Bytes instead(const Line&, const net::Bytes&, Way, const rt::Json& content) {
    return (void)content, net::Bytes();
  }
  virtual std::vector<net::Bytes> pieces(const net::Bytes& bytes) { return {bytes}; }  // `split`
  virtual net::Bytes compose(const Line&, const std::string& message, const rt::Json&) {
    return (void)message, net::Bytes();
  }  // `send`
  virtual bool keeps_order() const { return true; }  // a frame that is held up holds up those behind it

  // ---- the frame's own side
  using Lines = std::vector<std::unique_ptr<Line>>;
  const Lines& lines() const { return lines_; }
  void add(Listeners more) { std::ranges::move(more, std::back_inserter(listeners_)); }
  std::set<int> open_ports() const;
  void run();                             // what is due
  void cut(int account, double seconds);  // 0: everybody. He is refused so long.
  void freeze(double seconds);
  int say(int account, const std::string& message, const rt::Json& content);  // to how many of his lines

 protected:
  net::Accept welcome();
  double frozen() const;  // so many seconds yet

 private:
  friend class Line;
  struct Cut {
    int account;
    rt::Real until;
  };
  void make_room();
  void keep_memory();
  void arrive(Line& line, net::Bytes bytes);
  void hear(Line& line);
  void pass(Line& line, Way way, net::Bytes bytes);
  void deliver(Line& line, Way way, double seconds, net::Bytes bytes);
  void hold(Line& line, Way way, double seconds, std::function<void()> work);
  void end(Line& line);  // without a goodbye

  Lines lines_;
  Listeners listeners_;
  std::vector<Cut> cuts_;
  rt::Real frozen_until_{0};
};

bool register_link(std::string name, std::function<std::unique_ptr<Link>(Server&)> make);
template <class L>
bool link(std::string name) {
  return register_link(std::move(name), [](Server& server) { return std::make_unique<L>(server); });
}

}  // namespace server
