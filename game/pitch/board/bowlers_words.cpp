#include "game/pitch/board/bowlers_words.hpp"

#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

static std::string where_it_was_good(const BowlersChoice& choice) {
  return !choice.glowed ? "Right spot: " : choice.gold ? "You bowled on gold: " : "You bowled on green: ";
}

static std::string better_place(const BowlersChoice& choice) {
  const std::string place = !choice.glowed ? "The best spot" : choice.gold ? "Gold" : "Green";
  return place + " was " + choice.better;
}

static std::string what_the_place_brings(const BowlersChoice& choice) {
  const std::string place = !choice.glowed ? "Right spot: " : choice.gold ? "Good! On gold, " : "Good! On green, ";
  return place + (choice.gold ? "a hard hit may be caught" : "he gets fewer runs");
}

std::string advice_for_bowler(const BowlersChoice& choice) {
  using enum BowlingSwipeInputHandler::SentBy;
  if (choice.sent_by == clock) return "It went by itself. Drag the card!";
  const Shot shot = the_match().shot();
  const int runs = the_match().result_to_show();
  const bool cheap = runs < 2;
  if (!choice.better.empty()) {
    if (choice.sent_by == clock_while_aiming) return "Time was up. Aim and let go!";
    return (cheap ? "Lucky! " : "") + better_place(choice);
  }
  if (!choice.best || !shot.connects || shot.dummy) return "";
  if (runs >= 4) return "Unlucky! Pick another glowing spot";
  return cheap ? what_the_place_brings(choice) : "";
}

std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder) {
  const Shot shot = the_match().shot();
  if (choice.sent_by == BowlingSwipeInputHandler::SentBy::clock) return "Lucky! Next time, drag the card";
  if (!caught)
    return !shot.connects ? "You aimed at the stumps: he missed!"
           : choice.best  ? where_it_was_good(choice) + "onto the stumps!"
                          : "Off the edge onto the stumps!";
  if (shot.out != OutType::Runs)
    return choice.best ? where_it_was_good(choice) + "only an edge!" : "Only the edge of the bat";
  if (choice.best) return where_it_was_good(choice) + fielder + (dive ? " dived for it!" : " was waiting!");
  return fielder + " was waiting there, too!";
}

}  // namespace game
