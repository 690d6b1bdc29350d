/*
 * Queues textures that will soon be needed, for somebody else to take from wanted_soon(). Single
 * pictures and the materials of a whole scene end in the same function, and nothing is queued
 * while reads_ahead is false.
 */
#include "engine/render/ahead.hpp"

#include "engine/render/material.hpp"
#include "engine/runtime/named_in.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/ui/text_layout.hpp"

namespace rt {

bool reads_ahead = false, soft_shading_soon = false;

std::deque<TexturePtr>& wanted_soon() {
  static std::deque<TexturePtr>& all = initially();
  return all;
}

void read_soon(const TexturePtr& picture) {
  if (picture && reads_ahead) wanted_soon().push_back(picture);
}

void read_soon(const std::string& picture) {
  if (!reads_ahead || picture.empty()) return;  // a plain area has none
  const auto read = words_in_pictures.find(picture);
  read_soon(texture(read == words_in_pictures.end() ? picture : read->second));
}

bool read_scene_soon(const std::string& scene, std::string_view also) {
  // Nothing would be queued later either, so the caller has no reason to try again.
  if (!reads_ahead) return true;
  const auto names = named_in(scene, "material", also);
  if (!names) return false;
  for (auto& name : *names) read_soon(material(name)->texture);
  return true;
}

}  // namespace rt
