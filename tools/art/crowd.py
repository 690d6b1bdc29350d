"""The places of spectators who can jump and raise their arms. fans.py has their pictures."""
import math
import random

from lofts import Shape
from maths import TAU, Y, vec
from stands import spot, step


MEN = 16  # in their picture


def _stand(s, foot, side, tall, man, arms):
    """One standing spectator as a flat cut-out."""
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
                o, h = step(0, row)
                o -= 0.1
            else:
                o, h = 3 + row * 1.6, 1.4 + row * 0.60
            side = vec(-math.sin(a * TAU), 0, math.cos(a * TAU)) * 0.55
            _stand(s, spot(a, o, h), side, 2.2 * q.uniform(0.92, 1.05), q.randrange(MEN), arms)
    return s.mesh()


FANS, FANS_ABREAST = 12, 6  # in a sharper picture: these are seen from near


def _fan(s, foot, side, tall, man):
    """One spectator with raised arms."""
    u, v = man % FANS_ABREAST / FANS_ABREAST, man // FANS_ABREAST / (FANS // FANS_ABREAST)
    u1, v1 = u + 1 / FANS_ABREAST, v + FANS_ABREAST / FANS
    p = [foot - side, foot + side, foot + side + Y * tall, foot - side + Y * tall]
    s.add(p, [(0, 1, 2), (0, 2, 3)], [(u, v1 - 0.002), (u1, v1 - 0.002), (u1, v + 0.002), (u, v + 0.002)])


def fan(k):
    """A single spectator on the origin, looking along +z and drawn on both sides."""
    s = Shape()
    _fan(s, vec(0, 0, 0), vec(0.55, 0, 0), 2.2, k)
    return s.mesh()


LANDS = 5, 6.2, 3  # where a six comes down in the lower stand: distance, height and row


def seat_below(row):
    """Height and z of the feet there, seen from the place where the ball comes down; 0 is its row, 1 the one behind."""
    o, h = step(0, LANDS[2] + row)
    return h - LANDS[1], LANDS[0] - o + 0.1


def neighbours(layer, turn):
    """The spectators round the place where a six comes down, in three layers, turned towards the camera by `turn`. The painted
    crowd would look slanted there."""
    s, q, side = Shape(), random.Random(layer + 50), vec(math.cos(turn), 0, -math.sin(turn)) * 0.55
    for row in range(-3, 5):
        for place in range(-5, 6):
            x = 0.86 * (place + 0.5 * (row % 2)) + q.uniform(-0.1, 0.1)
            y, z = seat_below(row)
            close = abs(x) < 2.5 and -1 <= row <= 1  # the place of those who leap separately
            if (place + row) % 3 == layer and not close:
                at = vec(x, y, z + x * x / 120)  # the stand is round
                _stand(s, at, side, 2.2 * q.uniform(0.92, 1.05), q.randrange(MEN), q.random() < 0.6)
    return s.mesh()


def before_them(layer):
    """The spectators over whose heads it comes, for a camera behind them."""
    s, q = Shape(), random.Random(layer + 90)
    for row in range(-3, 1):
        for place in range(-5, 6):
            x, (y, z) = 0.86 * (place + 0.5 * (row % 2)) + q.uniform(-0.1, 0.1), seat_below(row)
            if (place + row) % 3 == layer and not (row == 0 and abs(x) < 0.9):
                _fan(s, vec(x, y, z), vec(0.55, 0, 0), 2.2 * q.uniform(0.92, 1.05), q.randrange(FANS))
    return s.mesh()
