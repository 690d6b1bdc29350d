// A made-up season for scenes/league, where the event's panels can be looked at: it starts an hour ago.
#pragma once
#include "engine/engine.hpp"

namespace game {

class DailyProgress_C;
class MatchDetails_C;

class LeagueSeason : public Component {
 public:
  Ref<DailyProgress_C> progress;
  Ref<MatchDetails_C> fixtures;
  std::int64_t start = 0;  // of the present fixture's first day
  void show();
  SCENE_CLASS(LeagueSeason)

 protected:
  void started() override;
};

}  // namespace game
