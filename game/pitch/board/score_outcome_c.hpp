// The banner that flashes what a ball brought: runs, or out.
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

  SCENE_CLASS(ScoreOutcome_C)

 private:
  void created() override { instance = this; }
  void started() override { read_ahead(); }
  void read_ahead() const;  // the next one shall be there at once
  void ShowScoreAnimation();
  void ShowRunsScored();
};

inline void hide_score_outcome() {  // nothing happens in a scene without the banner
  if (ScoreOutcome_C::instance) ScoreOutcome_C::instance->HideScoreAnimation();
}

}  // namespace game
