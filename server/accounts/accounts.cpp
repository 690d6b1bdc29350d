#include "server/accounts/accounts.hpp"

#include <utility>

#include "engine/runtime/errors.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using Piece = std::function<void(Account&)>;
std::vector<Piece>& pieces() {
  static std::vector<Piece> all;
  return all;
}
std::map<std::string, std::function<void(Account&, const std::string&)>>& keys() {
  static std::map<std::string, std::function<void(Account&, const std::string&)>> all;
  return all;
}

const bool tables = schema("accounts", R"(
  CREATE TABLE accounts(rid INTEGER PRIMARY KEY AUTOINCREMENT, device TEXT NOT NULL, player_id TEXT UNIQUE,
    created INT NOT NULL, seen INT NOT NULL) STRICT;
  CREATE INDEX accounts_by_device ON accounts(device);
  ALTER TABLE accounts ADD COLUMN own_device TEXT NOT NULL DEFAULT '';
  ALTER TABLE accounts ADD COLUMN own_device_came INT NOT NULL DEFAULT 0;
  UPDATE accounts SET own_device = device, own_device_came = seen;
  ALTER TABLE accounts ADD COLUMN came_from TEXT NOT NULL DEFAULT '';
)");

constexpr int most_passers_by = 150, most_beginners = 500, most_newcomers = 50;
constexpr int a_minute = 60;

void remove(Database& db, int rid) {
  static const auto tables = db.rows<std::string, std::string>(
      "SELECT tables.name, keys.\"from\" FROM sqlite_schema AS tables, pragma_foreign_key_list(tables.name) AS keys "
      "WHERE tables.type = 'table' AND keys.\"table\" = 'accounts'");
  for (auto& [table, column] : tables) db.run("DELETE FROM " + table + " WHERE " + column + " = ?", rid);
  db.run("DELETE FROM accounts WHERE rid = ?", rid);
}

std::string change(Server& server, const Words& words) {
  const int rid = int(whole_number(words.at(1)));
  if (!server.accounts.exists(rid)) throw rt::BadArgument(words[1], "Nobody has this number");
  Account account{server.accounts.db, rid, server.utc()};
  Database::Transaction whole(account.db);
  for (std::size_t i = 2; i < words.size(); ++i) {
    const auto mark = words[i].find('=');
    const auto key = keys().find(words[i].substr(0, mark));
    if (mark == std::string::npos || key == keys().end()) {
      std::string known;
      for (auto& [name, set] : keys()) known += " " + name;
      throw rt::BadArgument(words[i], "Nothing that is kept; there is" + known);
    }
    key->second(account, words[i].substr(mark + 1));
  }
  whole.commit();
  return "stored";
}
const bool orders =
    order("account", "RID KEY=VALUE...", "changes a player's account, for example: trophies=100 coins=5000", change);

}  // namespace

bool new_account(Piece piece) { return pieces().push_back(std::move(piece)), true; }
bool account_key(std::string key, std::function<void(Account&, const std::string&)> set) {
  return keys().emplace(std::move(key), std::move(set)).second;
}

bool Accounts::exists(int rid) { return db.one<int>("SELECT 1 FROM accounts WHERE rid = ?", rid).has_value(); }

std::string Accounts::own_device(int rid) {
  return db.one<std::string>("SELECT own_device FROM accounts WHERE rid = ?", rid).value_or("");
}

bool Accounts::belongs_elsewhere(const std::string& player_id, const std::string& device) {
  return db.one<int>("SELECT 1 FROM accounts WHERE player_id = ? AND own_device != ?", player_id, device).has_value();
}

std::optional<int> Accounts::find(const std::string& device, const std::string& player_id) {
  if (!player_id.empty() && !belongs_elsewhere(player_id, device))
    return db.one<int>("SELECT rid FROM accounts WHERE player_id = ?", player_id);
  // The + keeps SQLite from using the index on player_id, where all guests look alike.
  return db.one<int>("SELECT rid FROM accounts WHERE device = ? AND +player_id IS NULL", device);
}

// Limits new accounts per address and minute. A new account costs far more than other requests, so the invented devices
// of one computer could delay all other players.
void Accounts::let_in(const std::string& from, std::int64_t now) {
  if (std::exchange(minute_, now / a_minute) != now / a_minute) newcomers_.clear();
  if (!from.empty() && ++newcomers_[from] > most_newcomers)
    throw rt::RefusedState("Too many new players have come from " + from + " in this minute");
}

// Anyone who reaches the server can sign in as any number of new devices. Of the accounts that never asked for anything
// more, only the last are kept. If too many others have never played, one that isn't connected is removed: first from
// the address with the most of them, and from this machine last.
void Accounts::make_room() {
  if (const auto passer_by = db.one<int>("SELECT rid FROM accounts WHERE seen = 0 ORDER BY rid DESC LIMIT 1 OFFSET ?",
                                         most_passers_by - 1))
    return remove(db, *passer_by);
  const auto beginners = db.rows<int>(
      "SELECT rid FROM accounts JOIN statistics USING(rid) WHERE matches = 0 "
      "ORDER BY came_from = '', count(*) OVER (PARTITION BY came_from) DESC, seen");
  if (beginners.size() < most_beginners) return;
  for (auto& [rid] : beginners)
    if (!is_there || !is_there(rid)) return remove(db, rid);
}

int Accounts::sign_in(const std::string& device, const std::string& as, std::int64_t now, const std::string& from) {
  Database::Transaction whole(db);
  const std::string player_id = belongs_elsewhere(as, device) ? "" : as;
  auto rid = find(device, player_id);
  if (!rid && !player_id.empty() && (rid = find(device, "")))
    db.run("UPDATE accounts SET player_id = ? WHERE rid = ?", player_id, *rid);
  if (!rid) {
    let_in(from, now);
    make_room();
    db.run(
        "INSERT INTO accounts(device, own_device, player_id, created, seen, came_from) "
        "VALUES(?1, ?1, NULLIF(?2, ''), ?3, 0, ?4)",
        device, player_id, now, from);
    rid = int(db.last_id());
  }
  db.run("UPDATE accounts SET device = ? WHERE rid = ?", device, *rid);
  Account account{db, *rid, now};
  for (auto& piece : pieces()) piece(account);
  whole.commit();
  return *rid;
}

void Accounts::seen(const Account& account) {
  constexpr int seconds = 30;  // precise enough to tell who is online
  db.run("UPDATE accounts SET seen = ? WHERE rid = ? AND abs(seen - ?) > ?", account.now, account.rid, account.now,
         seconds);
}

}  // namespace server
