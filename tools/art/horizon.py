"""The sky at three times of day, and what stands on the horizon."""
import math
import random

import numpy as np

from ground import hoop
from lofts import Shape
from maths import TAU
from paint import WHITE, Canvas, dark, light, mix, rgb
from stadium_looks import TIMES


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
    """The landscape behind the stands, all round, and transparent above. It has daylight colours; the time of day lights it."""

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
