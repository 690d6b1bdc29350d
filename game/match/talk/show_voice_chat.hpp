// Shows or hides everything of the voice chat, so that other screens can use its place. The chat continues.
#pragma once

namespace game {

void show_voice_chat(bool shown);

// Puts it in front of the match's interface, so that the players can use it while a panel dims the screen.
void raise_voice_chat(bool raised);

}  // namespace game
