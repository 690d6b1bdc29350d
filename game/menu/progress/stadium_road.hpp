// ExpandedStadium_C: a road of stadiums, one for each of the first levels. It shows what past levels unlocked and what
// future levels will unlock.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/roster/player_customization_data.hpp"

namespace game {

// Picture and rarity of an item that a level unlocks.
std::string unlocked_picture(PurchasableType category, int id);
Rarity unlocked_rarity(PurchasableType category, int id);

class LevelStadiumBox : public Component {
 public:
  Ref<Picture> stadiumImage, movingStadiumImage;  // the same picture; the second one swings
  Ref<Label> stadiumLevelText;
  std::vector<Ref<Picture>> rewardImages, backgroundImages;  // one for each slot
  std::vector<Ref<Label>> counterTexts;
  std::vector<std::string> RaritySprites, lockedCharacterCardSprites;  // indexed by Rarity
  std::vector<std::string> lockedItemSprites;                          // jersey, shoes
  std::string lockedBGSprite;
  Ref<Node> reached, waits, is_here;  // marks on the road below the stadium
  int stadiumId = 0;                  // promised: never read

  void SetDataToStadiumBox(int index, const std::string& stadium, const std::vector<int>& characters,
                           const std::vector<int>& jerseys, const std::vector<int>& shoes);
  void PlayScaleAnimation();
  void StopScaleAnimation();
  SCENE_CLASS(LevelStadiumBox)

 protected:
  void enabled() override;

 private:
  void arrange_slots();
  void fill_slot(std::size_t slot, const std::string& background, const std::string& reward, int count = 0);
  void show_rewards(const std::vector<int>& characters, const std::vector<int>& jerseys, const std::vector<int>& shoes);
  void show_locked(const std::vector<int>& characters, const std::vector<int>& jerseys, const std::vector<int>& shoes);
  Tween tweenAnim;
  int used_slots_ = 0;
};

class ExpandedStadium_C : public Component {
 public:
  static Ref<ExpandedStadium_C>& instance;
  Template stadiumPrefab;
  Ref<Rect> ScrollContent;
  Ref<Node> boxes, way;  // the stadiums, and the road under them
  Ref<Bar> LevelProgressBarContent;
  Ref<Scroll> levelStadiumScrollView;

  void PrepareExpandedStadium();
  void UpdateScrollViewPos();  // scrolls to the player's arena
  void CloseExpandedStadium();
  SCENE_CLASS(ExpandedStadium_C)

 protected:
  void created() override { instance = this; }

 private:
  void PopulateStadiums();
  void update_layout();
  void UpdateProgressBarTotalSize();
  std::vector<Ref<LevelStadiumBox>> stadiumBoxList;
  std::pair<int, int> built_for{-1, -1};  // XP level and arena at the last build
};

}  // namespace game
