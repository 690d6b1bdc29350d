// PlayerRoster2: both line-ups of the coming or running match, what both sides wear, and the characters that the player
// owns. One for the whole run.
#pragma once
#include <functional>

#include "engine/engine.hpp"
#include "game/club/roster/customization_setting.hpp"
#include "game/club/roster/temp_character_stats.hpp"
#include "game/club/roster/unlocked_characters.hpp"
#include "game/core/people/team_configuration.hpp"
#include "game/core/resource_type.hpp"
#include "records/data_for_gacha.hpp"
#include "records/record.hpp"

namespace records {
struct ProtoTeamConf;
struct ProtoTeamConfiguration;
struct TeamConf;
struct ProtoUnlockedCharFinalResponse;
}  // namespace records

namespace game {

enum class Rarity;

class PlayerRoster2 {
 public:
  static PlayerRoster2& instance();  // made at the first question
  static void forget();              // a soft restart begins with a new one

  TeamConfiguration teamConfiguration, opponentTeamConfiguration;  // the same until an opponent is known
  CustomizationSetting customizationSetting, opponentCustomizationSetting;
  std::vector<TempCharacterStats> characterStats, oppCharacterStats;  // by character id
  UnlockedCharacters unlockedCharacters;

  TeamConfiguration& side(bool opponent) { return opponent ? opponentTeamConfiguration : teamConfiguration; }

  // ---- the player's own characters (roster_cards.cpp). The master server's map is the copy that counts; the
  // list is made from it after each change.
  UnlockedCharactersServer unlockedCharactersServer;
  records::ChestInfo chestInfo;
  records::OpenChestReward currentOpenChestReward;
  static Task<> LoadAssetFromResources(std::function<void()> done);
  static Task<> LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards);  // a broken one is left out
  void UpdateChestInfo(records::ChestInfo info) { chestInfo = std::move(info); }
  void UpdateOpenChestRewards(records::OpenChestReward reward) { currentOpenChestReward = std::move(reward); }

  std::vector<CharacterClass>& GetUnclockedCharacters() { return unlockedCharacters.unlockedCharacters; }
  bool GetIsCharacterUnlocked(int charId) const { return unlockedCharacters.owned(charId); }
  const CharacterClass& GetUnclockedCharacterClass(int charId) const;  // of an owned one, like the next two
  int GetCurrentCardCountOfCharacter(int charId) const { return GetUnclockedCharacterClass(charId).remainingCards; }
  int GetCurrentFreeCardCountOfCharacter(int charId) const { return GetUnclockedCharacterClass(charId).GetFreeCards(); }
  int GetCurrentUpgradeLevelOfCharacter(int charId) const;  // 0 for one that isn't owned
  int GetBowlerType(int bowler) const;

  void UpdateCharacterCardOnChestClaim(const std::string& charId, int freeCards, int level);  // a new character
  void AddFreeCardsToCharacter(int charId, int count);
  void UpdateCharacterCardOnPurchase(int charId);
  void OnXpLevelUpdated();  // the men of the player's new level are his; who was already brings cards
  void RemoveCharacterCard(int charId);
  std::vector<int> newcomers;  // who hasn't had his entrance in the menu yet
  void UpdateCharacterCardOnRecovery(const std::vector<CharacterClass>& recovered);
  void TakeBackRecovery(const CharacterClass& resting);  // the server has refused it
  void RecoveryReset(const std::vector<CharacterClass>& recovered) { UpdateCharacterCardOnRecovery(recovered); }
  void IncrementNumberOftimeusedCard();  // a match begins with the line-up
  bool cards_taken = false;              // by a match since the menu; the counts here are those of before
  static Task<bool> UpdateCardCounts();  // as the server has them now; false: no answer, or the next match is on
  static Event<>& cards_counted;         // between two matches
  void UpdateUpgradeLevelOfCharacter(int charId, int cardsNeeded);
  void TakeBackUpgrade(int charId, int cards);  // the server has refused it
  static Task<> RequestUpgradeCharacter(int charId, Rarity rarity, int cardsNeeded, ResourceType resource, int amount,
                                        std::function<void()> refused = {});

  // ---- line-ups and kits (roster_line_ups.cpp). Texts that can't be read leave what was there; an opponent's side is
  // then asked for at the server.
  TeamConfiguration teamConfigurationTemp;  // as the server has it: what it refuses goes back to this
  void LoadTeamConfigurationNew(const records::ProtoTeamConf& sent);
  void LoadTeamConfiguration(const TeamConfiguration& side);
  void UpdateTeamConfigString();
  void SaveTeamConfigString();            // also sends it; the first bowler can't stand in the field
  void UpdateTeamConfigurationRequest();  // if it is refused, the line-up goes back to how it was
  static Event<>& line_up_taken_back;
  void UpdateTeamConfigurationRequestInThread() const;  // kept for as long as the server hasn't answered
  void UpdateOldTeamConfOnplayerStartApp();             // ... and sent again at the next start
  std::string GetTeamConfJson() const { return write_json(teamConfiguration); }

  void UpdateTeamConfigurationOfOpponentNew(const records::ProtoTeamConfiguration& side);
  void UpdateTeamConfigurationOfOpponent(const std::string& json);
  void RequestOpponentTeamConf();
  void UpdateTeamConfigurationForRematch() { ResetOpponentTeamConfig(); }
  void UpdateCutomizationSetting();  // before each match: what the player wears now
  void UpdateCutomizationSettingOpponent(const std::string& json);
  void UpdateCutomizationSettingOpponentNew(std::vector<int> selected);

  void ResetFormForPlayers();     // at the end of a match
  void ResetTeamConfiguration();  // forgets what the match changed in the line-ups
  void ResetTeamConfig() { teamConfiguration = own_; }
  void ResetOpponentTeamConfig() { opponentTeamConfiguration = opponent_; }

  // ---- promised: the game itself calls none of these
  static Task<> LoadAllUnlockedCharacters(records::Bytes cards);
  records::TeamConf GetTeamConf() const;
  std::vector<std::string> GetFieldIds() const;

 private:
  PlayerRoster2();
  void take_over(const records::ProtoUnlockedCharFinalResponse& cards);
  void rebuild();
  bool take_opponents_side(const std::string& json);
  CharacterClassServer* known(int charId);
  TeamConfiguration own_, opponent_;  // as they were before the match
};

}  // namespace game
