// Players among players: who is online, who stands where.
#include "records/social.hpp"

#include "server/master/answers.hpp"

namespace server {
namespace {

using namespace records;

const bool tables =
    schema("push_ids", {"CREATE TABLE push_ids(rid INTEGER PRIMARY KEY REFERENCES accounts, id TEXT NOT NULL) STRICT"});

constexpr int online_for = 5 * 60;  // seconds after he was last heard

// The same for an account as long as it lives, and nobody else's. Counting on doesn't lead from one to the next.
std::string referral_code(int rid) {
  constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
  std::uint32_t number = std::uint32_t(rid) * 0x2545f491u & 0x3fffffff;  // odd: each number has its own
  std::string code;
  for (int i = 0; i < 6; ++i, number >>= 5) code += letters[number & 31];
  return code;
}

std::string online(Account& account) {
  CurrentFriendOnlineListResponse online;
  online.maxNumber =
      account.db.one<int>("SELECT count(*) FROM accounts WHERE seen > ?", account.now - online_for).value_or(1);
  return write_json(online);
}
std::string referrals(Account&) { return write_json(ReferralCodeStats{}); }

// Where messages reach him while he doesn't play.
std::string push_id(Account& account) {
  return account.db.one<std::string>("SELECT id FROM push_ids WHERE rid = ?", account.rid).value_or("");
}
std::string store_push_id(Account& account, const RequestUpdateOneSignalId& request) {
  const std::string id = request.OneSignalId.value_or("");
  check(id.size() <= 256, "the id is too long");
  account.db.run("INSERT OR REPLACE INTO push_ids VALUES(?, ?)", account.rid, id);
  return "1";
}

ResponseOnDashboardOpen open_dashboard(Account& account, const RequestDashboardOpen&) {
  return {referral_code(account.rid), push_id(account), referrals(account), online(account), referrals(account), false};
}

ProtoMiniLeaderboardInfo small_leaderboard(Account& account) {
  constexpr int neighbours = 5;  // above and below
  const auto rank =
      account.db
          .one<int>(
              "SELECT 1 + count(*) FROM players other, players me WHERE me.rid = ?"
              " AND (other.trophies > me.trophies OR (other.trophies = me.trophies AND other.rid < me.rid))",
              account.rid)
          .value();
  ProtoMiniLeaderboardInfo board;
  int place = std::max(1, rank - neighbours);
  for (auto& [rid, name, country, trophies, matches, emblem, jersey, level] :
       account.db.rows<int, std::string, std::string, int, int, int, int, int>(
           "SELECT rid, name, country, trophies, matches,"
           " (SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = 'Emblems'),"
           " (SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = 'Jersey'), level"
           " FROM players JOIN statistics USING(rid) JOIN xp USING(rid) ORDER BY trophies DESC, rid LIMIT ? OFFSET ?",
           rank - place + 1 + neighbours, place - 1)) {
    const auto text = [](int number) { return std::to_string(number); };
    board.ArroundMeRank.push_back({text(rid), text(place++), name, country, text(trophies), text(matches), text(emblem),
                                   text(jersey), text(level)});
    if (rid == account.rid) board.MyRank = board.ArroundMeRank.back();
  }
  return board;
}

const bool registered =
    answer<RequestDashboardOpen>(4, 104, open_dashboard) && answer(4, 4, small_leaderboard) &&
    answer(4, 31, referrals) &&
    answer<RequestCurrentFriendOnlineList>(
        4, 36, [](Account& account, const RequestCurrentFriendOnlineList&) { return online(account); }) &&
    answer(4, 27, [](Account& account) { return write_json(OneSignalIDResponse{account.rid, push_id(account)}); }) &&
    answer<RequestUpdateOneSignalId>(4, 28, store_push_id);

}  // namespace
}  // namespace server
