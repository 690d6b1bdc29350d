#include "game/menu/progress/league/league_over.hpp"

#include "game/core/people/characters.hpp"
#include "game/core/sounds.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/league/krt.hpp"
#include "game/menu/progress/league/league_man.hpp"

namespace game {

SCENE_FIELDS(LeagueOver, home, away, his_logo, other_logo, ribbon, title, his_name, other_name, his_cups, other_cups,
             won, how, man, coins, feast)

void LeagueOver::tell(const records::LeagueResult& result) {
  if (NavigationManager::open_at_once("LeagueOver")) find_any<LeagueOver>()->show(result);
}

void LeagueOver::show(const records::LeagueResult& result) {
  const KrtTeam &his = KRT::team(result.team), &other = KRT::team(result.opponent);
  home->color = his.primaryColor, away->color = other.primaryColor;
  his_logo->picture = KRT::GetTeamLogo(result.team), other_logo->picture = KRT::GetTeamLogo(result.opponent);
  his_name->text = his.fullName, other_name->text = other.fullName;
  his_cups->text = std::to_string(result.team_cups), other_cups->text = std::to_string(result.opponent_cups);

  const bool even = result.team_cups == result.opponent_cups, glad = result.won();
  title->text = glad ? "VICTORY" : even ? "DRAW" : "DEFEAT";
  ribbon->picture = glad ? "ui/ribbon_win" : "ui/ribbon_lose";
  feast->activate(glad);
  play_sound(glad ? PalvSoundManager::PRIZE_REVEAL03 : PalvSoundManager::PRIZE_REVEAL01);

  man->node().activate(result.character >= 0), coins->activate(result.character < 0);
  if (result.character >= 0) {
    man->come(result.character, result.team, true);
    won->text = CharacterSystem4_Data::GetCharacterName(result.character);
    how->text = result.cards > 0 ? "+" + std::to_string(result.cards) + " cards" : "He joins you!";
  } else {
    won->text = "+" + std::to_string(result.coins);
    how->text = "For your cups";
  }
}

}  // namespace game
