#include "engine/platform/push.hpp"

#include <map>
#include <memory>

#include "engine/net/net.hpp"
#include "engine/platform/device.hpp"
#include "engine/platform/tray.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
#include "engine/runtime/values.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

namespace rt::push {
namespace {

constexpr RealTime reply_timeout = 6s, reconnect_delay = 2s;  // for a reply, and before reconnecting
constexpr std::size_t max_message_bytes = 8192;

// Only a request has a sentence for people; an answer begins with its code.
void show_in_tray(const std::string& text) {
  const auto sentence = split(text, '|');
  if (!World::current().minimised || sentence.empty() || sentence[0].size() < 2) return;
  constexpr int from_outside = -1;
  tray::show({from_outside, "Cricket", std::string(sentence[0])});
}

struct Service : std::enable_shared_from_this<Service> {
  Relay relay;
  std::function<void(const std::string&)> on_received;
  std::string id, user;
  net::Link link;
  bool is_registered = false;  // the relay has sent the id
  int last_number = 0;
  std::map<int, Done> pending_posts;

  static std::string file() { return player_folder() + "/push"; }

  void connect() {
    link = net::framed_tcp(relay.host, relay.port, 5s, max_message_bytes, net::WhileMinimised::deliver_events);
    link.on->open = [this] { send_hello(); };
    link.on->data = [this](net::Bytes bytes) { handle(Json::read(bytes)); };
    link.on->end = [this](auto&) {
      is_registered = false;
      for (auto& [number, done] : std::exchange(pending_posts, {})) done(false, "The connection has ended");
      reconnect_at(now().real + reconnect_delay);
    };
  }
  // Also while the game is minimised, when tasks stand still.
  void reconnect_at(RealTime time) {
    post_even_minimised([service = weak_from_this(), time] {
      if (const auto self = service.lock()) now().real < time ? self->reconnect_at(time) : self->connect();
    });
  }
  void send_hello() {
    send({{"message", "hello"}, {"application", relay.application}, {"device", device::id()}, {"user", user}});
  }
  void send(const Json::Members& message) { link.send(Json(message).write()); }

  void handle(const Json& message) {
    const auto& kind = message["message"].text();
    if (kind == "hello") {
      is_registered = true;
      if (id == message["id"].text()) return;
      replace_file(file(), id = message["id"].text());
    } else if (kind == "text") {
      const auto text = message["text"].text();
      show_in_tray(text);
      rt::post([self = weak_from_this(), text] {
        if (const auto service = self.lock()) service->on_received(text);
      });
    } else finish_post(int(message["number"].integer()), kind == "posted", message);
  }
  void finish_post(int number, bool posted, const Json& reply) {
    if (const auto pending = pending_posts.extract(number)) pending.mapped()(posted, reply);
  }
  static Task<> expire_post(std::weak_ptr<Service> service, int number) {
    co_await delay(reply_timeout);
    if (const auto self = service.lock()) self->finish_post(number, false, "No reply came");
  }
};

std::shared_ptr<Service>& service = initially();

}  // namespace

void start(Relay relay, std::function<void(const std::string&)> on_received) {
  service = std::make_shared<Service>();
  service->relay = std::move(relay);
  service->on_received = std::move(on_received);
  service->id = read_whole_file(Service::file()).value_or("");
  if (!service->relay.host.empty()) service->connect();
}

void set_external_user(const std::string& id) {
  if (!service) return;
  service->user = id;
  if (service->is_registered) service->send_hello();
}
std::string id() { return service ? service->id : ""; }

void post(Json message, Done done) {
  if (!service || !service->is_registered) return done(false, "There is no connection");
  const int number = ++service->last_number;
  message.at("message") = "post";
  message.at("number") = number;
  service->pending_posts[number] = std::move(done);
  service->link.send(message.write());
  Service::expire_post(service, number);
}

}  // namespace rt::push
