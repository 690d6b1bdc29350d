#include "tools/fuzz/fuzz.hpp"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t longest);

void require(bool condition, const std::string& promise) {
  if (condition) return;
  std::cerr << "A promise is broken: " << promise << "\n";
  std::abort();
}

std::vector<ClientFrame> split_frames(const std::string& bytes) {
  constexpr std::size_t head = 4;
  std::vector<ClientFrame> frames;
  for (std::size_t offset = 0; offset + head <= bytes.size();) {
    const auto byte = [&](int index) { return std::uint8_t(bytes[offset + std::size_t(index)]); };
    const std::size_t length = byte(2) | std::size_t(byte(3)) << 8;
    frames.push_back({byte(0), byte(1), bytes.substr(offset + head, length)});
    offset += head + length;
  }
  return frames;
}

std::string join_frames(const std::vector<ClientFrame>& frames) {
  std::string bytes;
  for (auto& [client, pause, content] : frames) {
    for (const std::size_t byte :
         {std::size_t(client), std::size_t(pause), content.size() & 255, content.size() >> 8 & 255})
      bytes += char(byte);
    bytes += content.substr(0, 65535);
  }
  return bytes;
}

extern "C" int LLVMFuzzerInitialize(int* argument_count, char*** arguments) {
  rt::set_log_level(rt::Level(int(rt::Level::error) + 1));  // it would be logged millions of times
  const auto folder =
      std::find_if(*arguments + 1, *arguments + *argument_count, [](auto* word) { return *word != '-'; });
  if (folder == *arguments + *argument_count || !std::filesystem::is_directory(*folder)) return 0;
  int number = 0;
  for (auto& input : real_inputs()) rt::replace_file(*folder + ("/real" + std::to_string(++number)), input);
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  run_input({reinterpret_cast<const char*>(data), size});
  return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t max_size,
                                               unsigned seed) {
  if (!has_client_frames || size < 4) return LLVMFuzzerMutate(data, size, max_size);
  std::minstd_rand random(seed);
  auto frames = split_frames({reinterpret_cast<char*>(data), size});
  const auto random_index = [&] { return std::ptrdiff_t(random() % frames.size()); };
  ClientFrame& frame = frames[std::size_t(random_index())];
  switch (random() % 8) {
    case 0:
      frame.client = std::uint8_t(random());
      break;
    case 1:
      frame.pause = std::uint8_t(random());
      break;
    case 2:
      frames.insert(frames.begin() + random_index(), ClientFrame(frame));
      break;
    case 3:
      frames.erase(frames.begin() + random_index());
      break;
    case 4:
      std::swap(frame, frames[std::size_t(random_index())]);
      break;
    default: {
      const std::size_t length = frame.bytes.size();
      frame.bytes.resize(length + 64);
      frame.bytes.resize(LLVMFuzzerMutate(reinterpret_cast<std::uint8_t*>(frame.bytes.data()), length, length + 64));
    }
  }
  const std::string mutated = join_frames(frames).substr(0, max_size);
  std::ranges::copy(mutated, data);
  return mutated.size();
}
