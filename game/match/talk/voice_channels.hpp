// GameServer: the voice channels that the player should be in. It has no connection: other classes join and leave
// channels according to these tables.
#pragma once
#include <vector>

#include "engine/engine.hpp"
#include "engine/voice/client.hpp"
#include "game/match/talk/voice_server.hpp"

namespace game {

enum class Rosters { None, All, Lobby, Match, Team };

struct InvalidGameState;

class GameServer {
 public:
  enum class GameState { PreInit, Init, LoggedOut, LoggedIn, InMatch, Error };
  GameState CurrentState = GameState::PreInit;

  void Init() { CurrentState = GameState::Init; }
  // Each succeeds or throws: InvalidGameState, or BadArgument for an empty name.
  void Login(const std::string& username);
  void Logout();
  void JoinMatch(const std::string& matchId, const std::string& teamId);
  void LeaveMatch();
  void Join3DMatch(const std::string& matchId);

  static voice::ChannelId GetLobbyChannel();
  static voice::ChannelId GetMatchChannel(const std::string& matchId);
  static voice::ChannelId GetTeamChannel(const std::string& matchId, const std::string& teamId);
  static voice::ChannelId Get3DMatchChannel(const std::string& matchId, const voice::ChannelId::Range& properties);
  Rosters GetRosterFromChannelId(const voice::ChannelId& channel) const;
  const voice::ChannelId* GetChannelIdFromRoster(Rosters roster) const;       // or null
  const ChannelTable<bool>& GetGameChannels() const { return gameChannels; }  // true: the player may join it now
  const ChannelTable<ChatCapability>& GetCurrentChannels() const { return currentChannels; }
  void Clear();

 private:
  void require_state(std::initializer_list<GameState> states) const;
  void add_channel(Rosters roster, const voice::ChannelId& channel);
  std::vector<std::pair<Rosters, voice::ChannelId>> rosterToChannels;
  ChannelTable<bool> gameChannels;
  ChannelTable<ChatCapability> currentChannels;
};

struct InvalidGameState : RefusedState {
  explicit InvalidGameState(GameServer::GameState state) : RefusedState("Invalid game state."), State(state) {}
  GameServer::GameState State;
};

}  // namespace game
