// Who is friends with whom.
#pragma once
#include "records/social.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

enum class Medium { number, network };  // how two friends met
constexpr int most_friends = 50;

bool are_friends(Account& account, int other);
bool room_for_friend(Account& account, int other);  // in both lists
void befriend(Account& account, int other, Medium medium);
int friends_there(Account& account);
records::Company company(Server& server, int rid);  // whom the player could meet in a match

}  // namespace server
