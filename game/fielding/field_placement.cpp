#include "game/fielding/field_placement.hpp"

#include "engine/engine.hpp"

template <class T>
static T number(const std::string& text) {
  T value{};
  if (!read_value(text, value)) throw BadArgument(text, "Not a number in a field placement");
  return value;
}

int FieldPlacement::GetPositionAngle() const { return number<int>(p); }
float FieldPlacement::GetDistancePercentage() const { return number<float>(d); }
void FieldPlacement::SetAngleAndDistance(int position, float distance) {
  p = std::to_string(position), d = decimal(distance);
}
