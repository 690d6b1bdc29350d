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

bool& MatchTeller::is_printing = initially(false);

SCENE_FIELDS(MatchTeller)

using Score = GameLogicCricket;

void MatchTeller::enabled() {
  if (!is_printing) return;
  InningsGameState::enabled();
  GameOver_M::OnMatchHasFinished.while_enabled({this, &MatchTeller::on_match_finished});
  SuperOverManager_C::requestUpdatePlayerStatsOnSuperOver.while_enabled({this, &MatchTeller::on_super_over_finished});
}

static std::string count_text(int number, const std::string& noun) {
  return std::to_string(number) + " " + noun + (number == 1 ? "" : "s");
}
static std::string result_description(int result) {
  switch (result) {
    case 0:
      return "no run";
    case 4:
      return "FOUR";
    case 6:
      return "SIX";
    case wicket:
      return std::string("OUT, ") + MatchRecord::dismissal_text();
    default:
      return count_text(result, "run");
  }
}

// What the chasing side still needs. Empty if there is no chase, or if it is decided.
static std::string chase_text() {
  auto& match = the_match();
  const int runs = match.runs_required(), balls = match.balls_left();
  if (match.innings() != 1 || runs <= 0 || balls <= 0) return "";
  return std::to_string(runs) + " to win from " + count_text(balls, "ball");
}

void MatchTeller::OnInningsStart() {
  auto& match = the_match();
  if (match.practice()) return;
  const std::string chase = chase_text();
  print_line((match.innings() == 1 ? "\n" : "") + (match.player_bats() ? "You bat" : match.opponent_name() + " bats") +
             (chase.empty() ? "" : ": " + chase));
}

void MatchTeller::OnOverStart() {
  auto& match = the_match();
  if (match.practice() || match.overs() == 0) return;
  const std::string chase = chase_text();
  const bool is_last_over = match.balls_left() == match.balls_per_over();
  print_line(is_last_over && !chase.empty() ? "\nThe last over: " + chase : "");
}

void MatchTeller::OnUpdatingScores() {
  auto& match = the_match();
  if (match.practice()) return;
  auto name = [](int character) { return CharacterSystem4_Data::GetCharacterName(character); };
  const std::string chase = chase_text();
  print_line(std::to_string(match.overs()) + "." + std::to_string(match.balls_of_over()) + "  " + name(match.bowler()) +
             " to " + name(match.striker()) + ": " + result_description(match.result()) + "  (" +
             std::to_string(match.score()) + "-" + std::to_string(match.wickets()) +
             (chase.empty() ? "" : ", " + chase) + ")");
}

void MatchTeller::on_super_over_finished() {
  print_line("End of the over: " + count_text(Score::currentScore[0], "run"));
}

// Follows the winner's name.
static std::string victory_text() {
  const int first = Score::currentScore[0], second = Score::currentScore[1], balls_left = the_match().balls_left();
  const auto links = PalvenorNetworkManager::instance;
  if (links && links->IsGameOverByDisconnected()) return ", as the other side has left";
  const std::string scores =
      ", " + std::to_string(std::max(first, second)) + " to " + std::to_string(std::min(first, second));
  if (const auto tie_break = MatchDrawWinnerCalculator::currentWintype; first == second)
    return (tie_break ? std::string(" with more ") + MatchDrawWinnerCalculator::decided_by[tie_break]
                      : " by batting first") +
           ", as the scores are level" + scores;
  if (first > second) return " by " + count_text(first - second, "run") + scores;
  return (balls_left > 0 ? " with " + count_text(balls_left, "ball") + " left" : " off the last ball") + scores;
}

void MatchTeller::on_match_finished(bool won) {
  print_line("\n" + (won ? "You have" : the_match().opponent_name() + " has") + " won" + victory_text());
}

}  // namespace game
