// Cameras draw in the order of their depth, each over the previous ones.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/texture.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

Vector2 screen_size();      // in pixels; 1080 x 1920 without a window
void mark_world_covered();  // for this frame: the interface hides all that cameras below depth 1 see, so they don't
                            // draw
bool is_world_covered();

// Copies what the player sees into a camera_texture, before this frame is drawn. Its lowest row comes first. False:
// nobody is looking.
bool capture_screen(const TexturePtr& into);

enum class Clear { sky, color, depth, nothing };  // depth: keeps the picture so far, behind what this camera draws
const char* names_of(Clear);

struct Camera : Component {
  float fov = 60;   // vertical, in degrees; a screen narrower than 9:16 keeps that width and shows more above and below
  float shift = 0;  // moves the picture up by this part of its height, without turning the camera
  float aside = 0;  // moves it to the right, by this part of its width
  float orthographic = 0;  // half its height in metres; 0: perspective
  float depth = 0;
  Clear clear = Clear::sky;
  Color background{0.1f, 0.3f, 0.6f, 1};
  float near_plane = 0.1f, far_plane = 500;
  int layers = -1;     // one bit per layer
  TexturePtr target;   // none: the screen
  bool still = false;  // draws only once after each `redraw`, for portraits
  void redraw() { drawn_ = false; }

  float aspect() const;
  // From the camera to the world; a mirrored parent mirrors its place and direction, never its picture.
  Matrix view() const;
  // Positions on the screen go from 0 to 1, from its lower left corner. z is the distance along the view, negative
  // behind the camera.
  Vector3 world_to_screen(Vector3 world) const;

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Camera)

 private:
  friend struct FrameBuilder;
  bool drawn_ = false;
};

}  // namespace rt
