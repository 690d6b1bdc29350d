#include "game/characters/character_class.hpp"

namespace {
int strict(const std::string& text) {
  int number = 0;
  if (!read_value(text, number)) throw std::invalid_argument("'" + text + "' is no whole number");
  return number;
}
int lenient(const std::string& text) {
  int number = 0;
  return read_value(text, number) ? number : 0;
}
}  // namespace

void CharacterClass::UpgradeLevel(int cards) {
  if (upgradeLevel >= top_level) return;
  ++upgradeLevel;
  UpdateFreeCard(cards);
}
CharacterClassServer CharacterClass::GetCharacterClassServer() const {
  return {std::to_string(charId), std::to_string(upgradeLevel),    std::to_string(freeCards), recoveryEndTime,
          remainingCards,         std::uint64_t(noOfTimesCardUsed)};
}

CharacterClass CharacterClassServer::GetCharacterClass() const {
  return {strict(cId), strict(uL), rETime, remainingCards, GetNumberOfTimesCardUsed(), strict(numberOfFreeCards)};
}
int CharacterClassServer::GetCharacterId() const { return strict(cId); }
int CharacterClassServer::GetUpgradeLevel() const { return strict(uL); }
int CharacterClassServer::GetNumberOfFreeCards() const { return strict(numberOfFreeCards); }
void CharacterClassServer::UpgradeLevel(int cards) {
  const int level = lenient(uL);
  if (level >= CharacterClass::top_level) return;
  uL = std::to_string(level + 1);
  UpdateFreeCard(cards);
}
void CharacterClassServer::UpdateFreeCard(int cards) {
  numberOfFreeCards = std::to_string(std::max(0, lenient(numberOfFreeCards) - cards));
}
