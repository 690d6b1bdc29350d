// The picture can fall behind the world, to show once more what was over too soon, and catch up with it. Only the
// picture does: cameras, interface and sounds are those of the present, and so is the game. Sparks aren't remembered.
#pragma once
#include <vector>

namespace rt {

void remember_the_world(double seconds);  // from now on: only what was remembered can be shown late
struct Late {
  double now, shown;  // in game time
};
void show_late(std::vector<Late> way);  // between two of them time passes evenly; after the last one all is as usual
bool shows_late();

struct Frame;
// For gather() alone.
void remember(const Frame& frame);  // does nothing if nobody has asked for it
void lay_back(Frame& frame);
bool remembers();

}  // namespace rt
