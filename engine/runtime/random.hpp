// Random numbers. Equal seeds and inputs give equal matches.
#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace rt {

void seed_random(std::uint64_t seed);
std::uint64_t random_bits();
int random_int(int from, int below);       // [from, below); `from` if the range is empty
float random_float(float from, float to);  // [from, to]
int random_cosmetic(int below);            // [0, below), for what is only seen: no match depends on it
template <class T>
void shuffle(std::vector<T>& list) {
  for (std::size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[random_int(0, int(i))]);
}

}  // namespace rt
