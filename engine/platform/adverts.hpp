// A service that shows adverts over the whole screen. Ours shows posters of invented firms. The game stands still
// beneath an advert, and learns what happened in the first frame afterwards.
#pragma once
#include <functional>
#include <string>

#include "engine/runtime/event.hpp"

namespace rt::adverts {

enum class AdvertEvent {
  rewarded_opened,
  rewarded_closed,
  rewarded_started,
  rewarded_ended,
  rewarded,  // the player watched it to the end; reported before it closes
  rewarded_failed,
  rewarded_clicked,
  interstitial_ready,
  interstitial_load_failed,
  interstitial_shown,
  interstitial_failed,
  interstitial_clicked,
  interstitial_opened,
  interstitial_closed
};
Event<AdvertEvent>& on_event();

void start(const std::string& key);
void set_consent(bool allowed);
void set_paused(bool paused);
bool rewarded_ready();
void show_rewarded(const std::string& placement);
void request_interstitial();
bool interstitial_ready();
void show_interstitial();

// Draws a poster. `done` is told whether it was watched to its end.
struct Poster {
  int number = 0;
  double seconds = 0;
  bool rewards = false;
};
inline constexpr int poster_count = 10;
inline std::function<void(Poster, std::function<void(bool watched)> done)> show_poster;

}  // namespace rt::adverts
