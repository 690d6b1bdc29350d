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

enum class Outcome { shown, none, fail, leave };
Outcome& next_outcome = initially(Outcome::shown);  // how the next one ends; only scripts change it
bool& started = initially(false);
bool& loaded = initially(false);
constexpr RealTime first_pause = 30min, pause_between = 10min;  // for adverts without a reward
int& last_poster = initially(-1);
RealTime& pause_until = initially(first_pause);  // leaves a new player's first match alone

void write_report(const std::string& action, const Json& details = {}) {
  reports::write(reports::Service::others,
                 Json::Members{{"service", "adverts"}, {"told", action}, {"details", details}});
}
void send_events(std::initializer_list<AdvertEvent> kinds) {  // in the next frame, one after the other
  for (const auto kind : kinds) post([kind] { on_event()(kind); });
}
Poster next_poster(double seconds, bool rewards) {  // never the same twice in a row
  const int step = last_poster < 0 ? random_int(0, poster_count) : random_int(1, poster_count);
  last_poster = (std::max(last_poster, 0) + step) % poster_count;
  return {last_poster, seconds, rewards};
}

Task<> advert(Words words) {
  static const std::map<std::string, Outcome> kinds{
      {"none", Outcome::none}, {"fail", Outcome::fail}, {"leave", Outcome::leave}};
  const auto found = kinds.find(words.at(1));
  if (found == kinds.end()) throw BadArgument(words[1], "It is none, fail or leave");
  next_outcome = found->second;
  co_return;
}
const bool registered = script_step("advert", "none|fail|leave", "sets the outcome of the next advert", advert);

}  // namespace

Event<AdvertEvent>& on_event() {
  static Event<AdvertEvent>& event = initially();
  return event;
}

void start(const std::string& key) {
  started = true;
  write_report("start", key);
}
void set_consent(bool allowed) { write_report("consent", allowed); }
void set_paused(bool paused) { write_report(paused ? "paused" : "resumed"); }

bool rewarded_ready() {
  if (next_outcome == Outcome::none) {
    next_outcome = Outcome::shown;
    return false;
  }
  return started && show_poster;
}
void show_rewarded(const std::string& placement) {
  write_report("rewarded video", placement);
  const auto outcome = std::exchange(next_outcome, Outcome::shown);
  if (outcome == Outcome::fail) return send_events({AdvertEvent::rewarded_failed});
  const auto on_closed = [](bool watched) {
    send_events({AdvertEvent::rewarded_opened, AdvertEvent::rewarded_started});
    if (watched) send_events({AdvertEvent::rewarded_ended, AdvertEvent::rewarded});
    send_events({AdvertEvent::rewarded_closed});
  };
  if (outcome == Outcome::leave) on_closed(false);
  else show_poster(next_poster(10, true), on_closed);
}

void request_interstitial() {
  if (!started) return;
  loaded = next_outcome != Outcome::none;
  send_events({loaded ? AdvertEvent::interstitial_ready : AdvertEvent::interstitial_load_failed});
}
bool interstitial_ready() { return loaded && show_poster && now().real >= pause_until; }
void show_interstitial() {
  write_report("interstitial");
  loaded = false;
  pause_until = now().real + pause_between;
  const auto outcome = std::exchange(next_outcome, Outcome::shown);
  if (outcome == Outcome::fail) return send_events({AdvertEvent::interstitial_failed});
  const auto on_closed = [](bool) {
    send_events({AdvertEvent::interstitial_shown, AdvertEvent::interstitial_opened, AdvertEvent::interstitial_closed});
  };
  if (outcome == Outcome::leave) on_closed(false);
  else show_poster(next_poster(4, false), on_closed);
}

}  // namespace rt::adverts
