/*
 * Plays a GIF into a texture, each picture on top of what earlier ones left there. The constructor
 * runs through the file once to add up the delays, then opens it again to return to the start.
 * next() draws the following picture and returns how long to show it; 0 means the end or damage,
 * and rewind() starts over.
 */
#include "engine/render/gif.hpp"

#include <gif_lib.h>

#include <utility>

#include "engine/runtime/errors.hpp"

namespace rt {

namespace {
constexpr double default_delay = 0.1;  // if the file doesn't say

// The file counts in hundredths of a second: 5 gives 0.05 s, while 0 and 1 give the default.
double delay_of(const GraphicsControlBlock& control) {
  return control.DelayTime > 1 ? control.DelayTime / 100.0 : default_delay;
}
// Reads up to the next frame. False at the end of the file, or where it is damaged.
bool read_to_picture(GifFileType* file, GraphicsControlBlock& control) {
  // A control block holds for one picture, so the values of the last one must not stay in force.
  control = {DISPOSAL_UNSPECIFIED, false, 0, NO_TRANSPARENT_COLOR};
  GifRecordType kind;
  while (DGifGetRecordType(file, &kind) == GIF_OK && kind != TERMINATE_RECORD_TYPE) {
    if (kind == IMAGE_DESC_RECORD_TYPE) return DGifGetImageDesc(file) == GIF_OK;
    int code = 0;
    GifByteType* block = nullptr;
    if (DGifGetExtension(file, &code, &block) != GIF_OK) return false;
    while (block) {
      if (code == GRAPHICS_EXT_FUNC_CODE) DGifExtensionToGCB(block[0], block + 1, &control);
      if (DGifGetExtensionNext(file, &block) != GIF_OK) return false;
    }
  }
  return false;
}
// Passes over the packed data without unpacking it. It must be read to its end before the next
// record can be.
bool skip_picture(GifFileType* file) {
  int size = 0;
  GifByteType* block = nullptr;
  if (DGifGetCode(file, &size, &block) != GIF_OK) return false;
  while (block)
    if (DGifGetCodeNext(file, &block) != GIF_OK) return false;
  return true;
}
}  // namespace

void Gif::Closer::operator()(GifFileType* file) const { DGifCloseFile(file, nullptr); }

Gif::Gif(std::string path) : path_(std::move(path)) {
  if (!open()) {
    log(Level::error, path_ + ": no moving picture");
    return;
  }
  width_ = file_->SWidth;
  height_ = file_->SHeight;
  measure_length();
  rewind();
}

bool Gif::open() {
  file_.reset(DGifOpenFileName(path_.c_str(), nullptr));
  return file_ != nullptr;
}
void Gif::rewind() {
  clears_next_ = true;
  if (!path_.empty()) open();
}

void Gif::measure_length() {
  GraphicsControlBlock control;
  while (read_to_picture(file_.get(), control) && skip_picture(file_.get())) seconds_ += delay_of(control);
}

double Gif::next(Texture& into) {
  GraphicsControlBlock control;
  if (!file_ || !read_to_picture(file_.get(), control)) return 0;
  // Carries out what the previous picture asked for and keeps this one's wish for the next call.
  if (std::exchange(clears_next_, control.DisposalMode == DISPOSE_BACKGROUND)) into.fill({0, 0, 0, 0});

  const GifImageDesc& area = file_->Image;
  const ColorMapObject* colors = area.ColorMap ? area.ColorMap : file_->SColorMap;
  if (!colors || area.Width <= 0 || area.Left + area.Width > into.width || area.Top + area.Height > into.height)
    return 0;
  std::vector<GifPixelType> line(std::size_t(area.Width));
  constexpr int first[] = {0, 4, 2, 1}, step[] = {8, 8, 4, 2};  // rows of an interlaced picture
  // Interlaced rows come in four passes: a height of 10 gives 0, 8, 4, 2, 6, 1, 3, 5, 7, 9. Other
  // pictures take one pass with a step of 1.
  for (int pass = area.Interlace ? 0 : 3; pass < 4; ++pass)
    for (int y = area.Interlace ? first[pass] : 0; y < area.Height; y += area.Interlace ? step[pass] : 1) {
      if (DGifGetLine(file_.get(), line.data(), area.Width) != GIF_OK) return 0;
      std::uint32_t* out = &into.pixels[std::size_t(area.Top + y) * into.width + area.Left];
      for (GifPixelType index : line) {
        // Transparent pixels keep the color from earlier pictures.
        if (index != control.TransparentColor && index < colors->ColorCount) {
          const GifColorType& c = colors->Colors[index];
          *out = std::uint32_t(c.Red | c.Green << 8 | c.Blue << 16) | 0xff000000u;
        }
        ++out;
      }
    }
  ++into.version;
  return delay_of(control);
}

}  // namespace rt
