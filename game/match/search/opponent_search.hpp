// PalvenorNewZoneServer: finds an opponent: tells the matchmaking server who plays with which side, keeps the search
// alive, asks for a final answer after 50 s, and hands the confirmation to the match. A link that
// breaks meanwhile is replaced.
#pragma once
#include "game/match/search/framed_link.hpp"

namespace game {

class PalvenorNewZoneServer : public PalvenorNetworkClient::TcpSocketManagerZoneServer {
 public:
  std::string isFreshGame = "1";           // "0": he goes back to his last match
  std::string uniqueId;                    // of the present connection: "aB3-xY_z01_42"
  bool shouldSendMessageToServer = false;  // what waits may leave, and requests may be repeated: the link is up

  // Whether there is a client whose link is up.
  static bool can_send();

  void ConnectToServer();  // a search begins
  void CustomUpdate();     // once a frame during the match: at most one message in, and one of those that waited out
  void SendMessageToServer(const std::string& eventId, const records::Bytes& message);
  Task<> ResetAllvariable();  // the search is over; the link stays until it is stopped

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
  std::optional<Real> last_up_;  // the link of this search
  int search_ = 0;               // which one: what an earlier one still waits for is over
  bool cancelEvent = false;
};

}  // namespace game
