#include "server/hub/ended_matches.hpp"

#include "records/account.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/matchmaking/link.hpp"
#include "server/server.hpp"

namespace server {
namespace {

const bool tables = schema("ended_matches", R"(
  CREATE TABLE ended_matches(rid INTEGER PRIMARY KEY REFERENCES accounts, ended INT NOT NULL, match TEXT NOT NULL,
    told TEXT NOT NULL) STRICT;
  CREATE TABLE matches_not_lost(rid INTEGER PRIMARY KEY REFERENCES accounts, match TEXT NOT NULL) STRICT;
)");
const bool registered = extend_player_information([](Account& account, records::ProtoPlayerInformationResponse& all) {
  all.MatchNotLost =
      account.db.scalar<std::string>("SELECT match FROM matches_not_lost WHERE rid = ?", account.rid).value_or("");
});

}  // namespace

void store_begun_match(Server& server, const Room& room) {
  for (auto& seat : room.seats())  // a bot has no account
    server.accounts.db.run("INSERT OR REPLACE INTO matches_not_lost SELECT rid, ? FROM accounts WHERE rid = ?", seat.id,
                           seat.account);
}

void store_ended_match(Server& server, const Room& room) {
  if (const auto* loser = room.loser())
    server.accounts.db.run("DELETE FROM matches_not_lost WHERE rid = ? AND match = ?", loser->account, loser->id);
  const auto match = records::write_json(room.finished_match());
  auto& matchmaking = server.find<MatchmakingLink>().matchmaking;
  for (auto& seat : room.seats())
    if (const auto* confirmation = matchmaking.last_confirmation(seat.account);
        !seat.bot && !seat.has_reported_result && confirmation && confirmation->match.Ms == seat.id)
      server.accounts.db.run("INSERT OR REPLACE INTO ended_matches VALUES(?, ?, ?, ?)", seat.account, server.utc(),
                             match, records::write_json(*confirmation));
}

void delete_last_ended_match(Server& server, const Room& room) {
  for (auto& seat : room.seats())
    if (!seat.bot) server.accounts.db.run("DELETE FROM ended_matches WHERE rid = ?", seat.account);
}

void on_match_reported(Server& server, int account, std::int64_t ended_at, int runs_given, int wickets_taken) {
  constexpr int report_delay_seconds = 30;  // the report of an earlier match may arrive late
  // An end in the future means that the clock was set back since.
  server.accounts.db.run("DELETE FROM ended_matches WHERE rid = ? AND (ended <= ? OR ended > ?)", account,
                         ended_at + report_delay_seconds, server.utc() + report_delay_seconds);
  auto& hub = server.find<HubLink>().hub;
  if (server.accounts.db.changed_rows()) return hub.mark_reported_by(account);
  // For a player who left for good, the match is over before the opponent has won.
  if (auto* running = hub.running_match(account); running && running->had_begun(double(server.utc() - ended_at))) {
    running->mark_reported_by(account);
    running->accept_bowlers_figures(account, runs_given, wickets_taken);
  }
}

void restore_ended_matches(Server& server) {
  auto& db = server.accounts.db;
  db.run("DELETE FROM ended_matches WHERE ended < ?", server.utc() - missed_result_kept_seconds);
  for (auto& [rid, match, confirmation] :
       db.rows<int, std::string, std::string>("SELECT rid, match, told FROM ended_matches")) {
    server.find<HubLink>().hub.restore_match(rt::read_json<Room::FinishedMatch>(match));
    server.find<MatchmakingLink>().matchmaking.remember(rid, rt::read_json<Matchmaking::Confirmation>(confirmation));
  }
}

}  // namespace server
