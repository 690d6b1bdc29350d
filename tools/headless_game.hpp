// The real game without a window, for tools that play many matches in one program. Time passes as fast as the machine
// allows. The game waits for its background threads, so that a busy machine changes nothing.
#pragma once
#include <iostream>
#include <optional>

#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/views.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/app/start/init_scene_manager_m.hpp"
#include "game/core/present_scene.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/progress/popup_xp.hpp"
#include "game/menu/rewards/chest_reward_claim_c.hpp"
#include "server/server.hpp"

namespace game {

class HeadlessGame {
 public:
  static constexpr RealTime frame = RealTime(1s) / 60;

  explicit HeadlessGame(std::chrono::sys_seconds when) { world_.now.utc = when; }
  virtual ~HeadlessGame() = default;

 protected:
  void start_server(const std::string& address, const std::string& folder) {
    server_.emplace(address, folder + "/accounts");
  }
  void sign_in() {  // as a guest
    InitSceneManager_M::uses_servers = true;
    load_scene(0);
    AutoPlayer::start_playing();
    until([] { return at_home(); }, "there is no menu");
    AutoPlayer::stop_playing();
    settle();
  }
  static bool at_home() {
    return InitSceneManager_M::is_ready && PalvenorSceneManager::currentSceneMode == MainMenu_Scene &&
           !is_scene_loaded("DevarurADU");
  }

  virtual void step() {
    for (auto& helper : world_.background_jobs) helper.work.wait();
    world_.step(frame);
    if (server_) server_->step();
  }
  void run(RealTime time) {
    for (const RealTime end = world_.now.real + time; world_.now.real < end;) step();
  }
  template <class F>
  bool until(F reached, const char* timeout_message, RealTime timeout = 30min) {
    for (const RealTime end = world_.now.real + timeout; !reached(); step())
      if (world_.now.real > end) {
        std::cerr << timeout_message << "\n";
        return false;
      }
    return true;
  }
  // Closes everything that has opened by itself, until the dashboard is free.
  void settle() {
    for (int quiet = 0, tries = 0; quiet < 4 && tries < 80; ++tries) {
      run(500ms);
      if (NavigationManager::instance->is_on_dashboard() && !top_pop_up()) {
        ++quiet;
        continue;
      }
      quiet = 0;
      if (find_pop_up("ChestRewardClaim")) {
        open_bag();
      } else if (find_pop_up("XpLevelUp")) {
        run(5s);
        PopupXp::instance->OnCollect();
        run(5s);
      } else {
        NavigationManager::instance->HandleDevicebackButtonAction();
      }
    }
  }

  World world_;
  std::optional<server::Server> server_;

 private:
  void open_bag() {  // each tap shows the next reward
    auto& bag = *ChestRewardClaim_C::instance;
    if (bag.rewardDisplayHolder->active()) run(1s);
    bag.ClaimReward();
  }
};

}  // namespace game
