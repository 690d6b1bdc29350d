// DevarurAduLightingController: the light of the match scene: a sun with shadows or flat light, depending on the
// player's graphics setting.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/camera.hpp"
#include "engine/render/light.hpp"
#include "engine/render/mesh_renderer.hpp"

namespace game {

namespace Palvenor {

class DevarurAduLightingController : public Component {
 public:
  static Ref<DevarurAduLightingController>& instance;

  std::vector<Ref<SkinnedMesh>> handsCastingShadows, bodiesCastingShadows, headsCastingShadows, shoesCastingShadows,
      helmetCapsCastingShadows;
  std::vector<Ref<MeshRenderer>> batsCastingShadows, stumpsCastingShadows, stumpsReceivingShadows, turfReceivingShadows;
  std::vector<MaterialPtr> materialsForDiffuseX_TextureColor, materialsForDiffuse_UnlitTexture,
      materialsForBumpedDiffuse_UnlitTexture;
  int graphicsSettingsValue = 0;
  Ref<Light> directionalLight;
  Vector3 lightPos{0, 2.085f, 0}, lightRotation{27.98f, 158.66f, 145.75f};

  void SetSceneLightingSettings();
  void EnableLighting();
  void DisableLighting();
  void AddLight_Setting1();
  void RemoveLight();
  void EnableShadowInQualitySettings();
  void DisableShadowInQualitySettings();
  void SetMeshCastShadowSetting(bool casts);
  void SetMeshReceiveShadowSetting(bool receives);
  void ChangeMaterial(bool lit);

  SCENE_CLASS(DevarurAduLightingController)

 protected:
  void created() override { instance = this; }
  void started() override;
  void late_update() override;

 private:
  void find_missing_renderers();
  Ref<Camera> last_camera_;
  Vector3 last_position_, last_forward_;
};

}  // namespace Palvenor

using Palvenor::DevarurAduLightingController;

}  // namespace game
