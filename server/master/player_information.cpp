// The two answers with which a game begins. Each subject adds its own.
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

std::int32_t number(const Text& text) {
  int value = 0;
  rt::read_value(std::string_view(text.value_or("")), value);
  return value;
}

const bool registered =
    answer(2, 9, gather<ProtoInventoryItems>) && answer(2, 8, gather<ProtoPlayerInformationResponse>) &&
    player_information([](Account& account, ProtoPlayerInformationResponse& all) {
      all.CurrentServerTime = std::to_string(account.now);  // without it the game's clock stands still
      all.Tutorial = "0";
    });

// One value of these answers, for developers who look at an account.
template <class Whole, class Pick>
bool one_of(int event, Pick pick) {
  return answer(5, event, [pick](Account& account) { return pick(account, gather<Whole>(account)); });
}
template <class Pick>
bool of_player(int event, Pick pick) {
  return one_of<ProtoPlayerInformationResponse>(event, [pick](Account&, const auto& all) { return pick(all); });
}
template <class Pick>
bool of_kit(int event, Pick pick) {
  return one_of<ProtoInventoryItems>(event, [pick](Account&, const auto& all) { return pick(all.purchasingItem); });
}

const bool single_values =
    of_player(49, [](auto& all) { return ProtoName{all.UserInfo.name, all.UserInfo.numberOfTimeNameModified}; }) &&
    of_player(50, [](auto& all) { return ProtoTrophy{all.Trophies}; }) &&
    answer(5, 51, [](Account& account) { return std::to_string(arena(account)); }) &&
    of_player(55, [](auto& all) { return write_json(all.QuestInfo); }) &&
    of_player(56, [](auto& all) { return write_json(all.PlayerXp); }) &&
    of_player(63, [](auto& all) { return ProtoLimitWinPerDay{number(all.DailyLimitWinCount)}; }) &&
    of_player(64, [](auto& all) { return HighestUnlockedArenaIndexProto{all.HighestArenaIndex}; }) &&
    answer(5, 65,
           [](Account& account) {
             return AccountCreationDateProto{std::to_string(
                 account.db.one<std::int64_t>("SELECT created FROM accounts WHERE rid = ?", account.rid).value_or(0))};
           }) &&
    of_player(66, [](auto& all) { return HighestTrophiesProto{all.HighestTrophy}; }) &&
    of_player(67, [](auto& all) { return MegaQuestClaimRewardProto{all.MegaQuestCollectReward}; }) &&
    of_player(68, [](auto& all) { return UserTeamProto{all.UserInfo.team}; }) &&
    of_player(69, [](auto& all) { return UserCityProto{all.UserInfo.city}; }) &&
    of_player(73, [](auto& all) { return write_json(all.TeamConf); }) &&
    of_player(75, [](auto& all) { return all.playerStats; }) && of_kit(57, [](auto& all) { return all; }) &&
    of_kit(58, [](auto& all) { return all.Shoes; }) && of_kit(59, [](auto& all) { return all.Emblems; }) &&
    of_kit(60, [](auto& all) { return all.Emoji; }) && of_kit(61, [](auto& all) { return all.Celebration; }) &&
    of_kit(62, [](auto& all) { return all.Jersey; });

}  // namespace

bool inventory(std::function<void(Account&, ProtoInventoryItems&)> piece) {
  return pieces<ProtoInventoryItems>().push_back(std::move(piece)), true;
}
bool player_information(std::function<void(Account&, ProtoPlayerInformationResponse&)> piece) {
  return pieces<ProtoPlayerInformationResponse>().push_back(std::move(piece)), true;
}

}  // namespace server
