// CharacterClass: what a player owns of a character: upgrade level, cards and uses. The master server has the same
// record, with texts.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "records/shared_rules.hpp"

namespace game {

struct CharacterClassServer;

struct CharacterClass {
  static constexpr int max_upgrade_level = records::max_character_level;
  int charId = 0, upgradeLevel = 0;
  std::int64_t recoveryEndTime = -1;               // seconds since 1970; -1: not recovering
  int remainingCards = records::cards_after_rest;  // uses left before a recovery
  int noOfTimesCardUsed = 0;
  int freeCards = 0;  // may fall below 0, but reads as 0 then
  JSON_FIELDS(charId, upgradeLevel, recoveryEndTime, remainingCards, noOfTimesCardUsed, freeCards)

  int GetCharacterId() const { return charId; }
  void SetCharacterId(int id) { charId = id; }
  int GetUpgradeLevel() const { return std::clamp(upgradeLevel, 0, max_upgrade_level); }
  void UpgradeLevel(int cardsRequiredToUpgrade);  // one level up for this many cards; the top level stays
  void UpdateFreeCard(int cardsRequiredToUpgrade) { freeCards -= cardsRequiredToUpgrade; }
  void AddFreeCards(int cards) { freeCards += cards; }
  int GetFreeCards() const { return std::max(0, freeCards); }
  CharacterClassServer GetCharacterClassServer() const;
};

struct CharacterClassServer {
  std::string cId, uL, numberOfFreeCards;  // id, upgrade level, free cards: decimal
  std::int64_t rETime = -1;
  int remainingCards = records::cards_after_rest;
  std::uint64_t noOfTimesUsed = 0;
  bool operator==(const CharacterClassServer&) const = default;

  // Throws if a text isn't a number, except in the two updaters, which read it as 0.
  CharacterClass GetCharacterClass() const;
  void SetCharacterId(int id) { cId = std::to_string(id); }
  int GetUpgradeLevel() const;
  int GetNumberOfFreeCards() const;
  int GetNumberOfTimesCardUsed() const { return int(std::uint32_t(noOfTimesUsed)); }
  void UpgradeLevel(int cardsRequiredToUpgrade);
  void UpdateFreeCard(int cardsRequiredToUpgrade);  // never below 0

  // ---- promised: the game itself calls none of these
  std::int64_t GetRecoveryEndTime() const { return rETime; }
  int GetRemainingCards() const { return remainingCards; }
  int GetCharacterId() const;
};

}  // namespace game
