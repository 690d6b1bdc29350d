#include "engine/runtime/math.hpp"

namespace rt {

namespace {
// The sine of an angle up to a quarter turn, in radians: a Taylor series, exact to a float's last bits.
double quarter_sine(double x) {
  double s = x * x;
  return x *
         (1 + s * (-1.0 / 6 + s * (1.0 / 120 +
                                   s * (-1.0 / 5040 + s * (1.0 / 362880 + s * (-1.0 / 39916800 + s / 6227020800.0))))));
}
constexpr double radians_per_degree = 3.14159265358979323846 / 180;
float wrap_degrees(float degrees) {  // wraps into 0 to 360
  degrees -= 360 * std::floor(degrees / 360);
  return degrees >= 360 ? 0 : degrees;
}
}  // namespace

float sine(float degrees) {
  double d = degrees;
  d -= 360 * std::floor(d / 360 + 0.5);  // -180 to 180
  if (d > 90) d = 180 - d;
  if (d < -90) d = -180 - d;
  return float(quarter_sine(d * radians_per_degree));
}
float cosine(float degrees) { return sine(degrees + 90); }

float arc_tangent(float y, float x) {
  if (x == 0 && y == 0) return 0;
  double a = std::abs(double(y)), b = std::abs(double(x));
  bool steep = a > b;
  double t = steep ? b / a : a / b;
  // Halving the angle twice makes a short series converge fast.
  t = t / (1 + std::sqrt(1 + t * t));
  t = t / (1 + std::sqrt(1 + t * t));
  double s = t * t, series = 0;
  for (int n = 15; n >= 1; n -= 2) series = 1.0 / n - s * series;
  double degrees = 4 * t * series / radians_per_degree;
  if (steep) degrees = 90 - degrees;
  if (x < 0) degrees = 180 - degrees;
  return float(y < 0 ? -degrees : degrees);
}
float arc_cosine(float c) {
  c = std::fmin(1.f, std::fmax(-1.f, c));
  return arc_tangent(std::sqrt((1 - c) * (1 + c)), c);
}

Vector3 Quaternion::euler() const {
  float sine_of_pitch = 2 * (w * x - y * z);
  if (std::abs(sine_of_pitch) > 0.99999f)  // straight up or down: all rotation counts as yaw
    return {sine_of_pitch > 0 ? 90.f : 270.f, wrap_degrees(2 * arc_tangent(y, w)), 0};
  float pitch = arc_tangent(sine_of_pitch, std::sqrt(std::fmax(0.f, 1 - sine_of_pitch * sine_of_pitch)));
  return {wrap_degrees(pitch), wrap_degrees(arc_tangent(2 * (w * y + x * z), 1 - 2 * (x * x + y * y))),
          wrap_degrees(arc_tangent(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)))};
}
Quaternion Quaternion::around(Vector3 axis, float degrees) {
  axis = normalized(axis) * sine(degrees / 2);
  return {axis.x, axis.y, axis.z, cosine(degrees / 2)};
}
Quaternion Quaternion::from_euler(Vector3 d) {
  return around({0, 1, 0}, d.y) * around({1, 0, 0}, d.x) * around({0, 0, 1}, d.z);
}
Quaternion Quaternion::look_rotation(Vector3 direction, Vector3 up) {
  Vector3 f = normalized(direction);
  if (f == Vector3{}) return {};
  Vector3 r = normalized(cross(up, f));
  if (r == Vector3{}) r = normalized(cross(std::abs(f.z) < 0.9f ? Vector3{0, 0, 1} : Vector3{1, 0, 0}, f));
  Vector3 u = cross(f, r);
  float trace = r.x + u.y + f.z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
  }
  if (r.x > u.y && r.x > f.z) {
    float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    return {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    return {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
  return {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
}

Quaternion slerp(const Quaternion& a, const Quaternion& b, float fraction) {
  float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w, sign = cosine < 0 ? -1.f : 1.f;
  float angle = arc_cosine(std::fmin(1.f, cosine * sign)), from_weight = 1 - fraction, to_weight = fraction;
  if (angle > 0.1f) {
    from_weight = sine(from_weight * angle) / sine(angle);
    to_weight = sine(fraction * angle) / sine(angle);
  }
  to_weight *= sign;
  Quaternion q{a.x * from_weight + b.x * to_weight, a.y * from_weight + b.y * to_weight,
               a.z * from_weight + b.z * to_weight, a.w * from_weight + b.w * to_weight};
  float l = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  return l > 0 ? Quaternion{q.x / l, q.y / l, q.z / l, q.w / l} : a;
}

Matrix Matrix::inverse() const {
  Vector3 a = cross(up, forward), b = cross(forward, right), c = cross(right, up);
  float determinant = dot(right, a);
  if (determinant == 0) return {{}, {}, {}, {}};  // scaled to zero, so there is no inverse
  a = a / determinant;
  b = b / determinant;
  c = c / determinant;
  Matrix inverted{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
  inverted.origin = -inverted.direction(origin);
  return inverted;
}
Matrix Placement::matrix() const {
  return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
          position};
}

}  // namespace rt
