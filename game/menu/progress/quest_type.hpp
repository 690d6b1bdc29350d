// The kinds of quests; the first four are also their slots. The last two bring kit bags.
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
