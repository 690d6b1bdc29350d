"""The 21 jerseys, with one texture each, laid out as in body.py. Each is a row of this table."""
from paint import BLACK, WHITE, Canvas, dark, light, mix, rgb, star
import body

# Colours follow the table by which stands and emblems are tinted. Nine clubs, ten countries, two gifts.
#         base       accent     trim       pattern      emblem   trousers
JERSEYS = [
    ("#ffe100", "#1b2a6b", "#ff8a1f", "wings", "star", None),
    ("#2440b0", "#0b1a55", "#ffc629", "panels", "shield", None),
    ("#ea4340", "#7a1020", "#ffd23f", "chevrons", "flame", None),
    ("#7740b8", "#2f1560", "#ffcf3a", "sash", "crown", None),
    ("#4499e3", "#143a7a", "#ffffff", "hoops", "wave", None),
    ("#4364c4", "#e5322d", "#ffffff", "halves", "shield", None),
    ("#f570a3", "#3b2a86", "#ffffff", "wings", "bolt", None),
    ("#f54245", "#1a1a22", "#ffffff", "stripes", "star", None),
    ("#fc5900", "#141a30", "#ffd23f", "rays", "flame", None),
    ("#42a8e8", "#ff7a1f", "#ffffff", "panels", "wheel", "#1e5fb4"),
    ("#056b4c", "#e0212d", "#ffffff", "sun", "tiger", None),
    ("#0a9bff", "#d8212d", "#101820", "chevrons", "peak", None),
    ("#123a68", "#ffb81c", "#3fa0e8", "wings", "lion", None),
    ("#ff7a60", "#0b6b3a", "#ffd23f", "sash", "flower", "#0b6b3a"),
    ("#d4d4d4", "#15171c", "#15171c", "fern", "fern", "#15171c"),
    ("#ffe100", "#1b2a6b", "#ff8a1f", "hoops", "star", None),
    ("#852938", "#ffcc33", "#ffcc33", "panels", "palm", None),
    ("#4f9e3c", "#0a4a24", "#f5f9d8", "halves", "moon", None),
    ("#5cb5eb", "#d8212d", "#0b2a5c", "rays", "rose", "#0b2a5c"),
    ("#e60f1a", "#ffffff", "#0f7a3c", "snow", "tree", None),
    ("#23603b", "#ffc83a", "#ffffff", "stripes", "crown", None),
]
# The jersey on all characters' cards, whatever their team.
WHITES = ("#f3f1e8", "#fffdf4", "#1b2a6b", "plain", "star", None)
NUMBERS = [7, 10, 18, 45, 33, 3, 99, 23, 12, 1, 75, 19, 28, 17, 22, 8, 333 % 100, 56, 66, 25, 50]


def texture(i, with_number=True, trousers=None):
    """Of a jersey's row, or in whites without one."""
    with_number = with_number and i is not None
    base, accent, trim, pattern, emblem, legs = WHITES if i is None else JERSEYS[i]
    legs = trousers or legs
    b, a, t = rgb(base), rgb(accent), rgb(trim)
    p = rgb(legs) if legs else b
    s = Canvas(1, 1, 512)
    s.box(0, 0, 1, 1).fill(b)
    # Torso: once round the body; the middle of the back is at .25, that of the chest at .75.
    h = body.TORSO[1]
    s.box(0, 0, 1, h).inside()
    if pattern != "plain":
        PATTERNS[pattern](s, h, b, a, t)
    s.box(0, 0, 1, 0.075 * h).fill(a).box(0, 0.075 * h, 1, 0.014 * h).fill(t).box(0, 0.95 * h, 1, 0.05 * h).fill(a)
    s.box(0.7475, 0.09 * h, 0.005, 0.17 * h).fill(dark(b, 0.7), 0.8)
    for k in range(3):
        s.oval(0.75, (0.125 + 0.055 * k) * h, 0.007).fill(t)
    plate = readable(b, a, t)
    _emblem(s, emblem, 0.835, 0.30 * h, 0.036, a, t)
    if with_number:
        print_number(s, NUMBERS[i], *plate)
    s.outside()
    for side in "LR":
        u0, v1, u1, v0 = body.SLEEVE[side]
        s.box(u0, v0 - 0.01, 0.5, v1 - v0 + 0.02).fill(b)
        if pattern in ("stripes", "halves", "panels"):
            s.box(u0, v0 - 0.01, 0.5, 0.06).fill(a)
        s.box(u0, v1 - 0.045, 0.5, 0.06).fill(a).box(u0, v1 - 0.055, 0.5, 0.012).fill(t)
        u0, v1, u1, v0 = body.TROUSERS[side]
        s.box(u0, v0 - 0.01, 0.5, v1 - v0 + 0.02).fill(p)
        x = 0.5 if side == "L" else 0.75  # the outer side of each leg
        stripe = a if p == b else b
        for x in (u0, u1) if side == "L" else ((u0 + u1) / 2,):
            s.box(x - 0.024, v0 - 0.01, 0.048, v1 - v0 + 0.02).inside().box(u0, 0, 0.5, 1).fill(stripe).outside()
            s.box(x - 0.008, v0 - 0.01, 0.016, v1 - v0 + 0.02).inside().box(u0, 0, 0.5, 1).fill(t).outside()
    colours = dict(
        white=WHITE, base=b, accent=a, trim=t, dark=dark(b, 0.72), trousers=p, light=light(mix(b, a, 0.15), 0.35), deep=dark(a, 0.8)
    )
    for k, name in enumerate(body.PATCHES):
        s.box(k / len(body.PATCHES), 0.945, 1 / len(body.PATCHES) + 0.002, 0.06).fill(colours[name])
    return s.image().convert("RGB")


def print_number(s, number, fill, outline):
    h = body.TORSO[1]
    s.text(str(number), 0.25, 0.70 * h, 0.21, fill, outline=outline, width=0.009, fit=0.24)
    s.text(str(number), 0.75, 0.62 * h, 0.085, fill, outline=outline, width=0.006)


def number(i):
    """The game lays this over a jersey: each character has their own number."""
    s = Canvas(1, 1, 512)
    print_number(s, i, WHITE, rgb("#10131c"))
    return s.image()


def readable(b, a, t):
    """Colours of the number: fill and outline, whichever stand out on the shirt."""
    bright = lambda c: 0.3 * c[0] + 0.59 * c[1] + 0.11 * c[2]
    fill = max((WHITE, t, a), key=lambda c: abs(bright(c) - bright(b)) + (0.12 if c == t else 0))
    return fill, dark(a, 0.75) if abs(bright(dark(a, 0.75)) - bright(fill)) > 0.3 else (WHITE if bright(fill) < 0.5 else BLACK)


# ---- patterns: each for chest (middle at .75) and back (.25) ------------------------------------------------------


def _wings(s, h, b, a, t):
    for f in (0.25, 0.75):
        for k in (1, -1):
            x = f + k * 0.25
            s.path(
                (x, 0.12 * h),
                (x - k * 0.05, 0.4 * h, x - k * 0.16, 0.65 * h, x - k * 0.06, h),
                (x + k * 0.01, h),
                (x + k * 0.01, 0.12 * h),
                "close",
            ).fill(a)
            s.path((x, 0.12 * h), (x - k * 0.05, 0.4 * h, x - k * 0.16, 0.65 * h, x - k * 0.06, h)).stroke(t, 0.010)


def _panels(s, h, b, a, t):
    for x in (0, 0.5, 1):
        s.box(x - 0.075, 0, 0.15, h).fill(a)
        for k in (1, -1):
            s.box(x + k * 0.083 - 0.005, 0, 0.010, h).fill(t)


def _hoops(s, h, b, a, t):
    s.box(0, 0.40 * h, 1, 0.16 * h).fill(a).box(0, 0.375 * h, 1, 0.022 * h).fill(t).box(0, 0.563 * h, 1, 0.022 * h).fill(t)


def _sash(s, h, b, a, t):
    for f, k in ((0.75, 1), (0.25, -1)):
        line = lambda y, w: s.poly(
            [(f - k * 0.25, y * h), (f + k * 0.25, (y + 0.62) * h), (f + k * 0.25, (y + 0.62 + w) * h), (f - k * 0.25, (y + w) * h)]
        )
        line(0.14, 0.27).fill(a)
        line(0.11, 0.03).fill(t)
        line(0.41, 0.03).fill(t)


def _chevrons(s, h, b, a, t):
    for k in range(6):
        for f in (0.25, 0.75):
            y = (0.52 + k * 0.095) * h
            s.poly(
                [
                    (f - 0.25, y - 0.10 * h),
                    (f, y),
                    (f + 0.25, y - 0.10 * h),
                    (f + 0.25, y - 0.05 * h),
                    (f, y + 0.05 * h),
                    (f - 0.25, y - 0.05 * h),
                ]
            ).fill(a, 0.25 + 0.13 * k)


def _stripes(s, h, b, a, t):
    for k in range(14):
        s.box((k + 0.5) / 14 - 0.014, 0, 0.028, h).fill(a)


def _halves(s, h, b, a, t):
    s.box(0.25, 0, 0.5, h).fill(a).box(0.244, 0, 0.012, h).fill(t).box(0.744, 0, 0.012, h).fill(t)


def _rays(s, h, b, a, t):
    import math

    for f in (0.25, 0.75):
        s.box(f - 0.25, 0, 0.5, h).inside()
        for k in range(9):
            x = math.pi * (k + 0.25) / 9
            s.poly([(f, 1.05 * h)] + [(f - math.cos(x + d) * 0.9, 1.05 * h - math.sin(x + d) * 0.9) for d in (0, 0.17)]).fill(a, 0.75)
        s.outside()


def _sun(s, h, b, a, t):
    for f in (0.25, 0.75):
        s.oval(f, 0.62 * h, 0.13).fill(a)


def _fern(s, h, b, a, t):
    for x in (0, 0.5, 1):
        for k in range(9):
            for d in (1, -1):
                s.c.save()
                s.c.translate(x, (0.98 - k * 0.085) * h)
                s.c.rotate(d * 0.6)
                s.oval(0, -0.045, 0.011, 0.050).fill(a)
                s.c.restore()


def _snow(s, h, b, a, t):
    for k in range(40):
        s.oval((k * 0.381) % 1, (0.12 + (k * 0.618) % 1 * 0.65) * h, 0.006 + 0.003 * (k % 3)).fill(WHITE, 0.9)
    s.box(0, 0.80 * h, 1, 0.20 * h).fill(WHITE).box(0, 0.80 * h, 1, 0.03 * h).fill(t)


PATTERNS = {f.__name__[1:]: f for f in (_wings, _panels, _hoops, _sash, _chevrons, _stripes, _halves, _rays, _sun, _fern, _snow)}


def _emblem(s, kind, x, y, r, a, t):
    s.path(
        (x - r, y - r),
        (x + r, y - r),
        (x + r, y + r * 0.4),
        (x + r, y + r, x, y + r * 1.5, x, y + r * 1.5),
        (x, y + r * 1.5, x - r, y + r, x - r, y + r * 0.4),
        "close",
    ).fill(t)
    s.c.save()
    s.c.translate(x, y + r * 0.1)
    s.c.scale(r * 0.78, r * 0.78)
    sign(s, kind, a)
    s.c.restore()


def sign(s, kind, c):
    """A team's sign within -1 .. 1, in one colour."""
    if kind == "star":
        s.poly(star(0, 0, 1)).fill(c)
    elif kind == "shield":
        s.path((-0.8, -0.8), (0.8, -0.8), (0.8, 0.2), (0.8, 0.7, 0, 1, 0, 1), (0, 1, -0.8, 0.7, -0.8, 0.2), "close").fill(c)
    elif kind == "flame":
        s.path(
            (0, -1),
            (0.2, -0.4, 0.8, -0.2, 0.7, 0.4),
            (0.6, 1, -0.6, 1, -0.7, 0.4),
            (-0.8, 0, -0.4, 0, -0.35, -0.4),
            (-0.2, -0.2, 0, -0.5, 0, -1),
            "close",
        ).fill(c)
    elif kind == "crown":
        s.poly([(-0.9, 0.7), (-0.9, -0.5), (-0.4, 0.1), (0, -0.8), (0.4, 0.1), (0.9, -0.5), (0.9, 0.7)]).fill(c)
    elif kind == "wave":
        for k in range(3):
            y = -0.6 + k * 0.6
            s.path((-0.9, y), (-0.5, y - 0.5, -0.3, y + 0.4, 0, y), (0.3, y - 0.4, 0.5, y + 0.5, 0.9, y)).stroke(c, 0.26)
    elif kind == "bolt":
        s.poly([(0.2, -1), (-0.6, 0.15), (-0.05, 0.15), (-0.25, 1), (0.6, -0.25), (0.05, -0.25)]).fill(c)
    elif kind in ("wheel", "sun", "flower"):
        s.poly(star(0, 0, 1, 12 if kind == "wheel" else 8, 0.55)).fill(c)
    elif kind == "peak":
        s.poly([(-1, 0.7), (-0.35, -0.5), (0, 0), (0.35, -0.9), (1, 0.7)]).fill(c)
    elif kind in ("tiger", "lion"):
        s.poly(star(0, 0, 1, 9, 0.72)).fill(c)
    elif kind == "fern":
        for k in range(5):
            for d in (1, -1):
                s.oval(d * 0.32, 0.6 - k * 0.36, 0.36 - k * 0.04, 0.13, d * -0.6).fill(c)
    elif kind == "palm":
        s.path((0, 1), (-0.1, 0.3, 0, 0, 0, -0.2)).stroke(c, 0.2)
        for k in range(5):
            s.oval(0, 0, 0.01)
            s.c.new_path()
            s.c.save()
            s.c.translate(0, -0.3)
            s.c.rotate(-1.5 + k * 0.75)
            s.oval(0, -0.45, 0.15, 0.5).fill(c)
            s.c.restore()
    elif kind == "moon":
        s.path(
            (0.3, -0.9), (-0.5, -0.9, -0.9, -0.4, -0.9, 0), (-0.9, 0.5, -0.4, 0.9, 0.3, 0.9), (-0.2, 0.5, -0.3, -0.5, 0.3, -0.9), "close"
        ).fill(c)
        s.poly(star(0.45, 0, 0.38)).fill(c)
    elif kind == "rose":
        for k in range(5):
            s.c.save()
            s.c.rotate(k * 1.2566)
            s.oval(0, -0.5, 0.42).fill(c)
            s.c.restore()
    elif kind == "tree":
        for k in range(3):
            s.poly([(0, -1 + k * 0.45), (0.4 + k * 0.2, -0.1 + k * 0.45), (-0.4 - k * 0.2, -0.1 + k * 0.45)]).fill(c)
