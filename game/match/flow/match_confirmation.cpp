#include "game/match/flow/match_confirmation.hpp"

#include "engine/runtime/values.hpp"
#include "records/match/messages.hpp"

namespace game {

MatchConfirmation::MatchConfirmation(const records::ResponseConnectMatchMakingServer& match) {
  const std::string &own = match.Ms, &other = match.OpponentMs;
  const bool bot = match.botMode == "1", master = match.isPlayerisMaster == "1";
  // Two players use the room of the one who bats first. Against a bot it is always the player's own.
  players = {bot || master ? own : other, own, other, master, bot, master ? own : other};
  opponents_side = {0, match.teamConfiguration.tmChar, match.teamConfiguration.wkpId, {}};
  for (const auto& place : match.teamConfiguration.field) opponents_side.field.emplace_back(place.id, place.p, place.d);

  const auto address = records::fields_of(std::string(match.desiredIpandPort));
  if (own.empty() || other.empty()) fault = "players without ids";
  else if (address.size() != 2 || address[0].empty() || !rt::read_value(address[1], port)) fault = "no address";
  else if (!rt::read_value(std::string(match.matchFix), matchFix) || matchFix < -1 || matchFix > 1)
    fault = "no plan for a bot";
  else if (match.protoPlayerShortInfoList.empty()) fault = "nothing about the opponent";
  else fault = opponents_side.fault().value_or("");
  if (fault.empty()) ip = address[0];
}

}  // namespace game
