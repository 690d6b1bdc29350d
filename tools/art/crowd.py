"""Who sits in the stands is painted; those on their feet are cut out, and can raise their arms."""
import math
import random

from lofts import Shape
from maths import TAU, Y, vec
from paint import Canvas, dark, light, rgb
from people import HAIRS, SKINS
from stadium_looks import TIERS
from stands import spot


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
