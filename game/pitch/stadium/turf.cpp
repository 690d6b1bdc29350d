#include "game/pitch/stadium/turf.hpp"

#include "engine/render/preload.hpp"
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
  const Ground& ground_data = ground(stadium);
  material("grass")->texture = texture("textures/" + ground_data.lawn);
  material("pitch")->texture = texture("textures/" + ground_data.pitch);
  material("worn")->color = material("dust")->color = ground_data.earth;
  material("rope")->color = ground_data.rope;
  if (air) air->activate(has_visual_effects());
}

void Turf::preload(int stadium) {
  for (const auto& picture : {ground(stadium).lawn, ground(stadium).pitch}) preload_picture("textures/" + picture);
}

}  // namespace game
