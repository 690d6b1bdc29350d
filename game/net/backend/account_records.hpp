// What the master server and matchmaking send of accounts, and what the player owns.
#pragma once
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

struct protoResponseAuth {
  int Rid = 0;
  std::string PlayerId, Deviceid, MailId;
  bool IsNeedToMigrate = false;
};

struct AuthProto {
  int Id = 0;
  std::string PlayerId, OldId, MailId, UserToken, Country, Clan, DeviceID, Name, LogoId, Coins, Gems, Trophy, Team,
      Jersy;
};

struct ProtoResponseAccountExist {
  int Rid = 0;
  std::string PlayerId;
  bool IsExist = false;
};

struct ProtoPlayerShortInfo {
  std::string rId, name, country, trophy, clan, logoid, Jersy, IsPlayerFacebookLoggedIn;  // the last: "1" if so
  std::vector<int> characters, characterupgradeLevel;
};

struct ProtoPurchasingItem {
  std::vector<int> Id;
  std::string SelectedId;
};
struct ProtoPurchasingItemInfo {
  ProtoPurchasingItem Jersey, Shoes, Emoji, Celebration, Emblems;
};

struct PurchasingItem {
  std::vector<int> id;     // owned
  std::string selectedId;  // in use
};
struct RespPurchasingItemInfo {
  PurchasingItem jersey, shoes, emoji, celebration, emblems;
};

struct Resp24HourActivity {
  std::string CurrentTime, DailyRewardToCollect, DailyRewardUnlockTime, SpinUnlockTime, SuperOverUnlockTime;
  JSON_FIELDS(CurrentTime, DailyRewardToCollect, DailyRewardUnlockTime, SpinUnlockTime, SuperOverUnlockTime)
};
