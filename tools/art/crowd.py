"""Where spectators stand who can jump and raise their arms. fans.py has their pictures."""
import math
import random

from lofts import Shape
from maths import TAU, Y, vec
from stadium_looks import TIERS
from stands import spot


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
