// The pop-up with the terms, for players who haven't accepted them yet.
#pragma once
#include "engine/engine.hpp"

namespace game {

class TermsUpdatedPopUp : public Component {
 public:
  void OnAccept();
  void OnClickPrivacyPolicy();
  SCENE_CLASS(TermsUpdatedPopUp)
};

}  // namespace game
