#include "engine/platform/social_network.hpp"

#include <algorithm>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"

namespace rt::social_network {

namespace {
constexpr Real thinking = 200ms;
constexpr const char* key = "SocialNetworkUser";

struct State {
  bool initialised = false;
  std::vector<std::string> asked, granted;
  std::function<void()> done;
};
State& state = initially();

const Person* find(const std::string& id) {
  const auto found = std::ranges::find(people(), id == "me" ? user_id() : id, &Person::id);
  return found == people().end() ? nullptr : &*found;
}

Reply reply_to(const std::string& path) {
  const Person* me = find("me");
  if (!me) return {"nobody is logged in", ""};
  if (path.starts_with("/me?fields")) return {"", write_json(*me)};
  if (path == "/me/friends") {
    Json::List friends;
    for (const Person& one : people())
      if (one.id != me->id) friends.push_back(Json::Members{{"id", one.id}, {"name", one.name}});
    return {"", Json(Json::Members{{"data", friends}}).write()};
  }
  const auto slash = path.find("/picture");
  const Person* who = slash == path.npos ? nullptr : find(path.substr(0, slash));
  const auto picture = who ? read_whole_file(shipped("assets/" + who->picture + ".png")) : std::nullopt;
  if (!picture) return {"there is no such thing", ""};
  return {"", *picture};
}

Task<> answer_later(std::string path, std::function<void(const Reply&)> answer) {
  co_await delay(thinking);
  answer(reply_to(path));
}
Task<> initialise_later(std::function<void()> done) {
  co_await delay(thinking);
  state.initialised = true;
  done();
}
}  // namespace

const std::vector<Person>& people() {
  static const auto all =
      read_json<std::vector<Person>>(read_whole_file(shipped("data/settings/social_network.json")).value_or("[]"));
  return all;
}

bool initialised() { return state.initialised; }
void initialise(std::function<void()> done) { initialise_later(std::move(done)); }
void activate_app() {}

std::string user_id() { return preferences::get_text(key); }
bool logged_in() { return !user_id().empty(); }
const std::vector<std::string>& permissions() { return state.granted; }

void log_in(std::vector<std::string> permissions, std::function<void()> done) {
  state.asked = std::move(permissions), state.done = std::move(done);
  if (login_page) login_page();
  else chosen("");
}
void chosen(const std::string& id) {
  if (!id.empty() && find(id)) {
    preferences::set_text(key, id);
    state.granted = state.asked;
  }
  if (auto done = std::exchange(state.done, {})) done();
}
void log_out() { preferences::remove(key); }

void get(const std::string& path, std::function<void(const Reply&)> answer) { answer_later(path, std::move(answer)); }

}  // namespace rt::social_network
