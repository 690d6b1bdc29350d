// Practice nets: ball after ball between one bowler and one batsman, without a match around them. The script step `net`
// opens them, to try out bowling, batting and the field, and records every ball.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

struct TeamConfiguration;
TeamConfiguration practice_side();          // who fields: men who stand all round the ground, 71 bowls first
int able_in_practice(int place, int dive);  // which of them stands there and dives so well; -1: nobody

struct NetOptions {
  bool player_bowls = true, right_handed = true, hits = false;  // `hits`: what happens to a ball that nobody judges
  bool default_delivery = false;
  int bowler = 11, overs = 0;
  float delay = 3;     // seconds until a bot's delivery arrives
  int striker = -1;    // nobody bats
  int form = 0;        // of the striker
  bool steps = false;  // he may move across his crease
  std::string ball;    // with a field: an allocation key, miss, bowled, edge, or all (every key in turn)
};

class PracticeNets : public Component {
 public:
  static Ref<PracticeNets>& instance;
  static NetOptions& options;
  static std::string& next_delivery;  // in place of what the bowler chooses
  int balls = 0;                      // that have ended

  static void open(const NetOptions& options);  // loads the scene of the nets
  static void deliver(const std::string& key);  // the next ball, whoever bowls; a swipe such as 0_1_31 will do too

  SCENE_CLASS(PracticeNets)

 protected:
  void created() override;
  void enabled() override;
  void started() override;

 private:
  void begin_over();
  void begin_ball();
  void end_ball();
  void bot_bowls();
  void note(const char* what);
  void answer_for_batsman();  // nets_batsman.cpp
  void wire_batsman();
  void answer_for_field();  // nets_field.cpp
  void wire_field();
  void choose_ball();
  void play_chosen_shot();
  void record_field();
  void await_hand();
  void record_hand();  // when it takes the ball
  void on_shot();
  void on_flight_end();
  void on_chosen(const Payload& choice);
  void on_start(const Payload& message);
  void on_release();
  void on_contact();
  void on_stumps();
  void on_keeper();

  int ball_of_over_ = 0, overs_ = 0;
  std::string chosen_;  // of options.ball
  double begun_ = 0;
  bool over_ = false;  // the present ball has ended
};

}  // namespace game
