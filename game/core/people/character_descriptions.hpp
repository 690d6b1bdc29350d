// CharacterSystem: an older description of the characters, with biography, looks and career. The game's rules don't use
// it; CharacterInteraction and the tools read it.
#pragma once
#include <string>
#include <vector>

#include "engine/animation/clip.hpp"
#include "game/core/resource_type.hpp"

namespace game {

struct Person {
  std::string Name;
  int Age = 0;
  std::string DOB, Nationality, Region, Race, Gender, Description, Story, Parents, Occupation, Siblings;
  std::vector<int> RelationshipWithCards;
};
struct GameAttributes {
  int Arms = 0, Wrists = 0, Torso = 0, Legs = 0, Stamina = 0, Form = 0, Elixir = 0, Rarity = 0;
};
struct Roles {
  bool isAllRounder = false, isWicketkeeper = false, isBowler = false;
};
struct ModelAndAnimation {
  int FaceNumber = 0, FaceName = 0, CelebrationBatting = 0, CelebrationBowling = 0, CelebrationFielding = 0;
};
struct States {  // career statistics
  int Appearances = 0, Runs = 0;
  float Average = 0, StrikeRate = 0;
  int Fifties = 0, Centuries = 0, Ducks = 0, Wickets = 0, Hattrics = 0;
  float Economy = 0;
};
struct CharacterSystem2BattingAbility {
  bool isRightHanded = true;
  std::vector<int> StrongSectors, NormalSectors, WeakSectors;  // all ten sectors together
  bool canPlayYorker = false, canPlayBouncer = false, canPlayBehindWicket = false;
};
struct BowlingAbility {
  bool isRightHanded = true, isOTW = false;
  int Rp = 1, Deliv1 = 0, Deliv2 = 0, Deliv3 = 0;
};
struct FieldingAbility {
  bool isRightHanded = true;
  float rightSpeed = 0, leftSpeed = 0;
};

struct Charcters {
  int ID = 0;
  Person person;
  GameAttributes gameAttributes;
  Roles roles;
  ModelAndAnimation modelAndAnimation;
  States states;
  CharacterSystem2BattingAbility battingAbility;
  BowlingAbility bowlignAbility;
  FieldingAbility fieldingAbility;
};

struct CharacterSystem {
  std::vector<Charcters> charcters;       // by id
  static const CharacterSystem& asset();  // made from the table of characters
};

struct CharacterSystem2 {  // one file per character, with its clips; no such file exists
  enum class Role { BATTING, BOWLING, KEEPER, ALL_ROUNDER };
  enum class Dive { DIVE0, DIVE1, DIVE2 };
  enum class Nationality { INDIA, ENGLAND, SRILANKA, PAKISTAN, AUSTRALIA, NEWZELAND };
  using Stats = States;
  struct {
    bool isRightHanded = true;
  } battingAbility;
  struct {
    bool isRightHanded = true, isSpinner = false;
    int Rp = 1;
    std::vector<int> DelivCount;
    rt::ClipPtr bowlingRunUp;
  } bowlingAbility;
  struct {
    float runningSpeed = 0;
    Dive dive = Dive::DIVE0;
  } fieldingAbility;

  int characterIndex = 0;
  Role characterRole = Role::BATTING;
  std::string Name, Description, PetName;
  int timingWindowLevel = 0, maxEnergy = 0, ball3Level = 0, unlockCost = 0;
  ResourceType resourceType = ResourceType::COIN;
  rt::ClipPtr idleAnimation, headClutchClap, happy, dejected, happySeconday, dejectedSeconday, sad, dance,
      bowlerCelebration;
};
struct CharcaterSytemParseSystem {
  // ---- promised: the game itself calls none of these
  static void ParseData(const std::string& /*text*/) {}
};

}  // namespace game
