// Statistics about the player: how much was played, won and collected. They are stored on this device and on the
// analytics server, and every change is reported to the services.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/runtime/task.hpp"
#include "engine/storage/json.hpp"

namespace game {

struct UserProperties {
  std::string deviceid;
  std::int64_t installTime = 0;  // seconds since 1970
  std::string acquisition_source;
  std::int64_t total_days_since_install = 0, total_days_since_first_install = 0;
  std::int32_t total_sessions_started = 0;
  bool current_fb_connected = false;
  std::string email;
  std::int32_t rid = 0;
  std::string username;
  std::int32_t total_matches_started = 0, total_matches_won = 0, total_matches_lost = 0, total_chest_claimed = 0,
               total_cards_collected = 0, total_cards_upgrade_events = 0, total_friend_matches_started = 0,
               total_rematches_started = 0, total_friends_added = 0, current_friends_count = 0, current_fb_friends = 0;
  std::int32_t current_xp_level = 0, current_trophy_count = 0, current_arena_level = 0, highest_trophy_count = 0,
               highest_arena_level = 0, total_characters_unlocked = 0;
  bool onboarding_skipped = false;
  std::int64_t current_resource_coin = 0, current_resource_gem = 0;
  JSON_FIELDS(deviceid, installTime, acquisition_source, total_days_since_install, total_days_since_first_install,
              total_sessions_started, current_fb_connected, email, rid, username, total_matches_started,
              total_matches_won, total_matches_lost, total_chest_claimed, total_cards_collected,
              total_cards_upgrade_events, total_friend_matches_started, total_rematches_started, total_friends_added,
              current_friends_count, current_fb_friends, current_xp_level, current_trophy_count, current_arena_level,
              highest_trophy_count, highest_arena_level, total_characters_unlocked, onboarding_skipped,
              current_resource_coin, current_resource_gem)

  rt::Json to_server_json() const;                          // all values as text
  static UserProperties from_server_json(const rt::Json&);  // throws BadJson if a value is missing or unreadable
};

struct UserPropertiesAnalyticsManager {
  static UserProperties& userProperties;  // the current record; begins with the stored data

  // ---- the whole record
  static void ReadStored();  // call this first
  // Loads the server's copy and merges both records. `on_done` is always called, even after a failure.
  static rt::Task<> FetchAndReconcile(std::function<void()> on_done);
  static void SetUserProperties(const rt::Json& server);
  static rt::Json GetNewUserServerUserProperties();
  static void SaveUserPropertiesToPlayerPref();
  static void SetUserPropertiesToAnalytics();
  static void SendUserPropertiesToServer();  // saves, uploads and reports the record; after each match
  static void SendReqestUpdateUserProperties();

  // ---- single properties
  static void SetUserName();
  static void IncrementTotalMatchesStarted();
  static void IncrementTotalFriendsMatchesStarted();
  static void IncrementTotalRematchStarted();
  static void IncrementTotalMatchesWon();
  static void IncrementTotalMatchesLoss();
  static void IncrementTotoalChestClaimed();
  static void IncrementTotalCardCollected(int count);
  static void IncrementTotalCardsUpgradeEvents();
  static void IncrementTotalFriendsAdded();
  static void DecrementCurrentFriendsCount();
  static void UpgradeCurrentFriendsCount(int count);
  static void SetCurrentFbFriendsCount(int count);
  static void SetCurrentXpLevel(int level);
  static void SetTrophyCount(int count);
  static void SetCurrentArenaLevel(int level);
  static void SetHighestTrophiesCount(int count);
  static void SetHighestArenaLevel(int level);
  static void IncrementTotalCharactersUnlocked();
  static void SetCurrentResourceCoins();
  static void SetCurrentResourceGems();

  // ---- promised: the game itself calls none of these
  static const UserProperties& pUserProperties() { return userProperties; }
  static void SetIsConnectedToFacebook();
};

struct PalvenorAnalyticsServer {  // stores a copy for each device
  using ResponseHandler =
      std::function<void(const std::optional<std::string>& text)>;  // empty if there was no valid answer
  static void GetUserProperties(const std::string& deviceId, ResponseHandler on_response);
  static void UpdateUserProperties(const std::string& json, ResponseHandler on_response = {});
};

}  // namespace game
