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
  auto made = std::make_shared<Material>();
  made->name = name;
  for (auto& row : rows) {
    if (row.name != name) continue;
    if (!row.texture.empty()) made->texture = texture(row.texture);
    made->gloss = row.gloss, made->metal = row.metal;
    if (!row.tint.empty()) read_value(row.tint, made->color);
    const std::string& mode = row.mode;
    made->shading = mode == "lit" || mode == "cut" ? Shading::lit : Shading::plain;
    if (mode == "cut" || mode == "blend" || mode == "add") read_value(mode, made->blend);
    return made;
  }
  log(Level::error, "No material " + std::string(name) + " in data/tables/materials.tsv");
  return made;
}
}  // namespace

MaterialPtr material(std::string_view name) {
  auto found = shared.find(name);
  if (found == shared.end()) found = shared.emplace(std::string(name), from_table(name)).first;
  return found->second;
}

bool read_value(std::string_view text, MaterialPtr& value) {
  value = text.empty() ? nullptr : material(text);
  return true;
}

void Material::shader(std::string_view wanted) {
  if (wanted.starts_with("Mobile/")) shading = Shading::lit;
  else if (wanted.starts_with("Unlit/")) shading = Shading::soft;
  else log(Level::error, "No shader " + std::string(wanted));
}

}  // namespace rt
