#include "engine/input/keys.hpp"

#include <map>
#include <string>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

namespace {
struct Key {
  bool held = false;
  std::uint64_t pressed = ~0ull;
};  // the frame in which it went down
std::map<std::string, Key, std::less<>>& keys = initially();
const Key* find(std::string_view name) {
  auto found = keys.find(name);
  return found == keys.end() ? nullptr : &found->second;
}
}  // namespace

void press_key(std::string_view name, bool down) {  // between two frames: it counts for the coming one
  Key& key = keys[std::string(name)];
  if (down && !key.held) key.pressed = now().frame + 1;
  key.held = down;
}

bool key_pressed(std::string_view name) {
  const Key* key = find(name);
  return key && key->pressed == now().frame;
}
bool key_held(std::string_view name) {
  const Key* key = find(name);
  return key && key->held;
}
bool button_pressed(std::string_view name) {
  return name == "Submit" && (key_pressed("return") || key_pressed("space"));
}

}  // namespace rt
