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

struct Manner {               // how it plays; balls are counted from 0 over the whole match
  std::vector<int> outcomes;  // of the balls that it bats, repeated; empty: random
  double late = 0;            // seconds before each choice
  double pace = 1;            // a ball takes this many times as long
  int silent_from = -1;       // from this ball on it stays connected but sends nothing
  int leaves_at = -1;         // in the middle of this ball
  double returns_after = -1;  // seconds; negative: never
  enum class Rematch { leaves, asks, accepts, refuses } rematch = Rematch::leaves;  // at most one
};

class Agenda {  // runs work some time after a message has come
 protected:
  double now_ = 0;
  void after(double seconds, std::function<void()> what) { due_.emplace(now_ + seconds, std::move(what)); }
  void do_what_is_due(double now);

 private:
  std::multimap<double, std::function<void()>> due_;
};

class MatchPlayer : Agenda {
 public:
  using Dial = std::function<net::Link()>;
  using Tell = std::function<void(const std::string& line)>;
  struct Result {
    bool won = false, played_out = false;  // false if a player was away, or kept the other waiting
    int balls = 0;                         // of both innings
    std::string match;                     // the same for both players
  };

  MatchPlayer(records::ResponseConnectMatchMakingServer match, const Manner& manner, Dial dial, Tell tell);
  void step(double now);
  bool gone() const { return gone_; }                              // for good
  const std::vector<Result>& results() const { return results_; }  // of this match and its rematches

 private:
  struct Side {  // who bats and who bowls
    std::vector<int> order;
    int keeper = 0;
    std::size_t striker = 0, other = 1, next = 2;
    int bowler(int over) const;
    void played(int outcome, bool over_ends);
  };

  void begin(bool master);
  void in_this_ball(double seconds, std::function<void()> what);
  void connect();
  void enter();
  void entered(const std::optional<records::MessageResponse>& reply);
  void leave_for(double seconds);
  void heard(const records::Bytes& frame);
  void say(int code, records::Bytes payload = {});
  void say_texts(int code, std::vector<std::string> texts);
  void ready();
  void ask_how_it_stands();
  void ball(const records::ResponseBothReadyDelivery& begins);
  void bowl();
  void bat();
  void ball_ends(double seconds);
  void played(int outcome);
  void over(const std::vector<std::string>& result, bool played_out);
  bool silent() const { return manner_.silent_from >= 0 && balls_ >= manner_.silent_from; }
  bool bot() const { return match_.botMode == "1"; }
  std::string room() const;

  records::ResponseConnectMatchMakingServer match_;
  const Manner& manner_;
  Dial dial_;
  Tell tell_;
  net::Link link_;
  std::vector<Result> results_;
  double away_since_ = 0, allowance_ = 0;
  int calls_ = 0;
  bool called_ = false, was_in_ = false, joined_ = false, away_ = false, gone_ = false;

  // the match
  bool master_ = false, over_ = false;
  Side mine_, his_;
  records::ResponseBothReadyDelivery now_played_;
  records::Bytes last_ready_;
  int balls_ = 0, cycle_ = 0;
  std::size_t batted_ = 0;
  bool bats_ = false, ball_open_ = false;
  bool bats_next_ = false;
  int next_over_ = 0;
  double heard_at_ = 0, waits_ = 0;
  int asked_ = 0;  // how often it has asked for the state of the match
};

}  // namespace server
