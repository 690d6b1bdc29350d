// Preferences about the player.
#pragma once
#include <string>

#include "game/core/preference.hpp"

namespace game {

struct PlayerPrefsKeys {
  static inline const OfDevice<std::string> PLAYER_ID{"playerid"};
  static inline const OfDevice<int> RID{"R_id"};
  static inline const OfDevice<std::string> EMAIL{"Email"};
  static inline const OfDevice<Secret> TOKEN_STRING{"TokenString"};
  static inline const OfDevice<std::string> DEVICE_ID{"DeviceID"};
  static inline const OfDevice<std::string> COUNTRY{"Country"};
  static inline const OfDevice<std::string> MY_COUNTRY{"My_Country"}, country_sent{"My_CountryUpdated"};
  static inline const OfDevice<std::string> OLD_ID{"oldId"};
  static inline const OfDevice<std::string> PLAYER_LAST_GAME_JOIN_ROOM{"PlayerLastGamejoinRoom"};
  static inline const OfDevice<int> IS_SIGNIN_GAME_RESTARTING{"IsSigninGameRestarting"};
  static inline const OfAccount<std::string> DID_PLAYER_CHANGED_NAME{"DidPlayerChangedName"};
  static inline const OfAccount<int> PLAYER_CLICKED_EMBLEM{"PlayerClickedEmblem"};
  static inline const OfDevice<int> HAS_PLAYED_MATCH_AFTER_ONBOARDING{"HAS_PLAYED_MATCH_AFTER_ONBOARDING"};
  static inline const OfDevice<int> DASHBOARD_AD_WATCHED_COUNT{"DASHBOARD_AD_WATCHED_COUNT"};
  static inline const OfAccount<Secret> USER_COINS{"UserCoins"};
  static inline const OfAccount<Secret> USER_GEMS{"UserGems"};
  static inline const OfAccount<Secret> USER_TROPHIES{"UserTrophies"};
  static inline const OfDevice<std::string> is_new{"isNewuser", "1"};
  static inline const OfDevice<int> coins_in_tutorial{"ONBOARDING_COINS"}, gems_in_tutorial{"ONBOARDING_GEMS"};
  static inline const OfDevice<Secret> last_bot_team{"LastPlayedBotTeamId"};
  static inline const OfAccount<std::string> lost_by_disconnection{"PlayerLostByDisconnected"};
};

}  // namespace game
