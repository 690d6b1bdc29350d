#pragma once

namespace rt {

void freeze_world_picture(
    double seconds);  // freezes the picture of the world only; particles, cameras and interface go on

}  // namespace rt
