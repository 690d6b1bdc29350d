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
  if (service.maintenance == "1" && server.utc() >= service.until) {
    service.maintenance = "0";
    service.until = 0;
  }
  const int version = service.live_version.value_or(current_version() + server.caller_is_outdated);
  return {service.maintenance, service.until, version, version, server.utc()};
}
ProtoCurrentServerTime current_time(Server& server) { return {server.utc()}; }

// Sets every member: a missing one would count as 0 in the game, and matches would have no overs.
ProtoClientConfiguration configuration(Server& server) {
  ProtoClientConfiguration all;
  all.RECOVERY_COST_GEMS = 2;
  all.MAX_DAILY_CUP_CONTRIBUTION = max_league_cups_per_day;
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
  all.MAX_OVERS_NORMAL_GAME = overs_per_innings;
  all.MAX_OVERS_TUTORIAL = all.MAX_OVERS_SUPEROVER = 1;
  all.EXTRA_DATA = write_json(ExtraData{"1", server.accounts.name(server.host_account)});
  return all;
}

const bool registered =
    handle(ApiEventID::MAINTAINENCE, maintenance) && handle(ApiEventID::CURRENT_TIME, current_time) &&
    handle(ApiEventID::CLIENT_CONFIGURATION, configuration) &&
    register_everyday_order(
        "maintenance", "SECONDS|backup|off",
        "closes the servers for SECONDS, moves matchmaking to its back-up servers, or opens all",
        [](Server& server, const Words& words) {
          const auto& argument = words.at(1);
          const bool is_closed = argument != "off" && argument != "backup";
          service.until = is_closed ? server.utc() + std::max<std::int64_t>(0, whole_number(argument)) : 0;
          service.maintenance = is_closed ? "1" : argument == "backup" ? "-1" : "0";
          return is_closed ? "closed" : argument == "off" ? "open" : "open, with the back-up servers";
        }) &&
    register_order("version", "N", "sets the live version; older games must be updated",
                   [](Server&, const Words& words) {
                     service.live_version = int(whole_number(words.at(1)));
                     return "version " + words[1];
                   });

}  // namespace
}  // namespace server
