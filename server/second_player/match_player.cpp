#include "server/second_player/match_player.hpp"

#include <algorithm>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"
#include "records/match/messages.hpp"
#include "records/shared_rules.hpp"
#include "server/hub/messages.hpp"
#include "server/hub/score.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

constexpr double allowance = records::seconds_away, patience = 12, longest_wait = 40;
constexpr double thinks = 1.5, flies = 1.5, is_fielded = 3;  // seconds of a ball

struct Hand {
  int charId = 0;
  int isRightHanded = 1;
  TABLE_ROW(charId, isRightHanded)
};
struct Deliveries {
  std::vector<int> bowlers;
  std::vector<std::string> right, left;
  TABLE_ROW(bowlers, right, left)
};

std::string delivery(int bowler, int batsman) {
  static const auto hands = rt::read_table<Hand>("characters");
  static const auto all = rt::read_table<Deliveries>("bot_deliveries");
  const bool right = batsman < 0 || batsman >= int(hands.size()) || hands[std::size_t(batsman)].isRightHanded;
  for (auto& row : all)
    if (std::ranges::find(row.bowlers, bowler) != row.bowlers.end()) {
      auto& keys = right ? row.right : row.left;
      return keys.at(std::size_t(rt::random_int(0, int(keys.size()))));
    }
  return all.at(0).right.at(0);
}

// A stroke that looks like its outcome.
Shot stroke(int outcome) {
  Shot shot;
  shot.sector = float(rt::random_int(1, 9));
  shot.connects = outcome != wicket && outcome != 0;
  shot.forced_out = outcome == wicket;
  shot.window = outcome >= 5 ? 1 : outcome == 4 ? 2 : 3;
  return shot;
}

int by_lot() {
  constexpr int likely[] = {0, 0, 0, 1, 1, 1, 1, 2, 2, 3, 4, 4, 4, 6, 6, wicket};
  return likely[rt::random_int(0, int(std::size(likely)))];
}

}  // namespace

int MatchPlayer::Side::bowler(int over) const {
  const auto bowlers = bowling_order(order, keeper);
  return bowlers.at(std::size_t(over) % bowlers.size());
}
void MatchPlayer::Side::played(int outcome, bool over_ends) {
  if (outcome == wicket) striker = std::min(next++, order.size() - 1);
  if (changes_ends(outcome, over_ends)) std::swap(striker, other);
}

MatchPlayer::MatchPlayer(ResponseConnectMatchMakingServer match, const Manner& manner, Dial dial, Tell tell)
    : match_(std::move(match)), manner_(manner), dial_(std::move(dial)), tell_(std::move(tell)) {
  begin(match_.isPlayerisMaster == "1");
  after(0, [this] { away_since_ = now_, connect(); });
}

void MatchPlayer::begin(bool master) {
  master_ = master;
  over_ = ball_open_ = false;
  now_played_ = {}, last_ready_ = {};
  balls_ = asked_ = next_over_ = 0, batted_ = 0, allowance_ = allowance;
  bats_next_ = master;
  mine_ = his_ = {};
  auto& profiles = match_.protoPlayerShortInfoList;
  for (auto& profile : profiles) {
    auto& side = profile.rId == match_.rid ? mine_ : his_;
    side.order.assign(profile.characters.begin(), profile.characters.end());
  }
  his_.keeper = match_.teamConfiguration.wkpId, mine_.keeper = mine_.order.at(4);
}

void Agenda::do_what_is_due(double now) {
  now_ = now;
  while (!due_.empty() && due_.begin()->first <= now_) {
    const auto what = std::move(due_.begin()->second);
    due_.erase(due_.begin());
    what();
  }
}

void MatchPlayer::step(double now) {
  do_what_is_due(now);
  if (joined_ && !over_ && !silent() && now_ >= heard_at_ + waits_) ask_how_it_stands();
}

void MatchPlayer::in_this_ball(double seconds, std::function<void()> what) {
  after(seconds * manner_.pace, [this, what = std::move(what), cycle = cycle_] {
    if (cycle == cycle_ && joined_ && !over_ && !silent()) what();
  });
}

// ---- the link

std::string MatchPlayer::room() const {
  return bot() || match_.isPlayerisMaster == "1" ? match_.Ms : match_.OpponentMs;
}

void MatchPlayer::connect() {
  if (gone_ || away_) return;
  link_ = dial_();
  calls_ = 0;
  link_.on->open = [this] { enter(); };
  link_.on->data = [this](net::Bytes frame) { heard(frame); };
  link_.on->end = [this](const net::End&) {
    if (std::exchange(joined_, false)) away_since_ = now_;
    if (!gone_) after(1, [this] { connect(); });
  };
}

void MatchPlayer::enter() {
  if (joined_ || gone_ || away_) return;
  say(std::exchange(called_, true) ? GameEvents::JOIN_GAMES : GameEvents::FIRST_TIME_JOIN_GAMES);
  after(2, [this, call = calls_] {
    if (call == calls_) enter();  // no reply has come
  });
}

void MatchPlayer::entered(const std::optional<MessageResponse>& reply) {
  if (joined_ || away_) return;
  if (!reply || !reply->Status) {
    if (now_ - away_since_ < allowance) return after(1, [this] { enter(); });
    tell_("isn't let in any more");
    gone_ = true;
    return;
  }
  joined_ = true;
  if (std::exchange(was_in_, true)) allowance_ = std::max(0., allowance_ - (now_ - away_since_));
  heard_at_ = now_, waits_ = patience;
  if (over_) return;
  if (!last_ready_) after(1, [this] { ready(); });
  else if (!ball_open_) ask_how_it_stands();
}

void MatchPlayer::leave_for(double seconds) {
  tell_("leaves");
  say(GameEvents::LEAVE_GAMES);
  joined_ = false, away_ = true, away_since_ = now_;
  if (seconds < 0) {
    gone_ = true;
    return link_.close();
  }
  after(seconds, [this] {
    tell_("comes back");
    away_ = false;
    enter();
  });
}

void MatchPlayer::say(int code, Bytes payload) {
  const int method = method_id(HubMessage::of(code)->method);
  link_.send(*write_pack(HubCall<MessageRequest>{
      ++calls_, method, {code, match_.Ms, room(), std::move(payload), "", true, std::int64_t(allowance_), 0}}));
}
void MatchPlayer::say_texts(int code, std::vector<std::string> texts) {
  say(code, write_proto(MessageListOfString{std::move(texts)}));
}

void MatchPlayer::heard(const Bytes& frame) {
  const auto head = read_head(frame);
  if (!head) return;
  if (head->kind != HubHead::broadcast) {
    if (head->method == method_id("FirstTimeJoinAsync") || head->method == method_id("JoinAsync"))
      if (auto reply = read_pack<HubCall<std::optional<MessageResponse>>>(frame)) entered(reply->argument);
    return;
  }
  const auto* message = HubMessage::heard(head->method);
  const auto told = read_pack<HubBroadcast<MessageResponse>>(frame);
  if (!message || !told) return;
  const auto texts = [&] {
    const auto list = read_proto<MessageListOfString>(told->argument.MessageByte);
    return list ? list->msg : std::vector<std::string>();
  };
  switch (message->code) {
    case GameEvents::BOTH_READY_DELIVERY:
      if (auto begins = read_proto<ResponseBothReadyDelivery>(told->argument.MessageByte)) ball(*begins);
      break;
    case GameEvents::DELIVERY_SELECTED:
      if (ball_open_ && bats_ && !bot()) bat();  // against a bot it is scheduled already
      break;
    case GameEvents::SHOT_SELECTED:
      if (ball_open_ && !bats_) ball_ends(is_fielded + 1);
      break;
    case GameEvents::DELIVERY_OUTCOME:
      if (const auto came = texts(); !bats_ && !came.empty()) played(std::atoi(came[0].c_str()));
      break;
    case GameEvents::MATCH_COMPLETE:
      over(texts(), true);
      break;
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      over(texts(), false);
      break;
    case GameEvents::REMATCH_CONFORMATION:
      if (manner_.rematch == Manner::Rematch::accepts) say(GameEvents::REMATCH_CONFORMATION);
      if (manner_.rematch == Manner::Rematch::refuses) say(GameEvents::REJECT_REMATCH);
      break;
    case GameEvents::CONNECT_REMATCH:
      say(GameEvents::CONNECT_REMATCH);
      break;
    case GameEvents::CONNECTED_REMATCH:
      tell_("plays again");
      begin(texts() == std::vector<std::string>{"true"});
      after(1, [this] { ready(); });
      break;
    case GameEvents::REJECT_REMATCH:
      gone_ = true;
      break;
    default:
      break;
  }
}

// ---- a ball

void MatchPlayer::ready() {
  if (!joined_ || over_ || silent()) return;
  RequestReadyDelivery record;
  const auto &batting = bats_next_ ? mine_ : his_, &bowling = bats_next_ ? his_ : mine_;
  record.IsPlayerIsBatting = bats_next_ ? "1" : "0";
  record.IsOpponentisBot = bot() ? "1" : "0";
  record.CurrentBallkey = cycle_ ? std::to_string(cycle_) : "-1";
  record.BatsManIndex = batting.order.at(batting.striker), record.NonStrikerIndex = batting.order.at(batting.other);
  record.BowlerIndex = bowling.bowler(next_over_);
  last_ready_ = write_proto(record);
  say(GameEvents::READY_DELIVERY, last_ready_);
  heard_at_ = now_, waits_ = longest_wait;
}

// Acts like a phone whose ball doesn't end: it asks every eight seconds, and in the end wants to know who has won.
void MatchPlayer::ask_how_it_stands() {
  ball_open_ = false;
  heard_at_ = now_, waits_ = 8;
  if (++asked_ > 6) say_texts(GameEvents::MATCH_COMPLETE_SPECIAL, {});
  else say(GameEvents::GAME_STATE, write_proto(RequestGameState{true, -1, last_ready_}));
}

void MatchPlayer::ball(const ResponseBothReadyDelivery& begins) {
  if (ball_open_ || over_) return;
  now_played_ = begins;
  bats_ = bats_next_ = master_ == (begins.TargetScore < 0);
  ball_open_ = true;
  asked_ = 0;
  ++cycle_, ++balls_;
  heard_at_ = now_, waits_ = patience + manner_.late;
  if (balls_ - 1 == manner_.leaves_at) return leave_for(manner_.returns_after);
  if (!bats_) in_this_ball(thinks + manner_.late, [this] { bowl(); });
  else if (bot()) in_this_ball(thinks + flies, [this] { bat(); });
}

void MatchPlayer::bowl() {
  if (bot()) return bat();  // this side plays the bot's shot, too
  say_texts(GameEvents::DELIVERY_SELECTED,
            Delivery{delivery(now_played_.BowlerIndex, now_played_.BatsManIndex)}.fields());
  heard_at_ = now_;
}

void MatchPlayer::bat() {
  in_this_ball(flies + (bats_ ? manner_.late : 0), [this] {
    if (!ball_open_) return;
    const auto& list = manner_.outcomes;
    const int outcome = list.empty() || !bats_ ? by_lot() : list[batted_++ % list.size()];
    say_texts(GameEvents::SHOT_SELECTED, stroke(outcome).fields());
    say_texts(GameEvents::DELIVERY_OUTCOME, Outcome{outcome, float(is_fielded), std::to_string(cycle_)}.fields());
    played(outcome);
    ball_ends(is_fielded);
  });
}

void MatchPlayer::ball_ends(double seconds) {
  ball_open_ = false;
  heard_at_ = now_, waits_ = longest_wait;
  in_this_ball(seconds, [this] { ready(); });
}

void MatchPlayer::played(int outcome) {
  tell_(std::string(bats_ ? "bats" : "bowls") + " ball " + std::to_string(now_played_.Over) + "." +
        std::to_string(now_played_.CurrentBallsCompleted + 1) + ": " +
        (outcome == wicket ? "out" : std::to_string(outcome)));
  const bool over_ends = now_played_.CurrentBallsCompleted == balls_an_over - 1;
  (bats_ ? mine_ : his_).played(outcome, over_ends);
  next_over_ = now_played_.Over + over_ends;
  if (next_over_ == overs_a_match || now_played_.Wickets + (outcome == wicket) == wickets_an_innings)
    bats_next_ = !bats_, next_over_ = 0;
}

// ---- the end

void MatchPlayer::over(const std::vector<std::string>& result, bool played_out) {
  if (std::exchange(over_, true) || result.empty()) return;
  const bool won = (result[0] == "0") == master_;
  results_.push_back({won, played_out, balls_, room() + " " + std::to_string(results_.size())});
  tell_(std::string(won ? "has won" : "has lost") + (played_out ? "" : " by absence"));
  if (!played_out || bot() || manner_.rematch == Manner::Rematch::leaves || results_.size() > 1)
    return after(3, [this] {
      say(GameEvents::REJECT_REMATCH);
      gone_ = true, link_.close();
    });
  if (manner_.rematch == Manner::Rematch::asks) after(2, [this] { say(GameEvents::REMATCH); });
  after(15, [this, matches = results_.size()] {
    if (over_ && matches == results_.size()) gone_ = true, link_.close();
  });
}

}  // namespace server
