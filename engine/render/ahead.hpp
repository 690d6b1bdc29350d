// Pictures that will be seen soon. The screen reads them one by one while it is idle, so that nobody waits for them
// later.
#pragma once
#include <deque>
#include <string>
#include <string_view>

#include "engine/render/texture.hpp"

namespace rt {

extern bool reads_ahead;        // true while a window is open; without one nobody would wait
extern bool soft_shading_soon;  // what comes next is drawn without a Light, so the painter prepares for that, too
void read_soon(const TexturePtr& picture);
void read_soon(const std::string& picture);  // of the interface; words in it are in the player's language
// Reads the materials that a scene shows first: those of its visible nodes, and of the hidden node `also`. False: the
// scene's files haven't been read yet.
bool read_scene_soon(const std::string& scene, std::string_view also);
std::deque<TexturePtr>& wanted_soon();  // the painter takes the first one

}  // namespace rt
