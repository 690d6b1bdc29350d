// The two big answers at the start of a game. Each subject adds its own part.
#include "engine/runtime/values.hpp"
#include "records/account.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"

namespace server {
namespace {

using namespace records;

// Builds the player information and the inventory out of functions that other subjects register.
// `contributions` holds one list for each type of record, the `extend_` functions append to it,
// and `build_answer` runs the list over a fresh record. Most requests for a single value build the
// whole record and pick a field from it, so they match the big answers and share the side effects
// of the contributions. `start_session` also renews expired quests before it builds.
template <class Record>
std::vector<std::function<void(Account&, Record&)>>& contributions() {
  // A static inside a function is created at its first use. Other source files register while
  // their own statics are initialized, in an order that the language doesn't fix, so a list at
  // namespace scope might not exist yet.
  static std::vector<std::function<void(Account&, Record&)>> all;
  return all;
}
// Contributions run in the order of their registration, which can differ between source files. So
// none of them should depend on a field that a contribution from another file fills.
template <class Record>
Record build_answer(Account& account) {
  Record all;
  for (auto& contribute : contributions<Record>()) contribute(account, all);
  return all;
}

// Requests for single values go past this function and therefore leave expired quests as they are.
ProtoPlayerInformationResponse start_session(Account& account) {
  renew_expired_quests(account);  // first, since it may change the balances
  return build_answer<ProtoPlayerInformationResponse>(account);
}

// Absent text is read as empty, and the result of `read_value` is not asked for, so a missing
// limit doesn't refuse the request.
std::int32_t read_number(const Text& text) {
  int value = 0;
  rt::read_value(std::string_view(text.value_or("")), value);
  return value;
}

// This is the same `account.now` from which the daily times are counted, so a client can compare
// them with it.
void add_time(Account& account, ProtoPlayerInformationResponse& all) {
  all.CurrentServerTime = std::to_string(account.now);  // without it the game's clock stands still
  all.Tutorial = "0";
}

// The inventory needs no preparation, so `build_answer` itself is its handler.
const bool registered = handle(ApiEventID::INVENTORY_ITEMS, build_answer<ProtoInventoryItems>) &&
                        handle(ApiEventID::PLAYER_INFORMATION, start_session) && extend_player_information(add_time);

// Single values of these answers, for developers who inspect an account.
template <class Whole, class Pick>
bool register_value_of(ApiEventID event, Pick pick) {
  // `pick` is copied because the handler outlives this call. The record is a temporary that is
  // gone once `pick` has returned, so a pick must return a value and not a reference into it.
  return handle(event, [pick](Account& account) { return pick(account, build_answer<Whole>(account)); });
}
template <class Pick>
bool register_player_value(ApiEventID event, Pick pick) {
  return register_value_of<ProtoPlayerInformationResponse>(event,
                                                           [pick](Account&, const auto& all) { return pick(all); });
}
// Hands over `purchasingItem` instead of the whole inventory, so the picks can name its fields
// directly.
template <class Pick>
bool register_kit_value(ApiEventID event, Pick pick) {
  return register_value_of<ProtoInventoryItems>(event,
                                                [pick](Account&, const auto& all) { return pick(all.purchasingItem); });
}

// The present arena and the creation date are read directly, without building a record.
// `HighestArenaIndex` wouldn't do for the first, as it stays up when trophies are lost.
const bool single_values_registered =
    register_player_value(
        ApiEventID::GET_NAME,
        [](auto& all) { return ProtoName{all.UserInfo.name, all.UserInfo.numberOfTimeNameModified}; }) &&
    register_player_value(ApiEventID::GET_TROPHY, [](auto& all) { return ProtoTrophy{all.Trophies}; }) &&
    handle(ApiEventID::GET_ARENAINDEX, [](Account& account) { return std::to_string(arena(account)); }) &&
    register_player_value(ApiEventID::QUEST_INFO, [](auto& all) { return write_json(all.QuestInfo); }) &&
    register_player_value(ApiEventID::PLAYER_XPLEVEL, [](auto& all) { return write_json(all.PlayerXp); }) &&
    register_player_value(ApiEventID::LIMIT_WINPERDAY,
                          [](auto& all) { return ProtoLimitWinPerDay{read_number(all.DailyLimitWinCount)}; }) &&
    register_player_value(ApiEventID::HIGHESTUNLOCKED_ARENAINDEX,
                          [](auto& all) { return HighestUnlockedArenaIndexProto{all.HighestArenaIndex}; }) &&
    handle(
        ApiEventID::ACCOUNT_CREATIONDATE,
        [](Account& account) {
          return AccountCreationDateProto{std::to_string(
              account.db.scalar<std::int64_t>("SELECT created FROM accounts WHERE rid = ?", account.rid).value_or(0))};
        }) &&
    register_player_value(ApiEventID::HIGHEST_TROPHIES,
                          [](auto& all) { return HighestTrophiesProto{all.HighestTrophy}; }) &&
    register_player_value(ApiEventID::MEGAQUEST_CLAIMREWARD,
                          [](auto& all) { return MegaQuestClaimRewardProto{all.MegaQuestCollectReward}; }) &&
    register_player_value(ApiEventID::USER_TEAM, [](auto& all) { return UserTeamProto{all.UserInfo.team}; }) &&
    register_player_value(ApiEventID::USER_CITY, [](auto& all) { return UserCityProto{all.UserInfo.city}; }) &&
    register_player_value(ApiEventID::TEAM_CONFIGURATION, [](auto& all) { return write_json(all.TeamConf); }) &&
    register_player_value(ApiEventID::PLAYER_STATS, [](auto& all) { return all.playerStats; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_INFO, [](auto& all) { return all; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_SHOES, [](auto& all) { return all.Shoes; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_EMBLEMS, [](auto& all) { return all.Emblems; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_EMOJI, [](auto& all) { return all.Emoji; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_CELEBRATION, [](auto& all) { return all.Celebration; }) &&
    register_kit_value(ApiEventID::PURCHASINGITEM_JERSEY, [](auto& all) { return all.Jersey; });

}  // namespace

// Returns true so that it fits into the && chains that register things. It must not be called from
// within a contribution, as growing the list would invalidate the loop in `build_answer`.
bool extend_inventory(std::function<void(Account&, ProtoInventoryItems&)> contribution) {
  contributions<ProtoInventoryItems>().push_back(std::move(contribution));
  return true;
}
// What is added here also runs for each single value that is picked from the player information,
// so a contribution that writes to the database does so there too.
bool extend_player_information(std::function<void(Account&, ProtoPlayerInformationResponse&)> contribution) {
  contributions<ProtoPlayerInformationResponse>().push_back(std::move(contribution));
  return true;
}

}  // namespace server
