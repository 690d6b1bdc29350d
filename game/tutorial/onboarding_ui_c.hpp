// Shows sentences one after the other, letter by letter, each with a picture. A tap shows the whole sentence, the next
// tap continues.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/touch.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class OnboardingUI_C : public Component, public Touchable {
 public:
  Ref<Label> instructiveText;
  Ref<Picture> emojiImage;
  std::vector<std::string> sentences, emojiSprites;  // one picture for each sentence
  float typingSpeedInSec = 0.03f, waitBetweenDialogueInSec = 2;

  bool touch_down(const Touch&) override;

  SCENE_CLASS(OnboardingUI_C)

 protected:
  void started() override { say(0, false); }

 private:
  void say(int first, bool after_a_while);
  Routine type(int first, bool after_a_while);
  bool last() const { return currentSentenceIndex + 1 >= int(sentences.size()); }

  int currentSentenceIndex = 0;
  bool shown_at_once = false;  // by a tap
  Ref<Running> typing_;
};

}  // namespace game
