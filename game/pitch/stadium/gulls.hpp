// Gulls on the ground. Once an over they get in the way of a bowler or a ball, or sit on a figure, mostly on helmets.
// Visual only: their poses are computed when they are drawn, and they never cover ball or ring.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class Gulls : public InningsGameState {
 public:
  std::vector<Ref<Node>> gulls;
  Ref<Node> wicket;  // the bowler's wicket, which the rules don't use

  void OnInningsStart() override { leave(); }
  void OnOverStart() override;
  bool answer_next_miss() const;

  SCENE_CLASS(Gulls)

 protected:
  void created() override;
  void enabled() override;
  void pose_nodes() override;

 private:
  struct Gull {
    Ref<Node> man;  // the part of a figure on which the gull sits; null: the ground
    Vector3 place;
    Vector3 way;       // direction in which it leaves, and from which it arrives
    float walks = 0;   // metres a second
    float circle = 0;  // radius of its circle round `place`; 0: flies along `way`
    bool pecks = false;
    bool tumbles = false;  // turns over and over while it leaves
    Ref<Node> carries;     // taken along when it leaves
    double comes = 0, goes = 0;
    Vector3 was;  // position in the last frame that was drawn
    double drawn = 0;
    bool rides = false;  // sits on a running figure
  };
  std::vector<Gull> all_;
  int balls_until_turn_ = 0;
  bool their_turn_ = false;
  int act_ = -1;     // the present act; -1: none yet
  int settled_ = 0;  // how often they have sat on the striker
  int stays_ = 0;    // index of the gull that isn't startled next time, in a lesson
  int answer_ = 0;   // the last act after a miss
  double posed_ = -1;

  void watch_lesson();
  void come_to_practice();
  void are_startled(const float& sector);
  void next_ball_begins();
  void ride(double comes);  // on the helmet of the non-striker
  void bowler_runs();
  bool take_turn();
  void ball_is_struck();
  void stand_in_its_way();
  void complain();
  void ball_is_missed();
  void steal_the_ball();
  void is_hit();
  void pay_him_back();
  void stumps_break();
  void console();
  void ball_ends();
  void settle_on_striker();
  Routine topple();
  void leave();
  void put(std::size_t number, const Gull& gull);
  void pose(std::size_t number);
};

}  // namespace game
