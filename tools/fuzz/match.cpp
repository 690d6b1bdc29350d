// The messages of two clients during a match, and the game's answers. Whatever one client sends, the other's game
// understands what it receives, and the match ends.
#include <algorithm>

#include "engine/runtime/random.hpp"
#include "game/match/flow/match_confirmation.hpp"
#include "game/match/link/from_game_server.hpp"
#include "records/hub.hpp"
#include "server/hub/hub.hpp"
#include "server/hub/messages.hpp"
#include "server/second_player/match_player.hpp"
#include "tools/fuzz/fuzz.hpp"
#include "tools/fuzz/recording_transport.hpp"

using namespace records;

// Feeds the frames of two clients into one hub and checks what the hub sends back. Before each
// frame simulated time passes; then the frame goes to the hub or straight to the game's parsers,
// or, if empty, stands for a dropped connection. At the end both clients close, and the room must
// reach a result. The real inputs are recorded from two MatchPlayer objects that play each other
// over the same Match set-up.
const bool has_client_frames = true;

namespace {

constexpr const char* players[] = {"master", "other"};

// Passes the game a server's message. True: the game has accepted it.
bool is_accepted(int code, const MessageResponse& message) {
  // Codes without a case end in false, and so does a confirmation that can't be read. check_frame
  // tolerates that unless the code is one of the server's own.
  switch (code) {
    case GameEvents::BOTH_READY_DELIVERY:
      return game::both_ready_from(message).has_value();
    case GameEvents::MATCH_COMPLETE:
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      return game::result_from(message).has_value();
    case GameEvents::DELIVERY_SELECTED:
      return game::delivery_from(message).has_value();
    case GameEvents::SHOT_SELECTED:
      return game::shot_from(message).has_value();
    case GameEvents::DELIVERY_OUTCOME:
      return game::outcome_from(message).has_value();
    case GameEvents::UPDATE_POSITION:
      return game::position_from(message).has_value();
    case GameEvents::FIRST_TIME_JOIN_GAMES:  // matchmaking's messages come before it
      if (const auto match = read_proto<ResponseConnectMatchMakingServer>(message.MessageByte))
        return game::MatchConfirmation(*match).fault.empty();
  }
  return false;
}
// Messages of the server itself, whatever the clients have sent.
bool is_from_server(int code) {
  return code == GameEvents::BOTH_READY_DELIVERY || code == GameEvents::MATCH_COMPLETE ||
         code == GameEvents::MATCH_COMPLETE_SPECIAL;
}

struct Match {
  server::Hub hub;
  double now = 0;
  struct Phone {
    server::Hub::ClientStream stream;
    std::function<void(const Bytes&)> on_frame = [](auto&) {};
  } phones[2];

  Match() {
    // With a fixed seed the random numbers repeat from run to run, so an input that fails can fail
    // again.
    rt::seed_random(1);
    hub.open_room({players[0], 1, false, {0, 1, 2, 3, 4, 5, 6, 7}, 4},
                  {players[1], 2, false, {8, 9, 10, 11, 12, 13, 14, 15}, 12}, 3);
    for (auto& phone : phones) connect(phone);
  }
  // Gives the phone a new stream, whose first callback checks a frame before it hands it to
  // on_frame. The callback refers to the phone inside this Match, so a Match must not be moved or
  // copied once it is constructed. on_frame is looked up at the time of the call, so it may be set
  // after connecting, as played_frames does.
  void connect(Phone& phone) {
    phone.stream = {[&](Bytes frame) {
                      check_frame(frame);
                      phone.on_frame(frame);
                    },
                    [] {}, "", &phone == phones ? "10.0.0.1" : "10.0.0.2"};
  }
  void run_for(double seconds) {
    // The hub advances by at most 4 seconds at a time: run_for(10) goes to now + 4, + 8 and + 10.
    // Zero seconds do nothing.
    for (const double end = now + seconds; now < end;) hub.advance_to(now = std::min(end, now + 4));
  }
  static void check_frame(const Bytes& frame) {
    const auto head = read_header(frame);
    require(head.has_value(), "the server sends frames");
    if (head->kind != HubHeader::broadcast) return;
    const auto* message = server::HubMessage::by_callback(head->method);
    require(message, "a phone knows what it is told");
    if (message->code == GameEvents::EMOJI_CHAT) return;
    const auto broadcast = read_pack<HubBroadcast<MessageResponse>>(frame);
    require(broadcast.has_value(), "a phone can read what it is told");
    // The parsers run for whatever code gets this far, so an exception in one of them shows. A
    // refusal, however, counts only for the codes that is_from_server names.
    require(is_accepted(message->code, broadcast->argument) || !is_from_server(message->code),
            "the game takes what the server says");
  }
};

}  // namespace

void run_input(const std::string& bytes) {
  Match match;
  for (auto& [client, pause, frame] : split_frames(bytes)) {
    // A pause is in quarter seconds, so 10 means 2.5 seconds.
    match.run_for(pause / 4.);
    auto& phone = match.phones[client & 1];
    // Bit 1 takes the frame past the hub: clients 0 and 1 talk to the hub, while 2 and 3 end up
    // here. The answer of is_accepted is dropped, because another server may send what the game
    // refuses.
    if (client & 2) {  // another server's
      if (const auto message = read_pack<MessageResponse>(frame)) is_accepted(message->EventId, *message);
    } else if (!frame.empty()) match.hub.on_frame(phone.stream, frame);
    else match.hub.on_close(phone.stream), match.connect(phone);
  }
  // The room has to come to its result without either client, in 600 simulated seconds.
  for (auto& phone : match.phones) match.hub.on_close(phone.stream);
  constexpr double seconds_until_result = 600;
  match.run_for(seconds_until_result);
  require(std::ranges::all_of(match.hub.rooms(), [](auto& room) { return bool(room->result()); }),
          "a match that both have left is over");
}

// Played by two simulated players, without a link.
namespace {

// Records what two MatchPlayers send while they play. A player's frame lands in its
// RecordingTransport, is taken from there by the loop below and given to the hub; the hub's frames
// return through on_frame to the player's link events. It ends when both are done, or after 1500
// simulated seconds.
std::vector<ClientFrame> played_frames(server::Behaviour master, server::Behaviour other) {
  Match match;
  std::vector<ClientFrame> frames;
  std::shared_ptr<RecordingTransport> transports[2];
  std::shared_ptr<net::Events> events[2];
  std::unique_ptr<server::MatchPlayer> match_players[2];
  const server::Behaviour behaviours[] = {master, other};
  for (int i = 0; i < 2; ++i) {
    ResponseConnectMatchMakingServer confirmation;
    confirmation.Ms = players[i];
    confirmation.OpponentMs = players[!i];
    confirmation.isPlayerisMaster = i ? "0" : "1";
    confirmation.rid = std::to_string(i + 1);
    confirmation.botMode = "0";
    confirmation.teamConfiguration.wkpId = i ? 4 : 12;
    // A player's own profile comes first, then the opponent's: sides 0, 1 for player 0 and 1, 0
    // for player 1. Side 0 has characters 0 to 7 and side 1 has 8 to 15, as in the room that Match
    // opens.
    for (int side : {i, !i ? 1 : 0}) {
      auto& profile = confirmation.protoPlayerShortInfoList.emplace_back();
      profile.rId = std::to_string(side + 1);
      for (int character = 0; character < 8; ++character) profile.characters.push_back(side * 8 + character);
    }
    // The captured references are to the array slots, so a second connect replaces transport and
    // events there, and the loop and on_frame go on with the newest link.
    const auto connect = [&transport = transports[i], &event = events[i]] {
      net::Link link;
      link.transport = transport = std::make_shared<RecordingTransport>();
      event = link.on;
      return link;
    };
    match_players[i] = std::make_unique<server::MatchPlayer>(confirmation, behaviours[i], connect, [](auto&) {});
    match.phones[i].on_frame = [&event = events[i]](auto& frame) { event->data(*frame); };
  }
  bool is_open[2] = {};
  double last_frame_time = 0;
  for (double now = 0; now < 1500 && !(match_players[0]->is_done() && match_players[1]->is_done());
       match.run_for(0.25), now = match.now)
    for (int i = 0; i < 2; ++i) {
      match_players[i]->step(now);
      // Until the player has called connect there is neither a transport to empty nor an event to
      // raise.
      if (!transports[i]) continue;
      if (!std::exchange(is_open[i], true)) events[i]->open();
      while (!transports[i]->sent.empty()) {
        // The frame leaves the queue before the hub sees it, since the hub's answer can make the
        // player send again during that call; the loop then picks up the addition.
        const auto frame = std::move(transports[i]->sent.front());
        transports[i]->sent.pop_front();
        // The gap since the last frame, in quarter seconds and capped: 2.5 seconds give 10, and
        // 100 seconds give 255, because 400 doesn't fit into a byte.
        frames.push_back({std::uint8_t(i), std::uint8_t(std::min(255., (now - last_frame_time) * 4)), frame});
        last_frame_time = now;
        match.hub.on_frame(match.phones[i].stream, frame);
      }
    }
  return frames;
}

}  // namespace

std::vector<std::string> real_inputs() {
  server::Behaviour default_player, leaving_player, asks_for_rematch, accepts_rematch;
  leaving_player.leaves_at = 2;
  leaving_player.returns_after = 20;
  asks_for_rematch.outcomes = {wicket};
  asks_for_rematch.rematch = server::Behaviour::Rematch::asks;
  accepts_rematch.outcomes = {1};
  accepts_rematch.rematch = server::Behaviour::Rematch::accepts;
  auto match_with_absence = played_frames(default_player, leaving_player);
  // Without the min, resize would pad a short recording with empty frames, which run_input takes
  // for disconnects.
  match_with_absence.resize(std::min<std::size_t>(match_with_absence.size(), 30));
  const auto full_match = played_frames(asks_for_rematch, accepts_rematch);
  std::vector<std::string> inputs{join_frames(full_match), join_frames(match_with_absence)};
  for (const std::size_t frame_count : {8, 20, 60})
    inputs.push_back(join_frames(
        {full_match.begin(), full_match.begin() + std::ptrdiff_t(std::min(frame_count, full_match.size()))}));
  return inputs;
}
