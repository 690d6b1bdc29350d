// Careers of scripted players. One process holds one game, so each player has a process.
#pragma once
#include <optional>
#include <string>

#include "game/app/harness/auto_player.hpp"

namespace game {

struct CareerPlan {
  AutoPlayer::Style player;
  std::optional<AutoPlayer::Style> opponent;  // a person's; nothing: bots
  int matches = 10, seed = 1;
  std::string trophies, first_to_bat = "any";
};

// Plays one career, and writes each ball to the file `folder`/balls.json.
void play_career(const CareerPlan& plan, int number, const std::string& folder);

}  // namespace game
