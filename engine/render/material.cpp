/*
 * Builds materials from table rows and keeps one shared object for each name. `material` searches
 * `shared` and calls `from_table` only for a new name; `read_value` goes the same way, but gives
 * none for empty text.
 */
#include "engine/render/material.hpp"

#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/table.hpp"

namespace rt {

const char* names_of(Blend) { return "solid, cut, blend, add"; }

namespace {
std::map<std::string, MaterialPtr, std::less<>>& shared = initially();

struct MaterialRow {
  std::string name, texture;
  float gloss = 0, metal = 0;
  std::string mode, tint;
  TABLE_ROW(name, texture, gloss, metal, mode, tint)
};

MaterialPtr from_table(std::string_view name) {
  static const auto rows = read_table<MaterialRow>("materials");
  auto created = std::make_shared<Material>();
  created->name = name;
  for (auto& row : rows) {
    // The first row with the name wins.
    if (row.name != name) continue;
    if (!row.texture.empty()) created->texture = texture(row.texture);
    created->gloss = row.gloss;
    created->metal = row.metal;
    if (!row.tint.empty()) read_value(row.tint, created->color);
    const std::string& mode = row.mode;
    // `cut` is lit with holes, while `blend`, `add` and unknown words are plain.
    created->shading = mode == "lit" || mode == "cut" ? Shading::lit : Shading::plain;
    if (mode == "cut" || mode == "blend" || mode == "add") read_value(mode, created->blend);
    return created;
  }
  log(Level::error, "No material " + std::string(name) + " in data/tables/materials.tsv");
  return created;
}
}  // namespace

MaterialPtr material(std::string_view name) {
  auto found = shared.find(name);
  // An unknown name is stored too, so its error is logged once and not at each request.
  if (found == shared.end()) found = shared.emplace(std::string(name), from_table(name)).first;
  return found->second;
}

bool read_value(std::string_view text, MaterialPtr& value) {
  value = text.empty() ? nullptr : material(text);
  return true;
}

void Material::set_shader(std::string_view shader_name) {
  // Only the part up to the slash is compared, and the rest of the name is ignored.
  if (shader_name.starts_with("Mobile/")) shading = Shading::lit;
  else if (shader_name.starts_with("Unlit/")) shading = Shading::soft;
  else log(Level::error, "No shader " + std::string(shader_name));
}

}  // namespace rt
