// For the main program: shows the game. Game code doesn't include it.
#pragma once
#include <memory>
#include <string>

#include "engine/runtime/world.hpp"

namespace rt {

struct Screen {
  enum Kind { window, hidden };  // hidden: makes pictures without a screen
  // Throws runtime_error with a message for the player if there are no usable graphics.
  Screen(World& world, Kind kind, int width = 0, int height = 0);  // 0: portrait, as high as the desktop allows
  ~Screen();
  // Before world.step: takes touches, keys and signals of the application; closing the window calls quit().
  void pump();
  // After world.step: shows the frame. What is seen for the first time may have to be loaded. Until it is complete, the
  // last picture stays, the game pauses, and a sign turns.
  void present();
  std::size_t picture_bytes() const;  // on the graphics card, for the game's pictures
  struct Graphics;

 private:
  std::unique_ptr<Graphics> graphics_;
};

bool display_available();  // whether a window can be opened; keeps the connection to the display open for it
void show_message(const std::string& text);  // in a box of its own, for a program without a Screen; waits for its OK

// Writes this frame's picture to a PNG file as soon as it is drawn. Without a Screen it opens a hidden one.
void take_screenshot(const std::string& png_file);

}  // namespace rt
