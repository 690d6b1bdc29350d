#pragma once

namespace rt {

// Freezes the picture of the world only; sparks, cameras and interface go on.
void freeze_world_picture(double seconds);

}  // namespace rt
