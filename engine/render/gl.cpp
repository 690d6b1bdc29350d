/*
 * Builds projection matrices and shader programs, and keeps pictures and meshes on the graphics
 * card. Both are loaded when first asked for: the lookup checks its table, then the time left in
 * the shared LoadingBudget, and then uploads. What doesn't fit marks the frame as incomplete and
 * is remembered, so that load_missing can ask again. Pictures pass through entry_of, find and
 * upload, and free_unused removes them by their owner and their last use. Apart from the matrices,
 * the code needs a current OpenGL context, even in the destructors.
 */
#include "engine/render/gl.hpp"

#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/render/preload.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/storage/files.hpp"

namespace rt::gl {

// ---- projections: left-handed, looking along +z

Matrix4 operator*(const Matrix4& p, const Matrix& v) {
  const Vector3 columns[4] = {v.right, v.up, v.forward, v.origin};
  Matrix4 result;
  // The view has no fourth row, so it counts as 0, 0, 0, 1: only the origin, column 3, takes in
  // the projection's last column.
  for (int c = 0; c < 4; ++c)
    for (int row = 0; row < 4; ++row)
      result.m[c * 4 + row] = p.m[row] * columns[c].x + p.m[4 + row] * columns[c].y + p.m[8 + row] * columns[c].z +
                              (c == 3 ? p.m[12 + row] : 0);
  return result;
}

// `fov` is the vertical angle, since only x is divided by the aspect. The fourth row copies z into
// w, and the division by w then takes the near plane to -1 and the far one to 1. With planes at 1
// and 3, z becomes 2z - 3: 1 gives -1 / 1, and 3 gives 3 / 3.
Matrix4 perspective(float fov, float aspect, float near_plane, float far_plane) {
  const float t = cosine(fov / 2) / sine(fov / 2), depth = far_plane - near_plane;
  return {{t / aspect, 0, 0, 0, 0, t, 0, 0, 0, 0, (far_plane + near_plane) / depth, 1, 0, 0,
           -2 * far_plane * near_plane / depth, 0}};
}

// Here w stays 1, so distance doesn't change the size. With planes at 0 and 10, z = 0 becomes -1
// and z = 10 becomes 1.
Matrix4 orthographic(float half_width, float half_height, float near_plane, float far_plane) {
  const float depth = far_plane - near_plane;
  return {{1 / half_width, 0, 0, 0, 0, 1 / half_height, 0, 0, 0, 0, 2 / depth, 0, 0, 0,
           -(far_plane + near_plane) / depth, 1}};
}

// ---- programs

namespace {
bool is_opengl_es() {  // OpenGL ES; false: desktop OpenGL 3.3
  // Asked once and then remembered, so a context must be current at the first call.
  static const bool es = std::strstr(reinterpret_cast<const char*>(glGetString(GL_VERSION)), "OpenGL ES") != nullptr;
  return es;
}

GLuint compile(GLenum kind, const char* text, const std::string& features) {
  // The version has to be the first line of a shader, so it goes before the features and the text.
  // OpenGL ES has no default precision for floats or shadow samplers in fragment shaders, hence
  // the extra line.
  const char* version_text =
      is_opengl_es() ? "#version 300 es\nprecision highp float; precision highp int; precision highp sampler2DShadow;\n"
                     : "#version 330 core\n";
  const char* parts[] = {version_text, features.c_str(), text};
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 3, parts, nullptr);
  glCompileShader(shader);
  GLint is_compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &is_compiled);
  if (is_compiled) return shader;
  char message[2000];
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  throw std::runtime_error("A shader was refused: " + features + message);
}
}  // namespace

Program::Program(const char* vertex, const char* fragment, const std::string& features) : id_(glCreateProgram()) {
  const GLuint shaders[] = {compile(GL_VERTEX_SHADER, vertex, features),
                            compile(GL_FRAGMENT_SHADER, fragment, features)};
  for (GLuint shader : shaders) glAttachShader(id_, shader);
  // In the order of the enum Attribute, whose values are used as locations. Binding takes effect
  // only when the program is linked, so it must come before that.
  const char* attributes[] = {"position", "normal", "uv", "color", "bone", "weight", "edge"};
  for (int i = 0; i < 7; ++i) glBindAttribLocation(id_, i, attributes[i]);
  glLinkProgram(id_);
  // The linked program keeps its own code and no longer needs the shader objects.
  for (GLuint shader : shaders) {
    glDetachShader(id_, shader);
    glDeleteShader(shader);
  }
  // glUniform1i sets values of the program in use. The surface is read from texture unit 0 and the
  // shadow from unit 1. A program without one of them has location -1, which OpenGL ignores.
  use();
  glUniform1i((*this)["surface"], 0);
  glUniform1i((*this)["shadow"], 1);
}

// The key is the pointer, not the text, so pass only literals: a buffer refilled with another name
// would get the first name's location. A result of -1 is remembered too.
GLint Program::operator[](const char* uniform) {
  const auto [found, fresh] = locations_.try_emplace(uniform, -1);
  if (fresh) found->second = glGetUniformLocation(id_, uniform);
  return found->second;
}

void set_attribute(Attribute attribute, int component_count, GLenum type, std::size_t stride, std::size_t offset) {
  // Signed bytes, as in normals, become -1 to 1. Other types keep their values. The offset counts
  // from the start of the buffer bound to GL_ARRAY_BUFFER, so the vertex array and that buffer
  // must be bound before.
  const bool is_normalized = type == GL_BYTE || type == GL_UNSIGNED_BYTE;
  glEnableVertexAttribArray(attribute);
  glVertexAttribPointer(attribute, component_count, type, is_normalized, GLsizei(stride),
                        reinterpret_cast<void*>(offset));
}

// ---- pictures

GLuint Pictures::white() {
  if (white_) return white_;
  const std::uint32_t pixel = ~0u;
  glGenTextures(1, &white_);
  glBindTexture(GL_TEXTURE_2D, white_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
  // The default filter expects smaller levels, and without them the texture would be incomplete.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  return white_;
}

Pictures::Pictures(const LoadingBudget& budget) : budget_(budget), reader_(std::make_unique<PictureReader>()) {}

// `levels` goes from the largest to the smallest, while `texture` supplies the settings. An entry
// that has an id keeps it and gets new content. The timer charges the whole call to the budget.
void Pictures::upload(Entry& entry, const Texture& texture, std::span<const Texture> levels) {
  const LoadingBudget::Timer timer(budget_);
  const bool is_from_file = !texture.file.empty();
  if (!entry.id) glGenTextures(1, &entry.id);
  glBindTexture(GL_TEXTURE_2D, entry.id);
  // Otherwise the driver reserves the memory twice.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, GLint(levels.size()) - 1);
  for (GLint i = 0; const Texture& level : levels)  // glGenerateMipmap would wait for everything drawn before
    if (texture.is_camera_target && texture.opaque)
      glTexImage2D(GL_TEXTURE_2D, i++, GL_RGB8, level.width, level.height, 0, GL_RGB, GL_UNSIGNED_BYTE, nullptr);
    else if (level.shades.empty())
      glTexImage2D(GL_TEXTURE_2D, i++, GL_RGBA8, level.width, level.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                   texture.is_camera_target ? nullptr : level.pixels.data());
    else {
      glTexImage2D(GL_TEXTURE_2D, i++, GL_R8, level.width, level.height, 0, GL_RED, GL_UNSIGNED_BYTE,
                   level.shades.data());
      // The single channel is repeated in the others, so that a shader reads a shade of 128 as
      // about 0.5 in red, green, blue and alpha alike.
      for (GLenum part : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
        glTexParameteri(GL_TEXTURE_2D, part, GL_RED);
    }
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                  is_from_file     ? GL_LINEAR_MIPMAP_LINEAR
                  : texture.smooth ? GL_LINEAR
                                   : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, texture.smooth ? GL_LINEAR : GL_NEAREST);
  // Pictures under ui/ are clamped even if they ask to repeat, so that filtering doesn't mix in
  // the opposite edge.
  const bool repeats = texture.repeats && !texture.file.starts_with("ui/");
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  if (is_from_file && anisotropic) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);
  entry.version = texture.version;
}

// Finds or creates the entry and marks it as seen. The key is a bare address, which a new texture
// can inherit from a dead one. An expired owner with an id reveals this, and the old picture is
// freed before the entry is used again.
Pictures::Entry& Pictures::entry_of(const TexturePtr& texture) {
  Entry& entry = entries_[texture.get()];
  if (entry.owner.expired() && entry.id) {
    free(entry);
    entry = {};  // another texture at the same address
  }
  // preload can set a time in the future, which must not be moved back.
  entry.last_seen = std::max(entry.last_seen, now().real);
  entry.owner = texture;
  return entry;
}

// The entry can come back without an id, or with an older picture, if the new one isn't ready.
Pictures::Entry& Pictures::find(const TexturePtr& texture, bool is_visible) {
  Entry& entry = entry_of(texture);
  const WantedPicture wanted{texture->file, small_window_ && !entry.is_drawn_large};
  // A full picture serves every wish, and a half one only the wish for half: 0 <= 1 holds, but 1
  // <= 0 doesn't, and so the file is read again.
  if (entry.id && entry.version == texture->version && entry.half <= wanted.half) return entry;
  if (texture->file.empty()) {
    // Textures without a file are uploaded at once, whatever the budget. Alpha is multiplied into
    // a copy, because doing it to the original would multiply it again at the next upload.
    Texture pixels_copy = *texture;
    premultiply_alpha(pixels_copy.pixels);
    upload(entry, *texture, {&pixels_copy, 1});
  } else if (budget_.has_time_left()) {
    // With an unlimited budget the file is read here and now. Otherwise the reader is asked, and
    // while it has nothing the entry stays as it was.
    const std::optional<MipLevels> levels =
        budget_.is_unlimited() ? read_levels(wanted) : reader_->take_levels(wanted, is_visible);
    if (levels) {
      upload(entry, *texture, *levels);
      entry.half = wanted.half;
      entry.width = levels->front().width;
    }
  }
  return entry;
}

// Looks without creating an entry or marking the picture as seen.
bool Pictures::may_be_too_small(const TexturePtr& texture) const {
  constexpr int small_width = 200;
  const auto found = entries_.find(texture.get());
  return found != entries_.end() && found->second.half && !found->second.is_drawn_large &&
         found->second.width <= small_width;
}
void Pictures::note_drawn_width(const TexturePtr& texture, float width) {
  Entry& entry = entry_of(texture);
  // Once set, the mark stays, and find then asks for the full size. A picture 100 pixels wide gets
  // it when drawn 150 wide, but not at 130.
  entry.is_drawn_large |= width > 1.4f * float(entry.width);
}

// Leaves a stale id in the entry, so the caller must reset or drop it afterwards. For a screen
// copy the swap brings the former spare here, and that one is deleted instead. When spare_copy_
// itself is passed, the swap changes nothing and its texture goes.
void Pictures::free(Entry& entry) {
  if (entry.frame) {
    glDeleteFramebuffers(1, &entry.frame);
    entry.frame = 0;
  }
  if (entry.copied_size != Size()) std::swap(entry, spare_copy_);  // kept, so that the next copy needs no new memory
  if (entry.id) glDeleteTextures(1, &entry.id);
}

GLuint Pictures::screen_copy(const TexturePtr& texture, Size size) {
  Entry& entry = entry_of(texture);
  if (entry.copied_size == size) return entry.id;
  if (spare_copy_.copied_size == size) {
    // After the swap the spare holds this entry's old texture, which is deleted; an id of 0 is
    // ignored. The version is noted so that find doesn't upload over the copy.
    std::swap(entry.id, spare_copy_.id);
    entry.version = texture->version;
    glDeleteTextures(1, &spare_copy_.id);
    spare_copy_ = {};
  } else {
    // A copy carries the screen's size into upload, and the caller's texture stays as it is.
    Texture opaque_copy = *texture;
    std::tie(opaque_copy.width, opaque_copy.height) = size;
    opaque_copy.opaque = true;
    upload(entry, opaque_copy, {&opaque_copy, 1});
  }
  entry.copied_size = size;
  return entry.id;
}

GLuint Pictures::get(const TexturePtr& texture) {
  if (!texture) return white();
  const GLuint id = find(texture).id;
  if (!id) {
    // An older picture that still has an id doesn't count as missing. The set holds the texture
    // itself, which therefore lives until load_missing.
    budget_.is_complete = false;
    missing_.insert(texture);
  }
  return id;
}

bool Pictures::has(const Texture& texture) const {
  const auto found = entries_.find(&texture);
  return found != entries_.end() && found->second.id && !found->second.owner.expired();
}

void Pictures::preload() {  // only the first few, which is enough to keep the reader busy
  auto& queue = preload_queue();
  // `i` moves only past pictures that aren't ready. A ready one is erased, and the next one slides
  // into its place.
  for (std::size_t i = 0; i < std::min<std::size_t>(queue.size(), 4);) {
    Entry& entry = find(queue[i], false);
    if (!entry.id) ++i;
    else {
      entry.last_seen =
          now().real + (queue[i]->is_short_lived ? 0s : 60s);  // a search for an opponent can take that long
      queue.erase(queue.begin() + long(i));
    }
  }
}

GLuint Pictures::sample() {
  if (!sample_.id) {
    Texture pixel;
    // Nothing is read from this path. It only makes upload choose the settings for files, with a
    // second level of half the size.
    pixel.file = "textures/";
    pixel.width = pixel.height = 2;
    pixel.pixels.resize(4);
    upload(sample_, pixel, std::array{pixel, half_of(pixel)});
  }
  return sample_.id;
}

bool Pictures::load_missing() {
  // The set is emptied first, because get puts back what still can't be loaded.
  for (auto& texture : std::exchange(missing_, {})) get(texture);
  return missing_.empty();
}

// Each call does one step at most: the first loads the picture, the next makes its framebuffer,
// and a later one returns true. This spreads the work over several frames.
bool Pictures::prepare_target(const TexturePtr& texture) {
  const bool is_loaded = has(*texture);
  if (is_loaded && entries_[texture.get()].frame) return true;
  is_loaded ? void(target(texture)) : void(get(texture));
  return false;
}

// The framebuffer is left bound only when it was made by this call, so callers can't rely on it.
const Pictures::Entry& Pictures::target(const TexturePtr& texture) {
  get(texture);
  Entry& entry = entries_[texture.get()];
  if (entry.frame) return entry;
  glGenFramebuffers(1, &entry.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, entry.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.id, 0);
  if (!depth_.id) glGenRenderbuffers(1, &depth_.id);
  glBindRenderbuffer(GL_RENDERBUFFER, depth_.id);
  // The shared depth buffer only grows, in each direction by itself: targets of 512 x 256 and 256
  // x 512 make it 512 x 512.
  if (depth_.width < texture->width || depth_.height < texture->height) {
    depth_.width = std::max(depth_.width, texture->width);
    depth_.height = std::max(depth_.height, texture->height);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, depth_.width, depth_.height);
  }
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_.id);
  return entry;
}

void Pictures::move_content(const TexturePtr& from, const TexturePtr& to) {
  // The entry changes places with that of `to`, whose old content is then freed. The owner must
  // change as well, or entry_of would discard the picture once `from` is gone.
  Entry moved = std::exchange(entries_[from.get()], {});
  moved.owner = to;
  std::swap(moved, entries_[to.get()]);
  free(moved);
  to->opaque = from->opaque;
}

std::size_t Pictures::bytes() const {
  std::size_t total = std::size_t(depth_.width) * depth_.height * 4;
  for (auto& [texture, entry] : entries_)
    if (const auto owner = entry.owner.lock(); owner && entry.id) {
      // A half picture has both sides halved: a file of 1024 x 512 counts as 512 x 256 pixels, 4
      // bytes each, and a third more for its smaller levels, 699050 bytes in all.
      const std::size_t pixels = std::size_t(owner->width >> entry.half) * (owner->height >> entry.half);
      if (!owner->shades.empty()) total += pixels;
      else total += pixels * 4 * (owner->file.empty() ? 3 : 4) / 3;  // pictures from files have smaller levels, too
    }
  return total;
}

void Pictures::free_unused(bool small_window) {
  small_window_ = small_window;
  // A picture that comes back is read again. Faces, shirts and the rest of the world stay longer, because a player may
  // come back minutes later.
  const RealTime last_scene = std::min(scene_started_at_, now().real - 1s);
  const auto oldest_use = [&](const Texture& texture) {
    const bool is_kept_longer = texture.file.starts_with("textures/") && !texture.is_short_lived;
    return std::max(now().real - (is_kept_longer ? 200s : 20s), last_scene);
  };
  reader_->next_frame();
  for (auto next = entries_.begin(); next != entries_.end();) {
    Entry& entry = next->second;
    const auto owner = entry.owner.lock();
    // A living texture without a file stays however long it is unused, because what a camera drew
    // into it can't be read again.
    if (owner && (owner->file.empty() || entry.last_seen >= oldest_use(*owner))) {
      ++next;
      continue;
    }
    free(entry);
    next = entries_.erase(next);
  }
  if (spare_copy_.last_seen < now().real - 20s) {
    free(spare_copy_);
    spare_copy_ = {};
  }
  // The depth buffer goes when no entry has a framebuffer any more.
  if (!depth_.id || std::ranges::any_of(entries_, [](auto& known) { return known.second.frame; })) return;
  glDeleteRenderbuffers(1, &depth_.id);
  depth_ = {};
}

Pictures::~Pictures() {
  // Without an owner no entry is kept, whatever its age.
  for (auto& [texture, entry] : entries_) entry.owner.reset();
  free_unused(small_window_);
}

// ---- meshes

namespace {
// Matches the first 40 bytes of a mesh file. Every field is a multiple of 4 bytes, so there is no
// padding, and the bytes can be copied straight in.
struct MeshHeader {
  char kind[4];
  std::uint32_t vertices, indices, skinned;
  float low[3], high[3];
};
constexpr std::size_t vertex_size = 28;  // position, normal, uv, colour with openness, 2 bones, 2 weights
}  // namespace

const GpuMesh& Meshes::get(const std::string& name) {
  if (const auto found = meshes_.find(name); found != meshes_.end()) return found->second;
  // Stands in for a mesh that is put off. It isn't stored under the name, so the next call tries
  // again.
  static const GpuMesh not_loaded;
  if (!budget_.has_time_left()) {
    budget_.is_complete = false;
    missing_.insert(name);
    return not_loaded;
  }
  const LoadingBudget::Timer timer(budget_);
  // Stored before the file is read, so a missing or broken file is logged once and afterwards
  // found with 0 indices.
  GpuMesh& mesh = meshes_[name];
  const auto bytes = read_whole_file(installed_path("assets/meshes/" + name + ".mesh"));
  MeshHeader header;
  if (!bytes || bytes->size() < sizeof header || !bytes->starts_with("MSH1")) {
    log(Level::error, "No mesh " + name);
    return mesh;
  }
  std::memcpy(&header, bytes->data(), sizeof header);
  // Computed in 64 bits, so that a huge count can't wrap around and pass the check. With 100
  // vertices and 300 indices the file must have 40 + 2800 + 600 = 3440 bytes.
  const std::size_t vertices = header.vertices * vertex_size, indices = header.indices * 2ull;
  if (bytes->size() != sizeof header + vertices + indices) {
    log(Level::error, "Broken mesh " + name);
    return mesh;
  }
  glGenVertexArrays(1, &mesh.array);
  // The array remembers the index buffer and the attributes bound from here on, so drawing needs
  // only the array.
  glBindVertexArray(mesh.array);
  glGenBuffers(2, mesh.buffers);
  glBindBuffer(GL_ARRAY_BUFFER, mesh.buffers[0]);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices), bytes->data() + sizeof header, GL_STATIC_DRAW);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices), bytes->data() + sizeof header + vertices, GL_STATIC_DRAW);
  set_attribute(position, 3, GL_FLOAT, vertex_size, 0);
  set_attribute(normal, 3, GL_BYTE, vertex_size, 12);
  set_attribute(uv, 2, GL_HALF_FLOAT, vertex_size, 16);
  set_attribute(color, 4, GL_UNSIGNED_BYTE, vertex_size, 20);
  set_attribute(weight, 2, GL_UNSIGNED_BYTE, vertex_size, 26);
  // Bone numbers must reach the shader as integers; set_attribute would turn them into fractions.
  glEnableVertexAttribArray(bone);
  glVertexAttribIPointer(bone, 2, GL_UNSIGNED_BYTE, vertex_size, reinterpret_cast<void*>(24));
  mesh.indices = int(header.indices);
  mesh.skinned = header.skinned != 0;
  mesh.low = {header.low[0], header.low[1], header.low[2]};
  mesh.high = {header.high[0], header.high[1], header.high[2]};
  return mesh;
}

const GpuMesh& Meshes::variant(const std::string& name, const char* suffix) {
  const std::string variant_name = name + suffix;
  if (const auto found = variants_.find(variant_name); found != variants_.end()) return *found->second;
  const GpuMesh& mesh =
      get(std::filesystem::exists(installed_path("assets/meshes/" + variant_name + ".mesh")) ? variant_name : name);
  // Remembered only when it is loaded, or not_loaded would stay in its place for good. The pointer
  // stays valid, because an unordered_map doesn't move its elements.
  if (mesh.indices) variants_[variant_name] = &mesh;
  return mesh;
}

bool Meshes::load_missing() {
  for (auto& name : std::exchange(missing_, {})) get(name);
  return missing_.empty();
}

Meshes::~Meshes() {
  for (auto& [name, mesh] : meshes_)
    if (mesh.array) {
      glDeleteVertexArrays(1, &mesh.array);
      glDeleteBuffers(2, mesh.buffers);
    }
}

}  // namespace rt::gl
