// A player's name, country and trophies.
#include <algorithm>

#include "engine/storage/table.hpp"
#include "records/account.hpp"
#include "records/player_name.hpp"
#include "server/hub/ended_matches.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

// Keeps one row per account with name, country and trophies, and serves the requests and orders
// that change it. Clients report `trophies`, while `possible_trophies` is a ceiling that
// `allow_victory` raises; the computed column `ranked_trophies` is the smaller of the two, so 500
// trophies with 131 possible count as 131. Reports and orders for trophies both end in
// `set_trophies`, which checks the range and keeps the highest number up to date. `arena_of` turns
// a number of trophies into an arena, for the player information as well as for `arena`.
const bool tables = schema("players", R"(
  CREATE TABLE players(rid INTEGER PRIMARY KEY REFERENCES accounts, name TEXT NOT NULL,
    renamed INT NOT NULL DEFAULT 0, country TEXT NOT NULL DEFAULT '',
    trophies INT NOT NULL DEFAULT 0 CHECK(trophies >= 0), highest_trophies INT NOT NULL DEFAULT 0) STRICT;
  CREATE INDEX players_by_trophies ON players(trophies);
  ALTER TABLE players ADD COLUMN possible_trophies INT NOT NULL DEFAULT 100;
  UPDATE players SET possible_trophies = trophies + 100;
  ALTER TABLE players ADD COLUMN ranked_trophies INT AS (min(trophies, possible_trophies));
)");
// A new player's first victories need no server. They bring less than this.
constexpr int trophies_without_server = 100;
// An existing row stays, and with it a name that the player has chosen. The columns left out take
// their defaults, so a new player starts with 0 trophies and 100 possible ones.
const bool initializer_registered = register_account_initializer([](Account& account) {
  account.db.run("INSERT OR IGNORE INTO players(rid, name) VALUES(?, ?)", account.rid,
                 "Player" + std::to_string(account.rid));
});

// Empty text fails the first check too, as it has no character other than a blank. The limit
// counts bytes, so a letter outside ASCII uses up more than one.
void check_text(const std::string& text, std::size_t max_bytes) {
  check(text.find_first_not_of(' ') != text.npos, "nothing but blanks");
  check(text.size() <= max_bytes, "too long");
  // The character must be unsigned: where char is signed, the bytes of UTF-8 letters would be
  // negative, thus below a blank, and names with accents would be refused.
  check(std::ranges::none_of(text, [](unsigned char c) { return c < ' ' || c == 127; }),
        "characters that nobody can see");
}

// "3%Storm" is the player's third name, however often the request comes. Without a number the count stays.
RecordAndText<ProtoName> rename(Account& account, const NameRequest& request) {  // clients read either form
  std::string name = request.Name.value_or("");
  // In "3%Storm" the first percent sign is at index 1: "3" is read as the count, and erasing two
  // characters leaves "Storm".
  if (const auto end = name.find('%'); end != name.npos) {
    int count = 0;
    check(rt::read_value(std::string_view(name).substr(0, end), count) && count > 0, "no number before the name");
    account.db.run("UPDATE players SET renamed = ? WHERE rid = ?", count, account.rid);
    name.erase(0, end + 1);
  }
  check(is_player_name(name), "no name for a player");
  account.db.run("UPDATE players SET name = ? WHERE rid = ?", name, account.rid);
  // Read back from the table because a request without a number leaves the stored count, and the
  // answer has to carry it.
  const auto renamed = account.db.scalar<int>("SELECT renamed FROM players WHERE rid = ?", account.rid).value_or(0);
  return {{name, renamed}, name};
}

std::string set_country(Account& account, const std::string& country) {
  check_text(country, 64);
  account.db.run("UPDATE players SET country = ? WHERE rid = ?", country, account.rid);
  return country;
}

struct Arena {
  int currentArenaIndex = 0, nextArenaTrophiesRequired = 0;
  TABLE_ROW(currentArenaIndex, nextArenaTrophiesRequired)
};
// Takes the first row whose limit is not below the trophies, so the rows must be in rising order
// and there must be at least one. The limit itself still belongs to its row: with limits of 100
// and 300, 100 trophies give the first row and 101 the second. Above the last limit the last row
// holds.
int arena_of(int trophies) {
  static const auto arenas = rt::read_table<Arena>("arenas");
  const auto found = std::ranges::find_if(arenas, [&](auto& one) { return trophies <= one.nextArenaTrophiesRequired; });
  return found == arenas.end() ? arenas.back().currentArenaIndex : found->currentArenaIndex;
}

// Needs the row that the initializer creates, as `value` throws without one. The highest arena
// follows from the highest trophies, so defeats don't lower it.
void add_player(Account& account, ProtoPlayerInformationResponse& all) {
  const auto [name, renamed, country, trophies, highest] =
      account.db
          .row<std::string, int, std::string, int, int>(
              "SELECT name, renamed, country, trophies, highest_trophies FROM players WHERE rid = ?", account.rid)
          .value();
  all.UserInfo = {name, league_team(account), "", country, "", renamed};
  all.Trophies = trophies;
  all.HighestTrophy = highest;
  all.HighestArenaIndex = arena_of(highest);
}

int trophies_of(Database& db, int rid) {
  return db.scalar<int>("SELECT trophies FROM players WHERE rid = ?", rid).value_or(0);
}
constexpr int most_trophies_of_a_match = 31;  // won or lost

// This is how a client reports the trophies lost by leaving a match for good, so that match is booked. A device that
// was offline since may not know what the player has won on another one, so the report costs no more than one defeat.
ProtoTrophy report_trophies(Account& account, const TrophyRequest& request) {
  if (account.server && !account.server->find<HubLink>().hub.is_playing(account.rid))
    on_match_reported(*account.server, account.rid, account.now);
  // With 200 trophies stored, a report of 50 becomes 169, while 190 or 250 pass as they are. Below
  // 31 trophies the floor is negative, and a negative report is then refused by `set_trophies`.
  // The answer is the stored number, which may differ from the reported one.
  return {
      set_trophies(account, std::max(request.Trophy, trophies_of(account.db, account.rid) - most_trophies_of_a_match))};
}

void order_trophies(Account& account, const std::string& value) {  // RANKS believes an order
  set_trophies(account, whole_number(value));
  // Comes after `set_trophies` because it reads the new number: an order of 900 makes 1000
  // possible.
  account.db.run("UPDATE players SET possible_trophies = trophies + ? WHERE rid = ?", trophies_without_server,
                 account.rid);
}

// Orders for a name or a country use the same functions as the requests, so the same checks hold
// and "3%Storm" works there too. `highest_trophies` and `renamed` write their own column and leave
// the rest alone.
const bool registered =
    handle<NameRequest>(ApiEventID::UPDATE_NAME, rename) &&
    handle<std::string>(ApiEventID::UPDATE_COUNTRY, set_country) &&
    handle<TrophyRequest>(ApiEventID::UPDATE_TROPHY, report_trophies) && extend_player_information(add_player) &&
    register_account_key("trophies", order_trophies) &&
    register_account_key("highest_trophies",
                         [](Account& account, auto& value) {
                           account.db.run("UPDATE players SET highest_trophies = ? WHERE rid = ?", whole_number(value),
                                          account.rid);
                         }) &&
    register_account_key("renamed",
                         [](Account& account, auto& value) {
                           account.db.run("UPDATE players SET renamed = ? WHERE rid = ?", whole_number(value),
                                          account.rid);
                         }) &&
    register_account_key("name", [](Account& account, auto& value) { rename(account, {value}); }) &&
    register_account_key("country", [](Account& account, auto& value) { set_country(account, value); });

}  // namespace

// The range is checked before the write, which also makes the cast to int lossless. A lower number
// leaves the highest as it was.
int set_trophies(Account& account, std::int64_t trophies) {
  check(trophies >= 0 && trophies <= 1'000'000, "no number of trophies");
  account.db.run("UPDATE players SET trophies = ?1, highest_trophies = max(highest_trophies, ?1) WHERE rid = ?2",
                 trophies, account.rid);
  return int(trophies);
}

// Raises the ceiling by the most that one match can bring, and leaves the trophies themselves
// alone. The first call takes a new player from 100 to 131.
void allow_victory(Database& db, int rid) {
  db.run("UPDATE players SET possible_trophies = possible_trophies + ? WHERE rid = ?", most_trophies_of_a_match, rid);
}

int arena(Account& account) { return arena_of(trophies_of(account.db, account.rid)); }

int Accounts::trophies(int rid) { return trophies_of(db, rid); }
std::string Accounts::name(int rid) {
  return db.scalar<std::string>("SELECT name FROM players WHERE rid = ?", rid).value_or("");
}

}  // namespace server
