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
const bool fees = schema("match_fees", R"(
  CREATE TABLE match_fees(rid INT NOT NULL REFERENCES accounts, match TEXT NOT NULL, coins INT NOT NULL,
    PRIMARY KEY(rid, match)) STRICT;
  ALTER TABLE match_fees ADD COLUMN will_tire INT NOT NULL DEFAULT 0;
)");
const bool begins = new_account(
    [](Account& account) { account.db.run("INSERT OR IGNORE INTO balances VALUES(?, 1000, 50)", account.rid); });

constexpr std::int64_t most = 1'000'000'000'000;  // far beyond any game, and sums of such amounts don't overflow

ProtoResources balances(Account& account) {
  const auto [coins, gems] =
      account.db.row<std::int64_t, std::int64_t>("SELECT coins, gems FROM balances WHERE rid = ?", account.rid).value();
  return {coins, gems};
}

ProtoResources add(Account& account, std::int64_t coins, std::int64_t gems) {
  earn(account, coins, gems);
  return balances(account);
}

bool take(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0, "an amount below 0");
  account.db.run(
      "UPDATE balances SET coins = coins - ?1, gems = gems - ?2 WHERE rid = ?3 AND coins >= ?1 AND gems >= ?2", coins,
      gems, account.rid);
  return account.db.changed() > 0;
}

ResourceValidationResp spend(Account& account, const ResourceValidationRequest& request) {
  enum { coins, gems };
  check(request.Key == coins || request.Key == gems, "no such currency");
  const bool paid = request.Key == coins ? take(account, request.Value, 0) : take(account, 0, request.Value);
  check(paid, "the balance doesn't cover it");
  if (request.Character) {
    check(request.Key == gems, "a rest is paid in gems");
    end_rest(account, int(whole_number(*request.Character)), request.Value);
  }
  const auto left = balances(account);
  return {request.Key, request.Key == coins ? left.Coins : left.Gems};
}

// The client's first report of a match takes the fee, however late, unless nobody won. A later report comes from a
// client that returned to the match and forgot that it has paid, or from a match alone, which has no fee.
bool costs_nothing_more(const Room& match, const Room::Seat& his, bool has_a_fee) {
  if (!his.has_paid) return match.result() && match.result()->front() == nobody_won;
  return !match.result() || has_a_fee || his.comes_for_result;
}

// Called when an opponent is found. The game takes the fee from its own balance if that covers it, and plays in any
// case.
ProtoResourcesCoins match_fee(Account& account, const ResourceCoinsRequest& request) {
  auto* match = account.server->find<HubLink>().hub.last_match(account.rid);
  if (match) {
    const bool is_free = costs_nothing_more(*match, *match->seat_of(account.rid), request.Coins > 0);
    match->is_paid_by(account.rid);
    if (is_free) return {balances(account).Coins};
  }
  const bool paid = take(account, request.Coins, 0), may_come_back = match && !match->result() && !match->is_rematch();
  const bool will_tire = may_come_back && !match->begun();
  if (may_come_back)
    account.db.run("INSERT INTO match_fees VALUES(?, ?, ?, ?)", account.rid, match->id(), paid ? request.Coins : 0,
                   int(will_tire));
  if (!will_tire) tire_side(account);
  return {balances(account).Coins};
}

void set(Account& account, const char* sql, const std::string& value) {
  const auto amount = whole_number(value);
  if (amount < 0 || amount > most) throw rt::BadArgument(value, "No balance");
  account.db.run(sql, amount, account.rid);
}

// For developers: sets a balance, or lowers it by as much as there is.
ProtoResources become(Account& account, std::int64_t coins, std::int64_t gems) {  // negative: unchanged
  check(coins <= most && gems <= most, "no balance");
  account.db.run("UPDATE balances SET coins = iif(?1 < 0, coins, ?1), gems = iif(?2 < 0, gems, ?2) WHERE rid = ?3",
                 coins, gems, account.rid);
  return balances(account);
}
ProtoResources less(Account& account, std::int64_t coins, std::int64_t gems) {
  pay(account, coins, gems);
  return balances(account);
}
using Coins = const ResourceCoinsRequest&;
using Gems = const ResourcesGemsRequest&;
using Both = const ResourcesRequest&;
const bool for_developers =
    answer(ApiEventID::GET_COINS, [](Account& account) { return ProtoResourcesCoins{balances(account).Coins}; }) &&
    answer(ApiEventID::GET_GEMS, [](Account& account) { return ProtoResourcesGems{balances(account).Gems}; }) &&
    answer<ResourceCoinsRequest>(
        ApiEventID::UPDATE_COINS,
        [](Account& a, Coins to) { return ProtoResourcesCoins{become(a, to.Coins, -1).Coins}; }) &&
    answer<ResourcesGemsRequest>(ApiEventID::UPDATE_GEMS,
                                 [](Account& a, Gems to) { return ProtoResourcesGems{become(a, -1, to.Gems).Gems}; }) &&
    answer<ResourcesRequest>(ApiEventID::UPDATE_RESOURCES,
                             [](Account& a, Both to) { return become(a, to.Coins, to.Gems); }) &&
    answer<ResourceCoinsRequest>(
        ApiEventID::DEDUCT_COINS,
        [](Account& a, Coins by) { return ProtoResourcesCoins{less(a, by.Coins, 0).Coins}; }) &&
    answer<ResourcesGemsRequest>(ApiEventID::DEDUCT_GEMS,
                                 [](Account& a, Gems by) { return ProtoResourcesGems{less(a, 0, by.Gems).Gems}; }) &&
    answer<ResourcesRequest>(ApiEventID::DEDUCT_RESOURCES,
                             [](Account& a, Both by) { return less(a, by.Coins, by.Gems); });

const bool registered =
    answer(ApiEventID::GET_RESOURCES, balances) &&
    answer<ResourceCoinsRequest>(
        ApiEventID::ADD_COINS,
        [](Account& a, Coins more) { return ProtoResourcesCoins{add(a, more.Coins, 0).Coins}; }) &&
    answer<ResourcesGemsRequest>(ApiEventID::ADD_GEMS,
                                 [](Account& a, Gems more) { return ProtoResourcesGems{add(a, 0, more.Gems).Gems}; }) &&
    answer<ResourceValidationRequest>(ApiEventID::RESOURCE_VALIDATION, spend) &&
    answer<ResourceCoinsRequest>(ApiEventID::GAME_START, match_fee) &&
    player_information(
        [](Account& account, ProtoPlayerInformationResponse& all) { all.Resources = balances(account); }) &&
    account_key("coins", [](Account& account,
                            auto& value) { set(account, "UPDATE balances SET coins = ? WHERE rid = ?", value); }) &&
    account_key("gems", [](Account& account, auto& value) {
      set(account, "UPDATE balances SET gems = ? WHERE rid = ?", value);
    });

}  // namespace

void earn(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0 && coins <= most && gems <= most, "no amount that can be added");
  account.db.run("UPDATE balances SET coins = min(coins + ?, ?), gems = min(gems + ?, ?) WHERE rid = ?", coins, most,
                 gems, most, account.rid);
}

void tire_sides(Server& server, const std::string& match) {
  auto& db = server.accounts.db;
  for (auto& [rid] : db.rows<int>("SELECT rid FROM match_fees WHERE match = ? AND will_tire", match)) {
    Account account{db, rid, server.utc(), &server};
    tire_side(account);
  }
  db.run("UPDATE match_fees SET will_tire = 0 WHERE match = ?", match);
}
void settle_match(Database& db, const std::string& match, bool fees_come_back) {
  if (fees_come_back)
    for (auto& [rid, coins] : db.rows<int, std::int64_t>("SELECT rid, coins FROM match_fees WHERE match = ?", match))
      db.run("UPDATE balances SET coins = coins + ? WHERE rid = ?", coins, rid);
  db.run("DELETE FROM match_fees WHERE match = ?", match);
}
void call_off_matches(Database& db) {
  Database::Transaction whole(db);
  for (auto& [match] : db.rows<std::string>("SELECT DISTINCT match FROM match_fees")) settle_match(db, match, true);
  whole.commit();
}

void pay(Account& account, std::int64_t coins, std::int64_t gems) {
  check(coins >= 0 && gems >= 0, "an amount below 0");
  account.db.run("UPDATE balances SET coins = max(coins - ?, 0), gems = max(gems - ?, 0) WHERE rid = ?", coins, gems,
                 account.rid);
}
std::int64_t coins_of(Account& account) { return balances(account).Coins; }

}  // namespace server
