// The emojis that players send each other during a match, in packs of four and in the order of the wardrobe.
#pragma once
#include <optional>
#include <string>
#include <vector>

namespace game {

struct EmojiAnimationData {  // a pack
  std::string name;
  std::vector<std::string> emojiAnimations, emojiImage;  // clips and pictures, by the emoji's index
};
struct EmojiData {
  std::vector<EmojiAnimationData> emojiAnimationData;
  static const EmojiData& asset();
  static constexpr int emojis_per_pack = 4;
};

struct EmojiMessage {  // sent as text, like "2$3"
  int pack = 0, emoji = 0;
  std::string text() const { return std::to_string(pack) + "$" + std::to_string(emoji); }
  static std::optional<EmojiMessage> read(const std::string& text);  // empty if this device doesn't know the emoji
};

}  // namespace game
