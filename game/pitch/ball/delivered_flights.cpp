#include "game/pitch/ball/delivered_flights.hpp"

#include <algorithm>

#include "game/core/people/characters.hpp"

namespace game {

Vector3 Ball2Flight::at(float frame) const {
  if (points.empty()) return {};
  const auto next = std::upper_bound(frames.begin(), frames.end(), frame) - frames.begin();
  if (next == 0) return points.front();
  if (std::size_t(next) >= frames.size()) return points.back();
  const float fraction = (frame - frames[next - 1]) / (frames[next] - frames[next - 1]);
  const Vector3 from = points[next - 1], to = points[next];
  return from + (to - from) * fraction + Vector3{0, arcs[next - 1] * 4 * fraction * (1 - fraction), 0};
}

float Ball2Flight::bounce_frame() const {
  const auto lowest = std::ranges::min_element(points, {}, &Vector3::y);
  return lowest == points.end() ? 0 : frames[lowest - points.begin()];
}

namespace Palvenor::Data {

namespace {
Ball2Data load() {
  Ball2Data data;
  data.flights = read_table<Ball2Flight>("ball_flights");
  for (auto& flight : data.flights) {
    data.animIndex.emplace(flight.key, int(data.animList.size()));
    data.animList.push_back(flight.key);
  }
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character) {
    if (!CharacterSystem4_Data::IsCharacterBowlerSpinner(character)) continue;
    data.bowlerCharacterAnimList.push_back(character);
    data.bowlerCharacterAnimDictonary.emplace(character, int(data.bowlerCharacterAnimList.size()));
  }
  return data;
}
}  // namespace

const Ball2Data& Ball2Data::asset() {
  static const Ball2Data data = load();
  return data;
}
void Ball2Data::Initialize() const { log("Initializing _Ball2Data"); }
int Ball2Data::GetBall2AnimClipIndex(const std::string& key) const {
  const auto found = animIndex.find(key);
  if (found == animIndex.end()) throw KeyNotFound("no flight " + key);
  return found->second;
}

}  // namespace Palvenor::Data

}  // namespace game
