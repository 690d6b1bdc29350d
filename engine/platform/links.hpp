// Links that open the game when a player taps one in a message. The device has no service for them yet. So the player
// pastes the message into the window, a script says `open LINK`, or the program is started with --open LINK.
#pragma once
#include <functional>
#include <string>

namespace rt::links {

// In a sentence "... https://play.example.com/?link=CONTENT&...", CONTENT identifies the link, and the listener gets
// it. A link that comes before there is a listener is kept for the first one.
void listen(std::function<void(const std::string& content)> new_listener);  // null: links wait for the next listener
void open(const std::string& sentence);  // does nothing if the sentence contains no link

}  // namespace rt::links
