// The way to an address and back, in milliseconds:  if (auto ms = co_await net::ping("127.0.0.1").within(2s)) ...
#pragma once
#include <netinet/in.h>

#include <functional>
#include <iosfwd>
#include <string>

#include "engine/runtime/reply.hpp"

namespace net {

// -1: the address is none, this machine lets nobody ping, or no answer came within ten seconds.
rt::Reply<int> ping(const std::string& address);

// Whose cable is out if nobody answers at an address? The way is open if the machine there does, or else this one's
// router, lost if that is silent, too, or this machine has no cable or radio itself. Without a router everybody else
// nearby can tell; if there is nobody, it is unsure. To be asked each second, also before: only whoever has answered
// then can be missed at once.
enum class Way { open, lost, unsure };
Way way_to(const std::string& address);

// The same for an interface. The tables are the system's: /proc/net/route and /proc/net/arp.
Way way_to(in_addr address, const std::string& interface, std::istream& routes, std::istream& neighbours,
           const std::function<bool(in_addr)>& has_fallen_silent);

}  // namespace net
