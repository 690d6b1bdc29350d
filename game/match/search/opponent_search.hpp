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
  void restart_search();
  Task<> RequestConnectForMatchMakingServer();
  void RequestForMatchMakingServerFinalConfomation();
  void OnMatchMakingConromationRecived(bool status, const records::Bytes& message);
  Task<> TestLiveMatchMakingServer();
  Task<> WaitifmatchMakingCanNotDone();
  void on_opponent_not_found();
  void on_server_lost();
  void end_search();
  void handle_confirmation(const records::Bytes& confirmation, bool must_be_bot);

  std::stop_source WaitifmatchMakingCanNotDonesource;
  std::optional<RealTime> last_connected_at_;  // when the link of this search was last up
  int search_number_ = 0;                      // number of the search, which ends the waits of earlier ones
  bool cancelEvent = false;
};

}  // namespace game
