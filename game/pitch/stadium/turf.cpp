#include "game/pitch/stadium/turf.hpp"

#include "engine/render/ahead.hpp"
#include "game/core/graphics.hpp"
#include "game/core/table.hpp"

namespace game {

SCENE_FIELDS(Turf, stadium, air)

namespace {
struct Ground {
  std::string lawn, pitch;
  Color earth, rope;
  TABLE_ROW(lawn, pitch, earth, rope)
};
const Ground& ground(int stadium) {
  static const auto stadiums = read_table<Ground>("stadiums");
  return stadiums.at(std::size_t(stadium));
}
}  // namespace

void Turf::enabled() {
  const Ground& here = ground(stadium);
  material("grass")->texture = texture("textures/" + here.lawn);
  material("pitch")->texture = texture("textures/" + here.pitch);
  material("worn")->color = material("dust")->color = here.earth;
  material("rope")->color = here.rope;
  if (air) air->activate(visual_effects());
}

void Turf::read_ahead(int stadium) {
  for (const auto& picture : {ground(stadium).lawn, ground(stadium).pitch}) read_soon("textures/" + picture);
}

}  // namespace game
