#pragma once

namespace rt {

void hold_the_world(double seconds);  // only in the picture, and without sparks, cameras and the interface

}  // namespace rt
