#include "game/club/servers/settings_from_server.hpp"

#include "game/club/servers/link_state.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

Task<> PalvenorServerConfig::AssignServerConf(records::ProtoClientConfiguration configuration) {
  co_await delay(2ms);
  using Config = PalvenorConfig;
  Config::RECOVERY_COST_GEMS = configuration.RECOVERY_COST_GEMS;
  Config::MAX_DAILY_CUP_CONTRIBUTION = configuration.MAX_DAILY_CUP_CONTRIBUTION;
  Config::WMQ_START_DATE = configuration.WMQ_START_DATE;
  Config::ENERGY_SPENT_FOR_PERFECT_BALL = configuration.ENERGY_SPENT_FOR_PERFECT_BALL;
  Config::ENERGY_SPENT_FOR_RED_BALL_BOWLER = configuration.ENERGY_SPENT_FOR_RED_BALL_BOWLER;
  Config::ENERGY_SPENT_FOR_YELLOW_BALL = configuration.ENERGY_SPENT_FOR_YELLOW_BALL;
  Config::ENERGY_SPENT_FOR_KEEPER = configuration.ENERGY_SPENT_FOR_KEEPER;
  Config::ENERGY_SPENT_FOR_SPIN_BALL = configuration.ENERGY_SPENT_FOR_SPIN_BALL;
  Config::ENERGY_SPENT_FOR_STRAIGHT_BALL = int(configuration.ENERGY_SPENT_FOR_STRAIGHT_BALL);
  Config::ENERGY_SPENT_FOR_1RUN = configuration.ENERGY_SPENT_FOR_1RUN;
  Config::ENERGY_SPENT_FOR_2RUN = configuration.ENERGY_SPENT_FOR_2RUN;
  Config::ENERGY_SPENT_FOR_3RUN = configuration.ENERGY_SPENT_FOR_3RUN;
  Config::ENERGY_SPENT_FOR_DIVE = configuration.ENERGY_SPENT_FOR_DIVE;
  Config::ENERGY_SPENT_FOR_NON_DIVE = configuration.ENERGY_SPENT_FOR_NON_DIVE;
  Config::ENERGY_SPENT_FOR_ONLY_RUN = configuration.ENERGY_SPENT_FOR_ONLY_RUN;
  Config::PENALTY_RUNS_FOR_WIDE = configuration.PENALTY_RUNS_FOR_WIDE;
  Config::MAX_OVERS_NORMAL_GAME = configuration.MAX_OVERS_NORMAL_GAME;
  Config::MAX_OVERS_TUTORIAL = configuration.MAX_OVERS_TUTORIAL;
  Config::MAX_OVERS_SUPEROVER = configuration.MAX_OVERS_SUPEROVER;
  Config::WMQ_END_DATE = configuration.WMQ_END_DATE;
  try {
    const auto extra = records::read_json<records::ExtraData>(configuration.EXTRA_DATA);
    Config::ENABLE_RATING = extra.IsEnabledGameRating();
    LinkState::host_name = extra.Host;
  } catch (const BadJson&) {}  // not a JSON text: the setting stays
  PalvenorUtils::Log("Received from MasterServer ClientConfiguration   :" + records::write_json(configuration));
}

}  // namespace game
