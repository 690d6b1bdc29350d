// Practice nets: one bowler and one batter, ball after ball, without a match. The script step `net` opens them for
// trying out bowling, batting and fielding. Every ball is recorded.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

struct TeamConfiguration;
TeamConfiguration practice_team();  // the fielding side: characters all round the ground; 71 bowls first
// Index of the fielder at this position who can dive that far; -1: none.
int able_practice_fielder(int position, int dive);

struct NetOptions {
  // `bat_hits`: whether the bat meets the ball if no rules judge it.
  bool player_bowls = true, right_handed = true, bat_hits = false;
  bool default_delivery = false;
  int bowler = 11, overs = 0;
  float delay = 3;     // seconds until a bot's delivery arrives
  int striker = -1;    // character; -1: nobody bats
  int form = 0;        // of the striker
  bool steps = false;  // allows steps across the crease
  std::string ball;    // nets with a field: an allocation key, miss, bowled, edge, or all (every key in turn)
};

class PracticeNets : public Component {
 public:
  static Ref<PracticeNets>& instance;
  static NetOptions& options;
  static std::string& next_delivery;  // replaces the bowler's choice
  int balls = 0;                      // number of balls that have ended

  static void open(const NetOptions& options);  // loads the scene
  static void deliver(const std::string& key);  // sets the next ball for any bowler; swipe keys such as 0_1_31 work too

  SCENE_CLASS(PracticeNets)

 protected:
  void created() override;
  void enabled() override;
  void started() override;

 private:
  void begin_over();
  void begin_ball();
  void end_ball();
  void bowl_bot_ball();
  void record_time(const char* event);
  void set_batsman_answers();  // in nets_batsman.cpp
  void connect_batsman();
  void set_field_answers();  // in nets_field.cpp
  void connect_field();
  void choose_ball();
  void play_chosen_shot();
  void record_field();
  void schedule_hand_record();
  void record_hand_distance();  // at the moment when it takes the ball
  void on_shot();
  void on_flight_end();
  void on_chosen(const Payload& choice);
  void on_start(const Payload& message);
  void on_release();
  void on_contact();
  void on_stumps();
  void on_keeper();

  int ball_of_over_ = 0, overs_ = 0;
  std::string chosen_;  // the present value of options.ball
  double ball_start_time_ = 0;
  bool has_ball_ended_ = false;
};

}  // namespace game
