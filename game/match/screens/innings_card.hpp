// The card of an innings, with both teams and the player's task. Coloured panels close, the arena drops in, the teams
// slide to it, then role and target appear.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/portrait/logo_holder_c.hpp"
#include "game/match/screens/first_ball.hpp"
#include "game/match/screens/first_batsman.hpp"

namespace game {

class InningsCard : public Component {
 public:
  std::vector<Ref<Rect>> PanelRects;  // two coloured panels, from above and below
  std::vector<Ref<Group>> panels;
  Ref<Node> inningsStatPanel;
  std::vector<Ref<Label>> teamNames;  // the player, the opponent
  std::vector<Ref<LogoHolder_C>> teamLogos;
  std::vector<Ref<Rect>> inningsChangeTeamHolders;
  Ref<Picture> inningsChangeArenaImage, currentRoleImg;
  Ref<Label> targetText;
  std::vector<Ref<FirstBatsman>> batsmen;
  Ref<FirstBall> first_ball;

  static std::string GetPlayerName() { return "You"; }
  static bool IsLogoIndexValid(int id) { return id >= 0 && id < 10; }
  static bool IsJersyIndexValid(int id) { return id >= 0 && id <= 20; }

  SCENE_CLASS(InningsCard)

 protected:
  void enter(bool player_bats);  // call it after the texts are set
  void ShowBGAnimation();
  void show_roles(bool player_bats);  // acted out by both batters
  void animate_arena(const Ref<Picture>& arena);
  template <class Widget>
  static Ref<Rect> rect(const Ref<Widget>& widget) {
    return widget->node().template get<Rect>();
  }
  static void place(const Ref<Rect>& element, Vector2 at, float scale = 1);
  static void show_side(const Ref<LogoHolder_C>& badge, int jersey, int emblem, const std::string& country,
                        const TexturePtr& picture = {}, bool is_own = false);

 private:
  Routine innings_start(bool player_bats);
  static constexpr float tweenDuration = 0.5f, closeFadeDuration = 0.2f, endPosY = 0;
};

}  // namespace game
