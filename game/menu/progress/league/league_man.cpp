#include "game/menu/progress/league/league_man.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/tween/tween.hpp"
#include "game/core/people/man_on_stage.hpp"
#include "game/menu/progress/league/krt.hpp"

namespace game {

SCENE_FIELDS(LeagueMan)

constexpr float fineness = 1.5f;  // the figure is shown larger than others

void LeagueMan::come(int character, const std::string& team) {
  constexpr std::array shirts{0, 1, 8, 15, 16, 12, 3, 2, 17, 7};  // the shirt nearest to each team's colours
  if (stage_ && who_ == character) return;
  leave();
  who_ = character;
  const auto picture = node().get<Picture>();
  stage_ =
      bring_on_stage(picture, {0, -1000, 0}, {character, shirts.at(std::size_t(KRT::team(team).index)), 0}, fineness);
  look_at_him();
  stage_->find("Batsman/Bat")->activate(false);  // it would reach out of the frame
  act_on(stage_, "Nods", true);
  fade_to(picture, 1, 0.3).real_time();
  start(passes_the_time());
}

void LeagueMan::look_at_him() {  // as large as the picture allows
  // Metres; headroom is a fraction of the picture.
  constexpr float knees = 0.62f, body_height = 2.05f, away = 7, headroom = 0.28f;
  size_ = node().get<Rect>()->size();
  const float high = size_.y;
  const float metre = std::min(high * (1 - headroom) / (body_height - knees), 640.f);  // units in a metre
  const auto eye = stage_->find("Eye");
  eye->get<Camera>()->fov = 2 * std::atan(high / metre / 2 / away) * 180 / std::numbers::pi_v<float>;
  eye->local.position = {0, knees + high / metre / 2, away};
}

void LeagueMan::late_update() {
  if (!stage_ || node().get<Rect>()->size() == size_) return;
  give_size(node().get<Picture>(), stage_, fineness);
  look_at_him();
}

Routine LeagueMan::passes_the_time() {
  constexpr std::array acts{"bowls", "wins 1"};  // gestures that stay inside the frame
  for (std::size_t turn = 0;; ++turn) {
    co_await seconds(5);
    act_on(stage_, acts[turn % acts.size()]);
  }
}

void LeagueMan::leave() {
  stop_routines();
  // Deactivated at once, because the next figure stands in the same place.
  if (stage_) stage_->activate(false), stage_->destroy();
  stage_ = {};
  node().get<Picture>()->texture = {};
}

}  // namespace game
