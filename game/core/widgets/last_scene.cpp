#include "game/core/widgets/last_scene.hpp"

#include "engine/render/camera.hpp"

namespace game {

static Ref<LastScene>& instance = initially();

SCENE_FIELDS(LastScene)

void LastScene::created() { instance = this; }

void LastScene::hold(bool until_released) {
  if (!instance) return;
  instance->is_held_ = until_released;
  instance->show();
}
void LastScene::animate_part(const Ref<Node>& part) {
  if (!part || !instance || !instance->is_shown() || instance->animated_part_) return;
  instance->animated_part_ = copy(part, &instance->node());
  instance->animated_part_->position(part->position());
}
void LastScene::hide_unless_held() {
  if (instance && !instance->is_held_) instance->hide();
}
void LastScene::release() {
  if (instance) instance->force_hide();
}
void LastScene::refresh() {
  if (instance && instance->is_shown()) instance->show();
}

void LastScene::show() {
  const Vector2 size = screen_size();
  auto view = camera_texture(int(size.x), int(size.y));
  if (!capture_screen(view)) return hide();
  picture()->texture = view;
  picture()->node().activate(true);
  const double max_seconds = is_held_ ? 10 : 1.5;  // never wait forever for a scene that nothing hides
  after(max_seconds, {this, &LastScene::force_hide}, replace);
}
void LastScene::hide() {
  if (animated_part_) animated_part_->destroy();
  cancel({this, &LastScene::force_hide});
  picture()->texture = {};
  picture()->node().activate(false);
}

}  // namespace game
