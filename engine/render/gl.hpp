// The parts of OpenGL ES that the painter needs, as objects that clean up after themselves.
#pragma once
#include <GLES3/gl3.h>

#include <array>
#include <chrono>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>

#include "engine/render/picture_reader.hpp"
#include "engine/runtime/time.hpp"

namespace rt::gl {

struct Matrix4 {
  std::array<float, 16> m{};  // by columns
};
Matrix4 operator*(const Matrix4& projection, const Matrix& view);
Matrix4 perspective(float fov, float aspect, float near_plane, float far_plane);
Matrix4 orthographic(float half_width, float half_height, float near_plane, float far_plane);

inline constexpr Matrix4 off_screen{{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 2, 2, 1}};  // outside the screen

enum Attribute { position, normal, uv, color, bone, weight, edge };
// Bytes become 0 to 1.
void set_attribute(Attribute attribute, int component_count, GLenum type, std::size_t stride, std::size_t offset);

class Program {
 public:
  Program(const char* vertex, const char* fragment, const std::string& features);
  ~Program() { glDeleteProgram(id_); }
  Program(const Program&) = delete;
  void use() const { glUseProgram(id_); }
  GLint operator[](const char* uniform);
  unsigned long view_id = 0;  // of the view whose values it holds

 private:
  GLuint id_;
  std::unordered_map<const char*, GLint> locations_;  // by the address of the literal
};

// Limits the time that a frame spends on loading what is seen for the first time. What doesn't fit is missing, and then
// the frame isn't shown to the player.
class LoadingBudget {
  using Clock = std::chrono::steady_clock;

 public:
  void begin(bool unlimited) {
    is_unlimited_ = unlimited;
    is_complete = true;
    spent_ = {};
  }
  bool is_unlimited() const { return is_unlimited_; }  // loads everything at once, however long it takes
  mutable bool is_complete = true;                     // nothing is missing
  bool has_time_left() const { return is_unlimited_ || spent_ < std::chrono::milliseconds(10); }

  // Counts only the loading. Drawing alone takes longer on a slow machine.
  class Timer {
   public:
    explicit Timer(const LoadingBudget& budget) : budget_(budget) {}
    ~Timer() { budget_.spent_ += Clock::now() - started_at_; }
    Timer(const Timer&) = delete;

   private:
    const LoadingBudget& budget_;
    const Clock::time_point started_at_ = Clock::now();
  };

 private:
  bool is_unlimited_ = true;
  mutable Clock::duration spent_{};
};

class Pictures {  // textures on the graphics card: those that the game holds and that were seen lately
 public:
  using Size = std::pair<int, int>;
  struct Entry {
    GLuint id = 0, frame = 0;  // `frame`: only if a camera draws into it
    unsigned version = 0;
    RealTime last_seen{0};
    bool half = false;  // half the file's size
    int width = 0;
    bool is_drawn_large = false;
    Size copied_size;  // size of the screen that was copied into it
    std::weak_ptr<Texture> owner;
  };
  explicit Pictures(const LoadingBudget& budget);
  ~Pictures();
  bool anisotropic = false;
  GLuint white();
  GLuint sample();                        // an invisible picture, stored like those from files
  GLuint get(const TexturePtr& texture);  // 0: not loaded yet
  bool has(const Texture& texture) const;
  void request(const TexturePtr& texture) {  // requests it in advance
    if (texture) find(texture, false);
  }
  bool load_missing();  // loads what was missing; true: it is there now
  void preload();       // in a quiet frame: loads what will be seen soon
  const Entry& target(const TexturePtr& texture);
  bool prepare_target(const TexturePtr& texture);              // true: it is one; false: this was one step towards it
  GLuint screen_copy(const TexturePtr& texture, Size screen);  // makes room for a copy of the screen, which is opaque
  void move_content(const TexturePtr& from, const TexturePtr& to);  // moves what was drawn to another texture
  // Call it once per frame. It frees what is no longer needed. In a small window pictures have half the size, and so a
  // quarter of the memory. One that is drawn large there is read again at full size.
  void free_unused(bool small_window);
  bool may_be_too_small(const TexturePtr& texture) const;
  void note_drawn_width(const TexturePtr& texture, float width);  // `width`: in pixels
  void on_scene_start() { scene_started_at_ = now().real; }
  std::size_t bytes() const;

 private:
  Entry& entry_of(const TexturePtr& texture);
  Entry& find(const TexturePtr& texture, bool is_visible = true);  // without an id: not loaded yet
  void free(Entry& entry);
  void upload(Entry& entry, const Texture& texture, std::span<const Texture> levels);
  const LoadingBudget& budget_;
  std::unique_ptr<PictureReader> reader_;
  std::unordered_map<const Texture*, Entry> entries_;
  std::set<TexturePtr> missing_;
  GLuint white_ = 0;
  Entry sample_, spare_copy_;  // `spare_copy_`: a copy of the screen that is no longer needed
  struct {
    GLuint id = 0;
    int width = 0, height = 0;
  } depth_;  // shared by all cameras that draw into textures, because they draw one after the other
  bool small_window_ = false;
  RealTime scene_started_at_{0};
};

struct GpuMesh {
  GLuint array = 0, buffers[2]{};
  int indices = 0;
  bool skinned = false;
  Vector3 low, high;
};
class Meshes {
 public:
  explicit Meshes(const LoadingBudget& budget) : budget_(budget) {}
  const GpuMesh& get(const std::string& name);  // indices == 0: there is no such file, or it isn't loaded yet
  // A mesh can have variants. NAME_mirrored.mesh is for mirrored figures, whose writing would otherwise read backwards.
  // NAME_far.mesh has fewer triangles, for where the mesh looks small. Without such a file, the mesh itself is used.
  const GpuMesh& variant(const std::string& name, const char* suffix);
  bool load_missing();
  ~Meshes();

 private:
  const LoadingBudget& budget_;
  std::unordered_map<std::string, GpuMesh> meshes_;
  std::unordered_map<std::string, const GpuMesh*> variants_;
  std::set<std::string> missing_;
};

}  // namespace rt::gl
