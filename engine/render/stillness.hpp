#pragma once

namespace rt {

void hold_the_world(double seconds);  // all stand still in the picture, and only there: but sparks, cameras, interface

}  // namespace rt
