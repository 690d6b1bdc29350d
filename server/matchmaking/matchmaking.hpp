// The matchmaking server: it reads the phones' requests, and tells each player whom they play and where. Like the hub,
// it has no sockets.
#pragma once
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/hub/room.hpp"
#include "server/matchmaking/queue.hpp"

namespace server {

class Matchmaking {
 public:
  struct Phone {
    std::function<void(records::Bytes frame)> send;
    std::string server_address;  // the server's address, as the phone called it
    std::string client_address;  // the phone's address
    int account = 0;             // 0 until the phone searches
    std::string session;
    bool answered = false;               // this session's search is over
    bool wants_to_return = false;        // to the last match
    std::string unconfirmed_match = {};  // match id that the phone was told and hasn't confirmed
    // See Server::may_speak_for.
    std::function<bool(int account, const std::string& device)> may_speak_for = [](int, auto&) { return true; };
  };
  struct Player {
    std::string name = {};
    std::function<bool(int character)> owns;
    PlayerHistory history = {};
  };

  std::function<std::optional<Player>(int account)> find_player;           // nothing if there is no such account
  std::function<void(Room::Player master, Room::Player other)> open_room;  // called before the players are told
  // The next four are answered by the functions of the same name in Hub; `match_state` by Hub::state.
  std::function<std::optional<bool>(const std::string& player, bool wants_to_return)> return_as_master;
  std::function<bool(int account)> is_playing = [](int) { return false; };
  std::function<void(const std::string& player, bool is_informed)> expect_player = [](auto&, bool) {};
  std::function<Room::State(const std::string& player)> match_state = [](auto&) { return Room::State(); };
  std::function<void(int account, const std::string& team)> on_bot_met;  // notes that the player meets a bot's side
  // The friends have met under this id, or one never came.
  std::function<void(const std::string& match)> on_friends_match_over;
  Queue queue;
  std::size_t max_piece_bytes = 1900;  // of a payload; a phone accepts no frame above 2048 bytes

  Matchmaking();
  void on_frame(Phone& from, const records::Bytes& bytes);
  void on_close(Phone& phone);
  void advance_to(double seconds);
  // Whether the player left their last match without a word and can still return to it. It may have ended since, but
  // not before its first ball: then there is no result to hear.
  bool has_match_to_return_to(int account);

  struct Confirmation {  // what a player was told of their match
    records::ResponseConnectMatchMakingServer match;
    std::string friends;      // the id under which friends arranged it; empty: not a friends' match
    std::string wanted = {};  // what they searched for
    JSON_FIELDS(match, friends, wanted)
  };
  void remember(int account, Confirmation confirmation);
  Confirmation* last_confirmation(int account);  // for a player who comes back; null: they never had a match
  bool is_friends_match(int account) {
    const auto* confirmation = last_confirmation(account);
    return confirmation && !confirmation->friends.empty();
  }

 private:
  // Null if the player has no place there. `wants_to_return`: the client asks to return, so a finished match counts,
  // too.
  const records::ResponseConnectMatchMakingServer* match_to_return_to(int account, bool wants_to_return);
  // The match that the player already belongs to.
  const records::ResponseConnectMatchMakingServer* existing_match(const Search& who);
  bool search(Phone& from, const std::string& session, const records::Bytes& request);
  void start_match(const Pairing& pairing);
  Phone* phone_of(const Search& who) const;
  void send_event(const Search& who, int event, const std::string& payload, bool success = true);  // how a search ended
  void send_event(Phone& phone, int event, const std::string& payload, bool success);
  void resend_confirmation(Phone& phone, records::ResponseConnectMatchMakingServer match);
  std::list<Phone*> searching_phones_;
  std::vector<Search> returning_players_;
  std::map<int, Confirmation> confirmations_;  // by account
};

}  // namespace server
