// The light in which a stadium lies. It holds while the stadium is shown.
#pragma once
#include "engine/engine.hpp"

class TimeOfDay : public Component {
 public:
  std::string time = "day";  // a row of data/tables/daylight.tsv
  SCENE_CLASS(TimeOfDay)

 private:
  void enabled() override;
};
