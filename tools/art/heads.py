"""The 80 heads, with one mesh and one texture each. Hair meshes are shared and take their colour from the head's texture."""
import math

import numpy as np
from PIL import Image

import skull
from lofts import Shape, egg, loft, rigid, tube
import lofts
from maths import TAU, X, Y, Z, smooth, turn, vec
from paint import WHITE, Canvas, dark, light, mix, rgb
from people import HAIRS, SKINS
from skeleton import warp

EYE = vec(0.0525, 1.512, 0.1225)
EYE_RADII = vec(0.0365, 0.0435, 0.0285)


# ---- texture ----------------------------------------------------------------------------------------------------


def texture(p):
    n, face = skull.SIZE, skull.SIZE * skull.FACE
    skin, hair, extra = rgb(SKINS[p["tone"]]), rgb(HAIRS[p["colour"]]), rgb(p["extra"])
    s = Canvas(n, n)
    s.box(0, 0, n, n).fill(skin)
    k, q = n / (0.151 * skull.AROUND), face / (skull.HIGH - skull.LOW)  # pixels a metre: round the head, and up
    mx, my = lambda x: n / 2 + x * k, lambda y: (skull.HIGH - y) * q
    blush = mix(skin, (0.95, 0.32, 0.25), 0.42)
    for side in (1, -1):
        s.c.save()
        s.c.translate(mx(side * 0.078), my(1.452))
        s.c.scale(0.040 * k, 0.030 * q)
        s.oval(0, 0, 1).glow(0, 0, 1, (0, (*blush, 0.75)), (1, (*blush, 0)))
        s.c.restore()
    if not p["woman"] and not p["beard"] and p["colour"] in ("black", "brown"):  # shaven this morning
        shade = mix(skin, hair, 0.35)
        s.c.save()
        s.c.translate(mx(0), my(1.385))
        s.c.scale(0.135 * k, 0.055 * q)
        s.oval(0, 0, 1).glow(0, 0, 1, (0, (*shade, 0.5)), (0.7, (*shade, 0.4)), (1, (*shade, 0)))
        s.c.restore()
    if p["paint"] == "freckles":
        for i in range(26):
            a = i * 2.399
            r = 0.030 * math.sqrt((i % 13 + 0.5) / 13)
            s.oval(mx((1 if i % 2 else -1) * 0.062 + r * math.cos(a)), my(1.462 + r * 0.6 * math.sin(a)), 0.0032 * k, 0.0030 * q).fill(
                dark(mix(skin, (0.6, 0.25, 0.1), 0.4), 0.85), 0.8
            )
    if p["paint"] == "zinc":
        for side in (1, -1):
            s.c.save()
            s.c.translate(mx(side * 0.074), my(1.462))
            s.c.rotate(side * -0.12)
            s.round(-0.026 * k, -0.008 * q, 0.052 * k, 0.016 * q, 0.008 * q).fill(WHITE, 0.95)
            s.c.restore()
    if p["paint"] == "stripes":
        for side in (1, -1):
            for row, colour in ((0, extra), (1, WHITE)):
                s.round(mx(side * 0.078) - 0.024 * k, my(1.470 - row * 0.017), 0.048 * k, 0.011 * q, 0.005 * q).fill(colour, 0.95)
    if p["paint"] == "plaster":
        s.c.save()
        s.c.translate(mx(0.080), my(1.455))
        s.c.rotate(-0.5)
        s.round(-0.030 * k, -0.009 * q, 0.060 * k, 0.018 * q, 0.008 * q).fill((0.97, 0.80, 0.62)).round(
            -0.010 * k, -0.009 * q, 0.020 * k, 0.018 * q, 2
        ).fill((0.88, 0.66, 0.47))
        s.c.restore()
    _mouth(s, p, skin, mx, my, k, q)
    image = _shaded(s.image(), p, hair)
    strip = Canvas(n, n)
    lid = dict(sad=0.40, firm=0.27).get(p["mouth"], 0)
    strip.paste(_eye(p["iris"], n // 4, mix(skin, dark(skin, 0.9), 0.5), lid, p["mouth"] == "sad"), 0, face, n / 4, n / 4)
    lash = dark(mix(skin, (0.12, 0.05, 0.04), 0.85), 0.9)
    brow = dark(hair, 0.85) if p["colour"] not in ("white", "teal", "pink", "blue") else dark(mix(hair, (0.25, 0.15, 0.1), 0.6), 0.8)
    colours = dict(
        skin=skin, lid=mix(skin, dark(skin, 0.9), 0.5), hair=hair, brow=brow, lash=lash, white=WHITE, extra=extra, extra2=light(extra, 0.5)
    )
    for i, name in enumerate(skull.PATCHES):
        strip.box(n * (0.25 + i * 0.09375), face, n * 0.09375 + 1, n / 4).fill(colours[name])
    image.paste(strip.image().crop((0, int(face), n, n)), (0, int(face)))
    return image.convert("RGB")


def mood(p, mouth):
    """The part of the face that a mood changes. "sad": corners of the mouth and lids go down. "firm": narrow eyes and pressed
    lips. "roar": the mouth is wide open."""
    usual, now = (np.array(texture(looks).convert("RGBA")) for looks in (p, {**p, "mouth": mouth}))
    now[(usual == now).all(-1)] = 0
    return Image.fromarray(now)


def laughing_eyes(tone):
    """Laughing eyes for all characters with this skin."""
    n, skin = skull.SIZE, rgb(SKINS[tone])
    s, e = Canvas(n, n), n / 4
    s.box(0, n * skull.FACE, e, e).fill(mix(skin, dark(skin, 0.9), 0.5))
    x, y = e * 0.5, n * skull.FACE + e * 0.66
    s.path((x - e * 0.30, y), (x - e * 0.18, y - e * 0.36, x + e * 0.18, y - e * 0.36, x + e * 0.30, y)).stroke(
        dark(mix(skin, (0.12, 0.05, 0.04), 0.85), 0.9), e * 0.10
    )
    return s.image()


def _mouth(s, p, skin, mx, my, k, q):
    y, w = my(1.418), 0.045 * k
    line, x = dark(mix(skin, (0.4, 0.08, 0.05), 0.65), 0.8), mx(0)
    lips = mix(skin, (0.80, 0.16, 0.22), 0.55) if p["woman"] else line
    if p["mouth"] == "sad":
        s.path(
            (x - w * 0.82, y + 0.015 * q), (x - w * 0.45, y - 0.008 * q, x + w * 0.45, y - 0.008 * q, x + w * 0.82, y + 0.015 * q)
        ).stroke(lips, 0.0068 * k)
        s.path((x - w * 0.3, y + 0.019 * q), (x - w * 0.1, y + 0.014 * q, x + w * 0.1, y + 0.014 * q, x + w * 0.3, y + 0.019 * q)).stroke(
            dark(skin, 0.74), 0.0042 * k
        )
        return
    if p["mouth"] == "firm":
        s.path((x - w * 0.72, y + 0.009 * q), (x - w * 0.4, y + 0.002 * q, x + w * 0.4, y + 0.002 * q, x + w * 0.72, y + 0.009 * q)).stroke(
            lips, 0.0088 * k
        )
        s.path((x - w * 0.3, y + 0.021 * q), (x - w * 0.1, y + 0.025 * q, x + w * 0.1, y + 0.025 * q, x + w * 0.3, y + 0.021 * q)).stroke(
            dark(skin, 0.78), 0.0036 * k
        )
        return
    if p["mouth"] == "roar":
        top, low, w = my(1.438), my(1.362), (0.046 if p["beard"] not in ("", "sides") else 0.060) * k
        shape = (
            (x - w, top - 0.004 * q),
            (x - w * 0.5, top + 0.004 * q, x + w * 0.5, top + 0.004 * q, x + w, top - 0.004 * q),
            (x + w * 0.95, low + 0.012 * q, x - w * 0.95, low + 0.012 * q, x - w, top - 0.004 * q),
            "close",
        )
        s.path(*shape).fill((0.36, 0.06, 0.08))
        s.path(*shape).inside()
        s.oval(x, low + 0.004 * q, w * 0.62, 0.026 * q).fill((0.95, 0.40, 0.40))
        s.box(x - w, top - 0.01 * q, 2 * w, 0.026 * q).fill(WHITE)
        s.outside()
        s.path(*shape).stroke(lips, (0.0075 if p["woman"] else 0.005) * k)
        return
    if p["mouth"] == "smirk":
        s.path((x - w * 0.75, y - 0.002 * q), (x - w * 0.2, y + 0.012 * q, x + w * 0.5, y + 0.010 * q, x + w, y - 0.012 * q)).stroke(
            lips, 0.0055 * k
        )
        s.path(
            (x + w * 0.92, y - 0.018 * q), (x + w * 1.10, y - 0.014 * q, x + w * 1.10, y - 0.010 * q, x + w * 1.04, y - 0.004 * q)
        ).stroke(dark(skin, 0.78), 0.003 * k)
        return
    d = dict(grin=0.025, smile=0.017, teeth=0.021)[p["mouth"]] * q
    shape = (
        (x - w, y - d * 0.35),
        (x - w * 0.5, y + d * 0.12, x + w * 0.5, y + d * 0.12, x + w, y - d * 0.35),
        (x + w * 0.65, y + d * 1.9, x - w * 0.65, y + d * 1.9, x - w, y - d * 0.35),
        "close",
    )
    s.path(*shape).fill((0.42, 0.10, 0.11))
    s.path(*shape).inside()
    s.box(x - w, y - d, 2 * w, d * (2.6 if p["mouth"] == "teeth" else 1.32)).fill(WHITE)
    if p["mouth"] == "teeth":
        s.path((x - w, y + d * 0.42), (x + w, y + d * 0.42)).stroke((0.62, 0.62, 0.68), 0.0022 * k)
    else:
        s.oval(x, y + d * 1.75, w * 0.55, d * 0.8).fill((0.92, 0.38, 0.38))
    s.outside()
    s.path(*shape).stroke(lips, (0.0065 if p["woman"] else 0.0042) * k)
    s.path(
        (x - w * 0.35, y + d * 1.9 + 0.008 * q),
        (x - w * 0.15, y + d * 1.9 + 0.011 * q, x + w * 0.15, y + d * 1.9 + 0.011 * q, x + w * 0.35, y + d * 1.9 + 0.008 * q),
    ).stroke(dark(skin, 0.80), 0.0036 * k, 0.7)


def _shaded(image, p, hair):
    """Paints hair line and beard below their meshes: an edge of triangles alone would look torn."""
    a = np.asarray(image.convert("RGB")).astype(float)
    face = int(skull.SIZE * skull.FACE)
    u, v = np.meshgrid((np.arange(skull.SIZE) + 0.5) / skull.SIZE, (np.arange(face) + 0.5) / face)
    angle, t = np.pi / 2 + (u - 0.5) * -skull.AROUND, 1 - v
    layers = [
        (skull.HAIR[p["hair"]], rgb(p["extra"]) if p["hair"] in ("turban", "scarf") else hair),
        (skull.beard(p["beard"]) if p["beard"] else None, dark(hair, 0.95)),
    ]
    for thickness, colour in layers:
        if thickness:
            cover = smooth(-0.0065, -0.001, thickness(angle, t))[..., None]
            a[:face] = a[:face] * (1 - cover) + np.array(dark(colour, 0.9)) * 255 * cover
    return Image.fromarray(a.round().astype(np.uint8))


def _eye(iris, n, skin, lid=0, wet=False):
    s, e = Canvas(n, n), rgb(iris)
    s.box(0, 0, n, n).fill(WHITE)
    x, y = n / 2, n * 0.51
    s.oval(x, y, n * 0.315).fill(dark(e, 0.45)).oval(x, y, n * 0.285).grade(
        0, y - n * 0.25, 0, y + n * 0.25, (0, dark(e, 0.65)), (1, light(e, 0.28))
    )
    s.oval(x, y, n * 0.165).fill((0.05, 0.03, 0.04)).oval(x + n * 0.10, y - n * 0.11, n * 0.070).fill(WHITE).oval(
        x - n * 0.09, y + n * 0.11, n * 0.035
    ).fill(WHITE, 0.85)
    s.box(0, 0, n, n).grade(0, n * 0.1, 0, n * 0.45, (0, (0.25, 0.2, 0.35, 0.45)), (1, (0.25, 0.2, 0.35, 0)))
    if lid:  # how far it hangs
        s.box(0, 0, n, n * lid).fill(skin).box(0, n * (lid - 0.015), n, n * 0.035).fill(dark(skin, 0.45))
    if wet:
        s.oval(x, n * 0.86, n * 0.30, n * 0.055).fill((0.75, 0.92, 1), 0.9)
    return s.image()


# ---- meshes -----------------------------------------------------------------------------------------------------


def _layer(s, thickness, t, sides, wide=1.0):
    """A copy of the skull pushed out; where it is thin it sinks under the skin."""
    v, angle = skull.outline(t), np.linspace(0, TAU, sides + 1)
    thick = np.clip(np.stack([thickness(angle, h) for h in t]), -0.012, None)
    thick -= 0.022 * smooth(-0.009, -0.0115, thick) * smooth(0.60, 0.40, t)[:, None]  # jaws can be narrower than the skull
    c = np.stack([0 * t, skull.height(t), v[:, 2]], 1)
    c[:, 1] += smooth(0.55, 1, t) * np.median(thick, 1)
    outwards = 1 - 0.8 * smooth(0.80, 1, t)  # near the crown the hair grows upwards instead
    loft(s, c, X, Z, v[:, 0], v[:, 1], sides, 2.15, crisp=True, swell=lambda a, k: 1 + thick[k] * outwards[k] / max(v[k, 0], 0.02))


def _steps(menu, match):
    if lofts.detail < lofts.MATCH:
        return round(match * 0.62)
    return match if lofts.detail < 1 else round(menu * (1.6 if lofts.detail > 1 else 1))


def head(p):
    s = Shape().on(rigid("Head"), "head")
    t = np.array([0, 0.03, 0.09, 0.16, 0.24, 0.33, 0.42, 0.51, 0.60, 0.69, 0.78, 0.86, 0.925, 0.97, 1])
    if lofts.detail < 1:
        t = t[[0, 2, 4, 6, 8, 10, 12, 14]]
    if lofts.detail < lofts.MATCH:
        t = t[[0, 2, 3, 5, 6, 7]]
    v = skull.outline(t)
    sides = _steps(20, 14)
    # The seam is at the back, where both edges of the texture end.
    loft(s, np.stack([0 * t, skull.height(t), v[:, 2]], 1), -Z, X, v[:, 1], v[:, 0], sides, 2.15, caps="a", crisp=True)
    angle = np.tile(1.5 * np.pi + np.linspace(1e-4, TAU - 1e-4, sides + 1), len(t))
    u, w = skull.unwrapped(angle, np.repeat(t, sides + 1))
    s.parts[-1][2][: len(u)] = np.stack([u, w], 1)
    s.parts[-1][2][len(u) :] = 0.5, skull.FACE - 0.005
    y = np.array([1.235, 1.28, 1.33, 1.37])
    s.on(lofts.chain("Spine2", ("Neck", vec(0, 1.26, 0), Y, 0.02), ("Head", vec(0, 1.335, 0), Y, 0.03)), "").paint(skull.patch("skin"))
    loft(s, np.stack([0 * y, y, [-0.012, -0.010, -0.006, -0.004]], 1), X, Z, [0.070, 0.066, 0.066, 0.066], [0.066, 0.064, 0.066, 0.066], 10)
    s.on(rigid("Head"), "head")
    for side in (1, -1):
        egg(s, (side * 0.150, 1.515, -0.012), (0.018, 0.040, 0.028), 8, 6, turn(Y, -side * 25))
    egg(s, (0, 1.476, 0.151), (0.0250 * p["nose"], 0.0245, 0.027 * (0.6 + 0.4 * p["nose"])), 10, 7, turn(X, -12))
    _eyes(s, p)
    if p["beard"]:
        _layer(
            s.paint(skull.patch("brow" if p["colour"] == "white" else "hair"), (0.93, 0.93, 0.93)),
            skull.beard(p["beard"]),
            np.linspace(0, 0.5, _steps(12, 8)),
            _steps(26, 18),
        )
        s.paint(colour=WHITE)
    for part in s.parts:  # the jaw belongs to the person; the crown doesn't, for hats must fit
        if part[5] == "head":
            h = (part[0][:, 1] - skull.LOW) / (skull.HIGH - skull.LOW)
            part[0][:, 0] *= 1 + (p["jaw"] - 1) * smooth(0.50, 0.05, h)
    if p["specs"] and (lofts.detail >= lofts.MATCH or p["specs"] == "shades"):
        _specs(s, p["specs"])
    if p["woman"] and p["hair"] not in ("scarf", "bob", "long"):  # earrings
        for side in (1, -1):
            egg(s.paint(skull.patch("extra")), (side * 0.160, 1.462, -0.005), (0.010, 0.012, 0.010), 6, 4)
    return s.mesh(warp)


def _eyes(s, p):
    radii = EYE_RADII * ((1.06, 1.08, 1) if p["woman"] else (1, 1, 1))
    for side in (1, -1):
        c = EYE * (side, 1, 1)
        s.paint(skull.patch("white"))
        points = egg(s, c, radii, 12, 8, turn(Y, side * 9))
        t = s.parts[-1][2]  # the eye's texture is projected from the front; both eyes look the same way
        t[:, 0] = 0.125 + (points[:, 0] - c[0] + side * 0.003) / (2.1 * radii[0]) * -0.25
        t[:, 1] = 0.875 - (points[:, 1] - c[1]) / (2.1 * radii[1]) * 0.25
        t[:, 0], t[:, 1] = t[:, 0].clip(0.004, 0.246), t[:, 1].clip(0.754, 0.996)
        # upper lid: a tilted cap whose edge arches
        axes, a, k = turn(Y, side * 9) @ turn(X, -24), np.linspace(0.20, 1, 5) * np.pi / 2, 1.12
        lid = c + Z * 0.0015 + np.outer(np.sin(a) * radii[1] * k, axes[:, 1])
        r0, r1 = np.cos(a) * radii[0] * k + 0.0005, np.cos(a) * radii[2] * k + 0.0005
        loft(s.paint(skull.patch("lid")), lid, axes[:, 0], axes[:, 2], r0, r1, 14)
        if lofts.detail >= 1:
            b = np.radians(np.linspace(5, 175, 9))
            edge = [lid[0] + axes[:, 0] * np.cos(x) * r0[0] + axes[:, 2] * np.sin(x) * r1[0] for x in b]
            tube(s.paint(skull.patch("lash")), edge, 0.0050 if p["woman"] else 0.0030, 5)
            if p["woman"]:
                corner = edge[0] if side > 0 else edge[-1]
                tube(s, [corner, corner + vec(side * 0.010, 0.008, -0.003)], [0.0045, 0.001], 5)
        x = np.array([0.020, 0.036, 0.055, 0.074, 0.092])
        y = EYE[1] + 0.056 + np.array([-0.003, 0.004, 0.008, 0.004, -0.008]) + p["lift"] * np.array([0.006, 0.004, 0, -0.002, -0.004])
        v = skull.outline((y - skull.LOW) / (skull.HIGH - skull.LOW))
        z = v[:, 2] + v[:, 1] * (1 - (x / v[:, 0]) ** 2.15) ** (1 / 2.15)
        tube(
            s.paint(skull.patch("brow")),
            np.stack([side * x, y, z + 0.001], 1),
            np.array([0.0055, 0.0082, 0.0085, 0.007, 0.003]) * p["brows"],
            6,
        )


def specs(p):
    """Only the glasses: in a portrait they take no light from the cheeks."""
    s = Shape().on(rigid("Head"), "head")
    _specs(s, p["specs"])
    return s.mesh(warp)


def _specs(s, kind):
    s.paint(skull.patch("lash"), (0.6, 0.6, 0.7) if kind == "round" else WHITE)
    for side in (1, -1):
        a = np.linspace(0, TAU, 17 if lofts.detail >= 1 else 9)
        square = (np.abs(np.cos(a)) ** 4 + np.abs(np.sin(a)) ** 4) ** -0.25 if kind != "round" else 1
        x, y = np.cos(a) * 0.045 * square, np.sin(a) * 0.038 * square
        ring = np.stack([side * 0.0545 + x, 1.512 + y, 0.168 - np.abs(x + 0.0545) * 0.22], 1)
        tube(s, ring, 0.0046 if kind == "round" else 0.0062, 5 if lofts.detail >= 1 else 3, caps="", crisp=True)
        if kind == "shades":
            middle = ring.mean(0) + Z * 0.004
            s.add(np.vstack([ring, middle]), [(len(ring), i, i + 1) for i in range(len(ring) - 1)], c=(0.35, 0.35, 0.5))
        tube(s, [(side * 0.098, 1.52, 0.145), (side * 0.156, 1.525, 0.02)], 0.0046, 4, caps="")
    tube(s, [(-0.014, 1.520, 0.168), (0, 1.524, 0.170), (0.014, 1.520, 0.168)], 0.0046, 4, caps="")


def hair(style, band="", hat=False):
    """With a hat on, everything above its rim is gone."""
    s = Shape().on(rigid("Head"), "head")
    cloth = style in ("turban", "scarf")
    s.paint(skull.patch("extra" if cloth else "hair"))
    thickness = skull.HAIR[style]
    if thickness:
        shown = (lambda a, t: np.where(t > 0.70, -0.012, np.minimum(thickness(a, t), 0.017))) if hat else thickness
        _layer(s, shown, np.linspace(0, 1, _steps(16, 11)), _steps(26, 18))
    if style == "ponytail":
        tube(
            s,
            [(0, 1.58, -0.165), (0, 1.595, -0.215), (0, 1.54, -0.25), (0, 1.44, -0.245), (0, 1.36, -0.225)],
            [0.026, 0.042, 0.048, 0.038, 0.008],
            9,
        )
        egg(s.paint(skull.patch("extra")), (0, 1.585, -0.172), (0.032, 0.032, 0.022), 10, 6)
    if style == "braids":
        for side in (1, -1):
            s.paint(skull.patch("hair"))
            if lofts.detail >= 1:
                for i in range(5):
                    egg(s, (side * (0.135 + 0.006 * i), 1.40 - 0.052 * i, -0.055), (0.026, 0.032, 0.026), 8, 5)
            else:  # in one piece
                y = np.linspace(1.43, 1.17, 7)
                way = np.stack([side * (0.135 + 0.115 * (1.40 - y)), y, np.full(7, -0.055)], 1)
                tube(s, way, [0.018, 0.028, 0.019, 0.028, 0.019, 0.026, 0.012], 5, caps="", crisp=lofts.detail >= lofts.MATCH)
            egg(s.paint(skull.patch("extra")), (side * 0.160, 1.165, -0.055), (0.016, 0.014, 0.016), 6, 4)
    if style == "topknot" and not hat:
        egg(s, (0, 1.755, -0.045), (0.058, 0.050, 0.058), 10, 7)
        tube(s.paint(skull.patch("extra")), [(0, 1.705, -0.04), (0, 1.722, -0.042)], 0.036, 10)
    if band and not hat:
        t = np.array([0.665, 0.67, 0.745, 0.75])
        v, g = skull.outline(t), np.array([0, 0.026, 0.027, 0])
        loft(
            s.paint(skull.patch("extra")),
            np.stack([0 * t, skull.height(t) + 0.004, v[:, 2]], 1),
            X,
            Z,
            v[:, 0] + g,
            v[:, 1] + g,
            _steps(20, 12),
            2.15,
            crisp=True,
        )
    if not s.parts:  # a bald head still needs a mesh that can be shown
        s.add([(0, 1.5, 0), (0.002, 1.5, 0), (0, 1.502, 0)], [(0, 1, 2)])  # deep inside the head
    return s
