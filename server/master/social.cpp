// What the menu asks when it opens: which friends are there, whom the player has referred, and where push texts reach
// them.
#include "records/social.hpp"

#include "server/master/answers.hpp"
#include "server/master/friends.hpp"
#include "server/master/referrals.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;

const bool tables = schema("push_ids", R"(
  CREATE TABLE push_ids(rid INTEGER PRIMARY KEY REFERENCES accounts, id TEXT NOT NULL) STRICT;
)");

std::string online_friends_answer(Account& account) {
  CurrentFriendOnlineListResponse online;
  online.maxNumber = online_friends(account);
  if (!account.server) return write_json(online);
  account.server->last_menu_report[account.rid] = account.server->seconds();
  online.company = likeliest_opponent(*account.server, account.rid);
  return write_json(online);
}

// Where texts reach the player while they don't play.
std::string push_id(Account& account) {
  return account.db.scalar<std::string>("SELECT id FROM push_ids WHERE rid = ?", account.rid).value_or("");
}
// The device belongs to the last player who reported its push id there. Friends know the id as well, so reports from
// other devices are ignored.
void set_push_id(Account& account, const std::string& id) {
  check(id.size() <= 256, "the id is too long");
  if (account.db.has_row("SELECT 1 FROM push_ids JOIN push_devices USING(id) JOIN accounts ON accounts.rid = ?2 "
                         "WHERE id = ?1 AND push_ids.rid != ?2 AND push_devices.device != own_device",
                         id, account.rid))
    return;
  account.db.run("DELETE FROM push_ids WHERE id = ?", id);
  account.db.run("INSERT OR REPLACE INTO push_ids VALUES(?, ?)", account.rid, id);
}
std::string store_push_id(Account& account, const RequestUpdateOneSignalId& request) {
  set_push_id(account, request.OneSignalId.value_or(""));
  return "1";
}

ResponseOnDashboardOpen open_dashboard(Account& account, const RequestDashboardOpen& request) {
  if (!request.OnesignalId.value_or("").empty()) set_push_id(account, *request.OnesignalId);
  const auto [before, now, reward] = take_referral_news(account);
  return {referral_code(account.rid),     push_id(account),   write_json(now),
          online_friends_answer(account), write_json(before), reward};
}

const bool registered =
    handle<RequestDashboardOpen>(ApiEventID::REQUEST_DASHBOARD_OPEN, open_dashboard) &&
    handle<RequestCurrentFriendOnlineList>(
        ApiEventID::CURRENTONLINE_LIST,
        [](Account& account, const RequestCurrentFriendOnlineList&) { return online_friends_answer(account); }) &&
    handle(ApiEventID::ONESIGNAL_ID,
           [](Account& account) { return write_json(OneSignalIDResponse{account.rid, push_id(account)}); }) &&
    handle<RequestUpdateOneSignalId>(ApiEventID::UPDATE_ONESIGNALID, store_push_id);

}  // namespace
}  // namespace server
