// How good a stroke or a delivery was, said by colour: gold for perfect, green for good, white where it doesn't matter,
// red for wrong, and orange, as on the bar, for the wrong moment: what the next swipe can do better.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Verdict { perfect, good, off, wrong, untimely };

void paint(Label& text, Verdict verdict);
void pop(Node& text, Verdict verdict);  // perfect jumps out, wrong shakes its head

}  // namespace game
