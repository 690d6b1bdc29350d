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

#include "engine/net/indoors.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/task.hpp"

namespace net {
namespace {

constexpr const char* method = "/IGameHub/Connect";
constexpr const char* version_header = "hub-version";
constexpr const char* key_header = "hub-key";
constexpr int longest_frame = 1 << 16;  // from a client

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
struct Stream : Reactor, Wire, std::enable_shared_from_this<Stream<Reactor>> {
  std::weak_ptr<Events> on;
  std::shared_ptr<Stream> self;
  std::mutex mutex;
  std::deque<grpc::ByteBuffer> out;
  std::atomic<std::size_t> waits = 0;  // bytes in `out`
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
  void next() {  // call it with the mutex held
    if (over || writing) return;
    if (!out.empty()) {
      writing = true;
      this->StartWrite(&out.front());
    } else if (closing) {
      over = true;
      goodbye();
    }
  }
  virtual void goodbye() = 0;  // called when everything was sent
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
    next();
  }
  void goodbye() override { StartWritesDone(); }
  void cancel() override { context.TryCancel(); }
  void ended() override {
    std::lock_guard lock(mutex);
    over = true;  // from here on OnDone may be called at any time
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
  std::function<void()> gone;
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
  void OnDone() override {
    gone();
    done({!cancelled, 0, cancelled ? "cancelled" : ""});
  }
};

// The library handles a new connection on the thread that hands it over, for as long as the caller goes on talking. So
// that thread does nothing else.
asio::thread_pool& usher() {
  static auto* one = new asio::thread_pool(1);
  return *one;
}

// Protects the library, which needs some 15 KB for each connection, even for a silent one.
// - The library only gets connections that begin like a game's.
// - A connection without a running call is closed after a while, or at once if there are too many of them.
// - A connection that floods the library with headers, or with calls that end at once, is closed as well.
// The address of a flood isn't blocked, because the neighbours behind the same router share it. Instead, all
// connections from there are checked more often for a while.
struct Entrance {
  std::shared_ptr<grpc::experimental::ExternalConnectionAcceptor> library;
  Door door;
  bool closed = false;                                     // used on the I/O thread only, like everything here
  std::map<asio::ip::address, Clock::time_point> suspect;  // until when
  using Count = std::function<void(int)>;
  // By address and port; gets 1 for a call that begins, -1 for one that ends.
  std::map<std::string, std::shared_ptr<Count>> greeted;

  static constexpr std::chrono::milliseconds patience{10'000}, a_while{4000}, stays_suspect{30'000};
  // Limits within `a_while`. A match needs a few KB, and one call.
  static constexpr std::uint64_t too_much = 64 << 10, too_much_without_a_call = 8 << 10;
  static constexpr int too_many_calls = 50;

  Work let_in(beast::tcp_stream stream, Bytes said = {}) {
    auto place = door.enter([&stream] { stream.close(); });
    beast::error_code gone;
    const auto from = stream.socket().remote_endpoint(gone);
    if (gone) co_return;
    if (const auto had = said.size(); had < greeting_of_calls.size()) {
      said.resize(greeting_of_calls.size());
      stream.expires_after(patience);
      co_await asio::async_read(stream, asio::buffer(said.data() + had, said.size() - had), use_awaitable);
    }
    if (!said.starts_with(greeting_of_calls)) co_return;
    if (is_stranger(from)) {
      stream.socket().set_option(asio::socket_base::receive_buffer_size(16 << 10), gone);
      asio::steady_timer moment(io(), std::chrono::milliseconds(10));
      co_await moment.async_wait(use_awaitable);
      if (stream.socket().available(gone) > too_much_without_a_call) {  // a game would be waiting for an answer by now
        moment.expires_after(std::chrono::seconds(1));                  // otherwise the caller would be back at once
        co_return co_await moment.async_wait(use_awaitable);
      }
    }
    if (closed || !stream.socket().is_open()) co_return;
    const int socket = stream.release_socket().release();
    place.reset();  // from now on `look_after` closes the connection
    co_await look_after(socket, from, std::move(said));
  }

  // Programs on this machine may play a hundred matches at once.
  static bool is_stranger(const tcp::endpoint& from) { return from.address() != asio::ip::address_v4::loopback(); }

  Work look_after(int socket, tcp::endpoint from, Bytes said) {
    const auto caller = from.address().to_string() + ":" + std::to_string(from.port());
    const int his = ::dup(socket);  // used to hang up; the library owns the other one
    int calls = 0, begun = 0;
    bool goes = false;
    asio::steady_timer changes(io());
    const auto count = std::make_shared<Count>([&](int more) { calls += more, begun += more > 0, changes.cancel(); });
    greeted[caller] = count;
    asio::post(usher(), [library = library, socket, said = std::move(said)] {
      grpc::experimental::ExternalConnectionAcceptor::NewConnectionParameters known;
      known.fd = socket, known.read_buffer = pack(said);
      library->HandleNewConnection(&known);
    });
    Door::Place place;
    std::uint64_t heard_before = 0;
    for (auto since = Clock::now(), idle_since = since; !goes;) {
      if (calls) place.reset(), idle_since = Clock::now();
      else if (!place) place = door.enter([&] { goes = true, changes.cancel(); });
      std::erase_if(suspect, [](auto& one) { return one.second < Clock::now(); });
      changes.expires_after(std::chrono::milliseconds(suspect.contains(from.address()) ? 10 : 250));
      beast::error_code changed;
      co_await changes.async_wait(asio::redirect_error(use_awaitable, changed));
      const auto now = Clock::now();
      const auto heard = bytes_heard(his);
      goes = !calls && (goes || now > idle_since + patience);
      const bool floods = heard > heard_before + (calls ? too_much : too_much_without_a_call) || begun > too_many_calls;
      if (floods && (is_stranger(from) || closed))  // the library doesn't shut down while it still receives something
        goes = true, suspect[from.address()] = now + stays_suspect;
      if (now >= since + a_while) since = now, heard_before = heard, begun = 0;
    }
    // By now the port may belong to another caller.
    std::erase_if(greeted, [&](auto& one) { return one.second == count; });
    constexpr sockaddr nobody{AF_UNSPEC, {}};
    // Ends the connection at once: after a normal close the library would still read everything.
    ::connect(his, &nobody, sizeof nobody);
    ::close(his);
  }
  void count_calls(const std::string& caller, int more) {
    if (const auto found = greeted.find(caller); found != greeted.end()) (*found->second)(more);
  }
};

struct TooMany final : grpc::ServerGenericBidiReactor {
  TooMany() { Finish({grpc::StatusCode::RESOURCE_EXHAUSTED, "too many calls at once"}); }
  void OnDone() override { delete this; }
};

std::map<std::string, std::weak_ptr<Entrance>> entrances;  // by address; only for the I/O thread

struct Server final : Listener, grpc::CallbackGenericService {
  Accept accept;
  std::string address, version;
  std::shared_ptr<Entrance> entrance = std::make_shared<Entrance>();
  std::unique_ptr<Listener> listening;
  std::unique_ptr<grpc::Server> server;
  // Calls that the main thread hasn't seen yet.
  std::shared_ptr<std::atomic<int>> unmet = std::make_shared<std::atomic<int>>(0);
  ~Server() override {
    listening.reset();
    on_io([this] { entrance->closed = true; });
    if (!server) return;
    // Shuts down at once. A deadline of now() would take longer if the clock were set back, so this one is long past.
    server->Shutdown(std::chrono::system_clock::time_point());
  }
  grpc::ServerGenericBidiReactor* CreateReactor(grpc::GenericCallbackServerContext* context) override {
    if (context->method() != method) return CallbackGenericService::CreateReactor(context);  // answers "unimplemented"
    constexpr int most_unmet = 200;  // per frame; one connection can begin and end thousands
    if (*unmet >= most_unmet) return new TooMany;
    auto link = std::make_shared<Link>();
    auto session = std::make_shared<Session>(link->on);
    link->wire = session;
    link->here = address;
    const auto uri = context->peer();  // "ipv4:127.0.0.1:4711"
    const auto caller = uri.substr(uri.find(':') + 1);
    const auto count = [entrance = entrance, caller](int more) {
      asio::post(io(), [entrance, caller, more] { entrance->count_calls(caller, more); });
    };
    count(1);
    session->gone = [count] { count(-1); };
    link->peer = caller.substr(0, caller.rfind(':'));
    const auto& said = context->client_metadata();
    if (const auto key = said.find(key_header); key != said.end())
      link->key.assign(key->second.data(), key->second.size());
    session->self = session;
    session->context = context;
    context->AddInitialMetadata(version_header, version);
    session->StartSendInitialMetadata();  // at once, not with the first message: the client waits for it
    ++*unmet;
    rt::post([accept = accept, link, unmet = unmet] { --*unmet, accept(std::move(*link)); });
    session->StartRead(&session->in);
    return session.get();
  }
};

}  // namespace

Work lead_to_hub(beast::tcp_stream caller, Bytes said) {
  beast::error_code gone;
  const auto here = caller.socket().local_endpoint(gone);
  const auto known = gone ? entrances.end() : entrances.find(here.address().to_string());
  if (known == entrances.end()) co_return;
  if (const auto entrance = known->second.lock()) co_await entrance->let_in(std::move(caller), std::move(said));
}

Link hub(const std::string& host, int port, HubOptions options) {
  if (indoors()) return call_indoors(host, port, std::move(options.key));
  Link link;
  auto client = std::make_shared<Client>(link.on);
  link.wire = client;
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
      present_address(host) + ":" + std::to_string(port),
      options.encrypted ? grpc::SslCredentials(grpc::SslCredentialsOptions()) : grpc::InsecureChannelCredentials(),
      settings);
  if (!options.key.empty()) client->context.AddMetadata(key_header, options.key);
  client->context.set_deadline(std::chrono::system_clock::now() + options.deadline);
  client->self = client;
  grpc::GenericStub(client->channel).PrepareBidiStreamingCall(&client->context, method, {}, client.get());
  client->StartRead(&client->in);
  client->StartCall();
  return link;
}

std::unique_ptr<Listener> serve_hub(const std::string& address, int port, Accept accept, std::string version) {
  if (indoors()) return listen_indoors(address, port, std::move(accept));
  auto hub = std::make_unique<Server>();
  hub->accept = std::move(accept);
  hub->address = address;
  hub->version = std::move(version);
  grpc::ServerBuilder builder;
  using Kind = grpc::ServerBuilder::experimental_type::ExternalConnectionType;
  hub->entrance->library =
      builder.experimental().AddExternalConnectionAcceptor(Kind::FROM_FD, grpc::InsecureServerCredentials());
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PING_STRIKES, 0);  // otherwise the client's pings end the call
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIME_MS, 5000);    // otherwise a vanished client goes unnoticed
  builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 5000);
  builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);
  builder.AddChannelArgument(GRPC_ARG_MAX_CONCURRENT_STREAMS, 100);  // per connection; the game makes one call
  builder.AddChannelArgument(GRPC_ARG_MAX_METADATA_SIZE, 2048);
  builder.SetMaxReceiveMessageSize(longest_frame);
  grpc::ResourceQuota memory("hub");
  builder.SetResourceQuota(memory.Resize(32 << 20));  // otherwise one caller's endless headers could fill the memory
  builder.RegisterCallbackGenericService(hub.get());
  hub->server = builder.BuildAndStart();
  if (!hub->server) throw rt::RefusedState("The game server can't be started.");
  const auto let_in = [entrance = hub->entrance](beast::tcp_stream caller) {
    return entrance->let_in(std::move(caller));
  };
  hub->listening = listen(address, port, let_in, First::caller);
  hub->port = hub->listening->port;
  asio::post(io(), [address, entrance = std::weak_ptr(hub->entrance)] { entrances[address] = entrance; });
  return hub;
}

}  // namespace net
