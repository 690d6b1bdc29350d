// The celebration of a wicket: after a cut, the fielders run up to the hero and jump together. Visual only; the next
// ball resets all figures.
#pragma once
#include "engine/engine.hpp"

namespace game {

// The side of the hero that is already taken, from the camera's view.
enum class TakenSide { none = 0, right = 1, left = -1 };

// The camera looks along `heading` (degrees) at `hero`, a position.
void gather_fielders(Vector3 hero, float heading, TakenSide taken_side = TakenSide::none);
void return_fielders();  // call it at the next cut, or the fielders would block the match camera
void hide_advice();      // hides advice and ring

}  // namespace game
