// "Refer and win": shows the player's referral code, accepts one code of a friend, and rewards the player for the first
// three friends who use theirs.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/text_field.hpp"
#include "records/social.hpp"

namespace game {

struct ReferralCodeInfo {
  std::string referral_code;
  int is_already_referred = 0;
  JSON_FIELDS(referral_code, is_already_referred)
};

class InviteFriend_C : public Component {
 public:
  using Referrals = std::vector<records::Referrals>;
  static ReferralCodeInfo& refferal_code_info;
  static Referrals& referrals;

  bool showInviteAFriendNow = true;
  Ref<Label> rewardCodeText;
  Ref<TextField> Referral_Code_Input;
  Ref<Node> EnterCodeField, GemShower;
  Ref<Rect> RewardView;
  std::vector<Ref<Button>> Rewards;
  std::vector<Ref<Node>> Ticks;
  Ref<Rect> Reward2Rect, Reward3Rect, Reward2RectDup, Reward3RectDup;

  void OnInviteAFriendButtonClick();
  void prepare();  // call when opening the screen
  void ServerCheck();
  static bool ShouldSendRequestGetRefferalCode();
  void RequestGetRefferalCode();
  void UpdateRewardCode(const std::string& answer);
  void UpdateYourRewardCodeUI();
  void UpdateReferralCodeUse();
  static void UpdateRefferalCodeStats(const records::ReferralCodeStats& stats, const std::string& code);

  void OnClickVerifyButton();
  void RequestVerifyRefferalCode(const std::string& code);
  void OnVerifyRefferalCodeSuccess();
  static void OnVerifyRefferalCodeFailure(const std::string& code);
  void RequestVerifyCodeInDeepLink(const std::string& text);
  static void RequestVerifyCodeInDeepLinkStatic(const std::string& text);
  static void RequestVerifyRefferalCodeOnDynamicLinkClick(const std::string& code);

  static void GiveReferralReward(const Referrals& new_referrals, const Referrals& old_referrals);
  static void show_pending_referrals();  // shows pending news as soon as this screen exists
  void AutoOpenInviteAFriend();
  void show_rewards(const Referrals& new_referrals, const Referrals& old_referrals);
  Routine AnimateRewards(Referrals new_referrals, Referrals old_referrals);
  void AssignRewardsLocally(int slot);
  void OnRewardClick(int reward);
  void AnimateRewardObjects(const Ref<Rect>& picture, Vector2 to);

  void CloseInviteFriendsPopUp();
  void OnSendInviteButtonClick();
  SCENE_CLASS(InviteFriend_C)

 private:
  // Referrals now and before; pending until the screen exists.
  static std::optional<std::pair<Referrals, Referrals>>& pending_referrals_;
};

}  // namespace game
