// The match that the player has chosen. It describes the next match, then the running one, until the player leaves it.
// Code that starts a match sets the whole struct at once, so nothing remains from the last match.
#pragma once
#include "game/core/match_kind.hpp"
#include "game/core/table.hpp"
#include "records/objectives.hpp"

namespace game {

enum class LevelGameType { BOWLING, BATTING, FULL_MATCH, TUTORIAL_MATCH };

using records::ObjectiveType;

struct LevelStruct {
  int levelNumber = 0;
  int currentLevelIndex = 0;  // its place in the list of levels
  ObjectiveType objective1Type{};
  int objective1Count = 0;  // in offline batting and bowling levels: the runs to chase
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
  LevelStruct level;           // the kind of match is level.gamePlayMode
  bool on_this_phone = false;  // against a bot on this device: offline and super over
  bool has_cost = false;       // the fee and one card of each cricketer
  bool practice = false;       // against a whole team, but without cost or reward: it only counts for quests and career
  bool is_tutorial_replay = false;  // without cost or reward too; only scripts set it
  bool is_paid_super_over = false;  // a super over whose runs pay more
  bool with_friend = false, from_friends_list = false;
  bool wants_country_match = false;  // a match between countries is wanted; cleared when its search begins
  bool is_country_match = false;     // set when that search begins
  bool is_resuming = false;          // back to the interrupted match; cleared when the search for it begins
  bool is_rematch = false;

  bool is_friendly() const { return with_friend || level.gamePlayMode == PLAYWITHFREIND; }
  bool has_no_stakes() const { return practice || is_tutorial_replay; }
  bool affects_trophies() const { return !is_friendly() && !has_no_stakes(); }
  // A victory also brings a kit bag, and coins if it is one of the day's first.
  bool earns_rewards() const { return affects_trophies() && !is_rematch; }
  // The player returns to the menu, which still needs the kind of match.
  void reset_after_match();
  bool operator==(const ChosenMatch&) const = default;
};
ChosenMatch& chosen_match();

}  // namespace game
