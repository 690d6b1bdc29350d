#include "game/match/talk/voice_channels.hpp"

#include <algorithm>

#include "game/core/small_helpers.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/match/talk/voice_manager_c.hpp"

namespace game {

using State = GameServer::GameState;

static std::string lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
  return text;
}

void GameServer::allow(std::initializer_list<State> states) const {
  if (std::ranges::find(states, CurrentState) == states.end()) throw InvalidGameState(CurrentState);
}
void GameServer::serve(Rosters roster, const voice::ChannelId& channel) {
  for (auto& [known, serves] : rosterToChannels)
    if (known == roster) throw DuplicateKey("There is a channel for this roster already");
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
  allow({State::Init, State::LoggedOut});
  Clear();
  serve(Rosters::Lobby, GetLobbyChannel());
  gameChannels[GetLobbyChannel()] = true;
  currentChannels[GetLobbyChannel()] = ChatCapability::TextOnly;
  CurrentState = State::LoggedIn;
  if (VoiceManager_C::Instance) VoiceManager_C::Instance->loggedIn = true;
}

void GameServer::Logout() {
  allow({State::LoggedIn, State::InMatch});
  Clear();
  CurrentState = State::LoggedOut;
  if (VoiceManager_C::Instance) VoiceManager_C::Instance->loggedIn = false;
  ShowToast::ShowToastToUser("Logged out of voice chat");
}

// ---- matches

void GameServer::JoinMatch(const std::string& matchId, const std::string& teamId) {
  need(matchId, "matchId"), need(teamId, "teamId");
  allow({State::LoggedIn});
  const auto team = GetTeamChannel(matchId, teamId), match = GetMatchChannel(matchId);
  serve(Rosters::Team, team);
  serve(Rosters::Match, match);
  for (const auto& channel : {team, match}) gameChannels[channel] = true;
  gameChannels[GetLobbyChannel()] = false;
  currentChannels.clear();
  for (const auto& channel : {team, match}) currentChannels[channel] = ChatCapability::TextAndAudio;  // in this order
  CurrentState = State::InMatch;
}

void GameServer::LeaveMatch() {
  allow({State::InMatch});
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
  need(matchId, "matchId");
  PalvenorUtils::Log("GS: Attempting to join 3D audio enabled channel");
  const auto match = Get3DMatchChannel(matchId, {});
  serve(Rosters::Match, match);
  gameChannels[match] = true;
  currentChannels.clear();
  currentChannels[match] = ChatCapability::TextAndAudio;
  CurrentState = State::InMatch;
}

// ---- channels

voice::ChannelId GameServer::GetLobbyChannel() { return VoiceServer::GetChannelId("lobby"); }
voice::ChannelId GameServer::GetMatchChannel(const std::string& matchId) {
  need(matchId, "matchId");
  return VoiceServer::GetChannelId(lower(matchId));
}
voice::ChannelId GameServer::GetTeamChannel(const std::string& matchId, const std::string& teamId) {
  need(matchId, "matchId"), need(teamId, "teamId");
  return VoiceServer::GetChannelId(lower(matchId + "Team" + teamId));
}
voice::ChannelId GameServer::Get3DMatchChannel(const std::string& matchId,
                                               const voice::ChannelId::Hearing& properties) {
  auto channel = GetMatchChannel(matchId);
  channel.type = voice::ChannelId::Type::positional;
  channel.hearing = properties;
  return channel;
}

Rosters GameServer::GetRosterFromChannelId(const voice::ChannelId& channel) const {
  for (auto& [roster, serves] : rosterToChannels)
    if (serves == channel) return roster;
  return Rosters::None;
}
const voice::ChannelId* GameServer::GetChannelIdFromRoster(Rosters roster) const {
  for (auto& [known, channel] : rosterToChannels)
    if (known == roster) return &channel;
  return nullptr;
}

}  // namespace game
