"""Draws the models in the game's light, for contact sheets, portraits and occlusion. Right-handed."""
import moderngl
import numpy as np
from PIL import Image

from maths import unit, vec

ctx = moderngl.create_context(standalone=True, backend="egl")

VERTEX = """#version 330
in vec3 p; in vec3 n; in vec2 t; in vec4 c; uniform mat4 view; uniform mat4 from_sun;
out vec3 P; out vec3 N; out vec2 T; out vec4 C; out vec4 L;
void main() { P = p; N = n; T = t; C = c; L = from_sun * vec4(p, 1); gl_Position = view * vec4(p, 1); }"""

FRAGMENT = """#version 330
in vec3 P; in vec3 N; in vec2 T; in vec4 C; in vec4 L; out vec4 o;
uniform sampler2D picture; uniform sampler2DShadow shade; uniform vec3 eye, sun, sunlight, sky, ground, haze;
uniform float gloss, metal, unlit, thickness; uniform vec4 tint;
float lit() {
  vec3 q = L.xyz / L.w * .5 + .5;
  if (q.z > 1. || any(lessThan(q.xy, vec2(0))) || any(greaterThan(q.xy, vec2(1)))) return 1.;
  float s = 0.; vec2 px = 1. / vec2(textureSize(shade, 0));
  float a = fract(sin(dot(gl_FragCoord.xy, vec2(12.98, 78.2))) * 43758.5) * 6.28;
  for (int i = 0; i < 12; i++) {
    float r = sqrt((float(i) + .5) / 12.) * 2.6, th = a + float(i) * 2.4;
    s += texture(shade, vec3(q.xy + px * r * vec2(cos(th), sin(th)), q.z - .0012));
  }
  return s / 12.;
}
void main() {
  vec4 x = texture(picture, T) * tint;
  if (unlit > 1.5) { o = vec4(x.rgb * C.rgb, x.a); return; }
  if (x.a < .35) discard;
  if (unlit > .5) { o = vec4(x.rgb * C.rgb, 1); return; }
  vec3 base = pow(x.rgb, vec3(2.2)) * pow(C.rgb, vec3(2.2));
  float open = C.a, shadow = lit();
  vec3 n = normalize(N), v = normalize(eye - P);
  float facing = dot(n, sun), diffuse = clamp((facing + .25) / 1.25, 0., 1.) * shadow;
  vec3 around = mix(ground, sky, n.y * .5 + .5) * open;
  float rim = pow(1. - clamp(dot(n, v), 0., 1.), 3.), spark = pow(max(dot(n, normalize(v + sun)), 0.), mix(8., 120., gloss)) * gloss * 1.2 * shadow;
  vec3 c = base * (around + sunlight * diffuse * mix(.75, 1., open)) + sky * rim * .22 * open * (.5 + n.y * .5) * step(.001, gloss) + sunlight * spark * .35;
  if (metal > .01) {  // a made-up room: dark floor, bright top, one soft box, one strip
    vec3 r = reflect(-v, n), e = mix(vec3(.22, .16, .16), vec3(.95, .97, 1.05), smoothstep(-.35, .75, r.y));
    e += 1.5 * smoothstep(.10, .0, max(abs(r.x + .42) - .24, abs(r.y - .42) - .30)) + .9 * smoothstep(.06, .0, max(abs(r.x - .72) - .07, abs(r.y - .1) - .55));
    c = mix(c, base * e * mix(.45, 1., open) * 1.35 + pow(1. - max(dot(n, v), 0.), 4.) * .5, metal);
  }
  c = mix(c, haze, 1. - exp(-length(eye - P) * thickness));
  c *= 1.32; c = c * (1. + c / 5.3) / (1. + c * .72);
  c = mix(vec3(dot(c, vec3(.3, .59, .11))), c, 1.16);
  o = vec4(pow(max(c, 0.), vec3(1. / 2.2)), 1);
}"""

DEPTH_VERTEX = """#version 330
in vec3 p; in vec2 t; uniform mat4 view; out vec2 T; void main() { T = t; gl_Position = view * vec4(p, 1); }"""
DEPTH_FRAGMENT = """#version 330
in vec2 T; uniform sampler2D picture; void main() { if (texture(picture, T).a < .35) discard; }"""

_shader = ctx.program(vertex_shader=VERTEX, fragment_shader=FRAGMENT)
_depth = ctx.program(vertex_shader=DEPTH_VERTEX, fragment_shader=DEPTH_FRAGMENT)
_blank = Image.new("RGBA", (4, 4), (255, 255, 255, 255))
_textures = {}

DAY = dict(
    sun=(0.42, 0.66, 0.72),
    sunlight=(1.30, 1.16, 0.95),
    sky=(0.58, 0.67, 0.84),
    ground=(0.36, 0.37, 0.31),
    haze=(0.6, 0.78, 0.95),
    thickness=0.0,
)
STUDIO = dict(
    sun=(-0.45, 0.55, 0.75), sunlight=(1.28, 1.14, 0.96), sky=(0.66, 0.74, 0.92), ground=(0.48, 0.42, 0.40), haze=(0, 0, 0), thickness=0.0
)


def _texture(image):
    image = image or _blank
    if id(image) not in _textures:
        if len(_textures) > 60:
            for old, _ in _textures.values():
                old.release()
            _textures.clear()
        t = ctx.texture(image.size, 4, image.convert("RGBA").tobytes())
        t.build_mipmaps()
        t.filter, t.anisotropy = (moderngl.LINEAR_MIPMAP_LINEAR, moderngl.LINEAR), 8
        _textures[id(image)] = t, image
    return _textures[id(image)][0]


def item(mesh, image=None, gloss=0.08, metal=0.0, mode="lit", shadow=True, tint=(1, 1, 1, 1)):
    return dict(mesh=mesh, image=image, gloss=gloss, metal=metal, mode=mode, shadow=shadow, tint=tint)


def look(eye, at):
    eye, f = np.array(eye, float), unit(np.array(at, float) - eye)
    s = unit(np.cross(f, (0, 1, 0) if abs(f[1]) < 0.99 else (1, 0, 0)))
    m = np.eye(4)
    m[:3, :3] = s, np.cross(s, f), -f
    m[:3, 3] = -m[:3, :3] @ eye
    return m


def perspective(fov, aspect, near=0.1, far=500):
    t = 1 / np.tan(np.radians(fov) / 2)
    return np.array(
        [[t / aspect, 0, 0, 0], [0, t, 0, 0], [0, 0, (far + near) / (near - far), 2 * far * near / (near - far)], [0, 0, -1, 0]]
    )


def flat(r, near, far):
    return np.array([[1 / r, 0, 0, 0], [0, 1 / r, 0, 0], [0, 0, -2 / (far - near), -(far + near) / (far - near)], [0, 0, 0, 1]])


def _bytes(m):
    return np.ascontiguousarray(np.asarray(m).T, dtype="f4").tobytes()


def draw(items, eye, at, fov, size, light=DAY, around=(0, 0.9, 0), reach=1.6, finer=2, back=(0, 0, 0, 0), near=0.1):
    """`around` and `reach`: the area of the shadows. `near`: nothing is closer; from far away, only a large value keeps thin
    layers apart."""
    w, h = size[0] * finer, size[1] * finer
    sun = unit(light["sun"])
    view, from_sun = perspective(fov, w / h, near) @ look(eye, at), flat(reach, 0.1, reach * 8 + 20) @ look(
        np.array(around) + sun * (reach * 4 + 5), around
    )
    buffers = []
    for x in items:
        m = x["mesh"]
        data = np.concatenate([m.p, m.n, m.t, m.c], 1).astype("f4")
        buffers.append((x, ctx.buffer(data.tobytes()), ctx.buffer(np.ascontiguousarray(m.i, "i4").tobytes())))
    ctx.enable(moderngl.DEPTH_TEST | moderngl.CULL_FACE)
    ctx.disable(moderngl.BLEND)
    shade = ctx.depth_texture((2048, 2048))
    shade.compare_func = "<="
    shade_frame = ctx.framebuffer(depth_attachment=shade)
    shade_frame.use()
    shade_frame.clear(depth=1.0)
    _depth["view"].write(_bytes(from_sun))
    for x, vertices, faces in buffers:
        if x["shadow"] and x["mode"] in ("lit", "cut"):
            _texture(x["image"]).use(0)
            ctx.vertex_array(_depth, [(vertices, "3f 12x 2f 16x", "p", "t")], faces).render()
    colour, depth = ctx.renderbuffer((w, h), 4, samples=4), ctx.depth_renderbuffer((w, h), samples=4)
    frame = ctx.framebuffer([colour], depth)
    frame.use()
    frame.clear(*back)
    shade.use(1)
    _shader["shade"], _shader["picture"] = 1, 0
    _shader["view"].write(_bytes(view))
    _shader["from_sun"].write(_bytes(from_sun))
    _shader["eye"].value, _shader["sun"].value = tuple(map(float, eye)), tuple(sun)
    for k in ("sunlight", "sky", "ground", "haze", "thickness"):
        _shader[k].value = light[k]
    for x, vertices, faces in sorted(buffers, key=lambda b: b[0]["mode"] in ("blend", "add")):
        _texture(x["image"]).use(0)
        mode = x["mode"]
        _shader["gloss"].value, _shader["metal"].value, _shader["tint"].value = x["gloss"], x["metal"], x["tint"]
        _shader["unlit"].value = dict(lit=0.0, cut=0.0, unlit=1.0, blend=2.0, add=2.0)[mode]
        if mode in ("blend", "add"):
            ctx.enable(moderngl.BLEND)
            ctx.blend_func = (moderngl.SRC_ALPHA, moderngl.ONE if mode == "add" else moderngl.ONE_MINUS_SRC_ALPHA)
        ctx.vertex_array(_shader, [(vertices, "3f 3f 2f 4f", "p", "n", "t", "c")], faces).render()
    ctx.disable(moderngl.BLEND)
    out = ctx.framebuffer([ctx.renderbuffer((w, h), 4)])
    ctx.copy_framebuffer(out, frame)
    image = Image.frombytes("RGBA", (w, h), out.read(components=4)).transpose(Image.FLIP_TOP_BOTTOM).resize(size, Image.LANCZOS)
    for x in (shade, shade_frame, colour, depth, frame, out, *(b for _, v, f in buffers for b in (v, f))):
        x.release()
    return image


def shade_hollows(meshes, onto=None, rays=64, size=384, least=0.38):
    """Fills the fourth colour of `onto` (all meshes, if none are named) with how open each place is."""
    onto = onto or meshes
    p, faces, base = np.concatenate([m.p for m in meshes]), [], 0
    for m in meshes:
        faces.append(m.i + base)
        base += len(m.p)
    middle, r = (p.max(0) + p.min(0)) / 2, np.linalg.norm(p.max(0) - p.min(0)) / 2 * 1.02
    vertices = ctx.buffer(np.concatenate([p, np.zeros((len(p), 2))], 1).astype("f4").tobytes())
    buffer = ctx.buffer(np.ascontiguousarray(np.concatenate(faces), "i4").tobytes())
    _texture(None).use(0)
    depth = ctx.depth_texture((size, size))
    depth.compare_func = ""
    frame = ctx.framebuffer(depth_attachment=depth)
    array = ctx.vertex_array(_depth, [(vertices, "3f 2f", "p", "t")], buffer)
    ctx.enable(moderngl.DEPTH_TEST)
    ctx.disable(moderngl.CULL_FACE)
    at, n = np.concatenate([m.p for m in onto]), np.concatenate([m.n for m in onto])
    total, seen = np.zeros(len(at)), np.zeros(len(at))
    for k in range(rays):
        y, turn = 1 - 2 * (k + 0.5) / rays, k * 2.399963
        d = vec(np.sqrt(1 - y * y) * np.cos(turn), y, np.sqrt(1 - y * y) * np.sin(turn))
        m = flat(r, 0.01, 4 * r) @ look(middle + d * 2 * r, middle)
        frame.use()
        frame.clear(depth=1.0)
        _depth["view"].write(_bytes(m))
        array.render()
        map_ = np.frombuffer(depth.read(), "f4").reshape(size, size)
        q = (at + n * 0.006) @ m[:3, :3].T + m[:3, 3]
        x, y = (((q[:, k] * 0.5 + 0.5) * size).astype(int).clip(0, size - 1) for k in (0, 1))
        share = np.clip(n @ d, 0, None)
        total += share
        seen += share * (q[:, 2] * 0.5 + 0.5 <= map_[y, x] + 0.002)
    for b in (depth, frame, vertices, buffer, array):
        b.release()
    open_ = least + (1 - least) * np.clip(seen / np.maximum(total, 1e-6) * 1.15, 0, 1) ** 0.8
    base = 0
    for m in onto:
        m.c[:, 3] = open_[base : base + len(m.p)]
        base += len(m.p)
