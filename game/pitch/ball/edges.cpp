#include "game/pitch/ball/edges.hpp"

#include "game/pitch/context/match_context.hpp"

namespace game {

namespace {

constexpr std::array raw_lengths{8, 7, 0, 1, 2, 3, 4, 5};

float keeper_x(bool inside, int line) { return inside ? (line < 5 ? -1 : -1.5f) : (line < 5 ? 2.1f : 1.2f); }

float keeper_height(bool spin, int length) {
  switch (length) {
    case 2:
      return spin ? 0.55f : 0.8f;
    case 3:
      return 0.8f;
    case 4:
    case 5:
      return spin ? 0.8f : 1.2f;
    default:
      return 0.55f;
  }
}

std::vector<Ball3OeIeData> make_edges() {
  std::vector<Ball3OeIeData> edges;
  for (bool inside : {false, true})
    for (bool spin : {false, true})
      for (int lateral = 0; lateral < 3; ++lateral)
        for (int line = 0; line < 8; ++line)
          for (int length : raw_lengths)
            edges.push_back({Ball3OeIeData::key_of(inside, spin, lateral, line, length),
                             int(edges.size()),
                             inside,
                             spin,
                             lateral,
                             line,
                             length,
                             {keeper_x(inside, line), keeper_height(spin, length), spin ? -3.4f : -8}});
  return edges;
}

const std::vector<Ball3OeIeData>& edges() {
  static const auto all = make_edges();
  return all;
}

}  // namespace

Vector3 Ball3OeIeData::GetKeeperPoint() const {
  Vector3 point = keeperGroundPosition;
  if (!the_match().right_handed()) point.x = -point.x;
  return point;
}

std::string Ball3OeIeData::key_of(bool inside, bool spinner, int lateral, int line, int raw_length) {
  return std::to_string(inside) + "_" + std::to_string(spinner) + "_" + std::to_string(lateral) + "_" +
         std::to_string(line) + std::to_string(raw_length);
}

const std::unordered_map<std::string, Ball3OeIeData>& Ball3OeIeData::all() {
  static const auto by_key = [] {
    std::unordered_map<std::string, Ball3OeIeData> map;
    for (auto& edge : edges()) map.emplace(edge.key, edge);
    return map;
  }();
  return by_key;
}

const Ball3OeIeData& Ball3OeIeData::of(const std::string& key) {
  auto found = all().find(key);
  if (found == all().end()) throw KeyNotFound("There is no edge " + key);
  return found->second;
}

const Ball3OeIeData& Ball3OeIeData::at(int index) { return edges().at(std::size_t(index)); }

}  // namespace game
