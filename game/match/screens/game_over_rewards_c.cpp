#include "game/match/screens/game_over_rewards_c.hpp"

#include "game/match/screens/game_over_c.hpp"

SCENE_FIELDS(GameOverRewards_C, ContinueObject, &GameOverRewards_C::OnClickContinueButton)

void GameOverRewards_C::ShowUI(bool won) {
  hasWon = won;
  ResetAllUi();
  node().activate(true);
  ShowContinueButtonDirectlyInTutorial();
}
Task<> GameOverRewards_C::HideUI() {
  Ref<GameOverRewards_C> self = this;
  co_await delay(1ms);
  if (!self) co_return;
  node().activate(false);
  ResetAllUi();
}
void GameOverRewards_C::ResetButtons() {
  kill_tweens(Ref<Object>(ContinueObject));
  ContinueObject->at(ContinueObject->home());
  ContinueObject->node().activate(false);
}
void GameOverRewards_C::ShowContinueButtonDirectlyInTutorial() {
  EnableContinueButton();
  slide_y(ContinueObject, 0, 1).ease(Ease::in_out_back);
}
void GameOverRewards_C::EnableContinueButton() { ContinueObject->node().activate(true); }
float GameOverRewards_C::GetTweenDuration(std::int64_t difference) {
  return std::clamp(float(difference / 500) * 0.75f, 0.75f, 3.f);
}
void GameOverRewards_C::OnClickContinueButton() {
  if (GameOver_C::instance) GameOver_C::instance->OnContinue();
}
