// Gulls on the ground. Once an over they get in the way of a bowler or a ball, or sit on a figure, mostly on helmets.
// Visual only: their poses are computed when they are drawn, and they never cover ball or ring.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class Gulls : public InningsGameState {
 public:
  std::vector<Ref<Node>> gulls;
  Ref<Node> wicket;  // the bowler's wicket, which the rules don't use

  void OnInningsStart() override { hide_all(); }
  void OnOverStart() override;
  bool will_react_to_miss() const;

  SCENE_CLASS(Gulls)

 protected:
  void created() override;
  void enabled() override;
  void pose_nodes() override;

 private:
  struct Gull {
    Ref<Node> perch;  // the part of a figure on which the gull sits; null: the ground
    Vector3 position;
    Vector3 direction;        // direction in which it leaves, and from which it arrives
    float walk_speed = 0;     // metres a second
    float circle_radius = 0;  // metres, round `position`; 0: flies along `direction`
    bool is_pecking = false;
    bool is_tumbling = false;  // turns over and over while it leaves
    Ref<Node> carried_node;    // taken along when it leaves
    double arrival_time = 0, departure_time = 0;
    Vector3 last_position;  // position in the last frame that was drawn
    double last_drawn_time = 0;
    bool is_riding = false;  // sits on a running figure
  };
  std::vector<Gull> states_;
  int balls_until_act_ = 0;      // the over's act begins after as many balls
  bool is_act_pending_ = false;  // this over's act is still to come
  int act_ = -1;                 // the present act; -1: none yet
  int landings_on_striker_ = 0;  // how often they have sat on the striker
  int calm_gull_ = 0;            // index of the gull that isn't startled next time, in a lesson
  int miss_act_ = 0;             // the last act after a miss
  double pose_time_ = -1;

  void subscribe_to_lesson();
  void land_in_lesson();
  void startle(const float& sector);
  void on_ball_started();
  void land_on_non_striker(double arrival_time);  // on the helmet of the non-striker
  void on_run_up_started();
  bool claim_pending_act();
  void on_contact();
  void block_ball_path();
  void play_cry();
  void on_ball_missed();
  void steal_ball();
  void fly_off_bat();
  void peck_striker();
  void on_bowled();
  void land_on_dismissed_batter();
  void on_ball_ended();
  void land_on_striker();
  Routine topple_striker();
  void hide_all();
  void place_gull(std::size_t number, const Gull& gull);
  void pose_gull(std::size_t number);
};

}  // namespace game
