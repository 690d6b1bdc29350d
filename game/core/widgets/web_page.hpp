// Leaves the game for a page, or for a mail. A short message says which, so that nobody wonders what a button did.
#pragma once
#include <string>

namespace game {

void open_web_page(const std::string& address);
void open_mail(const std::string& subject = "");  // to the support

}  // namespace game
