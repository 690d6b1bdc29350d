// What the player could have done better with his last swipe, in the words of the lessons. None: hardly anything.
#pragma once
#include <string>

namespace game {

std::string better_swipe();

}  // namespace game
