#include "game/core/palv_event_handler.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

static bool told = false;
static const bool registered = option("--events", "", "says each event of the match with its game time", [](auto&) { told = true; });

namespace Palvenor::EventSystem {

void PalvEventHandler::AddListener(EventID id, const Callback& callback, int rank) { eventTable.at(id).add(callback, rank); }

void PalvEventHandler::RemoveListener(EventID id, const Callback& callback) { eventTable.at(id) -= callback; }

void PalvEventHandler::while_enabled(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).while_enabled(callback, rank);
}

void PalvEventHandler::TriggerEvent(EventID id, const Payload& payload) {
  if (id < 0 || id >= EVENT_COUNT) return;
  if (told) {
    auto* texts = std::get_if<Texts>(&payload);
    say(fixed(now().game, 2) + " event " + std::to_string(id) + (texts && !texts->empty() ? " " + texts->front() : ""));
  }
  eventTable[id](payload);
}

void PalvEventHandler::CleanUpTable() {
  for (auto& listeners : eventTable) listeners.clear();
}

}  // namespace Palvenor::EventSystem
