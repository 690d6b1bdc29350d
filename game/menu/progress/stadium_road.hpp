// ExpandedStadium_C: the road of stadiums, one for each level: what the levels behind the player have brought, and what
// those ahead of him will. At the last one only trophies lead to its arena: it is no level any more.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/roster/player_customization_data.hpp"

namespace game {

// An item that a level unlocks, as cards show it.
std::string unlocked_picture(PurchasableType category, int id);
Rarity unlocked_rarity(PurchasableType category, int id);

class LevelStadiumBox : public Component {
 public:
  Ref<Picture> stadiumImage, movingStadiumImage;  // the same; one swings gently
  Ref<Label> stadiumLevelText;
  std::vector<Ref<Picture>> rewardImages, backgroundImages;  // a slot each
  std::vector<Ref<Label>> counterTexts;
  std::vector<std::string> RaritySprites, lockedCharacterCardSprites;  // by Rarity
  std::vector<std::string> lockedItemSprites;                          // jersey, shoes
  std::string lockedBGSprite;
  Ref<Group> gifts;                   // all slots
  Ref<Node> no_gifts;                 // in their place
  Ref<Node> reached, waits, is_here;  // on the road below it
  Ref<Node> plays_here, trophies;     // his arena, and those that he has yet to reach
  Ref<Label> trophies_needed;
  int stadiumId = 0;

  void SetDataToStadiumBox(int index, const std::string& stadium, const std::vector<int>& characters,
                           const std::vector<int>& jerseys, const std::vector<int>& shoes);
  void show_arena(int his);
  void PlayScaleAnimation();
  void StopScaleAnimation();
  SCENE_CLASS(LevelStadiumBox)

 protected:
  void enabled() override;

 private:
  void arrange();
  void fill(std::size_t slot, const std::string& back, const std::string& reward, int count = 0);
  void show_rewards(const std::vector<int>& characters, const std::vector<int>& jerseys, const std::vector<int>& shoes);
  void show_locked(const std::vector<int>& characters, const std::vector<int>& jerseys, const std::vector<int>& shoes);
  Tween tweenAnim;
  int used_ = 0;  // slots
};

class ExpandedStadium_C : public Component {
 public:
  static Ref<ExpandedStadium_C>& instance;
  Template stadiumPrefab;
  Ref<Rect> ScrollContent;
  Ref<Node> boxes, way;
  Ref<Bar> LevelProgressBarContent;
  Ref<Scroll> levelStadiumScrollView;
  std::vector<Ref<Node>> ways;  // left and right, to the player's level if it is out of sight
  std::vector<Ref<Label>> where_they_lead;

  void PrepareExpandedStadium();
  void UpdateScrollViewPos();  // to the player's arena
  void GoToPlayer();
  void CloseExpandedStadium();
  SCENE_CLASS(ExpandedStadium_C)

 protected:
  void created() override { instance = this; }
  void update() override;

 private:
  void PopulateStadiums();
  void fill_the_screen();
  Ref<LevelStadiumBox> players() const;
  void UpdateProgressBarTotalSize();
  std::vector<Ref<LevelStadiumBox>> stadiumBoxList;
  std::pair<int, int> built_for{-1, -1};  // XP level and arena
};

}  // namespace game
