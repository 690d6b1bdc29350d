#include "game/match/flow/pictures_ahead.hpp"

#include <algorithm>
#include <set>

#include "engine/animation/animator.hpp"
#include "engine/render/ahead.hpp"
#include "engine/runtime/named_in.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/asset_provider.hpp"
#include "game/core/graphics.hpp"
#include "game/core/people/character_mesh_handler.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/core/people/generic_team.hpp"
#include "game/match/score/teams.hpp"
#include "game/pitch/ball/delivered_flights.hpp"
#include "game/pitch/bowling/delivery_card.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/stadium/stadium_controller.hpp"
#include "game/pitch/stadium/turf.hpp"

namespace game {

static void read_man_ahead(int man, int jersey) {
  read_soon(CharacterMeshSystem::asset().GetCharacterHeadMaterials(man)->texture);
  read_soon(jersey_texture(jersey, man));
  for (const int type : DeliveryType::GetDeliveryTypeBasedOnBowlerType(CharacterSystem4_Data::GetBowlerType(man)))
    read_soon(delivery_arrow(type));
}

static Task<> read_tables_ahead(std::set<std::string> movements) {  // one per frame
  DeliveryData::asset();
  co_await delay(1ms);
  Ball2Data::asset();
  for (AnimatorFile kept; auto& name : movements) co_await delay(1ms), read_value(name, kept);
}

bool read_stadium_ahead() {
  soft_shading_soon = graphics_quality() != 0;
  const int stadium = StadiumController::stadium_of(PlayerDataInfo::GetUserArenalevel());
  const std::string scene = "scenes/DevarurADU";
  if (!read_scene_soon(scene, std::to_string(stadium))) return false;
  Turf::read_ahead(stadium);
  const int boards = 2 * StadiumController::board_set(stadium);
  for (const int board : {boards, boards + 1}) read_soon("textures/boards_" + std::to_string(board));
  read_men_ahead(false);
  if (reads_ahead) {
    read_man_ahead(Teams::practice_bowler, 0);
    read_tables_ahead(named_in(scene, "states", "Side").value_or(std::set<std::string>()));
  }
  return true;
}

void read_men_ahead(bool opponent_s) {
  if (!reads_ahead) return;
  if (opponent_s) {  // first pictures of the introduction and the curtain
    for (auto* part : {"ui/plate", "ui/loader", "ui/tick", "ui/button_blue", "ui/back", "ui/weave", "ui/fade",
                       "ui/pointer", "ui/ball", "ui/ball_empty", "ui/bat", "textures/bounce"})
      read_soon(std::string(part));
    for (const auto& country : {PlayerDataInfo::GetUserCountry(), PlayerDataInfo::GetOpponentCountry()})
      read_soon(AssetProvider::Instance->globalScriptable.countryData.GetCountryFlagSprite(country));
  }
  auto& roster = PlayerRoster2::instance();
  const auto& looks = opponent_s ? roster.opponentCustomizationSetting : roster.customizationSetting;
  read_soon(jersey_texture(looks.GetSelectedJerseyId()));
  for (const int man : roster.side(opponent_s).tmChar) read_man_ahead(man, looks.GetSelectedJerseyId());
}

void read_way_home_ahead(bool won) {
  for (const std::string picture : {won ? "ui/ribbon_win" : "ui/ribbon_lose", "ui/rays", "ui/background"})
    read_soon(picture);
  read_soon("ui/vista_" + std::to_string(std::min(PlayerDataInfo::GetUserArenalevel(), StadiumController::last)));
}

}  // namespace game
