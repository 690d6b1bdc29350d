// The position of one fielder. The texts are those of the line-up's JSON form.
#pragma once
#include <string>

#include "engine/storage/json.hpp"

namespace game {

struct FieldPlacement {
  std::string id;  // the character
  std::string p;   // the position's number
  std::string d;   // distance from the centre, 0 to 1
  JSON_FIELDS(id, p, d)
  bool operator==(const FieldPlacement&) const = default;

  FieldPlacement() = default;
  FieldPlacement(std::string id, std::string p, std::string d) : id(std::move(id)), p(std::move(p)), d(std::move(d)) {}
  int GetPositionAngle() const;  // throws if the text isn't a number; so does GetDistancePercentage
  void SetAngleAndDistance(int position, float distance);
  void UpdateCharacterId(int character) { id = std::to_string(character); }

  // ---- promised: the game itself calls none of these
  float GetDistancePercentage() const;
};

}  // namespace game
