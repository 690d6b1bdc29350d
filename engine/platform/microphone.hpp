// Whether the player lets the game use the microphone. The answer belongs to the device, so it survives a wipe of the
// preferences.
#pragma once

namespace rt::device {

bool microphone_allowed();
void allow_microphone(bool allowed);
void forget_microphone_answer();
void allow_microphone_unless_refused();  // until the game ends; for a player who has started it to speak

}  // namespace rt::device
