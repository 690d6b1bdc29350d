// All cricketers share one figure. This dresses it as a given character: body, head, hair, hands and shoes.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "game/core/table.hpp"

namespace game {

struct CharacterLook {                                // data/tables/figures.tsv, by character id
  std::string body, head, hair, under_hat, material;  // the material is for head and hair
  int hands = 0, open_face = 0;                       // open_face: no beard or glasses hide the expression
  TABLE_ROW(body, head, hair, under_hat, material, hands, open_face)
};

struct CharacterMeshSystem {
  std::vector<CharacterLook> looks = read_table<CharacterLook>("figures");
  static const CharacterMeshSystem& asset();

  Mesh GetCharacterHeadMesh(int itemId) const { return {looks.at(itemId).head}; }
  MaterialPtr GetCharacterHeadMaterials(int itemId) const { return material(looks.at(itemId).material); }
  Mesh GetCharacterBodyMeshes(int itemId) const { return {looks.at(itemId).body}; }
  Mesh GetCharacterHairMesh(int itemId) const { return {looks.at(itemId).hair}; }
  Mesh GetCharacterHairCapMesh(int itemId) const { return {looks.at(itemId).under_hat}; }
  Mesh GetCharacterShoeMesh(int itemId) const { return {"figure/shoes_" + std::to_string(itemId)}; }
  MaterialPtr GetCharacterHandMaterial(int index) const { return material("hands_" + std::to_string(index)); }
  MaterialPtr GetCharacterShoeMaterial() const { return material("shoes"); }
};

enum class Face { neutral, beaten, firm, roaring, laughing };
TexturePtr face_texture(int character, Face face);  // its picture; moods aren't kept on the graphics card

// Dresses a figure for close-ups, as in templates/fine_batsman: everything in its finest form, with a kit of its own.
void dress_for_close_up(const Ref<Node>& figure, int character, int jersey, int shoes);
// The stroke of the clip home/drives: when and where the bat meets the ball, relative to the figure.
constexpr double bat_contact_seconds = 0.53;
constexpr Vector3 bat_contact_point{0.66f, 0.82f, 0.47f};

// `headObject` is the figure's "Heads", `bodyObject` its "Body"; nothing happens if it is null.
class CharacterMeshHandler : public Component {
 public:
  static Ref<CharacterMeshHandler>& instance;

  void UpdateCharacterApperance(Ref<Node> headObject, int bodyandHeadMeshIndex);
  void UpdateCharacterBody(Ref<Node> headObject, int bodyIndex);
  void UpdateCharacterHeadAndMat(Ref<Node> headObject, int index);
  void UpdateCharacterHair(Ref<Node> headObject, int index);
  void UpdateCharacterHairCapHelmet(Ref<Node> headObject, int index);
  void UpdateCharacterShoes(Ref<Node> headObject, int shoeMeshIndex) { UpdateCharacterShoe(headObject, shoeMeshIndex); }
  void UpdateCharacterShoe(Ref<Node> headObject, int shoeIndex);
  void UpdateCharacterHands(Ref<Node> bodyMesh, int characterId) { UpdateCharacterHandsMesh(bodyMesh, characterId); }
  void UpdateCharacterHandsMesh(Ref<Node> bodyObject, int index);
  static int GetHandMaterialIndexBasedOnCharacterId(int charId);  // fair, dark, very dark, any other

  SCENE_CLASS(CharacterMeshHandler)

 protected:
  void created() override { instance = this; }
};

}  // namespace game
