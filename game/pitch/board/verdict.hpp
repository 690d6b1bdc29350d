// The quality of a stroke or delivery as a colour: gold for perfect, green for good, white if it doesn't matter, red
// for wrong, and orange for wrong timing, as on the bar.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Verdict { perfect, good, neutral, wrong, mistimed };

void paint(Label& text, Verdict verdict);
void animate_verdict(Node& text, Verdict verdict);  // perfect: grows briefly; wrong: shakes

}  // namespace game
