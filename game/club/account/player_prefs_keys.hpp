// Preferences about the player.
#pragma once
#include <string>

#include "game/core/preference.hpp"

namespace game {

struct PlayerPrefsKeys {
  static inline const DevicePreference<std::string> PLAYER_ID{"playerid"};
  static inline const DevicePreference<int> RID{"R_id"};
  static inline const DevicePreference<std::string> EMAIL{"Email"};
  static inline const DevicePreference<Secret> TOKEN_STRING{"TokenString"};
  static inline const DevicePreference<std::string> DEVICE_ID{"DeviceID"};
  static inline const DevicePreference<std::string> COUNTRY{"Country"};
  static inline const DevicePreference<std::string> MY_COUNTRY{"My_Country"}, sent_country{"My_CountryUpdated"};
  static inline const DevicePreference<std::string> OLD_ID{"oldId"};
  static inline const DevicePreference<std::string> PLAYER_LAST_GAME_JOIN_ROOM{"PlayerLastGamejoinRoom"};
  static inline const DevicePreference<int> IS_SIGNIN_GAME_RESTARTING{"IsSigninGameRestarting"};
  static inline const AccountPreference<std::string> DID_PLAYER_CHANGED_NAME{"DidPlayerChangedName"};
  static inline const AccountPreference<int> PLAYER_CLICKED_EMBLEM{"PlayerClickedEmblem"};
  static inline const DevicePreference<int> HAS_PLAYED_MATCH_AFTER_ONBOARDING{"HAS_PLAYED_MATCH_AFTER_ONBOARDING"};
  static inline const DevicePreference<int> DASHBOARD_AD_WATCHED_COUNT{"DASHBOARD_AD_WATCHED_COUNT"};
  static inline const AccountPreference<Secret> USER_COINS{"UserCoins"};
  static inline const AccountPreference<Secret> USER_GEMS{"UserGems"};
  static inline const AccountPreference<Secret> USER_TROPHIES{"UserTrophies"};
  static inline const DevicePreference<std::string> is_new_user{"isNewuser", "1"};
  static inline const DevicePreference<int> coins_in_tutorial{"ONBOARDING_COINS"}, gems_in_tutorial{"ONBOARDING_GEMS"};
  static inline const DevicePreference<Secret> last_bot_team{"LastPlayedBotTeamId"};
  static inline const AccountPreference<std::string> lost_by_disconnection{"PlayerLostByDisconnected"};
};

}  // namespace game
