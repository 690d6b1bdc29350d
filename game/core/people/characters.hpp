// CharacterSystem4_Data: the 80 characters that can be collected, with everything that doesn't change during play. A
// character id is the row's number, and the only key for characters everywhere. Other ids are an error.
#pragma once
#include "game/core/people/rarity.hpp"
#include "game/core/table.hpp"

namespace game {

enum class Role { BATSMAN, BOWLER, KEEPER, ALL_ROUNDER };

struct CharacterSystem4 {
  int charId = 0;
  std::string name;
  Rarity rarity = Rarity::Common;
  int unlockArena = 0;
  int bowlerType = 40;           // 40 for nearly all who don't bowl
  int battingTimmingWindow = 2;  // 1 to 6
  int ball3Level = 0;            // 0 along the ground, 1 in the air, 2 both
  int diveType = 0, form = 0;
  int placement = 0;  // 1: shots go to whole sectors only
  int isRightHanded = 1, captaincy = 0;
  int batsmanRating = -1, bowlerRating = -1, playerRating = -1;
  Role role = Role::BATSMAN;
  int rp = 1, bowlSpeed = 0;       // release point 1 or 2
  std::string strength, weakness;  // texts on the card; the game's rules use other tables
  TABLE_ROW(charId, name, rarity, unlockArena, bowlerType, battingTimmingWindow, ball3Level, diveType, form, placement,
            isRightHanded, captaincy, batsmanRating, bowlerRating, playerRating, role, rp, bowlSpeed, strength,
            weakness)

  bool IsBowlerSpinner() const;  // true for type 40, and so for nearly all batters
};
bool is_spin_bowler(int bowlerType);

class CharacterSystem4_Data {
 public:
  static std::vector<CharacterSystem4>& cs4;  // read at the first access
  static const CharacterSystem4& character(int charId) { return table().at(charId); }

  static int GetTotalCharCount() { return int(table().size()); }
  static int GetCharacterId(int index) { return character(index).charId; }
  static const std::string& GetCharacterName(int charId) { return character(charId).name; }
  static std::string first_name(int charId);
  static Rarity GetCharacterRarity(int charId) { return character(charId).rarity; }
  static int GetCharacterUnlockArenaLevel(int charId) { return character(charId).unlockArena; }
  static int GetBowlerType(int charId) { return character(charId).bowlerType; }
  static int GetCharacterTimingWindowLevel(int charId) { return character(charId).battingTimmingWindow; }
  static int GetCharacterBall3Level(int charId) { return character(charId).ball3Level; }
  static int GetDiveType(int charId) { return character(charId).diveType; }
  static int GetCharacterForm(int charId) { return character(charId).form; }
  static int GetPlacement(int charId) { return character(charId).placement; }
  static bool IsCharacterRightHanded(int charId) { return character(charId).isRightHanded == 1; }
  static int GetCaptaincy(int charId) { return character(charId).captaincy; }
  static int GetPlayerRating(int charId) { return character(charId).playerRating; }
  static Role GetCharacterRole(int charId) { return character(charId).role; }
  static int GetRp(int charId) { return character(charId).rp; }
  static bool IsCharacterBowlerSpinner(int charId) { return character(charId).IsBowlerSpinner(); }
  static const std::string& GetCharacterStrengthInfo(int charId) { return character(charId).strength; }
  static const std::string& GetCharacterWeaknessInfo(int charId) { return character(charId).weakness; }
  static std::string GetCharacterBattingStyle(int charId);                       // Aerial, Balanced, Grounded
  static std::string GetCharacterBowlingStyle(int charId);                       // Fast, Medium, Slow, Spin
  static void SetCharacterTimingWindowLevel(int charId, int timingWindowLevel);  // stays for the whole run

  // ---- promised: the game itself calls none of these
  static int GetBatsmanRating(int charId) { return character(charId).batsmanRating; }
  static int GetBowlSpeed(int charId) { return character(charId).bowlSpeed; }
  static int GetBowlerRating(int charId) { return character(charId).bowlerRating; }

 private:
  static std::vector<CharacterSystem4>& table();
};

}  // namespace game
