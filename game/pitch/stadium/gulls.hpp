// Gulls live on the ground. Once an over they stand in the way of a bowler or a ball, or sit on somebody: helmets are
// what they like best. Only for the eye: they are worked out when they are drawn, and never stand before ball or ring.
#pragma once
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class Gulls : public InningsGameState {
 public:
  std::vector<Ref<Node>> gulls;
  Ref<Node> wicket;  // the bowler's: no rule knows of it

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
    Ref<Node> man;  // it sits on this part of him; nobody: on the ground
    Vector3 place;
    Vector3 way;       // on which it flies off, and from where it comes
    float walks = 0;   // metres a second
    float circle = 0;  // its radius, round `place`; none: along `way`
    bool pecks = false;
    bool tumbles = false;  // head over heels, as long as it flies off
    Ref<Node> carries;     // off
    double comes = 0, goes = 0;
    Vector3 was;  // when it was drawn last
    double drawn = 0;
    bool rides = false;  // he runs
  };
  std::vector<Gull> all_;
  int balls_until_turn_ = 0;
  bool their_turn_ = false;
  int act_ = -1;     // when it is; none yet
  int settled_ = 0;  // how often on the striker
  int stays_ = 0;    // which of them isn't startled next, in a lesson
  int answer_ = 0;   // to the last miss
  double posed_ = -1;

  void watch_lesson();
  void come_to_practice();
  void are_startled(const float& sector);
  void next_ball_begins();
  void ride(double comes);  // on the helmet of who runs for the striker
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
