// BpcDeactivator: excludes pitch points from the card input, with a group of zones for each type of delivery and
// release point.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/volume.hpp"
#include "game/pitch/context/innings_game_state.hpp"

namespace game {

// The pitch points as zones that the marker can enter, and the groups of forbidden zones. Only created for the card
// input.
class PitchZones : public Component {
 public:
  Ref<Node> deactivators;
  SCENE_CLASS(PitchZones)

 protected:
  void created() override;

 private:
  void lay_out_pitch_points();
  void lay_out_forbidden(int typeIndex, int releasePoint);
};

class BpcDeactivator : public Component {  // one group; its first two children are the zones
 public:
  SCENE_CLASS(BpcDeactivator)

 protected:
  void enabled() override;

 private:
  void OnTriggerEnter(Volume& zone);
};

class BpcDeactivator_M : public InningsGameState {
 public:
  static Ref<BpcDeactivator_M>& instance;
  int index = 0;                                     // of the group that was enabled last
  std::vector<Ref<BpcDeactivator>> bpcDeactivators;  // index: release point + 4 x type index
  Ref<Node> bpDeactivatedObjectParent;               // parent of the copies that mark the forbidden area

  void AssignObjects();
  void EnableCorrectDeactivator(int typeIndex, int releasePoint);
  void CreateDuplicateInstanceOfSelecetdDTRP();
  void DisableDeactivator();
  void RemoveInstantiatedObjectFromParent();

  SCENE_CLASS(BpcDeactivator_M)

 protected:
  void created() override { instance = this; }
  void started() override { AssignObjects(); }
  void enabled() override;

 private:
  void EventReceivedBothReadyDelivery();
  void EventBowlerAnimationAtReleaseFrame() { RemoveInstantiatedObjectFromParent(); }
  void mirror_for_left_hander();
};

}  // namespace game
