// Links that open the game: a player taps one in a message. As long as the device has no service for them, he pastes
// the message into the window, a script says `open LINK`, or the program is started with --open LINK.
#pragma once
#include <functional>
#include <string>

namespace rt::links {

// The link in a sentence "... https://play.example.com/?link=CONTENT&..." is known by its CONTENT, which is handed
// over. One that came before anybody listened is kept for the first who does.
void listen(std::function<void(const std::string& content)> by);  // nobody: until the next
void open(const std::string& sentence);                           // nothing happens if there is none in it

}  // namespace rt::links
