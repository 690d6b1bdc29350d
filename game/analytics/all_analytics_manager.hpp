// What the analysts are told of the player's ways through the game. Until there is a service, events go to the log by
// name.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/runtime/errors.hpp"

struct AllAnalyticsManager {
  // the start
  static void RecordInstall() { event("install"); }
  static void RecordLoadingCompleted(double seconds) { event("loading_completed", seconds); }

  // the menu's panels and screens
  static void EventOnCardScreenClick(const std::string& tab) { event("cards_screen_click", tab); }
  static void EventOnDashBoardClick() { event("dashboard2_click"); }
  static void EventOnDashboardOpened() { event("DashboardOpen2"); }
  static void EventsScreenClicked() { event("events_screen_click"); }
  static void PlayerProfileCLickEvent(const std::string& openedFrom, const std::string& tab) {
    event("player_profile_click", openedFrom, tab);
  }
  static void EventBatsmanMovementUnlocked(const std::string& action) { event("batsman_movement_unlocked", action); }
  static void EventRequestReceivePopUp(const std::string& action) { event("request_received_pop_up", action); }
  static void EventRequestStatusPopUp() { event("request_status_popup"); }

  // friends
  static void SocialHubScreenClick(const std::string& tab) { event("social_hub_screen_click", tab); }
  static void FriendsListEvent(const std::string& openedFrom) { event("friend_list", openedFrom); }
  static void SocialAddFriendVisitedEvent(const std::string& openedFrom) {
    event("feature_social_addfriend_visited", openedFrom);
  }
  static void SocialAddFriendClickedEvent(const std::string& openedFrom) {
    event("feature_social_addfriend_clicked", openedFrom);
  }
  static void SocialShareYourIdClickedEvent() { event("feature_social_shareyourid_clicked"); }
  static void IviteClickEvent(const std::string& openedFrom) { event("feature_inviteandplay_click", openedFrom); }
  static void InviteAndPlaySendEvent(bool entered) {
    event(entered ? "feature_inviteandplay_send_true" : "feature_inviteandplay_send_false");
  }
  static void RemoveFriendEvent(const std::string& click) { event("remove_friend", click); }
  static void ReferShareCodeClickedEvent() { event("feature_refer_sharecode_clicked"); }
  static void ReferRefferalCodeUsedEvent() { event("feature_refer_referralcode_used"); }
  static void EventSHareProfileClick() { event("share_profile_click"); }
  static void EventFacebookSignInCOmplete() { event("facebook_sign_in_completed"); }

  // signing in
  static void EventGuestSignIn() { event("guest_login_click"); }
  static void EventGuestSignInCOmplete() { event("guest_login_completed"); }
  static void EventGoogleSignIn(const std::string& openedFrom) { event("google_sign_in_click", openedFrom); }
  static void EventGoogleSignInCOmplete() { event("google_sign_in_completed"); }

  // the dashboard
  static void EventMiniLeaderBoard() { event("mini_leaderboard_click"); }
  static void EventSettingsCLick() { event("settings_click"); }
  static void EventPatchNoteCLick() { event("patch_notes_click"); }
  static void EventHelpFAQ() { event("help_faq_click"); }
  static void EventReplayTutorial() { event("replay_tutorial_click"); }
  static void EventQuestHUDCLick() { event("quest_hud_click"); }
  static void TutorialPlayTapped(bool first) { event("progress_tutorial_2_play_tapped", first); }
  static void EngagePlayTappedEvent(int arena) { event("engage_arena_play_tapped", arena); }
  static void ArenaProgressEvent(int arena) { event("arena_unlocked", arena); }
  static void ValueDoubleTeamBudgetTriggerEvent() { event("value_double_teambudget_click"); }
  static void ValueDoubleTeamBudgetConversionEvent() { event("value_double_teambudget_conversion"); }
  static void ValueDefeatBudgetRecoveryTriggerEvent() { event("value_defeat_budget_recovery_trigger"); }
  static void ValueDefeatBudgetRecoveryImpressionEvent() { event("value_defeat_budget_recovery_impression"); }
  static void ValueDefeatBudgetRecoveryConversionEvent() { event("value_defeat_budget_recovery_conversion"); }
  static void ValueDefeatBudgetRecoveryCloseEvent() { event("value_defeat_budget_recovery_close"); }
  static void ValueEarnReviewTriggerEvent() { event("value_earn_review_trigger"); }
  static void ValueEarnReviewImpressionEvent() { event("value_earn_review_impression"); }
  static void ValueEarnReviewConversionEvent() { event("value_earn_review_conversion"); }
  static void ValueEarnReviewSkipEvent() { event("value_earn_review_skip"); }
  static void ShopScreenOpen(const std::string& currency) { event("shop_screen_open", currency); }
  static void EventWelcomePackClick(const std::string& openedFrom) { event("welcome_pack_click", openedFrom); }
  static void EventWelcomPackSignInTrigger() { event("welcome_pack_signin_trigger"); }
  static void EventEventSettingsTrigger(const std::string& openedFrom) { event("settings_trigger", openedFrom); }
  static void EventOnXpProgression(int level) {
    if (level < 13) event("progress_xp_" + std::to_string(level + 1) + "_unlocked", level + 1);
  }
  static void ClickBlockerShow(int arena) { event("engage_arena_tutorial_play_triggered", arena); }
  static void ClickBlockerClickOnPlay(int arena) { event("engage_arena_tutorial_play_tapped", arena); }

  // the settings
  static void EventGraphicsSetting(const std::string& setTo) { event("graphic_setting", setTo); }
  static void EventSpecialEffects(const std::string& setTo) { event("special_effects", setTo); }
  static void EventRewardsNotif(const std::string& setTo) { event("reward_notification", setTo); }
  static void EventOnSOund(const std::string& setTo) { event("sound", setTo); }
  static void EventFacebookSignIn(const std::string& openedFrom) { event("facebook_sign_in_click", openedFrom); }
  static void EventFacebookPageOpen() { event("facebook_page_open"); }
  static void EventInstaPageOpen() { event("insta_page_open"); }
  static void EventPrivacyPolicy() { event("privacy_policy_click"); }
  static void EventRateUS() { event("rate_us_click"); }
  static void EventContactUsClick() { event("contact_us_click"); }
  static void EventCreditsClick() { event("credits_click"); }
  static void EventOnFacebookPageClick(const std::string& openedFrom) {
    event("feature_social_join_fb_click", openedFrom);
  }
  static void SocialJoinWhatsappSuccessEvent() { event("feature_social_joinwhatsapp_success"); }
  static void SocialJoinWhatsappFailureEvent() { event("feature_social_joinwhatsapp_failure"); }

  // the tutorial
  static void EventOnLevelMapOpen() { event("level_map_open"); }
  static void EventPlayedBefore() { event("played_before_click"); }
  static void EventSkipTutorial() { event("skip_tutorial_click"); }
  static void EventTipPopup(const std::string& action) { event("tip_popup", action); }
  template <class... T>
  static void EventProgressTutorial(const std::string& step, const T&... details) {  // "batting_1_start"
    event("progress_tutorial_" + step, details...);
  }

  // the match
  static void EventOnOpponentLeftGame(bool won) { event("opponent_left_game", won); }
  static void EventUseReviewClick() { event("use_review_click"); }
  static void EventFailure(const std::string& what) { event(what); }  // "failure_reset_notTriggered"
  static void EventMatchRefused() { event("match_refused"); }
  static void EventRematch(const std::string& name, int count, const std::string& result, bool with_friend) {
    event(name, count, result, with_friend);
  }
  // chests and rewards
  static void EventKitBagClick() { event("kit_bag_click"); }
  static void EventKitBagUnlockTimer() { event("kit_unlock_timer_click"); }
  static void ValueChestSpeedUpClickEvent(const std::string& from) { event("value_chest_speedup_click", from); }
  static void ValueChestSpeedUpConversionEvent() { event("value_chest_speedup_conversion"); }
  static void EventCollectDailyReward(int day) { event("collect_daily_reward", day); }
  static void EventUpcomingBadge(const std::string& tab) { event("all_badges_click", tab); }
  static void EventPlayerUpgrade(const std::string& from) { event("player_upgrade", from); }
  static void EventPlayerEquip(const std::string& from) { event("player_equip", from); }
  static void EventOnPlayerCardClick(const std::string& openedFrom, const std::string& clickedOn) {
    event("player_card_click", openedFrom, clickedOn);
  }
  static void EventCardCollection(const std::string& order) { event("card_collection", order); }
  static void PlayerDeductionDisplayed(bool with_friend, int level, int arena) {
    player_deduction("displayed", with_friend, level, arena);
  }
  static void PlayerDeductionNextTapped(int level, int arena) { player_deduction("next_tapped", false, level, arena); }
  static void EventCollectMega() { event("collect_mega_quest_reward"); }
  static void EventCollectDailyQuest(const std::string& quest, int completion) {
    event("collect_daily_quest", quest, completion);
  }
  static void EventEarned(const std::string& source, int coins, int gems) { event("earned", source, coins, gems); }
  static void EventSpent(const std::string& source, int coins) { event("spent", source, coins); }
  static void user_counted(const std::string& property, int more) { event("user " + property, more); }

  static void EventNotOutPopUp() { event("not_out_popup", std::string("trigger")); }

 private:
  static void player_deduction(const std::string& what, bool with_friend, int level, int arena) {
    if (with_friend) event("engage_friend_playerdeduction_" + what, arena);
    else if (level == 1 || level == 2) event("progress_tutorial_" + std::to_string(level) + "_playerdeduction_" + what);
    else event("engage_arena_playerdeduction_" + what, arena);
  }
  template <class... T>
  static void event(const std::string& name, const T&... details) {
    std::string line = "analytics: " + name;
    ((line += " " + text(details)), ...);
    rt::log(rt::Level::info, line);
  }
  static std::string text(const std::string& value) { return value; }
  static std::string text(double value) { return std::to_string(value); }
  static std::string text(int value) { return std::to_string(value); }
  static std::string text(const std::vector<std::pair<std::string, int>>& counts) {
    std::string all;
    for (const auto& [name, count] : counts) all += name + "=" + std::to_string(count) + " ";
    return all;
  }
  static std::string text(bool value) { return value ? "True" : "False"; }
};
