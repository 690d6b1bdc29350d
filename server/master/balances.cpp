// Coins and gems. A balance never goes below 0. The game says what a player has won.
#include "engine/runtime/errors.hpp"
#include "server/hub/link.hpp"
#include "server/master/answers.hpp"
#include "server/master/possessions.hpp"
#include "server/orders.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

const bool tables = schema("balances", R"(
  CREATE TABLE balances(rid INTEGER PRIMARY KEY REFERENCES accounts, coins INT NOT NULL CHECK(coins >= 0),
    gems INT NOT NULL CHECK(gems >= 0)) STRICT;
)");
const bool fee_tables = schema("match_fees", R"(
  CREATE TABLE match_fees(rid INT NOT NULL REFERENCES accounts, match TEXT NOT NULL, coins INT NOT NULL,
    PRIMARY KEY(rid, match)) STRICT;
  ALTER TABLE match_fees ADD COLUMN will_tire INT NOT NULL DEFAULT 0;
)");
const bool initializer_registered = register_account_initializer(
    [](Account& account) { account.db.run("INSERT OR IGNORE INTO balances VALUES(?, 1000, 50)", account.rid); });

constexpr std::int64_t max_balance = 1'000'000'000'000;  // far beyond any game, and sums of such amounts don't overflow

ProtoResources balances(Account& account) {
  const auto [coins, gems] =
      account.db.row<std::int64_t, std::int64_t>("SELECT coins, gems FROM balances WHERE rid = ?", account.rid).value();
  return {coins, gems};
}

ProtoResources add_to_balances(Account& account, std::int64_t coins, std::int64_t gems) {
  add_resources(account, coins, gems);
  return balances(account);
}

bool try_pay(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0, "an amount below 0");
  account.db.run(
      "UPDATE balances SET coins = coins - ?1, gems = gems - ?2 WHERE rid = ?3 AND coins >= ?1 AND gems >= ?2", coins,
      gems, account.rid);
  return account.db.changed_rows() > 0;
}

ResourceValidationResp spend_resource(Account& account, const ResourceValidationRequest& request) {
  enum { coins, gems };
  check(request.Key == coins || request.Key == gems, "no such currency");
  const bool is_paid = request.Key == coins ? try_pay(account, request.Value, 0) : try_pay(account, 0, request.Value);
  check(is_paid, "the balance doesn't cover it");
  if (request.Character) {
    check(request.Key == gems, "a rest is paid in gems");
    end_rest(account, int(whole_number(*request.Character)), request.Value);
  }
  const auto balance = balances(account);
  return {request.Key, request.Key == coins ? balance.Coins : balance.Gems};
}

// The client's first report of a match takes the fee, however late, unless nobody won. A later report comes from a
// client that returned to the match and forgot that it has paid, or from a match alone, which has no fee.
bool needs_no_fee(const Room& match, const Room::Seat& seat, bool has_fee) {
  if (!seat.has_paid) return match.result() && match.result()->front() == nobody_won;
  return !match.result() || has_fee || seat.returned_for_result;
}

// Called when an opponent is found. The game takes the fee from its own balance if that covers it, and plays in any
// case.
ProtoResourcesCoins take_match_fee(Account& account, const ResourceCoinsRequest& request) {
  auto* match = account.server->find<HubLink>().hub.last_match(account.rid);
  // Only a match on this server has a fee. If it is unknown, the server has most likely failed since: nobody has lost.
  if (!match && request.Coins > 0) return {balances(account).Coins};
  if (match) {
    const bool is_free = needs_no_fee(*match, *match->seat_of(account.rid), request.Coins > 0);
    match->mark_paid_by(account.rid);
    if (is_free) return {balances(account).Coins};
  }
  const bool is_paid = try_pay(account, request.Coins, 0),
             may_be_refunded = match && !match->result() && !match->is_rematch();
  const bool tires_later = may_be_refunded && !match->has_begun();
  if (may_be_refunded)
    account.db.run("INSERT INTO match_fees VALUES(?, ?, ?, ?)", account.rid, match->id(), is_paid ? request.Coins : 0,
                   int(tires_later));
  if (!tires_later) tire_line_up(account);
  return {balances(account).Coins};
}

void set_balance(Account& account, const char* sql, const std::string& value) {
  const auto amount = whole_number(value);
  if (amount < 0 || amount > max_balance) throw rt::BadArgument(value, "No balance");
  account.db.run(sql, amount, account.rid);
}

// For developers: sets a balance, or lowers it by as much as there is.
ProtoResources set_balances(Account& account, std::int64_t coins, std::int64_t gems) {  // negative: unchanged
  check(coins <= max_balance && gems <= max_balance, "no balance");
  account.db.run("UPDATE balances SET coins = iif(?1 < 0, coins, ?1), gems = iif(?2 < 0, gems, ?2) WHERE rid = ?3",
                 coins, gems, account.rid);
  return balances(account);
}
ProtoResources reduce_balances(Account& account, std::int64_t coins, std::int64_t gems) {
  pay_resources(account, coins, gems);
  return balances(account);
}
using Coins = const ResourceCoinsRequest&;
using Gems = const ResourcesGemsRequest&;
using Both = const ResourcesRequest&;
const bool developer_requests =
    handle(ApiEventID::GET_COINS, [](Account& account) { return ProtoResourcesCoins{balances(account).Coins}; }) &&
    handle(ApiEventID::GET_GEMS, [](Account& account) { return ProtoResourcesGems{balances(account).Gems}; }) &&
    handle<ResourceCoinsRequest>(
        ApiEventID::UPDATE_COINS,
        [](Account& a, Coins to) { return ProtoResourcesCoins{set_balances(a, to.Coins, -1).Coins}; }) &&
    handle<ResourcesGemsRequest>(
        ApiEventID::UPDATE_GEMS,
        [](Account& a, Gems to) { return ProtoResourcesGems{set_balances(a, -1, to.Gems).Gems}; }) &&
    handle<ResourcesRequest>(ApiEventID::UPDATE_RESOURCES,
                             [](Account& a, Both to) { return set_balances(a, to.Coins, to.Gems); }) &&
    handle<ResourceCoinsRequest>(
        ApiEventID::DEDUCT_COINS,
        [](Account& a, Coins by) { return ProtoResourcesCoins{reduce_balances(a, by.Coins, 0).Coins}; }) &&
    handle<ResourcesGemsRequest>(
        ApiEventID::DEDUCT_GEMS,
        [](Account& a, Gems by) { return ProtoResourcesGems{reduce_balances(a, 0, by.Gems).Gems}; }) &&
    handle<ResourcesRequest>(ApiEventID::DEDUCT_RESOURCES,
                             [](Account& a, Both by) { return reduce_balances(a, by.Coins, by.Gems); });

const bool registered =
    handle(ApiEventID::GET_RESOURCES, balances) &&
    handle<ResourceCoinsRequest>(
        ApiEventID::ADD_COINS,
        [](Account& a, Coins more) { return ProtoResourcesCoins{add_to_balances(a, more.Coins, 0).Coins}; }) &&
    handle<ResourcesGemsRequest>(
        ApiEventID::ADD_GEMS,
        [](Account& a, Gems more) { return ProtoResourcesGems{add_to_balances(a, 0, more.Gems).Gems}; }) &&
    handle<ResourceValidationRequest>(ApiEventID::RESOURCE_VALIDATION, spend_resource) &&
    handle<ResourceCoinsRequest>(ApiEventID::GAME_START, take_match_fee) &&
    extend_player_information(
        [](Account& account, ProtoPlayerInformationResponse& all) { all.Resources = balances(account); }) &&
    register_account_key("coins",
                         [](Account& account, auto& value) {
                           set_balance(account, "UPDATE balances SET coins = ? WHERE rid = ?", value);
                         }) &&
    register_account_key("gems", [](Account& account, auto& value) {
      set_balance(account, "UPDATE balances SET gems = ? WHERE rid = ?", value);
    });

}  // namespace

void add_resources(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0 && coins <= max_balance && gems <= max_balance, "no amount that can be added");
  account.db.run("UPDATE balances SET coins = min(coins + ?, ?), gems = min(gems + ?, ?) WHERE rid = ?", coins,
                 max_balance, gems, max_balance, account.rid);
}

void tire_line_ups(Server& server, const std::string& match) {
  auto& db = server.accounts.db;
  for (auto& [rid] : db.rows<int>("SELECT rid FROM match_fees WHERE match = ? AND will_tire", match)) {
    Account account{db, rid, server.utc(), &server};
    tire_line_up(account);
  }
  db.run("UPDATE match_fees SET will_tire = 0 WHERE match = ?", match);
}
void settle_match(Database& db, const std::string& match, bool refunds_fees) {
  if (refunds_fees)
    for (auto& [rid, coins] : db.rows<int, std::int64_t>("SELECT rid, coins FROM match_fees WHERE match = ?", match))
      db.run("UPDATE balances SET coins = coins + ? WHERE rid = ?", coins, rid);
  db.run("DELETE FROM match_fees WHERE match = ?", match);
}
void refund_interrupted_matches(Database& db) {
  Database::Transaction transaction(db);
  for (auto& [match] : db.rows<std::string>("SELECT DISTINCT match FROM match_fees")) settle_match(db, match, true);
  transaction.commit();
}

void pay_resources(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0, "an amount below 0");
  account.db.run("UPDATE balances SET coins = max(coins - ?, 0), gems = max(gems - ?, 0) WHERE rid = ?", coins, gems,
                 account.rid);
}
std::int64_t coins_of(Account& account) { return balances(account).Coins; }

}  // namespace server
