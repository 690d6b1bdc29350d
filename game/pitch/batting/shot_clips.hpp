// Selects one of the 720 stroke clips for a shot, and tells when the bat meets the ball in it.
#pragma once
#include "engine/engine.hpp"
#include "game/pitch/batting/right_shots.hpp"
#include "records/match/messages.hpp"

namespace game {

enum ShotValue { lofted_shot, firm_shot, late_shot, mistimed_shot };

struct ShotClip {
  int line = 1, length = 1;  // contact line 1 to 6; contact length 1, 3 or 5
  int sector = 0, value = 0;
  std::string key() const;  // "23_7_1"
  int index() const;        // 0 to 719; 0 if there is no clip
  static ShotClip at(int index);
};
constexpr int shot_clip_count = 720;

// When the bat meets the ball, as a fraction of the clip's length; -1 for a value without clips.
float contact_fraction(int value);

struct StrokeDetails {
  OutType out = OutType::Runs;
  bool is_bot_block = false;  // a bot's defensive shot, seen by the bowling side
  int window = records::Shot::perfect, level = 1, ball3_level = 0;
};
int shot_value(const StrokeDetails& stroke);

}  // namespace game
