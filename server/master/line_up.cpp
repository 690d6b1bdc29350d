// The side that a player sends into matches. Opponents' games read it, so only a valid one is stored.
#include "records/line_up.hpp"

#include "records/possessions.hpp"
#include "server/master/answers.hpp"
#include "server/master/first_side.hpp"
#include "server/master/possessions.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

// Keeps each account's side in three tables (version and keeper, the chosen characters, the
// fielders) and moves it between them and `TeamConf`. `store_line_up` writes a whole side and
// `line_up` reads one, both for the player's own information and for an opponent's request. The
// account initializer stores a first side where none exists, and `line_up` relies on that, since
// it refuses an account without one. `field_news` is a separate flag: the account key `field` sets
// it, and the next player information reports and deletes it.
const bool tables = schema("line_up", R"(
  CREATE TABLE line_ups(rid INTEGER PRIMARY KEY REFERENCES accounts, version INT NOT NULL,
    keeper INT NOT NULL) STRICT;
  CREATE TABLE line_up_places(rid INT NOT NULL REFERENCES accounts, place INT NOT NULL, character INT NOT NULL,
    PRIMARY KEY(rid, place)) STRICT, WITHOUT ROWID;
  CREATE TABLE fielders(rid INT NOT NULL REFERENCES accounts, place INT NOT NULL, character TEXT NOT NULL,
    position TEXT NOT NULL, distance TEXT NOT NULL, PRIMARY KEY(rid, place)) STRICT, WITHOUT ROWID;
  -- Whose game shall say once that the rules of the field have changed.
  CREATE TABLE field_news(rid INTEGER PRIMARY KEY REFERENCES accounts) STRICT;
  -- Players who have never moved a fielder get the new first field instead of the one that they began with.
  WITH first(place, position, distance) AS (VALUES
      (0, '2', '0.31'), (1, '11', '0.60'), (2, '16', '0.97'), (3, '6', '0.47'), (4, '19', '0.60'), (5, '22', '0.16')),
    fields(rid, positions) AS (SELECT rid, group_concat(position, ' ') FROM
      (SELECT * FROM fielders ORDER BY rid, place) GROUP BY rid)
  UPDATE fielders SET position = first.position, distance = first.distance FROM first
    WHERE fielders.place = first.place AND rid IN
      (SELECT rid FROM fields WHERE positions IN ('2 6 11 14 18 22', '8 11 18 4 19 22'));
)");

// Replaces the whole side. Places are the indices in the lists, so the old rows go first: they
// would collide with the new ones on the primary key, and a shorter list would leave the tail of
// the longer one behind. Nothing is validated here, so the caller must have done it.
void store_line_up(Account& account, const TeamConf& side) {
  auto& db = account.db;
  db.run("INSERT OR REPLACE INTO line_ups VALUES(?, ?, ?)", account.rid, side.ver, side.wkpId);
  db.run("DELETE FROM line_up_places WHERE rid = ?", account.rid);
  for (std::size_t i = 0; i < side.tmChar.size(); ++i)
    db.run("INSERT INTO line_up_places VALUES(?, ?, ?)", account.rid, i, side.tmChar[i]);
  db.run("DELETE FROM fielders WHERE rid = ?", account.rid);
  // These columns are NOT NULL, so an absent id, position or distance is stored as empty text and
  // comes back as that. The numbers stay text, so 0.60 keeps its last zero.
  for (std::size_t i = 0; i < side.field.size(); ++i)
    db.run("INSERT INTO fielders VALUES(?, ?, ?, ?, ?)", account.rid, i, side.field[i].id.value_or(""),
           side.field[i].p.value_or(""), side.field[i].d.value_or(""));
}

TeamConf line_up(Database& db, int rid) {
  const auto found = db.row<int, int>("SELECT version, keeper FROM line_ups WHERE rid = ?", rid);
  check(found.has_value(), "nobody has the number " + std::to_string(rid));
  TeamConf side;
  std::tie(side.ver, side.wkpId) = *found;
  // The index in the list is the place, and without ORDER BY the database promises no order.
  for (auto& [character] : db.rows<int>("SELECT character FROM line_up_places WHERE rid = ? ORDER BY place", rid))
    side.tmChar.push_back(character);
  for (auto& [character, position, distance] : db.rows<std::string, std::string, std::string>(
           "SELECT character, position, distance FROM fielders WHERE rid = ? ORDER BY place", rid))
    side.field.push_back({character, position, distance});
  return side;
}

// The check comes before the first write, so a refused side leaves the stored one as it was.
std::string update_line_up(Account& account, const UpdateTeamConfigurationRequestProto& request) {
  const auto owned = [&](int character) { return owns_character(account, character); };
  if (const auto fault_found = line_up_problem(LineUp::of(request.TeamConf), owned)) throw Refused(*fault_found);
  store_line_up(account, request.TeamConf);
  return "1";
}

// Reads by the number in the request, not by the account that asks.
std::string opponent_line_up(Account& account, const RequestUserTeamConfiguration& request) {
  return write_json(line_up(account.db, request.Rid));
}

// Does nothing once a side is stored, so running it again can't overwrite what the player chose.
void store_first_side(Account& account) {
  if (!account.db.has_row("SELECT 1 FROM line_ups WHERE rid = ?", account.rid)) store_line_up(account, first_side());
}
// The deletion also answers whether there was news: one changed row means yes, none means no. So
// `changed_rows` must follow it directly, with no other statement between them.
void add_line_up(Account& account, ProtoPlayerInformationResponse& all) {
  const auto side = line_up(account.db, account.rid);
  all.TeamConf = {side.ver, side.tmChar, side.wkpId, side.field};
  account.db.run("DELETE FROM field_news WHERE rid = ?", account.rid);
  all.isTeamConfVersionChanged = account.db.changed_rows() > 0;
}
// The account number is the primary key, so a second order before the player has seen the first
// adds nothing.
void announce_field_change(Account& account, const std::string& value) {
  if (value != "changed") throw rt::BadArgument(value, "Not `changed`");
  account.db.run("INSERT OR IGNORE INTO field_news VALUES(?)", account.rid);
}

const bool registered =
    register_account_initializer(store_first_side) && extend_player_information(add_line_up) &&
    register_account_key("field", announce_field_change) &&
    handle<UpdateTeamConfigurationRequestProto>(ApiEventID::UPDATE_TEAM_CONFIGURATION, update_line_up) &&
    handle<RequestUserTeamConfiguration>(ApiEventID::USER_TEAM_CONFIGURATION, opponent_line_up);

}  // namespace
}  // namespace server
