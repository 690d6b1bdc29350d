#include "game/pitch/board/stake.hpp"

#include "engine/tween/tween.hpp"
#include "game/pitch/board/verdict.hpp"
#include "game/pitch/bowling/bowler.hpp"
#include "game/pitch/context/cricket_rules.hpp"
#include "game/pitch/context/match_calls.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

SCENE_FIELDS(Stake, on_pitch, below_field, what, runs, how_it_stands, in_short)

void Stake::enabled() {
  the_match().while_enabled(EVENT_RECEIVED_BOTH_READY_DELIVERY, {this, &Stake::ball_begins});
  the_match().while_enabled(EVENT_START_NEW_DELIVERY, {this, &Stake::hide});
  BowlerController2::OnBowlerRunupStarts.while_enabled({this, &Stake::bowler_runs});
  MatchCalls::celebration.while_enabled({this, &Stake::hide});  // an absence may end the match
  on_pitch->alpha = below_field->alpha = 0;
}

void Stake::hide() {  // at once: the ring lies there now
  cancel_calls(this);
  for (const auto& group : {on_pitch, below_field}) kill_tweens(Ref<Object>(group)), group->alpha = 0;
}

// Soon he looks there for the ring.
void Stake::bowler_runs() {
  constexpr double is_read = 0.9;
  if (the_match().player_bats()) after(is_read, {this, &Stake::make_way}, replace);
}
void Stake::make_way() { fade_to(on_pitch, 0, 0.2); }

void Stake::ball_begins() {
  const auto& match = the_match();
  hide();
  if (match.tutorial || match.practice() || match.input_stopped() || match.kind() == SUPEROVER) return;
  const auto bowled = std::size_t(std::max(match.balls_of_innings(), 0));
  if (match.innings() == 0) {
    if (bowled <= first_innings_.size()) first_innings_.resize(bowled), first_innings_.push_back(match.score());
    if (match.score() == 0) return void(told_ = 1);  // there is nothing to chase yet
    now_ = match.score() + 1;
  } else {
    now_ = match.runs_required();
    if (bowled == 0) told_ = now_;
    if (now_ < 1 || chase_is_lost(now_, match.balls_left())) return;
  }
  if (!told_) told_ = now_;  // a game that was started again counts on from here
  constexpr double scores_are_told = 0.25;
  after(scores_are_told, {this, &Stake::tell}, replace);
}

// After as many balls. A game that was started again in the second innings hasn't seen the first one.
void Stake::tell_who_is_ahead() {
  const auto& match = the_match();
  const auto bowled = std::size_t(std::max(match.balls_of_innings(), 0));
  how_it_stands->text = "";
  if (match.balls_left() == 1) {
    how_it_stands->text = "LAST BALL!";
    paint(*how_it_stands, Verdict::off);
  } else if (match.innings() == 1 && bowled > 0 && !first_innings_.empty()) {
    const int they_had = bowled < first_innings_.size() ? first_innings_[bowled] : match.target() - 1;
    const int ahead = match.score() - they_had;
    const std::string by = std::to_string(std::abs(ahead));
    how_it_stands->text = ahead > 0 ? by + " AHEAD OF THEM" : ahead < 0 ? by + " BEHIND THEM" : "LEVEL WITH THEM";
    paint(*how_it_stands, ahead > 0 ? Verdict::good : ahead < 0 ? Verdict::wrong : Verdict::off);
  }
}

void Stake::tell() {
  const auto& match = the_match();
  const bool bats = match.player_bats(), chase = match.innings() == 1;
  const char* needed = chase ? (bats ? "YOU NEED" : "THEY NEED") : bats ? "THEY'LL NEED" : "YOU'LL NEED";
  const char* wins = !chase || now_ > 6 ? nullptr
                     : now_ > 4         ? "A SIX WINS IT!"
                     : now_ > 1         ? "A FOUR WINS IT!"
                                        : "ONE RUN WINS IT!";
  if (!bats) {
    in_short->text = wins ? std::string(wins) : needed + (" " + std::to_string(now_));
    told_ = now_;
    return void(fade_to(below_field, 1, 0.2));
  }
  what->text = wins ? wins : needed;
  runs->text = std::to_string(told_);
  tell_who_is_ahead();
  on_pitch->node().local.scale = {1.3f, 1.3f, 1};
  scale_to(&on_pitch->node(), 1, 0.2).ease(Ease::out_back);
  fade_to(on_pitch, 1, 0.12);
  constexpr double is_read = 0.5;
  if (told_ != now_) after(is_read, {this, &Stake::count_on});
}

void Stake::count_on() {  // what the last ball has brought
  told_ = now_;
  runs->text = std::to_string(now_);
  punch_scale(&runs->node(), {0.35f, 0.35f, 0}, 0.35, 3);
}

}  // namespace game
