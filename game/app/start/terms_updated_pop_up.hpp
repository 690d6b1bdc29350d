// The terms, as long as the player hasn't accepted them.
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
