// The parts of cameras, lights and renderers that work without a picture.
#include "engine/render/frame.hpp"
#include "engine/render/instances.hpp"
#include "engine/render/render.hpp"

namespace rt {

const char* names_of(Clear) { return "sky, color, depth, nothing"; }

// ---- renderers

void MeshRenderer::enabled() { register_instance(this); }
void MeshRenderer::disabled() { unregister_instance(this); }

// Copies the material at the first call, and again if another one has been assigned since, so that
// changes don't reach other renderers that share it.
Material& MeshRenderer::own_material() {
  if (!own_copy_ || material != own_copy_)
    material = own_copy_ = std::make_shared<Material>(material ? *material : Material{});
  return *material;
}

// ---- cameras

void Camera::enabled() {
  register_instance(this);
  drawn_ = false;
}
void Camera::disabled() { unregister_instance(this); }

float Camera::aspect() const {
  const Vector2 size = target ? Vector2{float(target->width), float(target->height)} : screen_size();
  return size.x / size.y;
}

// On screens narrower than 9:16 the vertical angle grows, so that the width seen stays the same.
// An aspect of 0.45 gives 0.5625 / 0.45 = 1.25, by which the tangent of half the angle is
// multiplied. Cameras with a target keep their own angle.
float screen_fov(const Camera& camera) {
  const float narrow_factor = camera.target ? 1 : 9 / (16 * camera.aspect());
  return narrow_factor > 1 ? 2 * arc_tangent(narrow_factor * sine(camera.fov / 2), cosine(camera.fov / 2)) : camera.fov;
}

float screen_shift(const Camera& camera) {
  const float narrow_factor = camera.target ? 1 : std::max(9 / (16 * camera.aspect()), 1.f);
  return camera.shift / narrow_factor;
}

// Rebuilds the axes at right angles and with length 1, so the node's scale has no effect. The
// result leads from the camera to the world, hence the inverse in world_to_screen.
Matrix Camera::view() const {
  const Matrix transform = node().matrix();
  const Vector3 forward = normalized(transform.forward), right = normalized(cross(transform.up, forward));
  return {right, cross(forward, right), forward, transform.origin};
}

Vector3 Camera::world_to_screen(Vector3 world) const {
  const Vector3 in_view = view().inverse().point(world);
  const float angle = screen_fov(*this) / 2;
  const float half = orthographic > 0 ? orthographic : in_view.z * sine(angle) / cosine(angle);
  // A point level with the camera would otherwise divide by zero. With orthographic 5, a height of
  // 2.5 in view gives 0.5 + 2.5 / 10 = 0.75, before the shift.
  const float non_zero_half = std::abs(half) < 1e-6f ? 1e-6f : half;
  return {0.5f + in_view.x / (2 * non_zero_half * aspect()) + aside,
          0.5f + in_view.y / (2 * non_zero_half) + screen_shift(*this), in_view.z};
}

// ---- light

void Light::enabled() { register_instance(this); }
void Light::disabled() { unregister_instance(this); }

// ---- effects

void Trail::enabled() { register_instance(this); }
void Trail::disabled() {
  unregister_instance(this);
  clear();
}

void ParticleSystem::enabled() {
  register_instance(this);
  if (plays_at_once) play();
}
void ParticleSystem::disabled() {
  unregister_instance(this);
  clear();
}

void ParticleSystem::play() {
  playing_ = burst_due_ = true;
  // Both times start now, so time from before this call doesn't count.
  started_at_ = last_time_ = now().game;
  particles_due_ = 0;
}

}  // namespace rt
