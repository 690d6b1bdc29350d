// For a program that is phone and server at once: their words stay inside, and each is heard in the next frame. No
// socket, thread or busy machine has a say in when, so equal seeds give equal runs.
#pragma once
#include "engine/net/net.hpp"

namespace net {

void stay_indoors(bool stay = true);  // before the first link
bool indoors();

// What net.hpp's functions do then.
Link call_indoors(const std::string& host, int port, std::string key = "");
std::unique_ptr<Listener> listen_indoors(const std::string& address, int port, Accept accept, Serve serve = {});
void ask_indoors(HttpRequest request, const std::string& host, int port, HttpDone done);

}  // namespace net
