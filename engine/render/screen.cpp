#include "engine/render/screen.hpp"
#include "engine/render/camera.hpp"

namespace rt {

namespace { Vector2 pixels{1080, 1920}; }

Vector2 screen_size() { return pixels; }

struct Screen::Graphics {};
Screen::Screen(World&, Kind, int, int) { throw std::runtime_error("There is no picture yet."); }
Screen::~Screen() = default;
void Screen::pump() {}
void Screen::present() {}
std::string Screen::description() const { return {}; }
bool display_available() { return false; }
bool take_shot(const std::string&) { return false; }

}  // namespace rt
