#include "server/matchmaking/queue.hpp"

#include <algorithm>
#include <utility>

#include "engine/runtime/random.hpp"
#include "records/jerseys.hpp"

namespace server {
namespace {

constexpr double friend_waits = 150;
const char *const friend_match = "7000", *const country_match = "7001";

const records::MatchMakingUserInfo& wishes(const Search& search) { return *search.request.matchMakingInfo; }

// "IN|PK": the player's country, and the opponent's.
std::pair<std::string, std::string> countries(const records::MatchMakingUserInfo& one) {
  const std::string both = one.countryModeTeamInfo.value_or("");
  const auto mark = std::min(both.find('|'), both.size());
  return {both.substr(0, mark), both.substr(std::min(mark + 1, both.size()))};
}
bool each_others(const records::MatchMakingUserInfo& one, const records::MatchMakingUserInfo& other) {
  const auto [own, opponent] = countries(one);
  return countries(other) == std::pair(opponent, own);
}

// Phones keep sending the last friends' match id, so it counts only in friends' matches.
bool fit(const Search& one, const Search& other) {
  return one.account != other.account && wishes(one).tournamnetId == wishes(other).tournamnetId &&
         (wishes(one).tournamnetId != country_match || each_others(wishes(one), wishes(other))) &&
         (!one.with_friend() || wishes(one).playingWithFriendMatchId == wishes(other).playingWithFriendMatchId);
}
bool toss() { return rt::random_int(0, 2); }

}  // namespace

bool Search::with_friend() const { return wishes(*this).tournamnetId == friend_match; }
records::Text Search::friends_match() const {
  if (!with_friend()) return {};
  return wishes(*this).playingWithFriendMatchId.value_or("");
}

void Queue::search(Search who) {
  const auto old = std::ranges::find(waiting_, who.account, &Waiting::account);
  if (old != waiting_.end()) {
    if (old->session == who.session) return;
    waiting_.erase(old);
  }
  waiting_.push_back({std::move(who), now_});
}

void Queue::want_bot(int account) {
  for (auto& one : waiting_)
    if (one.account == account && !one.with_friend()) one.wants_bot = true;
}

void Queue::leave(int account, const std::string& session) {
  std::erase_if(waiting_, [&](auto& one) { return one.account == account && one.session == session; });
}

void Queue::at(double seconds) {
  now_ = seconds;
  while (pair_two() || serve_one()) continue;
}

bool Queue::pair_two() {
  if (rules.opponents == Rules::bot || rules.opponents == Rules::none) return false;
  for (auto one = waiting_.begin(); one != waiting_.end(); ++one)
    for (auto other = std::next(one); other != waiting_.end(); ++other) {
      if (one->wants_bot || other->wants_bot || !fit(*one, *other)) continue;
      Pairing pair{*one, *other};
      pair.player_is_master = rules.master == one->account || (rules.master != other->account && toss());
      waiting_.erase(one), waiting_.erase(other);
      found(pair);
      return true;
    }
  return false;
}

double Queue::bot_after(const Search& who) const {
  constexpr double before_he_practises = 1, somebody_may_come = 30, somebody_is_called = 45;  // phones wait for 50
  if (rules.bot_after) return *rules.bot_after;
  const int others = company(who.account);
  return others == records::Company::nobody  ? before_he_practises
         : others == records::Company::plays ? somebody_may_come
                                             : somebody_is_called;
}

bool Queue::serve_one() {
  for (auto one = waiting_.begin(); one != waiting_.end(); ++one) {
    const double waited = now_ - one->since;
    const bool bots = rules.opponents == Rules::any || rules.opponents == Rules::bot;
    std::function<void(const Search&)> end;
    if (one->with_friend()) {
      if (waited >= friend_waits) end = friend_missing;
    } else if (bots && (one->wants_bot || waited >= bot_after(*one))) end = [this](auto& who) { found(with_bot(who)); };
    else if (one->wants_bot) end = nobody;
    if (!end) continue;
    const Search who = *one;
    waiting_.erase(one);
    end(who);
    return true;
  }
  return false;
}

// A bot that bats first makes ten runs or forty, depending on the player's bowling. So it bats first, unless the player
// would reach any such score: then the bot mostly has to chase the player's. The first match is easier, and so is the
// match after two defeats of a weak batter.
struct Course {
  bool bats_first, bot_means_to_win;
};
static Course course_for(const Search& who) {
  constexpr double hits_any_score = 2;  // runs a ball
  const bool strong = who.runs_a_ball > hits_any_score;
  if (who.matches == 0 || (!strong && who.in_a_row <= -2)) return {true, false};
  return {strong && rt::random_int(0, 4) > 0, true};
}

Pairing Queue::with_bot(const Search& who) const {
  Pairing pair{who};
  auto met = who.met;
  if (met.empty()) met = {wishes(who).LastPlayedBotTeamId.value_or("")};  // the client may know more
  const auto asked = std::ranges::find(bot_teams(), rules.bot_team, &BotTeam::id);
  const auto& own = who.request.teamConfiguration;
  pair.bot = asked != bot_teams().end()
                 ? *asked
                 : bot_for(who.trophies, who.matches, met, own ? own->tmChar : std::vector<std::int32_t>());
  if (wishes(who).tournamnetId == country_match) {  // a side that fits, led by a captain from that country
    const std::string country = countries(wishes(who)).second;
    auto captain = captain_from(country, who.trophies, met);
    captain.side = pair.bot->side, captain.trophies = pair.bot->trophies, captain.country = country;
    pair.bot = std::move(captain);
  }
  if (!who.request.selectedId.empty())
    pair.bot->look[0] = records::away_jersey(who.request.selectedId[0], pair.bot->look[0]);
  const auto [bats_first, bot_means_to_win] = course_for(who);
  pair.player_is_master = rules.master == who.account || rules.master == Rules::the_person ||
                          (rules.master != Rules::the_bot && bats_first);
  pair.match_fix = rules.bot_wins.value_or(bot_means_to_win);
  return pair;
}

}  // namespace server
