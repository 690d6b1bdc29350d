#include "game/match/screens/our_best.hpp"

#include "game/club/roster/roster.hpp"
#include "game/core/people/card_pictures.hpp"
#include "game/core/people/characters.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(OurBest, card, face, word, name, figures)

namespace {
constexpr int runs_for_a_wicket = 10;
int worth(const TempCharacterStats& man) {
  return man.pBattingStats.runs + runs_for_a_wicket * man.pBowlingStats.wickets;
}
bool was_close() {  // one hit, or two balls
  const auto& score = GameLogicCricket::currentScore;
  return the_match().player_bats() ? score[0] - score[1] <= 6
                                   : GameLogicCricket::GetTotalBallsLeftInCurrentInnings() <= 2;
}
}  // namespace

std::optional<int> OurBest::character() {
  const auto& side = PlayerRoster2::instance().characterStats;
  const auto best = std::ranges::max_element(side, {}, worth);
  if (best == side.end() || worth(*best) == 0) return {};
  return int(best - side.begin());
}

bool OurBest::find(bool won) {
  const auto man = character();
  if (!man || !GameLogicCricket::is_played_out()) return false;
  const auto& his = PlayerRoster2::instance().characterStats.at(std::size_t(*man));
  const int runs = his.pBattingStats.runs, wickets = his.pBowlingStats.wickets;
  if (!won && !was_close() && runs < 15 && wickets < 2) return false;  // praise for less sounds hollow
  card->picture = rarity_card(CharacterSystem4_Data::GetCharacterRarity(*man));
  face->picture = character_portrait(*man);
  word->text = won ? "MATCH WINNER!" : was_close() ? "SO CLOSE!" : "WELL PLAYED!";
  name->text = CharacterSystem4_Data::GetCharacterName(*man);
  figures->text = runs >= runs_for_a_wicket * wickets
                      ? std::to_string(runs) + " RUNS"
                      : std::to_string(wickets) + (wickets == 1 ? " WICKET" : " WICKETS");
  return true;
}

}  // namespace game
