// PlayerRoster2: the line-ups and kits of both sides in the next or running match, and the characters that the player
// owns. There is one instance.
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
  static PlayerRoster2& instance();  // created on first use
  static void reset_instance();      // a soft restart begins with a new instance

  TeamConfiguration teamConfiguration, opponentTeamConfiguration;  // both are the same until an opponent is known
  CustomizationSetting customizationSetting, opponentCustomizationSetting;
  std::vector<TempCharacterStats> characterStats, oppCharacterStats;  // by character ID
  UnlockedCharacters unlockedCharacters;

  TeamConfiguration& side(bool is_opponent) { return is_opponent ? opponentTeamConfiguration : teamConfiguration; }

  // ---- the player's characters (roster_cards.cpp). The master server's map is authoritative; the list is rebuilt from
  // it after each change.
  UnlockedCharactersServer unlockedCharactersServer;
  records::ChestInfo chestInfo;
  records::OpenChestReward currentOpenChestReward;
  static Task<> LoadAssetFromResources(std::function<void()> on_done);
  static Task<> LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards);  // skips invalid characters
  void UpdateChestInfo(records::ChestInfo info) { chestInfo = std::move(info); }
  void UpdateOpenChestRewards(records::OpenChestReward reward) { currentOpenChestReward = std::move(reward); }

  std::vector<CharacterClass>& GetUnclockedCharacters() { return unlockedCharacters.unlockedCharacters; }
  bool GetIsCharacterUnlocked(int charId) const { return unlockedCharacters.find_owned(charId); }
  const CharacterClass& GetUnclockedCharacterClass(int charId) const;  // this and the next two need an owned character
  int GetCurrentCardCountOfCharacter(int charId) const { return GetUnclockedCharacterClass(charId).remainingCards; }
  int GetCurrentFreeCardCountOfCharacter(int charId) const { return GetUnclockedCharacterClass(charId).GetFreeCards(); }
  int GetCurrentUpgradeLevelOfCharacter(int charId) const;  // 0 if not owned
  int GetBowlerType(int bowler) const;

  void UpdateCharacterCardOnChestClaim(const std::string& charId, int freeCards, int level);  // a new character
  void AddFreeCardsToCharacter(int charId, int count);
  void UpdateCharacterCardOnPurchase(int charId);
  // Adds the characters of the player's new level, or cards for those that the player owns already.
  void OnXpLevelUpdated();
  void RemoveCharacterCard(int charId);
  std::vector<int> newcomers;  // characters that still have to be introduced in the menu
  void UpdateCharacterCardOnRecovery(const std::vector<CharacterClass>& recovered);
  void undo_recovery(const CharacterClass& resting_character);  // after the server has refused the recovery
  void RecoveryReset(const std::vector<CharacterClass>& recovered) { UpdateCharacterCardOnRecovery(recovered); }
  void IncrementNumberOftimeusedCard();  // call when a match begins with this line-up
  bool has_used_cards = false;  // a match has used cards since the last return to the menu; the counts here are older
  // Loads the counts from the server; false without an answer or if the next match has begun.
  static Task<bool> UpdateCardCounts();
  static Event<>& card_counts_updated;  // raised only between matches
  void UpdateUpgradeLevelOfCharacter(int charId, int cardsNeeded);
  void undo_upgrade(int charId, int cards);  // after the server has refused the upgrade
  static Task<> RequestUpgradeCharacter(int charId, Rarity rarity, int cardsNeeded, ResourceType resource, int amount,
                                        std::function<void()> on_refused = {});

  // ---- line-ups and kits (roster_line_ups.cpp). Unreadable texts change nothing. For an opponent's side, the server
  // is asked instead.
  TeamConfiguration teamConfigurationTemp;  // the server's version, which is restored if it refuses a new one
  void LoadTeamConfigurationNew(const records::ProtoTeamConf& sent);
  void LoadTeamConfiguration(const TeamConfiguration& side);
  void UpdateTeamConfigString();
  void SaveTeamConfigString();            // also sends the line-up; takes the first bowler off the field
  void UpdateTeamConfigurationRequest();  // restores the old line-up if the server refuses
  static Event<>& line_up_replaced;       // not by the player: the server has refused a change, or somebody is tired
  void UpdateTeamConfigurationRequestInThread() const;  // stores the line-up until the server has confirmed it
  void UpdateOldTeamConfOnplayerStartApp();             // sends it again at the next start
  std::string GetTeamConfJson() const { return write_json(teamConfiguration); }

  void UpdateTeamConfigurationOfOpponentNew(const records::ProtoTeamConfiguration& side);
  void UpdateTeamConfigurationOfOpponent(const std::string& json);
  void RequestOpponentTeamConf();
  void UpdateTeamConfigurationForRematch() { ResetOpponentTeamConfig(); }
  void UpdateCutomizationSetting();  // call before each match; stores what the player wears
  void UpdateCutomizationSettingOpponent(const std::string& json);
  void UpdateCutomizationSettingOpponentNew(std::vector<int> selected);

  void ResetFormForPlayers();     // at the end of a match
  void ResetTeamConfiguration();  // undoes what the match changed in the line-ups
  void ResetTeamConfig() { teamConfiguration = own_line_up_; }
  void ResetOpponentTeamConfig() { opponentTeamConfiguration = opponent_line_up_; }

  // ---- promised: the game itself calls none of these
  static Task<> LoadAllUnlockedCharacters(records::Bytes cards);
  records::TeamConf GetTeamConf() const;
  std::vector<std::string> GetFieldIds() const;

 private:
  PlayerRoster2();
  void load_cards(const records::ProtoUnlockedCharFinalResponse& cards);
  void rebuild_character_list();
  bool load_opponent_line_up(const std::string& json);
  CharacterClassServer* find_stored_character(int charId);
  TeamConfiguration own_line_up_, opponent_line_up_;  // as before the match
};

}  // namespace game
