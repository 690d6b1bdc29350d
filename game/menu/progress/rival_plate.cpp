#include "game/menu/progress/rival_plate.hpp"

#include "game/club/career/rivals.hpp"
#include "game/club/servers/server_clock.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

SCENE_FIELDS(RivalPlate, claim, score, face)

bool RivalPlate::show() {
  const auto& rival = Rivals::told.rival;
  const auto* duel = rival ? Rivals::met(rival->rId.value_or("")) : nullptr;
  if (!duel || rival->characters.empty()) return false;
  const std::string whole_name = rival->name.value_or(""), name = plain(Rivals::first_name(whole_name));
  const bool today = server_seconds() >= Rivals::told.comes_from;
  claim->text = duel->won > duel->lost   ? name + " wants revenge"
                : duel->won < duel->lost ? "Get even with " + name
                                         : "You or " + name + "?";
  score->text = Rivals::standing(*duel, whole_name) + (today ? ". Again today?" : ". Again tomorrow?");
  face->picture = character_portrait(rival->characters.front());
  return true;
}

void RivalPlate::open_career() {
  const auto& rival = Rivals::told.rival;
  if (!rival) return;  // the server has just said something else
  const auto number = [](const records::Text& text) { return StringExtensions::ToInt(text.value_or("")); };
  NavigationManager::instance->OpenPlayerStatsExpanded(rival->rId.value_or(""), rival->name.value_or(""),
                                                       number(rival->logoid), number(rival->Jersy),
                                                       rival->country.value_or(""), "dashboard");
}

}  // namespace game
