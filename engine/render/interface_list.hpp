// What the interface passes to the renderer for each frame. Its canvas covers the whole screen, and y goes up from the
// lower edge.
#pragma once
#include <functional>

#include "engine/render/texture.hpp"
#include "engine/runtime/object.hpp"

namespace rt {

struct InterfaceVertex {
  float x = 0, y = 0, u = 0, v = 0;  // canvas units; v = 0 is the picture's top row
  std::uint32_t color = ~0u;         // packed(Color)
  float edge = 0;                    // for a shape: it is drawn where the picture's alpha is at least this
};

struct InterfaceCommand {
  TexturePtr texture;                  // none: plain colour
  std::uint32_t first = 0, count = 0;  // of indices
  bool clipped = false;
  float clip[4]{};  // left, bottom, right, top, in canvas units
  // The lower edge and the height over which it fades, then the same for the upper edge; in canvas units.
  float fades[4]{};
  float depth = 1000;     // drawn after all cameras of at most this depth
  int matrix_index = -1;  // >= 0: index of the matrix that puts it into the world, one unit per metre
  float grey = 0;         // 1: no colours
  bool shape = false;     // letters or a silhouette, filled with their colour
  bool blur = false;      // no picture: blurs everything drawn so far
  bool has_fades() const { return fades[1] > 0 || fades[3] > 0; }
  bool copies_screen = false;  // copies everything drawn so far into the texture, lowest row first
};

struct TouchArea {  // an element that takes touches, and the upright rectangle around its visible part
  Ref<Object> element;
  Vector2 from, to;
};

struct InterfaceList {
  std::uint64_t frame = 0;  // the frame in which it was filled
  Vector2 canvas{1080, 1920};
  std::vector<InterfaceVertex> vertices;
  std::vector<std::uint32_t> indices;  // three per triangle, in either direction
  std::vector<InterfaceCommand> commands;
  std::vector<Matrix> canvas_matrices;
  std::vector<TouchArea> touch_areas;  // from back to front
  void clear() {
    vertices.clear();
    indices.clear();
    commands.clear();
    canvas_matrices.clear();
    touch_areas.clear();
  }
};

inline std::function<void(InterfaceList&)> fill_interface;  // set once by engine/ui

}  // namespace rt
