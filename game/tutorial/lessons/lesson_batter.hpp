// Who guards the stumps in the last lessons. He comes when they have been hit and hits every ball, until one leads him
// to a man who waits for the catch: then they are free again. The pitch shows where, as in a match.
#pragma once
#include "game/core/event_bus.hpp"

namespace game {

class LessonBatter : public Component {
 public:
  static Ref<LessonBatter>& instance;
  static bool stands() { return instance && instance->stands_; }

  SCENE_CLASS(LessonBatter)

 protected:
  void created() override { instance = this; }
  void enabled() override;

 private:
  void ball_begins();
  void stumps_are_hit();
  void ball_is_played();
  bool another_comes(int stumps_hit) const;
  bool stands_ = false;
  int came_ = 0;
};

}  // namespace game
