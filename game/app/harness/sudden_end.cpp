// Kills the game during an online match, like a phone that needs the memory: no messages are sent and nothing is saved.
#include <csignal>

#include "engine/engine.hpp"
#include "engine/script/script.hpp"
#include "game/core/extensions.hpp"
#include "game/match/score/game_logic_cricket.hpp"

namespace game {

static Task<> end_in_ball(int number, Real later) {
  const auto key = &GameLogicCricket::GetCurrentGameCycleKey;  // changes with each ball; "-1" before the first one
  for (std::string last = key(); number > 0; --number) {
    while (key() == last) co_await delay(1ms);
    if ((last = key()) == "-1") co_return;  // the match ended earlier
  }
  co_await delay(later);
  std::raise(SIGKILL);
}

static Task<> sudden_end(Words words) {
  double later = 0;
  if (words.size() > 2) later = value_of<double>(words[2]);
  end_in_ball(value_of<int>(words.at(1)), std::chrono::duration_cast<Real>(std::chrono::duration<double>(later)));
  co_return;
}

static const bool registered =
    script_step("sudden_end", "BALL [SECONDS]",
                "kills the game SECONDS after the start of the BALLth ball from now, as a phone can", sudden_end);

}  // namespace game
