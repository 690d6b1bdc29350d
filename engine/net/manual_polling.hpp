// For programs whose clocks run in step (rt::ClockSync). Their network traffic moves between two rounds instead of on
// its own thread, so a busy machine delays nothing.
#pragma once

namespace net {

void poll_manually();  // call it before the first link
void poll_io();        // sends and receives all that is pending; does nothing if a thread does it

}  // namespace net
