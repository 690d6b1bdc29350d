// A match that is over outlives the server for an evening: whoever's game or computer has failed before he heard the
// result is led to it by the next server, as by this one.
#pragma once
#include "server/hub/room.hpp"

namespace server {
class Server;

void keep_ended_match(Server& server, const Room& room);
void forget_last_match(Server& server, const Room& room);  // of its players: this one has begun
void recall_ended_matches(Server& server);

}  // namespace server
