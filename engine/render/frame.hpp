// The content of one picture: plain lists, filled from the world by gather() and read by the painter.
#pragma once
#include <array>

#include "engine/render/camera.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/render/light.hpp"
#include "engine/render/material.hpp"

namespace rt {

constexpr int bone_count = 29;  // rows of data/tables/skeleton.tsv
using Bones = std::array<Matrix, bone_count>;

struct CameraView {
  Matrix transform;
  float fov, orthographic, aspect, near_plane, far_plane, depth;
  Clear clear;
  Color background;
  int layers;
  TexturePtr target;
  float shift = 0, aside = 0;  // relative to the height and width of the whole picture
};

// The vertical angle of the whole picture. Camera::fov is for 9:16; a narrower screen shows the same width, and more
// above and below.
float screen_fov(const Camera& camera);
float screen_shift(const Camera& camera);

struct DrawItem {
  std::string mesh;
  MaterialPtr material;
  Matrix transform;
  int bones = -1;  // index in Frame::bones; -1: rigid
  int layer = 0;
  float min_height = 0, behind = 0, opacity = 1;
  bool casts_shadow = false, receives_shadow = false;
};

struct QuadVertex {
  Vector3 position;
  float u, v;
  std::uint32_t color;
};

// Trails and particles face the camera, so they are laid out for each view.
struct Ribbon {
  std::vector<std::pair<Vector3, float>> points;  // with their age, 0 to 1
  float width;
  Color head, tail;
  MaterialPtr material;
};
struct Spark {
  Vector3 position, along;
  float size, angle;
  Color color;
  int material;
  float max_relative_size;  // relative to the distance
  float height_factor;      // height relative to the width
  bool of_picture;
};

struct Frame {
  std::vector<CameraView> views;
  std::vector<DrawItem> items;
  std::vector<Bones> bones;
  std::vector<Ribbon> ribbons;
  std::vector<Spark> sparks;
  std::vector<MaterialPtr> spark_materials;
  Daylight light;
  Vector3 to_sun;
  float sun_strength = 1;
  bool shadows = false;
  float shadow_distance = 70;
  InterfaceList interface_list;
};

void gather(Frame& frame);  // moves effects by the time since the last call
void move_effects();        // for frames that aren't drawn, so that later ones show whole trails

}  // namespace rt
