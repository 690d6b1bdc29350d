// Both line-ups of the coming or running match, what both sides wear, and the characters that the player owns. One for
// the whole run.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "game/characters/customization_setting.hpp"
#include "game/characters/team_configuration.hpp"
#include "game/characters/temp_character_stats.hpp"
#include "game/characters/unlocked_characters.hpp"
#include "game/economy/chest_info.hpp"

namespace records {
struct ProtoTeamConf;
struct ProtoUnlockedCharFinalResponse;
}  // namespace records

class PlayerRoster2 {
 public:
  static PlayerRoster2& instance();  // made at the first question
  static void forget();              // a soft restart begins with a new one

  TeamConfiguration teamConfiguration, opponentTeamConfiguration;  // the same until an opponent is known
  CustomizationSetting customizationSetting, opponentCustomizationSetting;
  std::vector<TempCharacterStats> characterStats, oppCharacterStats;  // by character id
  UnlockedCharacters unlockedCharacters;

  TeamConfiguration& side(bool opponent) { return opponent ? opponentTeamConfiguration : teamConfiguration; }

  // the player's own characters
  bool GetIsCharacterUnlocked(int charId) const { return unlockedCharacters.owned(charId); }
  int GetCurrentUpgradeLevelOfCharacter(int charId) const;  // 0 for one that isn't owned
  int GetBowlerType() const;                                // of the present bowler

  // Texts that can't be read leave what was there.
  void UpdateTeamConfigurationOfOpponent(const std::string& json);
  void UpdateCutomizationSetting();  // before a match: what the player wears now
  void UpdateCutomizationSettingOpponent(const std::string& json);

  // What the master server keeps (player_roster2_server.cpp). It takes the place of the first side.
  UnlockedCharactersServer unlockedCharactersServer;
  ChestInfo chestInfo;
  static Task<> LoadAssetFromResources(std::function<void()> done);
  static Task<> LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards);
  void LoadTeamConfigurationNew(const records::ProtoTeamConf& sent);
  void UpdateTeamConfigString() const;
  void UpdateOldTeamConfOnplayerStartApp();  // a line-up that was saved while the game was left, and not sent
  void UpdateChestInfo(ChestInfo info) { chestInfo = std::move(info); }

  void ResetFormForPlayers();     // at the end of a match
  void ResetTeamConfiguration();  // forgets what the match changed in the line-ups

 private:
  PlayerRoster2();
  TeamConfiguration own_, opponent_;  // as they were before the match
};
