"""Rope, ball, stumps, bails, markers and shadows. turf.py has grass and pitch."""
import math
import random

import numpy as np
from PIL import Image

import files
import gear
from lofts import Mesh, Shape, set_detail
from maths import TAU
from measures import M
from paint import BLACK, WHITE, Canvas, dark, rgb, shaded, star


# ---- textures ---------------------------------------------------------------------------------------------------


def pitch_size():
    beyond = M["pitch_beyond_wicket"]
    return M["pitch_half_width"], M["striker_wicket_z"] - beyond, M["bowler_wicket_z"] + beyond


def worn_texture():
    """Where feet have thinned the grass round the pitch; clear outside. The soil colours it."""
    s = Canvas(256, 512)
    for y, rx, ry, a in ((256, 100, 246, 0.5), (70, 74, 66, 0.40), (442, 74, 66, 0.40)):
        s.c.save()
        s.c.translate(128, y)
        s.c.scale(rx, ry)
        s.oval(0, 0, 1).glow(0, 0, 1, (0, (1, 1, 1, a * 0.8)), (0.55, (1, 1, 1, a * 0.5)), (1, (1, 1, 1, 0)))
        s.c.restore()
    return s.image()


def soft(n=128, middle=0.55, colour=BLACK, strength=0.55):
    s = Canvas(n, n)
    s.oval(n / 2, n / 2, n / 2).glow(n / 2, n / 2, n / 2, (0, (*colour, strength)), (middle, (*colour, strength * 0.75)), (1, (*colour, 0)))
    return s.image()


def ring(n=256):
    """The marker under a player: two rings and four marks."""
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c * 0.86).fill(WHITE, 0.16)
    s.oval(c, c, c * 0.88).stroke(WHITE, n * 0.050)
    s.oval(c, c, c * 0.70).stroke(WHITE, n * 0.014, 0.7)
    for k in range(4):
        s.poly(star(c + math.cos(k * TAU / 4 + 0.785) * c * 0.70, c + math.sin(k * TAU / 4 + 0.785) * c * 0.70, n * 0.05, 4, 0.5)).fill(
            WHITE
        )
    return s.image()


def shock(n=256):
    """Spreads from a hard hit: a bright edge that fades inwards."""
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c).glow(c, c, c, (0, (1, 1, 1, 0)), (0.6, (1, 1, 1, 0)), (0.85, (1, 1, 1, 0.45)), (0.92, (1, 1, 1, 1)), (1, (1, 1, 1, 0)))
    return s.image()


def target(n=256):
    """The place where the ball should pitch."""
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c * 0.90).fill(WHITE, 0.22)
    for r, w in ((0.88, 0.07), (0.50, 0.05)):
        s.oval(c, c, c * r).stroke(WHITE, n * w)
    s.oval(c, c, c * 0.17).fill(WHITE)
    for k in range(4):
        a = k * TAU / 4
        s.path((c + math.cos(a) * c * 0.62, c + math.sin(a) * c * 0.62), (c + math.cos(a) * c * 0.96, c + math.sin(a) * c * 0.96)).stroke(
            WHITE, n * 0.05
        )
    return s.image()


def landing(n=256):
    """Where the player's ball will pitch: white, with dark edges, so that it stands out on gold, green and earth."""
    s, c = Canvas(n, n), n / 2
    for colour, more in (((0.10, 0.03, 0.16), 0.09), (WHITE, 0)):
        s.oval(c, c, c * 0.78).stroke(colour, n * (0.11 + more))
    return s.image()


def side(n=64):
    """Over a part of the pitch: fades towards the bowler."""
    s = Canvas(n, n)
    s.box(0, 0, n, n).grade(0, 0, 0, n, (0, (1, 1, 1, 0)), (0.04, (1, 1, 1, 1)), (0.6, (1, 1, 1, 0.8)), (0.97, (1, 1, 1, 0)))
    return s.image()


def bounce(n=256):
    """The place where the next ball will pitch. It is bold, because it is seen from far away and almost from the side."""
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c * 0.80).fill((1, 0.95, 0.30), 0.35)
    s.oval(c, c, c * 0.79).stroke((0.28, 0.0, 0.10), n * 0.185)
    s.oval(c, c, c * 0.79).stroke((1, 0.12, 0.16), n * 0.135)
    s.oval(c, c, c * 0.56).stroke(WHITE, n * 0.05)
    s.oval(c, c, c * 0.26).fill((0.28, 0.0, 0.10))
    s.oval(c, c, c * 0.20).fill(WHITE)
    return s.image()


def wedge(n=256):
    """Across a shot sector: its sides are left and right, the batter is below."""
    side, up = np.abs(np.linspace(-1, 1, n))[None, :], np.linspace(1, 0, n)[:, None]  # 1 at the rim
    line = lambda far: np.clip(far / 0.03 + 0.5, 0, 1)
    bright = np.maximum(line(side - 0.9), line(up - 0.94))
    a = np.zeros((n, n, 4), np.uint8)
    a[..., :3] = (205 + 50 * bright)[..., None]
    a[..., 3] = (0.58 + 0.42 * bright) * line(0.98 - side) * line(0.985 - up) * np.clip(up / 0.2, 0, 1) * 255
    return Image.fromarray(a, "RGBA")


# Where each sector begins, in degrees of a swipe's way on the screen: up is behind the batter, then clockwise.
SECTORS = [0, 30, 70, 125, 165, 180, 215, 250, 315, 350, 360]


def add_flat(s, bearing, depth, x, r, faces, colour):
    """In the sector of this bearing. Its picture is only used where it is opaque, in the rim of `wedge`."""
    side, ahead = np.sin(bearing) * r + np.cos(bearing) * x, np.cos(bearing) * r - np.sin(bearing) * x
    s.add(np.stack([side, 0 * r + 0.02, 0.8 - ahead * depth], 1), faces, [(0.5, 0.039)] * len(x), [(colour,) * 3] * len(x))


def add_arrow(s, bearing, depth):
    """Away from the batter, with dark edges. It is as large in a narrow sector as in a wide one, and readable behind a bowler."""
    for colour, edge in ((0.1, 0.035), (1, 0)):
        shaft, head, neck = 0.10 + edge, 0.26 + 1.7 * edge, 1.5 - edge
        tail, tip = 0.8 - edge, 2.05 + 1.5 * edge
        x = np.array([-shaft, shaft, shaft, -shaft, -head, head, 0])
        r = np.array([tail, tail, neck, neck, neck, neck, tip])
        add_flat(s, bearing, depth, x, r, [(0, 2, 1), (0, 3, 2), (4, 6, 5)], colour)


# Signs of round strokes: from, to, half the width. They are about one unit high.
CROSS = [((-0.36, -0.36), (0.36, 0.36), 0.13), ((-0.36, 0.36), (0.36, -0.36), 0.13)]
GLOVE = [
    ((-0.17, -0.52), (0.17, -0.52), 0.09),
    ((-0.08, -0.14), (0.08, -0.14), 0.21),
    ((-0.23, 0.05), (-0.29, 0.36), 0.075),
    ((-0.08, 0.05), (-0.10, 0.48), 0.075),
    ((0.07, 0.05), (0.09, 0.47), 0.075),
    ((0.21, 0.05), (0.27, 0.33), 0.07),
    ((0.18, -0.20), (0.47, 0.04), 0.08),
]


def outline(start, end, half_width, n=9):
    """Of a round stroke, counter-clockwise."""
    (x0, y0), (x1, y1) = start, end
    way = math.atan2(y1 - y0, x1 - x0)
    turns = [way + math.pi * (k / (n - 1) - 0.5) for k in range(n)]
    ends = [(x1, y1, a) for a in turns] + [(x0, y0, a + math.pi) for a in turns]
    return [(x + math.cos(a) * half_width, y + math.sin(a) * half_width) for x, y, a in ends]


def add_sign(strokes, size=0.66, far=1.45):
    """Upright in its sector, with dark edges like an arrow."""

    def add(s, bearing, depth):
        for colour, edge in ((0.1, 0.035 / size), (1, 0)):
            for start, end, half_width in strokes:
                x, up = size * np.array(outline(start, end, half_width + edge)).T
                side, ahead = np.sin(bearing) * far + x, np.cos(bearing) * far + up
                add_flat(s, 0, depth, side, ahead, [(0, k + 1, k) for k in range(1, len(x) - 1)], colour)

    return add


def sector(begin, end, sign=add_arrow, near=0.5, far=2.3, depth=5.5, steps=10):
    """A shot sector at the batter, stretched in depth so that all of them look round to the low camera behind the bowler."""
    s, rows = Shape(), []
    a = np.radians(np.linspace(begin, end, steps + 1))
    for r in np.linspace(near, far, 4):
        rows.append(np.stack([np.sin(a) * r, 0 * a + 0.02, 0.8 - np.cos(a) * r * depth], 1))
    p = np.concatenate(rows)
    t = [(i / steps, 1 - k / 3) for k in range(4) for i in range(steps + 1)]
    n = steps + 1
    q = [k * n + i for k in range(3) for i in range(steps)]
    s.add(p, [f for i in q for f in ((i, i + n, i + 1), (i + 1, i + n, i + n + 1))], t)
    if sign:
        sign(s, np.radians((begin + end) / 2), depth)
    m = s.mesh()
    return m if m.n[0, 1] > 0 else Mesh(m.p, -m.n, m.t, m.c, m.i[:, ::-1])


def sector_lines(borders, w=1024, h=128):
    """Over all sectors: thin lines between them, and a rim. Left to right is once round, from behind the batter."""
    turn, up = np.linspace(0, 360, w)[None, :], np.linspace(1, 0, h)[:, None]
    line = lambda far: np.clip(far + 0.5, 0, 1)
    between = sum(line(1.1 / (0.25 + up) - abs(turn - SECTORS[k])) for k in borders)
    bright = np.clip(between + line((up - 0.965) * 60), 0, 1) * np.clip((up - 0.1) / 0.25, 0, 1)
    a = np.full((h, w, 4), 255, np.uint8)
    a[..., 3] = 0.75 * bright * line((0.995 - up) * 100) * 255
    return Image.fromarray(a, "RGBA")


def sector_ring(near=0.5, far=2.3, depth=5.5, steps=72):
    """All sectors in one piece."""
    s = Shape()
    a = np.radians(np.linspace(0, 360, steps + 1))
    p = np.concatenate([np.stack([np.sin(a) * r, 0 * a + 0.015, 0.8 - np.cos(a) * r * depth], 1) for r in np.linspace(near, far, 4)])
    n = steps + 1
    q = [k * n + i for k in range(3) for i in range(steps)]
    s.add(
        p,
        [f for i in q for f in ((i, i + n, i + 1), (i + 1, i + n, i + n + 1))],
        [(i / steps, 1 - k / 3) for k in range(4) for i in range(n)],
    )
    m = s.mesh()
    return m if m.n[0, 1] > 0 else Mesh(m.p, -m.n, m.t, m.c, m.i[:, ::-1])


def glove(n=64):
    """On a place of the pitch from which a fielder may catch the ball."""
    s = Canvas(n, n)
    for colour, edge in (((0.10, 0.03, 0.16), 0.075), (WHITE, 0)):
        for start, end, half_width in GLOVE:
            s.poly([(n * (0.47 + 0.72 * x), n * (0.49 - 0.72 * y)) for x, y in outline(start, end, half_width + edge)]).fill(colour)
    return s.image()


def streak(n=128):
    s = Canvas(n, n)
    s.box(0, 0, n, n).grade(0, 0, 0, n, (0, (1, 1, 1, 0)), (0.5, (1, 1, 1, 1)), (1, (1, 1, 1, 0)))
    return s.image()


def spark(n=128):
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c).glow(c, c, c, (0, (1, 1, 1, 1)), (0.25, (1, 1, 1, 0.55)), (1, (1, 1, 1, 0)))
    s.poly(star(c, c, c, 4, 0.10)).fill(WHITE)
    return s.image()


def twinkle(n=256):
    """A golden star that is seen against a bright sky."""
    s, c = Canvas(n, n), n / 2
    s.oval(c, c, c * 0.6).glow(c, c, c * 0.6, (0, (1, 0.9, 0.45, 0.85)), (1, (1, 0.8, 0.2, 0)))
    for size, inner, colour in ((1, 0.13, "#ffb81c"), (0.86, 0.10, "#ffffff")):
        s.poly(star(c, c, c * size, 4, inner)).fill(rgb(colour))
        s.c.save()
        s.c.translate(c, c), s.c.rotate(TAU / 8), s.c.translate(-c, -c)
        s.poly(star(c, c, c * 0.5 * size, 4, inner * 1.6)).fill(rgb(colour))
        s.c.restore()
    return s.image()


def runs(number, n=256):
    """Springs out of the place where runs are made: a crease, or where a ball comes down over the rope."""
    s = Canvas(n, n)
    s.text(number, n / 2, n * 0.86, n * 1.02, rgb("#ffc629"), outline=rgb("#3a1c6e"), width=n * 0.075, drop=n * 0.025)
    return s.image()


def leaf(n=64):
    """Falls from a tree; petals are smaller ones."""
    s, c = Canvas(n, n), n / 2
    s.path(
        (c, n * 0.04), (n * 0.98, n * 0.30, n * 0.86, n * 0.72, c, n * 0.90), (n * 0.14, n * 0.72, n * 0.02, n * 0.30, c, n * 0.04)
    ).fill(WHITE)
    s.path((c, n * 0.22), (c, n * 0.97)).stroke((0.62, 0.55, 0.50), n * 0.06)
    return s.image()


def feather(n=64):
    s, c = Canvas(n, n), n / 2
    s.path((c, n * 0.03), (n * 0.80, n * 0.22, n * 0.74, n * 0.62, c, n * 0.80), (n * 0.26, n * 0.62, n * 0.20, n * 0.22, c, n * 0.03)).fill(
        WHITE
    )
    s.path((c, n * 0.14), (c, n * 0.98)).stroke((0.66, 0.70, 0.78), n * 0.05)
    return s.image()


def way(n=32):
    """Across a ribbon: soft sides."""
    a = np.full((n, n, 4), 255, np.uint8)
    a[..., 3] = (np.clip((1 - np.abs(np.linspace(-1, 1, n))) / 0.4, 0, 1) * 255)[:, None]
    return Image.fromarray(a, "RGBA")


def puff(n=128):
    s, q = Canvas(n, n), random.Random(2)
    for k in range(9):
        a, r = k * TAU / 9, n * 0.20
        x, y, size = n / 2 + math.cos(a) * r, n / 2 + math.sin(a) * r, n * q.uniform(0.20, 0.28)
        s.oval(x, y, size).glow(x, y, size, (0, (1, 1, 1, 0.6)), (0.6, (1, 1, 1, 0.35)), (1, (1, 1, 1, 0)))
    return s.image()


TEXTURES = dict(
    worn=worn_texture,
    shadow=soft,
    ring=ring,
    shock=shock,
    target=target,
    landing=landing,
    side=side,
    bounce=bounce,
    sector=wedge,
    sectors_10=lambda: sector_lines(range(11)),
    sectors_7=lambda: sector_lines(range(2, 9)),  # one is behind the batter
    glove=glove,
    streak=streak,
    spark=spark,
    twinkle=twinkle,
    runs_1=lambda: runs("1"),
    runs_2=lambda: runs("2"),
    runs_3=lambda: runs("3"),
    runs_4=lambda: runs("4"),
    runs_6=lambda: runs("6"),
    puff=puff,
    leaf=leaf,
    feather=feather,
    way=way,
    glow=lambda: soft(128, 0.25, WHITE, 1.0),
)


def textures():
    for name, make in TEXTURES.items():
        files.write_picture("textures", name, make())


# ---- meshes -----------------------------------------------------------------------------------------------------


def plate(s, x0, z0, x1, z1, y=0.0, uv=(0, 0, 1, 1)):
    """Level rectangle; the picture's top row lies at z0, its left at x0 as seen from above with -z up."""
    p = [(x0, y, z0), (x1, y, z0), (x1, y, z1), (x0, y, z1)]
    s.add(p, [(0, 2, 1), (0, 3, 2)], [(uv[0], uv[1]), (uv[2], uv[1]), (uv[2], uv[3]), (uv[0], uv[3])])


def hoop(s, rings, r, sides=96, uv=None, arc=(0, 1), colours=None, first=0.0):
    """Cross-section (outwards, height, v) swept round the ground's middle, seen from inside; u grows to the right."""
    a = np.linspace(arc[0] * TAU, arc[1] * TAU, sides + 1)
    p, t, c = [], [], []
    for k, (out, h, v) in enumerate(rings):
        p.append(np.stack([np.cos(a) * (r + out), np.full(sides + 1, float(h)), M["ground_middle_z"] + np.sin(a) * (r + out)], 1))
        t.append(np.stack([a / TAU * (uv or 0) + first, np.full(sides + 1, float(v))], 1))
        if colours:
            c.append(np.tile(colours[k], (sides + 1, 1)))
    k = (np.arange(len(rings) - 1)[:, None] * (sides + 1) + np.arange(sides)).ravel()
    n = sides + 1
    faces = np.concatenate([np.stack([k, k + 1, k + n], 1), np.stack([k + 1, k + n + 1, k + n], 1)])
    s.add(np.concatenate(p), faces, np.concatenate(t) if uv else None, np.concatenate(c) if colours else None)


def rope():
    """White cushions with a red one now and then. Their lower edge is darker, or they would look like painted on the grass."""
    s, n = Shape(), 96
    for k in range(n):
        colour, arc = rgb("#f7f9fc") if k % 8 else rgb("#f04438"), (k / n, (k + 0.97) / n)
        hoop(s.paint(colour=shaded(colour, 0.66)), [(-0.24, 0.02, 0), (-0.205, 0.12, 0)], M["rope_radius"], 1, arc=arc)
        hoop(s.paint(colour=dark(colour, 0.93)), [(-0.205, 0.12, 0), (-0.13, 0.30, 0)], M["rope_radius"], 1, arc=arc)
        hoop(s.paint(colour=colour), [(-0.13, 0.30, 0), (0.13, 0.30, 0), (0.24, 0.02, 0)], M["rope_radius"], 1, arc=arc)
    for k in range(40):  # the inner ring's discs
        if k == 10:  # hidden below the match's picture, between two panels
            continue
        a = k / 40 * TAU
        x, z = math.cos(a) * 16, M["ground_middle_z"] + math.sin(a) * 16
        s.paint(colour=rgb("#ffffff"))
        s.add(
            [(x + math.cos(t * TAU / 8) * 0.16, 0.012, z + math.sin(t * TAU / 8) * 0.16) for t in range(8)],
            [(0, t + 1, t) for t in range(1, 7)],
        )
    return s.mesh()


def quad():
    """One metre, level, middle at the origin: for shadows, rings and marks on the ground."""
    s = Shape()
    plate(s, -0.5, -0.5, 0.5, 0.5)
    return s.mesh()


def card():
    """One metre, upright, seen from -z and +z."""
    s = Shape()
    for x in (0.5, -0.5):
        s.add([(-x, -0.5, 0), (x, -0.5, 0), (x, 0.5, 0), (-x, 0.5, 0)], [(0, 1, 2), (0, 2, 3)], [(0, 1), (1, 1), (1, 0), (0, 0)])
    return s.mesh()


def meshes():
    set_detail(1)
    half, z0, z1 = pitch_size()
    s = Shape()
    plate(s, -half, z0, half, z1, 0.014)
    files.write_mesh("ground/pitch", s.mesh())
    s = Shape()
    plate(s, -3.4, z0 - 3.2, 3.4, z1 + 3.2, 0.007)
    files.write_mesh("ground/worn", s.mesh())
    files.write_mesh("ground/rope", rope())
    for k in range(10):
        files.write_mesh(f"sector_{k}", sector(SECTORS[k], SECTORS[k + 1]))
        files.write_mesh(f"sector_{k}_wrong", sector(SECTORS[k], SECTORS[k + 1], add_sign(CROSS)))
    for k in (1, 3, 6, 8):
        files.write_mesh(f"sector_{k}_caught", sector(SECTORS[k], SECTORS[k + 1], add_sign(GLOVE)))
    files.write_mesh("sector_4_plain", sector(SECTORS[4], SECTORS[5], sign=None))
    files.write_mesh("sector_ring", sector_ring())
    files.write_mesh("quad", quad())
    files.write_mesh("card", card())
    files.write_mesh("ball", gear.ball())
    files.write_mesh("ball_plain", gear.ball("#ffffff", "#ffffff"))
    files.write_mesh("ball_special", gear.ball("#ffb01f", "#ffffff"))
    files.write_mesh("stump", gear.stump())
    files.write_mesh("bail", gear.bail())
    files.write_mesh("cool_box", gear.cool_box())


def materials():
    return [
        ("grass", "", 0, 0, "lit", ""),  # each stadium has its own (turf.py)
        ("pitch", "", 0, 0, "lit", ""),
        ("worn", "textures/worn", 0, 0, "blend", ""),
        ("rope", "", 0.1, 0, "lit", ""),
        ("ball", "", 0.55, 0, "lit", ""),
        ("ball_special", "", 0.6, 0.25, "lit", ""),
        ("ball_rim", "", 0, 0, "unlit", "#1b0508"),
        ("paper", "", 0, 0, "blend", ""),
        ("ball_halo", "", 0, 0, "unlit", "#fff6dc"),
        ("wicket", "", 0.2, 0, "lit", ""),
        ("gull", "", 0.08, 0, "lit", ""),
        ("shadow", "textures/shadow", 0, 0, "blend", ""),
        ("ring", "textures/ring", 0, 0, "blend", ""),
        ("shock", "textures/shock", 0, 0, "blend", ""),
        ("target", "textures/target", 0, 0, "blend", ""),
        ("triangle", "ui/pointer", 0, 0, "blend", ""),
        ("landing", "textures/landing", 0, 0, "blend", ""),
        ("glove", "textures/glove", 0, 0, "blend", ""),
        ("bounce", "textures/bounce", 0, 0, "blend", ""),  # where a ball will pitch
        ("zone", "textures/puff", 0, 0, "blend", "#ffe14de0"),
        ("zone_places", "", 0, 0, "blend", "#ffc93c80"),
        ("zone_stumps", "textures/glow", 0, 0, "blend", "#ffd21fff"),
        ("sector", "textures/sector", 0, 0, "blend", ""),
        ("sector_right", "textures/sector", 0, 0, "blend", "#9eff1a"),
        ("sector_caught", "textures/sector", 0, 0, "blend", "#ff331a"),
        ("strip", "", 0, 0, "lit", ""),  # solid: the ring lies on it
        ("side", "textures/side", 0, 0, "blend", "#40ccffb0"),  # the ring lies there, not on the strip
        ("sectors_10", "textures/sectors_10", 0, 0, "blend", ""),
        ("sectors_7", "textures/sectors_7", 0, 0, "blend", ""),
        ("trail", "textures/streak", 0, 0, "add", ""),
        ("spark", "textures/spark", 0, 0, "add", ""),
        ("twinkle", "textures/twinkle", 0, 0, "blend", ""),
        ("runs_1", "textures/runs_1", 0, 0, "blend", ""),
        ("runs_2", "textures/runs_2", 0, 0, "blend", ""),
        ("runs_3", "textures/runs_3", 0, 0, "blend", ""),
        ("runs_4", "textures/runs_4", 0, 0, "blend", ""),
        ("runs_6", "textures/runs_6", 0, 0, "blend", ""),
        ("leaf", "textures/leaf", 0, 0, "blend", ""),
        ("feather", "textures/feather", 0, 0, "blend", ""),
        ("way", "textures/way", 0, 0, "blend", ""),
        ("rocket", "textures/puff", 0, 0, "blend", ""),  # its colours are seen by day too
        ("dust", "textures/puff", 0, 0, "blend", "#e6d3a6"),
        ("glow", "textures/glow", 0, 0, "add", ""),
    ]
