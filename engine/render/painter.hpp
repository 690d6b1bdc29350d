// Turns a Frame into a picture with OpenGL ES 3.0. There is one for each graphics context.
#pragma once
#include <memory>

#include "engine/render/frame.hpp"

namespace rt {

class Painter {
 public:
  explicit Painter(bool software);  // software rendering: cheaper shadows, no anisotropic filter
  ~Painter();
  // `must_be_complete`: waits until everything is loaded. Otherwise, false means that something isn't loaded yet, and
  // that the picture mustn't be shown. Then `load_missing` goes on loading, and returns true when another try is worth
  // it.
  bool paint(const Frame& frame, int width, int height, bool must_be_complete);
  bool load_missing();
  std::size_t picture_bytes() const;  // on the graphics card
  void on_scene_start();              // what the last scene showed is freed soon, unless this one shows it, too
  Texture read_screen(int width, int height);  // before the frame is presented
  void copy_screen(const TexturePtr& into);    // the same, into a texture; its lowest row comes first
  void reserve_copy(const TexturePtr& into);   // for a later `copy_screen`
  void move_content(const TexturePtr& from, const TexturePtr& to);  // moves such a copy to another texture
  // Of the unseen interface in the frame that was just painted.
  Texture paint_unseen_interface(Vector2 from, Vector2 to, int width, int height);

  struct Parts;

 private:
  std::unique_ptr<Parts> parts_;
};

}  // namespace rt
