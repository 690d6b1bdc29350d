// What the menu is told of a player's referrals when it opens.
#pragma once
#include <string>

#include "records/social.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

std::string referral_code(
    int rid);  // an account's, as long as it lives. Counting on doesn't lead from one to the next.
records::ReferralCodeStats referral_stats(Account& account);

struct ReferralNews {
  records::ReferralCodeStats before, now;
  bool reward = false;  // somebody new has brought one
};
ReferralNews tell_referrals(Account& account);  // once

}  // namespace server
