// A link is what players connect to: the gateway, matchmaking, the hub. Each is a file that registers a class, and
// every server has one of each:
//    struct HubLink : Link { ... };     static const bool registered = register_link<HubLink>("hub");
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

// One player's connection to a link. It lives until `Link::on_close` has returned.
class Line {
 public:
  Line(Link& link, net::Link connection);
  int account = 0;  // the player's number, once the link knows it
  // The server's address, as the client called it.
  const std::string& server_address() const { return connection_.local_address; }
  const std::string& peer() const { return connection_.peer; }  // the client's address
  const std::string& key() const { return connection_.key; }    // that the client has shown
  bool belongs_to_other_user() const;  // whether the client is a program of another user of this machine
  void send(net::Bytes frame);
  void close() { closes_when_sent_ = true; }  // after what is queued has been sent

 private:
  friend class Link;
  Link& link_;
  struct DelayedWork {
    rt::RealTime at;
    std::function<void()> work;
  };
  net::Link connection_;
  mutable std::optional<bool> belongs_to_other_user_;  // not set: nobody has asked
  std::deque<net::Bytes> queued_frames_;               // all lines take turns
  std::size_t queued_bytes_ = 0;
  rt::RealTime last_frame_at_{0};
  std::deque<DelayedWork> delayed_incoming_, delayed_outgoing_;  // delayed by a switch
  bool closes_when_sent_ = false, peer_closed_ = false, is_closed_ = false;
};

// How orders and `show` name a frame, and whose it is.
struct Label {
  std::string message = {};                    // "7"; in the other direction it has another name: "OnJoin"
  int account = 0;                             // 0: the line's
  std::function<std::string()> describe = {};  // JSON for watchers; valid only while the frame exists
  bool is_result = false;                      // a match's result: storms leave it alone
};
enum class Direction { incoming, outgoing };

class Link {
 public:
  explicit Link(Server& server) : server(server) {}
  virtual ~Link() = default;
  Server& server;
  std::string name;

  // Listens on this address, on all of the link's ports. `acceptor` takes each connection.
  using Listeners = std::vector<std::unique_ptr<net::Listener>>;
  virtual Listeners listen(const std::string& address) = 0;

  virtual void on_open(Line&) {}
  virtual void on_frame(Line& from, const net::Bytes& bytes) = 0;
  virtual void on_close(Line&) {}
  virtual void step() {}                          // once per frame of the server's clock
  virtual bool is_busy() const { return false; }  // the server mustn't quit now
  virtual std::string state() { return {}; }      // searches or rooms, one per line, for the order `state`
  virtual Label label(const Line& line, const net::Bytes& bytes, Direction direction) = 0;

  // What a switch puts in place of a frame: the answer to one that comes, or a replacement for one that goes. No bytes:
  // it can't be made.
  virtual net::Bytes refusal(const Line&, const net::Bytes&, Direction) { return {}; }
  virtual net::Bytes replacement(const Line&, const net::Bytes&, Direction, const rt::Json& content) {
    (void)content;
    return net::Bytes();
  }
  virtual std::vector<net::Bytes> split_frame(const net::Bytes& bytes) { return {bytes}; }  // for the order `split`
  // For the order `send`.
  virtual net::Bytes compose(const Line&, const std::string& message, const rt::Json&) {
    (void)message;
    return net::Bytes();
  }
  virtual bool keeps_order() const { return true; }  // a delayed frame delays those behind it

  // ---- what the server itself calls
  using Lines = std::vector<std::unique_ptr<Line>>;
  const Lines& lines() const { return lines_; }
  void add_listeners(Listeners listeners) { std::ranges::move(listeners, std::back_inserter(listeners_)); }
  std::set<int> open_ports() const;
  void run();  // does what is due
  // Closes the player's lines, and refuses new ones for so long. Account 0: everybody's.
  void disconnect_player(int account, double seconds);
  void freeze(double seconds);
  // Returns how many of the player's lines it reached.
  int send_to_player(int account, const std::string& message, const rt::Json& content);

 protected:
  net::Accept acceptor();
  double frozen_seconds_left() const;

 private:
  friend class Line;
  struct Ban {
    int account;
    rt::RealTime until;
  };
  void close_line_if_full();
  void limit_waiting_bytes();
  void queue_frame(Line& line, net::Bytes bytes);
  void process_queued_frames(Line& line);
  void pass_through_switches(Line& line, Direction direction, net::Bytes bytes);
  void deliver(Line& line, Direction direction, double seconds, net::Bytes bytes);
  void run_after(Line& line, Direction direction, double seconds, std::function<void()> work);
  void close_line(Line& line);  // without a goodbye

  Lines lines_;
  Listeners listeners_;
  std::vector<Ban> bans_;
  rt::RealTime frozen_until_{0};
};

bool register_link(std::string name, std::function<std::unique_ptr<Link>(Server&)> make);
template <class L>
bool register_link(std::string name) {
  return register_link(std::move(name), [](Server& server) { return std::make_unique<L>(server); });
}

}  // namespace server
