// Before an online match an advert may earn a review, which keeps a batsman in once. Three seconds after it, or at once
// for who skips it, the match begins.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ReviewEarnedReward : public Component {
 public:
  static Ref<ReviewEarnedReward>& instance;
  Ref<Node> showAdPanel, adRewardPanel;
  Ref<Label> reviewCount, countDownTimertext;

  void show() { node().activate(true); }
  void showAd();
  void showReviewPop();  // an advert has been watched to its end
  void skip();
  SCENE_CLASS(ReviewEarnedReward)

 protected:
  void created() override;
  void enabled() override;
  void disabled() override;
  void update() override;

 private:
  void RewardPanel();
  void start_match();
  double gameCountdown = 3;  // seconds
};

}  // namespace game
