// The card and career of a player: one's own, or another player's from the leaderboard.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace records {
struct ProtoResponsePlayerProfile;
struct ProtoRespPlayerStats;
}  // namespace records

namespace game {

class LogoHolder_C;

class PlayerStatsScreen : public Component {
 public:
  static Ref<PlayerStatsScreen>& Instance;
  Ref<Label> playerNameText, playerLevelText, playerSkillText;
  std::vector<Ref<Label>> figures;      // the seventeen statistics, in the order of `values` in the .cpp
  std::vector<Ref<Label>> cardFigures;  // runs, wickets, wins; the server doesn't send trophies
  Ref<Picture> charImage, playerScoreBadge, playerRunsBadge, playerwicketsBadge, playerWinStreakBadge;
  Ref<Bar> fillBar;
  Ref<LogoHolder_C> profileEmblem;
  Ref<Node> LoadingImage, ClickBlocker, shareCardObjects, statsParent;
  Ref<Picture> profileBtnImage, statsBtnImage;
  std::string selectedSprite, deSelectedSprite;

  void Init(int rid, const std::string& name, int emblem, int jersey, const std::string& country,
            const std::string& opened_from);
  void OnClickShareCardButton() { show_tab(true); }
  void OnClickStatsButton() { show_tab(false); }
  void DisableObj();
  SCENE_CLASS(PlayerStatsScreen)

 protected:
  void created() override { Instance = this; }

 private:
  Task<> RequestUserprofile(int rid);
  void OnSuccess(const records::ProtoResponsePlayerProfile& profile, bool is_own);
  void SetLoadingScreen(bool on);
  void show_tab(bool is_card_tab);
  std::string open_from;
};

}  // namespace game
