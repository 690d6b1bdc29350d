// The way to an address and back, in milliseconds:  if (auto ms = co_await net::ping("127.0.0.1").within(2s)) ...
#pragma once
#include <netinet/in.h>

#include <string>

#include "engine/runtime/reply.hpp"

struct ifaddrs;

namespace net {

// -1: the address is none, this machine lets nobody ping, or no answer came within ten seconds.
rt::Reply<int> ping(const std::string& address);

// Whether this machine's own cable, radio or router is to blame if nobody answers there: without them it knows no way.
bool knows_way_to(const std::string& address);
// Whether a cable or radio holds the interface with this address: the system keeps the ways that lead through it
// without one, too.
bool plugged_in(const ifaddrs* interfaces, in_addr own);

}  // namespace net
