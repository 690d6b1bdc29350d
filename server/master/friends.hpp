// Who is friends with whom.
#pragma once
#include "records/social.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

enum class Medium { number, network };  // how two friends met
constexpr int max_friends = 50;

bool are_friends(Account& account, int other);
bool has_room_for_friend(Account& account, int other);  // in both lists
void add_friendship(Account& account, int other, Medium medium);
int online_friends(Account& account);
records::PossibleOpponent likeliest_opponent(Server& server, int rid);  // whom the player could meet in a match

}  // namespace server
