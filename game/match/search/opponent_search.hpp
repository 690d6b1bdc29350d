// PalvenorNewZoneServer: finds an opponent. It keeps the search alive, replaces a broken link, asks for a final answer
// after 50 s, and passes the confirmation to the match.
#pragma once
#include "game/match/search/framed_link.hpp"

namespace game {

class PalvenorNewZoneServer : public PalvenorNetworkClient::TcpSocketManagerZoneServer {
 public:
  std::string isFreshGame = "1";           // "0": the player returns to the last match
  std::string uniqueId;                    // id of the current connection: "aB3-xY_z01_42"
  bool shouldSendMessageToServer = false;  // the link is up, so queued messages and retries may be sent

  // True if there is a client whose link is up.
  static bool can_send();

  void ConnectToServer();  // starts a search
  void CustomUpdate();     // each frame of the match scene; handles at most one received and one queued message
  void SendMessageToServer(const std::string& eventId, const records::Bytes& message);
  Task<> ResetAllvariable();  // ends the search; the link stays open until it is stopped

 protected:
  void OnConnected() override;
  void OnDisConnected() override;
  void OnUnableToConnectServer(const std::string& error) override;
  void OnSentStatus(bool status, const std::string& message) override;
  void OnHandleMessage(const std::string& message);

 private:
  void search_again();
  Task<> RequestConnectForMatchMakingServer();
  void RequestForMatchMakingServerFinalConfomation();
  void OnMatchMakingConromationRecived(bool status, const records::Bytes& message);
  Task<> TestLiveMatchMakingServer();
  Task<> WaitifmatchMakingCanNotDone();
  void opponent_not_found();
  void server_is_gone();
  void end_search();
  void match_is_made(const records::Bytes& confirmation, bool only_a_bot);

  std::stop_source WaitifmatchMakingCanNotDonesource;
  std::optional<Real> last_up_;  // when the link of this search was last up
  int search_ = 0;               // number of the search, which ends the waits of earlier ones
  bool cancelEvent = false;
};

}  // namespace game
