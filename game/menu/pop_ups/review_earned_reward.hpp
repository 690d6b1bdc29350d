// Offers an advert before an online match. It earns a review, which saves one batsman from being out. The match begins
// three seconds after the advert, or at once if the player skips it.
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
  void showReviewPop();  // call when an advert was watched to the end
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
