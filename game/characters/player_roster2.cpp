#include "game/characters/player_roster2.hpp"

#include "engine/storage/files.hpp"
#include "game/characters/character_system4_data.hpp"
#include "game/characters/screens_to_come.hpp"
#include "game/economy/data_for_gacha.hpp"
#include "game/match/rules/teams.hpp"

static std::unique_ptr<PlayerRoster2>& roster = initially();
PlayerRoster2& PlayerRoster2::instance() {
  if (!roster) roster.reset(new PlayerRoster2);
  return *roster;
}
void PlayerRoster2::forget() { roster.reset(); }

PlayerRoster2::PlayerRoster2() {
  read_json(read_whole_file(shipped("data/settings/lineup_player.json")).value_or("{}"), teamConfiguration);
  opponentTeamConfiguration = own_ = opponent_ = teamConfiguration;
  customizationSetting.selectedId = opponentCustomizationSetting.selectedId = {16, 0, 0, 0, 0};
  for (int id = 0; id < CharacterSystem4_Data::GetTotalCharCount(); ++id) {
    characterStats.emplace_back().SetTempFormAtStart(CharacterSystem4_Data::GetCharacterForm(id));
    oppCharacterStats.push_back(characterStats.back());
  }
  for (int id : teamConfiguration.tmChar) {
    CharacterClass& owned = unlockedCharacters.unlockedCharacters.emplace_back();
    owned.charId = id;
    owned.upgradeLevel = DataForGacha::GetLevelNumberByRarity(int(CharacterSystem4_Data::GetCharacterRarity(id)));
  }
  unlockedCharacters.updateDictionary();
}

int PlayerRoster2::GetCurrentUpgradeLevelOfCharacter(int charId) const {
  const CharacterClass* character = unlockedCharacters.owned(charId);
  return character ? character->GetUpgradeLevel() : 0;
}
int PlayerRoster2::GetBowlerType() const {
  return CharacterSystem4_Data::GetBowlerType(Teams::instance->pBowlerIndex());
}

void PlayerRoster2::UpdateTeamConfigurationOfOpponent(const std::string& json) {
  try {
    opponentTeamConfiguration = opponent_ = read_json<TeamConfiguration>(json);
  } catch (const BadJson& error) { log(Level::warning, std::string("the opponent's line-up: ") + error.what()); }
}
void PlayerRoster2::UpdateCutomizationSetting() {
  using Selected = CustomizationScreen_C;
  customizationSetting.selectedId = {Selected::jerseySelectedID(), Selected::shoesSelectedID(),
                                     Selected::emojiSelectedID(), Selected::celebrationSelectedID(),
                                     Selected::emblemsSelectedID()};
}
void PlayerRoster2::UpdateCutomizationSettingOpponent(const std::string& json) {
  try {
    opponentCustomizationSetting = read_json<CustomizationSetting>(json);
  } catch (const BadJson& error) { log(Level::warning, std::string("the opponent's kit: ") + error.what()); }
}

void PlayerRoster2::ResetFormForPlayers() {
  for (auto* side : {&characterStats, &oppCharacterStats})
    for (auto& character : *side) character.ResetFormOnInningsEnd();
}
void PlayerRoster2::ResetTeamConfiguration() { teamConfiguration = own_, opponentTeamConfiguration = opponent_; }
