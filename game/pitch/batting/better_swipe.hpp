// What the player could have done better with his last swipe, in the words of the lessons. None: hardly anything.
#pragma once
#include <string>

namespace game {

enum class Flaw { none, too_soon, too_late, wrong_way };
Flaw flaw_of_swipe();
std::string better_swipe();

}  // namespace game
