#include "engine/input/keys.hpp"

#include <map>
#include <string>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

namespace {
struct Key {
  bool held = false, is_text_input = false;
  std::uint64_t pressed_frame = ~0ull;  // the frame in which it went down
};
std::map<std::string, Key, std::less<>>& keys = initially();
const Key* find(std::string_view name) {
  auto found = keys.find(name);
  return found == keys.end() ? nullptr : &found->second;
}
std::function<void(std::string_view, bool)>& text_listener = initially();
bool is_down(std::string_view name) {
  const Key* key = find(name);
  return key && key->held;
}
}  // namespace

void redirect_keys(std::function<void(std::string_view, bool)> listener) { text_listener = std::move(listener); }
bool are_keys_redirected() { return bool(text_listener); }

void press_key(std::string_view name, bool down) {  // called between two frames, so it counts for the next one
  Key& key = keys[std::string(name)];
  const bool is_text_input = down && text_listener && name != "escape";
  if (down && !key.held) {
    if (!is_text_input) key.pressed_frame = now().frame + 1;
    key.is_text_input = is_text_input;  // until it is released, even if the text is finished before
  }
  key.held = down;
  if (auto listener = text_listener; is_text_input) listener(name, is_down("left ctrl") || is_down("right ctrl"));
}

bool key_pressed(std::string_view name) {
  const Key* key = find(name);
  return key && key->pressed_frame == now().frame;
}
bool key_held(std::string_view name) {
  const Key* key = find(name);
  return key_pressed(name) || (key && key->held && !key->is_text_input);  // a short press lasts for its frame
}

}  // namespace rt
