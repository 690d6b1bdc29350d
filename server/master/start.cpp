// What a game asks before it knows its player: whether the service is open, the time, and the rules.
#include <algorithm>

#include "engine/runtime/statics.hpp"
#include "records/account.hpp"
#include "records/shared_rules.hpp"
#include "server/master/answers.hpp"
#include "server/master/league_calendar.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

struct Service {
  std::string maintenance = "0";
  std::int64_t until = 0;
  std::optional<int> live_version;  // that of this server's own build, unless an order sets another
};
Service& service = rt::initially();

ProtoMaintainenceInfo maintenance(Server& server) {
  if (service.maintenance == "1" && server.utc() >= service.until) service.maintenance = "0", service.until = 0;
  const int version = service.live_version.value_or(version_served() + server.caller_is_too_old);
  return {service.maintenance, service.until, version, version, server.utc()};
}
ProtoCurrentServerTime time(Server& server) { return {server.utc()}; }

// Sets every member: a missing one would count as 0 in the game, and matches would have no overs.
ProtoClientConfiguration configuration(Server& server) {
  ProtoClientConfiguration all;
  all.RECOVERY_COST_GEMS = 2;
  all.MAX_DAILY_CUP_CONTRIBUTION = most_league_cups_a_day;
  const int season = league::season_of(league::round_at(server.utc()));
  all.WMQ_START_DATE = league::start_of(season);
  all.WMQ_END_DATE = league::start_of(season + league::rounds);
  all.ENERGY_SPENT_FOR_PERFECT_BALL = 10;
  all.ENERGY_SPENT_FOR_RED_BALL_BOWLER = all.ENERGY_SPENT_FOR_YELLOW_BALL = all.ENERGY_SPENT_FOR_KEEPER = 5;
  all.ENERGY_SPENT_FOR_SPIN_BALL = 15;
  all.ENERGY_SPENT_FOR_STRAIGHT_BALL = 10;
  all.ENERGY_SPENT_FOR_1RUN = 5;
  all.ENERGY_SPENT_FOR_2RUN = 15;
  all.ENERGY_SPENT_FOR_3RUN = 25;
  all.ENERGY_SPENT_FOR_DIVE = all.ENERGY_SPENT_FOR_NON_DIVE = 5;
  all.ENERGY_SPENT_FOR_ONLY_RUN = 15;
  all.PENALTY_RUNS_FOR_WIDE = 6;
  all.MAX_OVERS_NORMAL_GAME = overs_a_match;
  all.MAX_OVERS_TUTORIAL = all.MAX_OVERS_SUPEROVER = 1;
  all.EXTRA_DATA = write_json(ExtraData{"1", server.accounts.name(server.host)});
  return all;
}

const bool registered =
    answer(ApiEventID::MAINTAINENCE, maintenance) && answer(ApiEventID::CURRENT_TIME, time) &&
    answer(ApiEventID::CLIENT_CONFIGURATION, configuration) &&
    order("maintenance", "SECONDS|backup|off",
          "closes the servers for SECONDS, moves matchmaking to its back-up servers, or opens all",
          [](Server& server, const Words& words) {
            const auto& what = words.at(1);
            const bool closed = what != "off" && what != "backup";
            service.until = closed ? server.utc() + std::max<std::int64_t>(0, whole_number(what)) : 0;
            service.maintenance = closed ? "1" : what == "backup" ? "-1" : "0";
            return "state " + service.maintenance;
          }) &&
    order("version", "N", "sets the live version; older games must be updated", [](Server&, const Words& words) {
      service.live_version = int(whole_number(words.at(1)));
      return "version " + words[1];
    });

}  // namespace
}  // namespace server
