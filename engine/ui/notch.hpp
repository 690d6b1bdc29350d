// Tall phones have a camera in their screen. What is anchored to the canvas' upper edge lies below it; a backdrop that
// fills the canvas goes on behind it (rect.cpp).
#pragma once

namespace rt {

float notch();  // so many units of the canvas it takes from above; 0 on all other screens

}  // namespace rt
