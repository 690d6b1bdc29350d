// PlayerRecover: the menu's stage for one man: who has just come to the team, or is fit again. While it plays, the
// menu's canvas is off; touches hurry it.
#pragma once
#include "engine/render/camera.hpp"
#include "engine/render/light.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {
class Animator;
}

namespace game {

class PlayerRecover : public Component {
 public:
  static Ref<PlayerRecover>& instance;
  std::vector<Ref<Node>> headObjects;  // by character id
  Ref<SkinnedMesh> battingPlayer;      // wears the jersey, like what is listed next
  std::vector<Ref<SkinnedMesh>> kit;
  Ref<Animator> anim;
  Ref<Node> playerRecoverEffects, playerUnlockEffects, player, floor, scene;
  Ref<Canvas> mainCanvas;
  Ref<Camera> camera;
  float cameraDuration = 1.1f, rotationDuration = 2, rotations = 2, unlockCharacterDuration = 1;
  Ref<Group> winnerMsgCg, characterNameCg;
  Ref<Picture> playerTeamLogo, rarityShine;
  Ref<Picture> comes;        // his silhouette behind the shield
  Ref<Node> knock, appears;  // sparks at each knock, and the light out of which he comes
  Ref<Label> characterName, characterRarity;
  bool backToCity = false;
  Vector3 cameraStartPos{0, 0.88f, -4.43f};
  int currentCharId = 0;

  void StartCharacterUnlockAnimation(int character);
  void DoPlayerRecoverAnimation(int character);
  void SetCharacterAppearance(int character);
  void SetHomeTeamColor();
  void FinishCharacterUnlock();
  void FinishAnimation();
  void ResetTimeScale() { time_scale(1); }
  bool playing() const { return scene && scene->shown(); }

  SCENE_CLASS(PlayerRecover)

 protected:
  void created() override { instance = this; }
  void update() override;
  void disabled() override;

 private:
  void begin(int character);
  void leave();  // every way out
  Sequence knocks() const;
  void show_him();
  Tween come_nearer(float from, float to);
  void hurry();  // at each touch
  Sequence moves_;
  rt::Daylight outside_;
};

}  // namespace game
