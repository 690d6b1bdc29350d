// The league event: its teams, the season's fixtures of the player's team, and the calendar that says which day runs.
// The master server tells all of it, and its clock decides. All moments are seconds since 1970, UTC; -1 for one that
// there isn't.
#pragma once
#include <array>
#include <map>

#include "engine/engine.hpp"
#include "game/core/date_time.hpp"
#include "records/league.hpp"

namespace game {

struct KrtTeam {
  int index = 0;  // also of its emblem
  std::string shortName, homeCity, fullName;
  Color primaryColor, secondaryColor;
};

struct WmqInfo {        // a fixture of the player's team: up to three days of collecting, and the day of the match
  int matchNumber = 0;  // in the whole season
  std::string homeTeam, awayTeam;
  std::int64_t day1StartDate = 0, day2StartDate = 0, day3StartDate = 0, matchStartDate = 0, matchEndTime = 0;
  int rewardCharacterId = 0, rewardCharacterIdAway = 0;
  int homeCups = 0, awaycups = 0;
  int daysInMatch = 0;  // one that has fewer than four lacks the first ones

  std::array<std::int64_t, 4> starts() const { return {day1StartDate, day2StartDate, day3StartDate, matchStartDate}; }
  void UpdateDaysInMatch();
  bool isMatchHomeGame(const std::string& player) const { return player == homeTeam; }
  const std::string& GetOpponentTeam(const std::string& player) const {
    return isMatchHomeGame(player) ? awayTeam : homeTeam;
  }

  // ---- promised: the game itself calls none of these
  std::string GetTeamInfo() const { return homeTeam + ":" + awayTeam; }
};
struct WmqAllMatchInfo {
  std::vector<WmqInfo> wmqinfo;
};

struct WmqLeaderboard {  // the season's standings
  using Row = records::LeagueStanding;
  std::vector<Row> leaderboard;
  int GetIndex(const std::string& team) const;  // the first row for one that isn't there
  int GetMatchesPlayed(const std::string& team) const;

  // ---- promised: the game itself calls none of these
  int GetTotalCups(const std::string& team) const;
};

using records::ResponseCups;
using ResponseUpdateCups = ResponseCups;

const std::string& cups_on(int day, const ResponseCups& reply);  // 0 to 3

struct RequestUpdateCups {
  std::int32_t rID = 0;
  std::string playerId, updateCupValue, playerTeam, opponentTeam, dayNumber, matchNumber, noOfDays, globalMatchNumber;
  std::string text() const {
    return "updateCupValue:" + updateCupValue + " playerTeam:" + playerTeam + " opponentTeam:" + opponentTeam +
           " dayNumber: " + dayNumber + "matchNumber: " + matchNumber + " noOfDays: " + noOfDays;
  }
};

class KRT : public Component {
 public:
  static Ref<KRT>& instance;
  static const std::map<std::string, KrtTeam>& krtTeams();
  static const KrtTeam& team(const std::string& name);  // one that there isn't: the default team

  std::vector<std::string> krtAssets;  // a picture a team
  bool useTestDate = false;            // midnight of the device's day, and so many days later
  int dayCount = 0;
  DateTime currentDate;  // of the last answer about the day
  WmqLeaderboard wmqLeaderboard;
  WmqAllMatchInfo wmqAllMatchInfo;
  ResponseCups responseCupsFirstTime;  // as they were before the last match: its cups fly in from there
  ResponseUpdateCups responseCupsUpdated;

  // At the start of the menu, after each match, and when another day begins. Whoever shows the cups may ask, too: the
  // other members of both teams add some all day long.
  void ask();
  Event<> news;  // an answer has come

  static std::string GetTeamLogo(const std::string& team);
  static const Color& GetPrimaryColor(const std::string& name) { return team(name).primaryColor; }
  static const Color& GetSecondaryColor(const std::string& name) { return team(name).secondaryColor; }

  // "(7%SOL%HAR%...),(...)": fixtures, their twelve fields parted by '%'. One that can't be read ends it.
  void AssignWmqInfo(const std::string& data);
  static WmqInfo AssignMatchInfo(const std::vector<std::string_view>& fields);
  void SetResponseCupsFirstTime(const ResponseCups& reply) { responseCupsFirstTime = reply; }
  void SetResponseCupsUpdate(const ResponseUpdateCups& reply) { responseCupsUpdated = reply; }

  static bool HasPlayerSelectedTeam();
  static std::string GetPlayerTeam();
  std::string GetOpponentTeam() const;
  bool HasWmqEndedForTeam() const { return GetMatchesPlayed() >= int(wmqAllMatchInfo.wmqinfo.size()); }
  int GetMatchesPlayed() const;    // and so the present fixture's index
  const WmqInfo& fixture() const;  // the present one; an empty one if there is none
  int GetGlobalMatchNumber() const { return fixture().matchNumber; }
  int GetDaysInMatch() const { return fixture().daysInMatch; }
  int GetRewardCharacterId() const;
  int GetPlayerTeamCups() const;
  int GetOpponentTeamCups() const;

  int GetCurrentDayNumber();  // 0 to 3; -1 when none runs
  bool CanCollectionDayStart(int index, const DateTime& now) const;
  std::int64_t GetCurrentDayEndTime();
  std::string day_name();  // "DAY 2", "MATCH DAY"; empty when none runs
  std::int64_t GetMatchDayEndTime() const { return fixture().matchEndTime; }
  std::int64_t GetFullMatchStartTime() const;

  // ---- promised: the game itself calls none of these
  const std::string& GetTeamTexture(const std::string& name) const {
    return krtAssets.at(std::size_t(team(name).index));
  }
  bool HasMatchDayChanged() const;

  SCENE_CLASS(KRT)

 protected:
  void created() override;

 private:
  void take(const records::ProtoLeague& league);
  static void bring_home(const records::LeagueResult& end);  // once
  void follow_calendar();
  void a_match_counts() { responseCupsFirstTime = responseCupsUpdated; }
  int day_told_ = -1;
};

// A moment in words, by strftime's rules, in capitals.
std::string in_capitals(const DateTime& moment, const char* format);
// "1D 2H 5M ", "30M 12S ": seconds only in the last hour.
std::string time_left(double seconds, bool days);
// What the master server's clock says; without a server the device's has to do.
DateTime league_now();

}  // namespace game
