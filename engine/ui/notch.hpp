// Tall phones have a camera in their screen. Elements anchored to the canvas' upper edge are placed below it. A
// backdrop that fills the canvas continues behind it (rect.cpp).
#pragma once
#include "engine/runtime/math.hpp"

namespace rt {

float notch_height();          // its height in units of the canvas; 0 on all other screens
Vector2 from_top(float down);  // in the middle of the canvas, so far below its edge or the notch

}  // namespace rt
