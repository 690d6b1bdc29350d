// The pause between two overs, and the choice of players that follows it.
#pragma once
#include "engine/engine.hpp"

namespace game {

class InningsManager_M;
class OverChange_C;

class OverChange_M : public Component {
 public:
  Ref<InningsManager_M> inningsManagerM;  // promised: never read
  Ref<OverChange_C> overChange_C;

  void Init(Ref<OverChange_C> view, Ref<InningsManager_M> innings);
  void ShowOverChangeScreen();
  void StartNewOver();
  void call_off();

  SCENE_CLASS(OverChange_M)
};

}  // namespace game
