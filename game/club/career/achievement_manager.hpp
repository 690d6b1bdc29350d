// Badges: four tracks of 26 levels, each with a threshold of the career. The server sends the levels at sign-in. After
// a match the career raises them, and each new badge is announced.
#pragma once
#include <array>
#include <vector>

#include "engine/engine.hpp"
#include "game/core/query.hpp"
#include "records/account.hpp"

namespace game {

enum class AchievemnetType { ACHV_HIGH_SCORE, ACHV_TOTAL_RUNS, ACHV_TOTAL_WICKETS, ACHV_WIN_STREAK };

class AchievementManager {
 public:
  static constexpr int max_level = 26;
  static constexpr Color unearned_color{0.47f, 0.47f, 0.47f, 0.7f};  // colour of a badge that isn't earned yet
  static std::array<int, 4>& levels;                                 // indexed by AchievemnetType; 0: no badge yet

  static void InitAchievementBadgeLevelsOnResponse(const records::ProtoAchivementBadge& received);
  static void UpdateAchvLevels(int highScore, int totalRuns, int totalWickets, int winStreak, bool isPlayingTutorial);
  // Badges whose pop-ups the player hasn't seen are announced again after the next match.
  static void on_pop_ups_dropped();
  static int GetAchvLevel(const std::vector<int>& thresholds, int currentLevel, int value);  // 0: no new level
  static const std::vector<int>& thresholds(AchievemnetType track);
  static const std::string& picture(AchievemnetType track, int level);
  static int level(AchievemnetType track) { return levels[std::size_t(track)]; }
};

struct PopupAchievement {
  static std::string GetTitle(int track);
  static std::string GetMessage(int track, int milestone);
  static void ShowAchievementPopup(int track, int milestone, int career_value, const std::string& newSprite);
};

// Content of the pop-up for a new badge. It waits until all other rewards of a match are shown, and closes by itself or
// after a tap.
class AchievementNotice : public Component {
 public:
  static double& shown_seconds;
  static Query<bool()> must_wait;  // true while the menu loads or rewards are flying to their counters
  Ref<Node> plate;
  std::size_t track = 0;
  void Close();
  SCENE_CLASS(AchievementNotice)

 protected:
  void started() override;

 private:
  Routine show_until_read();
};

}  // namespace game
