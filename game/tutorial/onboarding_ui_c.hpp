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
  void started() override { show_sentences(0, false); }

 private:
  void show_sentences(int first_sentence, bool has_delay);
  Routine type_sentences(int first_sentence, bool has_delay);
  bool is_last_sentence() const { return currentSentenceIndex + 1 >= int(sentences.size()); }

  int currentSentenceIndex = 0;
  bool is_fully_shown = false;  // by a tap
  Ref<RunningRoutine> typing_;
};

}  // namespace game
