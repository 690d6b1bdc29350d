#include "game/menu/progress/rival_plate.hpp"

#include "game/club/career/rivals.hpp"
#include "game/core/date_time.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

SCENE_FIELDS(RivalPlate, claim, score, face)

bool RivalPlate::show() {
  const auto& [met, rival, beat_him, comes_from] = Rivals::told;
  if (!rival || rival->characters.empty()) return false;
  const std::string whole_name = rival->name.value_or(""), name = plain(Rivals::first_name(whole_name));
  const bool today = DateTime::epoch().plus_seconds(double(comes_from)).to_local() <= DateTime::now();
  claim->text = beat_him ? "Get even with " + name : name + " wants revenge";
  score->text =
      Rivals::standing_with(rival->rId.value_or(""), whole_name) + (today ? ". Again today?" : ". Again tomorrow?");
  face->picture = character_portrait(rival->characters.front());
  return true;
}

void RivalPlate::open_career() {
  const auto& rival = *Rivals::told.rival;
  const auto number = [](const records::Text& text) { return StringExtensions::ToInt(text.value_or("")); };
  NavigationManager::instance->OpenPlayerStatsExpanded(rival.rId.value_or(""), rival.name.value_or(""),
                                                       number(rival.logoid), number(rival.Jersy),
                                                       rival.country.value_or(""), "dashboard");
}

}  // namespace game
