// What the two sides of a match tell each other during a ball, in order. As a text the fields are joined by '|'; game
// servers and the bus carry them as a list.
// - `read` is for messages from outside: it returns nothing unless every field is valid. Only the match can tell
//   whether a key names an existing ball, and whether the sender may speak now.
// - `from_trusted` is for our own messages: missing fields keep their defaults.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace records {

using Texts = std::vector<std::string>;

std::string join(const Texts& fields, char separator = '|');
Texts split_fields(std::string_view text, char separator = '|');  // includes empty ones

// This side is ready for the next ball: "0|1/4/1/0/0:0".
struct Ready {
  int balls = 0;         // completed in the over; -1 before the first of an innings
  int batting_flag = 0;  // 1: this side bats. In a beginner's match: the kind of level
  int last_result = 0;   // the last result as shown. In a beginner's match: the runs that are asked for
  bool bot_opponent = false;
  float fielding_seconds = 0;  // of the last ball
  std::string ball_key;

  std::string text() const;
  static std::optional<Ready> read(std::string_view text);
};

// Both sides are ready, with the score: "0|3|17|1|-1".
struct BothReady {
  int overs = 0, balls = 0;  // completed in the innings, and in the over
  int score = 0, wickets = 0;
  int target = -1;  // -1 in the first innings

  Texts fields() const;
  static std::optional<BothReady> read(const Texts& fields);
};

// The chosen ball: "0_1_1206|1|0".
struct Delivery {
  std::string key;  // as for a right-hander
  int card = 0;     // 0 to 2
  bool super_ball = false;

  Texts fields() const;
  static std::optional<Delivery> read(const Texts& fields);
  static Delivery from_trusted(const Texts& fields);
};

// How well the ball was released: "2|0_1_1206".
struct Speed {
  enum Timing { too_early, good, perfect, too_late };
  int factor = 0;  // the timing of the release
  std::string key;

  Texts fields() const;
  static std::optional<Speed> read(const Texts& fields);  // more fields may follow
  static Speed from_trusted(const Texts& fields);
};

// The stroke: "0|7.5|1|1|0|0|6|0".
struct Shot {
  static constexpr int max_level = 7, position_count = 4;
  enum Timing { too_early, perfect, good, ok };  // a late hit counts as ok

  float sector = 0;  // 0 to 9.5 in steps of 0.5, as for a right-hander
  int window = 0;    // the timing
  bool is_hit = false, default_shot = false, forced_out = false;
  int level = 0;     // timing-window level, 7 for a super shot
  int position = 0;  // of the batter in the crease, 0 to 3

  Texts fields() const;
  static std::optional<Shot> read(const Texts& fields);
  static Shot from_trusted(const Texts& fields);  // also reads the shorter ones of bots and the tutorial
};

// What the ball came to: "4|12.5|3:1".
struct Outcome {
  int result = 0;              // 0 to 6, or 10 for a wicket
  float fielding_seconds = 0;  // until players can get ready for the next ball
  std::string cycle_key;       // of the ball; left out on the bus

  Texts fields() const;
  static std::optional<Outcome> read(const Texts& fields);
  static Outcome from_trusted(const Texts& fields);
  static bool is_possible(int result) { return (result >= 0 && result <= 6) || result == 10; }
};

}  // namespace records
