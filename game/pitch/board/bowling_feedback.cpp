#include "game/pitch/board/bowling_feedback.hpp"

#include "game/pitch/batting/bot_batting_logic.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

static std::string right_place_prefix(const BowlersChoice& choice) {
  return !choice.place_glowed   ? "Right spot: "
         : choice.best_is_catch ? "You bowled on gold: "
                                : "You bowled on green: ";
}

static std::string better_place_text(const BowlersChoice& choice) {
  const std::string place = !choice.place_glowed ? "The best spot" : choice.best_is_catch ? "Gold" : "Green";
  return place + " was " + choice.better_direction;
}

static std::string place_benefit(const BowlersChoice& choice) {
  const std::string place = !choice.place_glowed   ? "Right spot: "
                            : choice.best_is_catch ? "Good! On gold, "
                                                   : "Good! On green, ";
  return place + (choice.best_is_catch ? "a hard hit may be caught" : "he gets fewer runs");
}

static bool can_bowl_again(int runs) {
  const auto& match = the_match();
  return match.balls_left() > 0 && (match.innings() == 0 || match.runs_required() > runs);
}

// A bot decides how hard it hits before it sees the ball. Its hardest hits are sixes from any place. No place stops
// more of its other hits than the best ones.
static bool was_unstoppable(const BowlersChoice& choice) {
  constexpr int most_catchable_runs = 4;
  return !the_match().opponent_is_person() &&
         (choice.better_direction.empty() || BotBattingLogic::GetExpectedResult() > most_catchable_runs);
}

std::string advice_for_bowler(const BowlersChoice& choice) {
  using enum BowlingSwipeInputHandler::SentBy;
  const Shot shot = the_match().shot();
  const int runs = the_match().result_to_show();
  if (!can_bowl_again(runs)) return "";
  if (choice.sent_by == clock) return "It went by itself. Drag the card!";
  if (runs >= 4 && was_unstoppable(choice)) return "No spot could have stopped that!";
  const bool is_cheap = runs < 2;
  if (!choice.better_direction.empty()) {
    if (choice.sent_by == clock_while_aiming) return "Time was up. Aim and let go!";
    return (is_cheap ? "Lucky! " : "") + better_place_text(choice);
  }
  if (runs >= 4) return "He knows that spot now!";
  return choice.best && shot.connects && !shot.dummy && is_cheap ? place_benefit(choice) : "";
}

std::string wicket_feedback(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder) {
  const Shot shot = the_match().shot();
  if (choice.sent_by == BowlingSwipeInputHandler::SentBy::clock) return "Lucky! Next time, drag the card";
  if (!caught)
    return !shot.connects ? "You aimed at the stumps: he missed!"
           : choice.best  ? right_place_prefix(choice) + "onto the stumps!"
                          : "Off the edge onto the stumps!";
  if (shot.out_type != OutType::Runs)
    return choice.best ? right_place_prefix(choice) + "only an edge!" : "Only the edge of the bat";
  if (choice.best) return right_place_prefix(choice) + fielder + (dive ? " dived for it!" : " was waiting!");
  return fielder + " was waiting there, too!";
}

}  // namespace game
