// The banner for the result of a ball: runs, or OUT! The word OUT! doesn't wait for the end of the ball: it appears
// when the ball is caught or hits the stumps.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ScoreOutcome_C : public Component {
 public:
  static Ref<ScoreOutcome_C>& instance;
  Ref<Picture> ScoreOutcomeImage, OutImage;
  std::string zero, one, two, three, four, six, outSprite;

  void ShowScoreOutcome();
  void HideScoreAnimation();
  void announce_out(double delay_seconds);  // call at the moment of a wicket
  void on_match_over();                     // a ball still in play shows nothing more

  SCENE_CLASS(ScoreOutcome_C)

 private:
  void created() override { instance = this; }
  void enabled() override;
  void started() override { preload_pictures(); }
  void on_ball_started();
  void move_word_to_corner();
  void preload_pictures() const;  // preloads the pictures, so that the next banner appears at once
  void ShowScoreAnimation();
  void ShowRunsScored();
  void drop_word();
  void on_word_landed();
  bool is_out_announced_ = false, match_is_over_ = false;
};

inline void hide_score_outcome() {  // does nothing in a scene without the banner
  if (ScoreOutcome_C::instance) ScoreOutcome_C::instance->HideScoreAnimation();
}

inline void announce_out(double delay_seconds = 0) {
  if (ScoreOutcome_C::instance) ScoreOutcome_C::instance->announce_out(delay_seconds);
}

}  // namespace game
