// The game server: all rooms, and the phones on their streams. It reads frames, checks who speaks, and answers each
// call. It has no links: frames come and go through its functions.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "records/hub.hpp"
#include "server/hub/room.hpp"

namespace server {

class Hub {
 public:
  struct Stream {
    std::function<void(records::Bytes frame)> send;
    std::function<void()> end;  // somebody else speaks for this player now
    std::string player;         // match id, once he has joined
    std::string address = {};   // of his computer
    std::string key = {};       // his game has one that nobody else knows, or none
    int last_call = 0;          // its number: one that comes twice is heard once
    double calls_since = 0;     // this second began then
    int calls = 0;              // in it
  };

  std::function<std::string(int account)> key_of;  // that of his game, as far as it is known

  // Two players whom matchmaking has brought together. Their match ids are known to them alone, but each knows both.
  Room& open_room(Room::Player master, Room::Player other, int overs);
  void open_again(const Room::Ended& match);  // one that ended before this server began
  void at(double seconds);                    // how late it is now; clears away what is over
  void call_off();                            // the server goes: who plays hears that nobody has lost

  void frame(Stream& from, const records::Bytes& bytes);
  void ended(Stream& stream);
  // His game does, which has this key: what he still seems to be linked by is a dead one's.
  void starts_anew(int account, const std::string& key);

  const std::vector<std::unique_ptr<Room>>& rooms() const { return rooms_; }
  Room* room_of(const std::string& player) const;  // by match id
  Room* last_match(int account) const;             // as long as it is kept
  Room* running_match(int account) const;          // his last, unless it is decided
  bool plays(int account) const;                   // in one that runs, and his link stands
  // His own device plays, or may still come back to its match from another address: whoever searches in his name at
  // this one is somebody else.
  bool keeps_seat(int account, const std::string& address) const;
  void is_booked_by(int account);  // each match of his that is over
  // Whether his opponent waits for him in a match that runs, and then whether he is its master. Who is already on his
  // way back belongs there whatever has happened since: it may be over. Who searches on although a room is open for him
  // has lost the word of it with his link, and so may the other have.
  std::optional<bool> missed(const std::string& player, bool on_his_way = false) const;
  void comes(const std::string& player, bool surely);  // Room::comes
  Room::State state(const std::string& player) const;

 private:
  struct Call;
  Call read(const Stream& from, int method, const records::Bytes& frame) const;
  std::optional<records::MessageResponse> answer(Stream& from, const Call& call);
  records::MessageResponse enter(Stream& from, const Call& call, Room& room);
  records::MessageResponse tell_verdict(Stream& from, const Call& call, const Room::Texts& verdict);
  bool is_own(const std::string& key, const std::string& player) const;
  bool may_speak_for(const Stream& stream, const std::string& player) const;
  void speaks_for(Stream& stream, const std::string& player);
  Room::Say says();
  void say(const Room& room, const std::string& player, const Room::Message& message);
  void send_said();

  std::vector<std::unique_ptr<Room>> rooms_;
  std::map<std::string, Room::Texts> verdicts_;  // of rooms that have gone, by match id
  std::map<std::string, Stream*> streams_;       // by match id
  struct Phone {
    std::string address;  // from which it has come, or is awaited
    std::string key;      // that it has shown: its device's id
    bool is_own = false;  // the device is his account's own: he plays, and nobody in his name
  };
  std::map<std::string, Phone> phones_;                       // by match id
  std::vector<std::pair<std::string, records::Bytes>> said_;  // to whom: it leaves after the reply to him who caused it
  double clock_ = 0, now_ = 0;  // as it was told, and without the time in which this machine stood still
};

}  // namespace server
