// The player's preferences, damaged or edited by hand, as the next start finds them. Values that the game stores
// encrypted are in plain text here, under the same names.
#include <unistd.h>

#include <fstream>

#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/account/sign_in_information.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/win_percentage_calculator.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/guarded_storage.hpp"
#include "game/core/preference.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/timer_system.hpp"
#include "tools/fuzz/fuzz.hpp"

using namespace game;

// Starts the game on preferences made from arbitrary bytes and calls the code that reads them:
// sign-in, roster, statistics, win percentage, user properties, coins and timers. The bytes become
// a file that is opened as the preferences, and some values are encrypted before the game looks at
// them. The start must end with a side that can play, a percentage from 0 to 100 and no error in
// the world.
const bool has_client_frames = false;

namespace {

const game::AssetSecurity secret{"0123456789abcdef", "0123456789abcdef0123456789abcdef"};

// The process id keeps fuzzers that run side by side from overwriting each other's file.
std::string file() { return player_folder() + "/fuzz-" + std::to_string(::getpid()); }

// The second list is turned into keys by the signed-in account. run_input and real_inputs both
// take their keys from here, so that the examples fill the values that get encrypted.
std::vector<std::string> encrypted_keys() {
  std::vector<std::string> keys{"GetSignInInformationNew", "PlayerWinPercentage", "USER_PROPERTIES", "TokenString"};
  for (auto* of_account : {"MinimizeTeamUpdate", "playerStats", "playerStatsUnanswered", "playerStatsLeft",
                           "UnansweredChanges", "currentXpLevelJson", "UserCoins", "UserGems", "UserTrophies"})
    keys.push_back(signed_in_account().key(of_account));
  return keys;
}

}  // namespace

void run_input(const std::string& bytes) {
  reset_statics();
  PalvenorUtils::InitUtilityManager(secret);
  // The stream is a temporary: it is flushed and closed at the end of this statement, before open
  // reads the file.
  std::ofstream(file(), std::ios::binary) << bytes;
  preferences::open(file());
  // Has to come before the loop below, the first place here that changes a preference.
  preferences::stop_saving();
  // Replaces plain text by its encrypted form under the same key. Keys that the input lacks stay
  // absent, so the game meets missing values too.
  for (auto& key : encrypted_keys())
    if (preferences::has(key))
      PalvenorUtils::utilityManager->SetSecurePlayerPrefsString(key, preferences::get_text(key));

  World world;
  Palvenor::SignInAuth::StartupSignInIinformation().Init();
  auto& roster = PlayerRoster2::instance();
  roster.UpdateOldTeamConfOnplayerStartApp();
  require(!roster.teamConfiguration.fault(), "whoever starts the game has a side that can play");
  PlayerStats2::GetPlayerStats();
  PlayerStats2::count_left_match();
  WinPercentageCalculator::LoadWinPercentage();
  const int win_percentage = WinPercentageCalculator::CalCulatePlayerWinCount();
  require(win_percentage >= 0 && win_percentage <= 100, "nobody wins less than no match, or more than all");
  UserPropertiesAnalyticsManager::ReadStored();
  PlayerDataInfo::trophies_at_stake();
  PlayerDataInfo::GetUserCoinsFromPlayerPrefs();
  const auto timers = spawn("Timers")->add<TimerSystem>();
  // Both timers need their duration and label in place before LoadTimerData runs.
  timers->duration.resize(2);
  for (int i = 0; i < 2; ++i) timers->timerText.push_back(spawn("Time")->add<Label>());
  timers->LoadTimerData();
  world.run(100ms);
  require(world.errors.empty(),
          "the game starts without an error: " + (world.errors.empty() ? "" : world.errors.front()));
}

std::vector<std::string> real_inputs() {
  Json::Members values;
  const std::string team = read_whole_file(installed_path("data/settings/lineup_player.json")).value();
  // Keys that end in TeamUpdate get a real line-up, the others an empty object.
  for (auto& key : encrypted_keys()) values.emplace_back(key, key.ends_with("TeamUpdate") ? team : "{}");
  values.emplace_back("LengthOfDuration", 2);
  values.emplace_back("previousDateTIme", "12/30/2026 00:00:00");
  std::vector<std::string> inputs{Json(values).write(true)};
  return inputs;
}
