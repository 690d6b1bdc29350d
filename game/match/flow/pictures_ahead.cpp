#include "game/match/flow/pictures_ahead.hpp"

#include "engine/render/ahead.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/pitch/stadium/stadium_controller.hpp"

namespace game {

bool read_stadium_ahead() {
  const int stadium = StadiumController::stadium_of(PlayerDataInfo::GetUserArenalevel());
  if (!read_scene_soon("scenes/DevarurADU", std::to_string(stadium))) return false;
  const int boards = 2 * StadiumController::board_set(stadium);
  for (const int board : {boards, boards + 1}) read_soon("textures/boards_" + std::to_string(board));
  read_men_ahead(false);
  return true;
}

void read_men_ahead(bool opponent_s) {
  if (!reads_ahead) return;
  if (opponent_s)  // the match comes next: what its display and the curtain show first
    for (auto* part : {"plate", "loader", "tick", "button_blue", "back", "weave", "fade"})
      read_soon(std::string("ui/") + part);
  auto& roster = PlayerRoster2::instance();
  const auto& looks = opponent_s ? roster.opponentCustomizationSetting : roster.customizationSetting;
  read_soon(jersey_texture(looks.GetSelectedJerseyId()));
  for (const int man : roster.side(opponent_s).tmChar) {
    read_soon(CharacterMeshSystem::asset().GetCharacterHeadMaterials(man)->texture);
    read_soon(jersey_texture(looks.GetSelectedJerseyId(), man));
  }
}

}  // namespace game
