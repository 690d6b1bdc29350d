// Finished matches are stored for an evening. If a player's game or computer failed before the result arrived, the next
// server can still lead them to it.
#pragma once
#include "server/hub/room.hpp"

namespace server {
class Server;

void store_begun_match(Server& server, const Room& room);  // nobody has lost it yet, even if this server fails
void store_ended_match(Server& server, const Room& room);
void delete_last_ended_match(Server& server, const Room& room);  // of its players, once this match has begun
// The client has reported the match that ended for it at this time. The player's next start must not lead back to it,
// even if the device couldn't save the result. Some reports contain no figures: -1.
void on_match_reported(Server& server, int account, std::int64_t ended_at, int runs_given = -1, int wickets_taken = 0);
void restore_ended_matches(Server& server);

}  // namespace server
