// Cameras draw in the order of their depth, each over what is there.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/texture.hpp"
#include "engine/runtime/scene.hpp"

namespace rt {

Vector2 screen_size();   // pixels; 1080 x 1920 while there is no window
void cover_the_world();  // in this frame the interface hides all that cameras with a depth below 1 see: they rest
bool world_is_covered();

// A copy of what the player sees, before this frame is drawn. It is a camera_texture; its lowest row comes first.
// False: nobody looks.
bool keep_what_is_seen(const TexturePtr& into);

enum class Clear { sky, color, depth, nothing };  // depth: what was drawn before stays, and lies behind
const char* names_of(Clear);

struct Camera : Component {
  float fov = 60;          // degrees, from top to bottom; a screen slimmer than 9:16 keeps that width and shows more
  float shift = 0;         // moves the picture up by so many of those heights; nothing is turned, as in a view camera
  float aside = 0;         // and to the right by so many of its widths
  float orthographic = 0;  // half its height in metres; 0: perspective
  float depth = 0;
  Clear clear = Clear::sky;
  Color background{0.1f, 0.3f, 0.6f, 1};
  float near_plane = 0.1f, far_plane = 500;
  int layers = -1;     // a bit a layer
  TexturePtr target;   // none: the screen
  bool still = false;  // draws once after each call of `redraw`: for portraits
  void redraw() { drawn_ = false; }

  float aspect() const;
  Matrix view() const;  // to the world. A mirrored parent mirrors where the camera is and looks, never its picture
  // The screen reads 0 to 1 from its lower left corner; z is the distance along the view, negative behind the camera.
  Vector3 world_to_screen(Vector3 world) const;

  void enabled() override;
  void disabled() override;
  SCENE_CLASS(Camera)

 private:
  friend struct Gathering;
  bool drawn_ = false;
};

}  // namespace rt
