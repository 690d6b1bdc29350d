#include "game/pitch/stadium/match_light.hpp"

#include <cmath>

#include "game/core/graphics.hpp"
#include "game/core/people/close_up_stage.hpp"
#include "game/pitch/stadium/cut_scene_camera_controller.hpp"

namespace game {

namespace Palvenor {
Ref<DevarurAduLightingController>& DevarurAduLightingController::instance = initially();

SCENE_FIELDS(DevarurAduLightingController, handsCastingShadows, bodiesCastingShadows, headsCastingShadows,
             shoesCastingShadows, helmetCapsCastingShadows, batsCastingShadows, stumpsCastingShadows,
             stumpsReceivingShadows, turfReceivingShadows, materialsForDiffuseX_TextureColor,
             materialsForDiffuse_UnlitTexture, materialsForBumpedDiffuse_UnlitTexture)

// Fills empty lists of renderers and materials: with all figures of the scene, and the usual materials for each shader.
void DevarurAduLightingController::find_missing_renderers() {
  if (headsCastingShadows.empty())
    for (auto& part : find_all<SkinnedMesh>()) {
      const std::string& name = part->node().name;
      if (name == "head") headsCastingShadows.push_back(part);
      else if (name == "hands") handsCastingShadows.push_back(part);
      else if (name == "body") bodiesCastingShadows.push_back(part);
      else if (name == "shoes") shoesCastingShadows.push_back(part);
    }
  auto materials = [](std::string_view name, int count) {
    std::vector<MaterialPtr> all;
    for (int i = 0; i < count; ++i)
      all.push_back(material(std::string(name) + (count > 9 && i < 10 ? "0" : "") + std::to_string(i)));
    return all;
  };
  if (materialsForDiffuse_UnlitTexture.empty()) materialsForDiffuse_UnlitTexture = materials("head_", 80);
  if (materialsForDiffuseX_TextureColor.empty()) materialsForDiffuseX_TextureColor = materials("hands_", 4);
}

void DevarurAduLightingController::started() {
  find_missing_renderers();
  SetSceneLightingSettings();
  node().position(lightPos);
  node().euler(lightRotation);
  graphicsSettingsValue = graphics_quality();
  if (graphicsSettingsValue == 0) EnableLighting();
  else DisableLighting();
}

// With a fixed sun, figures in close-ups would often show their shaded side. So at each cut the sun moves behind the
// camera. Between cuts the shadows don't move, unless the camera circles round a figure.
void DevarurAduLightingController::late_update() {
  const auto& cameras = CutSceneCameraController::instance;
  if (!directionalLight || !cameras) return;
  float& sun_turn = directionalLight->yaw_offset;
  if (is_any_stage_visible()) {
    last_camera_ = {};
    sun_turn = 0;  // the next frame counts as a cut
    return;
  }
  const Ref<Camera> camera = cameras->cutSceneCamera->is_enabled() ? cameras->cutSceneCamera : cameras->mainCamera;
  if (!camera->is_enabled()) return;
  const Vector3 position = camera->node().position(), forward = camera->node().forward();
  // A cut: more than these metres in a frame, or an angle with a smaller cosine.
  constexpr float max_move = 2.5f, min_cosine = 0.9f;
  const bool cut = camera != last_camera_ || distance(position, last_position_) > max_move ||
                   dot(forward, last_forward_) < min_cosine;
  last_camera_ = camera;
  last_position_ = position;
  last_forward_ = forward;
  constexpr float shoulder_angle = 21.3f, max_fixed_sun_angle = 30, max_circling_angle = 45;
  const auto angle_from = [&](float sun) {
    return std::remainder(arc_tangent(forward.x, forward.z) - shoulder_angle - sun, 360.f);
  };
  const float fixed_sun_angle = angle_from(lightRotation.y), sun_angle = angle_from(lightRotation.y + sun_turn);
  if (cut) sun_turn = std::abs(fixed_sun_angle) > max_fixed_sun_angle ? fixed_sun_angle : 0;
  else if (std::abs(sun_angle) > max_circling_angle)
    sun_turn += sun_angle - std::copysign(max_circling_angle, sun_angle);
}

void DevarurAduLightingController::SetSceneLightingSettings() {
  set_ambient_light({181 / 255.f, 192 / 255.f, 212 / 255.f, 1});
}

void DevarurAduLightingController::EnableLighting() {
  AddLight_Setting1();
  EnableShadowInQualitySettings();
  SetMeshCastShadowSetting(true);
  SetMeshReceiveShadowSetting(true);
  ChangeMaterial(true);
}

void DevarurAduLightingController::DisableLighting() {
  RemoveLight();
  DisableShadowInQualitySettings();
  SetMeshCastShadowSetting(false);
  SetMeshReceiveShadowSetting(false);
  ChangeMaterial(false);
}

void DevarurAduLightingController::AddLight_Setting1() {
  directionalLight = node().add<Light>();
  directionalLight->intensity = 0.36f;
}

void DevarurAduLightingController::RemoveLight() {
  if (auto light = node().get<Light>()) light->remove();
}

void DevarurAduLightingController::EnableShadowInQualitySettings() {
  shadows_allowed = true;
  shadow_distance = 70;
}

void DevarurAduLightingController::DisableShadowInQualitySettings() { shadows_allowed = false; }

void DevarurAduLightingController::SetMeshCastShadowSetting(bool casts) {
  for (std::size_t i = 0; i < headsCastingShadows.size(); ++i)
    for (auto* list : {&handsCastingShadows, &bodiesCastingShadows, &headsCastingShadows, &shoesCastingShadows})
      list->at(i)->casts_shadows = casts;
  for (auto* list : {&batsCastingShadows, &stumpsCastingShadows})
    for (auto& renderer : *list) renderer->casts_shadows = casts;
  for (auto& turf : turfReceivingShadows) turf->casts_shadows = false;
}

void DevarurAduLightingController::SetMeshReceiveShadowSetting(bool receives) {
  for (auto* list : {&stumpsReceivingShadows, &turfReceivingShadows})
    for (auto& renderer : *list) renderer->receives_shadows = receives;
}

void DevarurAduLightingController::ChangeMaterial(bool lit) {
  for (auto& m : materialsForDiffuseX_TextureColor) m->set_shader(lit ? "Mobile/DiffuseX" : "Unlit/Texture_color");
  for (auto& m : materialsForDiffuse_UnlitTexture) m->set_shader(lit ? "Mobile/Diffuse" : "Unlit/Texture");
  for (auto& m : materialsForBumpedDiffuse_UnlitTexture) m->set_shader(lit ? "Mobile/Bumped Diffuse" : "Unlit/Texture");
}

}  // namespace Palvenor

}  // namespace game
