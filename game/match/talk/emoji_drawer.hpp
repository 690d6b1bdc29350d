// Emojis in a drawer at the screen's edge, in place of the panel of EmojiManager_C2. No screen opens it yet; a script
// can.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/match/talk/emoji_panel.hpp"

namespace game {

class EmojiManager_C : public Component {
 public:
  static Ref<EmojiManager_C>& instance;
  enum State { CLOSED, BUTTON, DRAWER };
  static constexpr Vector2 spot{-102, -328};  // of the player's own emoji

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
