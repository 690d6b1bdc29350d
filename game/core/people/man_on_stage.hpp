// A man who is seen from near, on a picture of the interface. He has a stage of his own, far below all grounds; its
// camera draws into that picture.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Face;
struct Worn {
  int character = 0, jersey = 0, shoes = 0;
};
// `at` is where no other stage is. The picture stays unseen. He can do what data/animators/opening has.
Ref<Node> bring_on_stage(const Ref<Picture>& picture, Vector3 at, const Worn& worn, float fineness = 1);
void give_size(const Ref<Picture>& picture, const Ref<Node>& stage, float fineness = 1);  // it has another one now
bool somebody_on_stage();                                                                 // is seen: the sun is his
void wear_for(bool batting, const Ref<Node>& stage);  // bat, gloves and pads, or bare hands
void face_on_stage(const Ref<Node>& stage, int character, Face face);
void act_on(const Ref<Node>& stage, const std::string& what, bool at_once = false);

Ref<Node> put_stumps(const Ref<Node>& stage, Vector3 at);  // which aren't shown yet
void scatter(const Ref<Node>& stumps, double seconds);

}  // namespace game
