// The links to the world outside: bytes over WebSocket, framed TCP, plain HTTP and one duplex streaming call, each with
// both ends. Everything arrives on the main thread, at the start of a frame.
//   Link link = net::websocket("127.0.0.1", 5500, "/", 5s);
//   link.on->data = [this](net::Bytes frame) { receive(std::move(frame)); };
#pragma once
#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace net {

using Bytes = std::string;
using Ms = std::chrono::milliseconds;  // of the machine's clock: only the sockets' own time-outs run on it

constexpr int too_long = 1009;  // a message was longer than this side allows
struct End {
  bool clean = false;  // a side said goodbye
  int code = 0;        // WebSocket close code, status of the streaming call, `too_long`, or 0
  std::string text;    // "Connection Timed Out!" if nobody answered in time; of `too_long`, the length as it came
};

struct Events {
  std::function<void()> open;
  std::function<void(Bytes)> data;
  std::function<void(const End&)> end;  // exactly once, and last
};

// Bytes that may wait for somebody who doesn't read them. Then his link ends.
constexpr std::size_t most_unsent = 8 << 20;

constexpr int cut = 0;  // to close with: at once and without a goodbye, as if the process had died

struct Wire {  // one transport; may be called from any thread
  virtual ~Wire() = default;
  virtual void send(Bytes) = 0;
  virtual void close(int code, std::string reason) = 0;
  virtual std::size_t unsent() const = 0;
};

// One end of a connection. Destroying it closes it, and no event comes after that; an event's handler may do so.
class Link {
 public:
  std::shared_ptr<Events> on = std::make_shared<Events>();
  std::shared_ptr<Wire> wire;
  std::string here, peer;  // addresses, of accepted links: "127.0.0.1"
  std::string key;         // that the caller has shown, if any: of accepted streaming calls

  Link() = default;
  Link(Link&&) = default;
  Link& operator=(Link&& other) noexcept {  // the old connection ends with `other`
    std::swap(on, other.on), std::swap(wire, other.wire);
    std::swap(here, other.here), std::swap(peer, other.peer), std::swap(key, other.key);
    return *this;
  }
  ~Link() { close(1001); }
  explicit operator bool() const { return bool(wire); }  // it was given a connection, which may have ended since
  void send(Bytes bytes) {
    if (wire) wire->send(std::move(bytes));
  }
  std::size_t unsent() const { return wire ? wire->unsent() : 0; }  // bytes that wait for the other side to read
  // What was sent before still leaves, and what arrives until the other side has closed, too, is still told.
  void close(int code = 1000, std::string reason = "") {
    if (wire) wire->close(code, std::move(reason));
  }
};

// ---- this side calls

Link websocket(std::string host, int port, std::string path, Ms connect_timeout);

constexpr std::size_t any_length = std::size_t(-1);
enum class Asleep { waits, listens };  // whether events come while the game is minimised and no frame runs
// Each frame has its length before it, four bytes, the highest first. A longer one than allowed ends the link.
Link framed_tcp(std::string host, int port, Ms connect_timeout, std::size_t longest = 2048,
                Asleep asleep = Asleep::waits);
Link plain_tcp(std::string host, int port, Ms connect_timeout);  // bytes as they come

struct Datagrams {  // each is one `data`; nobody hears when the other side goes
  Link link;
  int port = 0;  // of this side
};
Datagrams datagrams(std::string host, int port);

struct HubOptions {
  std::string version = "2";  // what the server must name in its headers; another one ends the call
  std::chrono::seconds deadline = std::chrono::hours(24);
  bool encrypted = false;
  std::string key;  // tells the server alone who calls: printable letters, or none
};
Link hub(const std::string& host, int port, HubOptions options = {});

struct HttpRequest {
  std::string method = "GET", target = "/", type, body;
  std::string here, peer;  // of served requests: the address that was asked, and who asks
};
struct HttpReply {
  int status = 200;  // of a server's answer, 0: none, the connection just ends
  std::string body, type = "text/plain";
  Ms after{0};  // a server holds its answer back so long
};
using HttpDone = std::function<void(std::optional<HttpReply>, std::string error)>;
using Progress = std::shared_ptr<std::atomic<float>>;  // how much of the answer has come: 0 to 1
void http(HttpRequest request, std::string host, int port, Ms timeout, HttpDone done, Progress progress = {});
void http_get(std::string_view url, Ms timeout, HttpDone done, Progress progress = {});  // "http://HOST:PORT/PATH"

// Whether anybody listens at each of these ports. It waits for the answers: only for a program that hasn't begun its
// frames.
enum class Reached { yes, no_such_name, nobody_listens, silence };
std::vector<Reached> reach(const std::string& host, const std::vector<int>& ports, Ms patience);

// A computer may get another address while the game runs. From now on whoever calls it by the old one, or by its name,
// reaches it at the new one.
void moved(const std::string& host, const std::string& to);
std::string present_address(const std::string& host);

// ---- others call

enum class First { anybody, caller };      // who speaks: silent callers are let in, or cost nearly nothing
using Accept = std::function<void(Link)>;  // set its events at once; it is open already
using Serve = std::function<HttpReply(const HttpRequest&)>;

// Ends listening when it is destroyed; accepted links go on.
struct Listener {
  virtual ~Listener() = default;
  int port = 0;  // the one in use, also if 0 was asked for
};
// They throw, with a reason, when the address can't be had.
std::unique_ptr<Listener> serve_web(const std::string& address, int port, Serve http, Accept websocket,
                                    std::size_t longest_frame = 1 << 20);
std::unique_ptr<Listener> serve_framed_tcp(const std::string& address, int port, Accept accept,
                                           std::size_t longest = any_length, First speaks = First::anybody);
std::unique_ptr<Listener> serve_plain_tcp(const std::string& address, int port, Accept accept);
// Such a call may also come to any port of the same address at which `serve_web` listens: a firewall may shut this one.
std::unique_ptr<Listener> serve_hub(const std::string& address, int port, Accept accept, std::string version = "2");

}  // namespace net
