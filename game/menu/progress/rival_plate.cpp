#include "game/menu/progress/rival_plate.hpp"

#include "game/club/career/rivals.hpp"
#include "game/core/date_time.hpp"
#include "game/core/people/card_pictures.hpp"

namespace game {

SCENE_FIELDS(RivalPlate, claim, score, face)

bool RivalPlate::show() {
  const auto& rival = Rivals::told;
  if (!rival.rival) return false;
  const auto comes = DateTime::epoch().plus_seconds(double(rival.comes_from)).to_local();
  const std::string name = plain(Rivals::first_name(rival.name));
  claim->text = rival.beat_him ? "Get even with " + name : name + " wants revenge";
  score->text = Rivals::standing_with(rival.rival, rival.name) +
                (comes > DateTime::now() ? ". Again tomorrow?" : ". Again today?");
  face->picture = character_portrait(rival.leader);
  return true;
}

}  // namespace game
