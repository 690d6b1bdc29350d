// Whether the player lets the game hear him. The answer belongs to the device: it stays whatever happens to the
// preferences.
#pragma once

namespace rt::device {

bool microphone_allowed();
void allow_microphone(bool allowed);
void forget_microphone_answer();

}  // namespace rt::device
