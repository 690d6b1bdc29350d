// The game server: all rooms, and the phones connected to them. It reads frames, checks who sent them and answers each
// call. It has no sockets: frames come and go through its functions.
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
  struct ClientStream {
    std::function<void(records::Bytes frame)> send;
    std::function<void()> close;     // closes the stream when another one takes over the player
    std::string player;              // match id; empty until the player joins
    std::string address = {};        // of the client
    std::string key = {};            // secret id of the client's device; empty for other programs of this machine
    int last_call_id = 0;            // its id; calls with the same or a lower one are duplicates
    double calls_counted_since = 0;  // start of the second in which `calls` are counted
    int calls = 0;
  };

  std::function<std::string(int account)> key_of;  // id of the account's own device

  // Opens a room for two players whom matchmaking has paired. Each knows both match ids, and nobody else knows them.
  Room& open_room(Room::Player master, Room::Player second, int overs);
  void restore_match(const Room::FinishedMatch& match);  // restores a match that ended before this server started
  void advance_to(double seconds);                       // advances the clock and removes closed rooms
  void abort_matches();                                  // the server quits: see Room::abort

  void on_frame(ClientStream& from, const records::Bytes& bytes);
  void on_close(ClientStream& stream);
  // The player's client has started again and shows this key. A link that still seems open belongs to the dead process.
  void on_client_restart(int account, const std::string& key);

  const std::vector<std::unique_ptr<Room>>& rooms() const { return rooms_; }
  Room* room_of(const std::string& player) const;  // takes a match id
  Room* last_match(int account) const;             // null once its room is gone
  Room* running_match(int account) const;          // the last match, unless it is decided
  bool is_playing(int account) const;              // is connected to a running match
  void mark_reported_by(int account);              // marks the player's finished matches as booked
  // Whether a searching player has a match to return to, and if so, whether they are its master. A player who searches
  // although a room is open has missed the confirmation, and so may the opponent have. `wants_to_return`: the client
  // asks to return. Then a match that it has joined counts even if it is over.
  std::optional<bool> return_as_master(const std::string& player, bool wants_to_return = false) const;
  void expect_player(const std::string& player, bool is_informed);  // see Room::expect_player
  Room::State state(const std::string& player) const;

 private:
  struct Call;
  Call read_call(const ClientStream& from, int method, const records::Bytes& frame) const;
  std::optional<records::MessageResponse> handle_call(ClientStream& from, const Call& call);
  records::MessageResponse join_room(ClientStream& from, const Call& call, Room& room);
  records::MessageResponse send_final_result(ClientStream& from, const Call& call, const Room::Texts& result);
  bool is_own_device(const std::string& key, const std::string& player) const;
  bool may_speak_for(const ClientStream& stream, const std::string& player) const;
  void assign_player(ClientStream& stream, const std::string& player);
  Room::SendMessage message_sender();
  void queue_message(const Room& room, const std::string& player, const Room::Message& message);
  void send_queued_messages();

  std::vector<std::unique_ptr<Room>> rooms_;
  std::map<std::string, Room::Texts> final_results_;  // results of removed rooms, by match id
  std::map<std::string, ClientStream*> streams_;      // by match id
  struct Phone {
    std::string address;         // last known or expected one
    bool is_own_device = false;  // it has shown the account's key
  };
  std::map<std::string, Phone> phones_;  // by match id
  // Receiver and frame; sent after the reply to the call that caused them.
  std::vector<std::pair<std::string, records::Bytes>> queued_messages_;
  double clock_ = 0, now_ = 0;  // as passed to `advance_to`, and the same without this machine's stalls
};

}  // namespace server
