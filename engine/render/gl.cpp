#include "engine/render/gl.hpp"

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/render/ahead.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/files.hpp"

namespace rt::gl {

// ---- projections: left-handed, looking along +z

Matrix4 operator*(const Matrix4& p, const Matrix& v) {
  const Vector3 columns[4] = {v.right, v.up, v.forward, v.origin};
  Matrix4 result;
  for (int c = 0; c < 4; ++c)
    for (int row = 0; row < 4; ++row)
      result.m[c * 4 + row] = p.m[row] * columns[c].x + p.m[4 + row] * columns[c].y + p.m[8 + row] * columns[c].z +
                              (c == 3 ? p.m[12 + row] : 0);
  return result;
}

Matrix4 perspective(float fov, float aspect, float near_plane, float far_plane) {
  const float t = cosine(fov / 2) / sine(fov / 2), depth = far_plane - near_plane;
  return {{t / aspect, 0, 0, 0, 0, t, 0, 0, 0, 0, (far_plane + near_plane) / depth, 1, 0, 0,
           -2 * far_plane * near_plane / depth, 0}};
}

Matrix4 parallel(float half_width, float half_height, float near_plane, float far_plane) {
  const float depth = far_plane - near_plane;
  return {{1 / half_width, 0, 0, 0, 0, 1 / half_height, 0, 0, 0, 0, 2 / depth, 0, 0, 0,
           -(far_plane + near_plane) / depth, 1}};
}

// ---- programs

namespace {
bool embedded() {  // OpenGL ES; false: desktop OpenGL 3.3
  static const bool es = std::strstr(reinterpret_cast<const char*>(glGetString(GL_VERSION)), "OpenGL ES") != nullptr;
  return es;
}

GLuint compile(GLenum kind, const char* text, const std::string& features) {
  const char* head =
      embedded() ? "#version 300 es\nprecision highp float; precision highp int; precision highp sampler2DShadow;\n"
                 : "#version 330 core\n";
  const char* parts[] = {head, features.c_str(), text};
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 3, parts, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  char message[2000];
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  throw std::runtime_error("A shader was refused: " + features + message);
}
}  // namespace

Program::Program(const char* vertex, const char* fragment, const std::string& features) : id_(glCreateProgram()) {
  const GLuint shaders[] = {compile(GL_VERTEX_SHADER, vertex, features),
                            compile(GL_FRAGMENT_SHADER, fragment, features)};
  for (GLuint shader : shaders) glAttachShader(id_, shader);
  const char* attributes[] = {"position", "normal", "uv", "color", "bone", "weight", "edge"};
  for (int i = 0; i < 7; ++i) glBindAttribLocation(id_, i, attributes[i]);
  glLinkProgram(id_);
  for (GLuint shader : shaders) glDetachShader(id_, shader), glDeleteShader(shader);
  use();
  glUniform1i((*this)["surface"], 0);
  glUniform1i((*this)["shadow"], 1);
}

GLint Program::operator[](const char* uniform) {
  const auto [found, fresh] = places_.try_emplace(uniform, -1);
  if (fresh) found->second = glGetUniformLocation(id_, uniform);
  return found->second;
}

void attribute(Attribute which, int parts, GLenum type, std::size_t stride, std::size_t offset) {
  const bool whole_numbers = type == GL_BYTE || type == GL_UNSIGNED_BYTE;
  glEnableVertexAttribArray(which);
  glVertexAttribPointer(which, parts, type, whole_numbers, GLsizei(stride), reinterpret_cast<void*>(offset));
}

// ---- pictures

GLuint Pictures::white() {
  if (white_) return white_;
  const std::uint32_t pixel = ~0u;
  glGenTextures(1, &white_);
  glBindTexture(GL_TEXTURE_2D, white_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  return white_;
}

Pictures::Pictures(const Allowance& allowance) : allowance_(allowance), reader_(std::make_unique<PictureReader>()) {}

void Pictures::upload(Entry& entry, const Texture& texture, std::span<const Texture> levels) {
  const Allowance::Making making(allowance_);
  const bool file = !texture.file.empty();
  if (!entry.id) glGenTextures(1, &entry.id);
  glBindTexture(GL_TEXTURE_2D, entry.id);
  // Otherwise the driver reserves the memory twice.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, GLint(levels.size()) - 1);
  for (GLint i = 0; const Texture& level : levels)  // glGenerateMipmap would wait for everything drawn before
    if (texture.drawn && texture.opaque)
      glTexImage2D(GL_TEXTURE_2D, i++, GL_RGB8, level.width, level.height, 0, GL_RGB, GL_UNSIGNED_BYTE, nullptr);
    else if (level.shades.empty())
      glTexImage2D(GL_TEXTURE_2D, i++, GL_RGBA8, level.width, level.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   texture.drawn ? nullptr : level.pixels.data());
    else {
      glTexImage2D(GL_TEXTURE_2D, i++, GL_R8, level.width, level.height, 0, GL_RED, GL_UNSIGNED_BYTE,
                   level.shades.data());
      for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    }
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  file             ? GL_LINEAR_MIPMAP_LINEAR
                  : texture.smooth ? GL_LINEAR
                                   : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
  const bool repeats = texture.repeats && !texture.file.starts_with("ui/");
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  if (file && anisotropic) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);
  entry.version = texture.version;
}

Pictures::Entry& Pictures::entry_of(const TexturePtr& texture) {
  Entry& entry = all_[texture.get()];
  if (entry.owner.expired() && entry.id) free(entry), entry = {};  // another texture at the same address
  entry.seen = std::max(entry.seen, now().real), entry.owner = texture;
  return entry;
}

Pictures::Entry& Pictures::find(const TexturePtr& texture, bool seen) {
  Entry& entry = entry_of(texture);
  const WantedPicture wanted{texture->file, small_window_ && !entry.looks_large};
  if (entry.id && entry.version == texture->version && entry.half <= wanted.half) return entry;
  if (texture->file.empty()) {
    Texture made = *texture;
    weigh(made.pixels);
    upload(entry, *texture, {&made, 1});
  } else if (allowance_.left()) {
    const std::optional<Levels> read = allowance_.patient() ? read_levels(wanted) : reader_->take(wanted, seen);
    if (read) upload(entry, *texture, *read), entry.half = wanted.half, entry.width = read->front().width;
  }
  return entry;
}

bool Pictures::may_be_too_small(const TexturePtr& texture) const {
  constexpr int small = 200;
  const auto known = all_.find(texture.get());
  return known != all_.end() && known->second.half && !known->second.looks_large && known->second.width <= small;
}
void Pictures::is_drawn(const TexturePtr& texture, float width) {
  Entry& entry = entry_of(texture);
  entry.looks_large |= width > 1.4f * float(entry.width);
}

void Pictures::free(Entry& entry) {
  if (entry.frame) glDeleteFramebuffers(1, &entry.frame), entry.frame = 0;
  if (entry.copied != Size()) std::swap(entry, spare_copy_);  // kept, so that the next copy needs no new memory
  if (entry.id) glDeleteTextures(1, &entry.id);
}

GLuint Pictures::screen_copy(const TexturePtr& texture, Size size) {
  Entry& entry = entry_of(texture);
  if (entry.copied == size) return entry.id;
  if (spare_copy_.copied == size) {
    std::swap(entry.id, spare_copy_.id), entry.version = texture->version;
    glDeleteTextures(1, &spare_copy_.id), spare_copy_ = {};
  } else {
    Texture solid = *texture;
    std::tie(solid.width, solid.height) = size, solid.opaque = true;
    upload(entry, solid, {&solid, 1});
  }
  entry.copied = size;
  return entry.id;
}

GLuint Pictures::get(const TexturePtr& texture) {
  if (!texture) return white();
  const GLuint id = find(texture).id;
  if (!id) allowance_.all_there = false, missing_.insert(texture);
  return id;
}

bool Pictures::has(const Texture& texture) const {
  const auto known = all_.find(&texture);
  return known != all_.end() && known->second.id && !known->second.owner.expired();
}

void Pictures::prepare() {  // only the first few, which is enough to keep the reader busy
  auto& wanted = wanted_soon();
  for (std::size_t i = 0; i < std::min<std::size_t>(wanted.size(), 4);) {
    Entry& entry = find(wanted[i], false);
    if (!entry.id) ++i;
    else {
      entry.seen = now().real + (wanted[i]->brief ? 0s : 60s);  // a search for an opponent can take that long
      wanted.erase(wanted.begin() + long(i));
    }
  }
}

GLuint Pictures::sample() {
  if (!sample_.id) {
    Texture made;
    made.file = "textures/", made.width = made.height = 2, made.pixels.resize(4);
    upload(sample_, made, std::array{made, half_of(made)});
  }
  return sample_.id;
}

bool Pictures::fetch() {
  for (auto& texture : std::exchange(missing_, {})) get(texture);
  return missing_.empty();
}

bool Pictures::makes_target(const TexturePtr& texture) {
  const bool has_room = has(*texture);
  if (has_room && all_[texture.get()].frame) return true;
  has_room ? void(target(texture)) : void(get(texture));
  return false;
}

const Pictures::Entry& Pictures::target(const TexturePtr& texture) {
  get(texture);
  Entry& entry = all_[texture.get()];
  if (entry.frame) return entry;
  glGenFramebuffers(1, &entry.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, entry.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.id, 0);
  if (!depth_.id) glGenRenderbuffers(1, &depth_.id);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_.id);
  if (depth_.width < texture->width || depth_.height < texture->height) {
    depth_.width = std::max(depth_.width, texture->width), depth_.height = std::max(depth_.height, texture->height);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, depth_.width, depth_.height);
  }
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_.id);
  return entry;
}

void Pictures::give(const TexturePtr& from, const TexturePtr& to) {
  Entry given = std::exchange(all_[from.get()], {});
  given.owner = to;
  std::swap(given, all_[to.get()]);
  free(given);
  to->opaque = from->opaque;
}

std::size_t Pictures::bytes() const {
  std::size_t all = std::size_t(depth_.width) * depth_.height * 4;
  for (auto& [texture, entry] : all_)
    if (const auto owner = entry.owner.lock(); owner && entry.id) {
      const std::size_t pixels = std::size_t(owner->width >> entry.half) * (owner->height >> entry.half);
      if (!owner->shades.empty()) all += pixels;
      else all += pixels * 4 * (owner->file.empty() ? 3 : 4) / 3;  // pictures from files have smaller levels, too
    }
  return all;
}

void Pictures::sweep(bool small_window) {
  small_window_ = small_window;
  // A picture that comes back is read again. Faces, shirts and the rest of the world stay longer, because a player may
  // come back minutes later.
  const Real last_scene = std::min(scene_began_, now().real - 1s);
  const auto long_ago = [&](const Texture& texture) {
    const bool stays = texture.file.starts_with("textures/") && !texture.brief;
    return std::max(now().real - (stays ? 200s : 20s), last_scene);
  };
  reader_->next_frame();
  for (auto known = all_.begin(); known != all_.end();) {
    Entry& entry = known->second;
    const auto owner = entry.owner.lock();
    if (owner && (owner->file.empty() || entry.seen >= long_ago(*owner))) {
      ++known;
      continue;
    }
    free(entry);
    known = all_.erase(known);
  }
  if (spare_copy_.seen < now().real - 20s) free(spare_copy_), spare_copy_ = {};
  if (!depth_.id || std::ranges::any_of(all_, [](auto& known) { return known.second.frame; })) return;
  glDeleteRenderbuffers(1, &depth_.id);
  depth_ = {};
}

Pictures::~Pictures() {
  for (auto& [texture, entry] : all_) entry.owner.reset();
  sweep(small_window_);
}

// ---- meshes

namespace {
struct MeshHead {
  char kind[4];
  std::uint32_t vertices, indices, skinned;
  float low[3], high[3];
};
constexpr std::size_t vertex_size = 28;  // position, normal, uv, colour with openness, 2 bones, 2 weights
}  // namespace

const MeshOnCard& Meshes::get(const std::string& name) {
  if (const auto known = all_.find(name); known != all_.end()) return known->second;
  static const MeshOnCard not_yet;
  if (!allowance_.left()) return allowance_.all_there = false, missing_.insert(name), not_yet;
  const Allowance::Making making(allowance_);
  MeshOnCard& mesh = all_[name];
  const auto bytes = read_whole_file(shipped("assets/meshes/" + name + ".mesh"));
  MeshHead head;
  if (!bytes || bytes->size() < sizeof head || !bytes->starts_with("MSH1"))
    return log(Level::error, "No mesh " + name), mesh;
  std::memcpy(&head, bytes->data(), sizeof head);
  const std::size_t vertices = head.vertices * vertex_size, indices = head.indices * 2ull;
  if (bytes->size() != sizeof head + vertices + indices) return log(Level::error, "Broken mesh " + name), mesh;
  glGenVertexArrays(1, &mesh.array);
  glBindVertexArray(mesh.array);
  glGenBuffers(2, mesh.buffers);
  glBindBuffer(GL_ARRAY_BUFFER, mesh.buffers[0]);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices), bytes->data() + sizeof head, GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices), bytes->data() + sizeof head + vertices, GL_STATIC_DRAW);
  attribute(position, 3, GL_FLOAT, vertex_size, 0);
  attribute(normal, 3, GL_BYTE, vertex_size, 12);
  attribute(uv, 2, GL_HALF_FLOAT, vertex_size, 16);
  attribute(color, 4, GL_UNSIGNED_BYTE, vertex_size, 20);
  attribute(weight, 2, GL_UNSIGNED_BYTE, vertex_size, 26);
  glEnableVertexAttribArray(bone);
  glVertexAttribIPointer(bone, 2, GL_UNSIGNED_BYTE, vertex_size, reinterpret_cast<void*>(24));
  mesh.indices = int(head.indices), mesh.skinned = head.skinned != 0;
  mesh.low = {head.low[0], head.low[1], head.low[2]}, mesh.high = {head.high[0], head.high[1], head.high[2]};
  return mesh;
}

const MeshOnCard& Meshes::twin(const std::string& name, const char* ending) {
  const std::string other = name + ending;
  if (const auto known = twins_.find(other); known != twins_.end()) return *known->second;
  const MeshOnCard& mesh = get(std::filesystem::exists(shipped("assets/meshes/" + other + ".mesh")) ? other : name);
  if (mesh.indices) twins_[other] = &mesh;
  return mesh;
}

bool Meshes::fetch() {
  for (auto& name : std::exchange(missing_, {})) get(name);
  return missing_.empty();
}

Meshes::~Meshes() {
  for (auto& [name, mesh] : all_)
    if (mesh.array) glDeleteVertexArrays(1, &mesh.array), glDeleteBuffers(2, mesh.buffers);
}

}  // namespace rt::gl
