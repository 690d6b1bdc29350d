#include "game/match/screens/selection_panel.hpp"

#include "engine/audio/audio.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/sounds.hpp"
#include "game/match/flow/innings_manager_m.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/screens/innings_manager_c.hpp"
#include "game/match/screens/player_selection_c.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

void SelectionPanel::StartTimer(bool is_audible) {
  if (timerImage) timerImage->fill = 1;
  startTime = PalvenorConfig::PLAYER_SELECTION_WAIT_TIME + 1;
  is_hurrying_ = false;
  if (const auto skip_hint = panel()->node().find("GoesOn")) skip_hint->activate(!the_match().opponent_is_person());
  if (is_audible) play_sound(PalvSoundManager::SELECTION_COUNTDOWN);
  DecreaseTimer();
  every(1, {this, &SelectionPanel::DecreaseTimer}, 1);
}

void SelectionPanel::hurry() {
  if (the_match().opponent_is_person() || std::exchange(is_hurrying_, true)) return;
  if (auto& sounds = PalvSoundManager::instance) audio::stop({sounds->soundHolder->selectionCountDown});
  every(0.25, {this, &SelectionPanel::DecreaseTimer}, 0.25);
}

void SelectionPanel::DecreaseTimer() {
  if (timerImage) timerImage->fill = (startTime - 1) / 10;
  startTime -= 1;
  if (timerText) timerText->text = decimal(startTime);
  if (startTime > 0) return;
  cancel({this, &SelectionPanel::DecreaseTimer});
  PopDownFadeOutUI();
  after(0.5, {this, &SelectionPanel::finish_countdown});
}
void SelectionPanel::show_match_display(bool shown) {
  const auto& innings = InningsManager_M::instance;
  if (innings && innings->inningsManager_C) innings->inningsManager_C->disableEnableInGameUiWhileReview(shown);
}
void SelectionPanel::finish_countdown() {
  PlayerSelection_C& selection = *DevarurAduStarter::instance->playerSelection;
  selection.SetDefaultInputForPlayerSelection();
  selection.CloseUI();
}

void SelectionPanel::PopInFadeInUI() { sequence().add(fade_to(bgImage, 1, 0.25)).add(slide_to(panel(), {0, 0}, 0.25)); }
void SelectionPanel::PopDownFadeOutUI() {
  sequence().add(slide_to(panel(), panel()->initial_position(), 0.25)).add(fade_to(bgImage, 0, 0.25));
}
void SelectionPanel::hide_at_once() {
  cancel_calls(this);
  kill_tweens(panel());
  kill_tweens(bgImage);
  panel()->at(panel()->initial_position());
  bgImage->alpha = 0;
}

}  // namespace game
