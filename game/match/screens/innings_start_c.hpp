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
  bool showing() const;
  void wait_for_rival();  // closes both halves and shows the unknown opponent as a silhouette
  double wait_no_more();  // opens the halves and returns how long that takes, in seconds
  void SimulateFindingOpponentSequence();
  void HideInningsStartUI();
  void MinimumWaitCompleted();
  void StartNextInnings();
  void DisableInningStatsUI();
  void ShowEndOfFirstInnings();
  // The steps of the introduction, in this order.
  enum class Show { none, search, shadow, introduction, toss, first_ball };
  Show show() const { return show_; }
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
  void say_that_a_touch_goes_on(bool cards_pass = false);
  void hide_all();
  static void place_home(const Ref<Rect>& element, float scale = 1);
  void bring_batsman(bool opponent, bool bats = true);
  static void show_player(const Ref<LogoHolder_C>& badge, bool opponent);
  static constexpr const char *category = "DevarurADU", *view = "InningsStart_C";
  int lastRandomNo = 0;
  void put_back();
  void show_badges();
  void lie_behind_all(bool on);   // moves behind the other views, so that the player can still go back
  std::optional<int> own_place_;  // its own place among the match's views, while it is behind them all
  Show show_ = Show::none;
  bool ground_is_new_ = false;
};

}  // namespace game
