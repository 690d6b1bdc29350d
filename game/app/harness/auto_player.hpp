// An automatic player that touches the screen: practises, bowls, bats and presses the buttons to continue. Its choices
// depend on the random seed.
#pragma once
#include <map>

#include "engine/engine.hpp"

namespace game {

class AutoPlayer : public Component {
 public:
  enum class BowlingMode { random_ball, at_stumps, at_glow, at_remembered_glow, beside_glow, none };
  // Which balls are hit; the others are left.
  enum class BattingMode { all, two_of_three, none, as_taught, well_timed, all_correct, two_of_three_correct };
  // `practised_fraction`: of the balls, hit as taught in the lessons whatever `batting_mode` says about the others.
  static void start_playing(BattingMode batting_mode = BattingMode::all,
                            BowlingMode bowling_mode = BowlingMode::random_ball, bool is_hurried = false,
                            float practised_fraction = 0);
  static void stop_playing();
  // How a player bats and bowls, as scripts write it: "bat=taught", "bowl=glow", "hurries". Throws for other words.
  struct Style {
    BattingMode bats = BattingMode::all;
    BowlingMode bowls = BowlingMode::random_ball;
    bool is_hurried = false;
  };
  static Style style_of(const std::vector<std::string>& words);

 protected:
  void update() override;

 private:
  static Ref<AutoPlayer>& instance;
  void press(const Ref<Component>& button);
  bool press_first_usable(std::initializer_list<const char*> names);  // the first one that can be pressed
  void press_start_button();                                          // as a guest
  bool press_continue_button();
  void bowl();
  Vector2 swipe_to_last_glow(const class BowlingSwipeInputHandler& handler, std::function<Vector2()> choose_swipe);
  static Vector2 swipe_beside_best(const class BowlingSwipeInputHandler& handler,
                                   std::function<Vector2()> choose_swipe);
  void bat();
  bool follows_arrow() const {
    return batting_mode_ == BattingMode::as_taught || batting_mode_ == BattingMode::well_timed;
  }
  void step_across_crease(const class BattingSwipeInputHandler& handler);
  void play_taught_shot();
  bool press_review_button();
  void start_swipe(Vector2 from, Vector2 swipe);
  static bool meets_lesson_goal(const class BowlingSwipeInputHandler& handler, Vector2 swipe);
  static bool hits_stumps(const class BowlingSwipeInputHandler& handler, Vector2 swipe);

  bool was_in_match_ = false;
  BattingMode batting_mode_ = BattingMode::all;
  BowlingMode bowling_mode_ = BowlingMode::random_ball;
  float practised_fraction_ = 0;
  bool skips_pauses_ = false;                    // taps to skip pauses, and ends a match that is already decided
  Ref<class BowlingSwipeInputHandler> bowling_;  // looked up once a match
  Ref<class BpLengthIndicator> ring_;            // the same
  std::vector<Vector2> touch_path_;              // position of the finger in each frame
  std::size_t next_touch_ = 0;
  decltype(now().frame) last_button_search_frame_ = 0;  // last frame in which it looked for buttons
  double shot_moment_ = -1;  // fraction of the ball's flight at which the shot is played; -1: not chosen yet
  std::optional<bool> wants_correct_shot_;      // whether the next shot must go in a right direction; empty: random
  std::optional<int> wanted_position_;          // in the crease, for the next ball; empty: not chosen yet
  double step_moment_ = 0;                      // game time of the first step
  std::optional<double> review_moment_;         // game time at which the offered review is used, if there is still time
  std::map<int, Vector3> last_glow_by_batter_;  // the glowing place for each batter
};

}  // namespace game
