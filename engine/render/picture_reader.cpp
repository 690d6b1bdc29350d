/*
 * Turns picture files into premultiplied mip levels, either directly through read_levels or on the
 * two threads of a PictureReader. There, take_levels enters a request in files_ and a queue; run
 * reads it with the lock released and stores the result in files_, until a later take_levels with
 * the same key moves it out. mutex_ guards the queues, the map and the counters. next_frame
 * advances the count by which unfetched pictures age.
 */
#include "engine/render/picture_reader.hpp"

#include <ranges>
#include <utility>

#include "engine/render/png_rows.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/files.hpp"

namespace rt {

void premultiply_alpha(std::vector<std::uint32_t>& pixels) {
  for (std::uint32_t& p : pixels) {
    const std::uint32_t a = p >> 24;
    if (a == 255) continue;
    // Alpha is the top byte and red the lowest. A channel of 200 with alpha 128 becomes 200 * 128
    // / 255 = 100.
    const std::uint32_t r = (p & 255) * a / 255, g = (p >> 8 & 255) * a / 255, b = (p >> 16 & 255) * a / 255;
    p = r | g << 8 | b << 16 | a << 24;
  }
}

// Each pixel is the average of four.
Texture half_of(const Texture& picture) {
  Texture half;
  half.width = std::max(1, picture.width / 2);
  half.height = std::max(1, picture.height / 2);
  half.pixels.resize(std::size_t(half.width) * half.height);
  // A side of one pixel has no neighbour, so its offset is 0 and the same pixel counts twice. Of
  // an odd side the last pixel is left out: width 5 gives 2, from columns 0 to 3.
  const int right = picture.width > 1, below = picture.height > 1 ? picture.width : 0;
  std::uint32_t* into = half.pixels.data();
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const std::uint32_t* from = &picture.pixels[std::size_t(2 * y) * picture.width + 2 * x];
      // Adds four channels at once, each in 16 bits of its own, which hold the largest sum, 4 *
      // 255 + 2 = 1022. The 2 rounds: 10, 11, 11 and 11 give 45 >> 2 = 11.
      std::uint64_t sum = 0x0002000200020002;
      for (std::uint64_t p : {from[0], from[right], from[below], from[below + right]})
        sum += (p & 255) | (p & 0xff00) << 8 | (p & 0xff0000) << 16 | (p & 0xff000000) << 24;
      sum >>= 2;
      *into++ = std::uint32_t((sum & 255) | (sum >> 8 & 0xff00) | (sum >> 16 & 0xff0000) | (sum >> 24 & 0xff000000));
    }
  return half;
}

namespace {

Texture read_premultiplied(const std::string& file) {
  Texture picture;
  if (!read_png(installed_path("assets/" + file + ".png"), picture)) {  // if it is missing: pink and black squares
    picture.width = picture.height = 8;
    picture.pixels.resize(64);
    for (int i = 0; i < 64; ++i) picture.pixels[i] = (i + i / 8) % 2 ? 0xffff00ff : 0xff000000;
  }
  premultiply_alpha(picture.pixels);
  return picture;
}

// Both pictures must be premultiplied: then a channel of `above` is at most its alpha, the rest of
// `below` at most 255 minus that, and no sum carries into the next channel. Pixels are paired by
// index, so the widths must match.
void blend_over(std::vector<std::uint32_t>& below, const std::vector<std::uint32_t>& above) {
  for (std::size_t i = 0; i < std::min(below.size(), above.size()); ++i) {
    const std::uint32_t transparency = 255 - (above[i] >> 24), old_pixel = below[i];
    const auto scaled_channel = [&](int shift) { return (old_pixel >> shift & 255) * transparency / 255 << shift; };
    if (transparency < 255)
      below[i] = above[i] + scaled_channel(0) + scaled_channel(8) + scaled_channel(16) + scaled_channel(24);
  }
}

// Reads a picture at half its size. At full size a large one would need four times as much memory meanwhile.
Texture read_half(const std::string& file) {
  Texture half;
  const bool is_complete = read_png_rows(installed_path("assets/" + file + ".png"), [&](Texture& two_rows) {
    premultiply_alpha(two_rows.pixels);
    const Texture row = half_of(two_rows);
    half.width = row.width;
    ++half.height;
    half.pixels.insert(half.pixels.end(), row.pixels.begin(), row.pixels.end());
  });
  // A file with a single row gives no pair and leaves the height at 0, so it is read whole, like
  // one that fails midway.
  return is_complete && half.height ? half : half_of(read_premultiplied(file));
}

Texture read_full_size(std::span<const std::string_view> files) {
  Texture picture = read_premultiplied(std::string(files.front()));
  for (auto& other : files | std::views::drop(1))
    blend_over(picture.pixels, read_premultiplied(std::string(other)).pixels);
  return picture;
}

}  // namespace

MipLevels read_levels(const WantedPicture& picture_request) {
  const auto files = split(picture_request.file, '+');
  Texture picture = picture_request.half && files.size() == 1 ? read_half(picture_request.file) : read_full_size(files);
  if (picture_request.half && files.size() > 1) picture = half_of(picture);
  // Sides stop at 1, so 8x2 is followed by 4x1, 2x1 and 1x1.
  MipLevels levels{std::move(picture)};
  while (levels.back().pixels.size() > 1) levels.push_back(half_of(levels.back()));
  return levels;
}

PictureReader::PictureReader(std::function<MipLevels(const WantedPicture&)> read) : read_(std::move(read)) {
  for (auto& thread : threads_) thread = std::thread(&PictureReader::run, this);
}
// A thread that is reading finishes its picture first; requests still queued are dropped.
PictureReader::~PictureReader() {
  {
    std::lock_guard lock(mutex_);
    is_stopping_ = true;
  }
  condition_.notify_all();
  for (auto& thread : threads_) thread.join();
}

std::optional<MipLevels> PictureReader::take_levels(const WantedPicture& wanted, bool is_visible) {
  std::lock_guard lock(mutex_);
  const auto [found, is_new] = files_.try_emplace(wanted);
  if (is_new) preload_queue_.push_back(wanted);
  // Moves a waiting request to the visible queue. One that a thread has already taken is in
  // neither queue, and is not read twice.
  const bool urgent = is_visible && std::erase(preload_queue_, wanted);
  if (urgent) visible_queue_.push_back(wanted);
  if (is_new || urgent) condition_.notify_all();
  found->second.last_requested_frame = frame_;
  if (!found->second.picture) return {};
  auto picture = std::move(found->second.picture);
  // The caller now owns the levels; asking again would read the file again.
  files_.erase(found);
  unclaimed_pixels_ -= picture->front().pixels.size();
  condition_.notify_all();
  return picture;
}

void PictureReader::next_frame() {
  std::lock_guard lock(mutex_);
  ++frame_;
  const auto is_unused = [&](auto& file) {
    // Requested in frame 5, a picture is dropped in frame 16. Entries without a picture stay,
    // because their request is still queued or being read.
    const bool unused = file.second.picture && file.second.last_requested_frame + 10 < frame_;
    if (unused) unclaimed_pixels_ -= file.second.picture->front().pixels.size();
    return unused;
  };
  if (std::erase_if(files_, is_unused)) condition_.notify_all();
}

void PictureReader::run() {
  constexpr std::size_t max_unclaimed_pixels =
      500'000;  // pixels read ahead but not fetched yet; more would only fill the memory
  std::unique_lock lock(mutex_);
  for (;;) {
    // The limit is checked before reading, so the last picture may exceed it. Visible pictures
    // ignore it.
    const auto can_preload = [&] {
      return !preload_queue_.empty() && !is_preloading_ && unclaimed_pixels_ < max_unclaimed_pixels;
    };
    condition_.wait(lock, [&] { return is_stopping_ || !visible_queue_.empty() || can_preload(); });
    if (is_stopping_) return;
    const bool is_preload = visible_queue_.empty();
    auto& from = is_preload ? preload_queue_ : visible_queue_;
    const WantedPicture wanted = std::move(from.front());
    from.pop_front();
    if (is_preload) is_preloading_ = true;
    lock.unlock();
    MipLevels picture = read_(wanted);
    lock.lock();
    // Needs no notification, as this thread checks the queues again itself.
    if (is_preload) is_preloading_ = false;
    unclaimed_pixels_ += picture.front().pixels.size();
    files_[wanted].picture = std::move(picture);
  }
}

}  // namespace rt
