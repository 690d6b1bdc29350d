// For programs that are phone and server at once. Links stay within the process, and each message arrives in the next
// frame. No socket or thread affects the timing, so equal seeds give equal runs.
#pragma once
#include "engine/net/net.hpp"

namespace net {

void use_in_process_links(bool on = true);  // call it before the first link
bool is_in_process();

// What the functions of net.hpp do in this case.
Link connect_in_process(const std::string& host, int port, std::string key = "");
std::unique_ptr<Listener> listen_in_process(const std::string& address, int port, Accept accept, Serve serve = {});
void request_in_process(HttpRequest request, const std::string& host, int port, HttpDone done);

}  // namespace net
