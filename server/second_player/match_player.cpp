/*
 * Plays one side of a cricket match over the hub by timers and incoming broadcasts. A ball runs
 * from send_ready through on_ball_start, a delivery and a stroke to on_outcome and end_ball, which
 * schedules the next ready. Steps within a ball carry its key and lapse when another ball has
 * begun, and a deadline renewed by wait_for_message turns a stall into a request for the game
 * state. presence_ decides whether the player joins, plays, stays away or is finished.
 */
#include "server/second_player/match_player.hpp"

#include <algorithm>

#include "engine/runtime/random.hpp"
#include "engine/storage/table.hpp"
#include "records/cricket_rules.hpp"
#include "records/match/messages.hpp"
#include "records/shared_rules.hpp"
#include "server/hub/messages.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

constexpr double max_seconds_away = records::max_seconds_away, answer_seconds = 12, max_wait_seconds = 40;
constexpr double thinking_seconds = 1.5, flight_seconds = 1.5, fielding_seconds = 3;  // seconds of a ball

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

// A batsman index outside the table, such as -1, counts as right-handed, and a bowler found in no
// row gets the first right-handed delivery of the first row.
std::string random_delivery(int bowler, int batsman) {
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
Shot shot_for(int outcome) {
  Shot shot;
  shot.sector = float(rt::random_int(1, 9));
  shot.is_hit = outcome != wicket && outcome != 0;
  shot.forced_out = outcome == wicket;
  shot.window = outcome >= 5 ? Shot::perfect : outcome == 4 ? Shot::good : Shot::ok;
  return shot;
}

int random_outcome() {
  // Repeats are the weights: of 16 entries four are 1 and one is a wicket, so an even draw gives a
  // single in a quarter of the balls.
  constexpr int outcomes[] = {0, 0, 0, 1, 1, 1, 1, 2, 2, 3, 4, 4, 4, 6, 6, wicket};
  return outcomes[rt::random_int(0, int(std::size(outcomes)))];
}

}  // namespace

int MatchPlayer::Side::bowler(int over) const {
  const auto bowlers = bowling_order(order, keeper);
  // The order wraps: with five bowlers, over 5 goes to the first one again.
  return bowlers.at(std::size_t(over) % bowlers.size());
}
void MatchPlayer::Side::add_outcome(int outcome, bool over_ends) {
  // The new batter takes the striker's place, so the first wicket brings in index 2. Once the
  // order is used up, the index stays at its last entry.
  if (outcome == wicket) striker = std::min(next_batter++, order.size() - 1);
  if (changes_ends(outcome, over_ends)) std::swap(striker, partner);
}

// The behaviour is held by reference and must outlive the player. Connecting waits for the first
// step, because now_ holds no real time before that.
MatchPlayer::MatchPlayer(ResponseConnectMatchMakingServer match, const Behaviour& behaviour, Connect connect_to_match,
                         Log log)
    : match_(std::move(match)), behaviour_(behaviour), connect_(std::move(connect_to_match)), log_(std::move(log)) {
  begin(match_.isPlayerisMaster == "1");
  after(0, [this] {
    away_since_ = now_;
    connect();
  });
}

// Serves both the first match and a rematch. ball_key_ isn't reset, so a key doesn't come back in
// a rematch.
void MatchPlayer::begin(bool master) {
  master_ = master;
  is_match_over_ = ball_open_ = false;
  current_ball_ = {};
  last_ready_ = {};
  ball_count_ = state_requests_ = next_over_ = 0;
  batted_balls_ = 0;
  seconds_left_away_ = max_seconds_away;
  bats_next_ball_ = master;
  own_side_ = opponent_side_ = {};
  auto& profiles = match_.protoPlayerShortInfoList;
  for (auto& profile : profiles) {
    auto& side = profile.rId == match_.rid ? own_side_ : opponent_side_;
    side.order.assign(profile.characters.begin(), profile.characters.end());
  }
  opponent_side_.keeper = match_.teamConfiguration.wkpId;
  own_side_.keeper = own_side_.order.at(4);
}

void Scheduler::run_due_work(double now) {
  now_ = now;
  while (!scheduled_.empty() && scheduled_.begin()->first <= now_) {
    // The work is taken out before it runs, because it may schedule more itself; what it adds that
    // is already due runs in this same loop.
    const auto what = std::move(scheduled_.begin()->second);
    scheduled_.erase(scheduled_.begin());
    what();
  }
}

void MatchPlayer::step(double now) {
  run_due_work(now);
  if (is_playing() && now_ >= state_request_at_) request_game_state();
}

void MatchPlayer::schedule_in_ball(double seconds, std::function<void()> work) {
  // A slowness of 2 turns 1.5 seconds into 3. The key is compared when the time comes, so work
  // from an earlier ball, or work due while the player is away or silent, is dropped and not
  // postponed.
  after(seconds * behaviour_.slowness, [this, what = std::move(work), cycle = ball_key_] {
    if (cycle == ball_key_ && is_playing()) what();
  });
}

// ---- the link

std::string MatchPlayer::room_id() const {
  // The player who isn't the master uses the opponent's id, so both name the master's room.
  return is_against_bot() || match_.isPlayerisMaster == "1" ? match_.Ms : match_.OpponentMs;
}

void MatchPlayer::connect() {
  if (presence_ != Presence::joining) return;
  link_ = connect_();
  calls_ = 0;
  link_.on->open = [this] { join(); };
  link_.on->data = [this](net::Bytes frame) { on_frame(frame); };
  link_.on->end = [this](const net::End&) {
    // The absence starts only when a joined link breaks, so several failed attempts in a row count
    // as one absence.
    if (presence_ == Presence::joined) {
      presence_ = Presence::joining;
      away_since_ = now_;
    }
    after(1, [this] { connect(); });
  };
}

void MatchPlayer::join() {
  if (presence_ != Presence::joining) return;
  send(std::exchange(has_called_, true) ? GameEvents::JOIN_GAMES : GameEvents::FIRST_TIME_JOIN_GAMES);
  // A later send raises calls_, so an unchanged number means that nothing else has gone out and
  // the join is due again.
  after(2, [this, call = calls_] {
    if (call == calls_) join();  // no reply has come
  });
}

void MatchPlayer::on_join_reply(const std::optional<MessageResponse>& reply) {
  if (presence_ != Presence::joining) return;
  if (!reply || !reply->Status) {
    // A refused join is tried again after a second until the absence has lasted max_seconds_away;
    // then the player gives up for good.
    if (now_ - away_since_ < max_seconds_away) return after(1, [this] { join(); });
    log_("isn't let in any more");
    presence_ = Presence::done;
    return;
  }
  presence_ = Presence::joined;
  // The first join costs nothing. Each return takes the absence off the allowance, so 10 seconds
  // away leave 10 fewer, but never less than 0.
  if (std::exchange(was_joined_, true)) seconds_left_away_ = std::max(0., seconds_left_away_ - (now_ - away_since_));
  wait_for_message(answer_seconds);
  if (is_match_over_) return;
  // With no ready sent in this match, one has to start it; later, unless a ball is still open, the
  // hub is asked where the match stands.
  if (!last_ready_) after(1, [this] { send_ready(); });
  else if (!ball_open_) request_game_state();
}

void MatchPlayer::leave_for(double seconds) {
  log_("leaves");
  send(GameEvents::LEAVE_GAMES);
  away_since_ = now_;
  if (seconds < 0) {
    // Presence changes before the link closes, so an end event finds nothing to reconnect.
    presence_ = Presence::done;
    return link_.close();
  }
  presence_ = Presence::away;
  after(seconds, [this] {
    if (is_done()) return;
    log_("comes back");
    presence_ = Presence::joining;
    join();
  });
}

void MatchPlayer::send(int code, Bytes payload) {
  const int method = method_id(HubMessage::by_code(code)->method);
  link_.send(*write_pack(HubCall<MessageRequest>{
      ++calls_,
      method,
      {code, match_.Ms, room_id(), std::move(payload), "", true, std::int64_t(seconds_left_away_), 0}}));
}
void MatchPlayer::send_texts(int code, std::vector<std::string> texts) {
  send(code, write_proto(MessageListOfString{std::move(texts)}));
}

void MatchPlayer::on_frame(const Bytes& frame) {
  const auto head = read_header(frame);
  if (!head) return;
  if (head->kind != HubHeader::broadcast) {
    if (head->method == method_id("FirstTimeJoinAsync") || head->method == method_id("JoinAsync"))
      if (auto reply = read_pack<HubCall<std::optional<MessageResponse>>>(frame)) on_join_reply(reply->argument);
    return;
  }
  const auto* message = HubMessage::by_callback(head->method);
  const auto update = read_pack<HubBroadcast<MessageResponse>>(frame);
  if (!message || !update) return;
  const auto texts = [&] {
    const auto list = read_proto<MessageListOfString>(update->argument.MessageByte);
    return list ? list->msg : std::vector<std::string>();
  };
  switch (message->code) {
    case GameEvents::BOTH_READY_DELIVERY:
      if (auto ball_start = read_proto<ResponseBothReadyDelivery>(update->argument.MessageByte))
        on_ball_start(*ball_start);
      break;
    case GameEvents::DELIVERY_SELECTED:
      if (ball_open_ && is_batting_ && !is_against_bot()) bat();  // against a bot it is scheduled already
      break;
    case GameEvents::SHOT_SELECTED:
      // At normal speed this ready goes out 4 seconds after the stroke, one later than the batting
      // side's, which leaves time for DELIVERY_OUTCOME to set the striker, the over and who bats
      // next.
      if (ball_open_ && !is_batting_) end_ball(fielding_seconds + 1);
      break;
    case GameEvents::DELIVERY_OUTCOME:
      // The batting side has already counted its own stroke in bat, so only the bowling side takes
      // the outcome from here.
      if (const auto outcome_texts = texts(); !is_batting_ && !outcome_texts.empty())
        on_outcome(std::atoi(outcome_texts[0].c_str()));
      break;
    case GameEvents::MATCH_COMPLETE:
      on_match_end(texts(), true);
      break;
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      on_match_end(texts(), false);
      break;
    case GameEvents::REMATCH_CONFORMATION:
      if (behaviour_.rematch == Behaviour::Rematch::accepts) send(GameEvents::REMATCH_CONFORMATION);
      if (behaviour_.rematch == Behaviour::Rematch::refuses) send(GameEvents::REJECT_REMATCH);
      break;
    case GameEvents::CONNECT_REMATCH:
      send(GameEvents::CONNECT_REMATCH);
      break;
    case GameEvents::CONNECTED_REMATCH:
      log_("plays again");
      begin(texts() == std::vector<std::string>{"true"});
      after(1, [this] { send_ready(); });
      break;
    case GameEvents::REJECT_REMATCH:
      presence_ = Presence::done;
      break;
    default:
      break;
  }
}

// ---- a ball

void MatchPlayer::send_ready() {
  if (!is_playing()) return;
  RequestReadyDelivery record;
  const auto &batting = bats_next_ball_ ? own_side_ : opponent_side_,
             &bowling = bats_next_ball_ ? opponent_side_ : own_side_;
  record.IsPlayerIsBatting = bats_next_ball_ ? "1" : "0";
  record.IsOpponentisBot = is_against_bot() ? "1" : "0";
  // Key 0 means that no ball has begun yet and goes out as -1.
  record.CurrentBallkey = ball_key_ ? std::to_string(ball_key_) : "-1";
  record.BatsManIndex = batting.order.at(batting.striker);
  record.NonStrikerIndex = batting.order.at(batting.partner);
  record.BowlerIndex = bowling.bowler(next_over_);
  last_ready_ = write_proto(record);
  send(GameEvents::READY_DELIVERY, last_ready_);
  wait_for_message(max_wait_seconds);
}

// Acts like a phone whose ball doesn't end: it asks every eight seconds, and in the end wants to know who has won.
void MatchPlayer::request_game_state() {
  // on_ball_start ignores a start while a ball is open, so the stuck one has to be closed first.
  ball_open_ = false;
  wait_for_message(8);
  // Six requests go out eight seconds apart if nothing else comes; the seventh call, 48 seconds
  // after the first, asks for the result instead.
  if (++state_requests_ > 6) send_texts(GameEvents::MATCH_COMPLETE_SPECIAL, {});
  else send(GameEvents::GAME_STATE, write_proto(RequestGameState{true, -1, last_ready_}));
}

void MatchPlayer::on_ball_start(const ResponseBothReadyDelivery& ball_start) {
  if (ball_open_ || is_match_over_) return;
  current_ball_ = ball_start;
  // A negative target marks the first innings, in which the master bats; once there is a target,
  // the roles are the other way round.
  is_batting_ = bats_next_ball_ = master_ == (ball_start.TargetScore < 0);
  ball_open_ = true;
  state_requests_ = 0;
  ++ball_key_;
  ++ball_count_;
  wait_for_message(answer_seconds + behaviour_.delay);
  // ball_count_ is already raised, so leaves_at 0 means the first ball, and -1 never matches.
  if (ball_count_ - 1 == behaviour_.leaves_at) return leave_for(behaviour_.returns_after);
  // A bowler acts after 1.5 seconds plus its delay. A batter facing a person waits for
  // DELIVERY_SELECTED, while against a bot it starts on its own after 3 seconds, to which bat adds
  // 1.5 and the delay.
  if (!is_batting_) schedule_in_ball(thinking_seconds + behaviour_.delay, [this] { bowl(); });
  else if (is_against_bot()) schedule_in_ball(thinking_seconds + flight_seconds, [this] { bat(); });
}

void MatchPlayer::bowl() {
  if (is_against_bot()) return bat();  // this side plays the bot's shot, too
  send_texts(GameEvents::DELIVERY_SELECTED,
             Delivery{random_delivery(current_ball_.BowlerIndex, current_ball_.BatsManIndex)}.fields());
  wait_for_message(answer_seconds + behaviour_.delay);
}

void MatchPlayer::bat() {
  schedule_in_ball(flight_seconds + (is_batting_ ? behaviour_.delay : 0), [this] {
    if (!ball_open_) return;
    const auto& list = behaviour_.outcomes;
    // With the outcomes 4 and 0, the third batted ball brings 4 again. Strokes played for the bot
    // are random and don't move batted_balls_.
    const int outcome = list.empty() || !is_batting_ ? random_outcome() : list[batted_balls_++ % list.size()];
    send_texts(GameEvents::SHOT_SELECTED, shot_for(outcome).fields());
    send_texts(GameEvents::DELIVERY_OUTCOME,
               Outcome{outcome, float(fielding_seconds), std::to_string(ball_key_)}.fields());
    on_outcome(outcome);
    end_ball(fielding_seconds);
  });
}

void MatchPlayer::end_ball(double seconds) {
  ball_open_ = false;
  wait_for_message(max_wait_seconds);
  schedule_in_ball(seconds, [this] { send_ready(); });
}

void MatchPlayer::on_outcome(int outcome) {
  log_(std::string(is_batting_ ? "bats" : "bowls") + " ball " + std::to_string(current_ball_.Over) + "." +
       std::to_string(current_ball_.CurrentBallsCompleted + 1) + ": " +
       (outcome == wicket ? "out" : std::to_string(outcome)));
  constexpr Limits limits{overs_per_innings};
  // current_ball_ describes the score before this ball, so the ball and its wicket are added here.
  // If an over has six balls, five completed ones make this the last, and next_over_ moves on by
  // one.
  const InningsScore innings{.wickets = current_ball_.Wickets + (outcome == wicket),
                             .overs = current_ball_.Over,
                             .balls = current_ball_.CurrentBallsCompleted + 1};
  const bool over_ends = innings.balls == limits.balls_per_over;
  (is_batting_ ? own_side_ : opponent_side_).add_outcome(outcome, over_ends);
  next_over_ = current_ball_.Over + over_ends;
  if (innings.is_over(limits)) {
    // The sides swap for the next ready; on_ball_start then sets the role again from the target.
    bats_next_ball_ = !is_batting_;
    next_over_ = 0;
  }
}

// ---- the end

void MatchPlayer::on_match_end(const std::vector<std::string>& result, bool is_played_out) {
  // Only the first end counts. An empty result still marks the match as over but records nothing.
  if (std::exchange(is_match_over_, true) || result.empty()) return;
  // A first text of 0 names the master as the winner, so for the other player it means a loss.
  const bool won = (result[0] == "0") == master_;
  results_.push_back({won, is_played_out, ball_count_, room_id() + " " + std::to_string(results_.size())});
  log_(std::string(won ? "has won" : "has lost") + (is_played_out ? "" : " by absence"));
  if (!is_played_out || is_against_bot() || behaviour_.rematch == Behaviour::Rematch::leaves || results_.size() > 1)
    return after(3, [this] {
      send(GameEvents::REJECT_REMATCH);
      presence_ = Presence::done;
      link_.close();
    });
  if (behaviour_.rematch == Behaviour::Rematch::asks) after(2, [this] { send(GameEvents::REMATCH); });
  // If no rematch has begun after 15 seconds, the player stops. A changed count of results means
  // that a rematch has already been played to its end.
  after(15, [this, matches = results_.size()] {
    if (is_match_over_ && matches == results_.size()) {
      presence_ = Presence::done;
      link_.close();
    }
  });
}

}  // namespace server
