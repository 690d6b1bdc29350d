#include "game/core/people/owned_character.hpp"

#include "game/core/extensions.hpp"

namespace game {

void CharacterClass::UpgradeLevel(int cards) {
  if (upgradeLevel >= max_upgrade_level) return;
  ++upgradeLevel;
  UpdateFreeCard(cards);
}
CharacterClassServer CharacterClass::GetCharacterClassServer() const {
  return {std::to_string(charId), std::to_string(upgradeLevel),    std::to_string(freeCards), recoveryEndTime,
          remainingCards,         std::uint64_t(noOfTimesCardUsed)};
}

CharacterClass CharacterClassServer::GetCharacterClass() const {
  return {value_of<int>(cId), value_of<int>(uL),          rETime,
          remainingCards,     GetNumberOfTimesCardUsed(), value_of<int>(numberOfFreeCards)};
}
int CharacterClassServer::GetCharacterId() const { return value_of<int>(cId); }
int CharacterClassServer::GetUpgradeLevel() const { return value_of<int>(uL); }
int CharacterClassServer::GetNumberOfFreeCards() const { return value_of<int>(numberOfFreeCards); }
void CharacterClassServer::UpgradeLevel(int cards) {
  const int level = StringExtensions::ToInt(uL);
  if (level >= CharacterClass::max_upgrade_level) return;
  uL = std::to_string(level + 1);
  UpdateFreeCard(cards);
}
void CharacterClassServer::UpdateFreeCard(int cards) {
  numberOfFreeCards = std::to_string(std::max(0, StringExtensions::ToInt(numberOfFreeCards) - cards));
}

}  // namespace game
