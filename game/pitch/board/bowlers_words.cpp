#include "game/pitch/board/bowlers_words.hpp"

#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

static std::string on_the_glow(const BowlersChoice& choice) {
  return choice.gold ? "You bowled on gold: " : "You bowled on green: ";
}

std::string what_his_choice_did(const BowlersChoice& choice, const std::string& fielder) {
  constexpr int perfect_timing = 1, soft = 3;  // timing windows of a hit
  const Shot shot = the_match().shot();
  if (!shot.connects || shot.dummy) return "";
  const int runs = the_match().result_to_show(), timing = Ball3ControllerNew_M::instance->selectedShotTimingWindow;
  if (runs >= 2 && choice.by_itself) return "It went by itself. Drag the card!";
  if (runs >= 2 && !choice.better.empty()) return (choice.gold ? "Gold was " : "Green was ") + choice.better;
  if (!choice.best || choice.by_itself) return "";
  if (runs < 2)
    return timing == soft && choice.gold ? "On gold: a hard hit may be caught"
                                         : on_the_glow(choice) + fielder + " was there";
  return runs >= 4 && timing == perfect_timing ? "Your ball was good! No fielder reaches that" : "";
}

std::string why_he_is_out(const BowlersChoice& choice, bool caught, bool dive, const std::string& fielder) {
  const Shot shot = the_match().shot();
  if (choice.by_itself) return "Lucky! It went by itself.";
  if (!caught)
    return !shot.connects ? "You aimed at the stumps: he missed!"
           : choice.best  ? on_the_glow(choice) + "onto the stumps!"
                          : "Off the edge onto the stumps!";
  if (shot.out != OutType::Runs)
    return choice.best ? on_the_glow(choice) + "only an edge!" : "Only the edge of the bat";
  if (choice.best) return on_the_glow(choice) + fielder + (dive ? " dived for it!" : " was waiting!");
  return fielder + " was waiting there, too!";
}

}  // namespace game
