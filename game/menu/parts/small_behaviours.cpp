#include "game/menu/parts/small_behaviours.hpp"

#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/menu/home/navigation_manager.hpp"

namespace game {

static constexpr float folded_width = 170, unfolded_width = 540;  // widths of the price plate, in units

SCENE_FIELDS(PalvButtonTween, width, height, zValue, duration)
SCENE_FIELDS(MatchPrice, price, why)
SCENE_FIELDS(PalvCanvasHandler)
SCENE_FIELDS(Autorotate, rotationSpeed, localSpace)
SCENE_FIELDS(BgPatternScroll, scrollSpeedX, scrollSpeedY, multiplier)
SCENE_FIELDS(DisableUI, &DisableUI::ToggleHighping, &DisableUI::ToggleLowDownload, &DisableUI::DisableObj,
             &DisableUI::DisableParentObj)

void PalvButtonTween::created() {
  thisButton = node().get<Button>();
  if (thisButton) thisButton->clicked += {this, &PalvButtonTween::OnClick};
}
void PalvButtonTween::OnClick() {
  thisButton->usable = false;
  punch_scale(&node(), {width, height, zValue}, duration, 10, 1).real_time().then([button = thisButton] {
    if (button) button->usable = true;
  });
}

int& MatchPrice::last_seen_price_ = each_session(0);
void MatchPrice::enabled() {
  why->node().activate(false);
  rect_of(&node())->size({folded_width, rect_of(&node())->size().y});
}
void MatchPrice::update() {
  const int current = PlayerDataInfo::GetCurrentTeamElixir(), previous = std::exchange(last_seen_price_, current);
  price->text = std::to_string(current);
  if (previous && current > previous) start(explain_rise());
}
Routine MatchPrice::explain_rise() {
  const Ref<Rect> plate = rect_of(&node());
  const float height = plate->size().y;
  co_await real_seconds(0.8);  // until the dashboard's entrance animation is over
  punch_scale(&price->node(), {0.4f, 0.4f, 0}, 0.4, 3, 0.6f).real_time();
  why->node().activate(true);
  resize_to(plate, {unfolded_width, height}, 0.3).ease(Ease::out_cubic).real_time();
  co_await real_seconds(4);
  resize_to(plate, {folded_width, height}, 0.25).ease(Ease::in_cubic).real_time();
  co_await real_seconds(0.25);
  why->node().activate(false);
}

void PalvCanvasHandler::enabled() {
  if (auto canvas = node().get<Canvas>()) canvas->enable(true);
}
void PalvCanvasHandler::disabled() {
  if (auto canvas = node().get<Canvas>(); canvas && !node().active()) canvas->enable(false);
}

void Autorotate::update() {
  const auto step = Quaternion::from_euler(rotationSpeed * float(now().delta));
  if (localSpace) node().local.rotation = node().local.rotation * step;
  else node().rotation(node().rotation() * step);
}

void BgPatternScroll::started() {
  rend = node().get<MeshRenderer>();
  started_at_ = now().game;
  multiplier = 1;
}
void BgPatternScroll::update() {
  const float time = float(now().game - started_at_) * multiplier;
  rend->own_material().offset = {time * scrollSpeedX, time * scrollSpeedY};
}

SCENE_FIELDS(ClosesPopUp, pop_up, &ClosesPopUp::close)
void ClosesPopUp::close() { close_pop_up(pop_up); }

void DisableUI::DisableObj() {
  if (NavigationManager::instance) NavigationManager::instance->GoToDashboard();
}

SCENE_FIELDS(BoxBlur, Iterations, DownRes)

void BoxBlur::activateBoxBlur(int iterations, int downRes) {
  Iterations = iterations;
  DownRes = downRes;
  if (!blur_) blur_ = node().add<Blur>();
  blur_->passes = iterations;
  blur_->enable(true);
}
void BoxBlur::deactivateBoxBlur() {
  if (blur_) blur_->enable(false);
}

}  // namespace game
