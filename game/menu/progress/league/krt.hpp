// The league: its teams, the season's fixtures of the player's team, and the calendar that tells which day is running.
// All data comes from the master server, and its clock decides. Times are seconds since 1970, UTC; -1 means that there
// is none.
#pragma once
#include <array>
#include <map>

#include "engine/engine.hpp"
#include "game/core/date_time.hpp"
#include "records/league.hpp"

namespace game {

struct KrtTeam {
  int index = 0;  // also index of the emblem
  std::string shortName, homeCity, fullName;
  Color primaryColor, secondaryColor;
};

struct WmqInfo {        // a fixture of the player's team: up to three days of collecting, then the match day
  int matchNumber = 0;  // within the whole season
  std::string homeTeam, awayTeam;
  std::int64_t day1StartDate = 0, day2StartDate = 0, day3StartDate = 0, matchStartDate = 0, matchEndTime = 0;
  int rewardCharacterId = 0, rewardCharacterIdAway = 0;
  int homeCups = 0, awaycups = 0;
  int daysInMatch = 0;  // a fixture with fewer than four days lacks the first ones

  std::array<std::int64_t, 4> start_times() const {
    return {day1StartDate, day2StartDate, day3StartDate, matchStartDate};
  }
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

struct WmqLeaderboard {  // the season's table
  using Row = records::LeagueStanding;
  std::vector<Row> leaderboard;
  int GetIndex(const std::string& team) const;  // 0 for an unknown team
  int GetMatchesPlayed(const std::string& team) const;

  // ---- promised: the game itself calls none of these
  int GetTotalCups(const std::string& team) const;
};

using records::ResponseCups;
using ResponseUpdateCups = ResponseCups;

const std::string& cups_on(int day, const ResponseCups& reply);  // day: 0 to 3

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
  static const KrtTeam& team(const std::string& name);  // the default team if the name is unknown

  std::vector<std::string> krtAssets;  // a picture for each team
  bool useTestDate = false;            // for tests: uses the device's date plus dayCount days
  int dayCount = 0;
  DateTime currentDate;  // time of the last check for the running day
  WmqLeaderboard wmqLeaderboard;
  WmqAllMatchInfo wmqAllMatchInfo;
  ResponseCups responseCupsFirstTime;  // cups before the last match; the new ones are animated from here
  ResponseUpdateCups responseCupsUpdated;
  int last_prize = -1;  // the character whom the last victory of the player's team has brought

  // Requests the league's data: at the start of the menu, after each match and when a new day begins. Screens that show
  // cups may call it, too, because other players add cups all day.
  void ask();
  Event<> on_update;  // after each answer

  static std::string GetTeamLogo(const std::string& team);
  static const Color& GetPrimaryColor(const std::string& name) { return team(name).primaryColor; }
  static const Color& GetSecondaryColor(const std::string& name) { return team(name).secondaryColor; }

  // Reads fixtures like "(7%SOL%HAR%...),(...)", with twelve fields each. Stops at the first invalid one.
  void AssignWmqInfo(const std::string& data);
  static WmqInfo AssignMatchInfo(const std::vector<std::string_view>& fields);
  void SetResponseCupsFirstTime(const ResponseCups& reply) { responseCupsFirstTime = reply; }
  void SetResponseCupsUpdate(const ResponseUpdateCups& reply) { responseCupsUpdated = reply; }

  static bool HasPlayerSelectedTeam();
  static std::string GetPlayerTeam();
  std::string GetOpponentTeam() const;
  bool HasWmqEndedForTeam() const { return GetMatchesPlayed() >= int(wmqAllMatchInfo.wmqinfo.size()); }
  int GetMatchesPlayed() const;    // also the index of the current fixture
  const WmqInfo& fixture() const;  // the current one; empty if there is none
  int GetGlobalMatchNumber() const { return fixture().matchNumber; }
  int GetDaysInMatch() const { return fixture().daysInMatch; }
  int GetRewardCharacterId() const;
  int GetPlayerTeamCups() const;
  int GetOpponentTeamCups() const;

  int GetCurrentDayNumber();  // up to records::match_day; -1 if no day is running
  bool CanCollectionDayStart(int index, const DateTime& now) const;
  std::int64_t GetCurrentDayEndTime();
  std::string day_name();  // "DAY 2", "MATCH DAY"; empty if no day is running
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
  void apply_league(const records::ProtoLeague& league);
  void announce_result(const records::LeagueResult& result);  // each result only once
  void check_calendar();
  void on_match_counted() { responseCupsFirstTime = responseCupsUpdated; }
  int last_known_day_ = -1;
};

// Formats a time as strftime does, in capitals.
std::string upper_case_time(const DateTime& time, const char* format);
// "1D 2H 5M ", "30M 12S ": seconds appear only in the last hour.
std::string time_left_text(double seconds_left, bool shows_days);
// The master server's time, or the device's time without a server.
DateTime league_now();

}  // namespace game
