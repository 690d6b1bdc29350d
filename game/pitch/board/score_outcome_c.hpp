// The banner that flashes what a ball brought: runs, or out. Who is out needn't wait for the ball's end: the word falls
// like a stamp as the ball is caught or the stumps break.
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
  void call_out(double later);  // in the moment in which a wicket falls
  void match_is_over();         // a ball that is still on its way says no more

  SCENE_CLASS(ScoreOutcome_C)

 private:
  void created() override { instance = this; }
  void enabled() override;
  void started() override { read_ahead(); }
  void ball_begins();
  void make_room_for_batter();
  void read_ahead() const;  // the next one shall be there at once
  void ShowScoreAnimation();
  void ShowRunsScored();
  void fall();
  void land();
  bool called_ = false, match_is_over_ = false;
};

inline void hide_score_outcome() {  // nothing happens in a scene without the banner
  if (ScoreOutcome_C::instance) ScoreOutcome_C::instance->HideScoreAnimation();
}

inline void call_out(double later = 0) {
  if (ScoreOutcome_C::instance) ScoreOutcome_C::instance->call_out(later);
}

}  // namespace game
