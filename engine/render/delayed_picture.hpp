// The picture of the world can fall behind, to repeat what was over too soon, and then catch up. Only this picture
// does: cameras, interface, sounds and the game itself stay in the present. Particles aren't remembered.
#pragma once
#include <vector>

namespace rt {

void record_world(double seconds);  // starts now, for so long; only what was remembered can be shown late
struct DelayPoint {
  double now, shown;  // in game time
};
// Time passes evenly between two of them; after the last one all is as usual.
void show_delayed(std::vector<DelayPoint> delay_curve);
bool is_delayed();

struct Frame;
// Only for gather().
void record_frame(const Frame& frame);  // does nothing unless `is_recording()`
void apply_delay(Frame& frame);
bool is_recording();

}  // namespace rt
