// Four small pop-ups of the menu.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/preference.hpp"

namespace game {

class Intro_C : public Component {  // three pages, shown once
 public:
  static inline const DevicePreference<int> was_seen{"WAS_INTRO_SEEN"};
  std::vector<Ref<Node>> panels;
  Ref<Scroll> scrollRect;
  Ref<Label> buttonText;
  int currentPanelIndex = 0;
  void GoToNextPanel();
  SCENE_CLASS(Intro_C)

 protected:
  void started() override { scrollRect->position({0, 0}); }
};

class PatchNotes_C : public Component {  // news of this version, and links to the players' groups
 public:
  Ref<Label> versionNumber;
  Ref<Scroll> ScrollRect;
  void ClosePatchNotes();
  void OnJoinCommunityButtonClick() { ReferToFacebookGroup(); }
  void ReferToFacebookGroup();
  void ReferToWhatsAppGroup();
  SCENE_CLASS(PatchNotes_C)

 protected:
  void started() override;
};

class Credits_C : public Component {
 public:
  void DestroyCredits();
  SCENE_CLASS(Credits_C)
};

class ExitPanel_C : public Component {  // asks whether to quit the game
 public:
  static Ref<ExitPanel_C>& instance;
  void CloseGame();
  void CloseExitPopupPanel();
  static void EventAppQuitOpen();
  SCENE_CLASS(ExitPanel_C)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
