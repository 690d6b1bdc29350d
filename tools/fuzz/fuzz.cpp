#include "tools/fuzz/fuzz.hpp"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t longest);

void demand(bool holds, const std::string& promise) {
  if (holds) return;
  std::cerr << "A promise is broken: " << promise << "\n";
  std::abort();
}

std::vector<Word> talk(const std::string& bytes) {
  constexpr std::size_t head = 4;
  std::vector<Word> all;
  for (std::size_t at = 0; at + head <= bytes.size();) {
    const auto byte = [&](int place) { return std::uint8_t(bytes[at + std::size_t(place)]); };
    const std::size_t length = byte(2) | std::size_t(byte(3)) << 8;
    all.push_back({byte(0), byte(1), bytes.substr(at + head, length)});
    at += head + length;
  }
  return all;
}

std::string bytes_of(const std::vector<Word>& talk) {
  std::string all;
  for (auto& [who, after, frame] : talk) {
    for (const std::size_t byte : {std::size_t(who), std::size_t(after), frame.size() & 255, frame.size() >> 8 & 255})
      all += char(byte);
    all += frame.substr(0, 65535);
  }
  return all;
}

extern "C" int LLVMFuzzerInitialize(int* count, char*** words) {
  rt::log_from(rt::Level(int(rt::Level::error) + 1));  // it would be logged millions of times
  const auto folder = std::find_if(*words + 1, *words + *count, [](auto* word) { return *word != '-'; });
  if (folder == *words + *count || !std::filesystem::is_directory(*folder)) return 0;
  int number = 0;
  for (auto& one : real_ones()) rt::replace_file(*folder + ("/real" + std::to_string(++number)), one);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  take({reinterpret_cast<const char*>(data), size});
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t longest,
                                               unsigned seed) {
  if (!takes_talks || size < 4) return LLVMFuzzerMutate(data, size, longest);
  std::minstd_rand chance(seed);
  auto all = talk({reinterpret_cast<char*>(data), size});
  const auto place = [&] { return std::ptrdiff_t(chance() % all.size()); };
  Word& word = all[std::size_t(place())];
  switch (chance() % 8) {
    case 0:
      word.who = std::uint8_t(chance());
      break;
    case 1:
      word.after = std::uint8_t(chance());
      break;
    case 2:
      all.insert(all.begin() + place(), Word(word));
      break;
    case 3:
      all.erase(all.begin() + place());
      break;
    case 4:
      std::swap(word, all[std::size_t(place())]);
      break;
    default: {
      const std::size_t length = word.frame.size();
      word.frame.resize(length + 64);
      word.frame.resize(LLVMFuzzerMutate(reinterpret_cast<std::uint8_t*>(word.frame.data()), length, length + 64));
    }
  }
  const std::string changed = bytes_of(all).substr(0, longest);
  std::ranges::copy(changed, data);
  return changed.size();
}
