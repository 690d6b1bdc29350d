#include "game/core/event_bus.hpp"

#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace game {

static bool log_events = false;
static std::array<int, EVENT_COUNT> raise_counts{};  // how often each event was raised

// `wait EVENT_...` waits until the event is raised again.
static const bool event_wait_registered =
    script_wait("EVENT_...: this event of the match is raised", [](const std::string& name) -> std::function<bool()> {
      EventID id{};
      if (name.empty() || std::isdigit(name[0]) || !read_value(name, id)) return {};
      return [id, before = raise_counts[id]] { return raise_counts[id] != before; };
    });
static const bool release_wait_registered =
    script_wait("release: the ball leaves the bowler's hand", [](const std::string& name) -> std::function<bool()> {
      if (name != "release") return {};
      const auto release_count = [] {
        return raise_counts[EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME] +
               raise_counts[ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME];
      };
      return [release_count, before = release_count()] { return release_count() != before; };
    });

static const bool registered =
    option("--events", "", "prints each event of the match with its game time", [](auto&) { log_events = true; });

const char* names_of(EventID) {
  return "EVENT_RECEIVED_BOTH_READY_DELIVERY, EVENT_RECEIVED_DELIVERY_OUTCOME, EVENT_RECEIVED_SHOT_SELECTED, "
         "EVENT_ON_OPPONENT_FOUND, EVENT_SET_DELIVERY_NUMBER_SPEED, EVENT_RESET_ANIMATIONS_TO_IDLE, "
         "EVENT_START_NEW_DELIVERY, EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, "
         "EVENT_BATTING_INPUT_AND_DELIVERY_OUTCOME, EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, "
         "EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, "
         "EVENT_BALL3_ANIMATION_AT_END_FRAME, EVENT_ON_GAME_OVER, EVENT_ON_BOWLING_TIMMINGWINDOW_LEVEL_INDEX, "
         "EVENT_ON_SECTOR_MISMATCH, EVENT_ON_SEND_CAMERA_REFERENCE, EVENT_PLAY_CROWD_ANIMATION, "
         "EVENT_RESET_PLAYER_STATS_ON_REMATCH, EVENT_TOUCH_START, EVENT_TOUCH_END, EVENT_TOUCH_MOVE, "
         "EVENT_TOUCH_TAP, EVENT_TOUCH_MOVE_START, EVENT_TOUCH_MOVE_END, EVENT_TOUCH_MOVE_STATIONARY, "
         "EVENT_TOUCH_SWIPE, EVENT_ON_BTN_CLICK_UPDATE_CHARACTER, ONBOARDING_EVENT_READY_DELIVERY, "
         "ONBOARDING_EVENT_RECEIVED_BOTH_READY_DELIVERY, ONBOARDING_EVENT_BALL2_ANIMATION_AT_CONTACT_FRAME, "
         "ONBOARDING_EVENT_BALL2_ANIMATION_AT_STUMPS_FRAME, ONBOARDING_EVENT_BALL2_ANIMATION_AT_KEEPER_FRAME, "
         "ONBOARDING_EVENT_START_NEW_DELIVERY, ONBOARDING_EVENT_SET_DELIVERY_NUMBER_SPEED, "
         "ONBOARDING_EVENT_BATTING_INPUT_AND_DELIVERY_OUTCOME, ONBOARDING_EVENT_RECEIVED_SHOT_SELECTED, "
         "ONBOARDING_EVENT_BALL3_ANIMATION_AT_END_FRAME, ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, "
         "ONBOARDING_EVENT_ON_INNINGS_START, ONBOARDING_EVENT_ON_OVER_START, "
         "ONBOARDING_EVENT_ON_SHOT_BEING_SELECTED, ONBOARDING_EVENT_ON_FIELDING_SIMULATION, "
         "ONBOARDING_EVENT_ON_UPDATING_SCORES, ONBOARDING_EVENT_ON_BATTING_INTRO, "
         "ONBOARDING_EVENT_ON_BOWLING_INTRO, ONBOARDING_EVENT_ON_BATSMAN_CHANGED, "
         "ONBOARDING_EVENT_ON_WRONG_BATTING_INTRO_INPUT, ONBOARDING_EVENT_ON_CORRECT_BATTING_INTRO_INPUT, "
         "ONBOARDING_EVENT_ON_WRONG_TIMMING_INTRO_INPUT, ONBOARDING_EVENT_ON_CORRECT_TIMMING_INTRO_INPUT, "
         "ONBOARDING_EVENT_ON_NO_INPUT, ONBOARDING_EVENT_ON_SECTOR_MISMATCH, ONBOARDING_EVENT_ON_EARLY_MISS, "
         "ONBOARDING_EVENT_ON_PERFECT_TIMMING, ONBOARDING_EVENT_ON_OK_TIMMING, ONBOARDING_EVENT_ON_OK_TIMMING_TW3, "
         "ONBOARDING_EVENT_ON_LATE_MISS, ONBOARDING_EVENT_ON_SCORE_UPDATE_PER_DELIVERY, "
         "ONBOARDING_EVENT_ON_OVER_COMPLETED, ONBOARDING_EVENT_ON_GAME_COMPLETED, "
         "ONBOARDING_EVENT_ON_BOWLING_TIMMINGWINDOW_LEVEL_INDEX, ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO, "
         "ONTIME_SCALE_CHANGED_TO_ONE_AFETR_WATCH_ADS, POPUP_SOUND_EVENT, EVENT_ON_MOVE_PLAYER_TO_LEFT, "
         "EVENT_ON_MOVE_PLAYER_TO_RIGHT, OnBATSMANPOSITION_RECIEVED";
}

WrongKind::WrongKind() : logic_error("an event's value is of another kind") {}

namespace {
template <class T>
const T& checked_value(bool is_right_kind, const T& value) {
  if (!is_right_kind) throw WrongKind();
  return value;
}
}  // namespace

Value::operator const std::string&() const { return checked_value(kind_ == Kind::text, text_); }
Value::operator int() const { return checked_value(kind_ == Kind::integer, integer_); }
Value::operator float() const { return checked_value(kind_ == Kind::number, number_); }

Payload::Payload() = default;
Payload::Payload(Texts texts) : kind_(Kind::texts), texts_(std::move(texts)) {}
Payload::Payload(Table table) : kind_(Kind::table), table_(std::move(table)) {}
Payload::Payload(int integer) : kind_(Kind::integer), integer_(integer) {}
Payload::Payload(float number) : kind_(Kind::number), number_(number) {}
Payload::Payload(bool flag) : kind_(Kind::flag), flag_(flag) {}
Payload::Payload(Ref<Object> object) : kind_(Kind::object), object_(object) {}
Payload::Payload(const Payload&) = default;
Payload::~Payload() = default;
Payload::operator const Texts&() const { return checked_value(kind_ == Kind::texts, texts_); }
Payload::operator const Table&() const { return checked_value(kind_ == Kind::table, table_); }
Payload::operator const int&() const { return checked_value(kind_ == Kind::integer, integer_); }
Payload::operator const float&() const { return checked_value(kind_ == Kind::number, number_); }
Payload::operator const bool&() const { return checked_value(kind_ == Kind::flag, flag_); }
const Ref<Object>& Payload::object() const { return checked_value(kind_ == Kind::object, object_); }

namespace Palvenor::EventSystem {

std::array<Event<const Payload&>, EVENT_COUNT>& PalvEventHandler::eventTable = initially();

void PalvEventHandler::AddListener(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).add(callback, rank);
}

void PalvEventHandler::RemoveListener(EventID id, const Callback& callback) { eventTable.at(id) -= callback; }

void PalvEventHandler::while_enabled(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).while_enabled(callback, rank);
}

void PalvEventHandler::TriggerEvent(EventID id, const Payload& payload) {
  if (id < 0 || id >= EVENT_COUNT) return;
  ++raise_counts[id];
  if (log_events) {
    auto* texts = payload.texts();
    const auto names = split(names_of(id));
    print_line(fixed(now().game, 2) + " event " + std::to_string(id) +
               (std::size_t(id) < names.size() ? " " + std::string(names[id]) : "") +
               (texts && !texts->empty() ? " " + texts->front() : ""));
  }
  eventTable[id](payload);
}

void PalvEventHandler::CleanUpTable() {
  for (auto& listeners : eventTable) listeners.clear();
}

}  // namespace Palvenor::EventSystem

}  // namespace game
