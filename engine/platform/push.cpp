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

constexpr Real patience = 6s, pause = 2s;  // for a reply, and before reconnecting
constexpr std::size_t longest = 8192;

// Only a request has a sentence for people; an answer begins with its code.
void show_in_tray(const std::string& text) {
  const auto sentence = split(text, '|');
  if (!World::current().minimised || sentence.empty() || sentence[0].size() < 2) return;
  constexpr int from_outside = -1;
  tray::show({from_outside, "Cricket", std::string(sentence[0])});
}

struct Service : std::enable_shared_from_this<Service> {
  Relay relay;
  std::function<void(const std::string&)> received;
  std::string id, user;
  net::Link link;
  bool known = false;  // the relay has sent the id
  int last = 0;
  std::map<int, Done> waiting;

  static std::string file() { return player_folder() + "/push"; }

  void call() {
    link = net::framed_tcp(relay.host, relay.port, 5s, longest, net::Asleep::listens);
    link.on->open = [this] { introduce(); };
    link.on->data = [this](net::Bytes bytes) { hear(Json::read(bytes)); };
    link.on->end = [this](auto&) {
      known = false;
      for (auto& [number, done] : std::exchange(waiting, {})) done(false, "The connection has ended");
      call_again(weak_from_this());
    };
  }
  static Task<> call_again(std::weak_ptr<Service> service) {
    co_await delay(pause);
    if (const auto self = service.lock()) self->call();
  }
  void introduce() {
    say({{"message", "hello"}, {"application", relay.application}, {"device", device::id()}, {"user", user}});
  }
  void say(const Json::Members& message) { link.send(Json(message).write()); }

  void hear(const Json& message) {
    const auto& what = message["message"].text();
    if (what == "hello") {
      known = true;
      if (id == message["id"].text()) return;
      replace_file(file(), id = message["id"].text());
    } else if (what == "text") {
      const auto text = message["text"].text();
      show_in_tray(text);
      rt::post([self = weak_from_this(), text] {
        if (const auto service = self.lock()) service->received(text);
      });
    } else answer(int(message["number"].whole()), what == "posted", message);
  }
  void answer(int number, bool posted, const Json& reply) {
    if (const auto asked = waiting.extract(number)) asked.mapped()(posted, reply);
  }
  static Task<> give_up(std::weak_ptr<Service> service, int number) {
    co_await delay(patience);
    if (const auto self = service.lock()) self->answer(number, false, "No reply came");
  }
};

std::shared_ptr<Service>& service = initially();

}  // namespace

void start(Relay relay, std::function<void(const std::string&)> received) {
  service = std::make_shared<Service>();
  service->relay = std::move(relay);
  service->received = std::move(received);
  service->id = read_whole_file(Service::file()).value_or("");
  if (!service->relay.host.empty()) service->call();
}

void external_user(const std::string& id) {
  if (!service) return;
  service->user = id;
  if (service->known) service->introduce();
}
std::string id() { return service ? service->id : ""; }

void post(Json message, Done done) {
  if (!service || !service->known) return done(false, "There is no connection");
  const int number = ++service->last;
  message.at("message") = "post";
  message.at("number") = number;
  service->waiting[number] = std::move(done);
  service->link.send(message.write());
  Service::give_up(service, number);
}

}  // namespace rt::push
