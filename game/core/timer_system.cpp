#include "game/core/timer_system.hpp"

#include "engine/input/keys.hpp"
#include "engine/platform/device.hpp"
#include "engine/storage/preferences.hpp"
#include "game/core/date_time.hpp"
#include "game/core/preference.hpp"

namespace game {

SCENE_FIELDS(TimerSystem, timerText, duration, deleteAllFile)

static const std::pair<const char*, int Duration::*> stored_fields[] = {
    {"hour", &Duration::hour},           {"minute", &Duration::minute},
    {"second", &Duration::second},       {"isCompleted", &Duration::isCompleted},
    {"isStarted", &Duration::isStarted}, {"ShouldShowHour", &Duration::ShouldShowHour}};
static const DevicePreference<int> timer_count{"LengthOfDuration"};
static const DevicePreference<std::string> last_save{"previousDateTIme"};

std::string Duration::text() const {
  const auto minute_text = std::to_string(minute) + " : " + std::to_string(second);
  return ShouldShowHour == 1 ? std::to_string(hour) + " : " + minute_text : minute_text;
}

void TimerSystem::started() {
  if (deleteAllFile) preferences::remove_all();
  else LoadTimerData();
}

// ---- storage, for the time when the game isn't running

void TimerSystem::SaveTimerData() {
  timer_count.set(int(durationsCurrent.size()));
  last_save.set(DateTime::utc_now().text());
  for (std::size_t i = 0; i < durationsCurrent.size(); ++i)
    for (auto [name, field] : stored_fields)
      DevicePreference<int>{name + std::to_string(i)}.set(durationsCurrent[i].*field);
}

static void advance(Duration& timer, double seconds) {
  timer.total_seconds(std::abs(seconds) >= 86400 ? 0 : int(std::max(0.0, timer.total_seconds() - seconds)));
  if (timer.total_seconds() == 0) {
    timer.isCompleted = 1;
    timer.isStarted = 0;
  }
}

void TimerSystem::LoadTimerData() {
  stop_routines();
  previousDateTIme = last_save.get();
  const auto saved_count = std::min<std::size_t>(duration.size(), std::max(0, timer_count.get()));
  durationsCurrent = duration;
  const auto saved_at = DateTime::read(previousDateTIme);
  for (std::size_t i = 0; i < saved_count; ++i) {
    for (auto [name, field] : stored_fields)
      durationsCurrent[i].*field = DevicePreference<int>{name + std::to_string(i)}.get();
    if (saved_at) advance(durationsCurrent[i], std::floor(DateTime::utc_now() - *saved_at));
  }
  for (std::size_t i = 0; i < duration.size(); ++i)
    if (saved_count == 0 || durationsCurrent[i].isCompleted == 0) StartTimerInstance(int(i), timerText.at(i));
}

void TimerSystem::app_paused(bool paused) {
  isGamePause = paused;
  if (deleteAllFile) return;
  if (paused) SaveTimerData();
  else LoadTimerData();
}
void TimerSystem::app_quitting() {
  if (!deleteAllFile) SaveTimerData();
}

// ---- running

void TimerSystem::StartTimerInstance(int index, Ref<Label> label) {
  label->text = durationsCurrent.at(index).text();
  start(StartTimer(index, label));
}

Routine TimerSystem::StartTimer(int index, Ref<Label> label) {
  durationsCurrent[index].isStarted = 1;
  while (!isGamePause && durationsCurrent[index].total_seconds() > 0) {
    co_await seconds(1);
    Duration& timer = durationsCurrent[index];
    timer.total_seconds(timer.total_seconds() - 1);
    label->text = timer.text();
  }
  Duration& timer = durationsCurrent[index];
  if (timer.total_seconds() <= 0) {
    timer.isCompleted = 1;
    timer.isStarted = 0;
  }
}

void TimerSystem::ReStartTimer() {
  for (std::size_t i = 0; i < durationsCurrent.size(); ++i) {
    if (durationsCurrent[i].isCompleted != 1) continue;
    durationsCurrent[i] = duration[i];
    StartTimerInstance(int(i), timerText.at(i));
  }
}

void TimerSystem::update() {
  if (!deleteAllFile && device::developer_build() && key_pressed("r")) ReStartTimer();
}

}  // namespace game
