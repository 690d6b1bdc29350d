// The button for emojis in a match. It comes with the social screens; until then nothing is shown.
#pragma once

struct EmojiManager_C2 {
  static void ShiftEmojiButtonUp() {}
  static void ShiftEmojiButtonDown() {}
};
