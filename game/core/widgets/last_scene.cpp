#include "game/core/widgets/last_scene.hpp"

#include "engine/render/camera.hpp"

namespace game {

static Ref<LastScene>& instance = initially();

SCENE_FIELDS(LastScene)

void LastScene::created() { instance = this; }

void LastScene::stays(bool until_it_goes) {
  if (!instance) return;
  instance->waits_ = until_it_goes;
  instance->show();
}
void LastScene::moves_on(const Ref<Node>& part) {
  if (!part || !instance || !instance->showing() || instance->moving_) return;
  instance->moving_ = copy(part, &instance->node());
  instance->moving_->position(part->position());
}
void LastScene::gives_way() {
  if (instance && !instance->waits_) instance->hide();
}
void LastScene::goes() {
  if (instance) instance->passes_no_more();
}
void LastScene::is_uncovered() {
  if (instance && instance->showing()) instance->show();
}

void LastScene::show() {
  const Vector2 size = screen_size();
  auto seen = camera_texture(int(size.x), int(size.y));
  if (!keep_what_is_seen(seen)) return hide();
  picture()->texture = seen;
  picture()->node().activate(true);
  const double patience = waits_ ? 10 : 1.5;  // never wait forever for a scene that nothing hides
  after(patience, {this, &LastScene::passes_no_more}, replace);
}
void LastScene::hide() {
  if (moving_) moving_->destroy();
  cancel({this, &LastScene::passes_no_more});
  picture()->texture = {};
  picture()->node().activate(false);
}

}  // namespace game
