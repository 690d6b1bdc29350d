// What a window passes to the interface. Positions go from 0 to 1, from the window's lower left corner.
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/runtime/math.hpp"

namespace rt {

struct InterfaceList;

struct WindowTouch {  // a finger, or the mouse
  enum Kind { down, drag, up } kind;
  Vector2 at;
  const InterfaceList* shown_list = nullptr;  // the picture that the player still sees while the next one is being read
};

// Set once by engine/ui.
inline std::function<void(WindowTouch)> on_touch;
inline std::function<void(Vector2 at, float lines)> on_wheel;
inline std::function<void(std::string_view utf8)> on_text;

inline std::function<std::string()> get_clipboard;             // from another program; empty without a window
inline std::function<void(const std::string&)> set_clipboard;  // for another program

}  // namespace rt
