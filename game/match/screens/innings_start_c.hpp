// The introduction before a match (cards, line-ups, VS and toss, played over the practice game), the short start of the
// match itself, and the screen between the innings.
#pragma once
#include <optional>

#include "engine/animation/animator.hpp"
#include "game/match/screens/ball_onto_pitch.hpp"
#include "game/match/screens/innings_card.hpp"

namespace game {

class InningsStart_M;

class InningsStart_C : public InningsCard {
 public:
  static Ref<InningsStart_C>& instance;
  Ref<InningsStart_M> inningsStart_M;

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
  std::vector<Ref<Picture>> players_heads, rivals_heads;  // pictures on the coins
  Ref<Group> TossOutcomeParent;
  Ref<Picture> tossOutcomeImg, tossOutcomeOfOpponent;
  std::vector<std::string> tossOutcomeSprites;   // batting, bowling
  std::vector<Ref<Label>> tossNames, tossTasks;  // the player, the opponent
  std::vector<Ref<Node>> tossRibbons;            // for the winner of the toss
  Ref<BallOntoPitch> onto_pitch;
  std::vector<Ref<Picture>> rays;  // behind the two batters; golden for the winner

  bool isOpponentFound = false;
  bool proceedToStartGame = false, minimumWaitCompleted = false;  // the first innings starts when both are true

  void Init(Ref<InningsStart_M> logic);  // clears what the last match showed
  void StartPreMatchShow();
  bool is_shown() const;
  void show_unknown_opponent();    // closes both halves and shows the unknown opponent as a silhouette
  double hide_unknown_opponent();  // opens the halves and returns how long that takes, in seconds
  void SimulateFindingOpponentSequence();
  void HideInningsStartUI();
  void MinimumWaitCompleted();
  void StartNextInnings();
  void DisableInningStatsUI();
  void preload_card();  // reads the pictures of the second innings' card
  void ShowEndOfFirstInnings();
  // The steps of the introduction, in this order.
  enum class Step { none, search, shadow, introduction, toss, first_ball };
  Step step() const { return step_; }
  void go_on();  // a touch skips the introduction once the opponent is known to be a bot
  static std::string GetOpponentName();
  void ShowInningsStartUi();

  // ---- promised: the game itself calls none of these
  void ShowCoinTravelTrophyAnimation();
  void GoToDashboard();

  SCENE_CLASS(InningsStart_C)

 private:
  void created() override { instance = this; }
  void update() override;
  void late_update() override;
  void SetUpInningsStartUI();
  Routine FndingOpponenetSequence(bool was_awaited);
  Routine RandomizeOpponentAnimation();
  void ShowMatchmakingAnim();
  void OnOpponenetEmblemScrollDone();
  void OnTeamCongifAnimEnd();
  void AnimateCentreCircleAndVSText();
  void AnimateCoinToss();
  void ShowTossOutcome();
  void PopulateUI();
  void PopulateMatchmakingPlayerUIWithEmblem();
  void PopulateMatchmakingOpponentUIWithEmblem();
  void show_line_up(bool opponent);
  void show_skip_hint(bool is_covered = false);
  void hide_all();
  static void place_home(const Ref<Rect>& element, float scale = 1);
  void show_batsman(bool opponent, bool is_batting = true);
  static void show_player(const Ref<LogoHolder_C>& badge, bool opponent);
  static constexpr const char *category = "DevarurADU", *view = "InningsStart_C";
  int lastRandomNo = 0;
  void reset_layout();
  void show_badges();
  void move_behind_views(bool is_behind);  // moves behind the other views, so that the player can still go back
  std::optional<int> own_index_;           // its own place among the match's views, while it is behind them all
  Step step_ = Step::none;
  bool is_new_ground_ = false;
};

}  // namespace game
