#include "engine/input/keys.hpp"

#include <map>
#include <string>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"

namespace rt {

namespace {
struct Key {
  bool held = false, typed = false;
  std::uint64_t pressed = ~0ull;  // the frame in which it went down
};
std::map<std::string, Key, std::less<>>& keys = initially();
const Key* find(std::string_view name) {
  auto found = keys.find(name);
  return found == keys.end() ? nullptr : &found->second;
}
std::function<void(std::string_view, bool)>& writer = initially();
bool down_at_all(std::string_view name) {
  const Key* key = find(name);
  return key && key->held;
}
}  // namespace

void take_keys(std::function<void(std::string_view, bool)> by) { writer = std::move(by); }
bool keys_taken() { return bool(writer); }

void press_key(std::string_view name, bool down) {  // called between two frames, so it counts for the next one
  Key& key = keys[std::string(name)];
  const bool typed = down && writer && name != "escape";
  if (down && !key.held) {
    if (!typed) key.pressed = now().frame + 1;
    key.typed = typed;  // until it is released, even if the text is finished before
  }
  key.held = down;
  if (auto by = writer; typed) by(name, down_at_all("left ctrl") || down_at_all("right ctrl"));
}

bool key_pressed(std::string_view name) {
  const Key* key = find(name);
  return key && key->pressed == now().frame;
}
bool key_held(std::string_view name) {
  const Key* key = find(name);
  return key_pressed(name) || (key && key->held && !key->typed);  // a short press lasts for its frame
}

}  // namespace rt
