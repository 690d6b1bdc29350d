// Reads a PNG file two rows at a time, so that a large picture is never completely in memory. False if it can't be
// read.
#pragma once
#include <functional>
#include <string>

#include "engine/render/texture.hpp"

namespace rt {

bool read_png_rows(const std::string& path, const std::function<void(Texture& two_rows)>& on_rows);

}  // namespace rt
