// The round-trip time to an address, in milliseconds:  if (auto ms = co_await net::ping("127.0.0.1").within(2s)) ...
#pragma once
#include <netinet/in.h>

#include <functional>
#include <iosfwd>
#include <string>

#include "engine/runtime/reply.hpp"

namespace net {

// -1: the address isn't valid, this machine doesn't allow pings, or no answer came within ten seconds.
rt::Reply<int> ping(const std::string& address);

// The address to ping for a host, which may be a name: "192.168.1.5" for "club.local". Empty if nobody knows the name.
rt::Reply<std::string> find_address(const std::string& host);

// Whose network has failed when an address no longer answers?
// - `open`: the machine there answers, or at least this machine's router does.
// - `broken`: the router is silent as well, or this machine has no cable or radio.
// - `unsure`: there is no router to ask.
// Call it every second, even while all is well: only somebody who answered then can be missed at once.
enum class RouteState { open, broken, unsure };
RouteState check_route(const std::string& address);

// The same for one interface. The tables are the system's: /proc/net/route and /proc/net/arp.
RouteState check_route(in_addr address, const std::string& interface, std::istream& routes, std::istream& neighbours,
                       const std::function<bool(in_addr)>& has_fallen_silent);

}  // namespace net
