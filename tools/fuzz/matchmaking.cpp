// Three clients look for an opponent. No search may last for ever, and every client that is told of a match must find
// its room.
#include "records/matchmaking.hpp"

#include "engine/runtime/random.hpp"
#include "server/hub/hub.hpp"
#include "server/matchmaking/matchmaking.hpp"
#include "tools/fuzz/fuzz.hpp"

using namespace records;

// Runs the matchmaking server together with the hub in which it opens rooms, on one simulated
// clock, with frames from three clients. Each client's callback checks what it is sent, puts the
// pieces of a confirmation together and asks the hub for the room. At the end the three
// disconnect, and one second later the queue must be empty.
const bool has_client_frames = true;

namespace {

constexpr int phones = 3;
enum Event { connect = 1, confirmation = 5 };

struct Phone {
  server::Matchmaking::Phone link;
  std::string received;  // in pieces
};

}  // namespace

void run_input(const std::string& bytes) {
  rt::seed_random(1);
  server::Hub hub;
  server::Matchmaking matchmaking;
  // Accounts 1 to 3 exist and own characters 0 to 39. Another number finds no player, which an
  // input can easily ask for.
  matchmaking.find_player = [](int account) -> std::optional<server::Matchmaking::Player> {
    if (account < 1 || account > phones) return {};
    return server::Matchmaking::Player{
        "Player", [](int character) { return character < 40; }, {100 * account, account}};
  };
  matchmaking.return_as_master = [&](auto& player, bool is_joining) {
    return hub.return_as_master(player, is_joining);
  };
  matchmaking.open_room = [&](auto master, auto other) { hub.open_room(master, other, 3); };

  // Created at full size, because the callbacks below keep references to the elements, and growing
  // the vector would leave them dangling.
  std::vector<Phone> clients(phones);
  for (auto& phone : clients) {
    phone.link.server_address = "127.0.0.1";
    phone.link.send = [&](Bytes frame) {
      const auto message = read_proto<MessageReciveMatchMakingServer>(frame);
      require(message.has_value(), "a phone can read what it is told");
      if (message->eventid != std::to_string(confirmation)) return;
      phone.received += message->message.value_or("");
      // Status -1 marks a piece with more to follow, so it is only appended. Another status
      // completes the record, and the exchange below empties the buffer for the next one.
      if (message->status == "-1") return;
      const auto match = read_proto<ResponseConnectMatchMakingServer>(std::exchange(phone.received, {}));
      // Status 1 needs a room that the hub finds under the match's Ms; with other statuses it is
      // enough that the record can be read.
      require(match && (message->status != "1" || hub.room_of(match->Ms)), "a match that was confirmed has its room");
    };
  }
  double now = 0;
  const auto run_for = [&](double seconds) {
    // Both servers move in whole seconds, the hub first, so times are rounded up: a pause of 5 is
    // 1.25 seconds and takes two steps.
    for (const double end = now + seconds; now < end;) hub.advance_to(now += 1), matchmaking.advance_to(now);
  };
  for (auto& [client, pause, frame] : split_frames(bytes)) {
    run_for(pause / 4.);
    // Client bytes wrap around: 3 is the first phone again.
    auto& phone = clients[client % phones];
    if (frame.empty()) matchmaking.on_close(phone.link);
    else matchmaking.on_frame(phone.link, frame);
  }
  for (auto& phone : clients) matchmaking.on_close(phone.link);
  run_for(1);
  require(matchmaking.queue.waiting().empty(), "who has gone doesn't search any more");
}

std::vector<std::string> real_inputs() {
  const auto search = [](int account, const char* tournament, const char* friends, const char* fresh) {
    RequestConnectMatchMakingServer request;
    request.isFreshGame = fresh;
    auto& match_info = request.matchMakingInfo.emplace();
    match_info.tournamnetId = tournament;
    match_info.playingWithFriendMatchId = friends;
    match_info.matchDay = "D0";
    match_info.winPercentage = "0";
    match_info.LastPlayedBotTeamId = "0";
    request.teamConfiguration = server::bot_teams().front().side;
    request.selectedId = {0, 0, 0, 0, 0};
    auto& profile = request.protoPlayerShortInfo.emplace();
    profile.name = "Ann";
    profile.trophy = "100";
    profile.country = "IN";
    const auto number = std::to_string(account);
    return ClientFrame{std::uint8_t(account - 1), 4,
                       *write_proto(MessageSendMatchMakingServer{std::to_string(connect), number, "s" + number,
                                                                 write_proto(request)})};
  };
  // Account 1 is client 0, and the pause of 20 puts five seconds before the event.
  const auto event_frame = [](int account, int event) {
    const auto number = std::to_string(account);
    return ClientFrame{std::uint8_t(account - 1), 20,
                       *write_proto(MessageSendMatchMakingServer{std::to_string(event), number, "s" + number})};
  };
  // The second input has one client search again with isFreshGame 0. In the third, three clients
  // share one friends' id, one more than a room takes.
  return {
      join_frames({search(1, "5000", "", "1"), event_frame(1, 3), search(2, "5000", "", "1"), event_frame(1, 7),
                   event_frame(2, 7)}),
      join_frames({search(1, "5000", "", "1"), event_frame(1, 3), event_frame(1, 4), event_frame(1, 7),
                   search(1, "5000", "", "0")}),
      join_frames({search(1, "7000", "link", "1"), search(2, "7000", "link", "1"), search(3, "7000", "link", "1")})};
}
