// Decides who bats and who bowls each ball of a match, and keeps its score and all its balls. A phone that has
// restarted knows none of this.
#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "records/game_server.hpp"
#include "server/hub/score.hpp"

namespace server {

class Scorebook {
 public:
  using Ball = records::ResponseBothReadyDelivery;
  struct Side {
    const std::vector<std::int32_t>& order;  // batting order
    std::int32_t keeper;
    bool is_bot;
    const records::RequestReadyDelivery& ready;  // from the phone that plays for this side
    bool names_last_players;                     // instead of those of the new ball
  };

  explicit Scorebook(int overs) : score_(overs) {}
  Scorebook(int overs, const Ball& last_ball);  // restores a finished match

  Ball begin_ball(const Side& batting, const Side& bowling);  // returns what both phones need to know
  void end_ball(int outcome);
  void end_first_innings(int missed_outcome);  // as the phones have already done
  Ball ball() const;                           // the present ball, or the last, with the present score
  const Score& score() const { return score_; }

 private:
  struct Batters {
    int striker, partner;
  };
  Batters batters(const Side& batting, const Ball& last) const;
  int bowler(const Side& bowling, const Ball& last) const;
  void add_outcome(int outcome);

  Score score_;
  Ball ball_;                        // the present ball, or the last, with the score at its start
  std::optional<int> last_outcome_;  // until the next ball begins
};

}  // namespace server
