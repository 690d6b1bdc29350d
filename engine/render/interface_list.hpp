// What the interface hands over for each drawn frame. Its canvas covers the whole screen, y up from the lower edge.
#pragma once
#include <functional>

#include "engine/render/texture.hpp"
#include "engine/runtime/object.hpp"

namespace rt {

struct InterfaceVertex {
  float x = 0, y = 0, u = 0, v = 0;  // canvas units; v = 0 is the picture's top row
  std::uint32_t color = ~0u;         // packed(Color)
  float edge = 0;                    // of a shape: covered where the picture's alpha is at least this
};

struct InterfaceCommand {
  TexturePtr texture;                  // none: plain colour
  std::uint32_t first = 0, count = 0;  // of indices
  bool clipped = false;
  float clip[4]{};     // left, bottom, right, top; canvas units
  float fades[4]{};    // out towards a lower edge, over so much, and towards an upper one; canvas units
  float depth = 1000;  // drawn after all cameras of at most this depth
  int place = -1;      // >= 0: stands in the world by that matrix, canvas units taken as metres
  float grey = 0;      // 1: without colour
  bool shape = false;  // letters or a silhouette: filled with their colour
  bool blur = false;   // no picture: softens all that was drawn so far
  bool faded() const { return fades[1] > 0 || fades[3] > 0; }
  bool keep = false;  // all that was drawn so far goes into the texture, its lowest row first
};

struct TouchedPlace {  // an element that takes touches, and the upright window around what is seen of it
  Ref<Object> element;
  Vector2 from, to;
};

struct InterfaceList {
  std::uint64_t frame = 0;  // in which it was filled
  Vector2 canvas{1080, 1920};
  std::vector<InterfaceVertex> vertices;
  std::vector<std::uint32_t> indices;  // three a triangle, either way round
  std::vector<InterfaceCommand> commands;
  std::vector<Matrix> places;
  std::vector<TouchedPlace> touched;  // from the back to the front
  void clear() { vertices.clear(), indices.clear(), commands.clear(), places.clear(), touched.clear(); }
};

inline std::function<void(InterfaceList&)> fill_interface;  // set once by engine/ui

}  // namespace rt
