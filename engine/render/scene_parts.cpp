// The parts of cameras, lights and renderers that work without a picture.
#include "engine/render/frame.hpp"
#include "engine/render/render.hpp"
#include "engine/render/roll.hpp"

namespace rt {

const char* names_of(Clear) { return "sky, color, depth, nothing"; }

// ---- renderers

void MeshRenderer::enabled() { enrol(this); }
void MeshRenderer::disabled() { strike(this); }

Material& MeshRenderer::own_material() {
  if (!own_ || material != own_) material = own_ = std::make_shared<Material>(material ? *material : Material{});
  return *material;
}

// ---- cameras

void Camera::enabled() { enrol(this), drawn_ = false; }
void Camera::disabled() { strike(this); }

float Camera::aspect() const {
  const Vector2 size = target ? Vector2{float(target->width), float(target->height)} : screen_size();
  return size.x / size.y;
}

float seen_fov(const Camera& camera) {
  const float slim = camera.target ? 1 : 9 / (16 * camera.aspect());
  return slim > 1 ? 2 * arc_tangent(slim * sine(camera.fov / 2), cosine(camera.fov / 2)) : camera.fov;
}

float seen_shift(const Camera& camera) {
  const float slim = camera.target ? 1 : std::max(9 / (16 * camera.aspect()), 1.f);
  return camera.shift / slim;
}

Matrix Camera::view() const {
  const Matrix place = node().matrix();
  const Vector3 forward = normalized(place.forward), right = normalized(cross(place.up, forward));
  return {right, cross(forward, right), forward, place.origin};
}

Vector3 Camera::world_to_screen(Vector3 world) const {
  const Vector3 seen = view().inverse().point(world);
  const float angle = seen_fov(*this) / 2;
  const float half = orthographic > 0 ? orthographic : seen.z * sine(angle) / cosine(angle);
  const float safe = std::abs(half) < 1e-6f ? 1e-6f : half;
  return {0.5f + seen.x / (2 * safe * aspect()) + aside, 0.5f + seen.y / (2 * safe) + seen_shift(*this), seen.z};
}

// ---- light

void Light::enabled() { enrol(this); }
void Light::disabled() { strike(this); }

// ---- effects

void Trail::enabled() { enrol(this); }
void Trail::disabled() { strike(this), clear(); }

void ParticleSystem::enabled() {
  enrol(this);
  if (plays_at_once) play();
}
void ParticleSystem::disabled() { strike(this), clear(); }

void ParticleSystem::play() {
  playing_ = burst_due_ = true;
  begun_ = last_ = now().game;
  owed_ = 0;
}

}  // namespace rt
