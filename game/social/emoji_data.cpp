#include "game/social/emoji_data.hpp"

#include <array>

#include "game/cards/custom_category_object.hpp"
#include "game/rewards/puppet.hpp"

const EmojiData& EmojiData::asset() {
  static const EmojiData all = [] {
    constexpr std::array moods{"emoji/cool", "emoji/angry", "emoji/laughs", "emoji/cries"};
    const auto& pictures = CustomCategoryObject::asset();
    const int category = int(PurchasableType::Emoji);
    EmojiData data;
    for (int first = 0; first + in_a_pack <= pictures.GetCardLength(category); first += in_a_pack) {
      auto& pack = data.emojiAnimationData.emplace_back();
      pack.name = "pack " + std::to_string(first / in_a_pack);
      for (int i = 0; i < in_a_pack; ++i) {
        pack.emojiAnimations.push_back(moods[std::size_t(i)]);
        pack.emojiImage.push_back(pictures.GetCardImage(category, first + i));
      }
    }
    return data;
  }();
  return all;
}

std::optional<EmojiMessage> EmojiMessage::read(const std::string& text) {
  const auto parts = fields_of(text, '$');
  EmojiMessage one;
  if (parts.size() != 2 || !read_value(parts[0], one.pack) || !read_value(parts[1], one.emoji)) return {};
  const auto& packs = EmojiData::asset().emojiAnimationData;
  if (one.pack < 0 || one.pack >= int(packs.size())) return {};
  if (one.emoji < 0 || one.emoji >= int(packs[std::size_t(one.pack)].emojiImage.size())) return {};
  return one;
}

// ---- how they move: each jumps in, does what it feels, and is gone before its three seconds are over

namespace {

Ref<Node> face(Puppet& emoji) { return &emoji.body->node(); }
Sequence jumps_in(Puppet& emoji) {
  face(emoji)->local.scale = {0, 0, 1};
  face(emoji)->local_euler({});
  emoji.body->rect().at({});
  Sequence moves = sequence();
  moves.add(scale_to(face(emoji), 1.18f, 0.22).ease(Ease::out_quad)).add(scale_to(face(emoji), 1, 0.14));
  return moves;
}
Tween lean(Puppet& emoji, float degrees, double seconds) {
  return turn_local(face(emoji), {0, 0, degrees}, seconds).ease(Ease::in_out_sine);
}
Tween hop(Puppet& emoji, float y, double seconds) {
  return slide_y(Ref<Rect>(&emoji.body->rect()), y, seconds).ease(y > 0 ? Ease::out_quad : Ease::in_quad);
}
Sequence& leaves(Puppet& emoji, Sequence& moves) {
  return moves.add(scale_to(face(emoji), 0, 0.2).ease(Ease::in_back));
}

const bool registered =
    Puppet::clip("emoji/cool",
                 [](Puppet& emoji) {  // rocks slowly, and nods
                   Sequence moves = jumps_in(emoji);
                   for (int i = 0; i < 2; ++i) moves.add(lean(emoji, 14, 0.35)).add(lean(emoji, -14, 0.45));
                   moves.add(lean(emoji, 0, 0.2)).add(hop(emoji, 26, 0.14)).add(hop(emoji, 0, 0.14));
                   return leaves(emoji, moves);
                 }) &&
    Puppet::clip("emoji/angry",
                 [](Puppet& emoji) {  // trembles, and swells
                   Sequence moves = jumps_in(emoji);
                   for (int i = 0; i < 12; ++i) moves.add(lean(emoji, i % 2 ? 7.f : -7.f, 0.07));
                   moves.add(scale_to(face(emoji), 1.35f, 0.5).ease(Ease::in_quad));
                   for (int i = 0; i < 6; ++i) moves.add(lean(emoji, i % 2 ? 10.f : -10.f, 0.05));
                   return leaves(emoji, moves.add(lean(emoji, 0, 0.05)));
                 }) &&
    Puppet::clip(
        "emoji/laughs",
        [](Puppet& emoji) {  // bounces with laughter
          Sequence moves = jumps_in(emoji);
          for (int i = 0; i < 6; ++i)
            moves.add(hop(emoji, 44, 0.13)).with(lean(emoji, i % 2 ? 12.f : -12.f, 0.13)).add(hop(emoji, 0, 0.13));
          return leaves(emoji, moves.add(lean(emoji, 0, 0.1)));
        }) &&
    Puppet::clip("emoji/cries", [](Puppet& emoji) {  // sinks, and sobs
      Sequence moves = jumps_in(emoji);
      moves.add(hop(emoji, -20, 0.3));
      for (int i = 0; i < 4; ++i)
        moves.add(scale_to(face(emoji), Vector3{1.07f, 0.9f, 1}, 0.2))
            .add(scale_to(face(emoji), Vector3{0.97f, 1.04f, 1}, 0.2));
      return leaves(emoji, moves);
    });

}  // namespace
