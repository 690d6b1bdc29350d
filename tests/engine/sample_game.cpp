#include "tests/engine/sample_game.hpp"

namespace sample_game {

std::array<Event<const Payload&>, EVENT_COUNT>& bus = initially();
Ref<ScoreManager>& ScoreManager::instance = initially();
int& ScoreManager::runs = initially(0);
Event<int>& ScoreManager::runs_changed = initially();
Ref<MatchStarter>& MatchStarter::instance = initially();
std::vector<std::string>& MatchStarter::steps = initially();

SCENE_FIELDS(SampleLabel, text, scale)
SCENE_FIELDS(SampleButton, clicked)
SCENE_FIELDS(CountdownView, digits, pips, from, finished, &CountdownView::Skip)
SCENE_FIELDS(ScoreManager, banner)
SCENE_FIELDS(MatchStarter)

}  // namespace sample_game
