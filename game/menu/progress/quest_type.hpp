// Kinds of quests. The first four values are also the quests' slots. The last two pay kit bags.
#pragma once

namespace game {

enum class QuestType {
  Batting_Quest,
  Bowling_Quest,
  Batting_Character_Quest,
  Bowling_Character_Quest,
  Mega_Quest,
  DailyReward
};

}  // namespace game
