// The menu's screens. Each is the view of the same name in category "MainMenu". Some names have no view and stand for a
// panel or a pop-up.
#pragma once
#include <string>
#include <string_view>

namespace game {

enum class ScreenNames {
  None,
  TeamScreen,
  TacticsScreen,
  Dashboard,
  MatchMaking,
  SettingsHolder,
  DailyReward,
  SpinWheel,
  ProfileExpanded,
  CharacterCustomization,
  Quests,
  SuperOver,
  BadgeHolder,
  ExpandedStadium,
  RecoveryCharacterPopup,
  TutorialDashboard,
  ExitPopup,
  SignIn,
  Leaderboard,
  KOVSocialHub,
  AddAFriend,
  PlayWithFriend,
  Invitefriends,
  PlayRequest,
  RemoveFriendPopUp,
  RequestSentPopUp,
  RewardPack,
  CharacterCardExpanded,
  FAQ,
  FAQOptions,
  FielderRestrictionAlertPopup,
  MainMenu,
  Events = 33,
  MiniLeaderboard,
  FriendsList
};
constexpr const char* names_of(ScreenNames) {  // a dash marks a number without a screen
  return "None, TeamScreen, TacticsScreen, Dashboard, MatchMaking, SettingsHolder, DailyReward, SpinWheel, "
         "ProfileExpanded, CharacterCustomization, Quests, SuperOver, BadgeHolder, ExpandedStadium, "
         "RecoveryCharacterPopup, TutorialDashboard, ExitPopup, SignIn, Leaderboard, KOVSocialHub, AddAFriend, "
         "PlayWithFriend, Invitefriends, PlayRequest, RemoveFriendPopUp, RequestSentPopUp, RewardPack, "
         "CharacterCardExpanded, "
         "FAQ, FAQOptions, FielderRestrictionAlertPopup, MainMenu, -, Events, MiniLeaderboard, FriendsList";
}

}  // namespace game
