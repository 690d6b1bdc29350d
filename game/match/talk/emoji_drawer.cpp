#include "game/match/talk/emoji_drawer.hpp"

#include "engine/script/calls.hpp"
#include "game/match/talk/emojis_sent.hpp"

namespace game {

Ref<EmojiManager_C>& EmojiManager_C::instance = initially();

SCENE_FIELDS(EmojiManager_C, enojiButton, drawer, emojis, &EmojiManager_C::ShowEmojiPanel,
             &EmojiManager_C::SendMessageToOpponent)
SCRIPT_CALLS(EmojiManager_C, &EmojiManager_C::ShowEmojiPanel, &EmojiManager_C::HideEmojiPanel,
             &EmojiManager_C::SendMessageToOpponent)

void EmojiManager_C::created() {
  if (!instance) instance = this;
}

void EmojiManager_C::ShowEmojiPanel(int state) {
  const bool is_drawer_open = state == DRAWER;
  if (is_drawer_open) EmojiManager_C2::show_own_pack(emojis);
  enojiButton->activate(state == BUTTON);
  slide_to(drawer, drawer->initial_position() + Vector2{is_drawer_open ? -drawer->size().x : 0, 0}, 0.25)
      .ease(Ease::out_cubic)
      .real_time();
}

void EmojiManager_C::SendMessageToOpponent(int emoji) {
  const EmojiMessage message{EmojiManager_M::emojiPackIndex, emoji};
  EmojiManager_M::SendEmojiToOpponent(message.text());
  HideEmojiPanel();
  EmojiManager_C2::instance->show_at_once(message, spot, false);
}

}  // namespace game
