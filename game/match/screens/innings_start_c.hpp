// The show before a match: cards, line-ups, VS and toss, played over the practice game; the short start of the match
// itself; and the screen between the innings.
#pragma once
#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/social/logo_holder_c.hpp"

class InningsStart_M;

class InningsStart_C : public Component {
 public:
  static inline Ref<InningsStart_C>& instance = initially();
  Ref<InningsStart_M> inningsStart_M;

  std::vector<Ref<Rect>> PanelRects;  // two coloured panels, from above and below
  std::vector<Ref<Group>> panels;
  Ref<Node> matchMakingPanel;
  std::vector<Ref<Label>> matchMakingTeamNames;  // the player, the opponent
  std::vector<Ref<LogoHolder_C>> matchMakingTeamLogos;
  Ref<LogoHolder_C> fakeOpponentLogo;
  std::vector<std::string> fakeProfileSprites;
  Ref<Picture> arenaImage;
  std::vector<Ref<Group>> teamLogoHolders;
  Ref<Node> teamConfigPanel;
  Ref<Rect> playerTeamConfigParent, OppTeamConfigParent;
  std::vector<Ref<Picture>> playerTeamImages, opponentTeamImages, playerTeamRarityBg, opponentTeamRarityBg;
  std::vector<Ref<Picture>> vsPanels;
  Ref<Label> VSText;
  Ref<Picture> battingCoinTossImg, bowlingCoinTossImg;
  Ref<Animator> battingCoinAnim, bowlingCoinAnim;
  Ref<Group> TossOutcomeParent;
  Ref<Picture> tossOutcomeImg;
  std::vector<std::string> tossOutcomeSprites;  // batting, bowling
  Ref<Node> inningsStatPanel;
  std::vector<Ref<Label>> teamNames;
  std::vector<Ref<LogoHolder_C>> teamLogos;
  std::vector<Ref<Rect>> inningsChangeTeamHolders;
  Ref<Picture> inningsChangeArenaImage, currentRoleImg;
  Ref<Label> targetText;

  bool isOpponentFound = false;
  bool proceedToStartGame = false, minimumWaitCompleted = false;  // the first innings starts when both hold

  void Init(Ref<InningsStart_M> logic);  // clears what the last match showed
  void StartPreMatchShow();
  void SimulateFindingOpponentSequence();
  void HideInningsStartUI();
  void MinimumWaitCompleted();
  void StartNextInnings();
  void DisableInningStatsUI();
  void ShowEndOfFirstInnings();
  void GoToDashboard();
  static std::string GetPlayerName() { return "You"; }
  static std::string GetOpponentName();
  static bool IsLogoIndexValid(int id) { return id >= 0 && id < 10; }
  static bool IsJersyIndexValid(int id) { return id >= 0 && id <= 20; }
  void ShowCoinTravelTrophyAnimation();
  void ShowInningsStartUi();

  SCENE_CLASS(InningsStart_C)

 private:
  void created() override { instance = this; }
  void update() override;
  void SetUpInningsStartUI();
  Routine FndingOpponenetSequence();
  Routine RandomizeOpponentAnimation();
  void ShowMatchmakingAnim();
  void OnOpponenetEmblemScrollDone();
  void OnTeamCongifAnimEnd();
  void AnimateCentreCircleAndVSText();
  void AnimateCoinToss();
  void ShowTossOutcome();
  void ShowBGAnimation();
  void PopulateUI();
  void PopulateMatchmakingPlayerUIWithEmblem();
  void PopulateMatchmakingOpponentUIWithEmblem();
  void AnimateInningsRole();
  void show_line_up(bool opponent);
  void animate_arena(const Ref<Picture>& arena);
  void hide_all();
  Routine innings_start();
  int lastRandomNo = 0;
  static constexpr float tweenDuration = 0.5f, closeFadeDuration = 0.2f, endPosY = 0;
};
