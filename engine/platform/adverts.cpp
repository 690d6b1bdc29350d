#include "engine/platform/adverts.hpp"

#include <map>

#include "engine/platform/reports.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/random.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
#include "engine/script/script.hpp"

namespace rt::adverts {
namespace {

enum class Next { shown, none, fail, leave };
Next& next = initially(Next::shown);  // how the next one ends; only scripts change it
bool& started = initially(false);
bool& loaded = initially(false);
constexpr Real first = 30min, between_two = 10min;  // for adverts without a reward
int& last = initially(-1);
Real& pause_until = initially(first);  // leaves a new player's first match alone

void note(const std::string& what, const Json& details = {}) {
  reports::write(reports::Service::others, Json::Members{{"service", "adverts"}, {"told", what}, {"details", details}});
}
void tell(std::initializer_list<Happened> all) {  // in the next frame, one after the other
  for (const auto what : all) post([what] { happened()(what); });
}
Poster another(double seconds, bool rewards) {  // never the same twice in a row
  const int step = last < 0 ? random_int(0, posters) : random_int(1, posters);
  last = (std::max(last, 0) + step) % posters;
  return {last, seconds, rewards};
}

Task<> advert(Words words) {
  static const std::map<std::string, Next> kinds{{"none", Next::none}, {"fail", Next::fail}, {"leave", Next::leave}};
  const auto found = kinds.find(words.at(1));
  if (found == kinds.end()) throw BadArgument(words[1], "It is none, fail or leave");
  next = found->second;
  co_return;
}
const bool registered = script_step("advert", "none|fail|leave", "sets the outcome of the next advert", advert);

}  // namespace

Event<Happened>& happened() {
  static Event<Happened>& event = initially();
  return event;
}

void start(const std::string& key) { started = true, note("start", key); }
void consent(bool given) { note("consent", given); }
void paused(bool paused) { note(paused ? "paused" : "resumed"); }

bool rewarded_ready() {
  if (next == Next::none) return next = Next::shown, false;
  return started && show_poster;
}
void show_rewarded(const std::string& placement) {
  note("rewarded video", placement);
  const auto what = std::exchange(next, Next::shown);
  if (what == Next::fail) return tell({Happened::rewarded_failed});
  const auto end = [](bool seen) {
    tell({Happened::rewarded_opened, Happened::rewarded_started});
    if (seen) tell({Happened::rewarded_ended, Happened::rewarded});
    tell({Happened::rewarded_closed});
  };
  if (what == Next::leave) end(false);
  else show_poster(another(10, true), end);
}

void request_interstitial() {
  if (!started) return;
  loaded = next != Next::none;
  tell({loaded ? Happened::interstitial_ready : Happened::interstitial_load_failed});
}
bool interstitial_ready() { return loaded && show_poster && now().real >= pause_until; }
void show_interstitial() {
  note("interstitial");
  loaded = false, pause_until = now().real + between_two;
  const auto what = std::exchange(next, Next::shown);
  if (what == Next::fail) return tell({Happened::interstitial_failed});
  const auto end = [](bool) {
    tell({Happened::interstitial_shown, Happened::interstitial_opened, Happened::interstitial_closed});
  };
  if (what == Next::leave) end(false);
  else show_poster(another(4, false), end);
}

}  // namespace rt::adverts
