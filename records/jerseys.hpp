// The colours of the jerseys, by number. Phones paint with them, and the server keeps a bot's side distinguishable by
// them.
#pragma once
#include <algorithm>
#include <array>
#include <cmath>

namespace records {

struct JerseyColor {
  float red, green, blue;
};
inline constexpr std::array<JerseyColor, 21> jersey_colors{{
    {1, 0.96f, 0.04f},     {0.14f, 0.24f, 0.67f}, {0.92f, 0.26f, 0.25f}, {0.46f, 0.25f, 0.72f}, {0.26f, 0.6f, 0.89f},
    {0.26f, 0.39f, 0.77f}, {0.96f, 0.44f, 0.64f}, {0.96f, 0.26f, 0.27f}, {0.99f, 0.35f, 0},     {0.26f, 0.66f, 0.91f},
    {0.02f, 0.42f, 0.3f},  {0, 0.61f, 1},         {0.07f, 0.21f, 0.37f}, {1.05f, 0.48f, 0.38f}, {0.83f, 0.83f, 0.83f},
    {0.92f, 0.84f, 0.01f}, {0.52f, 0.22f, 0.16f}, {0.59f, 0.82f, 0.3f},  {0.39f, 0.71f, 0.92f}, {1, 0, 0},
    {0.14f, 0.37f, 0.23f},
}};
inline bool is_jersey(int number) { return number >= 0 && number < int(jersey_colors.size()); }

inline constexpr float min_color_distance = 0.6f;  // from far away, including the trimmings of both
inline float color_distance(int one, int other) {
  const auto &a = jersey_colors.at(std::size_t(one)), &b = jersey_colors.at(std::size_t(other));
  return std::hypot(a.red - b.red, a.green - b.green, a.blue - b.blue);
}
// The other side's jersey, or a spare one if it looks too much like the player's own.
inline int distinct_jersey(int own, int opponents, float min_distance = min_color_distance) {
  for (int* id : {&own, &opponents})
    if (!is_jersey(*id)) *id = 0;
  constexpr int yellow = 0, blue = 1, red = 2;
  if (color_distance(own, opponents) > min_distance) return opponents;
  return std::ranges::max({yellow, blue, red}, {}, [own](int candidate) { return color_distance(own, candidate); });
}

}  // namespace records
