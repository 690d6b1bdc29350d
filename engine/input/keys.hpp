// The keys of this frame. Touches go to the interface, not here.
#pragma once
#include <functional>
#include <string_view>

namespace rt {

// "a" to "z", "0" to "9", "escape" (also a phone's back key), "return", "space", "left", "right", "up", "down"
bool key_pressed(std::string_view name);  // went down in this frame
bool key_held(std::string_view name);
void press_key(std::string_view name, bool down = true);  // from the window, or a script

// While somebody writes a text, the listener gets every key, including repeated ones. All others get only escape.
void redirect_keys(std::function<void(std::string_view name, bool control)> listener);  // null: the keys are free again
bool are_keys_redirected();

}  // namespace rt
