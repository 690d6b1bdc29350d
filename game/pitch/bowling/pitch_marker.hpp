// BpDetector: the marker that selects the pitch point with the card input. It moves over a grid of zones, one for each
// pitch point. Over a forbidden zone it turns red, and a green copy stays at the last valid point.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/render.hpp"

namespace game {

class Bowling_C;

class BpDetector : public Component {
 public:
  Ref<Volume> volume;
  Ref<MeshRenderer> bowlerCursorMaterial;
  bool canDetectBounce = false, userInputReceived = false;
  Vector3 startPosition{0, 0.01f, 7}, currentPos, prevPos;
  Ref<BpDetector> duplicateInstance;
  Ref<Bowling_C> bowling_C;

  void Init(Ref<Bowling_C> view);
  void GetReadyForBpSelection();
  void PrepareForBpSelection(bool status);
  void ResetToStartPosition() { node().position(startPosition); }
  void SetPosition(Vector3 point);
  void HandleBpDetectorOnCardRelease();
  void SendSelectedBouncePoint(const std::string& pitchPoint);
  void HideBpOnBattingClient();

  // ---- promised: the game itself calls none of these
  Vector3 GetPosition() const { return currentPos; }

  SCENE_CLASS(BpDetector)

 protected:
  void enabled() override;

 private:
  void color(Color color) {
    if (bowlerCursorMaterial) bowlerCursorMaterial->own_material().color = color;
  }
  void OnTriggerEnter(Volume& zone);
  void EventBall2AnimationAtContactFrame();
};

}  // namespace game
