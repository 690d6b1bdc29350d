#include "game/app/start/automatic_match.hpp"

#include "engine/runtime/scenes.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/views.hpp"
#include "engine/ui/widgets.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/app/harness/match_teller.hpp"
#include "game/app/start/force_restart.hpp"
#include "game/app/start/init_scene_manager_m.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/scoped_flag.hpp"
#include "game/match/flow/last_match.hpp"
#include "game/match/link/offline_server.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/match/screens/match_interface_bridge.hpp"
#include "game/match/screens/super_over_manager_c.hpp"
#include "game/menu/guide/ui_tutorial_c.hpp"
#include "game/menu/home/dashboard_c.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/home/super_over_button_c.hpp"
#include "game/menu/pop_ups/review_earned_reward.hpp"
#include "game/menu/social/social_hub_m.hpp"
#include "game/pitch/batting/bot_batting_logic.hpp"

namespace game {

namespace {

constexpr const char* match_scene = "DevarurADU";
std::string& match_option = initially();
bool serverless = false, no_tutorial = false;

Words split_words(const std::string& text) {
  Words words;
  for (auto word : split(text, ' ')) words.emplace_back(word);
  return words;
}

bool is_menu_open() {
  return InitSceneManager_M::is_ready && PalvenorSceneManager::currentSceneMode == MainMenu_Scene &&
         !is_scene_loaded(match_scene);
}

struct MatchOptions {
  std::string kind = "offline";
  bool bowls_first = false, is_close = false, is_paid = false;
  explicit MatchOptions(const Words& words) {
    if (!words.empty()) kind = words[0];
    if (kind != "online" && kind != "offline" && kind != "beginner" && kind != "superover")
      throw BadArgument(kind, "Not a match: online, offline, beginner or superover");
    for (std::size_t i = 1; i < words.size(); ++i) {
      if (words[i] == "first=bowl") bowls_first = true;
      else if (words[i] == "close") is_close = true;
      else if (words[i] == "paid") is_paid = true;
      else throw BadArgument(words[i], "Not a word about a match: first=bowl, close or paid");
    }
  }
};

// Like the menus: selects the level, then starts.
void start_match(const MatchOptions& match) {
  const auto& kind = match.kind;
  PalvenorVirtualServer::playerBowlsFirst = match.bowls_first;
  BotBattingLogic::plans_offline_chases = match.is_close;
  if (match.is_close) PalvenorConfig::BOT_WIN_LOSS_RATIO = random_int(0, 2) ? BotHasToWin : BotHasToLoss;
  if (kind == "superover")
    return match.is_paid ? SuperOverButton_C::instance->StartPaidSuperOver()
                         : SuperOverButton_C::instance->StartFreeSuperOver();
  if (kind == "online") {
    Dashboard_C::instance->StartOnlineGame();
    if (const auto offer = ReviewEarnedReward::instance; offer && offer->node().active()) offer->skip();
    return;
  }
  if (kind == "beginner") return Dashboard_C::instance->HandleOfflineStartGame();
  GameLevelData::instance->choose_match(3, {});
  NavigationManager::instance->StartMatchKrt(true);
}

Task<> match_step(Words words) {
  const MatchOptions match({words.begin() + 1, words.end()});
  while (!is_menu_open()) co_await delay(1ms);
  start_match(match);
}

Task<> wait_for_next_menu() {
  while (is_menu_open()) co_await delay(1ms);
  while (!is_menu_open()) co_await delay(1ms);
}

Task<> play_match_and_quit(std::string text) {
  Words words = split_words(text);
  words.insert(words.begin(), "match");
  co_await match_step(words);
  co_await wait_for_next_menu();
  quit();
}

const bool registered =
    option("--serverless", "", "runs without any server, with what this device has stored",
           [](auto&) { serverless = true; }) &&
    everyday_option("--no-tutorial", "", "takes a new player straight to the menu",
                    [](auto&) { no_tutorial = true; }) &&
    option("--match", "KIND",
           "starts a match: online, offline, beginner or superover; takes the options of the step `match`",
           [](const std::string& text) {
             MatchOptions(split_words(text));
             match_option = text;
           }) &&
    script_step("match", "online|offline|beginner|superover [first=bowl] [close] [paid]",
                "starts a match from the menu", match_step) &&
    script_wait("menu: no match is running",
                [](const std::string& name) -> std::function<bool()> {
                  if (name != "menu") return {};
                  return is_menu_open;
                }) &&
    script_wait("result: a match's result is shown", [](const std::string& name) -> std::function<bool()> {
      if (name != "result") return {};
      return [] {
        const auto& super_over = MainMenuToDevarurAduStaticUIBridge::parts.superOverManager_C;
        return (GameOver_C::instance && !GameOver_C::instance->node().get<Group>()->covered) ||
               (super_over && super_over->node().active());
      };
    });

}  // namespace

bool needs_servers(bool headless, bool scripted) {
  if (serverless) return false;
  return match_option.empty() ? scripted || !headless : match_option.starts_with("online");
}
// Players who once skipped the tutorial and have played since don't get it again.
bool starts_with_tutorial(bool headless, bool scripted) {
  return !no_tutorial && match_option.empty() && needs_servers(headless, scripted) &&
         !PlayerDataInfo::GetHasPlayedMatchAfterOnboarding();
}

// Bypasses the PLAY button: the entry is already paid, even if the player can't afford another one.
static bool& is_returning_to_match = initially(false);
static Task<> resume_waiting_match(bool with_friend) {
  const ScopedFlag returning(is_returning_to_match);
  while (!is_menu_open()) co_await delay(1ms);
  if (LastMatch::was_over()) co_return;  // the player started another match before this was known
  if (UITutorial_C::instance) UITutorial_C::instance->on_match_start();
  if (with_friend) SocialHub_M::begin_match("", {.is_resuming = true});  // the server knows which friend
  else {
    GameLevelData::instance->choose_match(6, {.has_cost = true, .is_resuming = true});
    NavigationManager::instance->StartMatchKrt(true);
  }
  // Skips the pause of the loading screen, because the opponent waits and the player's time to be away runs out.
  NavigationManager::instance->FinishLoadingNextScene();
}
void return_to_match(bool with_friend) {
  // A restart during the start requests this twice. The second call would lead from the result back into the same
  // match.
  if (match_option.empty() && !is_returning_to_match) resume_waiting_match(with_friend);
}

// Restarts the game when the server can be reached again, because the next start shows the result. Only once: if the
// player has returned to the match and still couldn't join it, the menu stays open.
Task<> restart_for_match_result() {
  const auto links = PalvenorNetworkManager::instance;
  if (!links || !links->reConnectManager) co_return;
  const auto match = links->reConnectManager->_matchStatus;
  const auto awaits_result = [&] {
    return match->was_offline_too_long && !match->has_left_match && !match->is_over() && links &&
           links->reConnectManager->_matchStatus == match;
  };
  while (awaits_result() && !is_menu_open()) co_await delay(100ms);
  if (!awaits_result()) co_return;
  links->reConnectManager->end_match(MatchPhase::closed);
  ForceRestart::RestartGame(false);
}

Task<> show_leaving_cost(int trophies, std::int64_t coins) {
  while (!is_menu_open()) co_await delay(1ms);
  constexpr double seconds = 8;
  show_toast("You were away, and a match was lost.", seconds);
  std::string cost = trophies ? std::to_string(trophies) + " trophies" : "";
  if (coins) cost += (trophies ? " and " : "") + std::to_string(coins) + " coins";
  if (!cost.empty()) show_toast("It cost " + cost + ".", seconds);
}

Task<> show_quest_rewards(int coins, int gems) {
  if (!coins && !gems) co_return;
  while (!is_menu_open()) co_await delay(1ms);
  const std::string rewards = (coins ? std::to_string(coins) + " coins" : "") + (coins && gems ? " and " : "") +
                              (gems ? std::to_string(gems) + " gems" : "");
  show_toast("The quests you had done brought " + rewards + ".", 4);
}

void start_automatic_match(bool headless, bool scripted) {
  if (scripted && match_option.empty()) return;
  if (headless && !scripted) {
    AutoPlayer::start_playing();
    MatchTeller::is_printing = true;
  }
  if (!match_option.empty()) play_match_and_quit(match_option);
  else if (headless) play_match_and_quit("offline close");
}

}  // namespace game
