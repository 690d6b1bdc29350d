// What the menu is told about a player's referrals when it opens.
#pragma once
#include <string>

#include "records/social.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

// An account's code never changes. Counting on from it doesn't lead to the next account's.
std::string referral_code(int rid);
records::ReferralCodeStats referral_stats(Account& account);

struct ReferralNews {
  records::ReferralCodeStats before, now;
  bool reward = false;  // a new referral has brought one
};
ReferralNews take_referral_news(Account& account);  // each piece of news once

}  // namespace server
