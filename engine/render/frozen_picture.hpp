#pragma once

namespace rt {

// Freezes the picture of the world only; particles, cameras and interface go on.
void freeze_world_picture(double seconds);

}  // namespace rt
