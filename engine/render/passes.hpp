// The passes that make up a picture: the world, its effects, and the interface. Only for the painter. Each pass sets
// its own state and relies on nothing that the last one has set.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <span>

#include "engine/render/frame.hpp"
#include "engine/render/gl.hpp"

namespace rt::gl {

void set_states(bool depth_test, bool depth_write, bool culls, bool blends);
void set_blend(Blend mode);

struct RenderContext {  // what all passes use
  explicit RenderContext(bool software);
  const bool software;
  LoadingBudget budget;
  Pictures pictures{budget};
  Meshes meshes{budget};
  Program flat, shapes;  // for quads and the interface
  Program& program(const InterfaceCommand& c) { return c.shape || c.grey > 0 || c.has_fades() ? shapes : flat; }
  const Frame* frame = nullptr;
  int width = 0, height = 0;  // of the picture
};

struct Eye {  // a view, prepared for drawing
  Matrix4 to_screen;
  Vector3 position, right, up;
  bool flipped = false;  // pictures for textures are upside down, so that their first row is the top one
  int layers = -1;
  unsigned long stamp = 0;
  float pixels = 0;       // that a metre takes at a metre's distance
  float half_height = 0;  // of the picture, in metres at a metre's distance
  bool is_visible(Vector3 center, float radius) const;
};

class EffectsPass {  // trails and particles, as quads that face the eye
 public:
  explicit EffectsPass(RenderContext& context);
  void draw(const Eye& eye);
  bool warm_up();     // tries out the next kind of picture that the interface shows; false: all are done
  void bind() const;  // binds the array and buffer of quads

 private:
  void begin(Program& program, const Matrix4& to_screen);
  void add(Vector3 a, Vector3 b, Vector3 c, Vector3 d, std::uint32_t first, std::uint32_t second);
  void flush(const Material& material);
  void draw(Program& program, GLuint surface, Color color, Blend mode);
  void draw_trails(const Eye& eye);
  void draw_particles(const Eye& eye);
  RenderContext& context_;
  GLuint array_ = 0, buffer_ = 0;
  std::vector<QuadVertex> quads_;
  std::size_t warmed_up_effects_ = 0;
  std::set<int> shown_, warmed_up_;  // by kind of picture
};

class WorldPass {  // everything that has a mesh
 public:
  WorldPass(RenderContext& context, EffectsPass& effects);
  void find_visible_items();  // once per frame, before everything else
  Eye eye_of(const CameraView& view, bool flipped, int height);
  void for_each_texture(const Eye& eye, const std::function<void(const TexturePtr&)>& call) const;
  void draw_shadows(const Eye& eye);
  // `fraction`: how much of what the eye sees is drawn.
  void draw(const CameraView& view, const Eye& eye, bool shadows, float fraction = 1);
  void prepare();  // in a quiet frame: prepares one more program that a match will need

 private:
  struct VisibleItem {  // an item, with what is needed to skip or sort it
    const DrawItem* item;
    const GpuMesh *mesh, *far;  // `far`: with fewer triangles, for shadows and where it looks small
    Vector3 center;
    float radius;
  };
  static bool is_in(const VisibleItem& visible, const Eye& eye);
  static Matrix transform_for(const VisibleItem& visible, const Eye& eye);
  const GpuMesh& far_variant(const DrawItem& item);
  Program& program(int features);
  enum class DrawMode { normal, blended, see_through, to_texture };
  struct WarmUp {
    int features;
    DrawMode mode = DrawMode::normal;
    bool is_untextured = false;  // without a picture
  };
  void warm_up(const WarmUp& variant);
  void begin_view(Program& p, const Eye& eye);
  int features_of(const DrawItem& item, const GpuMesh& mesh, bool depth, bool shadows) const;
  void use(Program& p, const Material& material, GLuint surface, float opacity);
  void use(Program& p, const Bones& bones);
  void draw(const std::vector<VisibleItem>& items, const Eye& eye, bool depth, bool shadows);
  static void mark_surface(const std::function<void()>& draw);
  void draw_surface(std::span<const VisibleItem> remaining, const Eye& eye, bool shadows);
  void clear(const CameraView& view) const;

  RenderContext& context_;
  EffectsPass& effects_;
  std::map<int, Program> programs_;  // by features
  std::size_t warmed_up_ = 0;
  bool compiler_released_ = false;
  std::vector<VisibleItem> visible_items_;
  unsigned long last_view_id_ = 0;
  Eye sun_eye_;
  GLuint shadow_map_ = 0, shadow_frame_ = 0;
};

class InterfacePass {
 public:
  InterfacePass(RenderContext& context, const EffectsPass& quads);
  void set_visible_area(Vector2 from, Vector2 size);  // the part of the canvas that fills the picture
  void upload();
  void draw(const InterfaceCommand& command, const Eye* eye);     // `eye`: for elements in the world
  std::vector<const InterfaceCommand*> visible_commands() const;  // from back to front
  void copy_screen(const TexturePtr& into);                       // copies what was drawn so far
  float width_of_picture(const InterfaceCommand& command) const;  // as drawn, in pixels
  // False: it shows what a camera sees, but is still beyond the edge of the screen. So the camera needn't draw yet.
  bool is_on_screen(const InterfaceCommand& command) const;
  // Whether it fills the whole screen with an opaque picture.
  bool covers_screen(const InterfaceCommand& command) const;

 private:
  void clip(const float (&edges)[4]) const;
  void set_fades(Program& program, const InterfaceCommand& command) const;
  void make_blur();
  void blur_screen();
  RenderContext& context_;
  const EffectsPass& quads_;
  Vector2 from_, size_;
  GLuint array_ = 0, buffers_[2]{};
  std::unique_ptr<Program> blur_;
  GLuint blur_pictures_[3]{}, blur_frames_[2]{};  // the last one holds the original screen
};

}  // namespace rt::gl
