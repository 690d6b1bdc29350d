// A link is what players connect to: the gateway, matchmaking, the hub. Each is a file that registers a class, and
// every server has one of each:
//    struct HubLink : Link { ... };     static const bool registered = link<HubLink>("hub");
// All frames pass the switches first (server/switches.hpp), so a link must say what its frames are called.
#pragma once
#include <algorithm>
#include <deque>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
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
  int account = 0;                                        // the player's number, once the link knows it
  const std::string& here() const { return wire_.here; }  // the server's address, as the client called it
  const std::string& peer() const { return wire_.peer; }  // the client's address
  const std::string& key() const { return wire_.key; }    // that the client has shown
  bool is_another_users();  // whether the client is a program of another user of this machine
  void send(net::Bytes frame);
  void close() { closing_ = true; }  // after what is queued has been sent

 private:
  friend class Link;
  Link& link_;
  struct Due {
    rt::Real at;
    std::function<void()> work;
  };
  net::Link wire_;
  std::optional<bool> is_another_users_;  // not set: nobody has asked
  std::deque<net::Bytes> unheard_;        // all lines take turns
  std::size_t unheard_bytes_ = 0;
  rt::Real heard_at_{0};            // last time
  std::deque<Due> coming_, going_;  // delayed by a switch
  bool closing_ = false, gone_ = false, over_ = false;
};

// How orders and `show` name a frame, and whose it is.
struct Label {
  std::string message = {};                // "7"; in the other direction it has another name: "OnJoin"
  int account = 0;                         // 0: the line's
  std::function<std::string()> text = {};  // JSON for watchers; valid only while the frame exists
  bool vital = false;                      // a match's result: storms leave it alone
};
enum class Way { comes, goes };

class Link {
 public:
  explicit Link(Server& server) : server(server) {}
  virtual ~Link() = default;
  Server& server;
  std::string name;

  // Listens on this address, on all of the link's ports. `welcome` takes each connection.
  using Listeners = std::vector<std::unique_ptr<net::Listener>>;
  virtual Listeners listen(const std::string& address) = 0;

  virtual void opened(Line&) {}
  virtual void frame(Line& from, const net::Bytes& bytes) = 0;
  virtual void ended(Line&) {}
  virtual void step() {}                       // once per frame of the server's clock
  virtual bool busy() const { return false; }  // the server mustn't quit now
  virtual std::string state() { return {}; }   // searches or rooms, one per line, for the order `state`
  virtual Label label(const Line& line, const net::Bytes& bytes, Way way) = 0;

  // What a switch puts in place of a frame: the answer to one that comes, or a replacement for one that goes. No bytes:
  // it can't be made.
  virtual net::Bytes refusal(const Line&, const net::Bytes&, Way) { return {}; }
  virtual net::Bytes instead(const Line&, const net::Bytes&, Way, const rt::Json& content) {
    return (void)content, net::Bytes();
  }
  virtual std::vector<net::Bytes> pieces(const net::Bytes& bytes) { return {bytes}; }  // for the order `split`
  // For the order `send`.
  virtual net::Bytes compose(const Line&, const std::string& message, const rt::Json&) {
    return (void)message, net::Bytes();
  }
  virtual bool keeps_order() const { return true; }  // a delayed frame delays those behind it

  // ---- what the server itself calls
  using Lines = std::vector<std::unique_ptr<Line>>;
  const Lines& lines() const { return lines_; }
  void add(Listeners more) { std::ranges::move(more, std::back_inserter(listeners_)); }
  std::set<int> open_ports() const;
  void run();                             // does what is due
  void cut(int account, double seconds);  // ends the player's lines, and new ones for so long; 0: everybody's
  void freeze(double seconds);
  // Returns how many of the player's lines it reached.
  int say(int account, const std::string& message, const rt::Json& content);

 protected:
  net::Accept welcome();
  double frozen() const;  // seconds left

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
