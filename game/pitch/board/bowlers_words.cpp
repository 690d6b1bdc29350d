#include "game/pitch/board/bowlers_words.hpp"

#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

namespace {
constexpr int perfect_timing = 1, soft = 3;  // of a hit

std::string on_the_glow(const BowlersChoice& choice) {
  return choice.gold ? "You bowled on gold: " : "You bowled on green: ";
}
std::string where_it_was(const BowlersChoice& choice) {
  return (choice.gold ? "Gold was " : "Green was ") + choice.better;
}

// Of ten directions few may hit a ball; else he could have done better.
std::string hard_to_hit() {
  const int hits = 10 - temptation_of(AllDeliveries2::GetDeliveryKey()).misses;
  return hits > 4 ? "It went past the bat" : "Only " + std::to_string(hits) + " of 10 swipes hit that ball";
}

std::string why_it_cost_runs(const BowlersChoice& choice, const std::string& else_said) {
  return choice.by_itself         ? "It went by itself. Drag the card!"
         : !choice.better.empty() ? where_it_was(choice)
                                  : else_said;
}
}  // namespace

BowlersWord word_on_runs(const BowlersChoice& choice, const std::string& fielder) {
  using enum Verdict;
  const int runs = the_match().result_to_show(), timing = Ball3ControllerNew_M::instance->selectedShotTimingWindow;
  if (!the_match().shot().connects) return {"MISSED", good, hard_to_hit()};
  if (the_match().shot().dummy) return {"BLOCKED", good, "On the stumps: he had to block"};
  if (timing == soft && runs >= 2) return {"SOFT HIT", wrong, why_it_cost_runs(choice, "Nobody near: they ran twice")};
  if (timing == soft)
    return {"SOFT HIT", good,
            !choice.best  ? fielder + " was near"
            : choice.gold ? "On gold: a hard hit may be caught"
                          : on_the_glow(choice) + fielder + " was near"};
  if (runs < 2)
    return {"STOPPED", good, choice.best ? on_the_glow(choice) + fielder + " was there" : fielder + " was in the way"};
  if (runs < 4) return {"THEY RUN", wrong, why_it_cost_runs(choice, fielder + " had far to go")};
  if (timing == perfect_timing)
    return {"PERFECT HIT", wrong,
            why_it_cost_runs(choice,
                             choice.best ? "Your ball was good! No fielder reaches that" : "No fielder reaches that")};
  return {"NOBODY THERE", wrong, why_it_cost_runs(choice, "Your field has a gap there")};
}

std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder) {
  const Shot shot = the_match().shot();
  if (choice.by_itself) return "Lucky! It went by itself.";
  if (!caught)
    return !shot.connects ? "You aimed at the stumps: he missed!"
           : choice.best  ? on_the_glow(choice) + "onto the stumps!"
                          : "Off the edge onto the stumps!";
  if (shot.out != OutType::Runs)
    return choice.best      ? on_the_glow(choice) + "only an edge!"
           : *choice.length ? choice.length + std::string(": only an edge!")
                            : "Only the edge of the bat";
  if (choice.best) return on_the_glow(choice) + fielder + (dive ? " dived for it!" : " was waiting!");
  return fielder + " was waiting there, too!";
}

}  // namespace game
