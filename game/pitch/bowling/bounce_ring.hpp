// BpLengthIndicator: the ring on the pitch that shows the batting player where the ball will bounce.
#pragma once
#include "engine/tween/tween.hpp"
#include "game/core/people/figure.hpp"
#include "game/pitch/board/powerup_c.hpp"
#include "game/pitch/bowling/catalogue_ball.hpp"
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class BowlerController2;

class BpLengthIndicator : public InningsGameState {
 public:
  Ref<Node> bounceIndicatorRing;
  Ref<Node> middle;  // the strip before the stumps. Swiping down is right only for rings on it
  Ref<Node> side;    // the part of the pitch beside the strip, lit if the ring lies there
  Ref<Node> way;     // an arrow on the grass for beginners, with all that belongs to it
  Ref<Node> arrow;   // is turned to where it shall point
  Ref<Node> gloves;  // where fielders wait for a catch: in the sectors 1, 3, 6 and 8
  float batsmanBounceLengthDeactivationTime = 0.4f;  // seconds after the ball reaches the bat
  bool hasRecieved102 = false;                       // the delivery has started
  bool hasSelectedpowerup = false;                   // the ring waits to be shown

  void HideAllIndicators();
  void ShowBpLengthIndicator();
  void ShowBounceIndicatorRingOnBatsman(Vector3 point);
  static std::string ring_advice(const std::string& delivery);  // advice about the ring, for balls with a name
  void show_strip_for(const std::string& delivery);
  void show_arrow_for(const std::string& delivery);
  static bool has_arrow(const std::string& delivery);           // whether an arrow on the grass helps with this ball
  static bool is_ring_misleading(const std::string& delivery);  // whether the ring's side is the wrong side to swipe to
  static Vector2 swipe_direction(const std::string& delivery);  // direction on the screen
  static bool is_ring_unclear(const std::string& delivery);     // the ring is on the edge of the strip
  static std::string wrong_swipe_advice(const std::string& delivery, int swiped_sector);
  // Advice if the swipe was only slightly off, else empty.
  static std::string near_miss_advice(const std::string& delivery, int swiped_sector);
  // Whether ring, strip or arrow lead into this sector or one next to it.
  static bool shows_sector(const std::string& delivery, int swiped_sector);
  void OnUpdatingScores() override { hasRecieved102 = hasSelectedpowerup = false; }

  SCENE_CLASS(BpLengthIndicator)

 protected:
  void enabled() override;
  void started() override { HideAllIndicators(); }
  void late_update() override;

 private:
  Tween pulse_;
  int explained_arrow_count_ = 0;  // number of arrows explained in this match
  Vector3 arrow_position_;
  Ref<BowlerController2> bowler_;
  FadingFigure bowler_figure_, partner_figure_;
  bool is_hidden_by(Vector3 hips) const;
  void on_ball_started();
  void announce_ball();
  void on_batsman_step();
  void show_help();  // shows strip and arrow
  void hide_help();
  void EventOnReceivedDeliverySelected();
  void EventOnBall2ContactFrame();
  void OnClickPowerupButton(PowerUpType kind);
};

}  // namespace game
