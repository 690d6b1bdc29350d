// Kills the game during an online match, like a phone that needs the memory: no messages are sent and nothing is saved.
#include <csignal>

#include "engine/engine.hpp"
#include "engine/script/script.hpp"
#include "game/core/extensions.hpp"
#include "game/match/score/game_logic_cricket.hpp"

namespace game {

static Task<> kill_in_ball(int ball_number, RealTime extra_delay) {
  const auto key = &GameLogicCricket::GetCurrentGameCycleKey;  // changes with each ball; "-1" before the first one
  for (std::string last_key = key(); ball_number > 0; --ball_number) {
    while (key() == last_key) co_await delay(1ms);
    if ((last_key = key()) == "-1") co_return;  // the match ended earlier
  }
  co_await delay(extra_delay);
  std::raise(SIGKILL);
}

static Task<> sudden_end(Words words) {
  double extra_seconds = 0;
  if (words.size() > 2) extra_seconds = value_of<double>(words[2]);
  kill_in_ball(value_of<int>(words.at(1)),
               std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(extra_seconds)));
  co_return;
}

static const bool registered =
    script_step("sudden_end", "BALL [SECONDS]",
                "kills the game SECONDS after the start of the BALLth ball from now, as a phone can", sudden_end);

}  // namespace game
