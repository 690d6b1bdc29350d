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
#include "tools/fuzz/wire.hpp"

using namespace records;

const bool takes_talks = true;

namespace {

constexpr const char* players[] = {"master", "other"};

// Passes the game a server's message. True: the game has accepted it.
bool hear(int code, const MessageResponse& told) {
  switch (code) {
    case GameEvents::BOTH_READY_DELIVERY:
      return game::both_ready_from(told).has_value();
    case GameEvents::MATCH_COMPLETE:
    case GameEvents::MATCH_COMPLETE_SPECIAL:
      return game::result_from(told).has_value();
    case GameEvents::DELIVERY_SELECTED:
      return game::delivery_from(told).has_value();
    case GameEvents::SHOT_SELECTED:
      return game::shot_from(told).has_value();
    case GameEvents::DELIVERY_OUTCOME:
      return game::outcome_from(told).has_value();
    case GameEvents::UPDATE_POSITION:
      return game::position_from(told).has_value();
    case GameEvents::FIRST_TIME_JOIN_GAMES:  // matchmaking's messages come before it
      if (const auto match = read_proto<ResponseConnectMatchMakingServer>(told.MessageByte))
        return game::MatchConfirmation(*match).fault.empty();
  }
  return false;
}
// Messages of the server itself, whatever the clients have sent.
bool is_its_own(int code) {
  return code == GameEvents::BOTH_READY_DELIVERY || code == GameEvents::MATCH_COMPLETE ||
         code == GameEvents::MATCH_COMPLETE_SPECIAL;
}

struct Match {
  server::Hub hub;
  double now = 0;
  struct Phone {
    server::Hub::Stream stream;
    std::function<void(const Bytes&)> hears = [](auto&) {};
  } phones[2];

  Match() {
    rt::seed_random(1);
    hub.open_room({players[0], 1, false, {0, 1, 2, 3, 4, 5, 6, 7}, 4},
                  {players[1], 2, false, {8, 9, 10, 11, 12, 13, 14, 15}, 12}, 3);
    for (auto& phone : phones) connect(phone);
  }
  void connect(Phone& phone) {
    phone.stream = {[&](Bytes frame) {
                      understand(frame);
                      phone.hears(frame);
                    },
                    [] {}, "", &phone == phones ? "10.0.0.1" : "10.0.0.2"};
  }
  void pass(double seconds) {
    for (const double end = now + seconds; now < end;) hub.at(now = std::min(end, now + 4));
  }
  static void understand(const Bytes& frame) {
    const auto head = read_head(frame);
    demand(head.has_value(), "the server sends frames");
    if (head->kind != HubHead::broadcast) return;
    const auto* message = server::HubMessage::heard(head->method);
    demand(message, "a phone knows what it is told");
    if (message->code == GameEvents::EMOJI_CHAT) return;
    const auto told = read_pack<HubBroadcast<MessageResponse>>(frame);
    demand(told.has_value(), "a phone can read what it is told");
    demand(hear(message->code, told->argument) || !is_its_own(message->code), "the game takes what the server says");
  }
};

}  // namespace

void take(const std::string& bytes) {
  Match match;
  for (auto& [who, after, frame] : talk(bytes)) {
    match.pass(after / 4.);
    auto& phone = match.phones[who & 1];
    if (who & 2) {  // another server's
      if (const auto told = read_pack<MessageResponse>(frame)) hear(told->EventId, *told);
    } else if (!frame.empty()) match.hub.frame(phone.stream, frame);
    else match.hub.ended(phone.stream), match.connect(phone);
  }
  for (auto& phone : match.phones) match.hub.ended(phone.stream);
  constexpr double a_while = 600;
  match.pass(a_while);
  demand(std::ranges::all_of(match.hub.rooms(), [](auto& room) { return bool(room->result()); }),
         "a match that both have left is over");
}

// Played by two simulated players, without a link.
namespace {

std::vector<Word> played(server::Manner master, server::Manner other) {
  Match match;
  std::vector<Word> all;
  std::shared_ptr<Wire> wires[2];
  std::shared_ptr<net::Events> events[2];
  std::unique_ptr<server::MatchPlayer> sides[2];
  const server::Manner manners[] = {master, other};
  for (int i = 0; i < 2; ++i) {
    ResponseConnectMatchMakingServer found;
    found.Ms = players[i], found.OpponentMs = players[!i], found.isPlayerisMaster = i ? "0" : "1";
    found.rid = std::to_string(i + 1), found.botMode = "0", found.teamConfiguration.wkpId = i ? 4 : 12;
    for (int side : {i, !i ? 1 : 0}) {
      auto& profile = found.protoPlayerShortInfoList.emplace_back();
      profile.rId = std::to_string(side + 1);
      for (int man = 0; man < 8; ++man) profile.characters.push_back(side * 8 + man);
    }
    const auto dial = [&wire = wires[i], &hears = events[i]] {
      net::Link link;
      link.wire = wire = std::make_shared<Wire>(), hears = link.on;
      return link;
    };
    sides[i] = std::make_unique<server::MatchPlayer>(found, manners[i], dial, [](auto&) {});
    match.phones[i].hears = [&hears = events[i]](auto& frame) { hears->data(*frame); };
  }
  bool open[2] = {};
  double last = 0;
  for (double now = 0; now < 1500 && !(sides[0]->gone() && sides[1]->gone()); match.pass(0.25), now = match.now)
    for (int i = 0; i < 2; ++i) {
      sides[i]->step(now);
      if (!wires[i]) continue;
      if (!std::exchange(open[i], true)) events[i]->open();
      while (!wires[i]->sent.empty()) {
        const auto frame = std::move(wires[i]->sent.front());
        wires[i]->sent.pop_front();
        all.push_back({std::uint8_t(i), std::uint8_t(std::min(255., (now - last) * 4)), frame});
        last = now;
        match.hub.frame(match.phones[i].stream, frame);
      }
    }
  return all;
}

}  // namespace

std::vector<std::string> real_ones() {
  server::Manner plays, leaves, all_out, wins;
  leaves.leaves_at = 2, leaves.returns_after = 20;
  all_out.outcomes = {wicket}, all_out.rematch = server::Manner::Rematch::asks;
  wins.outcomes = {1}, wins.rematch = server::Manner::Rematch::accepts;
  auto absence = played(plays, leaves);
  absence.resize(std::min<std::size_t>(absence.size(), 30));
  const auto whole = played(all_out, wins);
  std::vector<std::string> all{bytes_of(whole), bytes_of(absence)};
  for (const std::size_t words : {8, 20, 60})
    all.push_back(bytes_of({whole.begin(), whole.begin() + std::ptrdiff_t(std::min(words, whole.size()))}));
  return all;
}
