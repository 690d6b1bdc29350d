#include "game/app/harness/match_teller.hpp"

#include "engine/script/script.hpp"
#include "game/app/harness/match_record.hpp"
#include "game/core/people/characters.hpp"
#include "game/match/flow/game_over_m.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/score/match_draw_winner_calculator.hpp"
#include "game/match/screens/super_over_manager_c.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

bool& MatchTeller::aloud = initially(false);

SCENE_FIELDS(MatchTeller)

using Score = GameLogicCricket;

void MatchTeller::enabled() {
  if (!aloud) return;
  InningsGameState::enabled();
  GameOver_M::OnMatchHasFinished.while_enabled({this, &MatchTeller::match_finished});
  SuperOverManager_C::requestUpdatePlayerStatsOnSuperOver.while_enabled({this, &MatchTeller::super_over_finished});
}

static std::string counted(int number, const std::string& thing) {
  return std::to_string(number) + " " + thing + (number == 1 ? "" : "s");
}
static std::string told(int result) {
  switch (result) {
    case 0:
      return "no run";
    case 4:
      return "FOUR";
    case 6:
      return "SIX";
    case wicket:
      return std::string("OUT, ") + MatchRecord::way_out();
    default:
      return counted(result, "run");
  }
}

// What the chasing side still needs. Empty if there is no chase, or if it is decided.
static std::string still_to_win() {
  auto& match = the_match();
  const int runs = match.runs_required(), balls = match.balls_left();
  if (match.innings() != 1 || runs <= 0 || balls <= 0) return "";
  return std::to_string(runs) + " to win from " + counted(balls, "ball");
}

void MatchTeller::OnInningsStart() {
  auto& match = the_match();
  if (match.practice()) return;
  const std::string needed = still_to_win();
  say((match.innings() == 1 ? "\n" : "") + (match.player_bats() ? "You bat" : match.opponent_name() + " bats") +
      (needed.empty() ? "" : ": " + needed));
}

void MatchTeller::OnOverStart() {
  auto& match = the_match();
  if (match.practice() || match.overs() == 0) return;
  const std::string needed = still_to_win();
  const bool last = match.balls_left() == match.balls_an_over();
  say(last && !needed.empty() ? "\nThe last over: " + needed : "");
}

void MatchTeller::OnUpdatingScores() {
  auto& match = the_match();
  if (match.practice()) return;
  auto name = [](int character) { return CharacterSystem4_Data::GetCharacterName(character); };
  const std::string needed = still_to_win();
  say(std::to_string(match.overs()) + "." + std::to_string(match.balls_of_over()) + "  " + name(match.bowler()) +
      " to " + name(match.striker()) + ": " + told(match.result()) + "  (" + std::to_string(match.score()) + "-" +
      std::to_string(match.wickets()) + (needed.empty() ? "" : ", " + needed) + ")");
}

void MatchTeller::super_over_finished() { say("End of the over: " + counted(Score::currentScore[0], "run")); }

// Follows the winner's name.
static std::string way_of_winning() {
  const int first = Score::currentScore[0], second = Score::currentScore[1], left = the_match().balls_left();
  const auto links = PalvenorNetworkManager::instance;
  if (links && links->IsGameOverByDisconnected()) return ", as the other side has left";
  const std::string scores =
      ", " + std::to_string(std::max(first, second)) + " to " + std::to_string(std::min(first, second));
  if (const auto type = MatchDrawWinnerCalculator::currentWintype; first == second)
    return (type ? std::string(" with more ") + MatchDrawWinnerCalculator::decided_by[type] : " by batting first") +
           ", as the scores are level" + scores;
  if (first > second) return " by " + counted(first - second, "run") + scores;
  return (left > 0 ? " with " + counted(left, "ball") + " left" : " off the last ball") + scores;
}

void MatchTeller::match_finished(bool won) {
  say("\n" + (won ? "You have" : the_match().opponent_name() + " has") + " won" + way_of_winning());
}

}  // namespace game
