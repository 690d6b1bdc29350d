#include "game/match/flow/preloading.hpp"

#include <algorithm>
#include <set>

#include "engine/animation/animator.hpp"
#include "engine/render/preload.hpp"
#include "engine/runtime/scene_attributes.hpp"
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

static void preload_character(int character, int jersey) {
  preload_picture(CharacterMeshSystem::asset().GetCharacterHeadMaterials(character)->texture);
  preload_picture(jersey_texture(jersey, character));
  for (const int type : DeliveryType::GetDeliveryTypeBasedOnBowlerType(CharacterSystem4_Data::GetBowlerType(character)))
    preload_picture(delivery_arrow(type));
}

static Task<> preload_tables(std::set<std::string> movements) {  // one per frame
  DeliveryData::asset();
  co_await delay(1ms);
  Ball2Data::asset();
  for (AnimatorFile animator_file; auto& name : movements) {
    co_await delay(1ms);
    read_value(name, animator_file);
  }
}

bool preload_stadium() {
  preloads_soft_shading = graphics_quality() != 0;
  const int stadium = StadiumController::stadium_of(PlayerDataInfo::GetUserArenalevel());
  const std::string scene = "scenes/DevarurADU";
  if (!preload_scene(scene, std::to_string(stadium))) return false;
  Turf::preload(stadium);
  const int boards = 2 * StadiumController::board_set(stadium);
  for (const int board : {boards, boards + 1}) preload_picture("textures/boards_" + std::to_string(board));
  preload_team(false);
  if (preloads_pictures) {
    preload_character(Teams::practice_bowler, 0);
    preload_tables(attribute_values_in(scene, "states", "Side").value_or(std::set<std::string>()));
  }
  return true;
}

void preload_team(bool is_opponents) {
  if (!preloads_pictures) return;
  if (is_opponents) {  // first pictures of the introduction and the curtain
    for (auto* part : {"ui/plate", "ui/loader", "ui/tick", "ui/button_blue", "ui/back", "ui/weave", "ui/fade",
                       "ui/pointer", "ui/ball", "ui/ball_empty", "ui/bat", "textures/bounce"})
      preload_picture(std::string(part));
    for (const auto& country : {PlayerDataInfo::GetUserCountry(), PlayerDataInfo::GetOpponentCountry()})
      preload_picture(AssetProvider::Instance->globalScriptable.countryData.GetCountryFlagSprite(country));
  }
  auto& roster = PlayerRoster2::instance();
  const auto& looks = is_opponents ? roster.opponentCustomizationSetting : roster.customizationSetting;
  preload_picture(jersey_texture(looks.GetSelectedJerseyId()));
  for (const int character : roster.side(is_opponents).tmChar)
    preload_character(character, looks.GetSelectedJerseyId());
}

void preload_result_screen(bool won) {
  for (const std::string picture : {won ? "ui/ribbon_win" : "ui/ribbon_lose", "ui/rays", "ui/background"})
    preload_picture(picture);
  preload_picture("ui/vista_" +
                  std::to_string(std::min(PlayerDataInfo::GetUserArenalevel(), StadiumController::last_stadium)));
}

}  // namespace game
