"""The kit bags that victories bring: nine, with outlines that differ even at the size of a slot. More valuable ones are
larger, heavier and more golden. Each is drawn closed and open."""
import math

import files
from icons import GOLD, GOLD_INK, square
from paint import WHITE, dark, light, mix, rgb, star
from ui import INK

LEATHER, HOLE = rgb("#7a4a24"), rgb("#12091f")


class Bag:
    """w, h: of the body. top: how much narrower its upper edge is. Everything stands on one line."""

    FOOT = 0.90
    RIM = 0.035  # of the open bag, below its upper edge

    def __init__(self, cloth, trim, w, h, top=0.90, r=0.10, ink=INK, pockets=0, handles=1, extras=()):
        self.cloth, self.trim, self.ink = rgb(cloth), rgb(trim), ink
        self.w, self.h, self.top, self.r = w, h, top, r
        self.pockets, self.handles, self.extras = pockets, handles, extras

    def body(self, s, grow=0.0, is_open=False):
        w, u, y0, y1, r = self.w / 2 + grow, self.w * self.top / 2 + grow, self.FOOT - self.h - grow, self.FOOT + grow, self.r
        side = y1 - y0 - 2 * r
        top = [(0.5 - u + r, y0), (0.5 + u - r, y0), (0.5 + u, y0, 0.5 + u, y0, 0.5 + u, y0 + r)]
        if is_open:  # its sides hang from the rim
            top = [(0.5 - u, y0 + self.RIM), (0.5 + u, y0 + self.RIM), (0.5 + u, y0 + r)]
        return s.path(
            *top,
            (0.5 + u, y0 + r + side * 0.4, 0.5 + w, y1 - r - side * 0.4, 0.5 + w, y1 - r),
            (0.5 + w, y1 - r * 0.3, 0.5 + w - r * 0.3, y1, 0.5 + w - r, y1),
            (0.5 - w + r, y1),
            (0.5 - w + r * 0.3, y1, 0.5 - w, y1 - r * 0.3, 0.5 - w, y1 - r),
            (0.5 - w, y1 - r - side * 0.4, 0.5 - u, y0 + r + side * 0.4, 0.5 - u, y0 + r),
            *[] if is_open else [(0.5 - u, y0, 0.5 - u, y0, 0.5 - u + r, y0)],
            "close",
        )

    def stitches(self, s, *points):  # seen from near
        s.c.set_dash([0.014, 0.012])
        s.path(*points).stroke(self.ink, 0.0055, 0.6)
        s.c.set_dash([])

    def draw(self, is_open, near=False):
        """`near`: as large as it is when it's opened, with finer lines, seams and more light."""
        s = square(640 if near else 384)
        self.line = line = 0.42 if near else 1
        y0 = self.FOOT - self.h
        u = self.w * self.top / 2
        for extra in self.extras:
            if not extra.__name__.startswith("front"):
                extra(s, self, y0)
        if self.handles and not is_open:
            for k in range(self.handles):
                reach = self.w * (0.20 + 0.09 * k)
                loop = lambda: s.path((0.5 - reach, y0 + 0.05), (0.5 - reach, y0 - 0.17, 0.5 + reach, y0 - 0.17, 0.5 + reach, y0 + 0.05))
                loop()
                s.stroke(self.ink, 0.045 + 0.04 * line)
                loop()
                s.stroke(self.trim, 0.045 if near else 0.04)
                if near:
                    loop()
                    s.stroke(mix(self.trim, self.ink, 0.25), 0.014)
        self.body(s, 0.028 * line, is_open).fill(self.ink)
        self.body(s, 0, is_open).grade(0, y0, 0, self.FOOT, (0, light(self.cloth, 0.30)), (0.45, self.cloth), (1, dark(self.cloth, 0.62)))
        self.body(s, 0, is_open).inside()
        if near:  # light from above on the left, shade on the right
            s.box(0, 0, 1, 1).glow(
                0.5 - self.w * 0.22,
                y0 + self.h * 0.12,
                self.w * 0.62,
                (0, (*light(self.cloth, 0.75), 0.5)),
                (1, (*light(self.cloth, 0.6), 0)),
            )
            s.box(0, 0, 1, 1).grade(0.5, 0, 0.5 + self.w / 2, 0, (0, (*dark(self.cloth, 0.3), 0)), (1, (*dark(self.cloth, 0.35), 0.42)))
        s.box(0, self.FOOT - self.h * 0.20, 1, self.h * 0.08).fill(self.trim)
        s.box(0, self.FOOT - self.h * 0.12, 1, 0.2).fill(dark(self.cloth, 0.5), 0.5)
        for k in (-1, 1):  # straps
            x = 0.5 + k * self.w * 0.25
            s.box(x - 0.026 + 0.012 * near, y0 - 0.1, 0.052, self.h + 0.2).fill(self.ink, 0.35)
            s.box(x - 0.019 - 0.004 * near, y0 - 0.1, 0.038 + 0.008 * near, self.h + 0.2).fill(self.trim)
            if near:
                for side in (-1, 1):
                    self.stitches(s, (x + side * 0.015, y0), (x + side * 0.015, self.FOOT))
        if near:
            for y in (0.185, 0.135):
                self.stitches(s, (0, self.FOOT - self.h * y), (1, self.FOOT - self.h * y))
            self.body(s, 0, is_open)  # its edge catches light
            s.stroke(WHITE, 0.014, 0.28)
        else:
            s.oval(0.5 - self.w * 0.30, y0 + self.h * 0.16, self.w * 0.16, self.h * 0.09, -0.2).fill(WHITE, 0.30)
        s.outside()
        for k in range(self.pockets):
            side = -1 if k else 1
            x = 0.5 + side * self.w * 0.44
            pocket = lambda g: s.round(x - 0.075 - g, self.FOOT - self.h * 0.62 - g, 0.15 + 2 * g, self.h * 0.50 + 2 * g, 0.045)
            pocket(0.022 * line).fill(self.ink)
            pocket(0).grade(0, y0, 0, self.FOOT, (0, light(self.cloth, 0.15)), (1, dark(self.cloth, 0.7)))
            s.box(x - 0.055, self.FOOT - self.h * 0.50, 0.11, 0.018).fill(self.trim)
            if near:
                pocket(-0.012)
                s.c.set_dash([0.014, 0.012])
                s.stroke(self.ink, 0.0055, 0.5)
                s.c.set_dash([])
        if is_open:
            rim = 0.012 * line
            s.oval(0.5, y0 + self.RIM, u + rim + 0.012 * near, 0.086 + rim).fill(self.ink)
            s.oval(0.5, y0 + self.RIM - 0.003, u - 0.012 * line + 0.012 * near, 0.086 - 0.012 * line).fill(self.trim)
            if near:
                s.oval(0.5, y0 + self.RIM, u - 0.022, 0.062).fill(mix(self.trim, self.ink, 0.55))
            s.oval(0.5, y0 + 0.034, u - 0.040 + 0.012 * near, 0.054).glow(
                0.5, y0 + 0.05, u, (0, rgb("#fff7c8")), (0.5, rgb("#ffc73a")), (1, HOLE)
            )
        else:
            s.round(0.5 - u + 0.05, y0 + 0.030, 2 * u - 0.10, 0.044, 0.02).fill(self.ink)
            for k in range(int((2 * u - 0.136) / 0.054) + 1):
                s.box(0.5 - u + 0.068 + k * 0.054, y0 + 0.040, 0.028, 0.024).fill(rgb("#e8edf6"))
            s.round(0.5 + u - 0.15, y0 + 0.018, 0.05, 0.105, 0.02).stroke(self.ink, 0.03 * line).round(
                0.5 + u - 0.15, y0 + 0.018, 0.05, 0.105, 0.02
            ).fill(self.trim)
        for extra in self.extras:
            if extra.__name__.startswith("front"):
                extra(s, self, y0)
        return s


def bat(turn, reach=0.30):
    def behind(s, bag, y0):
        s.c.save()
        s.c.translate(0.5 + math.copysign(bag.w * 0.26, turn), y0 + 0.10)
        s.c.rotate(turn)
        for grow, blade, grip in ((0.026 * bag.line, bag.ink, bag.ink), (0, rgb("#f0c27a"), rgb("#e0463a"))):
            s.round(-0.062 - grow, -reach * 0.62 - grow, 0.124 + 2 * grow, 0.5, 0.04).fill(blade)
            s.round(-0.024 - grow, -reach - 0.06 - grow, 0.048 + 2 * grow, reach * 0.55, 0.02).fill(grip)
        s.c.restore()

    return behind


def wheels(s, bag, y0):
    for k in (-1, 1):
        s.oval(0.5 + k * bag.w * 0.36, bag.FOOT + 0.015, 0.036 + 0.026 * bag.line).fill(bag.ink).oval(
            0.5 + k * bag.w * 0.36, bag.FOOT + 0.015, 0.030
        ).fill(rgb("#c9d2e4"))


def helmet(s, bag, y0):
    for grow, colour in ((0.026 * bag.line, bag.ink), (0, rgb("#2f5fd0"))):
        s.oval(0.5, y0 + 0.01, 0.165 + grow, 0.185 + grow).fill(colour)
        s.round(0.40 - grow, y0 - 0.055 - grow, 0.33 + 2 * grow, 0.05 + 2 * grow, 0.025).fill(dark(colour, 0.8) if not grow else colour)
    s.oval(0.45, y0 - 0.115, 0.05, 0.03, -0.5).fill(WHITE, 0.5)


def wings(s, bag, y0):
    for k in (-1, 1):
        feather = lambda: s.path(
            (0.5 + k * bag.w * 0.42, y0 + 0.28),
            (0.5 + k * 0.46, y0 + 0.22, 0.5 + k * 0.48, y0 + 0.04, 0.5 + k * 0.45, y0 - 0.10),
            (0.5 + k * 0.40, y0 - 0.03, 0.5 + k * 0.34, y0, 0.5 + k * bag.w * 0.34, y0 + 0.04),
            "close",
        )
        feather()
        s.stroke(bag.ink, 0.055 * bag.line)
        feather()
        s.grade(0, y0 - 0.1, 0, y0 + 0.3, *GOLD)


def crown(s, bag, y0):
    y = y0 - 0.015
    shape = lambda: s.poly(
        [(0.30, y), (0.25, y - 0.17), (0.385, y - 0.085), (0.5, y - 0.225), (0.615, y - 0.085), (0.75, y - 0.17), (0.70, y)]
    )
    shape()
    s.stroke(GOLD_INK, 0.06 * bag.line)
    shape()
    s.grade(0, y - 0.2, 0, y, *GOLD)
    for x, dy in ((0.25, 0.17), (0.5, 0.225), (0.75, 0.17)):
        s.oval(x, y - dy, 0.032).fill(GOLD_INK).oval(x, y - dy, 0.022).fill(rgb("#ff4d6d"))


def sign(kind):
    def front(s, bag, y0):
        y = bag.FOOT - bag.h * 0.47
        r = min(bag.w * 0.19, bag.h * 0.24)
        s.oval(0.5, y, r + 0.026 * bag.line).fill(bag.ink).oval(0.5, y, r).grade(
            0, y - r, 0, y + r, *GOLD if kind != "ball" else ((0, WHITE), (1, rgb("#c9d6ee")))
        )
        if kind == "ball":
            s.oval(0.5, y, r * 0.66).fill(rgb("#d8323c")).path(
                (0.5, y - r * 0.62), (0.5 + r * 0.3, y, 0.5 + r * 0.3, y, 0.5, y + r * 0.62)
            ).stroke(WHITE, 0.014)
        elif kind == "star":
            s.poly(star(0.5, y, r * 0.74)).fill(GOLD_INK)
        elif kind == "cup":
            s.path(
                (0.5 - r * 0.5, y - r * 0.5),
                (0.5 + r * 0.5, y - r * 0.5),
                (0.5 + r * 0.45, y + r * 0.25, 0.5 + r * 0.1, y + r * 0.25, 0.5, y + r * 0.25),
                (0.5 - r * 0.1, y + r * 0.25, 0.5 - r * 0.45, y + r * 0.25, 0.5 - r * 0.5, y - r * 0.5),
                "close",
            ).fill(GOLD_INK)
            s.box(0.5 - r * 0.08, y + r * 0.2, r * 0.16, r * 0.3).fill(GOLD_INK).box(0.5 - r * 0.32, y + r * 0.45, r * 0.64, r * 0.14).fill(
                GOLD_INK
            )
        elif kind == "question":
            s.text("?", 0.5, y + r * 0.05, r * 1.5, GOLD_INK)
        elif kind == "gem":
            s.poly(
                [
                    (0.5 - r * 0.6, y - r * 0.1),
                    (0.5 - r * 0.3, y - r * 0.5),
                    (0.5 + r * 0.3, y - r * 0.5),
                    (0.5 + r * 0.6, y - r * 0.1),
                    (0.5, y + r * 0.65),
                ]
            ).fill(rgb("#c0183f"))

    return front


BAGS = {
    "free": Bag("#3fbf6a", "#fff0b8", 0.58, 0.44, top=0.84, extras=(sign("star"),)),
    "silver": Bag("#8fa4c4", "#eef3fb", 0.66, 0.40, top=0.92),
    "gold": Bag("#f0a81c", "#fff3b0", 0.76, 0.44, top=0.94, ink=GOLD_INK, handles=2, extras=(sign("star"),)),
    "majestic": Bag("#8a3fd8", "#ffd23c", 0.56, 0.56, top=0.86, extras=(bat(-0.28, 0.26), bat(0.28, 0.26), wheels, sign("star"))),
    "mega": Bag("#e0403c", "#ffe08a", 0.74, 0.52, pockets=2, handles=0, extras=(helmet, sign("star"))),
    "triumph": Bag("#18a0a0", "#ffe9a0", 0.50, 0.56, top=0.74, r=0.17, pockets=2, extras=(sign("cup"),)),
    "corvel": Bag("#22378f", "#ffc93a", 0.56, 0.56, top=1.0, handles=2, extras=(wings, sign("star"))),
    "legendary": Bag(
        "#c81e50",
        "#ffd23c",
        0.78,
        0.58,
        top=0.90,
        ink=rgb("#4a0620"),
        handles=0,
        pockets=2,
        extras=(bat(-0.55, 0.24), bat(0.55, 0.24), crown, sign("gem")),
    ),
    "trainer": Bag("#ff8a2a", "#ffffff", 0.54, 0.38, top=0.86, extras=(sign("ball"),)),
}
UNKNOWN = Bag("#dfe8fb", "#7fa2f0", 0.66, 0.42, top=0.92, extras=(sign("question"),))  # until it is at home


def write():
    files.write_picture("ui", "bag_unknown", UNKNOWN.draw(False).image())
    files.write_picture("ui", "no_bag", BAGS["silver"].draw(False).image().resize((192, 192)))  # the shape in an empty place
    for name, bag in BAGS.items():
        for ending, is_open in (("", False), ("_open", True)):
            files.write_picture("ui", f"bag_{name}{ending}", bag.draw(is_open).image())
            files.write_picture("ui", f"bag_{name}_near{ending}", bag.draw(is_open, near=True).image())
