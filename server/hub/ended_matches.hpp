// A match that is over outlives the server for an evening: whoever's game or computer has failed before he heard the
// result is led to it by the next server, as by this one.
#pragma once
#include "server/hub/room.hpp"

namespace server {
class Server;

void keep_ended_match(Server& server, const Room& room);
void forget_last_match(Server& server, const Room& room);  // of its players: this one has begun
// His game has told how the match went that ended for it at this time. Even if his device couldn't keep that, his next
// start must not lead him to the same defeat.
void match_is_booked(Server& server, int account, std::int64_t ended_at);
void recall_ended_matches(Server& server);

}  // namespace server
