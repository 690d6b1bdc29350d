// What the menu is told of a player's referrals when it opens.
#pragma once
#include <string>

#include "records/social.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

// An account's, as long as it lives. Counting on doesn't lead from one to the next.
std::string referral_code(int rid);
records::ReferralCodeStats referral_stats(Account& account);

struct ReferralNews {
  records::ReferralCodeStats before, now;
  bool reward = false;  // somebody new has brought one
};
ReferralNews tell_referrals(Account& account);  // once

}  // namespace server
