"""What a new player sees first: the map with its seven grounds, the bus that brings the player, and the coach. Places on the
map count from the middle of its upper edge, in units of the interface, y downwards."""
import math
import random

import numpy as np
from PIL import Image, ImageFilter

import files
import lofts
import pictures
import poses
import preview
import sheets
from maths import vec
from paint import BLACK, WHITE, Canvas, dark, light, rgb, star
from people import PEOPLE
from preview import item
from ui import INK

WIDE, HIGH = 2000, 4500
GROUNDS = [
    (-230, 3010, 470),
    (330, 2610, 490),
    (-320, 2200, 520),
    (320, 1780, 550),
    (-300, 1350, 590),
    (300, 920, 640),
    (0, 430, 740),
]  # x, y, width
BUS_ROAD = [(-1180, 2932), (-1000, 3037), (-631, 3252)]
ROADS = [  # to each ground, from the one before
    [(-631, 3252), (-480, 3320), (-300, 3280), (-230, 3060)],
    [(-230, 3060), (-20, 2900), (240, 2880), (330, 2660)],
    [(330, 2660), (300, 2420), (-60, 2500), (-320, 2250)],
    [(-320, 2250), (-240, 2010), (120, 2080), (320, 1830)],
    [(320, 1830), (280, 1590), (-60, 1660), (-300, 1400)],
    [(-300, 1400), (-240, 1150), (80, 1230), (300, 970)],
    [(300, 970), (-200, 960), (-466, 757), (0, 490)],  # round the side: between the last two there is no room
]


def _curve(points, n=60):
    if len(points) == 3:
        points = [points[0], points[1], points[1], points[2]]
    a, b, c, d = (np.array(p, float) for p in points)
    t = np.linspace(0, 1, n)[:, None]
    return a * (1 - t) ** 3 + 3 * b * t * (1 - t) ** 2 + 3 * c * t * t * (1 - t) + d * t**3


def _line(s, points, width, colour, alpha=1.0):
    s.c.move_to(*points[0])
    for p in points[1:]:
        s.c.line_to(*p)
    return s.stroke(rgb(colour), width, alpha)


def _tree(s, r, x, y, kind):
    h = r.uniform(46, 74)
    s.oval(x + h * 0.16, y, h * 0.42, h * 0.15).fill(BLACK, 0.16)
    if kind == "fir":
        s.box(x - h * 0.06, y - h * 0.2, h * 0.12, h * 0.2).fill(rgb("#7a4a24"))
        for k, c in enumerate(("#1f7a46", "#2a9455", "#39ad63")):
            w, top = h * (0.42 - k * 0.09), y - h * (0.16 + k * 0.3)
            s.poly([(x - w, top), (x + w, top), (x, top - h * 0.56)]).fill(rgb(c))
        return
    c = rgb(r.choice(["#3f9d3a", "#4fb043", "#63bd46", "#2f8f46"] if kind == "leaf" else ["#f4b942", "#ef8f3c", "#f7cf5a"]))
    s.box(x - h * 0.06, y - h * 0.34, h * 0.12, h * 0.36).fill(rgb("#7a4a24"))
    for dx, dy, q in ((-0.2, -0.48, 0.30), (0.2, -0.46, 0.30), (0, -0.72, 0.33)):
        s.oval(x + dx * h, y + dy * h, q * h).fill(dark(c, 0.86))
    for dx, dy, q in ((-0.18, -0.53, 0.24), (0.15, -0.52, 0.24), (-0.03, -0.78, 0.27)):
        s.oval(x + dx * h, y + dy * h, q * h).fill(c)
    s.oval(x - h * 0.10, y - h * 0.86, h * 0.12).fill(light(c, 0.35))


def _house(s, r, x, y):
    w, roof = r.uniform(56, 74), rgb(r.choice(["#e2583e", "#f08a3c", "#3f86d8", "#8b5bd0", "#e2583e"]))
    h, d = w * 0.58, w * 0.5
    s.oval(x + 14, y + 2, w * 0.86, w * 0.24).fill(BLACK, 0.16)
    s.poly([(x - w / 2, y - h), (x + w / 4, y - h), (x + w / 4, y), (x - w / 2, y)]).fill(rgb("#fff3dc"))
    s.poly([(x + w / 4, y - h), (x + w / 4, y), (x + w * 0.72, y - w * 0.12), (x + w * 0.72, y - h - w * 0.10)]).fill(rgb("#e3cfb0"))
    s.poly([(x - w * 0.6, y - h + 4), (x - w * 0.13, y - h - d), (x + w * 0.34, y - h + 4)]).fill(light(roof, 0.15))
    s.poly(
        [(x - w * 0.13, y - h - d), (x + w * 0.34, y - h + 4), (x + w * 0.80, y - h - w * 0.08), (x + w * 0.36, y - h - d - w * 0.10)]
    ).fill(dark(roof, 0.86))
    s.box(x - w * 0.20, y - h * 0.56, w * 0.2, h * 0.56).fill(rgb("#8a5a34"))


def land():
    """The country through which the player travels: farms, woods, a river, a town, mountains with snow."""
    s, r = Canvas(WIDE, HIGH, 0.5), random.Random(11)
    s.c.translate(WIDE / 2, 0)
    s.box(-1000, 0, WIDE, HIGH).grade(
        0, 0, 0, HIGH, (0, rgb("#8fd9a0")), (0.12, rgb("#7cc96a")), (0.45, rgb("#9bd65a")), (0.72, rgb("#86cf55")), (1, rgb("#6fbf4f"))
    )
    for _ in range(70):  # fields
        x, y, w, h, a = r.uniform(-1000, 1000), r.uniform(500, HIGH), r.uniform(130, 300), r.uniform(90, 170), r.uniform(-0.5, 0.5)
        c = rgb(r.choice(["#a8dd62", "#79c24c", "#c3e06a", "#e6d867", "#8ccf58", "#b6e06e"]))
        s.c.save()
        s.c.translate(x, y)
        s.c.rotate(a)
        s.round(-w / 2, -h / 2, w, h, 26).fill(c, 0.75)
        s.round(-w / 2, -h / 2, w, h, 26).inside()
        for k in range(0, int(w), 22):
            s.box(-w / 2 + k, -h / 2, 9, h).fill(dark(c, 0.90), 0.55)
        s.outside()
        s.c.restore()
    river = np.concatenate(
        [
            _curve([(1100, 1280), (640, 1420), (700, 1650), (420, 2130)]),
            _curve([(420, 2130), (200, 2420), (-460, 2420), (-620, 2660)]),
            _curve([(-620, 2660), (-760, 2860), (-900, 2800), (-1100, 2760)]),
        ]
    )
    for wide, c in ((150, "#5aa845"), (132, "#fff0b8"), (112, "#2f9be0"), (78, "#49b6f2")):
        _line(s, river, wide, c)
    for k in range(8, len(river) - 8, 9):  # it glitters
        x, y = river[k]
        _line(s, [(x - 20, y - 8), (x + 14, y - 8)], 6, "#c9f0ff", 0.8)
    s.box(-1000, 0, WIDE, 330).grade(0, 0, 0, 330, (0, rgb("#4fb4f5")), (1, rgb("#d3f1ff")))
    for far, c in ((0, "#9cc3e6"), (1, "#7aa6d6"), (2, "#5f9a86")):  # mountains
        for k in range(9):
            x, top, w = -1050 + k * 265 + r.uniform(-60, 60) + far * 60, 70 + far * 70 + r.uniform(0, 80), r.uniform(190, 280)
            foot = 380 + far * 14
            s.poly([(x - w, foot), (x, top), (x + w, foot)]).fill(rgb(c))
            s.poly([(x, top), (x + w, foot), (x + w * 0.15, foot)]).fill(dark(rgb(c), 0.88))
            if far < 2:
                q = 0.30
                s.poly(
                    [
                        (x, top),
                        (x + w * q, top + (foot - top) * q),
                        (x + w * 0.09, top + (foot - top) * 0.22),
                        (x - w * 0.06, top + (foot - top) * 0.36),
                        (x - w * q, top + (foot - top) * q),
                    ]
                ).fill(WHITE)
    s.box(-1000, 330, WIDE, 130).grade(0, 330, 0, 460, (0, (*rgb("#8fd9a0"), 0)), (0.5, (*rgb("#8fd9a0"), 1)), (1, (*rgb("#8fd9a0"), 0)))

    ways = [_curve(BUS_ROAD)] + [_curve(p) for p in ROADS]
    for wide, c in ((104, "#5a9c3c"), (88, "#b98a52"), (76, "#f3dca6")):
        for way in ways:
            _line(s, way, wide, c)
    for way in ways:
        for k in range(2, len(way) - 3, 5):
            _line(s, way[k : k + 3], 6, "#cfae74", 0.9)

    road = np.concatenate(ways)
    free = (
        lambda x, y, room: np.min(np.hypot(*(road - (x, y)).T)) > room
        and np.min(np.hypot(*(river - (x, y)).T)) > room
        and all(abs(x - gx) > gw * 0.60 or abs(y - gy) > gw * 0.46 for gx, gy, gw in GROUNDS)
    )
    things = []
    for cx, cy, n, kind in [(r.uniform(-1000, 1000), r.uniform(520, HIGH), r.randint(8, 22), None) for _ in range(46)]:
        kind = "fir" if cy < 1250 else r.choice(["leaf", "leaf", "leaf", "autumn"])
        things += [(cy + r.gauss(0, 70), cx + r.gauss(0, 120), kind) for _ in range(n)]
    for gx, gy, gw in GROUNDS:  # people live near their ground
        things += [(gy + r.uniform(-0.4, 0.75) * gw, gx + r.choice([-1, 1]) * r.uniform(0.62, 0.95) * gw, "house") for _ in range(9)]
    for y, x, kind in sorted(things):
        if y > 470 and free(x, y, 84):
            _house(s, r, x, y) if kind == "house" else _tree(s, r, x, y, kind)
    return s.image().convert("RGB")


def lit_road(points, name):
    """A part of the road as it lights up; returns its place on the map."""
    way = _curve(points)
    low, high = way.min(0) - 70, way.max(0) + 70
    s = Canvas(*(high - low), 0.5)
    s.c.translate(*-low)
    for wide, c, alpha in ((120, "#fff3a0", 0.10), (96, "#fff3a0", 0.14), (74, "#ffe45c", 0.95), (50, "#fff6c4", 1)):
        _line(s, way, wide, c, alpha)
    for k in range(3, len(way) - 5, 6):
        _line(s, way[k : k + 3], 9, "#ff9d1f")
    files.write_picture("ui", name, s.image(), 64)
    middle = (low + high) / 2
    return middle, high - low


def ground(i, w=760, h=620):
    """A stadium from the air, on clear ground."""
    items, light_ = pictures.stadium_items(i, "day")
    del items[5:7]  # sky and country
    # Without the country around it, and without the near floodlights, which would lean out of the picture.
    for which, keep in ((0, lambda r, y, z: r < 56), (4, lambda r, y, z: ((y > 0.3) | (r < 60)) & ((r < 84) | (z < 0)))):
        mesh = items[which]["mesh"]
        middle = mesh.p[mesh.i].mean(1)
        mesh.i = mesh.i[keep(np.hypot(middle[:, 0], middle[:, 2] - 4), mesh.p[mesh.i][:, :, 1].max(1), middle[:, 2])]
    view = preview.draw(items, vec(0, 150, 150), vec(0, 0, 4), 52, (1100, 943), {**light_, "thickness": 0.0}, (0, 0, 6), 14, near=20)
    view = view.crop(view.getbbox())
    k = min((w - 20) / view.width, (h - 30) / view.height)
    vw, vh = view.width * k, view.height * k
    view = view.resize((round(vw), round(vh)), Image.LANCZOS)
    at, shade = (round((w - vw) / 2), round((h - vh) / 2) - 8), Image.new("L", (w, h))
    shade.paste(view.getchannel("A"), (at[0], at[1] + 20))
    picture = Image.new("RGBA", (w, h), (10, 40, 20, 0))
    picture.putalpha(shade.filter(ImageFilter.GaussianBlur(9)).point(lambda a: a * 0.45))
    picture.alpha_composite(view, at)
    return picture


def bus(w=420, h=300):
    s, y = Canvas(w, h), 44
    s.oval(214, 262, 190, 24).fill(BLACK, 0.22)
    s.round(16, y, 388, 196, 44).fill(INK)
    s.round(26, y + 10, 368, 176, 36).grade(0, y, 0, y + 190, (0, rgb("#ffe15a")), (0.55, rgb("#ffb81f")), (1, rgb("#f08a12")))
    s.box(26, y + 112, 368, 22).fill(WHITE).box(26, y + 120, 368, 8).fill(rgb("#2f6ff0"))
    for k in range(4):
        s.round(44 + k * 70, y + 28, 60, 66, 12).fill(INK).round(49 + k * 70, y + 33, 50, 56, 9).grade(
            0, y + 30, 0, y + 90, (0, rgb("#d8f4ff")), (1, rgb("#7cc8f0"))
        )
        if k < 3:  # the team
            s.oval(74 + k * 70, y + 70, 15).fill(rgb(("#fbcba2", "#a5683f", "#d99b6c")[k])).oval(74 + k * 70, y + 60, 17, 9).fill(
                rgb("#2f6ff0")
            )
    s.round(326, y + 28, 66, 106, 14).fill(INK).round(331, y + 33, 60, 66, 10).grade(
        0, y + 30, 0, y + 90, (0, rgb("#e8faff")), (1, rgb("#8fd4f5"))
    )
    s.oval(386, y + 150, 12, 16).fill(rgb("#fff6c4"))
    s.round(120, y - 26, 190, 34, 12).fill(INK).round(126, y - 20, 178, 30, 9).fill(rgb("#8a4f2a"))
    for k in range(4):
        s.round(136 + k * 42, y - 24, 30, 26, 6).fill(rgb(("#e5322d", "#2f9bff", "#38c96a", "#a65cf5")[k]))
    for x in (104, 316):
        s.oval(x, y + 190, 40).fill(INK).oval(x, y + 190, 21).fill(rgb("#dfe6f2")).oval(x, y + 190, 9).fill(rgb("#7b8aa8"))
    return s.image()


def cloud(w=900, h=700):
    s, r = Canvas(w, h), random.Random(4)
    for _ in range(240):
        t, q = r.uniform(0, 2 * math.pi), r.random() ** 0.5
        x, y, size = w / 2 + math.cos(t) * q * w * 0.33, h / 2 + math.sin(t) * q * h * 0.30, r.uniform(90, 150)
        s.oval(x, y, size).glow(x, y - size * 0.3, size * 1.3, (0, (1, 1, 1, 0.95)), (0.6, (0.97, 0.99, 1, 0.8)), (1, (0.84, 0.92, 1, 0)))
    return s.image()


# ---- the coach

COACH = {
    **PEOPLE[0],
    "tone": 0,
    "woman": False,
    "hair": "short",
    "colour": "grey",
    "beard": "moustache",
    "specs": "",
    "band": "",
    "paint": "",
    "jaw": 1.12,
    "nose": 1.18,
    "brows": 1.55,
    "mouth": "grin",
    "outline": 1,
}
COACH_KIT = 1
FACES = [dict(mouth="smirk", lift=0.1), dict(mouth="teeth", lift=0.7), dict(mouth="grin", lift=0.35)]  # never mind; great; listen


def _as_coach(draw, **looks):
    """Draws the coach in the place of character 0."""
    before = dict(PEOPLE[0])
    PEOPLE[0].update({**COACH, **looks})
    try:
        return draw()
    finally:
        PEOPLE[0].clear()
        PEOPLE[0].update(before)


def coach():
    lofts.set_detail(lofts.PORTRAIT)
    parts = sheets.dressed(0, COACH_KIT, "fielder")
    pose = poses.standing()
    items = [item(poses.posed(m, pose), t, g) for m, t, g in parts]
    view = preview.draw(items, vec(0.9, 1.35, 3.6), vec(0, 0.86, 0), 30, (700, 1100), preview.STUDIO, (0, 0.8, 0), 1.2)
    lofts.set_detail(lofts.MENU)
    return view


def coach_face():
    c, s = rgb("#2f8bff"), Canvas(300, 300)
    s.oval(150, 154, 142).fill(BLACK, 0.25).oval(150, 148, 142).fill(INK).oval(150, 148, 133).fill(WHITE)
    s.oval(150, 148, 124).inside().box(0, 0, 300, 300).glow(150, 110, 180, (0, light(c, 0.6)), (0.6, c), (1, dark(c, 0.7)))
    return s.paste(pictures.portrait(0, (280, 280), COACH_KIT, 1.42, 14.0, 14, hat=True), 10, 22, 280, 280).outside().image()


# ---- signs

SECTORS = [(0, 70), (70, 125), (125, 165), (165, 180), (180, 215), (215, 250), (250, 315), (315, 360)]  # from upright, clockwise


def mini_field(n=300):
    s = Canvas(n, n)
    m = n / 2
    s.oval(m, m + 4, m - 4).fill(BLACK, 0.25).oval(m, m, m - 6).fill(WHITE).oval(m, m, m - 16).grade(
        0, 0, 0, n, (0, rgb("#6fd24f")), (1, rgb("#3f9d3a"))
    )
    for a, _ in SECTORS:
        t = math.radians(a)
        s.path((m, m), (m + math.sin(t) * (m - 16), m - math.cos(t) * (m - 16))).stroke(WHITE, 3, 0.6)
    return s.round(m - 9, m - 4, 18, 62, 4).fill(rgb("#f3dca6")).image()


def mini_sector(k, n=300):
    """White, so that the game can paint it."""
    s, (a, b), m = Canvas(n, n), SECTORS[k], n / 2
    t = np.radians(np.linspace(a + 1, b - 1, 24))
    return s.poly([(m, m)] + [(m + math.sin(x) * (m - 18), m - math.cos(x) * (m - 18)) for x in t]).fill(WHITE).image()


def cross(n=256):
    s = Canvas(n, n)
    for wide, c in ((74, rgb("#6b0f14")), (46, rgb("#f0434a")), (12, rgb("#ff9aa0"))):
        d = 62 if wide > 12 else 70
        s.path((d, d), (n - d, n - d)).stroke(c, wide)
        s.path((n - d, d), (d, n - d)).stroke(c, wide)
    return s.image()


def flag(n=200):
    s = Canvas(n, n)
    s.round(38, 14, 14, 178, 7).fill(INK).round(41, 17, 8, 172, 4).fill(rgb("#f3dca6"))
    s.path((52, 24), (90, 6, 120, 48, 176, 28), (176, 104), (120, 126, 90, 84, 52, 104), "close").stroke(INK, 12, keep=True).fill(
        rgb("#2fd257")
    )
    return s.poly(star(110, 66, 27)).fill(WHITE).image()


def write():
    lofts.set_detail(lofts.MENU)
    files.write_picture("ui", "map_land", land(), 255)
    places = [lit_road(points, f"map_road_{k}") for k, points in enumerate([BUS_ROAD, *ROADS])]
    with open(files.path("data", "views", "onboarding", "map_road.xml"), "w", encoding="utf-8") as f:
        f.write('<view>\n  <!-- Written by tools/art/tutorial.py. -->\n  <node name="Road" anchor="top" size="10, 10">\n')
        for k, ((x, y), (w, h)) in enumerate(places):
            f.write(
                f'    <node name="Part{k}" at="{x:.0f}, {5 - y:.0f}" size="{w:.0f}, {h:.0f}"> <Group alpha="0"/> <Picture picture="ui/map_road_{k}"/> </node>\n'
            )
        f.write("  </node>\n</view>\n")
    for k, look in enumerate((0, 1, 2, 3, 4, 5, 12)):
        files.write_picture("ui", f"map_ground_{k}", ground(look), 255)
    files.write_picture("ui", "map_bus", bus())
    files.write_picture("ui", "map_cloud", cloud())
    files.write_picture("ui", "map_flag", flag())
    files.write_picture("ui", "coach", _as_coach(coach))
    for k, looks in enumerate(FACES):
        files.write_picture("ui", f"coach_{k}", _as_coach(coach_face, **looks))
    files.write_picture("ui", "mini_field", mini_field().convert("RGBA"))
    for k in range(len(SECTORS)):
        files.write_picture("ui", f"mini_sector_{k + 1}", mini_sector(k))
    files.write_picture("ui", "cross", cross())
