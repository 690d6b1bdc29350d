"""Stands, roofs, floodlights and score boards, from a stadium's row."""
import math

import numpy as np

from ground import hoop
from lofts import Shape, egg, rounded_box, sheet, tube
from maths import TAU, X, Y, Z, unit, vec
from paint import WHITE, dark, light, mix, rgb, shaded
from stadium_looks import LOOKS, MIDDLE, R, TIERS

# the landscape behind the stands, by kind
OUTSIDE = dict(
    hills=rgb("#4f9a52"), coast=rgb("#f0d9a0"), city=rgb("#8f9aa8"), town=rgb("#c9a27c"), mesa=rgb("#dba86c"), snow=rgb("#5a8f66")
)


CROWD_ROUND = 19  # times the crowd's picture goes round the ground
ROWS = (9, 9, 9)  # of seats in each tier
PICTURED = 7  # in the crowd's picture: each is so high on its step
ROW_HEIGHT, LEANS = 1.05, 0.35
LIT_ROWS = 5  # of each tier: the roof's shadow lies on those behind
STEP = (0.17, 0.21, 0.42)  # dark, so that the people stand out


def spot(a, out=0.0, up=0.0):
    return vec(math.cos(a * TAU) * (R + out), up, MIDDLE + math.sin(a * TAU) * (R + out))


def step(tier, row):
    """How far out and how high the people of a row have their feet."""
    (o0, h0), (o1, h1) = TIERS[tier]
    return o0 + (o1 - o0) * row / ROWS[tier], h0 + (h1 - h0) * row / ROWS[tier]


def _people(s, steps, tier, sides, arc, own, stone):
    """Row behind row, each upright on its step, so that no spectator looks stretched from any direction."""
    for row in range(ROWS[tier]):
        (o, h), (next_o, next_h) = step(tier, row), step(tier, row + 1)
        picture, others = (3 * row + 2 * tier) % PICTURED, row // PICTURED + tier  # a repeated spectator sits elsewhere
        card = [(o, h, (picture + 1) / PICTURED), (o + LEANS, h + ROW_HEIGHT, picture / PICTURED)]
        in_light = row < LIT_ROWS
        hoop(s.paint(colour=own if in_light else shaded(own, 0.95)), card, R, sides, uv=CROWD_ROUND, arc=arc, first=0.37 * others)
        hoop(steps.paint(colour=stone if in_light else shaded(stone)), [card[1], (next_o, next_h, 0)], R, sides, arc=arc)


def stands(look):
    """The building (with roof and towers), the five crowd sections, and the parts that shine at night."""
    s, crowd, lamps = Shape(), [Shape() for _ in range(5)], Shape()
    s.shining = lamps
    wall, seat, roof, trim = (rgb(look[k]) for k in ("wall", "seat", "roof", "trim"))
    s.paint(colour=mix(wall, (0.5, 0.55, 0.6), 0.35))
    hoop(s, [(-4.4, 0.015, 0), (0, 0.02, 0)], R, 72)
    s.paint(colour=OUTSIDE[look["back"]])
    hoop(s, [(-0.5, -0.1, 0), (100, -0.1, 0)], R, 48)
    for a0, a1, tiers, kind in look["arcs"]:
        n = max(8, round((a1 - a0) * 72))
        arc = dict(r=R, sides=n, arc=(a0, a1))
        if not tiers:
            _bank(s, crowd, look, a0, a1)
            continue
        s.paint(colour=dark(seat, 0.8))
        hoop(s, [(0, 0, 0), (0, 1.5, 0), (1.2, 1.9, 0)], **arc)
        for k in range(tiers):
            o1, h1 = TIERS[k][1]
            sections = (0,) if k == 0 else (1,) if k == 1 else (2, 3, 4)
            for j, section in enumerate(sections):
                part = (a0 + (a1 - a0) * j / len(sections), a0 + (a1 - a0) * (j + 1) / len(sections))
                own, stone = mix(WHITE, light(seat, 0.4), 0.1), mix(dark(seat, 0.5), STEP, 0.6)
                _people(crowd[section], s, k, max(4, n // len(sections)), part, own, stone)
            s.paint(colour=wall)
            hoop(s, [(o1, h1, 0), (o1 + 0.1, h1 + 1.1, 0)], **arc)
            if k < tiers - 1:  # the next tier's front, with a band in the club's colour
                h2 = TIERS[k + 1][0][1]
                s.paint(colour=shaded(wall, 0.6))
                hoop(s, [(o1 + 0.1, h1 + 1.1, 0), (o1 + 0.1, h2 - 1.5, 0)], **arc)
                s.paint(colour=trim)
                hoop(s, [(o1 - 0.6, h2 - 1.5, 0), (o1 - 0.6, h2 - 0.5, 0)], **arc)
                s.paint(colour=wall)
                hoop(s, [(o1 + 0.1, h2 - 1.5, 0), (o1 - 0.6, h2 - 1.5, 0)], **arc)
                hoop(s, [(o1 - 0.6, h2 - 0.5, 0), (o1 + 0.4, h2, 0)], **arc)
        (o, h) = TIERS[tiers - 1][1]
        s.paint(colour=shaded(wall, 0.6))
        hoop(s, [(o + 0.1, h + 1.1, 0), (o + 0.1, h + 4.4, 0)], **arc)
        _ends(s, a0, a1, tiers, wall)
        ROOFS[kind](s, look, a0, a1, o, h + 4.4, n, roof, trim, wall)
        # the highest tier's boxes: a row of warm windows
        lamps.paint(colour=(1.0, 0.93, 0.72))
        for i in range(n):
            x = (a0 + (a1 - a0) * (i + 0.2) / n, a0 + (a1 - a0) * (i + 0.8) / n)
            hoop(lamps, [(o + 0.02, h + 2.0, 0), (o + 0.02, h + 3.3, 0)], R, 1, arc=x)
    top = max([a[2] for a in look["arcs"]])
    _towers(s, lamps, look["towers"], TIERS[max(top, 1) - 1][1], wall)
    _scoreboard(s, look, top)
    return s.mesh(), [c.mesh() if c.parts else None for c in crowd], lamps.mesh() if lamps.parts else None


def _bank(s, crowd, look, a0, a1):
    """A grass slope with people sitting on it."""
    n = round((a1 - a0) * 72)
    s.paint(colour=rgb(look["grass"][1]))
    hoop(s, [(0, 0, 0), (3, 1.4, 0), (14, 5.5, 0), (20, 6.2, 0)], R, n, arc=(a0, a1))
    for o, h in ((4, 2.0), (7.5, 3.3), (11, 4.6)):  # one of the picture's seven rows each
        crowd[0].paint(colour=WHITE)
        hoop(crowd[0], [(o, h - 0.35, 1.86 / PICTURED), (o + 0.35, h + 0.75, 1 / PICTURED)], R, n, uv=CROWD_ROUND, arc=(a0 + 0.01, a1 - 0.01))


def _ends(s, a0, a1, tiers, wall):
    """Side walls where a stand stops."""
    if a1 - a0 > 0.999:
        return
    s.paint(colour=dark(wall, 0.85))
    outline = [(0, 0), (1.2, 1.9)]
    for k in range(tiers):
        outline += [(TIERS[k][0][0], TIERS[k][0][1]), (TIERS[k][1][0], TIERS[k][1][1] + 0.9)]
    o, h = TIERS[tiers - 1][1]
    outline += [(o + 0.1, h + 4.4), (o + 3, h + 4.4)]
    for a, flip in ((a0, False), (a1, True)):
        top, foot = [spot(a, *p) for p in outline], [spot(a, p[0], 0) for p in outline]
        p, n = np.array(top + foot), len(outline)
        faces = [f for k in range(n - 1) for f in ((k, k + 1, n + k), (k + 1, n + k + 1, n + k))]
        s.add(p, [f[::-1] if flip else f for f in faces])


# ---- roofs: from the back wall's top (out, up) towards the field ---------------------------------------------------


def _both(s, rings, colour, below, r, sides, arc):
    """A thin roof, laid in panels. Below, each hangs from a girder."""
    edges = np.linspace(*arc, sides + 1)
    for k in range(sides):
        s.paint(colour=dark(below, 0.9) if k % 2 else below)
        hoop(s, rings, r, 1, arc=(edges[k], edges[k + 1]))
        s.paint(colour=light(below, 0.3))
        hoop(s, [(o, h - 0.08, v) for o, h, v in rings], r, 1, arc=(edges[k], edges[k] + 0.0009))
        s.paint(colour=dark(colour, 0.84) if k % 2 else colour)
        hoop(s, [(o, h + 0.12, v) for o, h, v in rings[::-1]], r, 1, arc=(edges[k], edges[k + 1]))
    _seams(s, [(o, h + 0.15, v) for o, h, v in rings[::-1]], colour, r, edges)


def _seams(s, rings, colour, r, edges, each=4, wide=0.0003):
    """Ribs of sheet metal down the slope, each with its shadow, and joints across it."""
    for a, b in zip(edges, edges[1:]):
        for rib in np.linspace(a, b, each + 1)[:-1]:
            hoop(s.paint(colour=light(colour, 0.35)), rings, r, 1, arc=(rib, rib + wide))
            hoop(s.paint(colour=dark(colour, 0.62)), rings, r, 1, arc=(rib + wide, rib + 2 * wide))
    s.paint(colour=dark(colour, 0.7))
    for (o0, h0, _), (o1, h1, _) in zip(rings, rings[1:]):
        for part in np.arange(0.25, 0.99, 0.25):
            at = lambda t: (o0 + (o1 - o0) * t, h0 + (h1 - h0) * t, 0)
            hoop(s, [at(part), at(part + 0.01)], r, len(edges) - 1, arc=(edges[0], edges[-1]))


def _flat(s, look, a0, a1, o, h, n, roof, trim, wall):
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 2, h - 0.2, 0), (o - 10, h + 1.4, 0)], roof, shaded(roof, 0.66), **arc)
    s.paint(colour=trim)
    hoop(s, [(o - 10, h + 0.9, 0), (o - 10.1, h + 2.1, 0)], **arc)


def _pitched(s, look, a0, a1, o, h, n, roof, trim, wall):
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 4, h - 0.4, 0), (o - 3, h + 3.2, 0), (o - 10.5, h - 0.2, 0)], roof, shaded(roof, 0.55), **arc)
    s.paint(colour=trim)
    hoop(s, [(o - 10.5, h - 0.75, 0), (o - 10.55, h + 0.15, 0)], **arc)


def _bays(kind, a0, a1):
    return max(3, round((a1 - a0) * dict(sails=20, arches=40, battlements=12)[kind]))


def _sails(s, look, a0, a1, o, h, n, roof, trim, wall):
    count = _bays("sails", a0, a1)
    for k in range(count):
        x0, x1 = a0 + (a1 - a0) * k / count, a0 + (a1 - a0) * (k + 1) / count
        grid = np.array(
            [
                [
                    spot(x0 + (x1 - x0) * u, o + 3 - v * 14, h + 1 + 3.6 * math.sin(u * math.pi) * (1 - 0.35 * v) + 2.2 * v - 1.4 * v * v)
                    for u in np.linspace(0, 1, 7)
                ]
                for v in np.linspace(0, 1, 5)
            ]
        )
        cloth = roof if k % 2 else mix(roof, trim, 0.16)
        sheet(s.paint(colour=cloth), grid[::-1], both=False)
        sheet(s.shining.paint(colour=mix(cloth, (0.80, 0.84, 0.92), 0.35)), grid, both=False)  # light falls through it
        s.paint(colour=light(wall, 0.4))
        tube(s, [spot(x0, o - 10.4, h - 9), spot(x0, o - 10.4, h + 5.2)], 0.17, 5, caps="")


def _arches(s, look, a0, a1, o, h, n, roof, trim, wall):
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 3, h, 0), (o - 9, h + 0.8, 0)], roof, shaded(wall, 0.64), **arc)
    count = _bays("arches", a0, a1)
    for k in range(count):  # a colonnade: posts with round arches between
        x0, x1 = a0 + (a1 - a0) * k / count, a0 + (a1 - a0) * (k + 1) / count
        u = np.linspace(0, 1, 9)
        top = [spot(x0 + (x1 - x0) * t, o - 9, h + 0.9) for t in u]
        low = [spot(x0 + (x1 - x0) * t, o - 9, h - 2.4 + 2.5 * math.sqrt(max(0, 1 - (2 * t - 1) ** 2)) * 0.95) for t in u]
        p = np.array(low + top)
        s.paint(colour=wall)
        s.add(p, [f for i in range(8) for f in ((i, i + 1, 9 + i), (i + 1, 10 + i, 9 + i))])
        tube(s, [spot(x0, o - 9, h - 8.6), spot(x0, o - 9, h - 2.2)], 0.28, 6, caps="")
    s.paint(colour=trim)
    hoop(s, [(o - 9.1, h + 0.8, 0), (o - 9.1, h + 1.5, 0)], **arc)


def _battlements(s, look, a0, a1, o, h, n, roof, trim, wall):
    s.paint(colour=wall)
    count = round((a1 - a0) * 110)
    hoop(s, [(o, h - 0.4, 0), (o, h + 0.6, 0), (o + 1.6, h + 0.6, 0)], r=R, sides=n, arc=(a0, a1))
    for k in range(count):
        x0 = a0 + (a1 - a0) * k / count
        w = (a1 - a0) / count * 0.55
        hoop(s, [(o, h + 0.6, 0), (o, h + 2.0, 0), (o + 1.4, h + 2.0, 0)], R, 1, arc=(x0, x0 + w))
    count = _bays("battlements", a0, a1)
    for k in range(count):  # awnings on poles
        x0, w = a0 + (a1 - a0) * (k + AWNING[0]) / count, (a1 - a0) / count * AWNING[1]
        _both(s, [(o - 0.2, h - 0.3, 0), (o - 8, h - 2.6, 0)], roof if k % 2 else trim, shaded(roof, 0.72), r=R, sides=4, arc=(x0, x0 + w))
        s.paint(colour=dark(wall, 0.6))
        for a in (x0, x0 + w):
            tube(s, [spot(a, o - 7.8, h - 10), spot(a, o - 7.8, h - 2.5)], 0.12, 4, caps="")


def _domes(s, look, a0, a1, o, h, n, roof, trim, wall):
    _arches(s, look, a0, a1, o, h, n, roof, trim, wall)
    count = max(3, round((a1 - a0) * 14))
    for k in range(count):
        c = spot(a0 + (a1 - a0) * (k + 0.5) / count, o - 3, h + 1.2)
        big = 1.5 if k % 2 else 1.0
        s.paint(colour=wall)
        tube(s, [c, c + Y * 1.4 * big], 2.0 * big, 10, caps="")
        s.paint(colour=roof)
        b = np.linspace(0, 1, 7)
        from lofts import loft

        r = np.array([2.0, 2.45, 2.5, 2.1, 1.35, 0.55, 0.08]) * big
        loft(s, c + np.outer(1.4 * big + b * 4.2 * big, Y), X, Z, r, r, 12, crisp=True)
        s.paint(colour=trim)
        egg(s, c + Y * 5.9 * big, (0.28 * big, 0.55 * big, 0.28 * big), 6, 4)


def _ring(s, look, a0, a1, o, h, n, roof, trim, wall):
    """A floating ring of cloth, held by a white truss."""
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 4, h + 1, 0), (o - 4, h + 3.4, 0), (o - 16, h + 2.2, 0)], roof, shaded(roof, 0.72), **arc)
    s.paint(colour=trim)
    hoop(s, [(o - 16, h + 1.6, 0), (o - 16.1, h + 3.2, 0)], **arc)
    s.paint(colour=light(wall, 0.6))
    for k in range(36):
        a, b = a0 + (a1 - a0) * k / 36, a0 + (a1 - a0) * (k + 1) / 36
        tube(s, [spot(a, o + 4, h + 1), spot(b, o - 16, h + 2.1)], 0.16, 4, caps="")
        tube(s, [spot(b, o + 4, h + 1), spot(a, o - 16, h + 2.1)], 0.16, 4, caps="")


AWNING = 0.12, 0.76  # of a bay: where it begins, and how wide it is


def masts(look):
    """Where posts that hold a roof stand among the lower seats, in turns."""
    found = []
    for a0, a1, tiers, kind in look["arcs"]:
        if tiers != 1 or kind not in ("sails", "arches", "battlements"):
            continue
        count = _bays(kind, a0, a1)
        in_bay = (AWNING[0], sum(AWNING)) if kind == "battlements" else (0,)
        found += [(a0 + (a1 - a0) * (k + part) / count) % 1 for k in range(count) for part in in_bay]
    return sorted(found)


ROOFS = {f.__name__[1:]: f for f in (_flat, _pitched, _sails, _arches, _battlements, _domes, _ring)}


def _top(mesh, at):
    """How high the highest face over a place is."""
    a, b, c = (mesh.p[mesh.i[:, k]] for k in range(3))
    side = lambda p, q: (q[:, 0] - p[:, 0]) * (at[2] - p[:, 2]) - (q[:, 2] - p[:, 2]) * (at[0] - p[:, 0])
    u, v, w = side(b, c), side(c, a), side(a, b)
    area = u + v + w
    over = (np.abs(area) > 1e-9) & (np.minimum(np.minimum(u * area, v * area), w * area) >= 0)
    return max(((u * a[:, 1] + v * b[:, 1] + w * c[:, 1])[over] / area[over]).tolist(), default=0)


def roofs():
    """Where a ball can come down on a roof: stadium, direction in turns, metres from the middle, and up."""
    for i, look in enumerate(LOOKS):
        building = stands(look)[0]
        for k in range(90):
            a = k / 90
            for a0, a1, tiers, _ in look["arcs"]:
                if tiers and any(a0 + 0.008 < a + t < a1 - 0.008 or a1 - a0 >= 1 for t in (0, 1)):
                    out, up = TIERS[tiers - 1][1]
                    top = _top(building, spot(a, out - 3.5))
                    if top > up + 1.5:
                        yield i, f"{a:.4f}", f"{R + out - 3.5:g}", f"{top:.2f}"
                    break


def floodlight(look):
    """How far out and how high the middle of a floodlight is; nothing if there is none."""
    out, up = TIERS[max(max(a[2] for a in look["arcs"]), 1) - 1][1]
    return (R + out + 6, up + 21) if look["towers"] else ()


def _towers(s, lamps, count, top, wall):
    for k in range(count):
        a = (0.125 + k / count) % 1  # four, in the corners
        c = spot(a, top[0] + 6)
        inward = unit((c - vec(0, 0, MIDDLE)) * (-1, 0, -1))
        side, head = unit(np.cross(Y, inward)), c + Y * (top[1] + 21)
        s.paint(colour=dark(wall, 0.66))
        for x in (-1, 1):
            tube(s, [c + side * x * 1.8, head + side * x * 0.9 - Y * 2], 0.32, 5, caps="")
        for j in range(6):
            y = (top[1] + 17) * j / 6
            tube(s, [c + side * (1.8 - 0.15 * j) + Y * y, c - side * (1.65 - 0.15 * j) + Y * (y + (top[1] + 17) / 6)], 0.13, 4, caps="")
        s.paint(colour=(0.30, 0.34, 0.44))
        plate = [head + side * x * 5.0 + Y * y for x, y in ((-1, -2.9), (1, -2.9), (1, 2.9), (-1, 2.9))]
        s.add(np.array(plate) + inward * 0.5, [(0, 1, 2), (0, 2, 3)])
        s.add(np.array(plate) + inward * 0.3, [(0, 2, 1), (0, 3, 2)])
        lamps.paint(colour=(1, 1, 0.94))
        for i in range(5):
            for j in range(3):
                m = head + side * (i - 2) * 1.9 + Y * (j - 1) * 1.75 + inward * 0.62
                lamps.add(
                    [m + side * math.cos(t * TAU / 16) * 0.72 + Y * math.sin(t * TAU / 16) * 0.72 for t in range(16)],
                    [(0, t, t + 1) for t in range(1, 15)],
                )


# Lamps of the score board, row by row from above.
LETTERS = """
.###. ####. ##### .###. #...# ##### #####
#...# #...# ..#.. #...# #..#. #.... ..#..
#.... #...# ..#.. #.... #.#.. #.... ..#..
#.... ####. ..#.. #.... ##... ####. ..#..
#.... #.#.. ..#.. #.... #.#.. #.... ..#..
#...# #..#. ..#.. #...# #..#. #.... ..#..
.###. #...# ##### .###. #...# ##### ..#..
""".split("\n")[1:-1]


def _scoreboard(s, look, top):
    """Stands behind the striker, above the first tier."""
    c = spot(0.75, 15 if top < 2 else 27, 17 if top < 2 else 32.6)
    rounded_box(s.paint(colour=(0.10, 0.13, 0.24)), c, (17, 6.4, 1.2), 0.4, 2)
    rounded_box(s.paint(colour=rgb(look["trim"])), c + Y * 3.9, (17.6, 1.3, 1.4), 0.4, 2)
    s.shining.paint(colour=(1.0, 0.80, 0.26))
    apart, high = 0.33, 1.75  # so high that no roof hides them
    for row, line in enumerate(LETTERS):
        for column, lamp in enumerate(line):
            if lamp == "#":
                m = c + X * apart * (column - (len(line) - 1) / 2) + Y * (high - apart * (row - 3)) + Z * 0.64
                around = [m + X * x * 0.14 + Y * y * 0.14 for x, y in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
                s.shining.add(np.array(around), [(0, 1, 2), (0, 2, 3)])
    for x in (-6, 6):
        tube(s.paint(colour=dark(rgb(look["wall"]), 0.6)), [(c[0] + x, 0, c[2]), c + X * x - Y * 3], 0.4, 5, caps="")
