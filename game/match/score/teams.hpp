// The current striker, non-striker, bowler and keeper, by character id (not by place in an order).
#pragma once
#include "engine/engine.hpp"

namespace game {

class Teams : public Component {
 public:
  static Ref<Teams>& instance;
  static constexpr int practice_bowler = 67;

  Ref<Node> batsmanHeadParent, nonStrikerHeadParent, bowlerHeadParent, keeperHeadParent, fakeBowlerHeadParent;
  int batsmanIndex = 0, nonStrikerIndex = 1, bowlerIndex = 3, keeperIndex = 2;
  int previousOverBowlerIndex = 0;
  int currentOver = 0;       // in the current innings
  int outBatsmanIndex = -1;  // the striker of the last ball

  int pBatsmanIndex() const { return batsmanIndex; }
  int pNonStrikerIndex() const { return nonStrikerIndex; }
  int pBowlerIndex() const { return bowlerIndex; }
  int pKeeperIndex() const { return keeperIndex; }

  void ResetPlayersOnInningsChange();
  void PrepareForNewInnings();
  void StartOfNewOver();
  void EndtOfDelivery(int result, int wickets);  // call it after UpdateCurrentOverForTeam for the same ball
  void SetOutBatsmanIndex(int character) { outBatsmanIndex = character; }
  void UpdateCurrentOverForTeam();
  void SetBatsmanIndex(int character);
  void SetBowlerIndex(int character);
  void UpdateBattingBowlerAndNonstrikerIndexFromServer(int striker, int nonStriker, int bowler);
  int GetCurrentBatsmanId(int place) const;  // by place in the batting order
  // In this innings.
  bool has_batted(int character) const { return std::ranges::find(batted_, character) != batted_.end(); }
  void mark_as_batted(const std::vector<int>& characters);
  const std::vector<int>& bowled() const { return bowled_; }  // in the order in which they bowled
  void mark_as_bowled(const std::vector<int>& characters);
  int GetReleasePoint() const;
  int IsBowlerSpinner(int character) const;
  void HandleCharacterApperance(Ref<Node> body, int character);
  void UpdateCharacterShoes();

  // ---- promised: the game itself calls none of these
  int pPreviousOverBowlerIndex() const { return previousOverBowlerIndex; }

  SCENE_CLASS(Teams)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void swap_batters();
  void apply_striker();
  void UpdateBattingTeam();
  void dress_changed_batters();
  void UpdateBowlerOnNewOverStart();
  void UpdateBowlerAndKeeperAppearanceOnOverStart();
  int GetBatsmanIndexInCaseOfBot(int striker) const;
  void apply_bowler();
  void dress(const Ref<Node>& body, int character) {
    if (body) HandleCharacterApperance(body, character);
  }
  void mark_batters();
  std::vector<int> batted_, bowled_;
  bool batters_changed_ = false;  // their appearance isn't updated yet
};

}  // namespace game
