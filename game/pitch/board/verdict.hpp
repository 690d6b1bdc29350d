// How good a stroke or a delivery was, said by colour: gold for perfect, green for good, white for early or late, red
// for wrong.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Verdict { perfect, good, off, wrong };

void paint(Label& text, Verdict verdict);
void pop(Node& text, Verdict verdict);  // perfect jumps out, wrong shakes its head

}  // namespace game
