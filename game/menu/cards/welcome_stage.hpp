// PlayerRecover: a stage for a character that has just joined the team or has recovered. Meanwhile the menu's canvas is
// off. Touches speed the animation up.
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
  Ref<SkinnedMesh> battingPlayer;      // wears the jersey, like the parts in `kit`
  std::vector<Ref<SkinnedMesh>> kit;
  Ref<Animator> anim;
  Ref<Node> playerRecoverEffects, playerUnlockEffects, player, floor, scene;
  Ref<Canvas> mainCanvas;
  Ref<Camera> camera;
  float cameraDuration = 1.1f, rotationDuration = 2, rotations = 2, unlockCharacterDuration = 1;
  Ref<Group> winnerMsgCg, characterNameCg;
  Ref<Picture> playerTeamLogo, rarityShine;
  Ref<Picture> comes;        // silhouette behind the shield
  Ref<Node> knock, appears;  // sparks of each knock, and the light in which the character appears
  Ref<Label> occasion;       // why the character comes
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
  bool is_playing() const { return scene && scene->shown(); }

  SCENE_CLASS(PlayerRecover)

 protected:
  void created() override { instance = this; }
  void update() override;
  void disabled() override;

 private:
  void prepare_stage(int character);
  void close_stage();  // called on every way out
  Sequence knock_sequence() const;
  void show_character();
  Tween zoom_in(float from, float to);
  void hurry();  // called for each touch
  Sequence animation_;
  rt::Daylight saved_daylight_;
};

}  // namespace game
