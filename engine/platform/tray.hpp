// Where a device shows notes from games that aren't in front: the desktop's notifications, if it has any. They come
// while the game is minimised; who has closed it is left in peace.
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
  std::string channel;  // only notes of an open one are delivered
};

void open_channels(std::vector<Channel> channels);
void plan(Note note, Real in);  // shown when so much time has passed
void cancel_planned();
void show(const Note& note);  // at once, whatever its channel

std::optional<int> opened();  // the note whose tap has brought the player here; told once
void tap(int id);
inline std::function<void()> bring_to_front;  // set by the window

}  // namespace rt::tray
