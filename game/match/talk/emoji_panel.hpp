// EmojiManager_C2: the emoji button in a match, the panel that it opens, and the emojis on the screen.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/roster/emoji_data.hpp"

namespace game {

class EmojiEntry_C : public Component {  // an emoji that can be sent
 public:
  Ref<Picture> emojiImage;
  void UpdateUI(const std::string& picture) { emojiImage->picture = picture; }
  void OnClickEmoji(int emoji);
  SCENE_CLASS(EmojiEntry_C)
};

class Puppet;
class EmojiAnim_C : public Component {  // an emoji on the screen, for three seconds
 public:
  static constexpr double delayToDeactivateEmoji = 3;
  Ref<Puppet> anim;
  Ref<Node> userBg, opponentBg;  // each with its sender's name
  Ref<Label> his_name;           // the opponent's
  void DisplayAnimUI(bool from_opponent, const std::string& picture, const std::string& clip);
  void find_free_slot(const std::vector<Ref<EmojiAnim_C>>& others);  // the first stands at the edge
  void arrange_in_columns(float two_column_fraction);                // 1: two in each row; 0: all below each other
  SCENE_CLASS(EmojiAnim_C)

 private:
  Ref<Rect> visible_panel() const { return rect_of(opponentBg->active() ? opponentBg : userBg); }
  int place_ = 0;
  float column_width_ = 0;
  void remove_self() { node().parent()->destroy(); }
};

class EmojiManager_C2 : public Component {
 public:
  static Ref<EmojiManager_C2>& instance;
  static constexpr Vector2 emojiInstatiatePosition{-25, -434};  // position of the player's own emoji
  Ref<Node> emojiHolder;
  Ref<Rect> emojibutton;
  std::vector<Ref<EmojiEntry_C>> emojis;
  Template emojiPrefab;
  float delayToShowEmojiPanel = 4;

  void ShowEmoji();  // opens the panel
  void pressed() { ShowEmoji(); }
  void SendMessageToOpponent(int emoji);
  void ShowEmoji(int emoji, int pack, Vector2 spot, bool from_opponent, float delay);
  void show_at_once(const EmojiMessage& message, Vector2 spot, bool from_opponent);  // without delay
  static void show_own_pack(const std::vector<Ref<EmojiEntry_C>>& entries);
  void ShowEmojiPanel();  // closes the panel and shows the button again
  void HideEmojiPanel(bool panel, bool button);
  void SetStatusForEmoji(bool enabled);
  static void ShiftEmojiButtonUp() { shift(550); }
  static void ShiftEmojiButtonDown() { shift(200); }

  void open_for_innings();  // called at the start of an innings
  void close();             // hides the button and the panel until the next innings
  SCENE_CLASS(EmojiManager_C2)

 protected:
  void created() override { instance = this; }

 private:
  static void shift(float y);
  static bool may_show_button();
  Routine display(int emoji, int pack, Vector2 spot, bool from_opponent, float delay);
  bool is_closed_ = true;
};

class GivesWayToEmojis : public Component {  // hides parts of the interface that emojis cover only partly
 public:
  Ref<Group> small_field;
  std::vector<Ref<Group>> shown, panel;  // hidden while emojis are shown; hidden while the panel is open
  SCENE_CLASS(GivesWayToEmojis)

 protected:
  void update() override;
};

}  // namespace game
