#include "tests/engine/sample_game.hpp"

SCENE_FIELDS(SampleLabel, text, scale)
SCENE_FIELDS(SampleButton, clicked)
SCENE_FIELDS(CountdownView, digits, pips, from, finished, &CountdownView::Skip)
SCENE_FIELDS(ScoreManager, banner)
SCENE_FIELDS(MatchStarter)
