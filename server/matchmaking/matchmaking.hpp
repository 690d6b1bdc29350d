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
    std::string here;  // the server's address, as the phone called it
    std::string from;  // the phone's address
    int account = 0;   // 0 until the phone searches
    std::string session;
    bool answered = false;     // this session's search is over
    bool goes_back = false;    // to the last match
    std::string unheard = {};  // match id that the phone was told and hasn't confirmed
    // See Server::may_speak_for.
    std::function<bool(int account, const std::string& device)> may_speak_for = [](int, auto&) { return true; };
  };
  struct Player {
    std::string name = {};
    std::function<bool(int character)> owns;
    Past past = {};
  };

  std::function<std::optional<Player>(int account)> player;                // nothing if there is no such account
  std::function<void(Room::Player master, Room::Player other)> open_room;  // called before the players are told
  std::function<std::optional<bool>(const std::string& player, bool on_his_way)> missed;  // see Hub::missed
  std::function<void(int account, const std::string& team)> meets;  // notes that the player meets a bot's side
  // The friends have met under this id, or one never came.
  std::function<void(const std::string& match)> friends_are_done;
  std::function<bool(int account)> plays = [](int) { return false; };                                 // see Hub::plays
  std::function<void(const std::string& player, bool surely)> comes = [](auto&, bool) {};             // see Hub::comes
  std::function<Room::State(const std::string& player)> state = [](auto&) { return Room::State(); };  // see Hub::state
  Queue queue;
  std::size_t longest_piece = 1900;  // of a payload; a phone accepts no frame above 2048 bytes

  Matchmaking();
  void frame(Phone& from, const records::Bytes& bytes);
  void ended(Phone& phone);
  void at(double seconds);
  // Whether the player left their last match without a word and can still return to it. It may have ended since, but
  // not before its first ball: then there is no result to hear.
  bool awaited(int account);

  struct Told {  // what a player was told of their match
    records::ResponseConnectMatchMakingServer match;
    std::string friends;      // the id under which friends arranged it; empty: not a friends' match
    std::string wanted = {};  // what they searched for
    JSON_FIELDS(match, friends, wanted)
  };
  void remember(int account, Told told);
  Told* last(int account);  // for a player who comes back; null: they never had a match
  bool plays_a_friend(int account) {
    const auto* told = last(account);
    return told && !told->friends.empty();
  }

 private:
  // Null if the player has no place there. `on_purpose`: the client asks to return, so a finished match counts, too.
  const records::ResponseConnectMatchMakingServer* last_match(int account, bool on_purpose);
  // The match that the player already belongs to.
  const records::ResponseConnectMatchMakingServer* match_of(const Search& who);
  bool search(Phone& from, const std::string& session, const records::Bytes& request);
  void pair(const Pairing& pair);
  Phone* phone_of(const Search& who) const;
  void tell(const Search& who, int event, const std::string& payload, bool success = true);  // how a search ended
  void tell(Phone& phone, int event, const std::string& payload, bool success);
  void tell_again(Phone& phone, records::ResponseConnectMatchMakingServer match);
  std::list<Phone*> phones_;  // that search
  std::vector<Search> returning_;
  std::map<int, Told> told_;  // by account
};

}  // namespace server
