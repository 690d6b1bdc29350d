#include "game/core/palv_event_handler.hpp"

#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

static bool told = false;
static std::array<int, EVENT_COUNT> raised{};  // how often

// `wait EVENT_...`: until it is raised again.
static const bool awaited =
    script_wait("EVENT_...: this event of the match is raised", [](const std::string& name) -> std::function<bool()> {
      EventID id{};
      if (name.empty() || std::isdigit(name[0]) || !read_value(name, id)) return {};
      return [id, before = raised[id]] { return raised[id] != before; };
    });

static const bool registered =
    option("--events", "", "says each event of the match with its game time", [](auto&) { told = true; });

namespace Palvenor::EventSystem {

void PalvEventHandler::AddListener(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).add(callback, rank);
}

void PalvEventHandler::RemoveListener(EventID id, const Callback& callback) { eventTable.at(id) -= callback; }

void PalvEventHandler::while_enabled(EventID id, const Callback& callback, int rank) {
  eventTable.at(id).while_enabled(callback, rank);
}

void PalvEventHandler::TriggerEvent(EventID id, const Payload& payload) {
  if (id < 0 || id >= EVENT_COUNT) return;
  ++raised[id];
  if (told) {
    auto* texts = std::get_if<Texts>(&payload);
    const auto names = split(names_of(id));
    say(fixed(now().game, 2) + " event " + std::to_string(id) +
        (std::size_t(id) < names.size() ? " " + std::string(names[id]) : "") +
        (texts && !texts->empty() ? " " + texts->front() : ""));
  }
  eventTable[id](payload);
}

void PalvEventHandler::CleanUpTable() {
  for (auto& listeners : eventTable) listeners.clear();
}

}  // namespace Palvenor::EventSystem
