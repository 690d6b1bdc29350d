#include "server/matchmaking/queue.hpp"

#include <algorithm>
#include <utility>

#include "engine/runtime/random.hpp"
#include "records/jerseys.hpp"

namespace server {
namespace {

constexpr double friend_wait_seconds = 150;
const char *const friend_match = "7000", *const country_match = "7001";

const records::MatchMakingUserInfo& match_wishes(const Search& search) { return *search.request.matchMakingInfo; }

// "IN|PK": the player's country, and the opponent's.
std::pair<std::string, std::string> countries(const records::MatchMakingUserInfo& first) {
  const std::string text = first.countryModeTeamInfo.value_or("");
  const auto separator = std::min(text.find('|'), text.size());
  return {text.substr(0, separator), text.substr(std::min(separator + 1, text.size()))};
}
bool countries_match(const records::MatchMakingUserInfo& first, const records::MatchMakingUserInfo& second) {
  const auto [own, opponent] = countries(first);
  return countries(second) == std::pair(opponent, own);
}

// Phones keep sending the last friends' match id, so it counts only in friends' matches.
bool can_meet(const Search& first, const Search& second) {
  return first.account != second.account && match_wishes(first).tournamnetId == match_wishes(second).tournamnetId &&
         (match_wishes(first).tournamnetId != country_match ||
          countries_match(match_wishes(first), match_wishes(second))) &&
         (!first.is_with_friend() ||
          match_wishes(first).playingWithFriendMatchId == match_wishes(second).playingWithFriendMatchId);
}
bool random_bool() { return rt::random_int(0, 2); }

}  // namespace

bool Search::is_with_friend() const { return match_wishes(*this).tournamnetId == friend_match; }
records::Text Search::friends_match_id() const {
  if (!is_with_friend()) return {};
  return match_wishes(*this).playingWithFriendMatchId.value_or("");
}

void Queue::search(Search who) {
  const auto old = std::ranges::find(waiting_, who.account, &Waiting::account);
  if (old != waiting_.end()) {
    if (old->session == who.session) return;
    waiting_.erase(old);
  }
  waiting_.push_back({std::move(who), now_});
}

void Queue::request_bot(int account) {
  for (auto& first : waiting_)
    if (first.account == account && !first.is_with_friend()) first.wants_bot = true;
}

void Queue::remove(int account, const std::string& session) {
  std::erase_if(waiting_, [&](auto& first) { return first.account == account && first.session == session; });
}

void Queue::advance_to(double seconds) {
  now_ = seconds;
  while (pair_two() || finish_one()) continue;
}

bool Queue::pair_two() {
  if (rules.opponents == Rules::bot || rules.opponents == Rules::none) return false;
  const auto wants_opponent = [this](const Waiting& who) {
    const auto match = who.friends_match_id();
    return !who.wants_bot && (!match || is_invited(*match, who.account));
  };
  for (auto first = waiting_.begin(); first != waiting_.end(); ++first) {
    if (!wants_opponent(*first)) continue;
    for (auto second = std::next(first); second != waiting_.end(); ++second) {
      if (!can_meet(*first, *second) || !wants_opponent(*second)) continue;
      Pairing pair{*first, *second};
      pair.player_is_master = rules.master == first->account || (rules.master != second->account && random_bool());
      waiting_.erase(first);
      waiting_.erase(second);
      on_pair(pair);
      return true;
    }
  }
  return false;
}

double Queue::seconds_until_bot(const Search& who) const {
  constexpr double alone_seconds = 1, others_play_seconds = 30, others_in_menu_seconds = 45;  // phones wait for 50
  if (rules.bot_wait_seconds) return *rules.bot_wait_seconds;
  const int activity = likeliest_opponent_activity(who.account);
  return activity == records::PossibleOpponent::none       ? alone_seconds
         : activity == records::PossibleOpponent::in_match ? others_play_seconds
                                                           : others_in_menu_seconds;
}

bool Queue::finish_one() {
  for (auto first = waiting_.begin(); first != waiting_.end(); ++first) {
    const double waited_seconds = now_ - first->searching_since;
    const bool allows_bots = rules.opponents == Rules::any || rules.opponents == Rules::bot;
    std::function<void(const Search&)> finish;
    if (first->is_with_friend()) {
      if (waited_seconds >= friend_wait_seconds) finish = on_friend_missing;
    } else if (allows_bots && (first->wants_bot || waited_seconds >= seconds_until_bot(*first)))
      finish = [this](auto& who) { on_pair(pair_with_bot(who)); };
    else if (first->wants_bot) finish = on_no_opponent;
    if (!finish) continue;
    const Search who = *first;
    waiting_.erase(first);
    finish(who);
    return true;
  }
  return false;
}

static bool is_strong_batter(const PlayerHistory& who) {
  constexpr double strong_batters_runs = 2;  // a ball
  return who.runs_per_ball > strong_batters_runs;
}

// A player who bats first bats for up to three overs, and so does the bot afterwards. A chase is shorter, and a strong
// batter reaches what a bot has made in a few balls. So strong batters always bat first, and all others in two matches
// of three, beginning with the first two.
static bool bats_first(const PlayerHistory& who) { return is_strong_batter(who) || who.matches % 3 < 2; }

static Opponent suitable_opponent(const PlayerHistory& who) {
  if (who.streak <= -2) return Opponent::beaten_player;
  return is_strong_batter(who) ? Opponent::strong_batter : Opponent::anybody;
}

static bool often_wins(const PlayerHistory& who) {  // more than two matches of three
  constexpr int lucky_victories = 6;                // at the start
  return who.matches > 3 * who.defeats + lucky_victories;
}

// A bot that has to fall short of a large target wants a six from every second ball, and no ball prevents those. So
// against players who make large targets, bots follow the run rate. In the beginner's match, everybody makes many runs.
// Bots that only leave themselves 17 balls would win most of these chases, however the player bowls.
static Chase chase_against(const PlayerHistory& who) {
  constexpr double large_targets_runs = 2.8;  // a ball
  constexpr float hard_share = 0.6f;
  if (who.streak <= -2) return Chase::falls_short;
  const bool makes_large_targets = who.matches > 0 && who.runs_per_ball > large_targets_runs;
  return makes_large_targets || (often_wins(who) && rt::random_float(0, 1) < hard_share) ? Chase::by_run_rate
                                                                                         : Chase::falls_short;
}

Pairing Queue::pair_with_bot(const Search& who) const {
  Pairing pair{who};
  auto met = who.met_bots;
  if (met.empty()) met = {match_wishes(who).LastPlayedBotTeamId.value_or("")};  // the client may know more
  const auto ordered_team = std::ranges::find(bot_teams(), rules.bot_team, &BotTeam::id);
  const auto& line_up = who.request.teamConfiguration;
  pair.bot = ordered_team != bot_teams().end() ? *ordered_team
                                               : bot_for(suitable_opponent(who), who.trophies, who.matches, met,
                                                         line_up ? line_up->tmChar : std::vector<std::int32_t>());
  if (match_wishes(who).tournamnetId == country_match) {  // a side that fits, led by a captain from that country
    const std::string country = countries(match_wishes(who)).second;
    auto captain = captain_from(country, who.trophies, met);
    captain.side = pair.bot->side;
    captain.trophies = pair.bot->trophies;
    captain.country = country;
    pair.bot = std::move(captain);
  }
  if (!who.request.selectedId.empty())
    pair.bot->look[0] = records::distinct_jersey(who.request.selectedId[0], pair.bot->look[0]);
  pair.player_is_master = rules.master == who.account || rules.master == Rules::person_first ||
                          (rules.master != Rules::bot_first && bats_first(who));
  pair.chase = !rules.bot_wins ? chase_against(who) : *rules.bot_wins ? Chase::gets_there : Chase::falls_short;
  return pair;
}

}  // namespace server
