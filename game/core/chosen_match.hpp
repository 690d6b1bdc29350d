// The match that the player has chosen: the coming one, then the running one, until he leaves it. Whoever starts
// a match says all of it at once; what he leaves out is not so, whatever was played before.
#pragma once
#include "game/core/match_kind.hpp"
#include "game/core/table.hpp"
#include "records/objectives.hpp"

namespace game {

enum LevelGameType { BOWLING, BATTING, FULL_MATCH, TUTORIAL_MATCH };

using records::ObjectiveType;

struct LevelStruct {
  int levelNumber = 0;
  int currentLevelIndex = 0;  // its place among the levels' progress
  ObjectiveType objective1Type{};
  int objective1Count = 0;  // of an offline batting or bowling level: the runs to chase
  ObjectiveType objective2Type{};
  int objective2Count = 0;
  ObjectiveType objective3Type{};
  int objective3Count = 0;
  int cashReward = 0, gemsReward = 0;
  LevelGameType levelGameType{};
  int tutorialCompleteIndex = 0, maxTrophies = 0;
  GameplayMode gamePlayMode{};
  TABLE_ROW(levelNumber, currentLevelIndex, objective1Type, objective1Count, objective2Type, objective2Count,
            objective3Type, objective3Count, cashReward, gemsReward, levelGameType, tutorialCompleteIndex, maxTrophies,
            gamePlayMode)
  bool operator==(const LevelStruct&) const = default;
};

struct ChosenMatch {
  LevelStruct level;              // what kind of match it is: level.gamePlayMode
  bool on_this_phone = false;     // a bot of its own plays against him: offline and super over
  bool costs = false;             // the fee, and a card of each man
  bool practice = false;          // against a whole side, for nothing: only quests and career count it
  bool replays_tutorial = false;  // for nothing, too; only scripts say so
  bool paid = false;              // a super over whose runs bring more
  bool with_friend = false, from_friends_list = false;
  bool asks_for_country = false;   // until its search begins
  bool between_countries = false;  // from then on
  bool goes_back = false;          // until its search begins, which leads to the match in which his game has ended
  bool is_rematch = false;

  bool friendly() const { return with_friend || level.gamePlayMode == PLAYWITHFREIND; }
  bool for_nothing() const { return practice || replays_tutorial; }
  bool moves_trophies() const { return !friendly() && !for_nothing(); }
  // Its victory also brings coins, if it is one of the day's first, and a kit bag.
  bool counts() const { return moves_trophies() && !is_rematch; }
  // He is on his way to the menu, which still asks of what kind it was.
  void is_over();
  bool operator==(const ChosenMatch&) const = default;
};
ChosenMatch& chosen_match();

}  // namespace game
