// A name plate over a player's head.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class PlayerInfoHolder_C : public Component {
 public:
  Ref<Picture> countryLogo, profileImageForFb;
  Ref<Node> ProfileHolderForFb, pin1, pin2;
  Ref<Label> playerName;

  void UpdateNameUI(const std::string& flag, const std::string& name, const TexturePtr& profilePicture);
  void NormalPinPointer();
  void ShowFakePinPointer();

  SCENE_CLASS(PlayerInfoHolder_C)

 private:
  void fit_plate();
};

}  // namespace game
