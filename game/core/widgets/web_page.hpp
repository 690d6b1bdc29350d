// Opens a web page or a mail outside the game. A short message says which, so that the player knows what the button
// did.
#pragma once
#include <string>

namespace game {

void open_web_page(const std::string& address);
void open_mail(const std::string& subject = "");  // to the support

}  // namespace game
