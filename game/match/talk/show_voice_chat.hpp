// Shows or hides everything of the voice chat, so that other screens can use its place. The chat continues.
#pragma once

namespace game {

void show_voice_chat(bool shown);

}  // namespace game
