"""The ground of a stadium: how its lawn is mown and what lies in it, and the soil of its pitch."""
import math
import random

import numpy as np
from PIL import Image

import files
from ground import pitch_size
from lofts import Shape
from maths import TAU
from measures import M
from paint import WHITE, Canvas, dark, light, mix, rgb
from stadium_looks import STADIUMS, TIMES

TILE = 4.0  # metres of ground that a lawn's picture covers


# ---- lawns --------------------------------------------------------------------------------------------------------


def _near(k, at):
    """How much a cell of the pattern is in the light; soft, so that edges don't glitter."""
    return np.clip(0.5 + np.minimum(k % 1, 1 - k % 1) * (1 - 2 * (np.floor(k) % 2)) * at, 0, 1)


def _mown(mow, n):
    """1 where the blades lean away and shine, 0 where they lean towards one; the pattern joins itself."""
    x, z = np.meshgrid((np.arange(n) + 0.5) / n * TILE, (np.arange(n) + 0.5) / n * TILE)
    two = lambda v, wide=2.0: _near(v / wide, wide * 12)
    if mow == "stripes":
        return two(x)
    if mow == "across":
        return two(z)
    if mow == "checks":
        a, b = two(x), two(z)
        return a * b + (1 - a) * (1 - b)
    if mow == "tartan":
        return (two(x) + two(z)) / 2
    if mow == "diamonds":
        a, b = two(x + z, 4.0), two(x - z, 4.0)
        return a * b + (1 - a) * (1 - b)
    if mow == "girders":  # a bridge's, crossed
        line = lambda v: np.clip(2.4 - np.abs((v + 2) % 4 - 2) * 8, 0, 1)
        return np.maximum(line(x + z), line(x - z))
    if mow == "waves":
        return two(x + 0.55 * np.sin(z * TAU / TILE))
    return np.full((n, n), 0.5)  # rings and rays are in the mesh


def _wrapped(s, x, y, r, draw, turn, shade):
    """Wraps whatever crosses an edge to the opposite edge."""
    n = s.w
    for dx in (-n, 0, n):
        for dy in (-n, 0, n):
            if -r * 2 < x + dx < n + r * 2 and -r * 2 < y + dy < n + r * 2:
                draw(s, x + dx, y + dy, r, turn, shade)


def _scatter(s, q, count, size, draw):
    n = s.w
    for _ in range(count):
        _wrapped(s, q.random() * n, q.random() * n, size * q.uniform(0.75, 1.25) / TILE * n, draw, q.random() * TAU, q.random())


def _blade(s, x, y, r, turn, shade):
    bright = shade < 0.55
    s.path((x, y), (x + 5 * math.sin(turn), y - r)).stroke(WHITE if bright else (0.15, 0.32, 0.12), 1.5, 0.32 if bright else 0.13)


def _leaf(colours):
    def draw(s, x, y, r, turn, shade):
        tip = lambda a, far: (x + math.cos(turn + a) * r * far, y + math.sin(turn + a) * r * far)
        colour = colours[int(shade * len(colours))]
        s.poly([(px + 2, py + 3) for px, py in (tip(0, 1), tip(1.1, 0.6), tip(math.pi, 1), tip(-1.1, 0.6))]).fill((0.05, 0.1, 0.02), 0.35)
        s.poly([tip(0, 1), tip(0.5, 0.65), tip(1.1, 0.75), tip(math.pi, 0.9), tip(-1.1, 0.75), tip(-0.5, 0.65)]).fill(colour)
        s.path(tip(0, 0.8), tip(math.pi, 1.25)).stroke(dark(colour, 0.7), 1.5)

    return draw


def _flower(colours, heart):
    def draw(s, x, y, r, turn, shade):
        colour = colours[int(shade * len(colours))]
        for k in range(5):
            a = turn + k * TAU / 5
            s.oval(x + math.cos(a) * r * 0.6, y + math.sin(a) * r * 0.6, r * 0.45).fill(colour)
        s.oval(x, y, r * 0.34).fill(heart)

    return draw


def _litter(s, what):
    """Small things in a lawn, small enough not to look like the ball."""
    q = random.Random(11)
    if what == "daisies":
        _scatter(s, q, 22, 0.055, _flower([WHITE, rgb("#fff6d8")], rgb("#ffd23f")))
    if what == "leaves":
        _scatter(s, q, 60, 0.13, _leaf([rgb(c) for c in ("#e8742a", "#f0a431", "#c9482a", "#d98a2e", "#f3c24a")]))
    if what == "petals":
        _scatter(s, q, 90, 0.055, _flower([rgb("#ffd3e6"), rgb("#ffb3d2"), rgb("#fff0f6")], rgb("#ff86b4")))
    if what == "marigolds":
        flower, metre, steps = _flower([rgb("#ff9a1f"), rgb("#ffb52e"), rgb("#ff7a1a")], rgb("#c9480f")), s.w / TILE, 26
        for k in range(steps * 2):  # garlands along the diamonds
            x = (k + 0.5) / steps * TILE
            for z in (x, -x):
                at = [(v % TILE) * metre + q.uniform(-3, 3) for v in (x, z)]
                _wrapped(s, *at, 0.075 * metre * q.uniform(0.8, 1.2), flower, q.random() * TAU, q.random())


def lawn(look, n=512):
    """Blades and soft patches in two greens. Joins itself on all sides."""
    r = np.random.default_rng(4)
    fx, fy = np.meshgrid(np.fft.fftfreq(n) * n, np.fft.fftfreq(n) * n)
    noise = lambda lo, hi, stretch=1.0: np.real(
        np.fft.ifft2(np.fft.fft2(r.normal(size=(n, n))) * np.exp(-(((np.hypot(fx, fy * stretch) - lo) / hi) ** 2)))
    )
    level = lambda a: a / a.std()
    shade = 0.885 + 0.020 * level(noise(4, 4)) + 0.020 * level(noise(14, 8)) + 0.026 * level(noise(70, 40, 0.45))
    s = Canvas(n, n)
    _scatter(s, random.Random(8), 2600, 0.09, _blade)
    over = lambda below, a: below * (1 - a[..., 3:]) + a[..., :3] * a[..., 3:]
    drawn = lambda canvas: np.asarray(canvas.image()).astype(float) / 255
    a, b = (np.array(c) for c in greens(look))
    lit = _mown(look["mow"], n)[..., None]
    out = over(shade[..., None], drawn(s)) * (a * lit + b * (1 - lit))
    s = Canvas(n, n)
    _litter(s, look.get("litter"))
    return Image.fromarray((over(out, drawn(s)).clip(0, 1) * 255).astype(np.uint8), "RGB")


def greens(look):
    """Deep enough for full sun."""
    return [tuple(max(0.0, (0.5 + (v - 0.5) * 1.12) * 0.86) for v in rgb(c)) for c in look["grass"]]


def lawn_of(look, reach=56):
    """The lawn, up to behind the boards. It is lightest round the pitch; at night it is in the floodlights' pool."""
    s, c, dim = Shape(), M["ground_middle_z"], look.get("pool", (0.66, 0.8, 0.8))

    def lay(points, faces, lit=1.0):
        far = [min(1, max(0, (math.hypot(x, z - c) - 9) / 24)) for x, _, z in points]
        colours = [[v * lit for v in mix(WHITE, dim, f * f * (3 - 2 * f))] for f in far]
        s.add(points, faces, [(x / TILE, z / TILE) for x, _, z in points], colours)

    if look["mow"] in ("rings", "rays"):
        rings = look["mow"] == "rings"
        wide, around = (2, 36) if rings else (8, 96)
        for r in range(0, reach, wide):
            for k in range(around):
                corners = ((k, r), (k, r + wide), (k + 1, r + wide), (k + 1, r))
                p = [(math.cos(t * TAU / around) * d, 0, c + math.sin(t * TAU / around) * d) for t, d in corners]
                lay(p, [(0, 2, 1), (0, 3, 2)], 1.0 if (r // wide if rings else k // 4) % 2 else look["shade"])
    else:  # whole tiles, so that the picture's place is exact
        places = range(-reach, reach + 1, 8)
        n = len(places)
        corners = [j * n + i for j in range(n - 1) for i in range(n - 1)]
        lay([(x, 0, 8 + z) for z in places for x in places], [f for k in corners for f in ((k, k + n + 1, k + 1), (k, k + n, k + n + 1))])
    return s.mesh()


# ---- pitches ------------------------------------------------------------------------------------------------------

# The colour of the pitch and of its untrodden sides, how cracked it is, and whether grass or snow is left on it. The middle
# is always as light as straw, so that shadow, ring and glowing places are clear on it, also for players who can't tell red
# from green.
SOILS = {
    "straw": dict(colour="#e8cd97"),
    "red clay": dict(colour="#ebbba2", sides="#cc6640", cracks=0.25),
    "baked clay": dict(colour="#eebb9e", sides="#bd552c", cracks=1.0),
    "ochre": dict(colour="#e6c79c", sides="#e0983c", cracks=0.6),
    "slate": dict(colour="#a6aab3", sides="#7b7f8e", cracks=0.5),
    "green top": dict(colour="#e3dfae", sides="#a9bd72", grass=1.0),
    "mud": dict(colour="#cbb295", sides="#8a6a4c", wet=1.0),
    "coral": dict(colour="#d6a899", sides="#e8917f"),
    "frozen": dict(colour="#b6ab9e", cracks=0.2, snow=1.0),
    "blossom": dict(colour="#d6b596", sides="#d9a48e"),
    "loam": dict(colour="#d9b795", sides="#a97850"),
    "plum": dict(colour="#c9a9b4", sides="#8f6f9a"),
}


def _cracks(s, q, w, h, metre, colour, much):
    """Dried plates: a bent net of which a part has opened."""
    cell = 0.62 * metre
    nx, ny = round(w / cell) + 1, round(h / cell) + 1
    p = {
        (i, j): ((i + 0.5 * (j % 2)) * cell + q.uniform(-0.28, 0.28) * cell, j * cell + q.uniform(-0.28, 0.28) * cell)
        for i in range(-1, nx + 1)
        for j in range(-1, ny + 1)
    }
    for (i, j), a in p.items():
        for to in ((i + 1, j), (i + j % 2, j + 1), (i + j % 2 - 1, j + 1)):
            if to not in p or q.random() > 0.30 + 0.45 * much:
                continue
            b = p[to]
            bent = ((a[0] + b[0]) / 2 + q.uniform(-0.12, 0.12) * cell, (a[1] + b[1]) / 2 + q.uniform(-0.12, 0.12) * cell)
            wide = q.uniform(1.6, 4.2) * (0.6 + 0.6 * much)
            s.path((a[0] + 2, a[1] + 2), (bent[0] + 2, bent[1] + 2), (b[0] + 2, b[1] + 2)).stroke(light(colour, 0.5), wide, 0.45)
            s.path(a, bent, b).stroke(dark(colour, 0.60), wide, 0.42 + 0.2 * much)


def _grown_in(s, q, w, h, greens):
    """The lawn's blades over the edge, as far as the lines. Without them, the pitch would look like a carpet."""
    for wide in (26, 12):
        s.box(0, 0, w, h).stroke(dark(rgb(greens[1]), 0.6), wide, 0.13)
    place = lambda across, along, turned: (along, across) if turned else (across, along)
    for turned, wide, long, count in ((False, w, h, 800), (True, h, w, 200)):
        for k in range(2 * count):
            along, far, lean = q.random() * long, min(30, 6 + q.expovariate(0.12)), q.uniform(-8, 8)
            edge, inwards = ((0, 1), (wide, -1))[k % 2]
            colour = dark(mix(rgb(greens[0]), rgb(greens[1]), q.random()), q.uniform(0.74, 0.95))
            s.path(place(edge - 4 * inwards, along, turned), place(edge + far * inwards, along + lean, turned))
            s.stroke(colour, q.uniform(3, 7), 0.9)


def pitch(soil):
    look = dict(cracks=0.0, grass=0.0, wet=0.0, snow=0.0) | SOILS[soil]
    half, z0, z1 = pitch_size()
    w, h = 512, 2048
    s, q = Canvas(w, h, 0.75), random.Random(5)
    px, pz = w / (2 * half), h / (z1 - z0)
    x, y = lambda m: w / 2 + m * px, lambda z: (z - z0) * pz
    clay = rgb(look["colour"])
    s.box(0, 0, w, h).fill(clay)
    if "sides" in look:
        side = rgb(look["sides"])
        for k in range(260):
            a, b = q.random() * h, abs(q.gauss(0, 0.05)) * w
            for x0 in (b, w - b):
                s.oval(x0, a, w * 0.09, q.uniform(50, 130)).fill(side, 0.12)
    for k in range(9):  # rolled lengthways
        s.box(k * w / 9, 0, w / 18, h).fill(light(clay, 0.33), 0.40)
    for _ in range(700):
        s.oval(q.random() * w, q.random() * h, q.uniform(4, 26), q.uniform(10, 70)).fill(
            q.choice([dark(clay, 0.9), light(clay, 0.45), dark(clay, 0.85)]), 0.08
        )
    if look["wet"]:
        for _ in range(26):
            s.oval(q.random() * w, q.random() * h, q.uniform(30, 110), q.uniform(40, 150)).fill(dark(clay, 0.72), 0.16)
    if look["grass"]:
        for _ in range(15000):
            a, b = q.random() * w, q.random() * h
            s.path((a, b), (a + q.uniform(-4, 4), b - q.uniform(8, 22))).stroke(rgb(q.choice(["#7fae4e", "#98bf5e", "#6a9c44"])), 2, 0.34)
    if look["cracks"]:
        _cracks(s, q, w, h, px, clay, look["cracks"])
    for _ in range(150):  # ball marks
        a, b = q.random() * w, q.random() * h
        s.path((a, b), (a + q.uniform(-10, 10), b + q.uniform(8, 26))).stroke(dark(clay, 0.74), 1.6, 0.30)
    for end, sign in ((M["striker_wicket_z"], 1), (M["bowler_wicket_z"], -1)):
        worn = dark(clay, 0.76)
        s.oval(w / 2, y(end + sign * 1.5), w * 0.30, 1.1 * pz).glow(
            w / 2, y(end + sign * 1.5), 1.2 * pz, (0, (*worn, 0.42)), (1, (*worn, 0))
        )
        line, crease = 0.055, M["crease_distance"]
        white = (0.99, 0.99, 0.97)
        s.path((x(-1.32), y(end)), (x(1.32), y(end))).stroke(white, line * pz)
        s.path((x(-half * 0.97), y(end + sign * crease)), (x(half * 0.97), y(end + sign * crease))).stroke(white, line * pz)
        for k in (-1, 1):
            s.path((x(k * 1.32), y(end - sign * 1.15)), (x(k * 1.32), y(end + sign * crease))).stroke(white, line * px)
    _grown_in(s, q, w, h, next(look["grass"] for look in STADIUMS if look["soil"] == soil))
    if look["snow"]:  # swept to both sides
        for k in range(240):
            b, r = q.random() * h, q.uniform(12, 34)
            s.oval(q.choice((0, w)), b, r, r * 1.6).fill(rgb("#f4faff"), 0.8)
    return s.image().convert("RGB")


def apron(look):
    """Earth between rope and boards: the middle of the pitch's own picture, mirrored back and forth so that it tiles. It is
    darker, because it isn't trodden."""
    s, around, c, soil = Shape(), 36, M["ground_middle_z"], SOILS[look["soil"]]
    s.paint(colour=tuple(min(1, a / b) for a, b in zip(rgb(soil["sides"]), rgb(soil["colour"]))))
    edges = [
        (M["rope_radius"] + 1.4, 0.36),
        (M["rope_radius"] + 8.5, 0.64),
        (M["rope_radius"] + 15, 0.36),
        (M["boards_radius"] + 0.3, 0.64),
    ]
    for (near, v0), (far, v1) in zip(edges, edges[1:]):
        for k in range(around * 2):
            a, b = (t / around / 2 * TAU for t in (k, k + 1))
            u0, u1 = (0.25, 0.75) if k % 2 else (0.75, 0.25)
            p = [(math.cos(t) * r, 0.02, c + math.sin(t) * r) for t, r in ((a, near), (a, far), (b, far), (b, near))]
            s.add(p, [(0, 2, 1), (0, 3, 2)], [(u0, v0), (u0, v1), (u1, v1), (u1, v0)])
    return s.mesh()


def earth(look):
    """Its colour as it is seen in the light there: for worn grass and for dust."""
    bright = lambda t: [a * 0.9 + b for a, b in zip(t["sunlight"], t["sky"])]
    seen = [
        c * min(1, (a / b) ** 0.45)
        for c, a, b in zip(rgb(SOILS[look["soil"]]["colour"]), bright(TIMES[look["time"]]), bright(TIMES["day"]))
    ]
    return "#" + "".join(f"{round(c * 255):02x}" for c in seen)


# ---- files --------------------------------------------------------------------------------------------------------


def file_of(name):
    return name.replace(" ", "_")


def textures():
    for folder in ("turf", "pitches"):
        files.clear("assets", "textures", folder)
    for look in STADIUMS:
        files.write_picture("textures", f"turf/{file_of(look['name'])}", lawn(look), 40)
    for soil in sorted({look["soil"] for look in STADIUMS}):
        files.write_picture("textures", f"pitches/{file_of(soil)}", pitch(soil), 40)
