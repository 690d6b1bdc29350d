// What the match knows of its links. Until a game server stands behind it, it only keeps these flags.
#pragma once
#include "engine/engine.hpp"

class ReConnectManager : public Object {
 public:
  bool isPlayerinGameOverPage = false;  // the result is on screen: no new ball is readied
  bool ReconnectHappening = false;
  bool ReconnectHappened = false;
  bool gameOverByDisconnected = false;
  bool playerWonByDisconnected = false;
  bool IsShareEnable = false;  // the player has left the game to share something

  bool GetIsShareEnable() const { return IsShareEnable; }
  void SetShareEnable(bool enable) { IsShareEnable = enable; }
  bool IsReconnectHappening() const { return ReconnectHappening; }
  bool IsGameOverByDisconnected() const { return gameOverByDisconnected; }
  bool IsPlayerWonByDisconnected() const { return playerWonByDisconnected; }
  void SetReconnectEnable(bool enabled, const std::string& source);
  void ResetMatch();  // nothing of the last match is left
};
