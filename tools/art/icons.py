"""Icons, flags, emblems and the arrows of the deliveries. Drawn on a square of side 1, with a thick outline in a dark tone of
their own colour, so that they are clear at 72 pixels."""
import math

import files
from jerseys import sign
from paint import BLACK, WHITE, Canvas, dark, light, rgb, star
from ui import INK

GOLD_INK = rgb("#7a3b00")
GOLD = [(0, rgb("#fff3a6")), (0.35, rgb("#ffd23c")), (1, rgb("#ff9f12"))]


def square(n=256, room=0.0):
    """`room`: the free margin."""
    s = Canvas(1, 1, n)
    s.c.translate(room, room)
    s.c.scale(1 - 2 * room, 1 - 2 * room)
    return s


def solid(s, path, ink, *shades, width=0.075, span=(0, 0, 0, 1)):
    """Outline first, then the shape in a gradient over it. `path` lays it down each time."""
    path()
    s.stroke(ink, width)
    path()
    s.grade(*span, *shades)
    return s


def bat_and_ball(s, x, y, size, wood, shade, turn=0.62):
    for dy, c in ((0.05, shade), (0, wood)):
        s.c.save()
        s.c.translate(x, y + dy * size)
        s.c.scale(size, size)
        s.c.rotate(turn)
        s.round(-0.07, -0.88, 0.14, 0.60, 0.06).fill(c).round(-0.21, -0.36, 0.42, 1.20, 0.17).fill(c)
        s.c.restore()
        s.oval(x - 0.50 * size, y + (0.45 + dy) * size, 0.20 * size).fill(c)


def coin():
    s, x, y, r = square(), 0.5, 0.47, 0.41
    s.oval(x, y + 0.055, r + 0.020).fill(GOLD_INK).oval(x, y + 0.05, r).grade(
        x - r, 0, x + r, 0, (0, rgb("#b45f06")), (0.35, rgb("#f2a51a")), (0.6, rgb("#d9820f")), (1, rgb("#9c4f04"))
    )
    s.oval(x, y, r + 0.020).fill(GOLD_INK).oval(x, y, r).grade(x - r * 0.6, y - r, x + r * 0.6, y + r, *GOLD)
    s.oval(x, y, r * 0.80).grade(x, y - r, x, y + r, (0, rgb("#d98006")), (1, rgb("#ffc93a"))).oval(x, y + 0.008, r * 0.765).grade(
        x - r * 0.5, y - r, x + r * 0.5, y + r, (0, rgb("#ffb81f")), (1, rgb("#ff9d0a"))
    )
    bat_and_ball(s, x, y, r * 0.66, rgb("#fff0a0"), rgb("#b55f00"))
    s.oval(x, y, r).inside()
    s.poly([(x - r * 0.55, y - r), (x - r * 0.15, y - r), (x - r * 0.95, y + r * 0.6), (x - r * 1.2, y + r * 0.3)]).fill(WHITE, 0.30)
    return (
        s.poly([(x - r * 0.02, y - r), (x + r * 0.10, y - r), (x - r * 0.74, y + r * 0.95), (x - r * 0.84, y + r * 0.8)])
        .fill(WHITE, 0.25)
        .outside()
    )


def gem(colour="#19c37d"):
    s, b = square(), rgb(colour)
    a = [(0.28, 0.13), (0.72, 0.13), (0.93, 0.38), (0.5, 0.90), (0.07, 0.38)]
    s.poly(a).stroke(dark(b, 0.28), 0.075).poly(a).fill(b)
    for points, c in (
        ([(0.28, 0.13), (0.5, 0.13), (0.34, 0.38)], light(b, 0.65)),
        ([(0.5, 0.13), (0.72, 0.13), (0.66, 0.38)], light(b, 0.35)),
        ([(0.5, 0.13), (0.66, 0.38), (0.34, 0.38)], light(b, 0.50)),
        ([(0.28, 0.13), (0.34, 0.38), (0.07, 0.38)], light(b, 0.30)),
        ([(0.72, 0.13), (0.93, 0.38), (0.66, 0.38)], dark(b, 0.85)),
        ([(0.07, 0.38), (0.34, 0.38), (0.5, 0.90)], dark(b, 0.92)),
        ([(0.34, 0.38), (0.66, 0.38), (0.5, 0.90)], light(b, 0.18)),
        ([(0.66, 0.38), (0.93, 0.38), (0.5, 0.90)], dark(b, 0.62)),
    ):
        s.poly(points).fill(c)
    s.poly([(0.31, 0.16), (0.46, 0.16), (0.35, 0.33), (0.17, 0.345)]).fill(WHITE, 0.35)
    for x, y, r in ((0.80, 0.20, 0.085), (0.22, 0.60, 0.05)):
        s.poly(star(x, y, r, 4, 0.22)).fill(WHITE, 0.95)
    return s


TROPHY_GOLD = ("#c97a0a", "#ffe680", "#ffc21f", "#ff9f0f", "#ffd75a", "#b86405")


def trophy(ink=GOLD_INK, metal=TROPHY_GOLD, handles=("#ffb31a", "#ffe58a"), foot=("#4a6bd8", "#22368f"), sign=("#b86405", "#fff3b0")):
    s = square()
    g = [(at, rgb(colour)) for at, colour in zip((0, 0.18, 0.34, 0.62, 0.80, 1), metal)]
    cup = lambda: s.path(
        (0.25, 0.10),
        (0.75, 0.10),
        (0.75, 0.42, 0.66, 0.56, 0.55, 0.60),
        (0.55, 0.70),
        (0.45, 0.70),
        (0.45, 0.60),
        (0.34, 0.56, 0.25, 0.42, 0.25, 0.10),
        "close",
    )
    for k in (1, -1):
        x = 0.5 + k * 0.24
        for c, w in ((ink, 0.095), (rgb(handles[0]), 0.052), (rgb(handles[1]), 0.016)):
            s.path((x, 0.17), (x + k * 0.21, 0.13, x + k * 0.20, 0.40, x - k * 0.05, 0.46)).stroke(c, w)
    solid(s, cup, ink, *g, width=0.045, span=(0.25, 0, 0.75, 0))
    solid(s, lambda: s.round(0.215, 0.065, 0.57, 0.085, 0.04), ink, *g, width=0.045, span=(0.2, 0, 0.8, 0))
    s.round(0.24, 0.078, 0.52, 0.024, 0.012).fill(WHITE, 0.55)
    solid(s, lambda: s.round(0.36, 0.68, 0.28, 0.075, 0.03), ink, *g, width=0.045, span=(0.36, 0, 0.64, 0))
    solid(
        s,
        lambda: s.round(0.27, 0.75, 0.46, 0.17, 0.035),
        ink,
        (0, rgb(foot[0])),
        (1, rgb(foot[1])),
        width=0.045,
        span=(0, 0.75, 0, 0.92),
    )
    s.round(0.38, 0.815, 0.24, 0.06, 0.015).fill(rgb("#ffd75a"))
    return s.poly(star(0.5, 0.347, 0.125)).fill(rgb(sign[0])).poly(star(0.5, 0.33, 0.12)).fill(rgb(sign[1]))


def league_cup():
    silver = ("#7d93c4", "#ffffff", "#cfdef8", "#a4b9e2", "#eef5ff", "#6a80b2")
    return trophy(rgb("#1b2a5c"), silver, ("#ffc629", "#fff0a0"), ("#f2574c", "#a51a26"), ("#a03a00", "#ffb31a"))


def tick():
    s = square()
    path = lambda: s.path((0.16, 0.54), (0.40, 0.77), (0.85, 0.25))
    return (
        path().stroke(rgb("#0b4a18"), 0.28)
        and path().stroke(rgb("#43d648"), 0.17)
        and s.path((0.17, 0.52), (0.40, 0.74), (0.84, 0.23)).stroke(rgb("#b6f7a8"), 0.05)
    )


def form(good):
    """A batter's or bowler's good or bad day: a wide arrow up or down."""
    s, (deep, low, high) = square(), ("#0b4a18", "#2fb83f", "#9df58c") if good else ("#6b1010", "#d9363a", "#ff9a86")
    y = (lambda v: v) if good else (lambda v: 1 - v)
    shape = [(0.5, y(0.08)), (0.92, y(0.50)), (0.68, y(0.50)), (0.68, y(0.90)), (0.32, y(0.90)), (0.32, y(0.50)), (0.08, y(0.50))]
    return solid(s, lambda: s.poly(shape), rgb(deep), (0, rgb(high)), (1, rgb(low)), width=0.12)


def signal():
    """White, so that it can be coloured."""
    s = square()
    for k in range(4):
        h = 0.22 + 0.19 * k
        s.round(0.10 + 0.21 * k, 0.88 - h, 0.155, h, 0.05).fill(WHITE)
    return s


def back():
    s = square()
    arrow = [(0.12, 0.5), (0.50, 0.14), (0.50, 0.34), (0.88, 0.34), (0.88, 0.66), (0.50, 0.66), (0.50, 0.86)]
    return s.poly(arrow).stroke(INK, 0.12).poly(arrow).grade(0, 0.1, 0, 0.9, (0, WHITE), (1, rgb("#cfe0ff")))


def loader():
    s = square()
    for k in range(10):
        a = k / 10 * 2 * math.pi
        s.oval(0.5 + math.cos(a) * 0.36, 0.5 + math.sin(a) * 0.36, 0.030 + 0.045 * k / 9).fill(WHITE, 0.25 + 0.75 * k / 9)
    return s


def searching():
    s = square()
    s.path((0.62, 0.62), (0.86, 0.86)).stroke(INK, 0.22).path((0.64, 0.64), (0.86, 0.86)).stroke(rgb("#ffa51f"), 0.12)
    s.oval(0.42, 0.42, 0.33).fill(INK).oval(0.42, 0.42, 0.28).fill(WHITE).oval(0.42, 0.42, 0.215).glow(
        0.42, 0.42, 0.22, (0, rgb("#c8ecff")), (1, rgb("#58b4f5"))
    )
    return s.path((0.28, 0.38), (0.31, 0.30, 0.36, 0.27, 0.42, 0.26)).stroke(WHITE, 0.05, 0.9)


def again():
    """Two arrows that follow each other in a circle."""
    s, r = square(), 0.29
    at = lambda degrees, out=r: (0.5 + math.cos(math.radians(degrees)) * out, 0.5 + math.sin(math.radians(degrees)) * out)
    for colour, bar, rim in ((INK, 0.20, 0.10), (WHITE, 0.10, 0)):
        for begin in (-20, 160):
            s.path(*(at(begin + k * 5) for k in range(20))).stroke(colour, bar)
            head = [at(begin + 96, r - 0.16), at(begin + 146, r + 0.02), at(begin + 96, r + 0.16)]
            if rim:
                s.poly(head).stroke(colour, rim)
            s.poly(head).fill(colour)
    return s


def crown():
    s = square()
    shape = [(0.10, 0.30), (0.31, 0.50), (0.5, 0.16), (0.69, 0.50), (0.90, 0.30), (0.82, 0.80), (0.18, 0.80)]
    solid(s, lambda: s.poly(shape), GOLD_INK, *GOLD, width=0.11, span=(0, 0.16, 0, 0.85))
    s.box(0.18, 0.68, 0.64, 0.09).fill(rgb("#e8850c"))
    for x, y, c in ((0.10, 0.28, "#ff5a5a"), (0.5, 0.14, "#4aa8ff"), (0.90, 0.28, "#ff5a5a")):
        s.oval(x, y, 0.078).fill(GOLD_INK).oval(x, y, 0.050).fill(rgb(c))
    return s


def _disc(colour):
    b, s = rgb(colour), square()
    s.oval(0.5, 0.52, 0.47).fill(dark(b, 0.30)).oval(0.5, 0.49, 0.43).fill(dark(b, 0.62)).oval(0.5, 0.475, 0.43, 0.42).grade(
        0, 0.05, 0, 0.9, (0, light(b, 0.38)), (0.5, b), (1, dark(b, 0.85))
    )
    return s, dark(b, 0.30)


def _bat(s, x, y, size, turn, ink=None):
    s.c.save()
    s.c.translate(x, y)
    s.c.rotate(turn)
    s.c.scale(size, size)
    blade, grip = lambda: s.round(-0.17, -0.30, 0.34, 1.12, 0.13), lambda: s.round(-0.065, -0.92, 0.13, 0.68, 0.05)
    if ink:
        grip().stroke(ink, 0.16)
        blade().stroke(ink, 0.16)
    grip().fill(rgb("#2f6ff0"))
    for k in range(4):
        s.box(-0.065, -0.82 + k * 0.14, 0.13, 0.05).fill(rgb("#1a3f9c"))
    blade().grade(-0.17, 0, 0.17, 0, (0, rgb("#fbe3a8")), (0.5, rgb("#f3cd84")), (1, rgb("#d9a55a")))
    s.box(-0.17, -0.05, 0.34, 0.20).fill(rgb("#ef4034"))
    s.c.restore()


def _ball(s, x, y, r, ink):
    s.oval(x, y, r * 1.16).fill(ink).oval(x, y, r).glow(
        x, y, r * 1.1, (0, rgb("#ff8a7a")), (0.45, rgb("#e02a2a")), (1, rgb("#9c0f1c")), inner=(x - r * 0.35, y - r * 0.4)
    )
    for k in (-0.10, 0.10):
        s.path(
            (x + k * r - r * 0.30, y - r * 0.90),
            (x + k * r + r * 0.16, y - r * 0.3, x + k * r + r * 0.16, y + r * 0.3, x + k * r - r * 0.30, y + r * 0.90),
        ).stroke(rgb("#fff1dc"), r * 0.07)


def bat():
    s = square(512)
    _bat(s, 0.5, 0.5, 0.46, 0.62, dark(rgb("#6b3d10"), 0.7))
    return s


def ball():
    s = square(512)
    _ball(s, 0.5, 0.5, 0.38, rgb("#4a0610"))
    return s


def role(k):
    s, ink = _disc(("#2f7bff", "#ef4444", "#18a558", "#a04af0")[k])
    if k == 0:
        _bat(s, 0.5, 0.49, 0.33, 0.62, ink)
    elif k == 1:
        _ball(s, 0.56, 0.44, 0.22, ink)
        for i in range(3):
            s.path((0.20 + i * 0.035, 0.66 + i * 0.055), (0.33 + i * 0.03, 0.53 + i * 0.055)).stroke(WHITE, 0.042, 0.9)
    elif k == 2:  # a keeper's glove
        glove = lambda: s.path(
            (0.33, 0.78),
            (0.30, 0.55),
            (0.20, 0.52, 0.16, 0.40, 0.24, 0.37),
            (0.31, 0.36, 0.33, 0.42, 0.35, 0.45),
            (0.34, 0.24),
            (0.36, 0.16, 0.46, 0.16, 0.47, 0.24),
            (0.50, 0.16, 0.60, 0.17, 0.60, 0.25),
            (0.64, 0.20, 0.73, 0.22, 0.72, 0.31),
            (0.71, 0.55),
            (0.70, 0.68, 0.66, 0.72, 0.64, 0.78),
            "close",
        )
        glove().stroke(ink, 0.075)
        glove().grade(0, 0.2, 0, 0.8, (0, rgb("#ffe9a8")), (1, rgb("#f5b73a")))
        s.round(0.31, 0.73, 0.35, 0.10, 0.03).fill(ink).round(0.335, 0.75, 0.30, 0.06, 0.02).fill(WHITE)
        for x in (0.47, 0.60):
            s.path((x, 0.27), (x, 0.46)).stroke(rgb("#c98a1a"), 0.018)
    else:
        _bat(s, 0.43, 0.50, 0.31, 0.45, ink)
        _ball(s, 0.68, 0.62, 0.135, ink)
    return s


def versus():
    s = Canvas(360, 260)
    s.poly([(196, 2), (110, 140), (170, 132), (150, 258), (262, 104), (196, 112), (246, 2)]).fill(rgb("#ffc21f")).poly(
        [(196, 2), (110, 140), (170, 132), (150, 258), (262, 104), (196, 112), (246, 2)]
    ).stroke(GOLD_INK, 8)
    for x, t, a, b in ((104, "V", "#bfe3ff", "#2f8cff"), (262, "S", "#ffc7bf", "#f0402f")):
        s.text(t, x, 192, 190, outline=INK, width=14, drop=9)
        s.text(t, x, 192, 190, outline=WHITE, width=5, shades=[(0, rgb(a)), (1, rgb(b))])
    return s


def power(kind):
    s, ink = _disc(dict(super_shot="#ffa51f", super_ball="#e0463a", cards="#8a35e0", double_xp="#2fae3f").get(kind, "#12b5c9"))
    if kind == "super_ball":
        for x in (-1, 1):
            s.path((0.5 + x * 0.36, 0.26), (0.5 + x * 0.20, 0.42)).stroke(WHITE, 0.045)
            s.path((0.5 + x * 0.36, 0.74), (0.5 + x * 0.20, 0.58)).stroke(WHITE, 0.045)
        _ball(s, 0.5, 0.5, 0.21, ink)
        return s
    if kind == "cards":
        for k, tint in ((-1, "#ffc46a"), (1, "#fff3df")):
            card = lambda: s.round(0.5 + k * 0.12 - 0.15, 0.28 + k * 0.04, 0.30, 0.42, 0.05)
            card().stroke(ink, 0.05)
            card().fill(rgb(tint))
        s.poly(star(0.62, 0.53, 0.105)).stroke(ink, 0.03).poly(star(0.62, 0.53, 0.105)).fill(rgb("#8a35e0"))
        return s
    if kind == "double_xp":
        s.text("x2", 0.5, 0.54, 0.44, WHITE, outline=ink, width=0.05)
        s.poly(star(0.5, 0.73, 0.13)).stroke(ink, 0.05).poly(star(0.5, 0.73, 0.13)).fill(rgb("#ffe14d"))
        return s
    if kind == "super_shot":
        flame = lambda: s.path(
            (0.30, 0.80),
            (0.08, 0.52, 0.30, 0.40, 0.30, 0.20),
            (0.42, 0.26, 0.46, 0.36, 0.46, 0.42),
            (0.52, 0.34, 0.56, 0.24, 0.52, 0.12),
            (0.74, 0.22, 0.90, 0.52, 0.70, 0.80),
            "close",
        )
        flame().stroke(ink, 0.06)
        flame().grade(0, 0.12, 0, 0.8, (0, rgb("#ff5a2f")), (1, rgb("#ffd23f")))
        _bat(s, 0.50, 0.56, 0.24, 0.62, ink)
    else:
        s.path((0.16, 0.26), (0.30, 0.30, 0.42, 0.50, 0.50, 0.70), (0.56, 0.52, 0.68, 0.42, 0.84, 0.40)).stroke(ink, 0.13)
        s.path((0.16, 0.26), (0.30, 0.30, 0.42, 0.50, 0.50, 0.70), (0.56, 0.52, 0.68, 0.42, 0.84, 0.40)).stroke(WHITE, 0.06)
        s.oval(0.50, 0.74, 0.20, 0.07).stroke(rgb("#ffe14d"), 0.035)
        _ball(s, 0.80, 0.36, 0.10, ink)
    return s


# ---- deliveries by type, as seen from the bowler -------------------------------------------------


def arrow(row):
    kind, movement = row["name"], int(row["movement"])
    side = 1 if movement > 0 else -1
    strong = 1.25 if abs(movement) == 2 else 1.0
    colour = rgb(
        {"Fast": "#ff5a3c", "Slower": "#8fe06a", "Medium": "#5fc0ff", "Straight": "#5fc0ff"}.get(
            kind, "#ffc21f" if "Spin" in kind else "#ff7ad0" if "Wrong" in kind else "#c58aff" if "Reverse" in kind else "#5fe0d0"
        )
    )
    s = square(128, 0.08)
    tip, lean = (0.5, 0.14), 0.0
    if movement == 0:
        line = lambda: s.path((0.5, 0.92), (0.5, 0.30))
        if kind == "Slower":
            line = lambda: s.path((0.5, 0.92), (0.34, 0.80, 0.66, 0.68, 0.5, 0.56), (0.40, 0.48, 0.56, 0.40, 0.5, 0.32))
    elif row["turns"] == "true":  # straight to the bounce, then off at an angle
        x = 0.5 + side * 0.25 * strong
        line, tip, lean = (
            lambda: s.path((0.5 - side * 0.10, 0.92), (0.5 - side * 0.10, 0.52), (0.5 + side * 0.13 * strong, 0.28)),
            (x - side * 0.02, 0.17),
            side * 0.75 * strong,
        )
    elif "Reverse" in kind:  # away first, then late the other way
        line, tip, lean = (
            lambda: s.path((0.5, 0.92), (0.5 - side * 0.34, 0.74, 0.5 - side * 0.30, 0.46, 0.5 + side * 0.10, 0.30)),
            (0.5 + side * 0.22, 0.19),
            side * 0.9,
        )
    else:
        line, tip, lean = (
            lambda: s.path(
                (0.5 - side * 0.14, 0.92), (0.5 - side * 0.20 * strong, 0.62, 0.5 - side * 0.14, 0.44, 0.5 + side * 0.10 * strong, 0.28)
            ),
            (0.5 + side * 0.20 * strong, 0.15),
            side * 0.62 * strong,
        )
    head = []
    for a, r in ((0, 0.16), (2.25, 0.19), (-2.25, 0.19)):
        head.append((tip[0] + math.sin(lean + a) * r, tip[1] + 0.08 - math.cos(lean + a) * r))
    for c, w in ((dark(colour, 0.28), 0.26), (colour, 0.14)):
        line()
        s.stroke(c, w)
        s.poly(head).stroke(c, w * 0.55).poly(head).fill(c)
    if kind == "Fast":
        for x in (0.22, 0.78):
            s.path((x, 0.84), (x, 0.52)).stroke(WHITE, 0.045)
    if "Spin" in kind or "Wrong" in kind:
        s.oval(0.5 - side * 0.10, 0.52, 0.085).fill(dark(colour, 0.28)).oval(0.5 - side * 0.10, 0.52, 0.05).fill(WHITE)
    return s


# ---- flags ------------------------------------------------------------------------------------------------------


def _union(s, x, y, w, h):
    s.box(x, y, w, h).inside()
    s.box(x, y, w, h).fill(rgb("#1b2f7a"))
    for c, k in ((WHITE, 0.22), (rgb("#d0142c"), 0.08)):
        for a, b in (((x, y), (x + w, y + h)), ((x + w, y), (x, y + h))):
            s.path(a, b).stroke(c, h * k)
    for c, k in ((WHITE, 0.34), (rgb("#d0142c"), 0.20)):
        s.box(x, y + h / 2 - h * k / 2, w, h * k).fill(c).box(x + w / 2 - h * k / 2, y, h * k, h).fill(c)
    s.outside()


def flag(code):
    w, h = 192, 132
    s = Canvas(w, h)
    s.round(0, 0, w, h, 22).fill(dark(INK, 0.8))
    s.round(6, 6, w - 12, h - 12, 17).inside()
    s.c.translate(6, 6)
    w, h = w - 12, h - 12
    fill = lambda c, x=0, y=0, ww=w, hh=h: s.box(x, y, ww, hh).fill(rgb(c))
    if code == "IN":
        fill("#ff9a33"), fill("#ffffff", 0, h / 3), fill("#138a2e", 0, h * 2 / 3)
        s.oval(w / 2, h / 2, h * 0.135).stroke(rgb("#14207a"), 4)
        for k in range(12):
            a = k * math.pi / 6
            s.path((w / 2, h / 2), (w / 2 + math.cos(a) * h * 0.12, h / 2 + math.sin(a) * h * 0.12)).stroke(rgb("#14207a"), 1.6)
    elif code == "PK":
        fill("#0a5a2c"), fill("#ffffff", 0, 0, w * 0.25)
        s.oval(w * 0.61, h * 0.5, h * 0.30).fill(WHITE).oval(w * 0.65, h * 0.44, h * 0.26).fill(rgb("#0a5a2c")).poly(
            star(w * 0.72, h * 0.33, h * 0.12)
        ).fill(WHITE)
    elif code == "BD":
        fill("#0a6b4c")
        s.oval(w * 0.45, h / 2, h * 0.31).fill(rgb("#f0303c"))
    elif code == "EN":
        fill("#ffffff"), fill("#d3142a", 0, h * 0.39, w, h * 0.22), fill("#d3142a", w / 2 - h * 0.11, 0, h * 0.22)
    elif code in ("AU", "NZ"):
        fill("#10247a")
        _union(s, 0, 0, w * 0.5, h * 0.5)
        if code == "AU":
            s.poly(star(w * 0.25, h * 0.75, h * 0.15, 7, 0.5)).fill(WHITE)
        for x, y, r in ((0.75, 0.18, 0.09), (0.64, 0.44, 0.09), (0.86, 0.38, 0.09), (0.75, 0.80, 0.10)):
            s.poly(star(w * x, h * y, h * r * 1.15, 5 if code == "NZ" else 7, 0.5)).fill(WHITE)
            if code == "NZ":
                s.poly(star(w * x, h * y, h * r * 0.82)).fill(rgb("#d8142c"))
    elif code == "LK":
        fill("#ffc02e")
        s.round(w * 0.05, h * 0.08, w * 0.13, h * 0.84, 3).fill(rgb("#0a6b4f")).round(w * 0.19, h * 0.08, w * 0.13, h * 0.84, 3).fill(
            rgb("#ef7a1a")
        ).round(w * 0.37, h * 0.08, w * 0.58, h * 0.84, 3).fill(rgb("#8a1a34"))
        s.c.save()  # a golden lion, as far as one can be seen at this size
        s.c.translate(w * 0.66, h * 0.52)
        s.c.scale(h * 0.30, h * 0.30)
        gold = rgb("#ffc02e")
        s.round(-0.62, -0.22, 1.05, 0.48, 0.2).fill(gold).oval(-0.62, -0.36, 0.34).fill(gold)
        for x in (-0.50, -0.14, 0.28):
            s.round(x, 0.10, 0.17, 0.68, 0.06).fill(gold)
        s.path((0.42, -0.05), (0.95, -0.10, 0.80, -0.70, 0.55, -0.72)).stroke(gold, 0.13).path((-0.88, 0.12), (-0.98, -0.95)).stroke(
            gold, 0.09
        )
        s.c.restore()
    elif code == "ZA":
        fill("#e23a2c"), fill("#15308f", 0, h / 2)
        y = lambda c, k: (
            s.path((-20, -h * 0.18), (w * 0.42, h / 2), (w * 1.1, h / 2)).stroke(c, k),
            s.path((-20, h * 1.18), (w * 0.42, h / 2), (w * 1.1, h / 2)).stroke(c, k),
        )
        y(WHITE, h * 0.36)
        s.poly([(0, h * 0.10), (w * 0.31, h / 2), (0, h * 0.90)]).fill(rgb("#ffb81c"))
        y(rgb("#0a7a4c"), h * 0.21)
        s.poly([(0, h * 0.24), (w * 0.20, h / 2), (0, h * 0.76)]).fill(BLACK)
    elif code == "ZZ":  # the rest of the world: a globe
        fill("#2f7bff")
        s.oval(w / 2, h / 2, h * 0.36).fill(WHITE)
        for rx in (0.16, 0.36):
            s.oval(w / 2, h / 2, h * rx, h * 0.36).stroke(rgb("#2f7bff"), 5)
        for y, half in ((0.33, 0.30), (0.5, 0.36), (0.67, 0.30)):
            s.path((w / 2 - h * half, h * y), (w / 2 + h * half, h * y)).stroke(rgb("#2f7bff"), 5)
    else:  # WI
        fill("#7a1a34"), fill("#f5b81c", 0, h * 0.78), fill("#2a9a4c", 0, h * 0.86)
        s.oval(w / 2, h * 0.46, h * 0.26).fill(rgb("#ffc83a"))
        s.path((w * 0.50, h * 0.80), (w * 0.47, h * 0.6, w * 0.50, h * 0.45, w * 0.53, h * 0.32)).stroke(rgb("#4a2410"), 7)
        for k in range(6):
            a = -2.9 + k * 0.52
            s.path(
                (w * 0.53, h * 0.32),
                (
                    w * 0.53 + math.cos(a) * 16,
                    h * 0.32 + math.sin(a) * 16 - 5,
                    w * 0.53 + math.cos(a) * 28,
                    h * 0.32 + math.sin(a) * 20,
                    w * 0.53 + math.cos(a) * 34,
                    h * 0.32 + math.sin(a) * 18 + 12,
                ),
            ).stroke(rgb("#1f7a3c"), 7)
    s.box(0, 0, w, h * 0.5).grade(0, 0, 0, h * 0.5, (0, (1, 1, 1, 0.28)), (1, (1, 1, 1, 0)))
    s.outside()
    return s


def emblem(k):
    kinds = ["star", "shield", "flame", "crown", "wave", "bolt", "peak", "flower", "moon", "palm"]
    pairs = [
        ("#ffe800", "#ff4db3"),
        ("#0061a8", "#ffb300"),
        ("#ff4d00", "#e6b300"),
        ("#ffb300", "#e6331a"),
        ("#990000", "#1a66b3"),
        ("#b83d69", "#1c3b91"),
        ("#330066", "#cc9919"),
        ("#eb3638", "#cccccc"),
        ("#00de7a", "#330066"),
        ("#e60033", "#330066"),
    ]
    a, b = (rgb(c) for c in pairs[k])
    s = square()
    shape = lambda g: s.path(
        (0.5, 0.03 + g),
        (0.66, 0.12 + g * 0.6, 0.80, 0.12 + g, 0.92 - g, 0.11 + g),
        (0.96 - g, 0.55, 0.82 - g * 0.5, 0.82, 0.5, 0.97 - g),
        (0.18 + g * 0.5, 0.82, 0.04 + g, 0.55, 0.08 + g, 0.11 + g),
        (0.20, 0.12 + g, 0.34, 0.12 + g * 0.6, 0.5, 0.03 + g),
        "close",
    )
    shape(0).fill(dark(a, 0.28))
    shape(0.035).fill(light(b, 0.1))
    shape(0.075).grade(0, 0.05, 0, 0.95, (0, light(a, 0.30)), (0.5, a), (1, dark(a, 0.78)))
    s.c.save()
    s.c.translate(0.5, 0.48)
    for dy, c in ((0.06, dark(a, 0.45)), (0, WHITE if 0.3 * a[0] + 0.59 * a[1] + 0.11 * a[2] < 0.72 else dark(b, 0.55))):
        s.c.save()
        s.c.translate(0, dy * 0.35)
        s.c.scale(0.25, 0.25)
        sign(s, kinds[k], c)
        s.c.restore()
    s.c.restore()
    return s


def badge(k):
    """The plates behind a level's number: six, each richer than the last."""
    a = rgb(["#8fb4d9", "#c98a52", "#b9c6d8", "#ffc629", "#38d0c0", "#b86bff"][k])
    s = square(room=0.07)
    if k > 2:
        for x in (-1, 1):
            for j in range(3):
                s.c.save()
                s.c.translate(0.5 + x * 0.24, 0.55 + j * 0.05)
                s.c.rotate(x * (1.0 + j * 0.38))
                s.oval(0, -0.14, 0.07, 0.18).fill(dark(a, 0.35)).oval(0, -0.14, 0.045, 0.15).fill(light(a, 0.35))
                s.c.restore()
    points, inner = (6, 0.88) if k < 2 else (8, 0.86) if k < 4 else (10, 0.84)
    s.poly(star(0.5, 0.5, 0.44, points, inner)).fill(dark(a, 0.30)).poly(star(0.5, 0.49, 0.385, points, inner)).grade(
        0, 0.1, 0, 0.9, (0, light(a, 0.5)), (0.5, a), (1, dark(a, 0.75))
    )
    return (
        s.poly(star(0.5, 0.49, 0.29, points, inner))
        .fill(dark(a, 0.55))
        .poly(star(0.5, 0.50, 0.275, points, inner))
        .grade(0, 0.2, 0, 0.8, (0, dark(a, 0.80)), (1, a))
    )


PLAIN = {
    "coin": coin,
    "gem": gem,
    "trophy": trophy,
    "league_cup": league_cup,
    "tick": tick,
    "strength": lambda: form(True),
    "weakness": lambda: form(False),
    "signal": signal,
    "back": back,
    "loader": loader,
    "searching": searching,
    "again": again,
    "crown": crown,
    "bat": bat,
    "ball": ball,
    "vs": versus,
    "power_super_shot": lambda: power("super_shot"),
    "power_bounce": lambda: power("bounce"),
    **{f"power_{k}": (lambda k=k: power(k)) for k in ("super_ball", "cards", "double_xp")},
    **{f"role_{k}": (lambda k=k: role(k)) for k in range(4)},
    **{f"emblem_{k}": (lambda k=k: emblem(k)) for k in range(10)},
    **{f"xp_badge_{k}": (lambda k=k: badge(k)) for k in range(6)},
    **{f"flag_{code}": (lambda c=code: flag(c)) for code in ("IN", "PK", "BD", "EN", "AU", "LK", "NZ", "WI", "ZA", "ZZ")},
}


def arrows():
    return {f"arrow_{row['type']}": arrow(row) for row in files.read_table("delivery_types")}


def write():
    for name, image in {**{name: make() for name, make in PLAIN.items()}, **arrows()}.items():
        files.write_picture("ui", name, image.image())
