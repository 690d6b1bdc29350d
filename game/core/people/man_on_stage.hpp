// A cricketer in close-up on a picture of the interface. The figure stands on its own stage, far below all grounds, and
// the stage's camera draws into that picture.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Face;
struct Worn {
  int character = 0, jersey = 0, shoes = 0;
};
// `at` must be far from other stages. The picture stays invisible at first. The figure can play everything in
// data/animators/opening.
Ref<Node> bring_on_stage(const Ref<Picture>& picture, Vector3 at, const Worn& worn, float fineness = 1);
void give_size(const Ref<Picture>& picture, const Ref<Node>& stage, float fineness = 1);  // after its size has changed
bool somebody_on_stage();                             // true if one is visible: then the sunlight is set for it
void wear_for(bool batting, const Ref<Node>& stage);  // bat, gloves and pads, or bare hands
void face_on_stage(const Ref<Node>& stage, int character, Face face);
void act_on(const Ref<Node>& stage, const std::string& what, bool at_once = false);

Ref<Node> put_stumps(const Ref<Node>& stage, Vector3 at);  // hidden at first
void scatter(const Ref<Node>& stumps, double seconds);

}  // namespace game
