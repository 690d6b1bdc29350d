"""Fourteen stadiums as rows of one table: stands, roofs, crowd, what lies behind them, and the light of three times of day."""
import math
import random

import numpy as np

import files
import preview
from ground import grass, hoop
from lofts import Shape, egg, rounded_box, set_detail, sheet, tube
from maths import TAU, X, Y, Z, unit, vec
from measures import M
from paint import BLACK, WHITE, Canvas, dark, light, mix, rgb
from people import HAIRS, SKINS

R, MIDDLE = M["stands_radius"], M["ground_middle_z"]

# sun (to it, colour), light from above and below, haze, sky from top to horizon, clouds, stars
TIMES = {
    "day": dict(
        sun=(0.42, 0.66, 0.72),
        sunlight=(1.30, 1.16, 0.95),
        sky=(0.58, 0.67, 0.84),
        ground=(0.36, 0.37, 0.31),
        haze=(0.70, 0.86, 0.98),
        thickness=0.0006,
        top="#1f7fe0",
        horizon="#c9ecff",
        cloud=(1, 1, 1),
        clouds=0.92,
        stars=0,
    ),
    "dusk": dict(
        sun=(-0.62, 0.42, 0.62),
        sunlight=(1.62, 1.10, 0.72),
        sky=(0.68, 0.60, 0.86),
        ground=(0.44, 0.37, 0.34),
        haze=(1, 0.74, 0.58),
        thickness=0.0009,
        top="#4a3aa0",
        horizon="#ffb37c",
        cloud=(1, 0.78, 0.74),
        clouds=0.85,
        stars=40,
    ),
    "night": dict(
        sun=(0.30, 0.80, 0.50),
        sunlight=(1.12, 1.18, 1.34),
        sky=(0.40, 0.48, 0.80),
        ground=(0.26, 0.32, 0.34),
        haze=(0.16, 0.24, 0.52),
        thickness=0.0009,
        top="#070c30",
        horizon="#3450a8",
        cloud=(0.42, 0.50, 0.80),
        clouds=0.35,
        stars=320,
    ),
}

# Every arc: from, to (turns; .25 is the bowler's end, .75 the striker's), tiers, roof.
LOOKS = [
    dict(
        name="village",
        time="day",
        grass=("#7cc653", "#6fb848"),
        mow="stripes",
        seat="#c9783f",
        wall="#f3ead8",
        roof="#b5482e",
        trim="#ffffff",
        back="hills",
        arcs=[(0.64, 0.86, 1, "pitched"), (0.89, 1.15, 0, ""), (0.18, 0.32, 1, "pitched"), (0.35, 0.61, 0, "")],
        towers=0,
    ),
    dict(
        name="harbour",
        time="day",
        grass=("#74c552", "#66b646"),
        mow="checks",
        seat="#2a8fd8",
        wall="#eef4fa",
        roof="#ffffff",
        trim="#ff7a3d",
        back="coast",
        arcs=[(0, 1, 1, "sails")],
        towers=4,
    ),
    dict(
        name="old town",
        time="day",
        grass=("#6cbc49", "#5eae3e"),
        mow="stripes",
        seat="#a84a32",
        wall="#e6c79a",
        roof="#c86a3f",
        trim="#fff1cf",
        back="town",
        arcs=[(0.13, 0.62, 1, "arches"), (0.64, 1.11, 1, "arches")],
        towers=4,
    ),
    dict(
        name="garden",
        time="day",
        grass=("#80cc55", "#72be4a"),
        mow="rings",
        seat="#2f9a5e",
        wall="#f2f5ee",
        roof="#2f7d4f",
        trim="#ffd23f",
        back="hills",
        arcs=[(0.63, 0.87, 2, "flat"), (0.90, 1.10, 1, "pitched"), (0.13, 0.37, 2, "flat"), (0.40, 0.60, 1, "pitched")],
        towers=4,
    ),
    dict(
        name="steel works",
        time="dusk",
        grass=("#5fae4b", "#53a041"),
        mow="across",
        seat="#d0533a",
        wall="#8a93a5",
        roof="#5a6478",
        trim="#ffb31a",
        back="city",
        arcs=[(0, 1, 2, "flat")],
        towers=4,
    ),
    dict(
        name="desert fort",
        time="dusk",
        grass=("#7ab851", "#6caa46"),
        mow="rays",
        seat="#c0562f",
        wall="#e2b27a",
        roof="#f7e3bd",
        trim="#18a0a0",
        back="mesa",
        arcs=[(0.60, 0.90, 2, "battlements"), (0.91, 1.59, 1, "battlements")],
        towers=4,
    ),
    dict(
        name="river bend",
        time="day",
        grass=("#6fc155", "#61b349"),
        mow="tiles",
        seat="#5a48c8",
        wall="#f0f2fa",
        roof="#8f7bff",
        trim="#ffffff",
        back="city",
        arcs=[(0, 1, 2, "sails")],
        towers=4,
    ),
    dict(
        name="mountain",
        time="day",
        grass=("#66b85a", "#58aa4e"),
        mow="checks",
        seat="#1f6fb8",
        wall="#dfe7ee",
        roof="#a5573a",
        trim="#ffffff",
        back="snow",
        arcs=[(0.59, 0.91, 1, "pitched"), (0.96, 1.21, 1, "pitched"), (0.29, 0.54, 1, "pitched")],
        towers=4,
    ),
    dict(
        name="palace",
        time="dusk",
        grass=("#6ab84e", "#5daa43"),
        mow="rings",
        seat="#b02f62",
        wall="#ffdcc0",
        roof="#ffb83a",
        trim="#ffffff",
        back="town",
        arcs=[(0, 1, 2, "domes")],
        towers=4,
    ),
    dict(
        name="bay lights",
        time="night",
        grass=("#4fb05c", "#43a250"),
        mow="stripes",
        seat="#0f8a98",
        wall="#c9d8ee",
        roof="#18c3c9",
        trim="#ff5d8f",
        back="city",
        arcs=[(0, 1, 2, "ring")],
        towers=4,
    ),
    dict(
        name="green dome",
        time="night",
        grass=("#56b44c", "#4aa641"),
        mow="tiles",
        seat="#1a8f4a",
        wall="#dfe9f2",
        roof="#27c46a",
        trim="#ffffff",
        back="hills",
        arcs=[(0, 1, 2, "sails")],
        towers=4,
    ),
    dict(
        name="lantern hall",
        time="night",
        grass=("#5cb04a", "#50a23f"),
        mow="rays",
        seat="#d8343a",
        wall="#3a3f66",
        roof="#ff9a3d",
        trim="#ffe14d",
        back="town",
        arcs=[(0.13, 0.62, 2, "domes"), (0.64, 1.11, 2, "domes")],
        towers=4,
    ),
    dict(
        name="sunrise park",
        time="day",
        grass=("#78cb50", "#6abd45"),
        mow="stripes",
        seat="#2a66d8",
        wall="#f4f7fb",
        roof="#ffffff",
        trim="#ff4d4d",
        back="hills",
        arcs=[(0.63, 0.87, 2, "flat"), (0.895, 1.105, 1, "flat"), (0.13, 0.37, 2, "flat"), (0.395, 0.605, 1, "flat")],
        towers=4,
    ),
    dict(
        name="grand arena",
        time="night",
        grass=("#4db257", "#41a44b"),
        mow="rings",
        seat="#5d2fd0",
        wall="#d7d2f2",
        roof="#f5f2ff",
        trim="#ffc629",
        back="city",
        arcs=[(0, 1, 3, "ring")],
        towers=4,
    ),
]

# Steps of a bowl: (out, up) where each tier of seats begins and ends. Sections of the crowd from the front: 0, 1, then 2 to 4 by side.
TIERS = [((1.2, 1.9), (13, 9.5)), ((13.4, 13.2), (25, 22)), ((25.4, 26), (35, 35))]


OUTSIDE = dict(
    hills=rgb("#4f9a52"), coast=rgb("#f0d9a0"), city=rgb("#8f9aa8"), town=rgb("#c9a27c"), mesa=rgb("#dba86c"), snow=rgb("#5a8f66")
)


def turf(look):
    """The two greens, deep enough for full sun."""
    return [tuple(max(0.0, (0.5 + (v - 0.5) * 1.12) * 0.86) for v in rgb(c)) for c in look["grass"]]


def spot(a, out=0.0, up=0.0):
    return vec(math.cos(a * TAU) * (R + out), up, MIDDLE + math.sin(a * TAU) * (R + out))


def stands(look):
    """The building (with roof and towers), the five crowd sections, and what shines at night."""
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
            (o0, h0), (o1, h1) = TIERS[k]
            sections = (0,) if k == 0 else (1,) if k == 1 else (2, 3, 4)
            for j, section in enumerate(sections):
                part = (a0 + (a1 - a0) * j / len(sections), a0 + (a1 - a0) * (j + 1) / len(sections))
                crowd[section].paint(colour=mix(WHITE, light(seat, 0.4), 0.25))
                hoop(crowd[section], [(o0, h0, 1), (o1, h1, 0)], R, max(4, n // len(sections)), uv=19 + 3 * k, arc=part)
            s.paint(colour=wall)
            hoop(s, [(o1, h1, 0), (o1 + 0.1, h1 + 1.1, 0)], **arc)
            if k < tiers - 1:  # the next tier's front, with a band in the club's colour
                h2 = TIERS[k + 1][0][1]
                s.paint(colour=dark(wall, 0.62))
                hoop(s, [(o1 + 0.1, h1 + 1.1, 0), (o1 + 0.1, h2 - 1.5, 0)], **arc)
                s.paint(colour=trim)
                hoop(s, [(o1 - 0.6, h2 - 1.5, 0), (o1 - 0.6, h2 - 0.5, 0)], **arc)
                s.paint(colour=wall)
                hoop(s, [(o1 + 0.1, h2 - 1.5, 0), (o1 - 0.6, h2 - 1.5, 0)], **arc)
                hoop(s, [(o1 - 0.6, h2 - 0.5, 0), (o1 + 0.4, h2, 0)], **arc)
        (o, h) = TIERS[tiers - 1][1]
        s.paint(colour=dark(wall, 0.70))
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
    for o, h in ((4, 2.0), (7.5, 3.3), (11, 4.6)):
        crowd[0].paint(colour=WHITE)
        hoop(crowd[0], [(o, h - 0.35, 0.335), (o + 0.35, h + 0.75, 0.225)], R, n, uv=19, arc=(a0 + 0.01, a1 - 0.01))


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


def _both(s, rings, colour, below, **arc):
    """A thin roof, seen from below and above."""
    s.paint(colour=below)
    hoop(s, rings, **arc)
    s.paint(colour=colour)
    hoop(s, [(o, h + 0.12, v) for o, h, v in rings[::-1]], **arc)


def _flat(s, look, a0, a1, o, h, n, roof, trim, wall):
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 2, h - 0.2, 0), (o - 10, h + 1.4, 0)], roof, dark(roof, 0.80), **arc)
    s.paint(colour=trim)
    hoop(s, [(o - 10, h + 0.9, 0), (o - 10.1, h + 2.1, 0)], **arc)


def _pitched(s, look, a0, a1, o, h, n, roof, trim, wall):
    arc = dict(r=R, sides=n, arc=(a0, a1))
    _both(s, [(o + 4, h - 0.4, 0), (o - 3, h + 3.2, 0), (o - 10.5, h - 0.2, 0)], roof, dark(roof, 0.6), **arc)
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
    _both(s, [(o + 3, h, 0), (o - 9, h + 0.8, 0)], roof, dark(wall, 0.75), **arc)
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
        _both(s, [(o - 0.2, h - 0.3, 0), (o - 8, h - 2.6, 0)], roof if k % 2 else trim, dark(roof, 0.85), r=R, sides=4, arc=(x0, x0 + w))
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
    _both(s, [(o + 4, h + 1, 0), (o - 4, h + 3.4, 0), (o - 16, h + 2.2, 0)], roof, dark(roof, 0.86), **arc)
    s.paint(colour=trim)
    hoop(s, [(o - 16, h + 1.6, 0), (o - 16.1, h + 3.2, 0)], **arc)
    s.paint(colour=light(wall, 0.6))
    for k in range(36):
        a, b = a0 + (a1 - a0) * k / 36, a0 + (a1 - a0) * (k + 1) / 36
        tube(s, [spot(a, o + 4, h + 1), spot(b, o - 16, h + 2.1)], 0.16, 4, caps="")
        tube(s, [spot(b, o + 4, h + 1), spot(a, o - 16, h + 2.1)], 0.16, 4, caps="")


AWNING = 0.12, 0.76  # of a bay: where it begins, and how wide it is


def _masts(look):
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


def _lamps(look):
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
                    [m + side * math.cos(t * TAU / 8) * 0.72 + Y * math.sin(t * TAU / 8) * 0.72 for t in range(8)],
                    [(0, t, t + 1) for t in range(1, 7)],
                )


def _scoreboard(s, look, top):
    """Stands behind the striker, above the first tier."""
    c = spot(0.75, 15 if top < 2 else 27, 17 if top < 2 else 30)
    rounded_box(s.paint(colour=(0.10, 0.13, 0.24)), c, (17, 6.4, 1.2), 0.4, 2)
    rounded_box(s.paint(colour=rgb(look["trim"])), c + Y * 3.9, (17.6, 1.3, 1.4), 0.4, 2)
    for x in (-6, 6):
        tube(s.paint(colour=dark(rgb(look["wall"]), 0.6)), [(c[0] + x, 0, c[2]), c + X * x - Y * 3], 0.4, 5, caps="")


# ---- painted crowd ----------------------------------------------------------------------------------------------


def crowd_texture(frame, full=True, w=2048, h=1024, rows=7, places=22):
    """Bright people, so that the team's colour can be laid over them. Two frames: sitting, and many on their feet."""
    s, q = Canvas(w, h), random.Random(7)
    seat, step = (0.62, 0.68, 0.82), (0.46, 0.51, 0.64)
    s.box(0, 0, w, h).fill(dark(step, 0.66))
    rh, pw = h / rows, w / places
    shirts = [
        "#ffffff",
        "#ffffff",
        "#f4f6fa",
        "#ffe35c",
        "#ff7a70",
        "#6fb6ff",
        "#8fe6a2",
        "#d9a6ff",
        "#ffb861",
        "#ff9fc8",
        "#5fd8e0",
        "#fff0b0",
    ]
    for r in range(rows):
        y = r * rh
        s.box(0, y + rh * 0.74, w, rh * 0.26).fill(step).box(0, y + rh * 0.74, w, rh * 0.05).fill(light(step, 0.45))
        for i in range(places):
            jitter, shirt, skin, hair = (
                q.uniform(-0.12, 0.12),
                rgb(q.choice(shirts)),
                rgb(q.choice(SKINS)),
                rgb(HAIRS[q.choice(["black", "black", "brown", "chestnut", "blond", "grey"])]),
            )
            here, arms, flag, cap, bob = q.random() < 0.95, q.random(), q.random(), q.random() < 0.35, q.uniform(-0.05, 0.05)
            x = (i + 0.5 + jitter + (r % 2) * 0.5) * pw
            for at in {x, x - w} if x > w - pw else {x, x + w} if x < pw else {x}:
                s.round(at - pw * 0.36, y + rh * 0.40, pw * 0.72, rh * 0.40, pw * 0.14).fill(seat)
                if not (here and full):
                    continue
                up = arms < (0.20 if frame == 0 else 0.62)
                b = (bob - (0.09 if up else 0)) * rh
                if up:
                    for g in (-1, 1):
                        s.path((at + g * pw * 0.28, y + rh * 0.56 + b), (at + g * pw * 0.43, y + rh * 0.13 + b)).stroke(skin, pw * 0.15)
                s.round(at - pw * 0.38, y + rh * 0.46 + b, pw * 0.76, rh * 0.52, pw * 0.26).fill(dark(shirt, 0.80))
                s.round(at - pw * 0.38, y + rh * 0.45 + b, pw * 0.70, rh * 0.50, pw * 0.24).fill(shirt)
                s.oval(at, y + rh * 0.29 + b, pw * 0.25, rh * 0.185).fill(dark(skin, 0.88)).oval(
                    at - pw * 0.02, y + rh * 0.28 + b, pw * 0.23, rh * 0.17
                ).fill(skin)
                s.oval(at, y + rh * 0.19 + b, pw * 0.26, rh * 0.115).fill(dark(shirt, 0.9) if cap else hair)
                for g in (-1, 1):
                    s.oval(at + g * pw * 0.085, y + rh * 0.30 + b, pw * 0.025, rh * 0.022).fill((0.12, 0.08, 0.08))
                if up:
                    s.oval(at, y + rh * 0.375 + b, pw * 0.07, rh * 0.028).fill((0.45, 0.10, 0.12))
                if flag < 0.035:
                    s.path((at + pw * 0.42, y + rh * 0.52 + b), (at + pw * 0.42, y - rh * 0.10 + b)).stroke((0.95, 0.95, 0.95), pw * 0.06)
                    s.poly(
                        [
                            (at + pw * 0.42, y - rh * 0.12 + b),
                            (at + pw * 1.1, y + rh * (0.02 + 0.06 * frame) + b),
                            (at + pw * 0.42, y + rh * 0.18 + b),
                        ]
                    ).fill(shirt)
    return s.image()


BOARDS = [  # three sets of two still boards, then the three that slide
    ["HOWZAT!", "SUPER SIX", "GOOGLY COLA", "YORKER"],
    ["FULL TOSS", "MID-ON MOTORS", "CATCH IT!", "RUN RUN RUN"],
    ["THE LAST OVER", "SWEEP & CO", "BAT ON!", "PAVILION TEA"],
    ["SILLY POINT", "COVER DRIVE CARS", "STUMPED?", "LONG HOP"],
    ["LEG BREAK CAFE", "SIXER", "GOLDEN DUCK", "NIGHT WATCH"],
    ["DOOSRA", "POWER PLAY", "BOUNDARY BANK", "HAT-TRICK"],
    ["CRICKET FESTIVAL", "PLAY FAIR", "CRICKET FESTIVAL", "HIT IT BIG"],
    ["BOWL FAST", "SMILE!", "BAT DEEP", "FIELD SHARP"],
    ["SIX! SIX! SIX!", "WELL PLAYED", "OVER TO YOU", "SHINE THE BALL"],
]
BOARD_COLOURS = [
    ("#0b3fa8", "#ffffff"),
    ("#e5322d", "#ffffff"),
    ("#ffb81c", "#3a1c00"),
    ("#0a9f6a", "#ffffff"),
    ("#6d33d6", "#ffffff"),
    ("#ffffff", "#0b3fa8"),
    ("#ff6a1f", "#ffffff"),
    ("#12b5c9", "#06304a"),
]


def board_texture(k, w=2048, h=128):
    s, words = Canvas(w, h), BOARDS[k]
    part = w / len(words)
    for i, text in enumerate(words):
        back, ink = (rgb(c) for c in BOARD_COLOURS[(i * 3 + k * 2) % len(BOARD_COLOURS)])
        x = i * part
        s.box(x, 0, part + 1, h).fill(back)
        s.poly([(x, 0), (x + part * 0.10, 0), (x + part * 0.04, h), (x, h)]).fill(ink, 0.16).poly(
            [(x + part, 0), (x + part * 0.94, 0), (x + part * 0.88, h), (x + part, h)]
        ).fill(ink, 0.16)
        s.text(text, x + part / 2, h * 0.5 + h * 0.235, h * 0.66, ink, fit=part * 0.74)
    s.box(0, 0, w, 7).fill(WHITE, 0.8).box(0, h - 7, w, 7).fill(BLACK, 0.25)
    return s.image()


# ---- sky and what stands on the horizon ----------------------------------------------------------------------------


def sky_texture(time, w=2048, h=512):
    t, q = TIMES[time], random.Random(2)
    s, top, low = Canvas(w, h), rgb(t["top"]), rgb(t["horizon"])
    s.box(0, 0, w, h).grade(0, 0, 0, h, (0, top), (0.45, mix(top, low, 0.35)), (0.86, low), (1, low))
    for _ in range(t["stars"]):
        r = q.uniform(0.7, 2.2)
        s.oval(q.random() * w, q.random() ** 1.4 * h * 0.8, r).fill(WHITE, q.uniform(0.3, 0.95))
    if time == "night":
        s.oval(w * 0.30, h * 0.24, 62).glow(w * 0.30, h * 0.24, 62, (0, (0.9, 0.95, 1, 0.35)), (1, (0.9, 0.95, 1, 0)))
        s.oval(w * 0.30, h * 0.24, 25).fill((0.97, 0.97, 0.90)).oval(w * 0.295, h * 0.23, 5).fill((0.85, 0.86, 0.82)).oval(
            w * 0.306, h * 0.26, 7
        ).fill((0.85, 0.86, 0.82))
    if time == "dusk":
        for r, a in ((240, 0.30), (120, 0.35), (46, 0.95)):
            s.oval(w * 0.64, h * 0.80, r).glow(
                w * 0.64,
                h * 0.80,
                r,
                (0, (1, 0.93, 0.70, a)),
                (0.55, (1, 0.86, 0.58, a * (0.8 if r < 50 else 0.4))),
                (1, (1, 0.80, 0.5, 0)),
            )
    for k in range(15):
        x, y, size = q.random() * w, q.uniform(0.30, 0.74) * h, q.uniform(50, 130)
        for dx in (-w, 0, w):
            if not -3 * size < x + dx < w + 3 * size:
                continue
            s.c.push_group()
            for below, colour in ((5, dark(t["cloud"], 0.86)), (0, t["cloud"])):
                for o, r in ((-1, 0.33), (-0.55, 0.5), (0, 0.68), (0.55, 0.52), (1, 0.34)):
                    s.oval(x + dx + o * size, y - r * size * 0.26 + below, r * size * 0.85, r * size * 0.5).fill(colour)
                s.round(x + dx - 1.3 * size, y - 0.12 * size + below, 2.6 * size, 0.24 * size, 0.12 * size).fill(colour)
            s.c.pop_group_to_source()
            s.c.paint_with_alpha(t["clouds"] * 0.8)
    return s.image()


class Horizon:
    """What lies behind the stands, all round. Clear above; drawn in daylight colours, the time of day lights it."""

    def __init__(self, kind, w=2048, h=256):
        self.s, self.q, self.w, self.h = Canvas(w, h, 2), random.Random(len(kind) * 7), w, h
        getattr(self, kind)()

    def ridge(self, low, high, colour, f=3, o=0.0):
        s, w, h = self.s, self.w, self.h
        wave = lambda x: 0.5 + 0.30 * math.sin(x / w * TAU * f + o) + 0.20 * math.sin(x / w * TAU * (f * 2 + 1) + o * 2)
        top = [(x, h - (low + (high - low) * wave(x)) * h) for x in range(0, w + 8, 8)]
        s.poly([(0, h)] + top + [(w, h)]).grade(0, h * (1 - high), 0, h, (0, light(colour, 0.16)), (1, dark(colour, 0.90)))
        return top

    def wood(self, top, count, size, colour):
        """Trees along a ridge and down its slope."""
        s, q, w, h = self.s, self.q, self.w, self.h
        for _ in range(count):
            x, y = q.choice(top)
            y, r = y + q.random() ** 2 * (h - y) * 0.8, size * q.uniform(0.6, 1.2)
            for dx in (-w, 0, w):
                s.oval(x + dx + 2, y + 2, r, r * 1.15).fill(dark(colour, 0.80)).oval(x + dx, y, r * 0.92, r * 1.05).fill(colour).oval(
                    x + dx - r * 0.25, y - r * 0.3, r * 0.45
                ).fill(light(colour, 0.16))

    def hills(self):
        s, q, w, h = self.s, self.q, self.w, self.h
        self.ridge(0.25, 0.74, rgb("#8cc3b4"), 3, 1)
        top = self.ridge(0.15, 0.50, rgb("#76b56a"), 4, 2)
        for _ in range(26):  # fields and hedges
            x, y = q.choice(top)
            s.poly([(x, y + 24), (x + 60, y + 18), (x + 84, y + 40), (x + 10, y + 48)]).fill(
                rgb(q.choice(["#a9cf6a", "#c9d97a", "#8fc46a", "#d9cf7f"])), 0.8
            )
        self.wood(top, 190, 6, rgb("#4f9a55"))
        for _ in range(9):  # a few houses
            x, y = q.random() * w, h - q.uniform(34, 60)
            s.box(x, y, 20, 13).fill(rgb("#fbf1de")).poly([(x - 4, y), (x + 10, y - 11), (x + 24, y)]).fill(rgb("#d0583a"))
        self.wood([(x, h - 40) for x in range(0, w, 6)], 150, 13, rgb("#3f8a48"))
        s.box(0, h - 18, w, 18).fill(rgb("#3c8446"))

    def snow(self):
        s, q, w, h = self.s, self.q, self.w, self.h
        for low, high, colour, cap in ((0.35, 0.98, "#7e97b8", 1), (0.18, 0.60, "#5f7d9a", 0)):
            points, x = [], 0
            while x < w:
                step = q.uniform(150, 300)
                points += [(x, h - h * low * q.uniform(0.6, 1)), (x + step / 2, h - h * high * q.uniform(0.72, 1))]
                x += step
            points.append((w, points[0][1]))
            s.poly([(0, h)] + points + [(w, h)]).fill(rgb(colour))
            if cap:
                for (x0, y0), (x1, y1), (x2, y2) in zip(points[::2], points[1::2], points[2::2]):
                    t = 0.42
                    s.poly(
                        [
                            (x1, y1),
                            (x1 + (x2 - x1) * t, y1 + (y2 - y1) * t),
                            (x1 + (x2 - x1) * 0.18, y1 + (y2 - y1) * t * 0.75),
                            (x1, y1 + (y2 - y1) * t),
                            (x1 - (x1 - x0) * 0.2, y1 + (y0 - y1) * t * 0.7),
                            (x1 - (x1 - x0) * t, y1 + (y0 - y1) * t),
                        ]
                    ).fill(rgb("#f4f9ff"))
        self.ridge(0.06, 0.20, rgb("#4a7d58"), 6)

    def mesa(self):
        s, q, w, h = self.s, self.q, self.w, self.h
        for depth, colour in ((0.8, "#d9946a"), (0.55, "#c4733f")):
            x = 0
            while x < w:
                width, top = q.uniform(90, 260), h * (1 - depth * q.uniform(0.4, 1))
                s.poly([(x, h), (x + width * 0.12, top), (x + width * 0.86, top), (x + width, h)]).fill(rgb(colour))
                s.poly(
                    [
                        (x + width * 0.08, top + (h - top) * 0.35),
                        (x + width * 0.12, top),
                        (x + width * 0.86, top),
                        (x + width * 0.90, top + (h - top) * 0.35),
                    ]
                ).fill(light(rgb(colour), 0.18))
                x += width * q.uniform(0.8, 1.8)
        self.ridge(0.08, 0.18, rgb("#e6b477"), 5)

    def coast(self):
        s, q, w, h = self.s, self.q, self.w, self.h
        s.box(0, h * 0.66, w, h).fill(rgb("#2fa8d8")).box(0, h * 0.66, w, 4).fill(rgb("#bfeaff"))
        for _ in range(12):
            x, z = q.random() * w, q.uniform(0.6, 1.1)
            s.poly([(x, h * 0.74), (x + 34 * z, h * 0.74), (x + 26 * z, h * 0.80), (x + 6 * z, h * 0.80)]).fill(WHITE).poly(
                [(x + 16 * z, h * 0.72), (x + 16 * z, h * 0.72 - 46 * z), (x + 34 * z, h * 0.72)]
            ).fill(rgb(q.choice(["#ff7a3d", "#ffffff", "#ffd23f"])))
        self.ridge(0.05, 0.16, rgb("#f2dca4"), 4)
        for _ in range(34):
            x, tall = q.random() * w, q.uniform(60, 110)
            s.path((x, h), (x + 4, h - tall * 0.5, x + 10, h - tall * 0.8, x + 12, h - tall)).stroke(rgb("#9a6b3c"), 6)
            for j in range(7):
                a = -2.9 + j * 0.46
                s.path(
                    (x + 12, h - tall),
                    (
                        x + 12 + math.cos(a) * 18,
                        h - tall + math.sin(a) * 18 - 6,
                        x + 12 + math.cos(a) * 30,
                        h - tall + math.sin(a) * 22,
                        x + 12 + math.cos(a) * 36,
                        h - tall + math.sin(a) * 20 + 12,
                    ),
                ).stroke(rgb("#2f9a52"), 7)

    def city(self):
        self.houses(True)

    def town(self):
        self.houses(False)

    def houses(self, city):
        s, q, w, h = self.s, self.q, self.w, self.h
        for row, tone in ((0, 0.45), (1, 0.12)):
            x = 0
            while x < w:
                width, tall = q.uniform(34, 84) if city else q.uniform(50, 100), (
                    q.uniform(0.35, 0.95) if city else q.uniform(0.22, 0.48)
                ) * h * (1 if row == 0 else 0.66)
                colour = mix(
                    rgb(q.choice(["#7f93b8", "#6a7fa8", "#8aa0c0", "#9a8fb5"] if city else ["#e8c39a", "#d99a72", "#f0d8b4", "#c98f7a"])),
                    rgb("#cfe2f5"),
                    tone,
                )
                s.box(x, h - tall, width, tall).fill(colour)
                if city:
                    for y in np.arange(h - tall + 8, h - 6, 13):
                        for z in np.arange(x + 7, x + width - 8, 11):
                            s.box(z, y, 6, 7).fill(rgb("#fff2bd") if q.random() < 0.45 else dark(colour, 0.82))
                else:
                    s.poly([(x - 6, h - tall), (x + width / 2, h - tall - 30), (x + width + 6, h - tall)]).fill(
                        rgb(q.choice(["#b5532f", "#9a4630", "#c96a3c"]))
                    )
                    for z in np.arange(x + 10, x + width - 14, 20):
                        s.round(z, h - tall + 14, 10, 15, 4).fill(rgb("#7a5a58"))
                x += width + q.uniform(0, 10)
        self.ridge(0.04, 0.12, rgb("#4f8a58"), 6)


def surroundings():
    """Sky ring and horizon ring, seen from inside."""
    sky, back = Shape(), Shape()
    hoop(sky, [(0, -4, 1), (0, 60, 0.72), (-30, 130, 0.30), (-110, 200, 0.06), (-205, 215, 0)], 210, 48, uv=1)
    hoop(back, [(0, -3, 1), (0, 46, 0.01)], 150, 48, uv=2)
    return sky.mesh(), back.mesh()


# ---- spectators on their feet ------------------------------------------------------------------------------------


def spectators_texture(n=1024):
    """Two rows of eight: standing, arms up."""
    s = Canvas(n, n // 2)
    w, h = n / 8, n / 4
    for row in (0, 1):
        for i in range(8):
            x, y = (i + 0.5) * w, row * h
            shirt, skin, hair = (
                rgb(["#ffffff", "#ffd95a", "#ff8a8a", "#8fc6ff", "#b6f0c0", "#e3c2ff", "#ffc08a", "#f4f6fa"][i]),
                rgb(SKINS[(i * 3 + row) % 4]),
                rgb(list(HAIRS.values())[i % 6]),
            )
            trousers = rgb(["#3a4a78", "#5a4636", "#2f5a6a", "#50506a"][i % 4])
            up = row == 1
            for g in (-1, 1):
                s.path((x + g * w * 0.10, y + h * 0.70), (x + g * w * 0.12, y + h * 0.945)).stroke(trousers, w * 0.17)
                if up:
                    s.path((x + g * w * 0.20, y + h * 0.48), (x + g * w * 0.34, y + h * 0.10)).stroke(skin, w * 0.11)
                else:
                    s.path((x + g * w * 0.22, y + h * 0.48), (x + g * w * 0.30, y + h * 0.66)).stroke(skin, w * 0.11)
            s.round(x - w * 0.24, y + h * 0.40, w * 0.48, h * 0.34, w * 0.14).fill(dark(shirt, 0.85)).round(
                x - w * 0.24, y + h * 0.40, w * 0.43, h * 0.33, w * 0.13
            ).fill(shirt)
            s.oval(x, y + h * 0.28, w * 0.185, h * 0.11).fill(skin).oval(x, y + h * 0.215, w * 0.195, h * 0.07).fill(
                hair if i % 3 else shirt
            )
            for g in (-1, 1):
                s.oval(x + g * w * 0.065, y + h * 0.285, w * 0.018, h * 0.011).fill((0.12, 0.08, 0.08))
            s.oval(x, y + h * 0.325, w * 0.06, h * (0.022 if up else 0.009)).fill((0.45, 0.10, 0.12))
    return s.image()


def spectators(layer, look, arms=0):
    """Figures of one layer (0 to 2) in the front rows and on the steps, all looking at the pitch."""
    s, q = Shape(), random.Random(layer * 31 + 5)
    for a0, a1, tiers, _ in look["arcs"]:
        count = round((a1 - a0) * 96)
        for k in range(count):
            if k % 3 != layer:
                continue
            a, row = a0 + (a1 - a0) * (k + q.uniform(0.3, 0.7)) / count, q.choice((0, 0, 1, 2))
            if tiers:
                (o0, h0), (o1, h1) = TIERS[0]
                o, h = o0 + row * 1.33, h0 + row * (h1 - h0) / (o1 - o0) * 1.33 - 0.25
            else:
                o, h = 3 + row * 1.6, 1.4 + row * 0.60
            foot, side = spot(a, o, h), vec(-math.sin(a * TAU), 0, math.cos(a * TAU)) * 0.55
            u, tall = q.randrange(8) / 8, 2.2 * q.uniform(0.92, 1.05)
            p = [foot - side, foot + side, foot + side + Y * tall, foot - side + Y * tall]
            v = 0.5 * arms
            s.add(p, [(0, 1, 2), (0, 2, 3)], [(u, v + 0.498), (u + 0.125, v + 0.498), (u + 0.125, v + 0.004), (u, v + 0.004)])
    return s.mesh()


def fan(k):
    """One of them by himself, with his arms up, on the origin. He looks along +z; both sides of him are drawn."""
    s, u, side, tall = Shape(), k / 8, vec(0.55, 0, 0), 2.2
    p = [-side, side, side + Y * tall, -side + Y * tall]
    uv = [(u, 0.998), (u + 0.125, 0.998), (u + 0.125, 0.504), (u, 0.504)]
    s.add(p, [(0, 1, 2), (0, 2, 3)], uv)
    return s.mesh()


def boards(k):
    """Two still boards, three that slide, in turns round the ground."""
    s = Shape()
    for j in range(3):
        a = (j * 5 + k) / 15
        hoop(s, [(0, 0.05, 1), (0.12, 1.35, 0)], M["boards_radius"], 8, uv=15, arc=(a, a + 1 / 15))
    return s.mesh()


def boards_back():
    """Their backs, and slim posts where one meets the next, for their words needn't fit together."""
    s = Shape()
    hoop(s.paint(colour=(0.25, 0.28, 0.36)), [(0.12, 1.35, 0), (0.5, 1.35, 0), (0.6, 0, 0)], M["boards_radius"], 90)
    s.paint(colour=(0.07, 0.11, 0.27))
    for k in range(15):
        a, wide = k / 15, 0.0005
        hoop(s, [(-0.16, 0.0, 0), (-0.05, 1.42, 0), (0.3, 1.42, 0)], M["boards_radius"], 1, arc=(a - wide, a + wide))
    return s.mesh()


# ---- all files ---------------------------------------------------------------------------------------------------


def textures():
    put = lambda name, image, colours=0: files.write_picture("textures", name, image, colours)
    put("crowd_1", crowd_texture(0), 96)
    put("crowd_2", crowd_texture(1), 96)
    put("seats", crowd_texture(0, full=False).resize((1024, 512)), 32)
    put("spectators", spectators_texture(), 96)
    for k in range(len(BOARDS)):
        put(f"boards_{k}", board_texture(k), 32)
    for time in TIMES:
        put(f"sky_{time}", sky_texture(time).convert("RGB"), 0)
    for kind in sorted({look["back"] for look in LOOKS}):
        put(f"back_{kind}", Horizon(kind).s.image(), 96)


def _shine(mesh):
    mesh.c[:, 3] = 1
    return mesh


def meshes():
    set_detail(1)
    files.clear("assets", "meshes", "stadium")
    sky, back = surroundings()
    files.write_mesh("stadium/sky", sky)
    files.write_mesh("stadium/back", back)
    for k in range(5):
        files.write_mesh(f"stadium/boards_{k}", boards(k))
    files.write_mesh("stadium/boards_back", boards_back())
    for i, look in enumerate(LOOKS):
        name, (building, crowd, lamps) = f"stadium/{i:02}/", stands(look)
        preview.shade_hollows([building, *(c for c in crowd if c)], rays=48, size=1024, least=0.45)
        files.write_mesh(name + "stands", building)
        for k, section in enumerate(crowd):
            if section:
                files.write_mesh(name + f"crowd_{k}", section)
        if lamps:
            files.write_mesh(name + "lamps", _shine(lamps))
        files.write_mesh(name + "grass", grass(look["mow"], *turf(look)))
        # The game shows the first crowd in the stadium of newcomers, which is the one before the last.
        seats = LOOKS[12] if i == 0 else look
        for layer, shade in enumerate(("light", "medium", "dark")):
            files.write_mesh(f"stadium/crowd/{shade}_{i:02}", spectators(layer, seats))
    for layer in range(3):
        files.write_mesh(f"stadium/crowd/hands_{layer}", spectators(layer, LOOKS[12], arms=1))
    for k in range(8):
        files.write_mesh(f"stadium/fan_{k}", fan(k))


def tables():
    files.write_table(
        "stadiums",
        "index name time back crowd_sections stands lamps masts",
        [
            (
                i,
                look["name"],
                look["time"],
                look["back"],
                " ".join(str(k) for k, c in enumerate(stands(look)[1]) if c),
                " ".join(f"{a:g} {b:g}" for a, b, tiers, _ in look["arcs"] if tiers),
                " ".join(f"{v:g}" for v in _lamps(look)),
                " ".join(f"{a:.4f}" for a in _masts(look)),
            )
            for i, look in enumerate(LOOKS)
        ],
    )
    files.write_table("stadium_roofs", "stadium turn out up", list(roofs()))
    row = lambda v: ", ".join(f"{x:g}" for x in v)
    files.write_table(
        "daylight",
        "time to_sun sun sky ground haze haze_density",
        [
            (name, row(t["sun"]), row(t["sunlight"]), row(t["sky"]), row(t["ground"]), row(t["haze"]), t["thickness"])
            for name, t in TIMES.items()
        ],
    )


def materials():
    rows = [
        ("stands", "", 0.05, 0, "lit", ""),
        ("lamps", "", 0, 0, "unlit", ""),
        ("spectators", "textures/spectators", 0, 0, "cut", ""),
        ("platform", "textures/crowd_1", 0, 0, "lit", ""),
    ]
    rows += [(f"crowd_{k}", "textures/crowd_1", 0, 0, "lit", "") for k in range(5)]
    rows += [(f"boards_{k}", f"textures/boards_{k if k < 2 else k + 4}", 0, 0, "unlit", "") for k in range(5)]
    rows += [(f"sky_{time}", f"textures/sky_{time}", 0, 0, "unlit", "") for time in TIMES]
    rows += [(f"back_{kind}", f"textures/back_{kind}", 0, 0, "cut", "") for kind in sorted({look["back"] for look in LOOKS})]
    return rows
