// What a surface looks like. Materials have names (data/tables/materials.tsv) and are shared: a change shows on
// everything that uses one. A renderer that shall differ asks for a copy of its own (MeshRenderer::own_material).
#pragma once
#include "engine/render/texture.hpp"

namespace rt {

enum class Shading { lit, soft, plain };  // soft: shaded a little, the same in any light; plain: the picture as it is
enum class Blend { solid, cut, blend, add };  // cut: holes where the picture is clear
const char* names_of(Blend);

struct Material {
  std::string name;
  TexturePtr texture;            // none: white
  Color color;                   // multiplied with the picture; above 1 it shines
  Vector2 offset, tiling{1, 1};  // of the picture
  float gloss = 0.1f, metal = 0;
  Blend blend = Blend::solid;
  Shading shading = Shading::lit;

  // By the names that scenes use: "Mobile/Diffuse", "Mobile/DiffuseX", "Mobile/Bumped Diffuse" are lit,
  // "Unlit/Texture", "Unlit/Texture_color" are not. An unknown name is reported and changes nothing.
  void shader(std::string_view name);
};
using MaterialPtr = std::shared_ptr<Material>;

MaterialPtr material(std::string_view name);  // the shared one; an unknown name gives a new plain one
bool read_value(std::string_view text, MaterialPtr& value);

}  // namespace rt
