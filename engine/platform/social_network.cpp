#include "engine/platform/social_network.hpp"

#include <algorithm>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"

namespace rt::social_network {

namespace {
constexpr RealTime response_delay = 200ms;
constexpr const char* key = "SocialNetworkUser";

struct State {
  bool initialised = false;
  std::vector<std::string> requested, granted;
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
    for (const Person& person : people())
      if (person.id != me->id) friends.push_back(Json::Members{{"id", person.id}, {"name", person.name}});
    return {"", Json(Json::Members{{"data", friends}}).write()};
  }
  const auto slash = path.find("/picture");
  const Person* person = slash == path.npos ? nullptr : find(path.substr(0, slash));
  const auto picture = person ? read_whole_file(installed_path("assets/" + person->picture + ".png")) : std::nullopt;
  if (!picture) return {"there is no such thing", ""};
  return {"", *picture};
}

Task<> answer_later(std::string path, std::function<void(const Reply&)> answer) {
  co_await delay(response_delay);
  answer(reply_to(path));
}
Task<> initialise_later(std::function<void()> done) {
  co_await delay(response_delay);
  state.initialised = true;
  done();
}
}  // namespace

const std::vector<Person>& people() {
  static const auto all = read_json<std::vector<Person>>(
      read_whole_file(installed_path("data/settings/social_network.json")).value_or("[]"));
  return all;
}

bool initialised() { return state.initialised; }
void initialise(std::function<void()> done) { initialise_later(std::move(done)); }
void activate_app() {}

std::string user_id() { return preferences::get_text(key); }
bool logged_in() { return !user_id().empty(); }
const std::vector<std::string>& permissions() { return state.granted; }

void log_in(std::vector<std::string> permissions, std::function<void()> done) {
  state.requested = std::move(permissions);
  state.done = std::move(done);
  if (open_login_page) open_login_page();
  else on_user_chosen("");
}
void on_user_chosen(const std::string& id) {
  if (!id.empty() && find(id)) {
    preferences::set_text(key, id);
    state.granted = state.requested;
  }
  if (auto done = std::exchange(state.done, {})) done();
}
void log_out() { preferences::remove(key); }

void get(const std::string& path, std::function<void(const Reply&)> answer) { answer_later(path, std::move(answer)); }

}  // namespace rt::social_network
