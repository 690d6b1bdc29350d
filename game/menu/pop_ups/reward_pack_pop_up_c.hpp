// The welcome pack: a character, a jersey, shoes and coins. Every signed-in player can claim it once.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Confetti;

class RewardPackPopUp_C : public Component {
 public:
  static Ref<RewardPackPopUp_C>& instance;
  static bool& isAutoOpen;  // opened by the dashboard, not by the player

  std::vector<Ref<Rect>> banners;
  std::vector<Ref<Group>> rewardItems, plusIcons;
  Ref<Group> otherPurchaseHolder;
  Ref<Label> otherPurchaseText;
  Ref<Node> claimButton, receivedMark, SignInButton, coinRainEffect;

  void PrepareRewardPackPopUp();
  void Claim();
  void SignIn();
  void ClosePackPopUp();
  static void EventWelcomePackOpen();
  static void EventWelcomePackAutoOpen();
  static void EventWelcomePackClose();

  // ---- promised: the game itself calls none of these
  static void RewardItemsForValuePack();

  SCENE_CLASS(RewardPackPopUp_C)

 protected:
  void created() override { instance = this; }
  void started() override;
  void destroyed() override;

 private:
  void RewardItemsForWelcomePack();
  Routine AnimateBanners();
  Routine AnimateOtherPurchase();
  static bool& is_received_;  // as the pop-up shows it
};

}  // namespace game
