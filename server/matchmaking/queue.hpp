// Who searches for an opponent, and who gets whom. It has no links and no clock: it is told the time and who searches.
#pragma once
#include <functional>
#include <list>
#include <optional>
#include <string>

#include "records/matchmaking.hpp"
#include "records/social.hpp"
#include "server/matchmaking/bot_teams.hpp"

namespace server {

struct PlayerHistory {                     // of a player who searches
  int trophies = 0, matches = 0;           // played
  std::vector<std::string> met_bots = {};  // ids of bots' sides, latest last
  int streak = 0;                          // victories in a row against others; negative: defeats
  double runs_per_ball = 0;                // of the career
  int defeats = 0;
};
struct Search : PlayerHistory {
  int account = 0;
  std::string session;
  records::RequestConnectMatchMakingServer request;  // complete and checked
  std::string address = {};                          // of the client

  bool is_with_friend() const;
  records::Text friends_match_id() const;  // id under which friends arranged the match; nothing: any opponent will do
};

// How a bot chases, as its opponent's game plans it (BotWinLossRatio).
enum class Chase {
  gets_there = -1,  // mostly: it follows the run rate, and leaves itself 17 balls; only on order
  falls_short = 0,  // what it wants from each ball is drawn before the chase
  by_run_rate = 1,  // in as many balls as its side plans (bot_chases.tsv)
};

struct Pairing {
  Search player;
  std::optional<Search> opponent;  // none: a bot
  std::optional<BotTeam> bot;
  bool player_is_master = false;
  Chase chase = Chase::gets_there;  // of a bot; in matches between people, games ignore it
};

class Queue {
 public:
  struct Rules {
    enum Opponents { any, person, bot, none } opponents = any;
    std::optional<double> bot_wait_seconds;  // alone; not set: depends on who else may come
    std::optional<bool> bot_wins;            // whether it tries to; not set: as suits the player
    std::string bot_team;                    // id; empty: one that fits
    static constexpr int random_first = 0, person_first = -1, bot_first = -2;
    int master = random_first;  // who bats first: one of these, or an account
  };
  Rules rules;

  std::function<void(const Pairing&)> on_pair;
  std::function<void(const Search&)> on_friend_missing, on_no_opponent;  // the search is over
  // What the likeliest opponent does now: a value of records::PossibleOpponent.
  std::function<int(int account)> likeliest_opponent_activity = [](int) { return records::PossibleOpponent::in_match; };

  std::function<bool(const std::string& match, int account)> is_invited = [](auto&, int) { return true; };

  // Repeating a session changes nothing. A new session replaces the player's old one.
  void search(Search who);
  void request_bot(int account);  // at once, and no other opponent
  void remove(int account, const std::string& session);
  void advance_to(double seconds);  // advances the clock and pairs players who fit

  struct Waiting : Search {
    double searching_since = 0;
    bool wants_bot = false;
  };
  const std::list<Waiting>& waiting() const { return waiting_; }

 private:
  bool pair_two();
  bool finish_one();
  double seconds_until_bot(const Search& who) const;
  Pairing pair_with_bot(const Search& who) const;
  std::list<Waiting> waiting_;
  double now_ = 0;
};

}  // namespace server
