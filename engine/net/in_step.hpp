// For programs whose clocks go in step (rt::InStep). Their words travel between two rounds, not beside the program: so
// a busy machine delays none, and nobody has to wake a thread for them.
#pragma once

namespace net {

void in_step();     // before the first link
void move_words();  // sends what was said and takes what has come; nothing if a thread does it

}  // namespace net
