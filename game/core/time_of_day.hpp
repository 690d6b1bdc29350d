// The light of a stadium. It applies while the stadium is shown.
#pragma once
#include "engine/engine.hpp"

namespace game {

void set_time_of_day(const std::string& time);  // a row of data/tables/daylight.tsv

class TimeOfDay : public Component {
 public:
  std::string time = "day";
  SCENE_CLASS(TimeOfDay)

 private:
  void enabled() override;
};

}  // namespace game
