// A character's card that shows how many matches the character can play before a rest.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class ProgressBar_C;

class CharCardGeneric_C : public Component {
 public:
  Ref<Node> cardCountHolder, lock, endless;
  Ref<ProgressBar_C> progressBar;
  Ref<Picture> charImage, role, cardBg;
  Ref<Label> lblCardCount, nameText;

  // `before_match`: shows the count before the match. Resting characters show no count.
  void UpdateCardView(int character, bool showBar, bool unlocked, bool before_match = false, bool inRecovery = false);
  int GetCharId() const { return charId; }
  SCENE_CLASS(CharCardGeneric_C)

 private:
  int charId = 0;
};

class CharCardRecovery_C : public Component {  // the card of a character in care
 public:
  static Ref<CharCardRecovery_C>& instance;
  SCENE_CLASS(CharCardRecovery_C)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
