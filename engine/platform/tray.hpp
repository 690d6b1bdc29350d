// Shows notes from games in the background: the desktop's notifications, if it has any. They appear only while the game
// is minimised, not after it was closed.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/runtime/time.hpp"

namespace rt::tray {

struct Channel {
  std::string id, name, description;
};
struct Note {
  int id = 0;
  std::string title, text;
  std::string channel;  // notes are delivered only if it is open
};

void open_channels(std::vector<Channel> channels);
void schedule(Note note, RealTime wait);  // shown after this time
void cancel_scheduled();
void show(const Note& note);  // at once, in any channel

std::optional<int> take_opened_note();  // the note that the player tapped to come here; reported once
void tap(int id);
inline std::function<void()> bring_to_front;  // set by the window

}  // namespace rt::tray
