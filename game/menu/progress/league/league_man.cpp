#include "game/menu/progress/league/league_man.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/tween/tween.hpp"
#include "game/core/people/close_up_stage.hpp"
#include "game/menu/progress/league/krt.hpp"

namespace game {

SCENE_FIELDS(LeagueMan)

constexpr float resolution_scale = 1.5f;  // the figure is shown larger than others

void LeagueMan::show_character(int character, const std::string& team) {
  constexpr std::array shirts{0, 1, 8, 15, 16, 12, 3, 2, 17, 7};  // the shirt nearest to each team's colours
  if (stage_ && character_ == character) return;
  remove_figure();
  character_ = character;
  const auto picture = node().get<Picture>();
  stage_ = create_figure_stage(picture, {0, -1000, 0}, {character, shirts.at(std::size_t(KRT::team(team).index)), 0},
                               resolution_scale);
  update_camera();
  stage_->find("Batsman/Bat")->activate(false);  // it would reach out of the frame
  play_on_stage(stage_, "Nods", true);
  fade_to(picture, 1, 0.3).real_time();
  start(play_gestures());
}

void LeagueMan::update_camera() {  // as large as the picture allows
  // Metres; headroom is a fraction of the picture.
  constexpr float knee_height = 0.62f, body_height = 2.05f, camera_distance = 7, headroom = 0.28f;
  picture_size_ = node().get<Rect>()->size();
  const float height = picture_size_.y;
  const float units_per_metre = std::min(height * (1 - headroom) / (body_height - knee_height), 640.f);
  const auto camera = stage_->find("Eye");
  camera->get<Camera>()->fov =
      2 * std::atan(height / units_per_metre / 2 / camera_distance) * 180 / std::numbers::pi_v<float>;
  camera->local.position = {0, knee_height + height / units_per_metre / 2, camera_distance};
}

void LeagueMan::late_update() {
  if (!stage_ || node().get<Rect>()->size() == picture_size_) return;
  resize_stage_picture(node().get<Picture>(), stage_, resolution_scale);
  update_camera();
}

Routine LeagueMan::play_gestures() {
  constexpr std::array gestures{"bowls", "wins 1"};  // gestures that stay inside the frame
  for (std::size_t count = 0;; ++count) {
    co_await seconds(5);
    play_on_stage(stage_, gestures[count % gestures.size()]);
  }
}

void LeagueMan::remove_figure() {
  stop_routines();
  // Deactivated at once, because the next figure stands in the same place.
  if (stage_) {
    stage_->activate(false);
    stage_->destroy();
  }
  stage_ = {};
  node().get<Picture>()->texture = {};
}

}  // namespace game
