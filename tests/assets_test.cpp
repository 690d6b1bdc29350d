// Checks the generated art: every name in the tables leads to a file, and every mesh is valid.
#include <gtest/gtest.h>

#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/audio/decoder.hpp"
#include "engine/storage/files.hpp"
#include "game/club/roster/custom_category_object.hpp"
#include "game/core/table.hpp"

namespace game {

namespace {

// Paths are given relative to the installed assets folder and need their ending, which the callers
// add.
bool asset_exists(const std::string& file) { return std::filesystem::exists(installed_path("assets/" + file)); }
std::string cell(const TableFile& t, std::size_t row, std::string_view column) {
  return std::string(t.cell(row, t.column(column)));
}

// Copies the bytes instead of casting the pointer, because an offset in a file need not be aligned
// for T. There is no range check here: the caller compares the file's size with its counts first.
template <class T>
T number_at(const std::string& bytes, std::size_t offset) {
  T value;
  std::memcpy(&value, bytes.data() + offset, sizeof value);
  return value;
}

}  // namespace

TEST(Assets, TablesNameOnlyExistingFiles) {
  const TableFile figures("figures"), materials("materials"), stadiums("stadiums");
  // An assertion on the exact count, since the loops below would pass without checking anything if
  // a table were empty.
  ASSERT_EQ(figures.size(), 80u);
  // The first seven characters of a cell, as many as "figure/" has, are cut off so that either
  // folder can be put in front of the rest.
  for (std::size_t i = 0; i < figures.size(); ++i)
    for (auto column : {"body", "head", "hair", "under_hat"})
      for (std::string folder : {"figure/", "figure_fine/"})  // the match's figures, and the menu's finer ones
        EXPECT_TRUE(asset_exists("meshes/" + folder + cell(figures, i, column).substr(7) + ".mesh"))
            << folder << cell(figures, i, column);
  // A material may do without a texture, so an empty cell is skipped.
  for (std::size_t i = 0; i < materials.size(); ++i)
    if (auto texture = cell(materials, i, "texture"); !texture.empty())
      EXPECT_TRUE(asset_exists(texture + ".png")) << texture;
  for (std::size_t i = 0; i < stadiums.size(); ++i)
    for (auto column : {"lawn", "pitch"})
      EXPECT_TRUE(asset_exists("textures/" + cell(stadiums, i, column) + ".png")) << cell(stadiums, i, column);
  for (const auto& category : CustomCategoryObject::asset().customCatagoryDatas)  // one picture for each of shop_items
    for (const auto& card : category.cards) EXPECT_TRUE(asset_exists(card.itemImage + ".png")) << card.itemImage;
}

TEST(Assets, TheLuckyWheelTicksUntilItStops) {
  const std::string sound_file = read_whole_file(installed_path("assets/sounds/spinWheelSound.ogg")).value();
  constexpr double rate = 44100, last_peg_seconds = 3.9;  // of five seconds; in the last one the wheel hardly moves
  Decoder sound(sound_file);
  double last_click_seconds = 0;
  // Each sample above the threshold overwrites the time, so the last loud one remains when the
  // decoder has no more frames. Sample 176400, for example, lies at 176400 / 44100 = 4 seconds,
  // which is late enough.
  for (int sample = 0; const auto frame = sound.next(false); ++sample)
    if (std::abs(frame->left) > 0.05f) last_click_seconds = sample / rate;
  EXPECT_GT(last_click_seconds, last_peg_seconds);
}

TEST(Assets, MeshesAreValidAndFaceOutwards) {
  constexpr std::size_t header_size = 40, vertex_size = 28;
  const std::size_t bones = TableFile("skeleton").size();
  int meshes = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(installed_path("assets/meshes"))) {
    if (file.path().extension() != ".mesh") continue;
    // An unreadable file becomes an empty string and fails at the size check below.
    const std::string bytes = read_whole_file(file.path().string()).value_or("");
    ASSERT_GE(bytes.size(), header_size) << file.path();
    const std::size_t vertices = number_at<std::uint32_t>(bytes, 4), indices = number_at<std::uint32_t>(bytes, 8);
    // The size must match exactly: with 3 vertices and 3 indices it is 40 + 3 * 28 + 3 * 2 = 130
    // bytes. The reads below rely on this.
    ASSERT_EQ(bytes.size(), header_size + vertices * vertex_size + indices * 2) << file.path();
    // Goes from a triangle's corner through its 16-bit index to the byte where that vertex begins.
    auto vertex_offset = [&](std::size_t corner) {
      return header_size +
             number_at<std::uint16_t>(bytes, header_size + vertices * vertex_size + corner * 2) * vertex_size;
    };
    std::size_t inside_out = 0;
    for (std::size_t i = 0; i < indices; i += 3) {
      Vector3 p[3], normal;
      for (int k = 0; k < 3; ++k) {
        const std::size_t offset = vertex_offset(i + k);
        // Checked before the vertex is read, so that an index beyond the last vertex ends the test
        // and not in a read past the data.
        ASSERT_LE(offset, header_size + (vertices - 1) * vertex_size) << file.path();
        p[k] = {number_at<float>(bytes, offset), number_at<float>(bytes, offset + 4),
                number_at<float>(bytes, offset + 8)};
        // The sum of the three corner normals stands for the triangle's outward direction. Its
        // length doesn't matter, as only a sign is taken from it.
        normal = normal + Vector3{float(std::int8_t(bytes[offset + 12])), float(std::int8_t(bytes[offset + 13])),
                                  float(std::int8_t(bytes[offset + 14]))};
        // The cast to an unsigned byte comes first, or bone numbers above 127 would turn negative
        // and then huge.
        ASSERT_LT(std::size_t(std::uint8_t(bytes[offset + 24])), bones) << file.path();
      }
      // The order of the corners gives the side the triangle faces. It counts as inside out if
      // that is opposite to its normals; a triangle without area gives 0 and doesn't count.
      inside_out += dot(cross(p[1] - p[0], p[2] - p[0]), normal) < 0;
    }
    // Both sides count indices: of 6000 indices, or 2000 triangles, 300 may lean away, which is
    // 100 triangles.
    EXPECT_LE(inside_out * 3, indices / 20) << file.path();  // a few slivers at tight creases may lean away
    ++meshes;
  }
  // Without this, an empty folder would pass.
  EXPECT_GT(meshes, 300);
}

}  // namespace game
