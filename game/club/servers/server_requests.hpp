// PalvServerApi: the requests of the master server, in groups. Their arguments are the fields of the request's record:
//   PalvenorApiWrapper::API.Chest.RequestChestOpen(slot, gems).OnReceiveJsonResponse(...)
// records/catalogue.inc lists them all.
#pragma once
#include "game/club/servers/request_callback.hpp"
#include "records/league.hpp"
#include "records/possessions.hpp"
#include "records/progress.hpp"
#include "records/social.hpp"

namespace game {

template <class T>
struct Encoded : Bytes {  // a record that the caller has encoded already
  Encoded(Bytes record) : Bytes(std::move(record)) {}
};

#define GROUP(name) struct name##Requests {
#define REQUEST(name, service, event, Body, Answer)                                      \
  template <class... Field>                                                              \
  RequestCallback name(Field&&... fields) const {                                        \
    return RequestCallback::of<Body>(ServiceEventID::service, ApiEventID::event, #event, \
                                     std::forward<Field>(fields)...);                    \
  }
#define END \
  }         \
  ;
#include "records/catalogue.inc"
#undef GROUP
#undef REQUEST
#undef END

struct PalvServerApi {
  SocialHubRequests SocialHub;
  struct {
  } MatchMaker;  // empty, because matchmaking has its own server
  struct {
    static std::string GetHostServerIP() { return ApiConfig::GetIpAdress(); }
    static std::string GetServerDomain() { return ApiConfig::GetDomainName(); }
    static std::uint32_t GetServerPort() { return ApiConfig::GetPort(); }
  } ServerInfo;
  struct : UserInfoRequests {
    static void RegisterUserIds(int relationshipId, const std::string& playerId) {
      ApiConfig::SetRelationshipId(relationshipId);
      ApiConfig::SetPlayerId(playerId);
    }
    static int GetRlationShipId() { return ApiConfig::GetIRelationshipId(); }
    static std::string GetPlayerId() { return ApiConfig::GetPlayerId(); }
  } UserInfo;
  ChestRequests Chest;
  ResourcesRequests Resources;
  InventoryRequests Inventory;
  DailyRewardRequests DailyReward;
  struct : AuthRequests {
    RequestCallback RequestCheckAcountExist(const std::string& playerId, int rid, const std::string& deviceId) const {
      const std::string defaultDeviceId = deviceId.empty() ? "" : deviceId + "|0";
      return AuthRequests::RequestCheckAcountExist(playerId, deviceId, defaultDeviceId, rid);
    }
  } Auth;
  MaintainenceRequests Maintainence;
  PlayerInformationRequests PlayerInformation;
  ConfigurationRequests Configuration;
  QuestRequests Quest;
  LeagueRequests League;

  // Restarts the numbering at "1" and drops all waiting requests.
  static void Init(const std::string& host, std::uint32_t port, std::function<void(const Message&)> send);
  static bool InvokeMessageReceived(const Bytes& frame) { return MessageHandler::InvokeMessageReceived(frame); }
  static void OnSentMessage(const Message& message) { MessageHandler::WaitForMessageTimeout(message); }
  static void Reset() { ApiConfig::ResetConfig(); }
};

}  // namespace game
