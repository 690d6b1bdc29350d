"""Where spectators stand who can jump and raise their arms. fans.py has their pictures."""
import math
import random

from lofts import Shape
from maths import TAU, Y, vec
from stadium_looks import TIERS
from stands import spot


MEN = 16  # in their picture


def _stand(s, foot, side, tall, man, arms):
    """One of them, cut out, on his feet."""
    p = [foot - side, foot + side, foot + side + Y * tall, foot - side + Y * tall]
    u0, u1, v = man / MEN, (man + 1) / MEN, 0.5 * arms
    s.add(p, [(0, 1, 2), (0, 2, 3)], [(u0, v + 0.498), (u1, v + 0.498), (u1, v + 0.004), (u0, v + 0.004)])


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
            side = vec(-math.sin(a * TAU), 0, math.cos(a * TAU)) * 0.55
            _stand(s, spot(a, o, h), side, 2.2 * q.uniform(0.92, 1.05), q.randrange(MEN), arms)
    return s.mesh()


def fan(k):
    """One of them by himself, with his arms up, on the origin. He looks along +z; both sides of him are drawn."""
    s = Shape()
    _stand(s, vec(0, 0, 0), vec(0.55, 0, 0), 2.2, k, 1)
    return s.mesh()


def neighbours(layer, turn):
    """Those round a place where a six comes down, in three layers, turned by so much towards who looks on. The painted
    crowd would be seen aslant there."""
    s, q, side = Shape(), random.Random(layer + 50), vec(math.cos(turn), 0, -math.sin(turn)) * 0.55
    for row in range(-5, 3):  # the front wall is near
        for place in range(-4, 5):
            x, z = 0.9 * (place + 0.5 * (row % 2)) + q.uniform(-0.1, 0.1), 1.05 * row + 0.6
            close = abs(x) < 2.5 and -1.9 < z < 0.7  # there stand those who leap by themselves
            if (place + row) % 3 == layer and not close:
                _stand(s, vec(x, -2.1 - 0.6 * z, z), side, 2.2 * q.uniform(0.92, 1.05), q.randrange(MEN), q.random() < 0.6)
    return s.mesh()
