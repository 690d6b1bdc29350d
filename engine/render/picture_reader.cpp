#include "engine/render/picture_reader.hpp"

#include <ranges>
#include <utility>

#include "engine/render/png_rows.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/files.hpp"

namespace rt {

void weigh(std::vector<std::uint32_t>& pixels) {
  for (std::uint32_t& p : pixels) {
    const std::uint32_t a = p >> 24;
    if (a == 255) continue;
    const std::uint32_t r = (p & 255) * a / 255, g = (p >> 8 & 255) * a / 255, b = (p >> 16 & 255) * a / 255;
    p = r | g << 8 | b << 16 | a << 24;
  }
}

// Each pixel is the average of four.
Texture half_of(const Texture& picture) {
  Texture half;
  half.width = std::max(1, picture.width / 2), half.height = std::max(1, picture.height / 2);
  half.pixels.resize(std::size_t(half.width) * half.height);
  const int right = picture.width > 1, below = picture.height > 1 ? picture.width : 0;
  std::uint32_t* into = half.pixels.data();
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const std::uint32_t* from = &picture.pixels[std::size_t(2 * y) * picture.width + 2 * x];
      std::uint64_t sum = 0x0002000200020002;
      for (std::uint64_t p : {from[0], from[right], from[below], from[below + right]})
        sum += (p & 255) | (p & 0xff00) << 8 | (p & 0xff0000) << 16 | (p & 0xff000000) << 24;
      sum >>= 2;
      *into++ = std::uint32_t((sum & 255) | (sum >> 8 & 0xff00) | (sum >> 16 & 0xff0000) | (sum >> 24 & 0xff000000));
    }
  return half;
}

namespace {

Texture read_weighed(const std::string& file) {
  Texture picture;
  if (!read_png(shipped("assets/" + file + ".png"), picture)) {  // if it is missing: pink and black squares
    picture.width = picture.height = 8;
    picture.pixels.resize(64);
    for (int i = 0; i < 64; ++i) picture.pixels[i] = (i + i / 8) % 2 ? 0xffff00ff : 0xff000000;
  }
  weigh(picture.pixels);
  return picture;
}

void lay_over(std::vector<std::uint32_t>& below, const std::vector<std::uint32_t>& above) {
  for (std::size_t i = 0; i < std::min(below.size(), above.size()); ++i) {
    const std::uint32_t left = 255 - (above[i] >> 24), under = below[i];
    const auto part = [&](int shift) { return (under >> shift & 255) * left / 255 << shift; };
    if (left < 255) below[i] = above[i] + part(0) + part(8) + part(16) + part(24);
  }
}

// Reads a picture at half its size. At full size a large one would need four times as much memory meanwhile.
Texture read_half(const std::string& file) {
  Texture half;
  const bool whole = read_png_rows(shipped("assets/" + file + ".png"), [&](Texture& two_rows) {
    weigh(two_rows.pixels);
    const Texture row = half_of(two_rows);
    half.width = row.width, ++half.height;
    half.pixels.insert(half.pixels.end(), row.pixels.begin(), row.pixels.end());
  });
  return whole && half.height ? half : half_of(read_weighed(file));
}

Texture read_whole(std::span<const std::string_view> files) {
  Texture picture = read_weighed(std::string(files.front()));
  for (auto& other : files | std::views::drop(1)) lay_over(picture.pixels, read_weighed(std::string(other)).pixels);
  return picture;
}

}  // namespace

Levels read_levels(const WantedPicture& wanted) {
  const auto files = split(wanted.file, '+');
  Texture picture = wanted.half && files.size() == 1 ? read_half(wanted.file) : read_whole(files);
  if (wanted.half && files.size() > 1) picture = half_of(picture);
  Levels levels{std::move(picture)};
  while (levels.back().pixels.size() > 1) levels.push_back(half_of(levels.back()));
  return levels;
}

PictureReader::PictureReader(std::function<Levels(const WantedPicture&)> read) : read_(std::move(read)) {
  for (auto& thread : threads_) thread = std::thread(&PictureReader::run, this);
}
PictureReader::~PictureReader() {
  {
    std::lock_guard lock(guard_);
    ends_ = true;
  }
  wakes_.notify_all();
  for (auto& thread : threads_) thread.join();
}

std::optional<Levels> PictureReader::take(const WantedPicture& wanted, bool seen) {
  std::lock_guard lock(guard_);
  const auto [found, fresh] = files_.try_emplace(wanted);
  if (fresh) later_.push_back(wanted);
  const bool urgent = seen && std::erase(later_, wanted);
  if (urgent) queue_.push_back(wanted);
  if (fresh || urgent) wakes_.notify_all();
  found->second.asked = frame_;
  if (!found->second.picture) return {};
  auto picture = std::move(found->second.picture);
  files_.erase(found), waiting_ -= picture->front().pixels.size();
  wakes_.notify_all();
  return picture;
}

void PictureReader::next_frame() {
  std::lock_guard lock(guard_);
  ++frame_;
  const auto gone = [&](auto& file) {
    const bool is = file.second.picture && file.second.asked + 10 < frame_;
    if (is) waiting_ -= file.second.picture->front().pixels.size();
    return is;
  };
  if (std::erase_if(files_, gone)) wakes_.notify_all();
}

void PictureReader::run() {
  constexpr std::size_t enough = 500'000;  // pixels read ahead but not fetched yet; more would only fill the memory
  std::unique_lock lock(guard_);
  for (;;) {
    const auto may_read_ahead = [&] { return !later_.empty() && !reads_ahead_ && waiting_ < enough; };
    wakes_.wait(lock, [&] { return ends_ || !queue_.empty() || may_read_ahead(); });
    if (ends_) return;
    const bool ahead = queue_.empty();
    auto& from = ahead ? later_ : queue_;
    const WantedPicture wanted = std::move(from.front());
    from.pop_front();
    if (ahead) reads_ahead_ = true;
    lock.unlock();
    Levels picture = read_(wanted);
    lock.lock();
    if (ahead) reads_ahead_ = false;
    waiting_ += picture.front().pixels.size();
    files_[wanted].picture = std::move(picture);
  }
}

}  // namespace rt
