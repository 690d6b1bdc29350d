// Who the players are, and what every part of the server may ask about them. What else is kept of a player belongs to
// the file of its subject, which registers:
//   static const bool tables = schema("chests", {"CREATE TABLE chests(rid INTEGER PRIMARY KEY REFERENCES accounts,
//   ..."}); static const bool begins = new_account([](Account& account) { account.db.run("INSERT OR IGNORE INTO chests
//   ..."); });
// and, in server/master/answers.hpp, what it answers.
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
  int rid = 0;               // his number
  std::int64_t now = 0;      // UTC in seconds
  Server* server = nullptr;  // while a request is answered
};

// What a subject gives to a new account. It runs again at each sign-in, so that older accounts get what was added to
// the game since: it may only add what isn't there yet.
bool new_account(std::function<void(Account&)> piece);

// A value that the order `account RID KEY=VALUE` can set.
bool account_key(std::string key, std::function<void(Account&, const std::string& value)> set);

int set_trophies(Account& account, std::int64_t trophies);  // the highest count he had stays

class Accounts {
 public:
  explicit Accounts(const std::string& file) : db(file) {}
  Database db;

  bool exists(int rid);
  int trophies(int rid);
  int matches(int rid);       // played; a beginner's practice isn't one
  int in_a_row(int rid);      // so many of them he has won since he last lost; below 0: lost since he last won
  std::string name(int rid);  // empty: nobody's
  // The one with which he came first, unless it has stayed away for a month: an address for e-mails is no secret, and
  // whoever knows it signs in with his own. Nobody else is told.
  std::string own_device(int rid);
  bool owns(int rid, int character);

  // A guest is known by his device among the accounts without a player id, everybody else by his player id.
  std::optional<int> find(const std::string& device, const std::string& player_id);
  // Makes what is missing. A new player takes over the guest account of his device. `from`: another computer's address.
  int sign_in(const std::string& device, const std::string& player_id, std::int64_t now, const std::string& from = "");
  void seen(const Account& account);      // he is online
  std::function<bool(int rid)> is_there;  // connected, or awaited in a match

 private:
  void let_in(const std::string& from, std::int64_t now);
  void make_room();
  std::int64_t today_ = 0;
  std::map<std::string, int> newcomers_;  // of today, by address
};

}  // namespace server
