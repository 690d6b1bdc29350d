"""Icons of the menu: the bar at the bottom, the dashboard's buttons, and the placeholders of panels that still load."""
import math

import files
from icons import GOLD, GOLD_INK, _ball, _bat, _disc, solid, square
from paint import BLACK, WHITE, Canvas, dark, light, rgb, star
from ui import INK, RARITY


def _card(s, x, y, w, turn, kind, sign=None):
    a, b, d = (rgb(c) for c in RARITY[kind])
    h = w * 1.34
    s.c.save()
    s.c.translate(x, y)
    s.c.rotate(turn)
    s.round(-w / 2, -h / 2, w, h, w * 0.16).stroke(INK, w * 0.20)
    s.round(-w / 2, -h / 2, w, h, w * 0.16).fill(WHITE)
    s.round(-w * 0.41, -h * 0.435, w * 0.82, h * 0.87, w * 0.10).grade(0, -h / 2, 0, h / 2, (0, light(a, 0.2)), (0.55, b), (1, d))
    if sign:
        sign(s, w)
    s.c.restore()


def _face(s, x, y, r, shirt, skin="#f3b98a", hair="#5b3216"):
    """A head and shoulders."""
    body = lambda: s.path(
        (x - r * 1.55, y + r * 2.5),
        (x - r * 1.55, y + r * 1.35, x - r * 0.8, y + r * 1.15, x, y + r * 1.15),
        (x + r * 0.8, y + r * 1.15, x + r * 1.55, y + r * 1.35, x + r * 1.55, y + r * 2.5),
        "close",
    )
    for shape in (body, lambda: s.oval(x, y, r)):
        shape()
        s.stroke(INK, r * 0.42)
    body()
    s.grade(0, y + r, 0, y + r * 2.5, (0, light(rgb(shirt), 0.25)), (1, dark(rgb(shirt), 0.85)))
    s.oval(x, y, r).fill(rgb(skin))
    s.oval(x, y, r).inside()
    s.path(
        (x - r * 1.1, y - r * 0.15),
        (x - r * 0.4, y - r * 0.55, x + r * 0.5, y - r * 0.6, x + r * 1.1, y - r * 0.1),
        (x + r * 1.1, y - r * 1.2),
        (x - r * 1.1, y - r * 1.2),
        "close",
    ).fill(rgb(hair))
    s.outside()


def cards(s=None):
    s = s or square()
    _card(s, 0.31, 0.53, 0.34, -0.30, "epic")
    _card(s, 0.69, 0.53, 0.34, 0.30, "rare")
    _card(
        s,
        0.5,
        0.49,
        0.38,
        0,
        "common",
        lambda s, w: s.poly(star(0, 0, w * 0.32)).stroke(INK, w * 0.08).poly(star(0, 0, w * 0.32)).fill(rgb("#ffd23f")),
    )
    return s


def home():
    """Three stumps before a ball: this is where one plays."""
    s = square()
    _ball(s, 0.5, 0.42, 0.30, INK)
    stumps = lambda g: [s.round(x - 0.042 - g, 0.40 - g, 0.084 + 2 * g, 0.50 + 2 * g, 0.03) for x in (0.30, 0.5, 0.70)]
    stumps(0.034)
    s.fill(INK)
    stumps(0)
    s.grade(0, 0.4, 0, 0.9, (0, rgb("#fff0b8")), (1, rgb("#eeb04c")))
    for x in (0.40, 0.60):
        s.round(x - 0.115, 0.335, 0.23, 0.065, 0.03).stroke(INK, 0.05).round(x - 0.115, 0.335, 0.23, 0.065, 0.03).fill(WHITE)
    return s


def friends():
    s = square()
    _face(s, 0.30, 0.36, 0.135, "#ff9d1f", "#8a4a22", "#20120a")
    _face(s, 0.70, 0.36, 0.135, "#35c63a", "#ffd0a0", "#e0762a")
    _face(s, 0.5, 0.43, 0.165, "#2f7bff")
    s.box(0, 0.93, 1, 0.1).fill(BLACK, 0)
    return s


def events():
    s = square()
    page = lambda: s.round(0.13, 0.19, 0.74, 0.68, 0.11)
    page().stroke(INK, 0.10)
    page().grade(0, 0.2, 0, 0.87, (0, WHITE), (1, rgb("#d5e2f7")))
    page().inside()
    s.box(0.13, 0.19, 0.74, 0.20).grade(0, 0.19, 0, 0.39, (0, rgb("#ff7a68")), (1, rgb("#e0302a"))).outside()
    for x in (0.32, 0.68):
        s.round(x - 0.045, 0.10, 0.09, 0.18, 0.045).stroke(INK, 0.06).round(x - 0.045, 0.10, 0.09, 0.18, 0.045).fill(rgb("#dfe8f5"))
    s.poly(star(0.5, 0.635, 0.19)).stroke(GOLD_INK, 0.06).poly(star(0.5, 0.635, 0.19)).grade(0, 0.45, 0, 0.8, *GOLD)
    return s


def quest(ready):
    """A scroll with a list; with a red mark when there is something to collect."""
    s = square()
    page = lambda: s.round(0.20, 0.12, 0.60, 0.74, 0.06)
    page().stroke(INK, 0.09)
    page().grade(0, 0.1, 0, 0.9, (0, rgb("#fff3cf")), (1, rgb("#f3cd84")))
    for y in (0.14, 0.84):
        s.round(0.13, y - 0.065, 0.74, 0.13, 0.065).stroke(INK, 0.06).round(0.13, y - 0.065, 0.74, 0.13, 0.065).grade(
            0, y - 0.06, 0, y + 0.06, (0, rgb("#ffdf90")), (1, rgb("#c98a1a"))
        )
    for k, y in enumerate((0.33, 0.49, 0.65)):
        s.path((0.29, y), (0.335, y + 0.045), (0.41, y - 0.045)).stroke(rgb("#1f9d3a") if ready or k == 0 else rgb("#c9a45c"), 0.045)
        s.path((0.48, y), (0.71, y)).stroke(rgb("#a8762c"), 0.045)
    if ready:
        s.oval(0.81, 0.21, 0.155).fill(INK).oval(0.81, 0.205, 0.115).fill(rgb("#ef3a3a"))
        s.round(0.789, 0.125, 0.042, 0.095, 0.02).fill(WHITE).oval(0.81, 0.262, 0.024).fill(WHITE)
    return s


def rank(way):
    """0 as before, 1 lower, 2 higher."""
    s, c = square(128), rgb(("#ffd23f", "#ef4444", "#35c63a")[way])
    if way == 0:
        for y in (0.36, 0.64):
            s.round(0.2, y - 0.07, 0.6, 0.14, 0.06).stroke(INK, 0.10)
        for y in (0.36, 0.64):
            s.round(0.2, y - 0.07, 0.6, 0.14, 0.06).fill(c)
        return s
    y = (lambda v: v) if way == 2 else (lambda v: 1 - v)
    arrow = [(0.5, y(0.12)), (0.86, y(0.50)), (0.66, y(0.50)), (0.66, y(0.86)), (0.34, y(0.86)), (0.34, y(0.50)), (0.14, y(0.50))]
    return s.poly(arrow).stroke(INK, 0.14).poly(arrow).grade(0, 0, 0, 1, (0, light(c, 0.4)), (1, dark(c, 0.85)))


def medal(place):
    """For the first three of the leaderboard."""
    s = Canvas(1, 1, 192)
    tint = [("#fff3a6", "#ffb21f", "#7a3b00"), ("#ffffff", "#b9c6d8", "#3d4a63"), ("#ffd2a6", "#d9803a", "#5c2a0a")][place - 1]
    top, low, ink = map(rgb, tint)
    for x in (-1, 1):  # the ribbon
        shape = lambda: s.path((0.5 + x * 0.03, 0.42), (0.5 + x * 0.30, 0.04), (0.5 + x * 0.12, 0.04), (0.5 - x * 0.05, 0.34), "close")
        shape()
        s.stroke(INK, 0.07)
        shape()
        s.fill(rgb("#e2364b" if x > 0 else "#ff5a6c"))
    s.oval(0.5, 0.62, 0.355).fill(ink).oval(0.5, 0.62, 0.31).grade(0, 0.3, 0, 0.95, (0, top), (1, low))
    s.oval(0.5, 0.62, 0.235).stroke(ink, 0.02, 0.5)
    return s


def locked(kind):
    """Any character of this rarity."""
    s, shade = Canvas(1, 1.1, 220), dark(rgb(RARITY[kind][2]), 0.55)
    s.c.translate(0.5, 0.55)
    _card(s, 0, 0, 0.74, 0, kind)
    s.round(-0.30, -0.42, 0.60, 0.84, 0.06).inside()
    s.oval(0, -0.06, 0.16).fill(shade).oval(0, 0.42, 0.29).fill(shade)
    s.outside()
    s.text("?", 0, 0.06, 0.34, WHITE, outline=INK, width=0.03)
    return s


def podium():
    s = square()
    steps = ((0.36, 0.34, 0.28, "#ffd23f"), (0.10, 0.50, 0.28, "#c9d6e8"), (0.62, 0.58, 0.28, "#e09a5a"))
    for x, y, w, _ in steps:
        s.round(x, y, w, 0.88 - y, 0.03).stroke(INK, 0.10)
    for x, y, w, c in steps:
        s.round(x, y, w, 0.88 - y, 0.03).grade(0, y, 0, 0.9, (0, light(rgb(c), 0.4)), (1, dark(rgb(c), 0.85)))
    for (x, y, w, _), n in zip(steps, "123"):
        s.text(n, x + w / 2, y + 0.25, 0.22, WHITE, outline=INK, width=0.022)
    s.poly(star(0.5, 0.19, 0.13)).stroke(GOLD_INK, 0.06).poly(star(0.5, 0.19, 0.13)).fill(rgb("#ffd23f"))
    return s


def gift():
    s, ink = square(), rgb("#5a0a2a")
    box, lid = lambda: s.round(0.17, 0.45, 0.66, 0.43, 0.05), lambda: s.round(0.12, 0.32, 0.76, 0.17, 0.05)
    for k in (-1, 1):
        s.oval(0.5 + k * 0.125, 0.235, 0.14, 0.085, k * -0.45).stroke(ink, 0.14).oval(
            0.5 + k * 0.125, 0.235, 0.14, 0.085, k * -0.45
        ).stroke(rgb("#ffd23f"), 0.065)
    for shape in (box, lid):
        shape()
        s.stroke(ink, 0.09)
        shape()
        s.grade(0, 0.3, 0, 0.9, (0, rgb("#ff86b4")), (1, rgb("#e0306f")))
    s.box(0.42, 0.32, 0.16, 0.56).grade(0, 0.3, 0, 0.9, (0, rgb("#fff0a0")), (1, rgb("#ffb31a")))
    return s


def wheel():
    s = square()
    s.oval(0.5, 0.53, 0.42).fill(INK).oval(0.5, 0.53, 0.375).fill(rgb("#ffd23f"))
    for k in range(8):
        a = k * math.pi / 4
        s.c.move_to(0.5, 0.53)
        s.c.arc(0.5, 0.53, 0.325, a, a + math.pi / 4)
        s.c.close_path()
        s.fill(rgb(("#ef4444", "#2f7bff", "#35c63a", "#a04af0")[k % 4]))
    s.oval(0.5, 0.53, 0.10).fill(INK).oval(0.5, 0.53, 0.07).fill(WHITE)
    pin = [(0.40, 0.06), (0.60, 0.06), (0.5, 0.27)]
    return s.poly(pin).stroke(INK, 0.07).poly(pin).fill(rgb("#ff5a3c"))


def bars():
    """Opens the side menu."""
    s = square()
    for y in (0.26, 0.5, 0.74):
        s.round(0.16, y - 0.065, 0.68, 0.13, 0.065).stroke(INK, 0.10)
    for y in (0.26, 0.5, 0.74):
        s.round(0.16, y - 0.065, 0.68, 0.13, 0.065).fill(WHITE)
    return s


def gear():
    s = square()
    teeth = [
        (0.5 + math.cos(a) * r, 0.5 + math.sin(a) * r)
        for k in range(8)
        for a, r in ((k * math.pi / 4 + d, q) for d, q in ((-0.25, 0.30), (-0.17, 0.42), (0.17, 0.42), (0.25, 0.30)))
    ]
    s.poly(teeth).stroke(INK, 0.10).poly(teeth).grade(0, 0.1, 0, 0.9, (0, WHITE), (1, rgb("#a9bddd")))
    return s.oval(0.5, 0.5, 0.15).fill(INK).oval(0.5, 0.5, 0.105).fill(rgb("#2f7bff"))


def news():
    s = square()
    page = lambda: s.round(0.18, 0.12, 0.64, 0.76, 0.07)
    page().stroke(INK, 0.10)
    page().grade(0, 0.1, 0, 0.9, (0, WHITE), (1, rgb("#d5e2f7")))
    s.round(0.27, 0.22, 0.46, 0.18, 0.03).fill(rgb("#2f7bff"))
    for y, w in ((0.51, 0.46), (0.63, 0.46), (0.75, 0.28)):
        s.path((0.29, y), (0.25 + w, y)).stroke(rgb("#8fa6c8"), 0.05)
    return s


def question():
    s, ink = _disc("#2f7bff")
    return s.text("?", 0.5, 0.70, 0.62, WHITE, outline=ink, width=0.045)


def film():
    """Coins for an advert."""
    s, ink = square(), INK
    frame = lambda: s.round(0.07, 0.22, 0.68, 0.52, 0.10)
    frame().stroke(ink, 0.09)
    frame().grade(0, 0.2, 0, 0.75, (0, rgb("#ff8a7a")), (1, rgb("#d3222a")))
    s.poly([(0.32, 0.35), (0.32, 0.61), (0.55, 0.48)]).stroke(WHITE, 0.05).poly([(0.32, 0.35), (0.32, 0.61), (0.55, 0.48)]).fill(WHITE)
    s.oval(0.74, 0.69, 0.225).fill(GOLD_INK).oval(0.74, 0.69, 0.18).grade(0.6, 0.5, 0.85, 0.85, *GOLD)
    _bat(s, 0.74, 0.69, 0.12, 0.62)
    return s


def lock():
    s = square()
    s.path((0.31, 0.50), (0.31, 0.34), (0.31, 0.06, 0.69, 0.06, 0.69, 0.34), (0.69, 0.50)).stroke(INK, 0.21)
    s.path((0.31, 0.50), (0.31, 0.34), (0.31, 0.06, 0.69, 0.06, 0.69, 0.34), (0.69, 0.50)).stroke(rgb("#c9d6e8"), 0.105)
    solid(
        s, lambda: s.round(0.18, 0.44, 0.64, 0.44, 0.09), INK, (0, rgb("#ffe680")), (1, rgb("#ff9f12")), width=0.10, span=(0, 0.44, 0, 0.88)
    )
    return s.oval(0.5, 0.62, 0.06).fill(INK).path((0.5, 0.64), (0.5, 0.75)).stroke(INK, 0.055)


def practice():
    """A match without a network: bat and ball."""
    s, ink = _disc("#18a558")
    _bat(s, 0.42, 0.50, 0.31, 0.62, ink)
    _ball(s, 0.69, 0.64, 0.13, ink)
    return s


def super_over():
    s, ink = _disc("#a04af0")
    bolt = [(0.58, 0.12), (0.28, 0.54), (0.47, 0.54), (0.40, 0.86), (0.73, 0.40), (0.53, 0.40)]
    return s.poly(bolt).stroke(ink, 0.09).poly(bolt).grade(0, 0.1, 0, 0.86, (0, rgb("#fff6b0")), (1, rgb("#ffb31a")))


def countries():
    """Two flags, one against the other."""
    s = square(room=0.15)
    for x, turn, code in ((0.33, -0.22, "IN"), (0.67, 0.22, "PK")):
        s.c.save()
        s.c.translate(x, 0.5)
        s.c.rotate(turn)
        s.round(-0.035, -0.42, 0.07, 0.86, 0.035).stroke(INK, 0.07).round(-0.035, -0.42, 0.07, 0.86, 0.035).fill(rgb("#dfe8f5"))
        side = -1 if x < 0.5 else 1
        left = 0.0 if side > 0 else -0.36
        s.round(left, -0.40, 0.36, 0.27, 0.04).stroke(INK, 0.07)
        s.round(left, -0.40, 0.36, 0.27, 0.04).inside()
        if code == "IN":
            for k, c in enumerate(("#ff9a33", "#ffffff", "#138a2e")):
                s.box(left, -0.40 + k * 0.09, 0.36, 0.092).fill(rgb(c))
        else:
            s.box(left, -0.40, 0.36, 0.27).fill(rgb("#0a5a2c")).box(left, -0.40, 0.10, 0.27).fill(WHITE).oval(
                left + 0.23, -0.265, 0.07
            ).fill(WHITE).oval(left + 0.25, -0.28, 0.06).fill(rgb("#0a5a2c"))
        s.outside()
        s.c.restore()
    return s


def placeholder(draw):
    """The placeholder of a panel: its sign, large, white and faint."""
    from PIL import Image

    icon = draw().image().resize((512, 512), Image.LANCZOS)
    r, g, b, a = icon.split()
    grey = Image.merge("RGB", (r, g, b)).convert("L").point(lambda v: 120 + v * 135 // 255)
    white = Image.merge("RGBA", (grey, grey, grey, a.point(lambda v: v * 88 // 255)))
    s = Canvas(640, 640)
    s.oval(320, 320, 310).glow(320, 320, 310, (0, (1, 1, 1, 0.24)), (1, (1, 1, 1, 0)))
    s.paste(white, 64, 64, 512, 512)
    return s


def key(colour):
    """A square button, for icons: flatter than the wide ones."""
    b, s = rgb(colour), Canvas(132, 132)
    s.round(0, 5, 132, 127, 34).fill(BLACK, 0.26).round(0, 0, 132, 126, 34).fill(dark(b, 0.30)).round(6, 6, 120, 114, 29).fill(
        dark(b, 0.62)
    )
    s.round(6, 6, 120, 103, 29).grade(0, 6, 0, 110, (0, light(b, 0.34)), (0.5, b), (1, dark(b, 0.86)))
    return s.round(14, 11, 104, 26, 13).grade(0, 11, 0, 37, (0, (1, 1, 1, 0.42)), (1, (1, 1, 1, 0.08)))


def switch(on):
    """On or off is seen from afar: by the side, the colour and a word that needs no reading."""
    s, c = Canvas(200, 104), rgb("#35c63a" if on else "#7f8ca3")
    s.round(0, 4, 200, 100, 50).fill(BLACK, 0.25).round(0, 0, 200, 98, 49).fill(dark(c, 0.28))
    s.round(7, 7, 186, 84, 42).grade(0, 7, 0, 91, (0, dark(c, 0.72)), (1, light(c, 0.10)))
    x = 151 if on else 49
    s.oval(x, 51, 40).fill(dark(c, 0.28)).oval(x, 48, 38).grade(0, 10, 0, 88, (0, WHITE), (1, rgb("#cfdcf2")))
    if on:
        s.path((40, 50), (57, 66), (88, 33)).stroke(WHITE, 13)
    else:
        s.path((116, 34), (148, 66)).stroke(WHITE, 11, 0.55).path((148, 34), (116, 66)).stroke(WHITE, 11, 0.55)
    return s


def large_star(ink, *shades):
    s, points = square(), star(0.5, 0.53, 0.43, inner=0.50)
    return s.poly(points).stroke(ink, 0.10).poly(points).grade(0, 0.1, 0, 0.9, *shades)


def speaker():
    s, ink = _disc("#35c63a")
    horn = [(0.22, 0.41), (0.33, 0.41), (0.50, 0.26), (0.50, 0.72), (0.33, 0.57), (0.22, 0.57)]
    waves = lambda colour, width: [
        s.path((0.58, 0.49 - r), (0.58 + r * 1.15, 0.49 - r * 0.5, 0.58 + r * 1.15, 0.49 + r * 0.5, 0.58, 0.49 + r)).stroke(colour, width)
        for r in (0.09, 0.19)
    ]
    waves(ink, 0.11)
    s.poly(horn).stroke(ink, 0.09).poly(horn).fill(WHITE)
    waves(WHITE, 0.055)
    return s


def sparks():
    """Special effects."""
    s, ink = _disc("#ff8a1f")
    stars = ((0.43, 0.52, 0.29), (0.70, 0.30, 0.13), (0.68, 0.70, 0.11))
    for x, y, r in stars:
        s.poly(star(x, y, r, 4, 0.34)).stroke(ink, 0.08)
    for x, y, r in stars:
        s.poly(star(x, y, r, 4, 0.34)).fill(rgb("#fff6b0"))
    return s


def glint():
    """Light on coin and gem."""
    s = square()
    s.poly(star(0.5, 0.5, 0.48, 4, 0.16)).fill(rgb("#ffe98a"))
    return s.poly(star(0.5, 0.5, 0.36, 4, 0.16)).fill(WHITE)


def screen():
    """Picture quality."""
    s, ink = _disc("#8a5bf0")
    frame = lambda: s.round(0.20, 0.27, 0.60, 0.40, 0.05)
    frame().stroke(ink, 0.09)
    frame().fill(WHITE)
    s.poly([(0.25, 0.62), (0.42, 0.40), (0.53, 0.53), (0.61, 0.46), (0.75, 0.62)]).fill(rgb("#38b35a")).oval(0.66, 0.365, 0.045).fill(
        rgb("#ffb31a")
    )
    return s.path((0.38, 0.755), (0.62, 0.755)).stroke(ink, 0.11).path((0.38, 0.755), (0.62, 0.755)).stroke(WHITE, 0.055)


def bell(sign):
    s, ink = _disc("#ff5a5a" if sign == "gift" else "#18a5c0")
    body = lambda: s.path((0.26, 0.64), (0.34, 0.58, 0.28, 0.26, 0.5, 0.26), (0.72, 0.26, 0.66, 0.58, 0.74, 0.64), "close")
    for shape in (lambda: s.oval(0.5, 0.70, 0.065), lambda: s.oval(0.5, 0.235, 0.045), body):
        shape()
        s.stroke(ink, 0.09)
    s.oval(0.5, 0.70, 0.065).fill(rgb("#ffd23f")).oval(0.5, 0.235, 0.045).fill(WHITE)
    body()
    s.fill(WHITE)
    if sign == "gift":
        return s.poly(star(0.5, 0.47, 0.12)).fill(rgb("#ff5a5a"))
    return s.round(0.47, 0.37, 0.06, 0.20, 0.02).fill(rgb("#18a5c0")).round(0.40, 0.44, 0.20, 0.06, 0.02).fill(rgb("#18a5c0"))


def globe():
    """Languages, for players who can't read the present one."""
    s, ink = _disc("#2f9bff")
    s.oval(0.5, 0.48, 0.27).stroke(ink, 0.09).oval(0.5, 0.48, 0.27).fill(WHITE)
    for rx in (0.12, 0.27):
        s.oval(0.5, 0.48, rx, 0.27).stroke(rgb("#2f7bff"), 0.032)
    for y, half in ((0.35, 0.23), (0.48, 0.27), (0.61, 0.23)):
        s.path((0.5 - half, y), (0.5 + half, y)).stroke(rgb("#2f7bff"), 0.032)
    return s


def pencil():
    s = square()
    s.c.translate(0.5, 0.5)
    s.c.rotate(0.78)
    whole = [(-0.12, -0.40), (0.12, -0.40), (0.12, 0.22), (0, 0.44), (-0.12, 0.22)]
    s.poly(whole).stroke(INK, 0.12).box(-0.12, -0.40, 0.24, 0.12).fill(rgb("#ff7a8a")).box(-0.12, -0.28, 0.24, 0.05).fill(rgb("#c9d6e8"))
    s.box(-0.12, -0.23, 0.24, 0.45).grade(-0.12, 0, 0.12, 0, (0, rgb("#ffe14d")), (0.5, rgb("#ffc21f")), (1, rgb("#f09a10")))
    return s.poly([(-0.12, 0.22), (0.12, 0.22), (0, 0.44)]).fill(rgb("#ffe2b8")).poly([(-0.045, 0.36), (0.045, 0.36), (0, 0.44)]).fill(INK)


def letter():
    """Mail to the support."""
    s = square()
    page = lambda: s.round(0.10, 0.22, 0.80, 0.56, 0.07)
    page().stroke(INK, 0.10)
    page().grade(0, 0.2, 0, 0.8, (0, WHITE), (1, rgb("#d5e2f7")))
    return s.path((0.14, 0.28), (0.5, 0.56), (0.86, 0.28)).stroke(rgb("#2f7bff"), 0.055)


def fade():
    """From nothing at its head to all at its foot."""
    return Canvas(16, 256).box(0, 0, 16, 256).grade(0, 0, 0, 256, (0, (1, 1, 1, 0)), (0.4, (1, 1, 1, 0.45)), (1, (1, 1, 1, 1)))


def corner():
    """The shadow in the upper left round corner of a hole."""
    arc = [(1 - math.sin(k * math.pi / 48), 1 - math.cos(k * math.pi / 48)) for k in range(25)]
    return Canvas(64, 64).poly([(64 * x, 64 * y) for x, y in [(0, 0), *arc]]).fill((1, 1, 1))


def upgrade():
    """An arrow up: there is enough for the next level."""
    s, ink = square(), rgb("#0b4a1c")
    shape = lambda: s.poly([(0.5, 0.08), (0.88, 0.48), (0.67, 0.48), (0.67, 0.88), (0.33, 0.88), (0.33, 0.48), (0.12, 0.48)])
    shape()
    s.stroke(ink, 0.14)
    shape()
    s.grade(0, 0.1, 0, 0.9, (0, rgb("#c9ff8a")), (0.5, rgb("#5fe04a")), (1, rgb("#1fa83a")))
    return s


PLAIN = {
    "upgrade": upgrade,
    "fade": fade,
    "corner": corner,
    "nav_cards": cards,
    "nav_home": home,
    "nav_friends": friends,
    "nav_events": events,
    "quest_ready": lambda: quest(True),
    "quest_idle": lambda: quest(False),
    **{f"rank_{k}": (lambda k=k: rank(k)) for k in range(3)},
    **{f"locked_{k}": (lambda k=k: locked(k)) for k in RARITY},
    **{f"medal_{k}": (lambda k=k: medal(k)) for k in (1, 2, 3)},
    "podium": podium,
    "gift": gift,
    "wheel": wheel,
    "bars": bars,
    "gear": gear,
    "news": news,
    "question": question,
    "film": film,
    "lock": lock,
    "practice": practice,
    "super_over": super_over,
    "countries": countries,
    "switch_on": lambda: switch(True),
    "switch_off": lambda: switch(False),
    "star_on": lambda: large_star(GOLD_INK, *GOLD),
    "star_off": lambda: large_star(INK, (0, rgb("#3f66c0")), (1, rgb("#25458f"))),
    "experience": lambda: large_star(rgb("#0a2f7a"), (0, rgb("#e2f8ff")), (0.45, rgb("#5fcbff")), (1, rgb("#1787ea"))),
    "speaker": speaker,
    "sparks": sparks,
    "glint": glint,
    "screen": screen,
    "bell_player": lambda: bell("player"),
    "bell_gift": lambda: bell("gift"),
    "globe": globe,
    "pencil": pencil,
    "letter": letter,
    "panel_cards": lambda: placeholder(cards),
    "panel_friends": lambda: placeholder(friends),
}


def write():
    for name, draw in PLAIN.items():
        files.write_picture("ui", name, draw().image())
