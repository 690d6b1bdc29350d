// Pictures of interface that isn't on the screen, like a card that the player shares. It is below a canvas of this
// depth, which the screen leaves out.
#pragma once
#include <functional>
#include <string>

#include "engine/runtime/math.hpp"

namespace rt {

constexpr float offscreen_depth = 5000;

struct PictureRequest {
  std::string png_file;
  Vector2 from, to;  // the part of interface space that it shows
  int width = 0, height = 0;
  std::function<void(bool written)> done;
};
void take_picture(PictureRequest request);  // at the end of this frame or the next; sharp, whatever the window's size

}  // namespace rt
