// The streaming call: one duplex call of raw bytes. Each setting below is there because a link without it went wrong.
#include <grpcpp/create_channel.h>
#include <grpcpp/generic/async_generic_service.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/security/credentials.h>
#include <grpcpp/security/server_credentials.h>
#include <grpcpp/server.h>
#include <grpcpp/server_builder.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/net/sockets.hpp"
// Asio's own headers need the switch above.
#include <boost/asio/post.hpp>
#include <boost/asio/read.hpp>
#include <deque>
#include <map>
#include <mutex>
#include <utility>

#include "engine/net/net.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace {

constexpr const char* method = "/IGameHub/Connect";
constexpr const char* version_header = "hub-version";
constexpr int longest_frame = 1 << 16;  // from a player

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

// Events out, one write at a time in. It holds itself until the library calls OnDone.
template <class Reactor>
struct Stream : Reactor, Wire, std::enable_shared_from_this<Stream<Reactor>> {
  std::weak_ptr<Events> on;
  std::shared_ptr<Stream> self;
  std::mutex mutex;
  std::deque<grpc::ByteBuffer> out;
  std::atomic<std::size_t> waits = 0;  // bytes in it
  bool writing = false, closing = false;
  bool over = false;  // no operation may be started any more
  grpc::ByteBuffer in;

  explicit Stream(std::weak_ptr<Events> on) : on(std::move(on)) {}
  template <class F>
  void tell(F event) {
    rt::post([on = on, event = std::move(event)]() mutable {
      if (auto events = on.lock()) event(*events);
    });
  }
  void send(Bytes bytes) override {
    std::lock_guard lock(mutex);
    if (over || closing) return;
    waits += bytes.size();
    out.push_back(pack(bytes));
    if (waits > most_unsent) return cancel();
    next();
  }
  std::size_t unsent() const override { return waits; }
  void next() {  // with the mutex held
    if (over || writing) return;
    if (!out.empty()) {
      writing = true;
      this->StartWrite(&out.front());
    } else if (closing) {
      over = true;
      goodbye();
    }
  }
  virtual void goodbye() = 0;  // everything was sent
  virtual void cancel() = 0;
  virtual void ended() = 0;  // the other side sends no more
  void OnWriteDone(bool) override {
    std::lock_guard lock(mutex);
    writing = false;
    waits -= out.front().Length();
    out.pop_front();
    next();
  }
  void OnReadDone(bool ok) override {
    if (!ok) return ended();
    tell([bytes = unpack(in)](Events& events) mutable {
      if (events.data) events.data(std::move(bytes));
    });
    in.Clear();
    this->StartRead(&in);
  }
  void done(End end) {
    tell([end = std::move(end)](Events& events) {
      if (events.end) events.end(end);
    });
    // The last channel must not go on one of the library's own threads: that thread would wait for itself.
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
    next();
  }
  void goodbye() override { StartWritesDone(); }
  void cancel() override { context.TryCancel(); }
  void ended() override {
    std::lock_guard lock(mutex);
    over = true;  // from here OnDone may come at any time
  }
  void OnReadInitialMetadataDone(bool ok) override {
    if (!ok) return;
    auto& headers = context.GetServerInitialMetadata();
    auto named = headers.find(version_header);
    if (named == headers.end() || named->second != version) return context.TryCancel();
    tell([](Events& events) {
      if (events.open) events.open();
    });
  }
  void OnDone(const grpc::Status& status) override { done({status.ok(), status.error_code(), status.error_message()}); }
};

struct Session final : Stream<grpc::ServerGenericBidiReactor> {
  using Stream::Stream;
  grpc::GenericCallbackServerContext* context = nullptr;
  bool cancelled = false;

  void close(int code, std::string) override {
    std::lock_guard lock(mutex);
    if (code == cut && !over) return context->TryCancel();
    closing = true;
    next();
  }
  void goodbye() override { Finish(grpc::Status::OK); }
  void cancel() override { context->TryCancel(); }
  void ended() override { close(1000, ""); }
  void OnCancel() override {
    std::lock_guard lock(mutex);
    cancelled = true;
    if (!std::exchange(over, true)) Finish(grpc::Status::CANCELLED);
  }
  void OnDone() override { done({!cancelled, 0, cancelled ? "cancelled" : ""}); }
};

// The library pays some 15 KB for each connection, also for one that never says a word. It gets those that greet it,
// and they too have to go if they don't begin the call.
struct Entrance {
  std::shared_ptr<grpc::experimental::ExternalConnectionAcceptor> library;
  Door door;
  std::map<std::string, std::function<void()>> greeted;  // by address and port: tells that his call has begun

  Work let_in(beast::tcp_stream stream) {
    constexpr std::string_view greeting = "PRI * HTTP/2.0\r\n\r\nSM\r\n\r\n";
    constexpr auto patience = std::chrono::seconds(10);
    auto place = door.enter([&stream] { stream.close(); });
    Bytes said(greeting.size(), '\0');
    stream.expires_after(patience);
    co_await asio::async_read(stream, asio::buffer(said), use_awaitable);
    if (said != greeting) co_return;

    const auto from = stream.socket().remote_endpoint();
    const auto caller = from.address().to_string() + ":" + std::to_string(from.port());
    grpc::experimental::ExternalConnectionAcceptor::NewConnectionParameters known;
    known.fd = stream.release_socket().release();
    known.read_buffer = pack(said);
    const int his = ::dup(known.fd);  // to hang up with: the library keeps the other one
    bool calls = false;
    asio::steady_timer waits(io(), patience);
    greeted[caller] = [&] { calls = true, waits.cancel(); };
    place = door.enter([&waits] { waits.cancel(); });
    library->HandleNewConnection(&known);
    beast::error_code cut_short;
    co_await waits.async_wait(asio::redirect_error(use_awaitable, cut_short));
    greeted.erase(caller);
    if (!calls) ::shutdown(his, SHUT_RDWR);
    ::close(his);
  }
  void calls(const std::string& caller) {
    if (const auto found = greeted.find(caller); found != greeted.end()) found->second();
  }
};

struct Server final : Listener, grpc::CallbackGenericService {
  Accept accept;
  std::string address, version;
  std::shared_ptr<Entrance> entrance = std::make_shared<Entrance>();
  std::unique_ptr<Listener> listening;
  std::unique_ptr<grpc::Server> server;
  ~Server() override {
    listening.reset();
    if (!server) return;
    // It ends at once. A deadline of now() would last longer if the clock were set back: one long ago doesn't.
    server->Shutdown(std::chrono::system_clock::time_point());
  }
  grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
    if (context->method() != method) return CallbackGenericService::CreateReactor(context);  // unimplemented
    auto link = std::make_shared<Link>();
    auto session = std::make_shared<Session>(link->on);
    link->wire = session;
    link->here = address;
    const auto uri = context->peer();  // "ipv4:127.0.0.1:4711"
    const auto caller = uri.substr(uri.find(':') + 1);
    asio::post(io(), [entrance = entrance, caller] { entrance->calls(caller); });
    link->peer = caller.substr(0, caller.rfind(':'));
    session->self = session;
    session->context = context;
    context->AddInitialMetadata(version_header, version);
    session->StartSendInitialMetadata();  // at once, not with the first message: the client waits for it
    rt::post([accept = accept, link] { accept(std::move(*link)); });
    session->StartRead(&session->in);
    return session.get();
  }
};

}  // namespace

Link hub(const std::string& host, int port, HubOptions options) {
  Link link;
  auto client = std::make_shared<Client>(link.on);
  link.wire = client;
  client->version = options.version;
  grpc::ChannelArguments settings;
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIME_MS, 5000);
  settings.SetInt(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 5000);
  settings.SetInt(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);    // else a frozen server goes unnoticed for a minute
  settings.SetInt(GRPC_ARG_INITIAL_RECONNECT_BACKOFF_MS, 500);  // else a returned server is ignored for up to 20 s
  settings.SetInt(GRPC_ARG_MAX_RECONNECT_BACKOFF_MS, 1000);
  settings.SetInt(GRPC_ARG_ENABLE_HTTP_PROXY, 0);  // else $http_proxy catches even loopback
  client->channel = grpc::CreateCustomChannel(
      present_address(host) + ":" + std::to_string(port),
      options.encrypted ? grpc::SslCredentials(grpc::SslCredentialsOptions()) : grpc::InsecureChannelCredentials(),
      settings);
  client->context.set_deadline(std::chrono::system_clock::now() + options.deadline);
  client->self = client;
  grpc::GenericStub(client->channel).PrepareBidiStreamingCall(&client->context, method, {}, client.get());
  client->StartRead(&client->in);
  client->StartCall();
  return link;
}

std::unique_ptr<Listener> serve_hub(const std::string& address, int port, Accept accept, std::string version) {
  auto hub = std::make_unique<Server>();
  hub->accept = std::move(accept);
  hub->address = address;
  hub->version = std::move(version);
  grpc::ServerBuilder builder;
  using Kind = grpc::ServerBuilder::experimental_type::ExternalConnectionType;
  hub->entrance->library =
      builder.experimental().AddExternalConnectionAcceptor(Kind::FROM_FD, grpc::InsecureServerCredentials());
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PING_STRIKES, 0);  // else the client's pings end the call
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIME_MS, 5000);    // else a vanished client goes unnoticed
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 5000);
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);
  builder.AddChannelArgument(GRPC_ARG_MAX_CONNECTION_IDLE_MS, 10'000);  // else who has called once could stay for ever
  builder.SetMaxReceiveMessageSize(longest_frame);
  builder.RegisterCallbackGenericService(hub.get());
  hub->server = builder.BuildAndStart();
  if (!hub->server) throw rt::RefusedState("The game server can't be started.");
  hub->listening = listen(address, port, [entrance = hub->entrance](beast::tcp_stream caller) {
    return entrance->let_in(std::move(caller));
  });
  hub->port = hub->listening->port;
  return hub;
}

}  // namespace net
