// Three clients look for an opponent. No search may last for ever, and every client that is told of a match must find
// its room.
#include "records/matchmaking.hpp"

#include "engine/runtime/random.hpp"
#include "server/hub/hub.hpp"
#include "server/matchmaking/matchmaking.hpp"
#include "tools/fuzz/fuzz.hpp"

using namespace records;

const bool takes_talks = true;

namespace {

constexpr int phones = 3;
enum Event { connect = 1, confirmation = 5 };

struct Phone {
  server::Matchmaking::Phone link;
  std::string told;  // in pieces
};

}  // namespace

void take(const std::string& bytes) {
  rt::seed_random(1);
  server::Hub hub;
  server::Matchmaking matchmaking;
  matchmaking.player = [](int account) -> std::optional<server::Matchmaking::Player> {
    if (account < 1 || account > phones) return {};
    return server::Matchmaking::Player{
        "Player", [](int character) { return character < 40; }, {100 * account, account}};
  };
  matchmaking.missed = [&](auto& player, bool on_his_way) { return hub.missed(player, on_his_way); };
  matchmaking.open_room = [&](auto master, auto other) { hub.open_room(master, other, 3); };

  std::vector<Phone> all(phones);
  for (auto& phone : all) {
    phone.link.here = "127.0.0.1";
    phone.link.send = [&](Bytes frame) {
      const auto message = read_proto<MessageReciveMatchMakingServer>(frame);
      demand(message.has_value(), "a phone can read what it is told");
      if (message->eventid != std::to_string(confirmation)) return;
      phone.told += message->message.value_or("");
      if (message->status == "-1") return;
      const auto match = read_proto<ResponseConnectMatchMakingServer>(std::exchange(phone.told, {}));
      demand(match && (message->status != "1" || hub.room_of(match->Ms)), "a match that was confirmed has its room");
    };
  }
  double now = 0;
  const auto pass = [&](double seconds) {
    for (const double end = now + seconds; now < end;) hub.at(now += 1), matchmaking.at(now);
  };
  for (auto& [who, after, frame] : talk(bytes)) {
    pass(after / 4.);
    auto& phone = all[who % phones];
    if (frame.empty()) matchmaking.ended(phone.link);
    else matchmaking.frame(phone.link, frame);
  }
  for (auto& phone : all) matchmaking.ended(phone.link);
  pass(1);
  demand(matchmaking.queue.waiting().empty(), "who has gone doesn't search any more");
}

std::vector<std::string> real_ones() {
  const auto search = [](int account, const char* tournament, const char* friends, const char* fresh) {
    RequestConnectMatchMakingServer request;
    request.isFreshGame = fresh;
    auto& wishes = request.matchMakingInfo.emplace();
    wishes.tournamnetId = tournament, wishes.playingWithFriendMatchId = friends, wishes.matchDay = "D0";
    wishes.winPercentage = "0", wishes.LastPlayedBotTeamId = "0";
    request.teamConfiguration = server::bot_teams().front().side;
    request.selectedId = {0, 0, 0, 0, 0};
    auto& profile = request.protoPlayerShortInfo.emplace();
    profile.name = "Ann", profile.trophy = "100", profile.country = "IN";
    const auto number = std::to_string(account);
    return Word{std::uint8_t(account - 1), 4,
                *write_proto(
                    MessageSendMatchMakingServer{std::to_string(connect), number, "s" + number, write_proto(request)})};
  };
  const auto say = [](int account, int event) {
    const auto number = std::to_string(account);
    return Word{std::uint8_t(account - 1), 20,
                *write_proto(MessageSendMatchMakingServer{std::to_string(event), number, "s" + number})};
  };
  return {bytes_of({search(1, "5000", "", "1"), say(1, 3), search(2, "5000", "", "1"), say(1, 7), say(2, 7)}),
          bytes_of({search(1, "5000", "", "1"), say(1, 3), say(1, 4), say(1, 7), search(1, "5000", "", "0")}),
          bytes_of({search(1, "7000", "link", "1"), search(2, "7000", "link", "1"), search(3, "7000", "link", "1")})};
}
