// Tall phones have a camera in their screen. What is anchored to the canvas' upper edge lies below it; a backdrop that
// fills the canvas goes on behind it (rect.cpp).
#pragma once
#include "engine/runtime/math.hpp"

namespace rt {

float notch();                 // so many units of the canvas it takes from above; 0 on all other screens
Vector2 from_top(float down);  // in the middle of the canvas, so far below its edge or the notch

}  // namespace rt
