/*
 * Collects textures in one shared queue while preloads_pictures is set, from a texture, an
 * interface picture's name or a scene's materials; otherwise requests are ignored.
 */
#include "engine/render/preload.hpp"

#include "engine/render/material.hpp"
#include "engine/runtime/scene_attributes.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/ui/text_layout.hpp"

namespace rt {

bool preloads_pictures = false, preloads_soft_shading = false;

std::deque<TexturePtr>& preload_queue() {
  static std::deque<TexturePtr>& all = initially();
  return all;
}

void preload_picture(const TexturePtr& picture) {
  if (picture && preloads_pictures) preload_queue().push_back(picture);
}

void preload_picture(const std::string& picture) {
  if (!preloads_pictures || picture.empty()) return;  // a plain area has none
  // A picture without a translated version keeps its own name.
  const auto translated = translated_pictures.find(picture);
  preload_picture(texture(translated == translated_pictures.end() ? picture : translated->second));
}

bool preload_scene(const std::string& scene, std::string_view hidden_name) {
  // True here too, because false would mean that the scene's files are still unread.
  if (!preloads_pictures) return true;
  const auto names = attribute_values_in(scene, "material", hidden_name);
  if (!names) return false;
  for (auto& name : *names) preload_picture(material(name)->texture);
  return true;
}

}  // namespace rt
