// Checks the generated art: every name in the tables leads to a file, and every mesh is valid.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/audio/decoder.hpp"
#include "engine/storage/files.hpp"
#include "game/core/table.hpp"

namespace game {

namespace {

bool there(const std::string& file) { return std::filesystem::exists(shipped("assets/" + file)); }
std::string cell(const TableFile& t, std::size_t row, std::string_view column) {
  return std::string(t.cell(row, t.column(column)));
}

template <class T>
T number_at(const std::string& bytes, std::size_t place) {
  T value;
  std::memcpy(&value, bytes.data() + place, sizeof value);
  return value;
}

}  // namespace

TEST(Assets, TablesNameOnlyExistingFiles) {
  const TableFile figures("figures"), materials("materials");
  ASSERT_EQ(figures.size(), 80u);
  for (std::size_t i = 0; i < figures.size(); ++i)
    for (auto column : {"body", "head", "hair", "under_hat"})
      for (std::string folder : {"figure/", "figure_fine/"})  // the match's figures, and the menu's finer ones
        EXPECT_TRUE(there("meshes/" + folder + cell(figures, i, column).substr(7) + ".mesh"))
            << folder << cell(figures, i, column);
  for (std::size_t i = 0; i < materials.size(); ++i)
    if (auto texture = cell(materials, i, "texture"); !texture.empty()) EXPECT_TRUE(there(texture + ".png")) << texture;
}

TEST(Assets, TheLuckyWheelTicksUntilItStops) {
  const std::string file = read_whole_file(shipped("assets/sounds/spinWheelSound.ogg")).value();
  constexpr double rate = 44100, last_peg = 3.9;  // of five seconds; in the last one the wheel hardly moves
  Decoder sound(file);
  double heard = 0;
  for (int at = 0; const auto frame = sound.next(false); ++at)
    if (std::abs(frame->left) > 0.05f) heard = at / rate;
  EXPECT_GT(heard, last_peg);
}

TEST(Assets, MeshesAreValidAndFaceOutwards) {
  constexpr std::size_t head = 40, vertex = 28;
  const std::size_t bones = TableFile("skeleton").size();
  int meshes = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(shipped("assets/meshes"))) {
    if (file.path().extension() != ".mesh") continue;
    const std::string bytes = read_whole_file(file.path().string()).value_or("");
    ASSERT_GE(bytes.size(), head) << file.path();
    const std::size_t vertices = number_at<std::uint32_t>(bytes, 4), indices = number_at<std::uint32_t>(bytes, 8);
    ASSERT_EQ(bytes.size(), head + vertices * vertex + indices * 2) << file.path();
    auto at = [&](std::size_t corner) {
      return head + number_at<std::uint16_t>(bytes, head + vertices * vertex + corner * 2) * vertex;
    };
    std::size_t inside_out = 0;
    for (std::size_t i = 0; i < indices; i += 3) {
      Vector3 p[3], normal;
      for (int k = 0; k < 3; ++k) {
        const std::size_t v = at(i + k);
        ASSERT_LE(v, head + (vertices - 1) * vertex) << file.path();
        p[k] = {number_at<float>(bytes, v), number_at<float>(bytes, v + 4), number_at<float>(bytes, v + 8)};
        normal = normal + Vector3{float(std::int8_t(bytes[v + 12])), float(std::int8_t(bytes[v + 13])),
                                  float(std::int8_t(bytes[v + 14]))};
        ASSERT_LT(std::size_t(std::uint8_t(bytes[v + 24])), bones) << file.path();
      }
      inside_out += dot(cross(p[1] - p[0], p[2] - p[0]), normal) < 0;
    }
    EXPECT_LE(inside_out * 3, indices / 20) << file.path();  // a few slivers at tight creases may lean away
    ++meshes;
  }
  EXPECT_GT(meshes, 300);
}

}  // namespace game
