// A second player without a game: it signs in, searches for an opponent and plays, over the same links as a phone.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "records/account.hpp"
#include "records/gateway.hpp"
#include "records/social.hpp"
#include "server/second_player/friend_line.hpp"
#include "server/second_player/match_player.hpp"

namespace server {

class SecondPlayer : Scheduler {
 public:
  struct Plan : Behaviour {
    std::string host = "127.0.0.1", device = "second player";
    int matches = 1;  // searches; rematches are extra
    // It plays anybody, unless one of these is set:
    int invited_friend = 0;                                  // account; 0: none
    InvitationReply invitation_reply = InvitationReply::no;  // how it answers a friend's invitation
    std::string opened_link;  // a shared link; it plays the sender, or makes the two friends
  };
  SecondPlayer(Plan plan, MatchPlayer::Log log);
  void step(double now);
  bool done() const { return done_; }
  const std::vector<MatchPlayer::Result>& results() const { return results_; }
  int account() const { return account_; }

 private:
  using Answer = std::function<void(const records::GatewayResponse& answer)>;
  void request(records::ServiceEventID service, records::ApiEventID event, records::Bytes body, Answer on_answer,
               bool retry_if_refused = true);
  void connect_master();
  void send_request();
  void check_account();
  void sign_in(const records::ProtoResponseAccountExist& account_status);
  void read_player();
  void start_play();
  void connect_friend();
  void invite_friend(const records::ProtoFriendList& list);
  void open_link();
  void play_friend(const std::string& match);
  void search();
  void send_to_matchmaking(int event, records::Bytes payload = {});
  void on_matchmaking_message(const records::MessageReciveMatchMakingServer& message);
  void on_opponent_found(const records::Bytes& confirmation);
  records::RequestConnectMatchMakingServer match_request() const;

  Plan plan_;
  MatchPlayer::Log log_;
  net::Link master_, matchmaking_;
  records::GatewayRequest pending_request_;
  Answer on_answer_;
  bool retry_if_refused_ = true;
  int request_count_ = 0, account_ = 0, search_count_ = 0;
  records::ProtoPlayerInformationResponse player_;
  std::string session_, confirmation_, last_bot_ = "0";
  std::unique_ptr<FriendLine> friend_line_;
  std::string friend_match_;  // the id under which both search
  std::unique_ptr<MatchPlayer> match_;
  std::vector<MatchPlayer::Result> results_;
  bool done_ = false;
};

}  // namespace server
