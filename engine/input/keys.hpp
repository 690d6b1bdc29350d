// Keys of this frame. Touches go to the interface, not here.
#pragma once
#include <functional>
#include <string_view>

namespace rt {

// "a" to "z", "0" to "9", "escape" (also a phone's back key), "return", "space", "left", "right", "up", "down"
bool key_pressed(std::string_view name);  // went down in this frame
bool key_held(std::string_view name);
void press_key(std::string_view name, bool down = true);  // from the window, or a script

// Who writes a text hears every key, also while it repeats, and everybody else hears none but escape.
void take_keys(std::function<void(std::string_view name, bool control)> by);  // nobody: they are free again
bool keys_taken();

}  // namespace rt
