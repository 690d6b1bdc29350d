#include "game/onboarding/sim/onboarding_sector_highlighter.hpp"

#include "game/core/palv_event_handler.hpp"
#include "game/onboarding/sim/lesson.hpp"
#include "game/onboarding/sim/onboarding_game_logic.hpp"

SCENE_FIELDS_OF(OnboardingSectorHighlighter, SectorHighlighter, lines, sevenSectorTex, tenSectorTex)

static const std::vector<int>& timing_sectors() {  // of the ball that hangs, and of the next ones
  static const std::vector<int> timmingIntroSectors[]{{0, 1, 2, 3, 4}, {3, 4, 5, 6, 7}};
  return timmingIntroSectors[std::min(1, OnboardingGameLogic::pTimmingIntroSuccessCount())];
}

void OnboardingSectorHighlighter::enabled() {
  SectorHighlighter::enabled();
  using Self = OnboardingSectorHighlighter;
  auto hear = [](EventID id, const Palvenor::EventSystem::Callback& call) {
    PalvEventHandler::while_enabled(id, call);
  };
  hear(ONBOARDING_EVENT_READY_DELIVERY, {this, &Self::EventReadyDelivery});
  hear(ONBOARDING_EVENT_ON_BALL2_SPEED_ZERO, {this, &Self::EventOnBall2SpeedZero});
  hear(ONBOARDING_EVENT_ON_CORRECT_TIMMING_INTRO_INPUT, {this, &Self::EventOnCorrectTimmingIntroInput});
}

void OnboardingSectorHighlighter::draw_lines(const std::string& look, float size) {
  lines->material = material(look);
  lines->node().activate(true);
  node().local.scale = {size, 1, size};
}

// ---- the timing intro

void OnboardingSectorHighlighter::show_timing_sectors() {
  hide_all();
  for (int sector : timing_sectors()) show(sector, right);
}

void OnboardingSectorHighlighter::EventReadyDelivery() {
  hide_all();
  lines->node().activate(false);
  if (timing_intro()) {
    draw_lines(tenSectorTex, 1);
    show_timing_sectors();
  } else if (lesson_level() > 1 && lesson_mode() == LessonMode::batting) {
    draw_lines(tenSectorTex, 0.8f);  // a reminder: the ball is what he looks at now
  }
}

void OnboardingSectorHighlighter::EventOnBall2SpeedZero() {
  for (int sector : timing_sectors()) {
    show(sector, right);
    auto shown = GetSectorObject(sector);
    auto alpha = [shown](float value) { shown->own_material().color.a = value; };
    count_to(shown, 1, 0.3f, 0.5, alpha).ease(Ease::out_cubic).loops(endless, Loop::there_and_back);
  }
}

void OnboardingSectorHighlighter::EventOnCorrectTimmingIntroInput(const int& sector) {
  hide_all();
  show(sector, right);
}

// ---- a wrong one

void OnboardingSectorHighlighter::EventOnSectorMissmatch(const int& sector) {
  if (timing_intro()) HighLightWrongSector(sector);
  else if (lesson_level() > 1) SectorHighlighter::EventOnSectorMissmatch(sector);
}
