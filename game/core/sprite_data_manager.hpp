// Pictures that menus and result screens choose by number. A number past the end of a list returns its last picture.
#pragma once
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "game/core/chest_pictures.hpp"

namespace game {

struct SpriteDataSo {
  std::vector<std::string> winStreak, highScore, totalRuns, totalWickets, xpBadgeBase, stadiumSprites;
  SCENE_RECORD(winStreak, highScore, totalRuns, totalWickets, xpBadgeBase, stadiumSprites)

  int GetStadiumSpriteLength() const { return int(stadiumSprites.size()); }
  const std::string& GetStadiumSprite(int index) const { return picture(stadiumSprites, index); }
  const std::string& GetXpBadgeBaseSprite(int index) const { return picture(xpBadgeBase, index); }
  const std::string& GetHightScoreSprite(int index) const { return picture(highScore, index); }
  const std::string& GetTotalRunsSprite(int index) const { return picture(totalRuns, index); }
  const std::string& GetTotalWicketsSprite(int index) const { return picture(totalWickets, index); }
  const std::string& GetWinStreakSprite(int index) const { return picture(winStreak, index); }
  static int GetIndex(int inputIndex, int maxIndex) { return inputIndex < maxIndex ? inputIndex : maxIndex - 1; }

 private:
  static const std::string& picture(const std::vector<std::string>& list, int index) {
    return list.at(GetIndex(index, int(list.size())));
  }
};

class SpriteDataManager : public Component {
 public:
  static Ref<SpriteDataManager>& Instance;
  SpriteDataSo spriteData;
  ChestSpriteData chestSpriteData;
  const ChestSpriteData& GetChestSpriteData() const { return chestSpriteData; }

  void created() override {
    if (Instance) return node().destroy_now();
    Instance = this;
    node().keep_across_scenes();
  }
  SCENE_CLASS(SpriteDataManager)
};

}  // namespace game
