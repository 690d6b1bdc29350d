// Keys of preferences, as they are stored. Those of an account follow its id: "42UserCoins".
#pragma once

namespace game {

struct PlayerPrefsKeys {
  static constexpr const char* PLAYER_ID = "playerid";
  static constexpr const char* RID = "R_id";
  static constexpr const char* EMAIL = "Email";
  static constexpr const char* TOKEN_STRING = "TokenString";  // secure
  static constexpr const char* DEVICE_ID = "DeviceID";
  static constexpr const char* COUNTRY = "Country";
  static constexpr const char* MY_COUNTRY = "My_Country";
  static constexpr const char* OLD_ID = "oldId";
  static constexpr const char* PLAYER_LAST_GAME_JOIN_ROOM = "PlayerLastGamejoinRoom";
  static constexpr const char* IS_SIGNIN_GAME_RESTARTING = "IsSigninGameRestarting";
  static constexpr const char* DID_PLAYER_CHANGED_NAME = "DidPlayerChangedName";
  static constexpr const char* PLAYER_CLICKED_EMBLEM = "PlayerClickedEmblem";
  static constexpr const char* HAS_PLAYED_MATCH_AFTER_ONBOARDING = "HAS_PLAYED_MATCH_AFTER_ONBOARDING";
  static constexpr const char* DASHBOARD_AD_WATCHED_COUNT = "DASHBOARD_AD_WATCHED_COUNT";
  static constexpr const char* ONBOARDING_TUTORIAL_STATUS = "OnBoardingtutorialStatus";  // followed by the device's id
  static constexpr const char* USER_COINS = "UserCoins";                                 // secure; of an account
  static constexpr const char* USER_GEMS = "UserGems";                                   // secure; of an account
  static constexpr const char* USER_TROPHIES = "UserTrophies";                           // secure; of an account
};

}  // namespace game
