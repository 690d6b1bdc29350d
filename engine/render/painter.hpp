// Turns a Frame into a picture with OpenGL ES 3.0. One for each graphics context.
#pragma once
#include <memory>

#include "engine/render/frame.hpp"

namespace rt {

class Painter {
 public:
  explicit Painter(bool software);  // software rendering: cheaper shadows, no anisotropic filter
  ~Painter();
  // Patient: the picture is whole, however long it takes. Else false says that something isn't read yet, and that
  // nobody should see this picture; `fetch` goes on reading, and tells when another try is worth it.
  bool paint(const Frame& frame, int width, int height, bool patient);
  bool fetch();
  std::size_t picture_bytes() const;           // on the graphics card
  void scene_begins();                         // what the last one showed goes soon, if this one doesn't show it too
  Texture read_screen(int width, int height);  // before the frame is presented
  void keep(const TexturePtr& into);           // likewise; its lowest row comes first
  void make_room(const TexturePtr& into);      // for what will be kept there
  void give(const TexturePtr& from, const TexturePtr& to);  // what is in a kept one
  // Of the unseen interface of the frame just painted.
  Texture picture(Vector2 from, Vector2 to, int width, int height);

  struct Parts;

 private:
  std::unique_ptr<Parts> parts_;
};

}  // namespace rt
