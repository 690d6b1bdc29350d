// Players among players: who is online, and who knows whom.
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
void reach_by(Account& account, const std::string& id) {  // he who said it last is the one who plays there
  check(id.size() <= 256, "the id is too long");
  account.db.run("DELETE FROM push_ids WHERE id = ?", id);
  account.db.run("INSERT OR REPLACE INTO push_ids VALUES(?, ?)", account.rid, id);
}
std::string store_push_id(Account& account, const RequestUpdateOneSignalId& request) {
  reach_by(account, request.OneSignalId.value_or(""));
  return "1";
}

ResponseOnDashboardOpen open_dashboard(Account& account, const RequestDashboardOpen& request) {
  if (!request.OnesignalId.value_or("").empty()) reach_by(account, *request.OnesignalId);
  return {referral_code(account.rid), push_id(account), referrals(account), online(account), referrals(account), false};
}

const bool registered =
    answer<RequestDashboardOpen>(4, 104, open_dashboard) && answer(4, 31, referrals) &&
    answer<RequestCurrentFriendOnlineList>(
        4, 36, [](Account& account, const RequestCurrentFriendOnlineList&) { return online(account); }) &&
    answer(4, 27, [](Account& account) { return write_json(OneSignalIDResponse{account.rid, push_id(account)}); }) &&
    answer<RequestUpdateOneSignalId>(4, 28, store_push_id);

}  // namespace
}  // namespace server
