// How a surface looks. Materials have names (data/tables/materials.tsv) and are shared, so a change affects everything
// that uses one. For a copy of its own, a renderer has MeshRenderer::own_material.
#pragma once
#include "engine/render/texture.hpp"

namespace rt {

enum class Shading { lit, soft, plain };  // soft: shaded a little, the same in any light; plain: the unchanged picture
enum class Blend { solid, cut, blend, add };  // cut: has holes where the picture is transparent
const char* names_of(Blend);

struct Material {
  std::string name;
  TexturePtr texture;  // none: white
  Color color;         // multiplied with the picture; above 1 it glows
  Vector2 offset;      // of the picture
  float gloss = 0.1f, metal = 0;
  Blend blend = Blend::solid;
  Shading shading = Shading::lit;

  // Takes the names that scenes use. "Mobile/Diffuse", "Mobile/DiffuseX" and "Mobile/Bumped Diffuse" are lit,
  // "Unlit/Texture" and "Unlit/Texture_color" aren't. An unknown name is reported and changes nothing.
  void set_shader(std::string_view name);
};
using MaterialPtr = std::shared_ptr<Material>;

MaterialPtr material(std::string_view name);  // the shared one; an unknown name gives a new plain one
bool read_value(std::string_view text, MaterialPtr& value);

}  // namespace rt
