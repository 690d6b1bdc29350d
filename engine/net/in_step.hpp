// For programs whose clocks run in step (rt::InStep). Their network traffic moves between two rounds instead of on its
// own thread, so a busy machine delays nothing.
#pragma once

namespace net {

void in_step();     // call it before the first link
void move_words();  // sends and receives all that is pending; does nothing if a thread does it

}  // namespace net
