// The picture of the world can fall behind, to repeat what was over too soon, and then catch up. Only this picture
// does: cameras, interface, sounds and the game itself stay in the present. Sparks aren't remembered.
#pragma once
#include <vector>

namespace rt {

void remember_the_world(double seconds);  // starts now, for so long; only what was remembered can be shown late
struct Late {
  double now, shown;  // in game time
};
void show_late(std::vector<Late> way);  // time passes evenly between two of them; after the last one all is as usual
bool shows_late();

struct Frame;
// Only for gather().
void remember(const Frame& frame);  // does nothing unless `remembers()`
void lay_back(Frame& frame);
bool remembers();

}  // namespace rt
