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

class SecondPlayer : Agenda {
 public:
  struct Plan : Manner {
    std::string host = "127.0.0.1", device = "second player";
    int matches = 1;  // searches; rematches are extra
    // It plays anybody, unless one of these is set:
    int invites = 0;                // a friend to invite
    Invited invited = Invited::no;  // how it answers a friend's invitation
    std::string opens;              // a shared link; it plays the sender, or makes the two friends
  };
  SecondPlayer(Plan plan, MatchPlayer::Tell tell);
  void step(double now);
  bool done() const { return done_; }
  const std::vector<MatchPlayer::Result>& results() const { return results_; }
  int account() const { return account_; }

 private:
  using Answer = std::function<void(const records::GatewayResponse& answer)>;
  void ask(records::ServiceEventID service, records::ApiEventID event, records::Bytes body, Answer then,
           bool until_granted = true);
  void call_master();
  void send_request();
  void check_account();
  void sign_in(const records::ProtoResponseAccountExist& known);
  void read_player();
  void meet_somebody();
  void call_friend();
  void invite(const records::ProtoFriendList& list);
  void open_link();
  void play_friend(const std::string& match);
  void search();
  void tell_matchmaking(int event, records::Bytes payload = {});
  void told(const records::MessageReciveMatchMakingServer& message);
  void found(const records::Bytes& confirmation);
  records::RequestConnectMatchMakingServer request() const;

  Plan plan_;
  MatchPlayer::Tell tell_;
  net::Link master_, matchmaking_;
  records::GatewayRequest asked_;
  Answer then_;
  bool until_granted_ = true;
  int requests_ = 0, account_ = 0, searches_ = 0;
  records::ProtoPlayerInformationResponse player_;
  std::string session_, confirmation_, last_bot_ = "0";
  std::unique_ptr<FriendLine> friend_line_;
  std::string friend_match_;  // the id under which both search
  std::unique_ptr<MatchPlayer> match_;
  std::vector<MatchPlayer::Result> results_;
  bool done_ = false;
};

}  // namespace server
