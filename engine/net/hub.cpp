// The streaming call: a duplex call of raw bytes. Each setting below is there because links failed without it.
#include <grpcpp/create_channel.h>
#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/resource_quota.h>
#include <grpcpp/security/credentials.h>
#include <grpcpp/security/server_credentials.h>
#include <grpcpp/server.h>
#include <grpcpp/server_builder.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/sockets.hpp"
// These need the macro that sockets.hpp defines.
#include <boost/asio/post.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/thread_pool.hpp>
#include <deque>
#include <map>
#include <mutex>
#include <utility>

#include "engine/net/in_process.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace {

constexpr const char* method = "/IGameHub/Connect";
constexpr const char* version_header = "hub-version";
constexpr const char* key_header = "hub-key";
constexpr int max_frame_bytes = 1 << 16;  // from a client

grpc::ByteBuffer pack(const Bytes& bytes) {
  grpc::Slice slice(bytes);
  return {&slice, 1};
}
Bytes unpack(const grpc::ByteBuffer& buffer) {
  std::vector<grpc::Slice> slices;
  Bytes bytes;
  if (buffer.Dump(&slices).ok())
    for (auto& slice : slices) bytes.append(reinterpret_cast<const char*>(slice.begin()), slice.size());
  return bytes;
}

// Passes events to the game and writes one frame at a time. It keeps itself alive until the library calls OnDone.
template <class Reactor>
struct Stream : Reactor, Transport, std::enable_shared_from_this<Stream<Reactor>> {
  std::weak_ptr<Events> on;
  std::shared_ptr<Stream> self;
  std::mutex mutex;
  std::deque<grpc::ByteBuffer> out;
  std::atomic<std::size_t> unsent_bytes = 0;  // bytes in `out`
  bool writing = false, closing = false;
  bool is_finished = false;  // no operation may be started any more
  grpc::ByteBuffer in;

  explicit Stream(std::weak_ptr<Events> on) : on(std::move(on)) {}
  template <class F>
  void post_event(F event) {
    rt::post([on = on, event = std::move(event)]() mutable {
      if (auto events = on.lock()) event(*events);
    });
  }
  void send(Bytes bytes) override {
    std::lock_guard lock(mutex);
    if (is_finished || closing) return;
    unsent_bytes += bytes.size();
    out.push_back(pack(bytes));
    if (unsent_bytes > max_unsent_bytes) return cancel();
    write_next();
  }
  std::size_t unsent() const override { return unsent_bytes; }
  void write_next() {  // call it with the mutex held
    if (is_finished || writing) return;
    if (!out.empty()) {
      writing = true;
      this->StartWrite(&out.front());
    } else if (closing) {
      is_finished = true;
      finish_sending();
    }
  }
  virtual void finish_sending() = 0;  // called when everything was sent
  virtual void cancel() = 0;
  virtual void on_peer_finished() = 0;  // the other side sends no more
  void OnWriteDone(bool) override {
    std::lock_guard lock(mutex);
    writing = false;
    unsent_bytes -= out.front().Length();
    out.pop_front();
    write_next();
  }
  void OnReadDone(bool ok) override {
    if (!ok) return on_peer_finished();
    post_event([bytes = unpack(in)](Events& events) mutable {
      if (events.data) events.data(std::move(bytes));
    });
    in.Clear();
    this->StartRead(&in);
  }
  void finish(End end) {
    post_event([end = std::move(end)](Events& events) {
      if (events.end) events.end(end);
    });
    // The last channel must not be destroyed on one of the library's own threads, which would then wait for itself.
    rt::post([last = std::move(self)] {});
  }
};

struct Client final : Stream<grpc::ClientBidiReactor<grpc::ByteBuffer, grpc::ByteBuffer>> {
  using Stream::Stream;
  std::shared_ptr<grpc::Channel> channel;
  grpc::ClientContext context;
  std::string version;

  void close(int code, std::string) override {
    if (code != 1000) return context.TryCancel();
    std::lock_guard lock(mutex);
    closing = true;
    write_next();
  }
  void finish_sending() override { StartWritesDone(); }
  void cancel() override { context.TryCancel(); }
  void on_peer_finished() override {
    std::lock_guard lock(mutex);
    is_finished = true;  // from here on OnDone may be called at any time
  }
  void OnReadInitialMetadataDone(bool ok) override {
    --opening_hub_links;
    if (!ok) return;
    auto& headers = context.GetServerInitialMetadata();
    auto server_version = headers.find(version_header);
    if (server_version == headers.end() || server_version->second != version) return context.TryCancel();
    post_event([](Events& events) {
      if (events.open) events.open();
    });
  }
  void OnDone(const grpc::Status& status) override {
    finish({status.ok(), status.error_code(), status.error_message()});
  }
};

struct Session final : Stream<grpc::ServerGenericBidiReactor> {
  using Stream::Stream;
  grpc::GenericCallbackServerContext* context = nullptr;
  std::function<void()> on_done;
  bool is_cancelled = false;

  void close(int code, std::string) override {
    std::lock_guard lock(mutex);
    if (code == abrupt && !is_finished) return context->TryCancel();
    closing = true;
    write_next();
  }
  void finish_sending() override { Finish(grpc::Status::OK); }
  void cancel() override { context->TryCancel(); }
  void on_peer_finished() override { close(1000, ""); }
  void OnCancel() override {
    std::lock_guard lock(mutex);
    is_cancelled = true;
    if (!std::exchange(is_finished, true)) Finish(grpc::Status::CANCELLED);
  }
  void OnDone() override {
    on_done();
    finish({!is_cancelled, 0, is_cancelled ? "cancelled" : ""});
  }
};

// The library handles a new connection on the thread that hands it over, for as long as the caller goes on talking. So
// that thread does nothing else.
asio::thread_pool& handover_thread() {
  static auto* pool = new asio::thread_pool(1);
  return *pool;
}

// Protects the library, which needs some 15 KB for each connection, even for a silent one.
// - The library only gets connections that begin like a game's.
// - A connection without a running call is closed after a while, or at once if there are too many of them.
// - A connection that floods the library with headers, or with calls that end at once, is closed as well.
// The address of a flood isn't blocked, because the neighbours behind the same router share it. Instead, all
// connections from there are checked more often for a while.
struct ConnectionGuard {
  std::shared_ptr<grpc::experimental::ExternalConnectionAcceptor> grpc_acceptor;
  ConnectionLimit limit;
  bool closed = false;                                      // used on the I/O thread only, like everything here
  std::map<asio::ip::address, Clock::time_point> suspects;  // until when
  using Count = std::function<void(int)>;
  // By address and port; gets 1 for a call that begins, -1 for one that ends.
  std::map<std::string, std::shared_ptr<Count>> call_counters;

  static constexpr std::chrono::milliseconds idle_timeout{10'000}, check_period{4000}, suspect_duration{30'000};
  // Limits within `check_period`. A match needs a few KB, and one call.
  static constexpr std::uint64_t max_bytes = 64 << 10, max_bytes_without_call = 8 << 10;
  static constexpr int max_calls = 50;

  Work accept_connection(beast::tcp_stream stream, Bytes received = {}) {
    auto slot = limit.add([&stream] { stream.close(); });
    beast::error_code error;
    const auto caller_address = stream.socket().remote_endpoint(error);
    if (error) co_return;
    if (const auto old_size = received.size(); old_size < hub_greeting.size()) {
      received.resize(hub_greeting.size());
      stream.expires_after(idle_timeout);
      co_await asio::async_read(stream, asio::buffer(received.data() + old_size, received.size() - old_size),
                                use_awaitable);
    }
    if (!received.starts_with(hub_greeting)) co_return;
    if (is_remote(caller_address)) {
      stream.socket().set_option(asio::socket_base::receive_buffer_size(16 << 10), error);
      asio::steady_timer timer(io(), std::chrono::milliseconds(10));
      co_await timer.async_wait(use_awaitable);
      if (stream.socket().available(error) > max_bytes_without_call) {  // a game would be waiting for an answer by now
        timer.expires_after(std::chrono::seconds(1));                   // otherwise the caller would be back at once
        co_return co_await timer.async_wait(use_awaitable);
      }
    }
    if (closed || !stream.socket().is_open()) co_return;
    const int socket = stream.release_socket().release();
    slot.reset();  // from now on `watch_connection` closes the connection
    co_await watch_connection(socket, caller_address, std::move(received));
  }

  // Programs on this machine may play a hundred matches at once.
  static bool is_remote(const tcp::endpoint& address) { return address.address() != asio::ip::address_v4::loopback(); }

  Work watch_connection(int socket, tcp::endpoint caller_address, Bytes received) {
    const auto caller = caller_address.address().to_string() + ":" + std::to_string(caller_address.port());
    const int duplicate = ::dup(socket);  // used to hang up; the library owns the other one
    int calls = 0, begun_calls = 0;
    bool must_close = false;
    asio::steady_timer wake_timer(io());
    const auto count = std::make_shared<Count>([&](int change) {
      calls += change;
      begun_calls += change > 0;
      wake_timer.cancel();
    });
    call_counters[caller] = count;
    asio::post(handover_thread(), [library = grpc_acceptor, socket, said = std::move(received)] {
      grpc::experimental::ExternalConnectionAcceptor::NewConnectionParameters parameters;
      parameters.fd = socket;
      parameters.read_buffer = pack(said);
      library->HandleNewConnection(&parameters);
    });
    ConnectionLimit::Slot slot;
    std::uint64_t old_total = 0;
    for (auto period_start = Clock::now(), idle_since = period_start; !must_close;) {
      if (calls) {
        slot.reset();
        idle_since = Clock::now();
      } else if (!slot) {
        slot = limit.add([&] {
          must_close = true;
          wake_timer.cancel();
        });
      }
      std::erase_if(suspects, [](auto& one) { return one.second < Clock::now(); });
      wake_timer.expires_after(std::chrono::milliseconds(suspects.contains(caller_address.address()) ? 10 : 250));
      beast::error_code woken;
      co_await wake_timer.async_wait(asio::redirect_error(use_awaitable, woken));
      const auto now = Clock::now();
      const auto total = received_bytes(duplicate);
      must_close = !calls && (must_close || now > idle_since + idle_timeout);
      const bool is_flooding =
          total > old_total + (calls ? max_bytes : max_bytes_without_call) || begun_calls > max_calls;
      if (is_flooding &&
          (is_remote(caller_address) || closed))  // the library doesn't shut down while it still receives something
      {
        must_close = true;
        suspects[caller_address.address()] = now + suspect_duration;
      }
      if (now >= period_start + check_period) {
        period_start = now;
        old_total = total;
        begun_calls = 0;
      }
    }
    // By now the port may belong to another caller.
    std::erase_if(call_counters, [&](auto& one) { return one.second == count; });
    constexpr sockaddr unspecified{AF_UNSPEC, {}};
    // Ends the connection at once: after a normal close the library would still read everything.
    ::connect(duplicate, &unspecified, sizeof unspecified);
    ::close(duplicate);
  }
  void count_calls(const std::string& caller, int change) {
    if (const auto found = call_counters.find(caller); found != call_counters.end()) (*found->second)(change);
  }
};

struct TooManyCalls final : grpc::ServerGenericBidiReactor {
  TooManyCalls() { Finish({grpc::StatusCode::RESOURCE_EXHAUSTED, "too many calls at once"}); }
  void OnDone() override { delete this; }
};

std::map<std::string, std::weak_ptr<ConnectionGuard>> guards;  // by address; only for the I/O thread

struct Server final : Listener, grpc::CallbackGenericService {
  Accept accept;
  std::string address, version;
  std::shared_ptr<ConnectionGuard> guard = std::make_shared<ConnectionGuard>();
  std::unique_ptr<Listener> listener;
  std::unique_ptr<grpc::Server> server;
  // Calls that the main thread hasn't seen yet.
  std::shared_ptr<std::atomic<int>> pending_calls = std::make_shared<std::atomic<int>>(0);
  ~Server() override {
    listener.reset();
    on_io([this] { guard->closed = true; });
    if (!server) return;
    // Shuts down at once. A deadline of now() would take longer if the clock were set back, so this one is long past.
    server->Shutdown(std::chrono::system_clock::time_point());
  }
  grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
    if (context->method() != method) return CallbackGenericService::CreateReactor(context);  // answers "unimplemented"
    constexpr int max_pending_calls = 200;  // per frame; one connection can begin and end thousands
    if (*pending_calls >= max_pending_calls) return new TooManyCalls;
    auto link = std::make_shared<Link>();
    auto session = std::make_shared<Session>(link->on);
    link->transport = session;
    link->local_address = address;
    const auto uri = context->peer();  // "ipv4:127.0.0.1:4711"
    const auto caller = uri.substr(uri.find(':') + 1);
    const auto count = [entrance = guard, caller](int change) {
      asio::post(io(), [entrance, caller, change] { entrance->count_calls(caller, change); });
    };
    count(1);
    session->on_done = [count] { count(-1); };
    link->peer = caller.substr(0, caller.rfind(':'));
    const auto& metadata = context->client_metadata();
    if (const auto key = metadata.find(key_header); key != metadata.end())
      link->key.assign(key->second.data(), key->second.size());
    session->self = session;
    session->context = context;
    context->AddInitialMetadata(version_header, version);
    session->StartSendInitialMetadata();  // at once, not with the first message: the client waits for it
    ++*pending_calls;
    rt::post([accept = accept, link, unmet = pending_calls] {
      --*unmet;
      accept(std::move(*link));
    });
    session->StartRead(&session->in);
    return session.get();
  }
};

}  // namespace

Work forward_to_hub(beast::tcp_stream caller, Bytes received) {
  beast::error_code error;
  const auto local = caller.socket().local_endpoint(error);
  const auto found = error ? guards.end() : guards.find(local.address().to_string());
  if (found == guards.end()) co_return;
  if (const auto entrance = found->second.lock())
    co_await entrance->accept_connection(std::move(caller), std::move(received));
}

Link hub(const std::string& host, int port, HubOptions options) {
  if (is_in_process()) return connect_in_process(host, port, std::move(options.key));
  Link link;
  auto client = std::make_shared<Client>(link.on);
  link.transport = client;
  client->version = options.version;
  grpc::ChannelArguments settings;
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIME_MS, 5000);
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 5000);
  settings.SetInt(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);  // otherwise a frozen server goes unnoticed for a minute
  // Otherwise a restarted server is ignored for up to 20 s.
  settings.SetInt(GRPC_ARG_INITIAL_RECONNECT_BACKOFF_MS, 500);
  settings.SetInt(GRPC_ARG_MAX_RECONNECT_BACKOFF_MS, 1000);
  settings.SetInt(GRPC_ARG_ENABLE_HTTP_PROXY, 0);  // otherwise $http_proxy applies even to loopback
  client->channel = grpc::CreateCustomChannel(
      current_address(host) + ":" + std::to_string(port),
      options.encrypted ? grpc::SslCredentials(grpc::SslCredentialsOptions()) : grpc::InsecureChannelCredentials(),
      settings);
  if (!options.key.empty()) client->context.AddMetadata(key_header, options.key);
  client->context.set_deadline(std::chrono::system_clock::now() + options.deadline);
  client->self = client;
  grpc::GenericStub(client->channel).PrepareBidiStreamingCall(&client->context, method, {}, client.get());
  client->StartRead(&client->in);
  ++opening_hub_links;
  client->StartCall();
  return link;
}

std::unique_ptr<Listener> serve_hub(const std::string& address, int port, Accept accept, std::string version) {
  if (is_in_process()) return listen_in_process(address, port, std::move(accept));
  auto hub = std::make_unique<Server>();
  hub->accept = std::move(accept);
  hub->address = address;
  hub->version = std::move(version);
  grpc::ServerBuilder builder;
  using Kind = grpc::ServerBuilder::experimental_type::ExternalConnectionType;
  hub->guard->grpc_acceptor =
      builder.experimental().AddExternalConnectionAcceptor(Kind::FROM_FD, grpc::InsecureServerCredentials());
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PING_STRIKES, 0);  // otherwise the client's pings end the call
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIME_MS, 5000);    // otherwise a vanished client goes unnoticed
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 5000);
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);
  builder.AddChannelArgument(GRPC_ARG_MAX_CONCURRENT_STREAMS, 100);  // per connection; the game makes one call
  builder.AddChannelArgument(GRPC_ARG_MAX_METADATA_SIZE, 2048);
  builder.SetMaxReceiveMessageSize(max_frame_bytes);
  grpc::ResourceQuota memory("hub");
  builder.SetResourceQuota(memory.Resize(32 << 20));  // otherwise one caller's endless headers could fill the memory
  builder.RegisterCallbackGenericService(hub.get());
  hub->server = builder.BuildAndStart();
  if (!hub->server) throw rt::RefusedState("The game server can't be started.");
  const auto accept_caller = [entrance = hub->guard](beast::tcp_stream caller) {
    return entrance->accept_connection(std::move(caller));
  };
  hub->listener = listen(address, port, accept_caller, FirstSpeaker::caller);
  hub->port = hub->listener->port;
  asio::post(io(), [address, entrance = std::weak_ptr(hub->guard)] { guards[address] = entrance; });
  return hub;
}

}  // namespace net
