// The few things that the painter needs of OpenGL ES, as objects that clean up.
#pragma once
#include <GLES3/gl3.h>

#include <array>
#include <string>
#include <unordered_map>

#include "engine/render/texture.hpp"

namespace rt::gl {

struct Matrix4 {
  std::array<float, 16> m{};
};  // by columns
Matrix4 operator*(const Matrix4& projection, const Matrix& view);
Matrix4 perspective(float fov, float aspect, float near_plane, float far_plane);
Matrix4 parallel(float half_width, float half_height, float near_plane, float far_plane);

enum Attribute { position, normal, uv, color, bone, weight, edge };

class Program {
 public:
  Program(const char* vertex, const char* fragment, const std::string& features);
  ~Program() { glDeleteProgram(id_); }
  Program(const Program&) = delete;
  void use() const { glUseProgram(id_); }
  GLint operator[](const char* uniform);
  unsigned long stamp = 0;  // of the view whose values it holds

 private:
  GLuint id_;
  std::unordered_map<const char*, GLint> places_;  // by the literal's address
};

struct Pictures {  // textures on the graphics card, kept as long as the game holds them
  struct Entry {
    GLuint id = 0, frame = 0, depth = 0;  // the last two: if a camera draws into it
    unsigned version = 0;
    std::weak_ptr<Texture> owner;
  };
  bool anisotropic = false;
  GLuint white();
  GLuint get(const TexturePtr& texture);
  const Entry& target(const TexturePtr& texture);
  void sweep();  // frees those that nobody holds any more
  ~Pictures();

 private:
  void upload(Entry& entry, Texture& texture);
  std::unordered_map<const Texture*, Entry> all_;
  GLuint white_ = 0;
};

struct MeshOnCard {
  GLuint array = 0, buffers[2]{};
  int indices = 0;
  bool skinned = false;
  Vector3 low, high;
};
class Meshes {
 public:
  const MeshOnCard& get(const std::string& name);  // indices == 0: there is no such file
  // A mesh can come with twins: NAME_mirrored.mesh is drawn on mirrored figures, whose writing would else read
  // backwards, NAME_far.mesh, with fewer triangles, where it looks small. Without such a file it is the mesh itself.
  const MeshOnCard& twin(const std::string& name, const char* ending);
  ~Meshes();

 private:
  std::unordered_map<std::string, MeshOnCard> all_;
  std::unordered_map<std::string, const MeshOnCard*> twins_;
};

}  // namespace rt::gl
