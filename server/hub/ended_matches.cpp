#include "server/hub/ended_matches.hpp"

#include "server/hub/link.hpp"
#include "server/matchmaking/link.hpp"
#include "server/server.hpp"

namespace server {
namespace {

constexpr int an_evening = 4 * 3600;  // seconds

const bool tables = schema("ended_matches", R"(
  CREATE TABLE ended_matches(rid INTEGER PRIMARY KEY REFERENCES accounts, ended INT NOT NULL, match TEXT NOT NULL,
    told TEXT NOT NULL) STRICT;
)");

}  // namespace

void keep_ended_match(Server& server, const Room& room) {
  const auto match = records::write_json(room.ended());
  auto& matchmaking = server.find<MatchmakingLink>().matchmaking;
  for (auto& seat : room.seats())
    if (const auto* told = matchmaking.last(seat.account);
        !seat.bot && !seat.has_booked && told && told->match.Ms == seat.id)
      server.accounts.db.run("INSERT OR REPLACE INTO ended_matches VALUES(?, ?, ?, ?)", seat.account, server.utc(),
                             match, records::write_json(*told));
}

void forget_last_match(Server& server, const Room& room) {
  for (auto& seat : room.seats())
    if (!seat.bot) server.accounts.db.run("DELETE FROM ended_matches WHERE rid = ?", seat.account);
}

void match_is_booked(Server& server, int account, std::int64_t ended_at) {
  constexpr int sooner_than_another = 30;  // seconds; the report of an earlier match may arrive late
  // An end in the future means that the clock was set back since.
  server.accounts.db.run("DELETE FROM ended_matches WHERE rid = ? AND (ended <= ? OR ended > ?)", account,
                         ended_at + sooner_than_another, server.utc() + sooner_than_another);
  auto& hub = server.find<HubLink>().hub;
  if (server.accounts.db.changed()) return hub.is_booked_by(account);
  // For a player who left for good, the match is over before the opponent has won.
  if (auto* runs = hub.running_match(account); runs && runs->had_begun(double(server.utc() - ended_at)))
    runs->is_booked_by(account);
}

void recall_ended_matches(Server& server) {
  auto& db = server.accounts.db;
  db.run("DELETE FROM ended_matches WHERE ended < ?", server.utc() - an_evening);
  for (auto& [rid, match, told] :
       db.rows<int, std::string, std::string>("SELECT rid, match, told FROM ended_matches")) {
    server.find<HubLink>().hub.open_again(rt::read_json<Room::Ended>(match));
    server.find<MatchmakingLink>().matchmaking.remember(rid, rt::read_json<Matchmaking::Told>(told));
  }
}

}  // namespace server
