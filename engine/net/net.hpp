// Network links: bytes over WebSocket, framed TCP, plain HTTP and a duplex streaming call, each with client and server
// side. Everything arrives on the main thread, at the start of a frame.
//    Link link = net::websocket("127.0.0.1", 5500, 5s);
//    link.on->data = [this](net::Bytes frame) { receive(std::move(frame)); };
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
using Ms = std::chrono::milliseconds;  // by the machine's clock, which only the sockets' own time-outs use

constexpr int message_too_long = 1009;  // close code: a message was longer than this side allows
struct End {
  bool clean = false;  // a side said goodbye
  int code = 0;        // WebSocket close code, status of the streaming call, `message_too_long`, or 0
  std::string text;    // "Connection Timed Out!" if nobody answered in time; for `message_too_long`, its length
};

struct Events {
  std::function<void()> open;
  std::function<void(Bytes)> data;
  std::function<void(const End&)> end;  // exactly once, and last
};

// If more bytes than this wait for the other side to read them, the link ends.
constexpr std::size_t max_unsent_bytes = 8 << 20;

constexpr int abrupt = 0;  // for `close`: at once and without a goodbye, as if the process had died

struct Transport {  // one transport; thread-safe
  virtual ~Transport() = default;
  virtual void send(Bytes) = 0;
  virtual void close(int code, std::string reason) = 0;
  virtual std::size_t unsent() const = 0;
};

// One end of a connection. Destroying it closes the connection, and no event comes after that. An event's handler may
// destroy it.
class Link {
 public:
  std::shared_ptr<Events> on = std::make_shared<Events>();
  std::shared_ptr<Transport> transport;
  std::string local_address, peer;  // addresses of an accepted link: "127.0.0.1"
  std::string key;                  // that the client of an accepted WebSocket or streaming call has shown, if any
  // Of an accepted TCP link or WebSocket: whether the client is a program of another user of this machine. It takes
  // some milliseconds to find out.
  std::function<bool()> belongs_to_other_user;

  Link() = default;
  Link(Link&&) = default;
  Link& operator=(Link&& other) noexcept {  // the old connection ends with `other`
    std::swap(on, other.on);
    std::swap(transport, other.transport);
    std::swap(local_address, other.local_address);
    std::swap(peer, other.peer);
    std::swap(key, other.key);
    std::swap(belongs_to_other_user, other.belongs_to_other_user);
    return *this;
  }
  ~Link() { close(1001); }
  // Whether it has been given a connection, which may have ended since.
  explicit operator bool() const { return bool(transport); }
  void send(Bytes bytes) {
    if (transport) transport->send(std::move(bytes));
  }
  // Bytes that wait for the other side to read them.
  std::size_t unsent() const { return transport ? transport->unsent() : 0; }
  // Data sent before is still delivered, and so is data that arrives before the other side has closed as well.
  void close(int code = 1000, std::string reason = "") {
    if (transport) transport->close(code, std::move(reason));
  }
};

// ---- client side

// `key` tells only the server who calls; printable characters, or empty.
Link websocket(std::string host, int port, Ms connect_timeout, std::string key = "");

constexpr std::size_t any_length = std::size_t(-1);
// Whether events arrive while the game is minimised and runs no frames.
enum class WhileMinimised { delay_events, deliver_events };
// Each frame is preceded by its length: four bytes, big-endian. A frame longer than allowed ends the link.
Link framed_tcp(std::string host, int port, Ms connect_timeout, std::size_t max_frame_bytes = 2048,
                WhileMinimised while_minimised = WhileMinimised::delay_events);
Link plain_tcp(std::string host, int port, Ms connect_timeout);  // bytes as they come

struct Datagrams {  // each arrives as one `data`; there is no event when the other side goes
  Link link;
  int port = 0;  // of this side
};
Datagrams datagrams(std::string host, int port);

struct HubOptions {
  std::string version = "2";  // that the server must name in its headers; another one ends the call
  std::chrono::seconds deadline = std::chrono::hours(24);
  bool encrypted = false;
  std::string key;  // as for a WebSocket
};
Link hub(const std::string& host, int port, HubOptions options = {});

struct HttpRequest {
  std::string method = "GET", target = "/", type, body;
  std::string peer;  // of served requests: the caller's address
};
struct HttpReply {
  int status = 200;  // in a server's answer, 0 means that there is none: the connection just ends
  std::string body, type = "text/plain";
  Ms delay{0};  // how long a server holds its answer back
};
using HttpDone = std::function<void(std::optional<HttpReply>, std::string error)>;
using Progress = std::shared_ptr<std::atomic<float>>;  // how much of the answer has arrived, from 0 to 1
void http(HttpRequest request, std::string host, int port, Ms timeout, HttpDone done, Progress progress = {});
void http_get(std::string_view url, Ms timeout, HttpDone done, Progress progress = {});  // "http://HOST:PORT/PATH"

// Whether something listens at each of these ports. It blocks until they answer, so use it only before a program's
// first frame.
enum class PortState { open, unknown_host, refused, timed_out };
std::vector<PortState> check_ports(const std::string& host, const std::vector<int>& ports, Ms timeout);

// From now on, calls to `host` go to this address.
void redirect_host(const std::string& host, const std::string& new_address);
std::string current_address(const std::string& host);

// ---- server side

// Who speaks first. If it is the caller, silent connections cost almost nothing.
enum class FirstSpeaker { either, caller };
using Accept = std::function<void(Link)>;  // set the link's events at once: it is open already
using Serve = std::function<HttpReply(const HttpRequest&)>;

// Stops listening when it is destroyed; accepted links go on.
struct Listener {
  virtual ~Listener() = default;
  int port = 0;  // the port in use, also if 0 was requested
};
// These throw with a reason if they can't listen at the address.
std::unique_ptr<Listener> serve_web(const std::string& address, int port, Serve http, Accept websocket,
                                    std::size_t max_frame_bytes = 1 << 20);
std::unique_ptr<Listener> serve_framed_tcp(const std::string& address, int port, Accept accept,
                                           std::size_t max_frame_bytes = any_length,
                                           FirstSpeaker first_speaker = FirstSpeaker::either);
std::unique_ptr<Listener> serve_plain_tcp(const std::string& address, int port, Accept accept);
// Such a call may also arrive at any `serve_web` port of the same address, because a firewall may block this one.
std::unique_ptr<Listener> serve_hub(const std::string& address, int port, Accept accept, std::string version = "2");

}  // namespace net
