"""The 80 heads: one mesh and one texture each; hair comes in shared meshes that take their colour from the same texture."""
import math

import numpy as np
from PIL import Image

import skull
from lofts import Shape, egg, loft, rigid, tube
import lofts
from maths import TAU, X, Y, Z, curve, smooth, turn, vec
from paint import BLACK, WHITE, Canvas, dark, light, mix, rgb
from people import HAIRS, SKINS
from skeleton import warp

EYE = vec(.0525, 1.512, .1225)
EYE_RADII = vec(.0365, .0435, .0285)


# ---- texture ----------------------------------------------------------------------------------------------------

def texture(p):
    n, face = skull.SIZE, skull.SIZE * skull.FACE
    skin, hair, extra = rgb(SKINS[p["tone"]]), rgb(HAIRS[p["colour"]]), rgb(p["extra"])
    s = Canvas(n, n)
    s.box(0, 0, n, n).fill(skin)
    k, q = n / (.151 * skull.AROUND), face / (skull.HIGH - skull.LOW)  # pixels a metre: round the head, and up
    mx, my = lambda x: n / 2 + x * k, lambda y: (skull.HIGH - y) * q
    blush = mix(skin, (.95, .32, .25), .42)
    for side in (1, -1):
        s.c.save()
        s.c.translate(mx(side * .078), my(1.452))
        s.c.scale(.040 * k, .030 * q)
        s.oval(0, 0, 1).glow(0, 0, 1, (0, (*blush, .75)), (1, (*blush, 0)))
        s.c.restore()
    if not p["woman"] and not p["beard"] and p["colour"] in ("black", "brown"):  # shaven this morning
        shade = mix(skin, hair, .35)
        s.c.save()
        s.c.translate(mx(0), my(1.385))
        s.c.scale(.135 * k, .055 * q)
        s.oval(0, 0, 1).glow(0, 0, 1, (0, (*shade, .5)), (.7, (*shade, .4)), (1, (*shade, 0)))
        s.c.restore()
    if p["paint"] == "freckles":
        for i in range(26):
            a = i * 2.399
            r = .030 * math.sqrt((i % 13 + .5) / 13)
            s.oval(mx((1 if i % 2 else -1) * .062 + r * math.cos(a)), my(1.462 + r * .6 * math.sin(a)), .0032 * k, .0030 * q).fill(dark(mix(skin, (.6, .25, .1), .4), .85), .8)
    if p["paint"] == "zinc":
        for side in (1, -1):
            s.c.save()
            s.c.translate(mx(side * .074), my(1.462))
            s.c.rotate(side * -.12)
            s.round(-.026 * k, -.008 * q, .052 * k, .016 * q, .008 * q).fill(WHITE, .95)
            s.c.restore()
    if p["paint"] == "stripes":
        for side in (1, -1):
            for row, colour in ((0, extra), (1, WHITE)):
                s.round(mx(side * .078) - .024 * k, my(1.470 - row * .017), .048 * k, .011 * q, .005 * q).fill(colour, .95)
    if p["paint"] == "plaster":
        s.c.save()
        s.c.translate(mx(.080), my(1.455))
        s.c.rotate(-.5)
        s.round(-.030 * k, -.009 * q, .060 * k, .018 * q, .008 * q).fill((.97, .80, .62)).round(-.010 * k, -.009 * q, .020 * k, .018 * q, 2).fill((.88, .66, .47))
        s.c.restore()
    _mouth(s, p, skin, mx, my, k, q)
    image = _shaded(s.image(), p, hair)
    strip = Canvas(n, n)
    strip.paste(_eye(p["iris"], n // 4), 0, face, n / 4, n / 4)
    lash = dark(mix(skin, (.12, .05, .04), .85), .9)
    brow = dark(hair, .85) if p["colour"] not in ("white", "teal", "pink", "blue") else dark(mix(hair, (.25, .15, .1), .6), .8)
    colours = dict(skin=skin, lid=mix(skin, dark(skin, .9), .5), hair=hair, brow=brow, lash=lash, white=WHITE, extra=extra, extra2=light(extra, .5))
    for i, name in enumerate(skull.PATCHES):
        strip.box(n * (.25 + i * .09375), face, n * .09375 + 1, n / 4).fill(colours[name])
    image.paste(strip.image().crop((0, int(face), n, n)), (0, int(face)))
    return image.convert("RGB")


def _mouth(s, p, skin, mx, my, k, q):
    y, w = my(1.418), .045 * k
    line, x = dark(mix(skin, (.4, .08, .05), .65), .8), mx(0)
    lips = mix(skin, (.80, .16, .22), .55) if p["woman"] else line
    if p["mouth"] == "smirk":
        s.path((x - w * .75, y - .002 * q), (x - w * .2, y + .012 * q, x + w * .5, y + .010 * q, x + w, y - .012 * q)).stroke(lips, .0055 * k)
        s.path((x + w * .92, y - .018 * q), (x + w * 1.10, y - .014 * q, x + w * 1.10, y - .010 * q, x + w * 1.04, y - .004 * q)).stroke(dark(skin, .78), .003 * k)
        return
    d = dict(grin=.025, smile=.017, teeth=.021)[p["mouth"]] * q
    shape = ((x - w, y - d * .35), (x - w * .5, y + d * .12, x + w * .5, y + d * .12, x + w, y - d * .35),
             (x + w * .65, y + d * 1.9, x - w * .65, y + d * 1.9, x - w, y - d * .35), "close")
    s.path(*shape).fill((.42, .10, .11))
    s.path(*shape).inside()
    s.box(x - w, y - d, 2 * w, d * (2.6 if p["mouth"] == "teeth" else 1.32)).fill(WHITE)
    if p["mouth"] == "teeth":
        s.path((x - w, y + d * .42), (x + w, y + d * .42)).stroke((.62, .62, .68), .0022 * k)
    else:
        s.oval(x, y + d * 1.75, w * .55, d * .8).fill((.92, .38, .38))
    s.outside()
    s.path(*shape).stroke(lips, (.0065 if p["woman"] else .0042) * k)
    s.path((x - w * .35, y + d * 1.9 + .008 * q), (x - w * .15, y + d * 1.9 + .011 * q, x + w * .15, y + d * 1.9 + .011 * q, x + w * .35, y + d * 1.9 + .008 * q)).stroke(dark(skin, .80), .0036 * k, .7)


def _shaded(image, p, hair):
    """Paints hair line and beard below their meshes: an edge of triangles alone would look torn."""
    a = np.asarray(image.convert("RGB")).astype(float)
    face = int(skull.SIZE * skull.FACE)
    u, v = np.meshgrid((np.arange(skull.SIZE) + .5) / skull.SIZE, (np.arange(face) + .5) / face)
    angle, t = np.pi / 2 + (u - .5) * -skull.AROUND, 1 - v
    layers = [(skull.HAIR[p["hair"]], rgb(p["extra"]) if p["hair"] in ("turban", "scarf") else hair), (skull.beard(p["beard"]) if p["beard"] else None, dark(hair, .95))]
    for thickness, colour in layers:
        if thickness:
            cover = smooth(-.0065, -.001, thickness(angle, t))[..., None]
            a[:face] = a[:face] * (1 - cover) + np.array(dark(colour, .9)) * 255 * cover
    return Image.fromarray(a.round().astype(np.uint8))


def _eye(iris, n):
    s, e = Canvas(n, n), rgb(iris)
    s.box(0, 0, n, n).fill(WHITE)
    x, y = n / 2, n * .51
    s.oval(x, y, n * .315).fill(dark(e, .45)).oval(x, y, n * .285).grade(0, y - n * .25, 0, y + n * .25, (0, dark(e, .65)), (1, light(e, .28)))
    s.oval(x, y, n * .165).fill((.05, .03, .04)).oval(x + n * .10, y - n * .11, n * .070).fill(WHITE).oval(x - n * .09, y + n * .11, n * .035).fill(WHITE, .85)
    s.box(0, 0, n, n).grade(0, n * .1, 0, n * .45, (0, (.25, .2, .35, .45)), (1, (.25, .2, .35, 0)))
    return s.image()


# ---- meshes -----------------------------------------------------------------------------------------------------

def _layer(s, thickness, t, sides, wide=1.):
    """A copy of the skull pushed out; where it is thin it sinks under the skin."""
    v, angle = skull.outline(t), np.linspace(0, TAU, sides + 1)
    thick = np.clip(np.stack([thickness(angle, h) for h in t]), -.012, None)
    thick -= .022 * smooth(-.009, -.0115, thick) * smooth(.60, .40, t)[:, None]  # jaws can be narrower than the skull
    c = np.stack([0 * t, skull.height(t), v[:, 2]], 1)
    c[:, 1] += smooth(.55, 1, t) * np.median(thick, 1)
    outwards = 1 - .8 * smooth(.80, 1, t)  # near the crown the hair grows upwards instead
    loft(s, c, X, Z, v[:, 0], v[:, 1], sides, 2.15, crisp=True, swell=lambda a, k: 1 + thick[k] * outwards[k] / max(v[k, 0], .02))


def _steps(menu, match):
    return match if lofts.detail < 1 else round(menu * (1.6 if lofts.detail > 1 else 1))


def head(p):
    s = Shape().on(rigid("Head"), "head")
    t = np.array([0, .03, .09, .16, .24, .33, .42, .51, .60, .69, .78, .86, .925, .97, 1])
    if lofts.detail < 1:
        t = t[[0, 2, 4, 6, 8, 10, 12, 14]]
    v = skull.outline(t)
    sides = _steps(20, 14)
    # The seam lies at the back, where both edges of the texture end.
    loft(s, np.stack([0 * t, skull.height(t), v[:, 2]], 1), -Z, X, v[:, 1], v[:, 0], sides, 2.15, caps="a", crisp=True)
    angle = np.tile(1.5 * np.pi + np.linspace(1e-4, TAU - 1e-4, sides + 1), len(t))
    u, w = skull.unwrapped(angle, np.repeat(t, sides + 1))
    s.parts[-1][2][:len(u)] = np.stack([u, w], 1)
    s.parts[-1][2][len(u):] = .5, skull.FACE - .005
    y = np.array([1.235, 1.28, 1.33, 1.37])
    s.on(lofts.chain("Spine2", ("Neck", vec(0, 1.26, 0), Y, .02), ("Head", vec(0, 1.335, 0), Y, .03)), "").paint(skull.patch("skin"))
    loft(s, np.stack([0 * y, y, [-.012, -.010, -.006, -.004]], 1), X, Z, [.070, .066, .066, .066], [.066, .064, .066, .066], 10)
    s.on(rigid("Head"), "head")
    for side in (1, -1):
        egg(s, (side * .150, 1.515, -.012), (.018, .040, .028), 8, 6, turn(Y, -side * 25))
    egg(s, (0, 1.476, .151), (.0250 * p["nose"], .0245, .027 * (.6 + .4 * p["nose"])), 10, 7, turn(X, -12))
    _eyes(s, p)
    if p["beard"]:
        _layer(s.paint(skull.patch("brow" if p["colour"] == "white" else "hair"), (.93, .93, .93)), skull.beard(p["beard"]), np.linspace(0, .5, _steps(12, 8)), _steps(26, 18))
        s.paint(colour=WHITE)
    for part in s.parts:  # the jaw belongs to the person; the crown doesn't, for hats must fit
        if part[5] == "head":
            h = (part[0][:, 1] - skull.LOW) / (skull.HIGH - skull.LOW)
            part[0][:, 0] *= 1 + (p["jaw"] - 1) * smooth(.50, .05, h)
    if p["specs"]:
        _specs(s, p["specs"])
    if p["woman"] and p["hair"] not in ("scarf", "bob", "long"):  # earrings
        for side in (1, -1):
            egg(s.paint(skull.patch("extra")), (side * .160, 1.462, -.005), (.010, .012, .010), 6, 4)
    return s.mesh(warp)


def _eyes(s, p):
    radii = EYE_RADII * ((1.06, 1.08, 1) if p["woman"] else (1, 1, 1))
    for side in (1, -1):
        c = EYE * (side, 1, 1)
        s.paint(skull.patch("white"))
        points = egg(s, c, radii, 12, 8, turn(Y, side * 9))
        t = s.parts[-1][2]  # the picture of the eye is laid on from the front; both eyes look the same way
        t[:, 0] = .125 + (points[:, 0] - c[0] + side * .003) / (2.1 * radii[0]) * -.25
        t[:, 1] = .875 - (points[:, 1] - c[1]) / (2.1 * radii[1]) * .25
        t[:, 0], t[:, 1] = t[:, 0].clip(.004, .246), t[:, 1].clip(.754, .996)
        # upper lid: a tilted cap whose edge arches
        axes, a, k = turn(Y, side * 9) @ turn(X, -24), np.linspace(.20, 1, 5) * np.pi / 2, 1.12
        lid = c + Z * .0015 + np.outer(np.sin(a) * radii[1] * k, axes[:, 1])
        r0, r1 = np.cos(a) * radii[0] * k + .0005, np.cos(a) * radii[2] * k + .0005
        loft(s.paint(skull.patch("lid")), lid, axes[:, 0], axes[:, 2], r0, r1, 14)
        if lofts.detail >= 1:
            b = np.radians(np.linspace(5, 175, 9))
            edge = [lid[0] + axes[:, 0] * np.cos(x) * r0[0] + axes[:, 2] * np.sin(x) * r1[0] for x in b]
            tube(s.paint(skull.patch("lash")), edge, .0050 if p["woman"] else .0030, 5)
            if p["woman"]:
                corner = edge[0] if side > 0 else edge[-1]
                tube(s, [corner, corner + vec(side * .010, .008, -.003)], [.0045, .001], 5)
        x = np.array([.020, .036, .055, .074, .092])
        y = EYE[1] + .056 + np.array([-.003, .004, .008, .004, -.008]) + p["lift"] * np.array([.006, .004, 0, -.002, -.004])
        v = skull.outline((y - skull.LOW) / (skull.HIGH - skull.LOW))
        z = v[:, 2] + v[:, 1] * (1 - (x / v[:, 0])**2.15)**(1 / 2.15)
        tube(s.paint(skull.patch("brow")), np.stack([side * x, y, z + .001], 1), np.array([.0055, .0082, .0085, .007, .003]) * p["brows"], 6)


def _specs(s, kind):
    s.paint(skull.patch("lash"), (.6, .6, .7) if kind == "round" else WHITE)
    for side in (1, -1):
        a = np.linspace(0, TAU, 17 if lofts.detail >= 1 else 9)
        square = (np.abs(np.cos(a))**4 + np.abs(np.sin(a))**4)**-.25 if kind != "round" else 1
        x, y = np.cos(a) * .045 * square, np.sin(a) * .038 * square
        ring = np.stack([side * .0545 + x, 1.512 + y, .168 - np.abs(x + .0545) * .22], 1)
        tube(s, ring, .0046 if kind == "round" else .0062, 5 if lofts.detail >= 1 else 3, caps="", crisp=True)
        if kind == "shades":
            middle = ring.mean(0) + Z * .004
            s.add(np.vstack([ring, middle]), [(len(ring), i, i + 1) for i in range(len(ring) - 1)], c=(.35, .35, .5))
        tube(s, [(side * .098, 1.52, .145), (side * .156, 1.525, .02)], .0046, 4, caps="")
    tube(s, [(-.014, 1.520, .168), (0, 1.524, .170), (.014, 1.520, .168)], .0046, 4, caps="")


def hair(style, band="", hat=False):
    """With a hat on, everything above its rim is gone."""
    s = Shape().on(rigid("Head"), "head")
    cloth = style in ("turban", "scarf")
    s.paint(skull.patch("extra" if cloth else "hair"))
    thickness = skull.HAIR[style]
    if thickness:
        shown = (lambda a, t: np.where(t > .70, -.012, np.minimum(thickness(a, t), .017))) if hat else thickness
        _layer(s, shown, np.linspace(0, 1, _steps(16, 11)), _steps(26, 18))
    if style == "ponytail":
        tube(s, [(0, 1.58, -.165), (0, 1.595, -.215), (0, 1.54, -.25), (0, 1.44, -.245), (0, 1.36, -.225)], [.026, .042, .048, .038, .008], 9)
        egg(s.paint(skull.patch("extra")), (0, 1.585, -.172), (.032, .032, .022), 10, 6)
    if style == "braids":
        for side in (1, -1):
            for i in range(5 if lofts.detail >= 1 else 3):
                y = 1.40 - .052 * i * (1 if lofts.detail >= 1 else 1.8)
                egg(s.paint(skull.patch("hair")), (side * (.135 + .006 * i), y, -.055), (.026, .032, .026), 8, 5)
            egg(s.paint(skull.patch("extra")), (side * .160, 1.165, -.055), (.016, .014, .016), 6, 4)
    if style == "topknot" and not hat:
        egg(s, (0, 1.755, -.045), (.058, .050, .058), 10, 7)
        tube(s.paint(skull.patch("extra")), [(0, 1.705, -.04), (0, 1.722, -.042)], .036, 10)
    if band and not hat:
        t = np.array([.665, .67, .745, .75])
        v, g = skull.outline(t), np.array([0, .026, .027, 0])
        loft(s.paint(skull.patch("extra")), np.stack([0 * t, skull.height(t) + .004, v[:, 2]], 1), X, Z, v[:, 0] + g, v[:, 1] + g, _steps(20, 12), 2.15, crisp=True)
    if not s.parts:  # a bald head still needs a mesh that can be shown
        s.add([(0, 1.5, 0), (.002, 1.5, 0), (0, 1.502, 0)], [(0, 1, 2)])  # deep inside the head
    return s
