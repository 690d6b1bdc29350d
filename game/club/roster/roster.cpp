#include "game/club/roster/roster.hpp"

#include "engine/storage/files.hpp"
#include "game/core/people/characters.hpp"
#include "records/data_for_gacha.hpp"

namespace game {

Event<>& PlayerRoster2::card_counts_updated = initially();
Event<>& PlayerRoster2::line_up_replaced = initially();

static std::unique_ptr<PlayerRoster2>& roster = initially();
PlayerRoster2& PlayerRoster2::instance() {
  if (!roster) roster.reset(new PlayerRoster2);
  return *roster;
}
void PlayerRoster2::reset_instance() { roster.reset(); }

PlayerRoster2::PlayerRoster2() {
  read_json(read_whole_file(installed_path("data/settings/lineup_player.json")).value_or("{}"), teamConfiguration);
  teamConfigurationTemp = opponentTeamConfiguration = own_line_up_ = opponent_line_up_ = teamConfiguration;
  customizationSetting.selectedId = opponentCustomizationSetting.selectedId = {16, 0, 0, 0, 0};
  for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id) {
    characterStats.emplace_back().SetTempFormAtStart(CharacterSystem4_Data::GetCharacterForm(id));
    oppCharacterStats.push_back(characterStats.back());
  }
  for (int id : teamConfiguration.tmChar) {
    CharacterClass& owned = unlockedCharacters.unlockedCharacters.emplace_back();
    owned.charId = id;
    owned.upgradeLevel =
        records::DataForGacha::GetLevelNumberByRarity(int(CharacterSystem4_Data::GetCharacterRarity(id)));
  }
  unlockedCharactersServer.cTime = "0";
  for (const CharacterClass& owned : unlockedCharacters.unlockedCharacters)
    unlockedCharactersServer.unlockedChars.emplace_back(std::to_string(owned.charId), owned.GetCharacterClassServer());
  unlockedCharacters.updateDictionary();
}

void PlayerRoster2::ResetFormForPlayers() {
  for (auto* side : {&characterStats, &oppCharacterStats})
    for (auto& character : *side) character.ResetFormOnInningsEnd();
}
void PlayerRoster2::ResetTeamConfiguration() {
  ResetTeamConfig();
  ResetOpponentTeamConfig();
}

}  // namespace game
