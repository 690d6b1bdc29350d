#include "game/match/flow/match_confirmation.hpp"

#include <algorithm>

#include "game/characters/character_system4_data.hpp"
#include "game/core/palvenor_config.hpp"
#include "records/match/messages.hpp"

namespace {

bool is_character(int id) { return id >= 0 && id < CharacterSystem4_Data::GetTotalCharCount(); }

const char* fault_of(const TeamConfiguration& side) {
  std::vector<int> members = side.tmChar;
  std::ranges::sort(members);
  if (int(members.size()) != PalvenorConfig::MAX_PLAYERS_IN_TEAM) return "a side that isn't complete";
  if (std::ranges::adjacent_find(members) != members.end()) return "a character who plays twice";
  if (!std::ranges::all_of(members, is_character)) return "an unknown character";
  if (!std::ranges::binary_search(members, side.wkpId)) return "a side without its keeper";
  if (int(side.field.size()) != PalvenorConfig::FIELDER_COUNT) return "a field that isn't complete";
  for (const FieldPlacement& place : side.field) {
    int character = 0, position = 0;
    float distance = 0;
    if (!read_value(place.id, character) || !std::ranges::binary_search(members, character))
      return "a fielder of no side";
    if (!read_value(place.p, position) || position < 0 || position > 23 || !read_value(place.d, distance) ||
        !(distance >= 0 && distance <= 1))
      return "a fielder who stands nowhere";
  }
  return "";
}

}  // namespace

MatchConfirmation::MatchConfirmation(const records::ResponseConnectMatchMakingServer& match) {
  const std::string &own = match.Ms, &other = match.OpponentMs;
  const bool bot = match.botMode == "1", master = match.isPlayerisMaster == "1";
  // Two players meet in the room of who bats first; against a bot it is always the player's own.
  players = {bot || master ? own : other, own, other, master, bot, master ? own : other};
  opponents_side = {0, match.teamConfiguration.tmChar, match.teamConfiguration.wkpId, {}};
  for (const auto& place : match.teamConfiguration.field) opponents_side.field.emplace_back(place.id, place.p, place.d);

  const auto address = records::fields_of(std::string(match.desiredIpandPort));
  if (own.empty() || other.empty()) fault = "players without ids";
  else if (address.size() != 2 || address[0].empty() || !read_value(address[1], port)) fault = "no address";
  else if (!read_value(std::string(match.matchFix), matchFix) || matchFix < -1 || matchFix > 1)
    fault = "no plan for a bot";
  else if (match.protoPlayerShortInfoList.empty()) fault = "nothing about the opponent";
  else fault = fault_of(opponents_side);
  if (fault.empty()) ip = address[0];
}
