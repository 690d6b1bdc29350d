// All record types that are sent, and a way to fill one of each.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "records/data_for_gacha.hpp"
#include "records/game_server.hpp"
#include "records/gateway.hpp"
#include "records/hub.hpp"
#include "records/league.hpp"
#include "records/matchmaking.hpp"
#include "records/possessions.hpp"
#include "records/progress.hpp"
#include "records/social.hpp"

namespace records {

// Gives every member a different value.
struct Filler {
  // Shared by the numeric and string overloads and raised before use, so the first number is 1. It
  // runs on through nested records, and through later records if the same filler is used again.
  int last = 0;
  // Takes no number, as true is the one value that differs from false.
  void fill(bool& value) { value = true; }
  // Negative, so that a lost sign shows: the first value is -1.
  void fill(std::int32_t& value) { value = -++last; }
  // Lies above the 32-bit range, so that a cut to 32 bits shows: 1099511627777 would become 1.
  void fill(std::int64_t& value) { value = (1ll << 40) + ++last; }
  // Quarters are exact in binary, so 3 gives exactly 0.75 and small values can be compared without
  // a tolerance.
  void fill(float& value) { value = float(++last) / 4; }
  void fill(std::string& value) { value = "text " + std::to_string(++last); }
  void fill(Text& value) { fill(value.emplace()); }
  // Nested records come back here through the member overloads. The parameters are non-const
  // references, which rule out conversions, so a member whose type has no overload stops the
  // build. A record that holds a list of its own type would recurse without end.
  template <rt::JsonRecord T>
  void fill(T& record) {
    record.json_fields([&](std::string_view, auto& member) { fill(member); });
  }
  // Creates the value first, so that an optional member is present and its content is filled too.
  template <class T>
  void fill(std::optional<T>& value) {
    fill(value.emplace());
  }
  // Replaces the old content with three items, filled one after another so that their numbers
  // differ. The assignment yields the list itself, so the loop changes the real items and not a
  // copy. A list of bool would not compile, as its items cannot bind to auto&.
  template <class T>
  void fill(std::vector<T>& list) {
    for (auto& item : list = std::vector<T>(3)) fill(item);
  }
};

// Carries the types in its parameters alone, so no object of it is needed.
template <class... T>
struct TypeList {
  // Calls the check once per type, in list order, with a value-initialised temporary. The check
  // must therefore accept every type, for example as a generic lambda, and cannot take a plain
  // auto&. One check object serves all the calls, so state it keeps lasts from one type to the
  // next.
  template <class Check>
  static void each(Check check) {
    (check(T()), ...);
  }
};
using Records = TypeList<
    AuthProto, GatewayRequest, GatewayResponse, EventmsgRequest, EventMsgResponse, SendEventMsgMasterServer,
    ReceiveEventMsgMasterServer, ProtoRequestAccountExist, ProtoResponseAccountExist, ProtoRequestAuth,
    protoResponseAuth, RequestMigrationProto, ProtoCurrentServerTime, ProtoMaintainenceInfo, ProtoFieldType,
    ProtoTeamConf, ProtoPlayerXpLevel, ProtoAchivementBadge, PrototPowerup, PrototQuestInfo, ProtoResources,
    ProtoUserInfo, ProtoRespPlayerStats, ProtoWelcomePack, ProtoPlayerInformationResponse, NameRequest, ProtoName,
    TrophyRequest, ProtoTrophy, RequestAddXp, ProtoLimitWinPerDay, HighestUnlockedArenaIndexProto, HighestTrophiesProto,
    AccountCreationDateProto, MegaQuestClaimRewardProto, UserTeamProto, UserCityProto, ExtraData, RespInfoServer,
    Resp24HourActivity, RequestUpdate24HourActivity, ProtoCharacterCard, ProtoUnlockedCharFinalResponse,
    ProtoPurchasingItem, ProtoPurchasingItemInfo, ProtoInventoryItems, RequestBuyPurhasingItem,
    RequestSelectPurchasingItem, TeamConf, UpdateTeamConfigurationRequestProto, RequestUserTeamConfiguration,
    RequestChestReward, RequestChestOpenTimer, RequestChestOpen, RequestSpecialChestOpen, RequestSpeedUpChestTimer,
    ResourceCoinsRequest, ResourcesGemsRequest, ResourcesRequest, ResourceValidationRequest, ResourceValidationResp,
    ProtoResourcesCoins, ProtoResourcesGems, RequestUpgradeCharacter, RequestBuyPurchaseingItem, PurchasingItem,
    RespPurchasingItemInfo, RequestAddOrRemoveFriend, ProtoFriend, ProtoFriendList, RequestCurrentFriendOnlineList,
    ProtoFBInfoUpdateRequest, ProtoFBIdUpdateRequest, FriendOrOnlineListOrProfilePicReq, ProfilePictureUpdateRequest,
    RequestDashboardOpen, ResponseOnDashboardOpen, RequestUpdateOneSignalId, RequestVerifyReferralCode,
    RequestUpdateReferralCodeStats, PlayWithFriend, ProtoRegisterPlayWithFriend, ProtoLeaderboard,
    ProtoBigLeaderboardInfo, ProtoMiniLeaderboardInfo, OneSignalIDResponse, CurrentFriendOnlineList,
    CurrentFriendOnlineListResponse, Referrals, ReferralCodeStats, UpdateReferalStats, ReceivedStat, ReceivedItem,
    ReceivedMiniBoardItem, ReqUpdatePlayerStatsProto, RequestModifyPlayerStats, RequestUserProfile,
    ProtoResponsePlayerProfile, UpdateQuestInfo, RespQuestInfo, MessageSendMatchMakingServer,
    MessageReciveMatchMakingServer, MatchMakingUserInfo, ProtoPlayerShortInfo, ProtoTeamConfiguration,
    RequestConnectMatchMakingServer, ResponseConnectMatchMakingServer, RemainingTime, MessageRequest, MessageResponse,
    MessageTest, RequestFirstTimeJoinGame, ResponseJoinGame, ResponseFirstTimeJoinGame, RequestReadyDelivery,
    ResponseBothReadyDelivery, RequestGameState, ResponseGameState, MessageListOfString, EventSendStructure,
    MessageListOfInt, MessageReceiveGameServer, MessageSendNewGameServer, ProtoClientConfiguration, ChestInfo,
    OpenChestReward, ClaimQuest, Friend, FriendList, GetRefferalCodeResponse, ResponseCups, LeagueStanding,
    LeagueResult, ProtoLeague>;

}  // namespace records
