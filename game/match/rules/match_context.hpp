// What the actors of a match ask about the match around them. They ask nobody else, so the same bowler, batsman, ball,
// fielders and cameras play in the match and in the tutorial, and a test or a tool sets the answers that it cares for:
//   the_match().bowler = 11, the_match().player_bats = false;
// An answer is a value, or a function that is asked each time. Other actors are reached by their `instance`.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "game/characters/team_configuration.hpp"
#include "game/core/event_id.hpp"

enum class OutType;
struct Payload;
namespace records {
struct Ready;
struct Delivery;
struct Shot;
struct Outcome;
}  // namespace records

template <class Signature>
class Ask;
template <class T, class... Args>
class Ask<T(Args...)> {
 public:
  template <class F>
    requires(std::is_invocable_r_v<T, F&, Args...>)
  Ask(F asked) : asked_(std::move(asked)) {}
  template <class V>
    requires(!std::is_invocable_r_v<T, V&, Args...> && std::convertible_to<V, T>)
  Ask(V always) : always_(T(std::move(always))) {}
  T operator()(Args... args) const { return asked_ ? asked_(args...) : always_; }

 private:
  T always_{};
  std::function<T(Args...)> asked_;
};

struct FielderPlace {
  int character = -1;
  int position = -1;  // 0 to 23
};
struct Shot {  // what the judge made of the present shot
  bool connects = false, forced_out = false, dummy = false;
  bool onto_stumps = false;  // an inside edge
  int sector = 0;
  OutType out = OutType(7);  // Runs: the ball is in play
};
struct StruckBall {
  int path = 0, collect_point = 0;
  float seconds = 0, time_scale = 1;
  int edge = -1;  // its record in Ball3OeIeData; none: -1
};

struct MatchContext {
  bool tutorial = false;

  // The id under which this scene raises what the match raises as `id`.
  EventID event(EventID id) const;
  // Hears it under that id, as long as the receiver is enabled: {this, &Ball::OnDelivery}. Where nobody gets ready for
  // a ball, in the lesson that teaches bowling, the event that opens each ball stands in for both-ready.
  void while_enabled(EventID id, const Delegate<const Payload&>& callback, int rank = 0) const;

  // Who plays
  Ask<bool()> player_bats = true;    // the player of this device
  Ask<bool()> player_bowls = false;  // in the tutorial not always the opposite
  Ask<bool()> player_leads = true;   // his device is the one whose player bats first
  Ask<bool()> practice = false;      // the game played while an opponent is looked for
  Ask<bool()> opponent_is_bot = true;
  Ask<bool()> beginner = false;  // an offline match that shows a new player how to play
  Ask<int()> speed_factor = 2;   // how well the last ball was let go: 0 too early, 1 good, 2 perfect, 3 too late
  Ask<int()> scripted_out = -1;  // the OutType that a tutorial level of the match shows, whatever happened; none: -1
  Ask<bool()> shot_decided_here = true;
  Ask<std::string()> player_name = "", opponent_name = "";

  // Who stands where, by character id
  Ask<int()> striker = 0, non_striker = 1, keeper = 2, bowler = 3;
  Ask<bool()> right_handed = true;  // the striker
  Ask<bool()> right_arm = true;     // the bowler
  Ask<bool()> bowler_spins = false;
  Ask<int()> bowler_type = 0;
  Ask<int()> release_point = 1;
  Ask<int()> striker_form = 0;  // wrong shots that he survives
  std::function<void()> lower_form = [] {};
  Ask<bool()> levels_count = true;  // upgrade levels
  Ask<int()> striker_level = 0, bowler_level = 0;

  // The field. The side that fields is given; who stands where in this over, and whether one of them serves a place and
  // dives that well (his index, or -1), is what the fielding manager answers.
  Ask<TeamConfiguration()> fielding_team = TeamConfiguration();  // without characters: nobody is placed
  Ask<std::vector<FielderPlace>()> field = std::vector<FielderPlace>();
  Ask<int(int, int)> able_fielder = [](int /*position*/, int /*dive*/) { return -1; };
  Ask<int(bool)> jersey = [](bool batting_side) { return batting_side ? 0 : 1; };
  Ask<int(bool)> shoes = 0;  // of the batting side, or of the other

  // Score and limits
  Ask<int()> innings = 0, score = 0, wickets = 0, target = -1;  // no target yet: -1
  Ask<int()> overs = 0;                                         // completed in this innings
  Ask<int()> balls_of_over = 0;                                 // bowled, with the present one
  Ask<int()> balls_of_innings = 0;                              // the same
  Ask<int()> max_overs = 3, max_wickets = 7, balls_an_over = 6;
  Ask<bool()> first_match = false;  // a player's first match, against a bot or on this device alone, flatters his hits
  Ask<bool()> last_ball = false;    // this ball can end the innings
  Ask<int()> runs_required = 0, balls_left = 0;  // of the side that bats, to show

  // The present ball
  Ask<Shot()> shot = Shot();
  Ask<StruckBall()> struck_ball = StruckBall();
  Ask<int()> result = 0;  // to score: 0 to 6, or 10 for a wicket
  Ask<int()> result_to_show = 0;
  Ask<int()> local_result = 0;  // as this device has played it out, whatever the other side reports
  std::function<void(int)> set_result = [](int) {};
  Ask<std::vector<float>(int)> run_legs = [](int runs) { return std::vector<float>(runs, 1.f); };  // seconds each
  Ask<std::array<float, 5>(int)> meter_bounds = std::array<float, 5>{};  // of the timing bar, by level
  Ask<bool()> throw_ends_ball = false;
  Ask<bool()> input_stopped = false;    // the practice game gives way to the match: no more is bowled
  Ask<float()> bowler_quickness = 0.f;  // added to the delivered ball's speed
  Ask<int()> timing_level = 1;          // of the striker, for the selected ball
  Ask<std::string()> bot_delivery = "",
                     bot_shot = "";  // laid down for the present ball of a lesson; else the bot decides
  std::function<void(const std::string&)> ball_selected = [](const std::string& /*key*/) {};  // it counts from now on
  Ask<bool()> default_delivery = false;      // a bowler who waits too long bowls one
  Ask<bool()> default_shot = true;           // a batsman who waits too long lets the ball pass; else it waits for him
  std::function<void()> shot_opens = [] {};  // the ball has left the hand
  std::function<void(const std::string&, int)> delivery_chosen = [](const std::string& /*key*/, int /*super ball*/) {};
  std::function<void()> fielding_begins = [] {};  // the shot is known: the innings moves on
  std::function<void()> missed = [] {};           // sets the result of a ball that the bat doesn't touch
  std::function<void()> outcome_known = [] {};    // the result can be sent
  Ask<bool()> may_step = false;                   // across the crease: the player has the buttons for it
  std::function<void()> end_ball = [] {};         // the first call of a ball ends it, further ones do nothing
  const char* ender = "";                         // who made the last call: for records

  // What this device tells the other side. Who carries it there is decided behind these alone.
  std::function<void(const records::Ready&)> send_ready = [](const records::Ready&) {};
  std::function<void(const records::Delivery&)> send_delivery = [](const records::Delivery&) {};
  std::function<void(const records::Shot&)> send_shot = [](const records::Shot&) {};
  std::function<void(const records::Outcome&)> send_outcome = [](const records::Outcome&) {};
  std::function<void(int)> send_position = [](int /*of the batsman*/) {};
};

// The running one. The first object of a scene sets it before any actor of the scene is enabled.
MatchContext& the_match();
