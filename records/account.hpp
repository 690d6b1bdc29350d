// Records about accounts, settings and the player, between the game and the master server.
#pragma once
#include "records/record.hpp"

namespace records {

// `DefaultDevicreId` is the device id followed by "|0", or empty if the device id is.
struct ProtoRequestAccountExist {
  Text PlayerId, DeviceId, DefaultDevicreId;
  std::int32_t Rid = 0;
  JSON_FIELDS(PlayerId, DeviceId, DefaultDevicreId, Rid)
};

struct ProtoResponseAccountExist {
  std::int32_t Rid = 0;
  Text PlayerId;
  bool IsExist = false, IsDeviceAccountExist = false;
  Text Deviceid;
  bool IsDefaultDeviceIdAccountExist = false, IsPlayerInformationMigrationDone = false, IsFreshInstall = false;
  JSON_FIELDS(Rid, PlayerId, IsExist, IsDeviceAccountExist, Deviceid, IsDefaultDeviceIdAccountExist,
              IsPlayerInformationMigrationDone, IsFreshInstall)
};

struct ProtoRequestAuth {
  std::int32_t Rid = 0;
  Text PlayerId, Deviceid, DefaultDeviceId;
  bool IsExist = false, IsDeviceAccountExist = false, IsDefaultDeviceAccountExist = false,
       IsPlayerInfoMigrationDone = false, IsFreshInstall = false;
  JSON_FIELDS(Rid, PlayerId, Deviceid, DefaultDeviceId, IsExist, IsDeviceAccountExist, IsDefaultDeviceAccountExist,
              IsPlayerInfoMigrationDone, IsFreshInstall)
};

// An id below 1 means that there is no account.
struct protoResponseAuth {
  std::int32_t Rid = 0;
  Text PlayerId, Deviceid, MailId;
  bool IsNeedToMigrate = false;
  Text Server;  // on another server the same number is another player
  JSON_FIELDS(Rid, PlayerId, Deviceid, MailId, IsNeedToMigrate, Server)
};

// Answered by the text "1" if data was migrated.
struct RequestMigrationProto {
  std::int32_t Requiredversion = 0;
  Text BundleVersion, BundleVersionCode, City;
  JSON_FIELDS(Requiredversion, BundleVersion, BundleVersionCode, City)
};

template <class Cost>
struct ClientConfigurationOf {
  std::int32_t RECOVERY_COST_GEMS = 0, MAX_DAILY_CUP_CONTRIBUTION = 0;
  std::int64_t WMQ_START_DATE = 0;
  std::int32_t ENERGY_SPENT_FOR_PERFECT_BALL = 0, ENERGY_SPENT_FOR_RED_BALL_BOWLER = 0,
               ENERGY_SPENT_FOR_YELLOW_BALL = 0, ENERGY_SPENT_FOR_KEEPER = 0, ENERGY_SPENT_FOR_SPIN_BALL = 0;
  Cost ENERGY_SPENT_FOR_STRAIGHT_BALL = 0;
  std::int32_t ENERGY_SPENT_FOR_1RUN = 0, ENERGY_SPENT_FOR_2RUN = 0, ENERGY_SPENT_FOR_3RUN = 0,
               ENERGY_SPENT_FOR_DIVE = 0, ENERGY_SPENT_FOR_NON_DIVE = 0, ENERGY_SPENT_FOR_ONLY_RUN = 0;
  std::int64_t WMQ_END_DATE = 0;
  std::int32_t PENALTY_RUNS_FOR_WIDE = 0, MAX_OVERS_NORMAL_GAME = 0, MAX_OVERS_TUTORIAL = 0, MAX_OVERS_SUPEROVER = 0;
  Text EXTRA_DATA;
  JSON_FIELDS(RECOVERY_COST_GEMS, MAX_DAILY_CUP_CONTRIBUTION, WMQ_START_DATE, ENERGY_SPENT_FOR_PERFECT_BALL,
              ENERGY_SPENT_FOR_RED_BALL_BOWLER, ENERGY_SPENT_FOR_YELLOW_BALL, ENERGY_SPENT_FOR_KEEPER,
              ENERGY_SPENT_FOR_SPIN_BALL, ENERGY_SPENT_FOR_STRAIGHT_BALL, ENERGY_SPENT_FOR_1RUN, ENERGY_SPENT_FOR_2RUN,
              ENERGY_SPENT_FOR_3RUN, ENERGY_SPENT_FOR_DIVE, ENERGY_SPENT_FOR_NON_DIVE, ENERGY_SPENT_FOR_ONLY_RUN,
              WMQ_END_DATE, PENALTY_RUNS_FOR_WIDE, MAX_OVERS_NORMAL_GAME, MAX_OVERS_TUTORIAL, MAX_OVERS_SUPEROVER,
              EXTRA_DATA)
};
using ProtoClientConfiguration = ClientConfigurationOf<std::int64_t>;
using ClientConfiguration = ClientConfigurationOf<std::int32_t>;

struct ProtoCurrentServerTime {
  std::int64_t CurrentUtctimeInSecond = 0;
  JSON_FIELDS(CurrentUtctimeInSecond)
};

// `IsMaintainenceOn`: "1" closed, "-1" matchmaking runs on its back-up servers, "0" open.
struct ProtoMaintainenceInfo {
  Text IsMaintainenceOn;
  std::int64_t MaintainenceEndTime = 0;
  std::int32_t LiveVersionCode = 0, TestingVersionCode = 0;
  std::int64_t CurrentTime = 0;
  JSON_FIELDS(IsMaintainenceOn, MaintainenceEndTime, LiveVersionCode, TestingVersionCode, CurrentTime)
};

// A fielder: character id, number of the position, and how far out they stand.
struct ProtoFieldType {
  Text id, p, d;
  JSON_FIELDS(id, p, d)
};

// Character ids are in batting order.
struct ProtoTeamConf {
  std::int32_t ver = 0;
  std::vector<std::int32_t> tmChar;
  std::int32_t wkpId = 0;
  std::vector<ProtoFieldType> field;
  JSON_FIELDS(ver, tmChar, wkpId, field)
};

// Numbers are decimal texts, as in most records below.
struct ProtoPlayerXpLevel {
  Text xp, level, targetXp;
  JSON_FIELDS(xp, level, targetXp)
};

struct ProtoAchivementBadge {
  Text t_runs_level, h_score_level, t_wickets_level, t_win_streak_level;
  JSON_FIELDS(t_runs_level, h_score_level, t_wickets_level, t_win_streak_level)
};

struct PrototPowerup {
  Text superBallCount, superShotCount, doubleXpEndTime, infiniteCardEndTime, bounceIndicatorCount;
  JSON_FIELDS(superBallCount, superShotCount, doubleXpEndTime, infiniteCardEndTime, bounceIndicatorCount)
};

struct PrototQuestInfo {
  Text CollectedAll, ResetQuestTime;
  std::vector<std::int32_t> QuestClaimedValue, ObjectiveIndex, ObjectiveCount, ObjectiveCountProgress;
  JSON_FIELDS(CollectedAll, ResetQuestTime, QuestClaimedValue, ObjectiveIndex, ObjectiveCount, ObjectiveCountProgress)
};

struct ProtoResources {
  std::int64_t Coins = 0, Gems = 0;
  JSON_FIELDS(Coins, Gems)
};

struct ProtoUserInfo {
  Text name, team, city, country, clan;
  std::int32_t numberOfTimeNameModified = 0;
  JSON_FIELDS(name, team, city, country, clan, numberOfTimeNameModified)
};

struct ProtoRespPlayerStats {
  Text TotalMatchPlayed, HighestScore, TotalRuns, TotalWickets, WinStreak, CurrentWinStreak, TotalDucks, Total4s,
      Total6s, Total30s, Total50s, Total100s, Average, TotalStrikeRate, TotalMaidens, TotalHattrick, TotalEconomyRate,
      TotalWins, TotalLoses, TotalBallsFaced, TotalRunsGiven, TotalBallsBowled;
  JSON_FIELDS(TotalMatchPlayed, HighestScore, TotalRuns, TotalWickets, WinStreak, CurrentWinStreak, TotalDucks, Total4s,
              Total6s, Total30s, Total50s, Total100s, Average, TotalStrikeRate, TotalMaidens, TotalHattrick,
              TotalEconomyRate, TotalWins, TotalLoses, TotalBallsFaced, TotalRunsGiven, TotalBallsBowled)
};

struct ProtoWelcomePack {
  Text EmailId, Welcomepack;
  JSON_FIELDS(EmailId, Welcomepack)
};

// All that the server stores about the player. `ChestInfo` and `DailyActivityInfo` are JSON texts.
struct ProtoPlayerInformationResponse {
  ProtoTeamConf TeamConf;
  ProtoPlayerXpLevel PlayerXp;
  ProtoAchivementBadge AchivementBadges;
  std::optional<PrototPowerup> Powerups;
  PrototQuestInfo QuestInfo;
  Text GameResume, CurrentServerTime;
  std::optional<ProtoWelcomePack> WelcomePack;
  Text Tutorial, DailyLimitWinCount;
  std::int32_t Trophies = 0;
  bool isTeamConfVersionChanged = false;
  std::int32_t HighestArenaIndex = 0, HighestTrophy = 0;
  Text MegaQuestCollectReward;
  ProtoResources Resources;
  Text ChestInfo;
  ProtoUserInfo UserInfo;
  Text DailyActivityInfo;
  ProtoRespPlayerStats playerStats;
  Text MatchNotLost;  // match id of the player's last match, unless they have lost it; older servers don't send it
  JSON_FIELDS(TeamConf, PlayerXp, AchivementBadges, Powerups, QuestInfo, GameResume, CurrentServerTime, WelcomePack,
              Tutorial, DailyLimitWinCount, Trophies, isTeamConfVersionChanged, HighestArenaIndex, HighestTrophy,
              MegaQuestCollectReward, Resources, ChestInfo, UserInfo, DailyActivityInfo, playerStats, MatchNotLost)
};

// Single values that are requested or changed.
struct NameRequest {
  Text Name;
  JSON_FIELDS(Name)
};

struct ProtoName {
  Text Name;
  std::int32_t numberOfTimeNameModified = 0;
  JSON_FIELDS(Name, numberOfTimeNameModified)
};

struct TrophyRequest {
  std::int32_t Trophy = 0;
  JSON_FIELDS(Trophy)
};

struct ProtoTrophy {
  std::int32_t Trophy = 0;
  JSON_FIELDS(Trophy)
};

struct RequestAddXp {
  std::int32_t Xp = 0;
  JSON_FIELDS(Xp)
};

struct ProtoLimitWinPerDay {
  std::int32_t Winlimit = 0;
  JSON_FIELDS(Winlimit)
};

struct HighestUnlockedArenaIndexProto {
  std::int32_t HightArenaIndex = 0;
  JSON_FIELDS(HightArenaIndex)
};

struct HighestTrophiesProto {
  std::int32_t Trophies = 0;
  JSON_FIELDS(Trophies)
};

struct AccountCreationDateProto {
  Text Date;
  JSON_FIELDS(Date)
};

struct MegaQuestClaimRewardProto {
  Text MegaQuestClaimReward;
  JSON_FIELDS(MegaQuestClaimReward)
};

struct UserTeamProto {
  Text Team;
  JSON_FIELDS(Team)
};

struct UserCityProto {
  Text City;
  JSON_FIELDS(City)
};

// ---- as JSON text

// A whole account, as older servers sent it.
struct AuthProto {
  std::int32_t Id = 0;
  std::string PlayerId, OldId, MailId, UserToken, Country, Clan, DeviceID, Name, LogoId, Coins, Gems, Trophy, Team,
      Jersy;
  JSON_FIELDS(Id, PlayerId, OldId, MailId, UserToken, Country, Clan, DeviceID, Name, LogoId, Coins, Gems, Trophy, Team,
              Jersy)
};

struct ExtraData {
  std::string GameRating;
  std::string Host;  // the account that plays on the server's own machine
  bool IsEnabledGameRating() const { return GameRating == "1"; }
  JSON_FIELDS(GameRating, Host)
};

// The information server's answer: where the player is.
struct RespInfoServer {
  std::string Ip, Country;
  bool Status = false;
  JSON_FIELDS(Ip, Country, Status)
};

struct Resp24HourActivity {
  std::string CurrentTime, DailyRewardToCollect, DailyRewardUnlockTime, SpinUnlockTime, SuperOverUnlockTime;
  JSON_FIELDS(CurrentTime, DailyRewardToCollect, DailyRewardUnlockTime, SpinUnlockTime, SuperOverUnlockTime)
};

// "0", or what was just taken: "1|TYPE|AMOUNT", for the last one only "1".
struct RequestUpdate24HourActivity {
  std::string IsDailyRewardCollected = "0", IsSpinWheeled = "0", IsSuperOverRewardCollected = "0";
  JSON_FIELDS(IsDailyRewardCollected, IsSpinWheeled, IsSuperOverRewardCollected)
};

}  // namespace records
