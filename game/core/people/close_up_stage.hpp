// A cricketer in close-up on a picture of the interface. The figure stands on its own stage, far below all grounds, and
// the stage's camera draws into that picture.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

enum class Face;
struct StageOutfit {
  int character = 0, jersey = 0, shoes = 0;
};
// `position` must be far from other stages. The picture stays invisible at first. The figure can play everything in
// data/animators/opening.
Ref<Node> create_figure_stage(const Ref<Picture>& picture, Vector3 position, const StageOutfit& outfit,
                              float resolution_scale = 1);
void resize_stage_picture(const Ref<Picture>& picture, const Ref<Node>& stage,
                          float resolution_scale = 1);        // after its size has changed
bool is_any_stage_visible();                                  // true if one is visible: then the sunlight is set for it
void set_batting_gear(bool batting, const Ref<Node>& stage);  // bat, gloves and pads, or bare hands
void set_stage_face(const Ref<Node>& stage, int character, Face face);
void play_on_stage(const Ref<Node>& stage, const std::string& action, bool at_once = false);

Ref<Node> add_stumps(const Ref<Node>& stage, Vector3 position);  // hidden at first
void scatter_stumps(const Ref<Node>& stumps, double seconds);

}  // namespace game
