#pragma once

namespace rt {

void hold_the_world(double seconds);  // freezes the picture of the world only; sparks, cameras and interface go on

}  // namespace rt
