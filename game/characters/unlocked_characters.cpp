#include "game/characters/unlocked_characters.hpp"

void UnlockedCharacters::updateDictionary() {
  unlockedCharacterIndexDictionary.clear();
  for (int i = 0; i < int(unlockedCharacters.size()); ++i)
    unlockedCharacterIndexDictionary[unlockedCharacters[i].charId] = i;
}
const CharacterClass* UnlockedCharacters::owned(int charId) const {
  const auto found = unlockedCharacterIndexDictionary.find(charId);
  return found == unlockedCharacterIndexDictionary.end() ? nullptr : &unlockedCharacters.at(found->second);
}
int UnlockedCharacters::GetMostUsedCharId() const {
  if (unlockedCharacters.empty()) throw std::logic_error("no character is owned");
  return std::ranges::max(unlockedCharacters, {}, &CharacterClass::noOfTimesCardUsed).noOfTimesCardUsed;
}

UnlockedCharacters UnlockedCharactersServer::GetUnlockedCharacters() const {
  UnlockedCharacters made;
  for (auto& [id, character] : unlockedChars) made.unlockedCharacters.push_back(character.GetCharacterClass());
  if (!ver.empty() && !read_value(ver, made.ver)) throw std::invalid_argument("version '" + ver + "'");
  if (!read_value(cTime, made.currentServerTime)) throw std::invalid_argument("server time '" + cTime + "'");
  return made;
}
