// A wicket belongs to those who took it: behind a cut the men run up to the hero of the moment and leap with him.
// Only for the eye, and until the next ball, which puts everybody back.
#pragma once
#include "engine/engine.hpp"

namespace game {

enum class TakenSide { nobody = 0, right = 1, left = -1 };  // who is with him already, as the camera sees it

// The camera looks along `heading` (degrees) at who stands at `hero`.
void gather_round(Vector3 hero, float heading, TakenSide taken = TakenSide::nobody);
void go_home();         // at the next cut: else they would stand before the match camera
void clear_the_view();  // of advice and ring

}  // namespace game
