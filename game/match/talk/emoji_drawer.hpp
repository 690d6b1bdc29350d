// Emojis in a drawer at the edge of the screen, instead of the panel of EmojiManager_C2. So far, only scripts can open
// it.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/match/talk/emoji_panel.hpp"

namespace game {

class EmojiManager_C : public Component {
 public:
  static Ref<EmojiManager_C>& instance;
  enum State { CLOSED, BUTTON, DRAWER };
  static constexpr Vector2 spot{-102, -328};  // position of the player's own emoji

  Ref<Node> enojiButton;
  Ref<Rect> drawer;
  std::vector<Ref<EmojiEntry_C>> emojis;

  void ShowEmojiPanel(int state);
  void HideEmojiPanel() { ShowEmojiPanel(CLOSED); }
  void SendMessageToOpponent(int emoji);
  SCENE_CLASS(EmojiManager_C)

 protected:
  void created() override;
};

}  // namespace game
