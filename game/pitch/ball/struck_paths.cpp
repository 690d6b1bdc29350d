#include "game/pitch/ball/struck_paths.hpp"

#include "game/core/table.hpp"

namespace game {

std::unordered_map<std::string, int>& Ball3Data2::indexs = initially();

namespace {
struct PathRow {
  std::string key;
  int value_type = 0;
  std::vector<Vector3> points;  // height, distance along the path, fraction of its time
  TABLE_ROW(key, value_type, points)
};
const std::vector<PathRow>& rows() {
  static const auto table = read_table<PathRow>("ball3_paths");
  return table;
}
}  // namespace

const std::vector<Ball3Data2::Path>& Ball3Data2::ball3AnimationsPoints2() {
  static const auto paths = [] {
    std::vector<Path> all;
    for (auto& row : rows()) {
      auto& path = all.emplace_back(row.key);
      for (auto [y, z, part] : row.points) path.points.push_back({{0, y, z}, part});
    }
    return all;
  }();
  return paths;
}

const std::array<int, 108>& Ball3Data2::ball3ValueType() {
  static const auto types = [] {
    std::array<int, 108> all{};
    for (std::size_t i = 0; i < all.size() && i < rows().size(); ++i) all[i] = rows()[i].value_type;
    return all;
  }();
  return types;
}

void Ball3Data2::Initialize() {
  log("Ball3Data2 - Creating Ball3Data2 object");
  int index = 0;
  for (auto& path : ball3AnimationsPoints2()) indexs.emplace(path.key, index++);
}

int Ball3Data2::GetBall3AnimIndex(int, int, int, const std::string& key) {
  const auto found = indexs.find(key);
  if (found == indexs.end()) throw KeyNotFound("no path " + key);
  return found->second;
}

}  // namespace game
