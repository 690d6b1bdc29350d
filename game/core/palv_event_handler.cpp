#include "game/core/palv_event_handler.hpp"

namespace Palvenor::EventSystem {

void PalvEventHandler::AddListener(EventID id, const Callback& callback, int rank) { eventTable.at(id).add(callback, rank); }

void PalvEventHandler::RemoveListener(EventID id, const Callback& callback) { eventTable.at(id) -= callback; }

void PalvEventHandler::while_enabled(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).while_enabled(callback, rank);
}

void PalvEventHandler::TriggerEvent(EventID id, const Payload& payload) {
  if (id >= 0 && id < EVENT_COUNT) eventTable[id](payload);
}

void PalvEventHandler::CleanUpTable() {
  for (auto& listeners : eventTable) listeners.clear();
}

}  // namespace Palvenor::EventSystem
