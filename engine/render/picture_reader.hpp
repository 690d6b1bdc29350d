// Reads picture files on its own threads, in the form that graphics cards need.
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

using MipLevels = std::vector<Texture>;  // a picture, and halved copies down to one pixel

struct WantedPicture {
  std::string file;   // as in Texture::file; "one+other": with the other drawn over it
  bool half = false;  // half as wide and high
  auto operator<=>(const WantedPicture&) const = default;
};
MipLevels read_levels(const WantedPicture& picture_request);  // at once, on this thread

// Multiplies colours by their alpha, so that filtering makes no dark rims.
void premultiply_alpha(std::vector<std::uint32_t>& pixels);
Texture half_of(const Texture& picture);

class PictureReader {
 public:
  explicit PictureReader(std::function<MipLevels(const WantedPicture&)> read = read_levels);
  ~PictureReader();
  // Nothing: it is being read, or will be. Visible pictures come before those that are requested in advance.
  std::optional<MipLevels> take_levels(const WantedPicture& wanted, bool is_visible);
  void next_frame();  // frees pictures that haven't been requested for some frames

 private:
  void run();
  struct File {
    std::optional<MipLevels> picture;
    unsigned long last_requested_frame = 0;
  };
  std::function<MipLevels(const WantedPicture&)> read_;
  std::mutex mutex_;
  std::condition_variable condition_;
  std::map<WantedPicture, File> files_;
  std::deque<WantedPicture> visible_queue_;
  std::deque<WantedPicture> preload_queue_;  // takes one thread at most
  bool is_preloading_ = false;
  unsigned long frame_ = 0;
  std::size_t unclaimed_pixels_ = 0;  // pixels read but not fetched yet
  bool is_stopping_ = false;
  std::array<std::thread, 2> threads_;  // last, because they use the other members
};

}  // namespace rt
