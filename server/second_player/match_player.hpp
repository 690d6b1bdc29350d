// Plays a match over the hub like a phone, but without a game: ready, ball, stroke, outcome. It reconnects when its
// link breaks, asks for the state of the match when a ball gets stuck, and knows at the end who has won.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/net.hpp"
#include "records/game_server.hpp"
#include "records/matchmaking.hpp"

namespace server {

struct Behaviour {            // how it plays; balls are counted from 0 over the whole match
  std::vector<int> outcomes;  // of the balls that it bats, repeated; empty: random
  double delay = 0;           // seconds before each choice
  double slowness = 1;        // a ball takes this many times as long
  int silent_from = -1;       // from this ball on it stays connected but sends nothing
  int leaves_at = -1;         // in the middle of this ball
  double returns_after = -1;  // seconds; negative: never
  enum class Rematch { leaves, asks, accepts, refuses } rematch = Rematch::leaves;  // at most one
};

class Scheduler {  // runs work some time after a message has come
 protected:
  double now_ = 0;
  void after(double seconds, std::function<void()> work) { scheduled_.emplace(now_ + seconds, std::move(work)); }
  void run_due_work(double now);

 private:
  std::multimap<double, std::function<void()>> scheduled_;
};

class MatchPlayer : Scheduler {
 public:
  using Connect = std::function<net::Link()>;
  using Log = std::function<void(const std::string& line)>;
  struct Result {
    bool won = false, is_played_out = false;  // false if a player was away, or kept the other waiting
    int balls = 0;                            // of both innings
    std::string match;                        // the same for both players
  };

  MatchPlayer(records::ResponseConnectMatchMakingServer match, const Behaviour& behaviour, Connect connect_to_match,
              Log log);
  void step(double now);
  bool is_done() const { return presence_ == Presence::done; }     // for good
  const std::vector<Result>& results() const { return results_; }  // of this match and its rematches

 private:
  struct Side {  // who bats and who bowls
    std::vector<int> order;
    int keeper = 0;
    std::size_t striker = 0, partner = 1, next_batter = 2;
    int bowler(int over) const;
    void add_outcome(int outcome, bool over_ends);
  };

  void begin(bool master);
  void schedule_in_ball(double seconds, std::function<void()> work);
  void connect();
  void join();
  void on_join_reply(const std::optional<records::MessageResponse>& reply);
  void leave_for(double seconds);
  void on_frame(const records::Bytes& frame);
  void send(int code, records::Bytes payload = {});
  void send_texts(int code, std::vector<std::string> texts);
  void send_ready();
  void request_game_state();
  void on_ball_start(const records::ResponseBothReadyDelivery& ball_start);
  void bowl();
  void bat();
  void end_ball(double seconds);
  void on_outcome(int outcome);
  void on_match_end(const std::vector<std::string>& result, bool is_played_out);
  bool is_silent() const { return behaviour_.silent_from >= 0 && ball_count_ >= behaviour_.silent_from; }
  bool is_playing() const { return presence_ == Presence::joined && !is_match_over_ && !is_silent(); }
  // If no message comes in this time, the player asks for the state of the match.
  void wait_for_message(double seconds) { state_request_at_ = now_ + seconds; }
  bool is_against_bot() const { return match_.botMode == "1"; }
  std::string room_id() const;

  records::ResponseConnectMatchMakingServer match_;
  const Behaviour& behaviour_;
  Connect connect_;
  Log log_;
  net::Link link_;
  std::vector<Result> results_;
  double away_since_ = 0, seconds_left_away_ = 0;
  int calls_ = 0;
  enum class Presence { joining, joined, away, done } presence_ = Presence::joining;
  bool has_called_ = false, was_joined_ = false;

  // the match
  bool master_ = false, is_match_over_ = false;
  Side own_side_, opponent_side_;
  records::ResponseBothReadyDelivery current_ball_;
  records::Bytes last_ready_;
  int ball_count_ = 0, ball_key_ = 0;
  std::size_t batted_balls_ = 0;
  bool is_batting_ = false, ball_open_ = false;
  bool bats_next_ball_ = false;
  int next_over_ = 0;
  double state_request_at_ = 0;
  int state_requests_ = 0;  // how often it has asked for the state of the match
};

}  // namespace server
