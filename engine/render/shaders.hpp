// The renderer's programs, compiled in the variants that are used. `features` become #defines.
#pragma once

namespace rt::shaders {

// Light like a sunny afternoon in a cartoon. The sun reaches a little around every edge, the sky fills the shadows, and
// edges against the light glow. A final curve keeps white clothes from burning out.
constexpr const char* world_vertex = R"(
in vec3 position; in vec3 normal; in vec2 uv; in vec4 color; in uvec2 bone; in vec2 weight;
uniform mat4 to_screen, to_shadow;
uniform vec4 place[3], bones[87];
uniform vec2 picture_offset;
uniform vec3 eye; uniform float haze_density;
out vec2 at; out vec4 paint; out vec3 spot; out vec3 facing; out float clearness;
#ifdef SHADOWED
out vec3 shadow_at;
#endif
uniform vec4 tint;
#ifdef MATTE
uniform vec3 to_sun, sun, sky, ground; out vec3 shade, shine;
#endif
vec3 apply(vec4 x, vec4 y, vec4 z, vec4 v) { return vec3(dot(x, v), dot(y, v), dot(z, v)); }
void main() {
  vec4 p = vec4(position, 1.0), n = vec4(normal, 0.0);
#ifdef SKINNED
  int i = int(bone.x) * 3, j = int(bone.y) * 3;
  vec4 x = bones[i] * weight.x + bones[j] * weight.y;
  vec4 y = bones[i + 1] * weight.x + bones[j + 1] * weight.y;
  vec4 z = bones[i + 2] * weight.x + bones[j + 2] * weight.y;
  p.xyz = apply(x, y, z, p);
  n.xyz = apply(x, y, z, n);
#endif
  spot = apply(place[0], place[1], place[2], p);
  facing = apply(place[0], place[1], place[2], n);
  at = uv + picture_offset;
#ifdef PLAIN
  paint = vec4(tint.rgb * color.rgb * tint.a, tint.a);
#else
  paint = color;
#endif
  clearness = exp2(-haze_density * distance(eye, spot));
#ifdef MATTE  // grass, walls and crowds fill the screen, so their light is computed for corners, not for pixels
  vec3 m = normalize(facing);
  shade = mix(ground, sky, m.y * 0.5 + 0.5) * color.a * tint.rgb;
  shine = sun * clamp((dot(m, to_sun) + 0.25) / 1.25, 0.0, 1.0) * mix(0.75, 1.0, color.a) * tint.rgb;
#endif
  gl_Position = to_screen * vec4(spot, 1.0);
#ifdef SHADOWED
  vec4 s = to_shadow * vec4(spot, 1.0);
  shadow_at = s.xyz * 0.5 + 0.5;
#endif
})";

// Lights a pixel in linear colours: to_light undoes the screen's curve by a cubic, and
// to_screen_color brings it back after haze, tone curve and extra saturation. CUT divides
// premultiplied colours by alpha after discarding what is below 0.4. With MATTE the light comes
// from the corners, and `bright` only carries the shadow. Otherwise a surface sideways to the sun
// (dot 0) still gets 0.25 / 1.25 = 0.2; darkness begins at -0.25. SMOOTH averages four shadow
// lookups 0.0007 to each side, about 0.7 texels of a 1024 map. Beyond 0.495 from the map's middle
// nothing is shadowed.
constexpr const char* world_fragment = R"(
in vec2 at; in vec4 paint; in vec3 spot; in vec3 facing; in float clearness;
#ifdef SHADOWED
in vec3 shadow_at; uniform sampler2DShadow shadow;
#endif
#ifdef MATTE
in vec3 shade, shine;
#endif
uniform sampler2D surface;
uniform vec4 tint;
uniform vec3 eye, to_sun, sun, sky, ground, haze;
uniform float gloss, metal;
out vec4 result;

vec3 to_light(vec3 c) { return c * (c * (c * 0.3053 + 0.6822) + 0.0125); }
vec3 to_screen_color(vec3 c) {
  vec3 a = sqrt(c);
  return max(1.4213 * a - 0.1348 * sqrt(a) - 0.2952 * c, 0.0);
}
void main() {
#ifdef DEPTH
#ifdef CUT
  if (texture(surface, at).a < 0.4) discard;
#endif
  result = vec4(1.0);
#else
  vec4 skin = texture(surface, at);
#ifdef CUT
  if (skin.a < 0.4) discard;
  skin.rgb /= skin.a;
#endif
#ifdef PLAIN
  result = skin * paint;
#else
  vec3 own = to_light(skin.rgb * paint.rgb);
#ifdef MATTE
  float bright = 1.0;
#else
  own *= tint.rgb;
  float open = paint.a;
  vec3 n = normalize(facing);
  float bright = clamp((dot(n, to_sun) + 0.25) / 1.25, 0.0, 1.0);
#endif
#ifdef SOFT
  vec3 c = own * (0.55 + 0.45 * open) * (0.80 + 0.45 * bright);
#else
#ifdef SHADOWED
  vec2 inside = abs(shadow_at.xy - 0.5);
  if (max(inside.x, inside.y) < 0.495) {
#ifdef SMOOTH
    float lit = 0.0;
    for (int i = 0; i < 4; ++i) lit += texture(shadow, vec3(shadow_at.xy + (vec2(i & 1, i >> 1) - 0.5) * 0.0014, shadow_at.z - SHADOW_BIAS));
    bright *= lit * 0.25;
#else
    bright *= texture(shadow, vec3(shadow_at.xy, shadow_at.z - SHADOW_BIAS));
#endif
  }
#endif
#ifdef MATTE
  vec3 c = own * (shade + shine * bright);
#else
  vec3 around = mix(ground, sky, n.y * 0.5 + 0.5) * open;
  vec3 c = own * (around + sun * bright * mix(0.75, 1.0, open));
  vec3 v = normalize(eye - spot);
  float edge = 1.0 - clamp(dot(n, v), 0.0, 1.0);
  c += sky * edge * edge * edge * 0.22 * open * (0.5 + n.y * 0.5);
#endif
#ifdef GLOSSY
  vec3 h = normalize(v + to_sun);
  c += sun * pow(max(dot(n, h), 0.0), mix(8.0, 120.0, gloss)) * gloss * 0.42 * bright;
  if (metal > 0.0) {  // reflects an invented room: a bright ceiling, one large soft lamp, one strip
    vec3 r = reflect(-v, n);
    vec3 room = mix(vec3(0.22, 0.16, 0.16), vec3(0.95, 0.97, 1.05), smoothstep(-0.35, 0.75, r.y));
    room += 1.5 * smoothstep(0.10, 0.0, max(abs(r.x + 0.42) - 0.24, abs(r.y - 0.42) - 0.30));
    room += 0.9 * smoothstep(0.06, 0.0, max(abs(r.x - 0.72) - 0.07, abs(r.y - 0.1) - 0.55));
    c = mix(c, own * room * mix(0.45, 1.0, open) * 1.35 + edge * edge * edge * edge * 0.5, metal);
  }
#endif
#endif
  c = mix(haze, c, clearness);
  c = c * (1.1 + c * 0.2283) / (1.0 + c * 0.792);
  c = max(mix(vec3(dot(c, vec3(0.3, 0.59, 0.11))), c, 1.16), 0.0);
  result = vec4(to_screen_color(c), 1.0);
#ifdef CLEAR
  result = vec4(result.rgb * tint.a * skin.a, tint.a * skin.a);
#endif
#endif
#endif
})";

// For trails, particles and the interface. Most of it is plain pictures, so their program does nothing else.
constexpr const char* flat_vertex = R"(
in vec3 position; in vec2 uv; in vec4 color; in float edge;
uniform mat4 to_screen; uniform vec4 tint;
out vec2 at; out vec4 paint; out float from;
void main() {
  vec4 c = color * tint;
  at = uv, paint = vec4(c.rgb * c.a, c.a), from = edge;
  gl_Position = to_screen * vec4(position, 1.0);
})";

// Colours are premultiplied by alpha, so fading multiplies all four channels alike. With SHAPES, a
// `from` above 0 is the distance value where a letter's edge lies: alpha is compared with it, and
// the result replaces the picture's colour, so `paint` alone colours the letter. The soft band
// follows fwidth, which keeps edges about equally sharp at different sizes. A `from` of 0 leaves
// the picture as it is. `fades` holds the lower limit and its slope, then the upper limit and its
// slope, in pixels from the bottom: with 100 and 0.1, height 105 shows half. Slopes of 0 would
// hide everything.
constexpr const char* flat_fragment = R"(
in vec2 at; in vec4 paint; in float from;
uniform sampler2D surface; uniform float grey; uniform vec4 fades;
out vec4 result;
void main() {
  vec4 skin = texture(surface, at);
#ifdef SHAPES  // letters, whose picture holds distances, silhouettes, and pictures without their colours
  float soft = clamp(fwidth(skin.a) * 0.7, 0.004, 0.25);
  if (from > 0.0) skin = vec4(smoothstep(from - soft, from + soft, skin.a));
#endif
  result = skin * paint;
#ifdef SHAPES
  result.rgb = mix(result.rgb, vec3(dot(result.rgb, vec3(0.3, 0.59, 0.11))), grey);
  vec2 inside = clamp(vec2(gl_FragCoord.y - fades.x, fades.z - gl_FragCoord.y) * fades.yw, 0.0, 1.0);
  result *= inside.x * inside.y;
#endif
})";

// Blurs along one direction; `reach` is the step between samples in picture coordinates. Nine
// samples are weighted like a bell curve. The weights add up to 0.227 + 2 * 0.3863 = 0.9996, so
// brightness stays the same; whoever changes one must balance the others. With a `reach` of 1/256
// sideways on a picture 256 wide, samples lie up to four texels to the left and right. Blurring
// both ways takes a second pass over the result of the first, with 18 reads instead of 81. Alpha
// is ignored and written as 1.
constexpr const char* blur_fragment = R"(
in vec2 at; in vec4 paint; in float from;
uniform sampler2D surface; uniform vec2 reach;
out vec4 result;
void main() {
  vec3 sum = texture(surface, at).rgb * 0.227;
  float part[4] = float[4](0.1945, 0.1216, 0.054, 0.0162);
  for (int i = 0; i < 4; ++i) {
    vec2 away = reach * (float(i) + 1.0);
    sum += (texture(surface, at + away).rgb + texture(surface, at - away).rgb) * part[i];
  }
  result = vec4(sum, 1.0);
})";

}  // namespace rt::shaders
