// The players' accounts, and what every part of the server may ask about them. Other data of a player belongs to the
// file of its subject, which registers its tables and what a new account gets:
//    static const bool tables = schema("chests", "CREATE TABLE chests(rid INTEGER PRIMARY KEY REFERENCES accounts);");
//    static const bool initializer_registered = register_account_initializer([](Account& account) { ... });
// Its answers to requests are registered as server/master/answers.hpp shows.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "server/accounts/database.hpp"

namespace server {

class Server;

struct Account {
  Database& db;
  int rid = 0;               // the player's number
  std::int64_t now = 0;      // UTC in seconds
  Server* server = nullptr;  // null unless a request is being answered
};

// What a subject gives to a new account. It runs again at every sign-in, so that older accounts get later additions.
// Therefore it may only add what is missing.
bool register_account_initializer(std::function<void(Account&)> initializer);

// A value that the order `account RID KEY=VALUE` can set.
bool register_account_key(std::string key, std::function<void(Account&, const std::string& value)> set);

int set_trophies(Account& account, std::int64_t trophies);  // the highest count is kept as well
// The player's match has begun, so RANKS may count one more victory.
void allow_victory(Database& db, int rid);

class Accounts {
 public:
  explicit Accounts(const std::string& file) : db(file) {}
  Database db;

  bool exists(int rid);
  int trophies(int rid);
  int matches(int rid);  // a beginner's practice doesn't count
  int defeats(int rid);
  double runs_per_ball(int rid);  // batting average of the career
  int streak(int rid);            // victories since the last defeat; negative: defeats since the last victory
  std::string name(int rid);      // empty if there is no such account
  // The device with which the player first signed in. Its id is the key to the account; no other client is told it.
  std::string own_device(int rid);
  bool owns(int rid, int character);

  // Guests are found by device among the accounts without a player id, all others by player id. A player id is an
  // e-mail address, which is no secret: on any device but the account's own it leads to that device's guest account.
  std::optional<int> find(const std::string& device, const std::string& player_id);
  // Creates a missing account. A new player takes over the guest account of the device. `address`: that of another
  // computer, empty for this one.
  int sign_in(const std::string& device, const std::string& player_id, std::int64_t now,
              const std::string& address = "");
  void mark_online(const Account& account);
  std::function<bool(int rid)> is_active;  // connected, or expected in a match

 private:
  bool belongs_to_other_device(const std::string& player_id, const std::string& device);
  void limit_new_accounts(const std::string& address, std::int64_t now);
  void remove_unused_account();
  std::int64_t current_minute_ = 0;
  std::map<std::string, int> new_accounts_by_address_;  // of this minute, by address
};

}  // namespace server
