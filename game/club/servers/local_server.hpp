// The servers that this game plays with: those of --server HOST, or the small one that starts beside the first game on
// this machine and ends soon after the last.
#pragma once
#include <string>

namespace game {

bool server_is_named();            // by --server or --listen: then everything is there
const std::string& server_host();  // where all of them are found; 127.0.0.1 unless told
std::string listening_address();   // of --listen, where others reach this machine; else only this machine does

// Starts the local server if none runs, and holds a line to it until this process ends, so that it stays. Returns when
// it can be reached, usually after a tenth of a second. Does nothing if --server names another host, or if it runs.
void start_local_server(double speed = 1);
void return_local_server();  // starts it again if it has gone since

}  // namespace game
