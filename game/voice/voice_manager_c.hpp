// The match's side of the talk between two players: takes the next step of a session whenever somebody asks for one,
// and shows how far it is. Other screens only hide `RosterListObj` when they need its place.
#pragma once
#include "engine/engine.hpp"

class VoiceManager_C : public Component {
 public:
  static inline Ref<VoiceManager_C>& Instance = initially();
  Ref<Node> RosterListObj;  // who takes part, with his controls

  SCENE_CLASS(VoiceManager_C)

 protected:
  void created() override { Instance = this; }
};
