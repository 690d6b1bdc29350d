/*
 * Plays a transition by scaling strips towards startValue or endValue, with one stored sequence
 * for each direction. Each direction kills the other's sequence before it starts its own, so that
 * they don't pull the same strips two ways. The panels are activated before the strips scale to
 * startValue, and deactivated only after they have scaled to endValue.
 */
#include "game/ui/screen_transition_c.hpp"

#include "game/core/palv_sound_manager.hpp"
#include "game/social/emoji_manager_c2.hpp"

SCENE_FIELDS(ScreenTransition_C, panels, PanelRects, waitingForopponenttext, startValue, endValue, tweenDuration,
             tweenDelay)

void ScreenTransition_C::created() {
  instance = this;
  if (waitingForopponenttext) waitingForopponenttext->activate(true);
}

Sequence ScreenTransition_C::scale_strips(float to) {
  auto all = sequence();
  for (std::size_t i = 0; i < PanelRects.size(); ++i) {
    auto strip = &PanelRects[i]->node();
    // Only the first strip, and only towards startValue, scales on all axes; otherwise just y
    // changes.
    bool whole = i == 0 && to == startValue;
    // The first strip is placed at 0 and all later ones together at tweenDelay; the delay doesn't
    // add up from strip to strip.
    all.at(i ? tweenDelay : 0, scale_to(strip, {to, to, to}, tweenDuration, whole ? all_axes : y_axis));
  }
  all.real_time();
  return all;
}

void ScreenTransition_C::OpenScreenTransition() {
  play_sound(PalvSoundManager::SCREEN_TRANSITION);
  // Holds the run that CloseScreenTransition started, whose last step would deactivate the panels
  // activated next.
  openSequence.kill();
  for (auto& panel : panels) panel->activate(true);
  closeSequence = scale_strips(startValue);
  isScreenTransitionOff = false;
  OnscreenReady(false);
}
void ScreenTransition_C::CloseScreenTransition() {
  closeSequence.kill();
  openSequence = scale_strips(endValue).call([this] {
    for (auto& panel : panels) panel->activate(false);
  });
  EmojiManager_C2::ShiftEmojiButtonDown();
  OnscreenReady(true);
}
