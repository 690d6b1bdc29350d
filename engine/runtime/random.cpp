#include "engine/runtime/random.hpp"

namespace rt {

static std::uint64_t state = 1, cosmetic_state = ~state;

static std::uint64_t next(std::uint64_t& stream) {  // splitmix64
  std::uint64_t z = stream += 0x9e3779b97f4a7c15;
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9;
  z = (z ^ (z >> 27)) * 0x94d049bb133111eb;
  return z ^ (z >> 31);
}

void seed_random(std::uint64_t seed) {
  state = seed;
  cosmetic_state = ~seed;
}
std::uint64_t random_bits() { return next(state); }
int random_int(int from, int below) {
  return below <= from ? from : from + int(random_bits() % std::uint64_t(std::int64_t(below) - from));
}
int random_cosmetic(int below) { return int(next(cosmetic_state) % std::uint64_t(std::max(below, 1))); }
float random_float(float from, float to) { return from + (to - from) * (float(random_bits() >> 40) / 16777215.f); }

}  // namespace rt
