// Who looks for an opponent, and who gets whom. It has no links and no clock: it is told who searches and how late it
// is.
#pragma once
#include <functional>
#include <list>
#include <optional>
#include <string>

#include "records/matchmaking.hpp"
#include "records/social.hpp"
#include "server/matchmaking/bot_teams.hpp"

namespace server {

struct Past {                         // of a player who searches
  int trophies = 0, matches = 0;      // he has played
  std::vector<std::string> met = {};  // bots' sides, the last one last
  int in_a_row = 0;                   // he has won so many against others; below 0: lost
};
struct Search : Past {
  int account = 0;
  std::string session;
  records::RequestConnectMatchMakingServer request;  // whole and sound
  std::string from = {};                             // an address

  bool with_friend() const;
  records::Text friends_match() const;  // as what they have arranged it; nothing: he plays anybody
};

struct Pairing {
  Search player;
  std::optional<Search> opponent;  // none: a bot
  std::optional<BotTeam> bot;
  bool player_is_master = false;
  int match_fix = -1;  // against a bot: 1 if it has to win its chase, else 0
};

class Queue {
 public:
  struct Rules {
    enum Opponents { any, person, bot, none } opponents = any;
    std::optional<double> bot_after;  // seconds alone; not set: as long as it makes sense to wait for somebody
    std::optional<bool> bot_wins;     // not set: by lot
    std::string bot_team;             // its id; not set: one that fits
    static constexpr int by_lot = 0, the_person = -1, the_bot = -2;
    int master = by_lot;  // who bats first: one of these, or an account that always does
  };
  Rules rules;

  std::function<void(const Pairing&)> found;
  std::function<void(const Search&)> friend_missing, nobody;                              // the search is over
  std::function<int(int account)> company = [](int) { return records::Company::plays; };  // who may search soon

  // The same session again changes nothing; another one from the same address takes its place. One from elsewhere, in
  // the same player's name, may be an impostor's: it takes nobody's.
  void search(Search who);
  void want_bot(int account, const std::string& from = "");  // at once, and nobody else
  void leave(int account, const std::string& session);
  void at(double seconds);  // how late it is now; pairs those who fit

  struct Waiting : Search {
    double since = 0;
    bool wants_bot = false;
  };
  const std::list<Waiting>& waiting() const { return waiting_; }

 private:
  bool pair_two();
  bool serve_one();
  double bot_after(const Search& who) const;
  Pairing with_bot(const Search& who) const;
  std::list<Waiting> waiting_;
  double now_ = 0;
};

}  // namespace server
