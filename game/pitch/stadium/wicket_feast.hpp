// The celebration of a wicket: after a cut, the fielders run up to the hero and jump together. Visual only; the next
// ball resets all figures.
#pragma once
#include "engine/engine.hpp"

namespace game {

// The side of the hero that is already taken, from the camera's view.
enum class TakenSide { nobody = 0, right = 1, left = -1 };

// The camera looks along `heading` (degrees) at `hero`, a position.
void gather_round(Vector3 hero, float heading, TakenSide taken = TakenSide::nobody);
void go_home();         // call it at the next cut, or the fielders would block the match camera
void clear_the_view();  // hides advice and ring

}  // namespace game
