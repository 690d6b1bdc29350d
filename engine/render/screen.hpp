// For the main program: where the game is seen. Game code doesn't include it.
#pragma once
#include <memory>
#include <string>

#include "engine/runtime/world.hpp"

namespace rt {

struct Screen {
  enum Kind { window, hidden };  // hidden: pictures are made without a screen
  // Throws runtime_error with a message for the player if there is no usable graphics.
  Screen(World& world, Kind kind, int width = 0, int height = 0);  // 0: as high as the desktop allows, portrait
  ~Screen();
  void pump();  // before world.step: touches, keys, signals of the application; closing calls quit()
  // After it: shows the frame that world.step has drawn. What it shows for the first time may have to be read: until
  // all of it is there, the last picture stays, the game rests, and a sign turns.
  void present();
  std::size_t picture_bytes() const;  // what the graphics card keeps of the game's pictures
  struct Graphics;

 private:
  std::unique_ptr<Graphics> graphics_;
};

bool display_available();  // whether a window can be opened at all; keeps the way to the display open for it

// Writes this frame's picture to a PNG file as soon as it is drawn. Without a Screen it opens a hidden one.
void take_shot(const std::string& png_file);

}  // namespace rt
