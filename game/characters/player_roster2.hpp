// Both line-ups of the coming or running match, what both sides wear, and the characters that the player owns. One for
// the whole run.
#pragma once
#include "game/characters/customization_setting.hpp"
#include "game/characters/team_configuration.hpp"
#include "game/characters/temp_character_stats.hpp"
#include "game/characters/unlocked_characters.hpp"

class PlayerRoster2 {
 public:
  static PlayerRoster2& instance();  // made at the first question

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

  void ResetFormForPlayers();     // at the end of a match
  void ResetTeamConfiguration();  // forgets what the match changed in the line-ups

 private:
  PlayerRoster2();
  TeamConfiguration own_, opponent_;  // as they were before the match
};
