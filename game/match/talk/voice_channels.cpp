#include "game/match/talk/voice_channels.hpp"

#include <algorithm>

#include "engine/runtime/text.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/match/talk/voice_manager_c.hpp"

namespace game {

using State = GameServer::GameState;

void GameServer::require_state(std::initializer_list<State> states) const {
  if (std::ranges::find(states, CurrentState) == states.end()) throw InvalidGameState(CurrentState);
}
void GameServer::add_channel(Rosters roster, const voice::ChannelId& channel) {
  for (auto& [existing_roster, existing_channel] : rosterToChannels)
    if (existing_roster == roster) throw DuplicateKey("There is a channel for this roster already");
  rosterToChannels.emplace_back(roster, channel);
}

void GameServer::Clear() {
  rosterToChannels.clear();
  gameChannels.clear();
  currentChannels.clear();
}

// ---- login and logout

void GameServer::Login(const std::string& username) {
  if (username.empty()) throw BadArgument("username", "Specify a non-null argument.");
  require_state({State::Init, State::LoggedOut});
  Clear();
  add_channel(Rosters::Lobby, GetLobbyChannel());
  gameChannels[GetLobbyChannel()] = true;
  currentChannels[GetLobbyChannel()] = ChatCapability::TextOnly;
  CurrentState = State::LoggedIn;
  if (VoiceManager_C::Instance) VoiceManager_C::Instance->loggedIn = true;
}

void GameServer::Logout() {
  require_state({State::LoggedIn, State::InMatch});
  Clear();
  CurrentState = State::LoggedOut;
  if (VoiceManager_C::Instance) VoiceManager_C::Instance->loggedIn = false;
  ShowToast::ShowToastToUser("Logged out of voice chat");
}

// ---- matches

void GameServer::JoinMatch(const std::string& matchId, const std::string& teamId) {
  require_text(matchId, "matchId");
  require_text(teamId, "teamId");
  require_state({State::LoggedIn});
  const auto team = GetTeamChannel(matchId, teamId), match = GetMatchChannel(matchId);
  add_channel(Rosters::Team, team);
  add_channel(Rosters::Match, match);
  for (const auto& channel : {team, match}) gameChannels[channel] = true;
  gameChannels[GetLobbyChannel()] = false;
  currentChannels.clear();
  for (const auto& channel : {team, match}) currentChannels[channel] = ChatCapability::TextAndAudio;  // in this order
  CurrentState = State::InMatch;
}

void GameServer::LeaveMatch() {
  require_state({State::InMatch});
  for (const Rosters roster : {Rosters::Match, Rosters::Team}) {
    if (const auto* channel = GetChannelIdFromRoster(roster)) gameChannels.erase(*channel);
    std::erase_if(rosterToChannels, [&](auto& each) { return each.first == roster; });
  }
  gameChannels[GetLobbyChannel()] = true;
  currentChannels.clear();
  currentChannels[GetLobbyChannel()] = ChatCapability::TextOnly;
  CurrentState = State::LoggedIn;
}

void GameServer::Join3DMatch(const std::string& matchId) {
  require_text(matchId, "matchId");
  PalvenorUtils::Log("GS: Attempting to join 3D audio enabled channel");
  const auto match = Get3DMatchChannel(matchId, {});
  add_channel(Rosters::Match, match);
  gameChannels[match] = true;
  currentChannels.clear();
  currentChannels[match] = ChatCapability::TextAndAudio;
  CurrentState = State::InMatch;
}

// ---- channels

voice::ChannelId GameServer::GetLobbyChannel() { return VoiceServer::GetChannelId("lobby"); }
voice::ChannelId GameServer::GetMatchChannel(const std::string& matchId) {
  require_text(matchId, "matchId");
  return VoiceServer::GetChannelId(lower(matchId));
}
voice::ChannelId GameServer::GetTeamChannel(const std::string& matchId, const std::string& teamId) {
  require_text(matchId, "matchId");
  require_text(teamId, "teamId");
  return VoiceServer::GetChannelId(lower(matchId + "Team" + teamId));
}
voice::ChannelId GameServer::Get3DMatchChannel(const std::string& matchId, const voice::ChannelId::Range& properties) {
  auto channel = GetMatchChannel(matchId);
  channel.type = voice::ChannelId::Type::positional;
  channel.hearing = properties;
  return channel;
}

Rosters GameServer::GetRosterFromChannelId(const voice::ChannelId& channel) const {
  for (auto& [roster, existing_channel] : rosterToChannels)
    if (existing_channel == channel) return roster;
  return Rosters::None;
}
const voice::ChannelId* GameServer::GetChannelIdFromRoster(Rosters roster) const {
  for (auto& [existing_roster, channel] : rosterToChannels)
    if (existing_roster == roster) return &channel;
  return nullptr;
}

}  // namespace game
