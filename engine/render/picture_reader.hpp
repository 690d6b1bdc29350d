// Reads picture files on threads of its own, as graphics cards want them.
#pragma once
#include <array>
#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/render/texture.hpp"

namespace rt {

using Levels = std::vector<Texture>;  // a picture, and itself half as wide and high, down to one pixel

struct WantedPicture {
  std::string file;   // as in Texture::file; "one+other": with the other laid over it
  bool half = false;  // as wide and high
  auto operator<=>(const WantedPicture&) const = default;
};
Levels read_levels(const WantedPicture& wanted);  // at once, in this thread

void weigh(std::vector<std::uint32_t>& pixels);  // colours are stored as far as they cover: no dark rims when filtered
Texture half_of(const Texture& picture);

class PictureReader {
 public:
  explicit PictureReader(std::function<Levels(const WantedPicture&)> read = read_levels);
  ~PictureReader();
  // Nothing: it is being read, or will be. What is seen comes before what is only asked for ahead.
  std::optional<Levels> take(const WantedPicture& wanted, bool seen);
  void next_frame();  // who is needed is asked for in each frame

 private:
  void run();
  struct File {
    std::optional<Levels> picture;
    unsigned long asked = 0;
  };
  std::function<Levels(const WantedPicture&)> read_;
  std::mutex guard_;
  std::condition_variable wakes_;
  std::map<WantedPicture, File> files_;
  std::deque<WantedPicture> queue_, later_;  // what is seen now, and what will be: that takes one thread at most
  bool reads_ahead_ = false;
  unsigned long frame_ = 0;
  std::size_t waiting_ = 0;  // pixels that nobody has fetched yet
  bool ends_ = false;
  std::array<std::thread, 2> threads_;  // use the rest
};

}  // namespace rt
