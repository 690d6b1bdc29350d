#include "game/progression/quest_manager.hpp"

#include "game/characters/character_system4_data.hpp"
#include "game/core/table.hpp"

namespace {
struct Objective {
  std::string text;  // || stands for the target count, ## for the quest's character
  TABLE_ROW(text)
};
void replace_all(std::string& text, std::string_view mark, const std::string& by) {
  for (std::size_t at = 0; (at = text.find(mark, at)) != text.npos; at += by.size()) text.replace(at, mark.size(), by);
}
}  // namespace

int QuestManager::GetCompletedQuestCount() {
  int completed = 0;
  for (int slot = 0; slot < GetTotalQuestCount(); ++slot) completed += IsObjectiveCompleted(slot);
  return completed;
}

std::string QuestManager::GetObjectiveType(int slot) {
  static const auto objectives = read_table<Objective>("quests");
  std::string text = objectives.at(std::size_t(questInfo.ObjectiveIndex.at(std::size_t(slot)))).text;
  const int character = slot == 2 ? battingCharacterId : bowlingCharacterId;
  replace_all(text, "||", std::to_string(GetObjectiveCount(slot)));
  replace_all(text, "##", character < 0 ? "" : "<br><size=120%>" + CharacterSystem4_Data::GetCharacterName(character));
  return text;
}
