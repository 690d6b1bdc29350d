// DevarurAduUIController: the root of the match interface. It is a child of the menu's canvas and hands its parts to
// the match scene.
#pragma once
#include "game/match/screens/match_interface_bridge.hpp"

namespace game {

class DevarurAduUIController : public Component {
 public:
  static Ref<DevarurAduUIController>& instance;
  MatchInterface parts;

  void SetUIReferences() { MainMenuToDevarurAduStaticUIBridge::SetUIVaraiableReferences(parts); }

  void fields(Fields& bind) override;

  // ---- promised: the game itself calls none of these
  Node& GetTransform() { return node(); }

 protected:
  void created() override { instance = this; }

 private:
  static const bool in_scenes_;
};

}  // namespace game
