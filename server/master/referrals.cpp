// Referral codes: each account has one, and may use another player's once. A player who uses a code gets gems and
// becomes a friend of its owner. The owner's first three referrals bring a reward each, booked at once and announced at
// the next start.
#include "server/master/referrals.hpp"

#include "server/master/answers.hpp"
#include "server/master/friends.hpp"
#include "server/master/possessions.hpp"

namespace server {
namespace {

using namespace records;

// Turns account numbers into codes and back by arithmetic, so no code is stored; the table records
// only who used whose. A row's rid is the player who used a code, and as the primary key it allows
// one use per account. use_referral_code adds the row and pays both sides, while told stays 0
// until the owner has heard of it through take_referral_news or mark_referrals_told.
const bool tables = schema("referrals", R"(
  CREATE TABLE referrals(rid INTEGER PRIMARY KEY REFERENCES accounts, owner INT NOT NULL REFERENCES accounts,
    at INT NOT NULL, told INT NOT NULL DEFAULT 0) STRICT;
)");

constexpr int max_rewards = 3, code_length = 6, gems = 50;
// There are 32 characters, so each stands for 5 bits and six of them for the 30 bits of all_bits.
// Changing their order or the multiplier would change the codes that players have already passed
// on.
constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
constexpr std::uint32_t multiplier = 0x2545f491u, all_bits = 0x3fffffff;  // odd, so that each number has its own code

std::optional<int> owner_of(Account& account, const std::string& code) {
  if (code.size() != code_length) return {};
  std::uint32_t number = 0;
  // referral_code writes the lowest 5 bits first, so reading starts at the last character: BAAAAA
  // gives 1 and ABAAAA gives 32. Lower-case letters aren't found and make the code invalid.
  for (int i = code_length; i-- > 0;) {
    const auto digit = letters.find(code[std::size_t(i)]);
    if (digit == letters.npos) return {};
    number = number << 5 | std::uint32_t(digit);
  }
  // An odd number is its own inverse modulo 8, so 3 bits are right at the start. Each round
  // doubles them, to 6, 12, 24 and 48, which covers all 32.
  std::uint32_t inverse = multiplier;  // the mixer's inverse, modulo 2^32
  for (int i = 0; i < 5; ++i) inverse *= 2 - multiplier * inverse;
  const int rid = int(number * inverse & all_bits);
  return account.db.scalar<int>("SELECT rid FROM accounts WHERE rid = ?", rid);
}

void give_referral_reward(Account& owner, int count) {  // for the first, second and third referral
  constexpr int item = 3;
  if (count == 1) add_resources(owner, 0, gems);
  else if (count == 2) give_item(owner, "Jersey", item);
  else if (count == 3) give_item(owner, "Shoes", item);
}

std::string referral_code_answer(Account& account) {
  return write_json(GetRefferalCodeResponse{referral_code(account.rid), referral_stats(account)});
}

std::string use_referral_code(Account& account, const RequestVerifyReferralCode& request) {
  const auto owner = owner_of(account, request.ReferralCode.value_or(""));
  // This check comes first, because the later ones use the owner's number. It also refuses a
  // player's own code.
  check(owner && *owner != account.rid, "E1003");
  check(!account.db.has_row("SELECT 1 FROM referrals WHERE rid = ?", account.rid), "E1006");
  check(!are_friends(account, *owner), "E1004");
  check(has_room_for_friend(account, *owner), "E1005");
  add_friendship(account, *owner, Medium::number);
  account.db.run("INSERT INTO referrals(rid, owner, at) VALUES(?, ?, ?)", account.rid, *owner, account.now);
  add_resources(account, 0, gems);
  Account other{account.db, *owner, account.now, account.server};
  // The new row is already in the table, so the count includes this use: an owner with one earlier
  // referral now has 2 and gets the jersey. From the fourth on, the owner gets nothing.
  give_referral_reward(other, referral_stats(other).no_of_times_used);
  return "1";
}

std::string referral_stats_answer(Account& account) { return write_json(referral_stats(account)); }
// The statistics are read after the update, so the answer already shows the referrals as told.
std::string mark_referrals_told(Account& account, const RequestUpdateReferralCodeStats&) {
  account.db.run("UPDATE referrals SET told = 1 WHERE owner = ?", account.rid);
  return referral_stats_answer(account);
}

const bool registered =
    handle(ApiEventID::REFFERAL_CODE, referral_code_answer) &&
    handle<RequestVerifyReferralCode>(ApiEventID::VERIFY_REFFERRALCODE, use_referral_code) &&
    handle(ApiEventID::REFFERRALCODE_STATS, referral_stats_answer) &&
    handle<RequestUpdateReferralCodeStats>(ApiEventID::UPDATE_REFFERRALCODESTATS, mark_referrals_told);

}  // namespace

// The product may wrap around, as only its lowest 30 bits are used. Account 1 ends in the bits for
// 17 and begins with T, account 2 in those for 2 and begins with C.
std::string referral_code(int rid) {
  std::uint32_t number = std::uint32_t(rid) * multiplier & all_bits;
  std::string code;
  for (int i = 0; i < code_length; ++i, number >>= 5) code += letters[number & 31];
  return code;
}

ReferralCodeStats referral_stats(Account& account) {
  ReferralCodeStats stats;
  // The oldest referral comes first, so the first three in the list are those that brought a
  // reward.
  for (auto& [rid, at, told] : account.db.rows<int, std::int64_t, int>(
           "SELECT rid, at, told FROM referrals WHERE owner = ? ORDER BY at, rid", account.rid))
    stats.referred_rids.push_back({rid, told, at});
  stats.no_of_times_used = int(stats.referred_rids.size());
  // This looks at the other side: whether this player has used somebody's code.
  stats.is_already_referred = account.db.has_row("SELECT 1 FROM referrals WHERE rid = ?", account.rid);
  return stats;
}

ReferralNews take_referral_news(Account& account) {
  ReferralNews news;
  news.before = referral_stats(account);
  const auto& list = news.before.referred_rids;
  // Only the first three places can set reward. A new fourth referral appears in the lists but
  // isn't announced as a reward.
  for (std::size_t i = 0; i < list.size() && i < max_rewards; ++i) news.reward |= !list[i].reward_collected;
  // This stands between the two readings, so that before still shows the news as new and now shows
  // it as told.
  account.db.run("UPDATE referrals SET told = 1 WHERE owner = ?", account.rid);
  news.now = referral_stats(account);
  return news;
}

}  // namespace server
