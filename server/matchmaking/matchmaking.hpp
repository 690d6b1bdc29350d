// The matchmaking server: it reads what phones ask on their links, and tells each whom he plays and where. Like the hub
// it has no links itself.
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
    std::string here;  // the address at which he reached this server
    std::string from;  // his own
    int account = 0;   // once he has searched
    std::string session;
    bool answered = false;     // this session's search is over
    bool goes_back = false;    // to his last match
    std::string unheard = {};  // his id in the match of which he is told, until he says that he knows
  };
  struct Player {
    std::string name = {};
    std::function<bool(int character)> owns;
    Past past = {};
  };

  std::function<std::optional<Player>(int account)> player;                // nothing: there is no such account
  std::function<void(Room::Player master, Room::Player other)> open_room;  // comes before they are told of it
  std::function<std::optional<bool>(const std::string& player, bool on_his_way)> missed;  // Hub::missed
  std::function<void(int account, const std::string& team)> meets;                        // a bot's side
  std::function<void(const std::string& match)> friends_are_done;           // two have met under it, or nobody came
  std::function<bool(int account, const std::string& address)> keeps_seat;  // Hub::keeps_seat
  std::function<void(const std::string& player, bool surely)> comes = [](auto&, bool) {};             // Hub::comes
  std::function<Room::State(const std::string& player)> state = [](auto&) { return Room::State(); };  // Hub::state
  Queue queue;
  std::size_t longest_piece = 1900;  // of a payload: a phone takes no frame above 2048 bytes

  Matchmaking();
  void frame(Phone& from, const records::Bytes& bytes);
  void ended(Phone& phone);
  void at(double seconds);
  // Whether he has left his last match without a word, and it is still known: it may have ended since. If it did so
  // before its first ball, there is nothing to hear.
  bool awaited(int account);

  struct Told {  // of his match
    records::ResponseConnectMatchMakingServer match;
    std::string friends;      // as what they arranged it; empty: it is no friends' match
    std::string from = {};    // where he has searched
    std::string wanted = {};  // what for
    JSON_FIELDS(match, friends, from, wanted)
  };
  void remember(int account, Told told);
  Told* last(int account);  // what he was told, for who comes back; nothing: he has had no match
  bool plays_a_friend(int account) {
    const auto* told = last(account);
    return told && !told->friends.empty();
  }  // in it

 private:
  // Nothing: he has no place there. Who goes back to it on purpose has one also when it is over.
  const records::ResponseConnectMatchMakingServer* last_match(int account, bool on_purpose);
  const records::ResponseConnectMatchMakingServer* match_of(const Search& who);  // where he belongs already
  bool search(Phone& from, const std::string& session, const records::Bytes& request);
  void pair(const Pairing& pair);
  Phone* phone_of(const Search& who) const;
  void tell(const Search& who, int event, const std::string& payload, bool success = true);  // how his search ended
  void tell(Phone& phone, int event, const std::string& payload, bool success);
  void tell_again(Phone& phone, records::ResponseConnectMatchMakingServer match);
  std::list<Phone*> phones_;  // who search
  std::vector<Search> returning_;
  std::map<int, std::vector<Told>> told_;  // by account
};

}  // namespace server
