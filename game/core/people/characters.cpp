#include "game/core/people/characters.hpp"

namespace game {

std::vector<CharacterSystem4>& CharacterSystem4_Data::cs4 = initially();

namespace {
template <std::size_t N>
bool contains(int value, const int (&list)[N]) {
  return std::ranges::find(list, value) != std::end(list);
}
}  // namespace

bool is_spin_bowler(int type) {
  return contains(type, {13, 14, 15, 16, 17, 18, 19, 20, 24, 25, 26, 27, 28, 29, 35, 36, 40});
}
bool CharacterSystem4::IsBowlerSpinner() const { return is_spin_bowler(bowlerType); }

std::vector<CharacterSystem4>& CharacterSystem4_Data::table() {
  if (cs4.empty()) cs4 = read_table<CharacterSystem4>("characters");
  return cs4;
}

std::string CharacterSystem4_Data::first_name(int charId) {
  const std::string& name = GetCharacterName(charId);
  return name.substr(0, name.find(' '));
}

std::string CharacterSystem4_Data::GetCharacterBattingStyle(int charId) {
  const int level = GetCharacterBall3Level(charId);
  return level == 1 ? "Aerial" : level == 2 ? "Balanced" : "Grounded";
}

std::string CharacterSystem4_Data::GetCharacterBowlingStyle(int charId) {
  const int type = GetBowlerType(charId);
  if (type == 40) return "Slow";
  if (is_spin_bowler(type)) return "Spin";
  return contains(type, {3, 4, 5, 7, 11, 12, 38, 39, 41}) ? "Fast" : "Medium";
}

void CharacterSystem4_Data::SetCharacterTimingWindowLevel(int charId, int timingWindowLevel) {
  table().at(charId).battingTimmingWindow = timingWindowLevel;
}

}  // namespace game
