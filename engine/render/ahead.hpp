// Pictures that will be seen soon. The screen reads them one after the other while nothing else is to do, so that
// nobody waits for them later.
#pragma once
#include <deque>
#include <string>
#include <string_view>

#include "engine/render/texture.hpp"

namespace rt {

extern bool reads_ahead;        // a window is open: nobody else would wait
extern bool soft_shading_soon;  // what comes is drawn without a Light: the painter tries that out, too
void read_soon(const TexturePtr& picture);
void read_soon(const std::string& picture);  // of the interface, with its words in the player's language
// The materials that a scene shows first: those of what isn't hidden there, and of the node `also`, though it is.
// False: its files aren't read yet.
bool read_scene_soon(const std::string& scene, std::string_view also);
std::deque<TexturePtr>& wanted_soon();  // the painter takes the first

}  // namespace rt
