// The two big answers at the start of a game. Each subject adds its own part.
#include "engine/runtime/values.hpp"
#include "records/account.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"

namespace server {
namespace {

using namespace records;

template <class Record>
std::vector<std::function<void(Account&, Record&)>>& pieces() {
  static std::vector<std::function<void(Account&, Record&)>> all;
  return all;
}
template <class Record>
Record gather(Account& account) {
  Record all;
  for (auto& piece : pieces<Record>()) piece(account, all);
  return all;
}

ProtoPlayerInformationResponse begin(Account& account) {
  renew_quests(account);  // first, since it may change the balances
  return gather<ProtoPlayerInformationResponse>(account);
}

std::int32_t number(const Text& text) {
  int value = 0;
  rt::read_value(std::string_view(text.value_or("")), value);
  return value;
}

void show_time(Account& account, ProtoPlayerInformationResponse& all) {
  all.CurrentServerTime = std::to_string(account.now);  // without it the game's clock stands still
  all.Tutorial = "0";
}

const bool registered = answer(ApiEventID::INVENTORY_ITEMS, gather<ProtoInventoryItems>) &&
                        answer(ApiEventID::PLAYER_INFORMATION, begin) && player_information(show_time);

// Single values of these answers, for developers who inspect an account.
template <class Whole, class Pick>
bool one_of(ApiEventID event, Pick pick) {
  return answer(event, [pick](Account& account) { return pick(account, gather<Whole>(account)); });
}
template <class Pick>
bool of_player(ApiEventID event, Pick pick) {
  return one_of<ProtoPlayerInformationResponse>(event, [pick](Account&, const auto& all) { return pick(all); });
}
template <class Pick>
bool of_kit(ApiEventID event, Pick pick) {
  return one_of<ProtoInventoryItems>(event, [pick](Account&, const auto& all) { return pick(all.purchasingItem); });
}

const bool single_values =
    of_player(ApiEventID::GET_NAME,
              [](auto& all) { return ProtoName{all.UserInfo.name, all.UserInfo.numberOfTimeNameModified}; }) &&
    of_player(ApiEventID::GET_TROPHY, [](auto& all) { return ProtoTrophy{all.Trophies}; }) &&
    answer(ApiEventID::GET_ARENAINDEX, [](Account& account) { return std::to_string(arena(account)); }) &&
    of_player(ApiEventID::QUEST_INFO, [](auto& all) { return write_json(all.QuestInfo); }) &&
    of_player(ApiEventID::PLAYER_XPLEVEL, [](auto& all) { return write_json(all.PlayerXp); }) &&
    of_player(ApiEventID::LIMIT_WINPERDAY,
              [](auto& all) { return ProtoLimitWinPerDay{number(all.DailyLimitWinCount)}; }) &&
    of_player(ApiEventID::HIGHESTUNLOCKED_ARENAINDEX,
              [](auto& all) { return HighestUnlockedArenaIndexProto{all.HighestArenaIndex}; }) &&
    answer(ApiEventID::ACCOUNT_CREATIONDATE,
           [](Account& account) {
             return AccountCreationDateProto{std::to_string(
                 account.db.one<std::int64_t>("SELECT created FROM accounts WHERE rid = ?", account.rid).value_or(0))};
           }) &&
    of_player(ApiEventID::HIGHEST_TROPHIES, [](auto& all) { return HighestTrophiesProto{all.HighestTrophy}; }) &&
    of_player(ApiEventID::MEGAQUEST_CLAIMREWARD,
              [](auto& all) { return MegaQuestClaimRewardProto{all.MegaQuestCollectReward}; }) &&
    of_player(ApiEventID::USER_TEAM, [](auto& all) { return UserTeamProto{all.UserInfo.team}; }) &&
    of_player(ApiEventID::USER_CITY, [](auto& all) { return UserCityProto{all.UserInfo.city}; }) &&
    of_player(ApiEventID::TEAM_CONFIGURATION, [](auto& all) { return write_json(all.TeamConf); }) &&
    of_player(ApiEventID::PLAYER_STATS, [](auto& all) { return all.playerStats; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_INFO, [](auto& all) { return all; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_SHOES, [](auto& all) { return all.Shoes; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_EMBLEMS, [](auto& all) { return all.Emblems; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_EMOJI, [](auto& all) { return all.Emoji; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_CELEBRATION, [](auto& all) { return all.Celebration; }) &&
    of_kit(ApiEventID::PURCHASINGITEM_JERSEY, [](auto& all) { return all.Jersey; });

}  // namespace

bool inventory(std::function<void(Account&, ProtoInventoryItems&)> piece) {
  return pieces<ProtoInventoryItems>().push_back(std::move(piece)), true;
}
bool player_information(std::function<void(Account&, ProtoPlayerInformationResponse&)> piece) {
  return pieces<ProtoPlayerInformationResponse>().push_back(std::move(piece)), true;
}

}  // namespace server
