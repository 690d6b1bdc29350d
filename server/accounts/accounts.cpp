/*
 * Finds or creates the account for a sign-in, limits how many unused ones pile up, and carries out
 * the orders that change accounts by hand. Other subjects register initializers and settable keys,
 * which are kept in two lists here. A sign-in is one transaction: it looks for the account, turns
 * a guest's into a player's or makes a new one, and then runs the initializers on it. An account
 * counts as unused until it is first marked online.
 */
#include "server/accounts/accounts.hpp"

#include <utility>

#include "engine/runtime/errors.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using AccountInitializer = std::function<void(Account&)>;
// A static inside a function exists from its first use, so other files can register while the
// program's globals are still being set up, in whatever order that happens.
std::vector<AccountInitializer>& initializers() {
  static std::vector<AccountInitializer> all;
  return all;
}
std::map<std::string, std::function<void(Account&, const std::string&)>>& settable_keys() {
  static std::map<std::string, std::function<void(Account&, const std::string&)>> all;
  return all;
}

// AUTOINCREMENT keeps the number of a removed account from being given out again. Guests have NULL
// as player id, because UNIQUE allows many NULLs but only one empty text. Accounts older than
// came_from get an empty one, which counts as this machine.
const bool tables = schema("accounts", R"(
  CREATE TABLE accounts(rid INTEGER PRIMARY KEY AUTOINCREMENT, device TEXT NOT NULL, player_id TEXT UNIQUE,
    created INT NOT NULL, seen INT NOT NULL) STRICT;
  CREATE INDEX accounts_by_device ON accounts(device);
  ALTER TABLE accounts ADD COLUMN own_device TEXT NOT NULL DEFAULT '';
  ALTER TABLE accounts ADD COLUMN own_device_came INT NOT NULL DEFAULT 0;
  UPDATE accounts SET own_device = device, own_device_came = seen;
  ALTER TABLE accounts ADD COLUMN came_from TEXT NOT NULL DEFAULT '';
)");

constexpr int max_unused_accounts = 150, max_accounts_without_match = 500, max_new_accounts_per_minute = 50;
constexpr int seconds_per_minute = 60;

void remove(Database& db, int rid) {
  // Finds each table with a foreign key to accounts, so a new subject needs no change here. The
  // list is read once, at the first removal, when the database has already taken its schema steps.
  static const auto references = db.rows<std::string, std::string>(
      "SELECT tables.name, keys.\"from\" FROM sqlite_schema AS tables, pragma_foreign_key_list(tables.name) AS keys "
      "WHERE tables.type = 'table' AND keys.\"table\" = 'accounts'");
  // These rows go first: foreign keys are enforced, so a row that still refers to the account
  // could make the last DELETE fail. Names of tables can't be bound as values, hence the joined
  // text.
  for (auto& [table, column] : references) db.run("DELETE FROM " + table + " WHERE " + column + " = ?", rid);
  db.run("DELETE FROM accounts WHERE rid = ?", rid);
}

std::string known_keys() {
  std::string names;
  for (auto& [name, set] : settable_keys()) names += " " + name;
  return names;
}

std::string change_account(Server& server, const Words& words) {
  const int rid = int(whole_number(words.at(1)));
  if (!server.accounts.exists(rid)) throw rt::BadArgument(words[1], "Nobody has this number");
  if (words.size() == 2) return "The keys are" + known_keys();
  // The account's server stays null here, so a key's setter can't count on it.
  Account account{server.accounts.db, rid, server.utc()};
  // If a later word is wrong, the exception skips the commit and the values already set are
  // undone.
  Database::Transaction transaction(account.db);
  for (std::size_t i = 2; i < words.size(); ++i) {
    // Only the first = separates, so a value may contain more of them. A word without one is
    // looked up whole and may match a key, which is why the separator is tested as well.
    const auto separator = words[i].find('=');
    const auto key = settable_keys().find(words[i].substr(0, separator));
    if (separator == std::string::npos || key == settable_keys().end())
      throw rt::BadArgument(words[i], "Unknown key; the known ones are" + known_keys());
    key->second(account, words[i].substr(separator + 1));
  }
  transaction.commit();
  return "stored";
}

// The accounts exchange all that a sign-in looks for. So neither is lost, and the same order undoes it.
std::string exchange_devices(Server& server, const Words& words) {
  auto& db = server.accounts.db;
  const int first = int(whole_number(words.at(1))), second = int(whole_number(words.at(2)));
  const auto keys_of = [&](int rid) {
    // A guest's NULL is read as an empty text, and NULLIF below turns it back into NULL.
    const auto keys = db.row<std::string, std::string, std::string>(
        "SELECT device, own_device, player_id FROM accounts WHERE rid = ?", rid);
    if (!keys) throw rt::BadArgument(std::to_string(rid), "Nobody has this number");
    if (server.accounts.is_active(rid)) throw rt::BadArgument(std::to_string(rid), "This player is still connected");
    return *keys;
  };
  const auto set_keys = [&](int rid, const auto& keys) {
    const auto& [device, own_device, player_id] = keys;
    db.run("UPDATE accounts SET device = ?, own_device = ?, player_id = NULLIF(?, '') WHERE rid = ?", device,
           own_device, player_id, rid);
  };
  // Both accounts are read and checked before anything is written. If both numbers are the same,
  // the account ends as it began.
  const auto first_keys = keys_of(first), second_keys = keys_of(second);
  Database::Transaction transaction(db);
  set_keys(first, std::tuple("", "", ""));  // no two accounts may have the same player id
  set_keys(second, first_keys);
  set_keys(first, second_keys);
  transaction.commit();
  return "exchanged";
}

// The && stops at the first registration that returns false, and those after it are then not made.
const bool orders_registered =
    register_everyday_order(
        "account", "RID [KEY=VALUE...]",
        "changes a player's account, for example: trophies=100 coins=5000; without a KEY it lists all keys",
        change_account) &&
    register_everyday_order(
        "device", "RID NEW_RID",
        "exchanges the devices of two accounts: gives RID back to a player who is NEW_RID on a new computer",
        exchange_devices) &&
    register_everyday_order("backup", "", "copies all accounts to another file and prints its name",
                            [](Server& server, const Words&) { return server.accounts.db.back_up(); });

}  // namespace

// Initializers run in the order of registration. Across files C++ leaves that order open, so none
// may rely on another having run.
bool register_account_initializer(AccountInitializer initializer) {
  initializers().push_back(std::move(initializer));
  return true;
}
bool register_account_key(std::string key, std::function<void(Account&, const std::string&)> set) {
  // A key that is already taken keeps its first setter, and the result is false.
  return settable_keys().emplace(std::move(key), std::move(set)).second;
}

bool Accounts::exists(int rid) { return db.has_row("SELECT 1 FROM accounts WHERE rid = ?", rid); }

std::string Accounts::own_device(int rid) {
  return db.scalar<std::string>("SELECT own_device FROM accounts WHERE rid = ?", rid).value_or("");
}

bool Accounts::belongs_to_other_device(const std::string& player_id, const std::string& device) {
  // False if nobody has this player id, and so for an empty one too, because NULL equals nothing.
  return db.has_row("SELECT 1 FROM accounts WHERE player_id = ? AND own_device != ?", player_id, device);
}

std::optional<int> Accounts::find(const std::string& device, const std::string& player_id) {
  // An unknown player id gives nothing here, even if the device has a guest account; sign_in then
  // looks for that one itself.
  if (!player_id.empty() && !belongs_to_other_device(player_id, device))
    return db.scalar<int>("SELECT rid FROM accounts WHERE player_id = ?", player_id);
  // The + keeps SQLite from using the index on player_id, where all guests look alike.
  return db.scalar<int>("SELECT rid FROM accounts WHERE device = ? AND +player_id IS NULL", device);
}

// Limits new accounts per address and minute. A new account costs far more than other requests, so the invented devices
// of one computer could delay all other players.
void Accounts::limit_new_accounts(const std::string& address, std::int64_t now) {
  // Stores the new minute while comparing it with the old one. From second 119 to 120 the minute
  // goes from 1 to 2 and all counts begin anew.
  if (std::exchange(current_minute_, now / seconds_per_minute) != now / seconds_per_minute)
    new_accounts_by_address_.clear();
  // The 50th new account of an address still passes and the 51st throws. Players without an
  // address aren't counted.
  if (!address.empty() && ++new_accounts_by_address_[address] > max_new_accounts_per_minute)
    throw rt::RefusedState("Too many new players have come from " + address + " in this minute");
}

// Anyone who reaches the server can sign in as any number of new devices. Of the accounts that never asked for anything
// more, only the last are kept. If too many others have never played, one that isn't connected is removed: first from
// the address with the most of them, and from this machine last.
void Accounts::remove_unused_account() {
  // Skipping 149 of the newest finds the 150th. It makes way for the account about to be created,
  // so their number stays at 150.
  if (const auto unused = db.scalar<int>("SELECT rid FROM accounts WHERE seen = 0 ORDER BY rid DESC LIMIT 1 OFFSET ?",
                                         max_unused_accounts - 1))
    return remove(db, *unused);
  // The comparison gives 0 for other computers and 1 for this one, so the others come first. If
  // two addresses have 300 and 200 beginners, the one of the 300 who was seen longest ago leads.
  const auto beginners = db.rows<int>(
      "SELECT rid FROM accounts JOIN statistics USING(rid) WHERE matches = 0 "
      "ORDER BY came_from = '', count(*) OVER (PARTITION BY came_from) DESC, seen");
  if (beginners.size() < max_accounts_without_match) return;
  // If all of them are active, none is removed and the new account is created all the same.
  for (auto& [rid] : beginners)
    if (!is_active || !is_active(rid)) return remove(db, rid);
}

int Accounts::sign_in(const std::string& device, const std::string& requested_player_id, std::int64_t now,
                      const std::string& address) {
  // Covers the removal, the new account and its initializers: if one of them throws, no half-made
  // account remains and the removed one is back.
  Database::Transaction transaction(db);
  // Somebody else's player id is dropped here, so the rest treats the player as a guest. Storing
  // it in a new account would break UNIQUE.
  const std::string player_id = belongs_to_other_device(requested_player_id, device) ? "" : requested_player_id;
  auto rid = find(device, player_id);
  // The guest account now has a player id, so a later guest on this device no longer finds it and
  // gets a new one.
  if (!rid && !player_id.empty() && (rid = find(device, "")))
    db.run("UPDATE accounts SET player_id = ? WHERE rid = ?", player_id, *rid);
  if (!rid) {
    limit_new_accounts(address, now);
    remove_unused_account();
    // A seen of 0 marks the account as unused until mark_online sets a time.
    db.run(
        "INSERT INTO accounts(device, own_device, player_id, created, seen, came_from) "
        "VALUES(?1, ?1, NULLIF(?2, ''), ?3, 0, ?4)",
        device, player_id, now, address);
    rid = int(db.last_insert_id());
  }
  db.run("UPDATE accounts SET device = ? WHERE rid = ?", device, *rid);
  Account account{db, *rid, now};
  for (auto& initializer : initializers()) initializer(account);
  transaction.commit();
  return *rid;
}

void Accounts::mark_online(const Account& account) {
  constexpr int precision_seconds = 30;  // precise enough to tell who is online
  // Spares a write for each request: if seen is 1000, 1030 changes nothing and 1031 is stored.
  // With abs, a clock that was set back is stored too.
  db.run("UPDATE accounts SET seen = ? WHERE rid = ? AND abs(seen - ?) > ?", account.now, account.rid, account.now,
         precision_seconds);
}

}  // namespace server
