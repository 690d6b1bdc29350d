// Pictures that will be seen soon. The screen reads them one by one while it is idle, so that nobody waits for them
// later.
#pragma once
#include <deque>
#include <string>
#include <string_view>

#include "engine/render/texture.hpp"

namespace rt {

extern bool preloads_pictures;      // true while a window is open; without one nobody would wait
extern bool preloads_soft_shading;  // what comes next is drawn without a Light, so the painter prepares for that, too
void preload_picture(const TexturePtr& picture);
void preload_picture(const std::string& picture);  // of the interface; words in it are in the player's language
// Reads the materials that a scene shows first: those of its visible nodes, and of the hidden node of that name. False:
// the scene's files haven't been read yet.
bool preload_scene(const std::string& scene, std::string_view hidden_name);
std::deque<TexturePtr>& preload_queue();  // the painter takes the first one

}  // namespace rt
