// The envelopes of the link to the master server: one WebSocket frame each.
#pragma once
#include "records/record.hpp"

namespace records {

// The services behind the gateway.
enum class ServiceEventID {
  GATEWAY = 1,
  AUTH = 2,
  CONFIGURATION = 3,
  SOCIALHUB = 4,
  DATABASE = 5,
  MATCH_MAKING = 6,
  NOTIFICATION = 7,
  SERVER_MANAGER = 8
};

// The requests that they take.
enum class ApiEventID {
  MAINTAINENCE = 0,
  CURRENT_TIME = 1,
  CLIENT_CONFIGURATION = 2,
  LEADERBOARD = 3,
  MINI_LEADERBOARD = 4,
  CHECK_ACOUNT_EXIST = 5,
  AUTH = 6,
  MIGRATION = 7,
  PLAYER_INFORMATION = 8,
  INVENTORY_ITEMS = 9,
  CHEST_SLOT = 21,
  CHEST_REWARD = 22,
  CHEST_OPENTIMER = 23,
  CHEST_OPEN = 24,
  SPECIALCHEST_OPEN = 25,
  SPEEDUPCHEST_TIMER = 26,
  ONESIGNAL_ID = 27,
  UPDATE_ONESIGNALID = 28,
  REFFERAL_CODE = 29,
  VERIFY_REFFERRALCODE = 30,
  REFFERRALCODE_STATS = 31,
  UPDATE_REFFERRALCODESTATS = 32,
  ADD_FRIEND = 33,
  REMOVE_FRIEND = 34,
  FRIEND_LIST = 35,
  CURRENTONLINE_LIST = 36,
  FBINFO_UPDATE = 39,
  FBID_UPDATE = 40,
  PROFILE_PICTURE = 41,
  UPDATE_PROFILEPICTURE = 42,
  GET_COINS = 43,
  GET_GEMS = 44,
  UPDATE_COINS = 45,
  UPDATE_GEMS = 46,
  GET_RESOURCES = 47,
  UPDATE_RESOURCES = 48,
  GET_NAME = 49,
  GET_TROPHY = 50,
  GET_ARENAINDEX = 51,
  UPDATE_NAME = 52,
  UPDATE_TROPHY = 53,
  DAILY_ACTIVITY = 54,
  QUEST_INFO = 55,
  PLAYER_XPLEVEL = 56,
  PURCHASINGITEM_INFO = 57,
  PURCHASINGITEM_SHOES = 58,
  PURCHASINGITEM_EMBLEMS = 59,
  PURCHASINGITEM_EMOJI = 60,
  PURCHASINGITEM_CELEBRATION = 61,
  PURCHASINGITEM_JERSEY = 62,
  LIMIT_WINPERDAY = 63,
  HIGHESTUNLOCKED_ARENAINDEX = 64,
  ACCOUNT_CREATIONDATE = 65,
  HIGHEST_TROPHIES = 66,
  MEGAQUEST_CLAIMREWARD = 67,
  USER_TEAM = 68,
  USER_CITY = 69,
  UPDATE_PLAYERXP = 70,
  TEAM_CONFIGURATION = 73,
  UPDATE_TEAM_CONFIGURATION = 74,
  PLAYER_STATS = 75,
  UPDATE_PLAYER_STATS = 76,
  UNLOCKED_CHARACTER = 77,
  UPGRADE_UNLOCKED_CHARACTER = 78,
  UPDATE_QUEST_INFO = 79,
  CLAIM_QUEST_INFO = 80,
  CLAIM_OVERALL_QUEST_INFO = 81,
  ADD_COINS = 82,
  ADD_GEMS = 83,
  DEDUCT_COINS = 84,
  DEDUCT_GEMS = 85,
  DEDUCT_RESOURCES = 86,
  UPDATE_DAILY_ACTIVITY = 87,
  ADD_XPTO_PLAYERXP = 88,
  BUY_PURCHASINGITEM_INFO = 89,
  SELECT_PURCHASINGITEM_INFO = 90,
  BUY_BUNDLE_PACK = 91,
  USER_PROFILE_DETAILS = 94,
  RESOURCE_VALIDATION = 95,
  GAME_START = 96,
  REGISTER_PLAYWITH_FRIEND = 97,
  CHECK_PLAYWITH_FRIEND = 98,
  UPDATE_COUNTRY = 100,
  USER_TEAM_CONFIGURATION = 102,
  MODIFY_PLAYER_STATS = 103,
  REQUEST_DASHBOARD_OPEN = 104,
  LEAGUE = 105  // older games still send 106
};

// A request to the master server. `PlayerID` and `UniqueId` stay empty.
struct GatewayRequest {
  std::int32_t ServiceId = 0, EventID = 0, RelationshipId = 0, PlayerID = 0;
  Text RequestId;
  std::int32_t RequestTimeout = 0;
  Bytes Message;
  Text UniqueId;
  std::int64_t ChangeId = 0;  // of a change that is repeated until it is answered; the server makes each once
  JSON_FIELDS(ServiceId, EventID, RelationshipId, PlayerID, RequestId, RequestTimeout, Message, UniqueId, ChangeId)
};

// Its answer, matched by `RequestId` alone: bytes in `Message`, or text in `MessageString`.
struct GatewayResponse {
  std::int32_t ServiceId = 0, EventID = 0;
  Text RequestId;
  Bytes Message;
  Text MessageString;
  bool Status = false;
  std::int32_t ErroCodeReason = 0;
  Text ErroMessage;
  JSON_FIELDS(ServiceId, EventID, RequestId, Message, MessageString, Status, ErroCodeReason, ErroMessage)
};

// The older envelopes, by event number (MasterServerEventTag). The gateway carries none of them.
struct EventmsgRequest {
  std::int32_t eventId = 0;
  Text EncryptedID, messageString;
  Bytes messagebyte;
  Text status, rid, requestId;
  JSON_FIELDS(eventId, EncryptedID, messageString, messagebyte, status, rid, requestId)
};

struct EventMsgResponse {
  std::int32_t eventId = 0;
  Text messageString;
  Bytes messagebyte;
  Text isMaintainenceOn, status, requestId;
  JSON_FIELDS(eventId, messageString, messagebyte, isMaintainenceOn, status, requestId)
};

// ---- as JSON text

struct SendEventMsgMasterServer {
  std::string EncryptedID;
  std::int32_t ID = 0;
  std::string Mesg;
  JSON_FIELDS(EncryptedID, ID, Mesg)
};

struct ReceiveEventMsgMasterServer {
  std::int32_t ID = 0;
  std::string Mesg, Status;
  JSON_FIELDS(ID, Mesg, Status)
};

}  // namespace records
