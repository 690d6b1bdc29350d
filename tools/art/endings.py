"""What a six can hit: a drinks stall with its pyramid of cups, a parked car, and the lamps of a floodlight that go out."""
import math

import numpy as np

import files
import ground
from crowd import seat_below
from lofts import Shape, rounded_box, set_detail, sheet, tube
from maths import TAU, Y, vec
from paint import WHITE, dark, rgb

RED, CREAM, ORANGE = rgb("#e8362f"), rgb("#fff6e4"), rgb("#ff9a1f")


def stall():
    """Stands on the origin and looks along +z; its top is 1.1 m high."""
    s = Shape()
    for k in range(8):  # the striped front
        rounded_box(s.paint(colour=RED if k % 2 else CREAM), vec(-1.575 + 0.45 * k, 0.5, 0), (0.45, 1.0, 0.9), 0.02, 2)
    rounded_box(s.paint(colour=rgb("#a8683a")), vec(0, 1.05, 0), (3.9, 0.1, 1.2), 0.04, 2)
    s.paint(colour=WHITE)
    for x in (-1.8, 1.8):
        tube(s, [vec(x, 0, -1.9), vec(x, 3.2, -1.9)], 0.06, 6)
        tube(s, [vec(x, 0, -0.9), vec(x, 2.75, -0.9)], 0.05, 6)
    for k in range(9):  # the awning, with a hanging edge
        x = -2.07 + 0.46 * k
        rows = [(3.45, -2.1), (3.2, -1.4), (2.75, -0.6), (2.45, -0.56)]
        grid = np.array([[vec(x, y, z), vec(x + 0.46, y, z)] for y, z in rows])
        colour = CREAM if k % 2 else RED
        sheet(s.paint(colour=colour), grid, both=False)
        sheet(s.paint(colour=dark(colour, 0.8)), grid[:, ::-1] - Y * 0.02, both=False)  # apart: else one shines through
    # A giant cup at its corner shows from afar what is sold here.
    c = vec(1.5, 0, -1.3)
    tube(s.paint(colour=ORANGE), [c + Y * 3.1, c + Y * 4.1], [0.30, 0.45], 14)
    tube(s.paint(colour=WHITE), [c + Y * 4.05, c + Y * 4.17], [0.5, 0.5], 14)
    tube(s.paint(colour=RED), [c + vec(0.1, 4.1, 0), c + vec(0.25, 4.75, 0), c + vec(0.5, 4.85, 0)], 0.05, 6)
    return s.mesh()


def cup(colour):
    """Stands on the origin, larger than life."""
    s = Shape()
    tube(s.paint(colour=colour), [vec(0, 0, 0), vec(0, 0.36, 0)], [0.12, 0.17], 10)
    tube(s.paint(colour=WHITE), [vec(0, 0.33, 0), vec(0, 0.38, 0)], [0.18, 0.18], 10)
    return s.mesh()


def car():
    """Stands on the origin and shows its side to +z; its roof is 1.6 m high."""
    s = Shape()
    body = rgb("#ffc629")
    rounded_box(s.paint(colour=body), vec(0, 0.72, 0), (4.6, 0.72, 1.9), 0.22, 4)
    rounded_box(s.paint(colour=rgb("#27384f")), vec(-0.25, 1.22, 0), (2.7, 0.62, 1.62), 0.2, 4)
    rounded_box(s.paint(colour=body), vec(-0.25, 1.53, 0), (2.3, 0.14, 1.6), 0.06, 3)
    for x in (-1.0, 0.42):  # posts between the windows
        rounded_box(s.paint(colour=body), vec(x - 0.05, 1.25, 0), (0.12, 0.56, 1.68), 0.03, 2)
    rounded_box(s.paint(colour=rgb("#3a4152")), vec(0, 0.42, 0), (4.7, 0.16, 1.96), 0.06, 2)
    for x in (-1.45, 1.45):
        for z, way in ((0.93, 1), (-0.93, -1)):
            tube(s.paint(colour=rgb("#22252e")), [vec(x, 0.36, z - 0.12 * way), vec(x, 0.36, z + 0.08 * way)], 0.38, 14)
            tube(s.paint(colour=rgb("#c9d0da")), [vec(x, 0.36, z), vec(x, 0.36, z + 0.10 * way)], 0.2, 10)
    return s.mesh()


def car_park():
    """Where the car stands, and the road that leads away behind it."""
    s = Shape()
    kerb, asphalt, line = rgb("#c3c9d2"), rgb("#6d7482"), rgb("#f4f6fa")
    ground.plate(s.paint(colour=kerb), -5.6, -3.9, 5.6, 3.6, -0.03)
    ground.plate(s, -3.3, -34, 3.3, -3.9, -0.03)
    ground.plate(s.paint(colour=asphalt), -5.3, -3.6, 5.3, 3.3, 0)
    ground.plate(s.paint(colour=dark(asphalt, 0.94)), -3.0, -34, 3.0, -3.6, 0)
    s.paint(colour=line)
    for z in (-1.65, 1.65):
        ground.plate(s, -3.1, z - 0.08, 3.1, z + 0.08, 0.02)
    ground.plate(s, -3.1, -1.65, -2.94, 1.65, 0.02)
    for k in range(9):
        ground.plate(s, -0.08, -7.4 - 3 * k, 0.08, -5.8 - 3 * k, 0.02)
    return s.mesh()


def car_lights():
    """All that blinks when its alarm goes off."""
    s = Shape()
    for x in (-2.24, 2.24):
        for z in (-0.62, 0.62):
            rounded_box(s.paint(colour=rgb("#ffa51f")), vec(x, 0.82, z), (0.3, 0.34, 0.52), 0.08, 2)
        rounded_box(s.paint(colour=rgb("#ffb52e")), vec(x * 0.93, 0.82, 0.93), (0.46, 0.28, 0.14), 0.05, 2)
    return s.mesh()


def seats():
    """The seats of the spectators who watch the ball come, from behind: row below row."""
    s = Shape()
    for row in range(-3, 2):
        y, z = seat_below(row)
        for k in range(15):
            rounded_box(s.paint(colour=rgb("#4a7fd0")), vec(0.86 * (k - 7), y + 0.92, z - 0.5), (0.68, 0.62, 0.1), 0.05, 2)
    return s.mesh()


def party():
    """The things of the people on the roof, round the origin: flags on a line, a parasol, a cool box. The roof slopes, so the
    poles go through it."""
    s = Shape()

    def cloth(points, colour):
        s.paint(colour=colour).add(np.array(points), [(0, 1, 2)])
        s.paint(colour=dark(colour, 0.85)).add(np.array(points), [(2, 1, 0)])

    colours = (RED, rgb("#ffd23f"), rgb("#2aa7e8"), CREAM, rgb("#35c46a"))
    for side in (-1, 1):
        line = [vec(side * 4.8 * t, 3.2 - 2.6 * t * (1 - t), -1.9) for t in np.linspace(0, 1, 13)]
        tube(s.paint(colour=WHITE), line, 0.025, 5)
        for k, (a, b) in enumerate(zip(line, line[1:])):
            cloth([a, b, (a + b) / 2 - Y * 0.62], colours[k % 5])
        tube(s.paint(colour=CREAM), [vec(side * 4.8, -1.5, -1.9), vec(side * 4.8, 3.3, -1.9)], 0.07, 7)
    tube(s.paint(colour=CREAM), [vec(0, -1.5, -1.9), vec(0, 4.6, -1.9)], 0.07, 7)
    flag = [vec(x, 4.5 - 0.12 * math.sin(x * 3), -1.9 + 0.1 * math.sin(x * 4)) for x in np.linspace(0, 1.9, 8)]
    for a, b in zip(flag, flag[1:]):
        for colour, top in ((RED, 0), (CREAM, 0.38), (RED, 0.76)):
            high, low = Y * top, Y * (top + 0.38)
            cloth([a - high, a - low, b - low], colour), cloth([a - high, b - low, b - high], colour)
    tip = vec(2.1, 2.75, -0.9)
    tube(s.paint(colour=CREAM), [tip - Y * 4, tip + Y * 0.15], 0.05, 7)
    rim = [tip + vec(1.5 * math.cos(k * TAU / 12), -0.62, 1.5 * math.sin(k * TAU / 12)) for k in range(13)]
    for k in range(12):
        cloth([tip, rim[k + 1], rim[k]], RED if k % 2 else CREAM)
    rounded_box(s.paint(colour=rgb("#2aa7e8")), vec(-0.6, 0.16, -0.9), (0.95, 0.62, 0.6), 0.08, 3)
    rounded_box(s.paint(colour=WHITE), vec(-0.6, 0.52, -0.9), (1.02, 0.16, 0.66), 0.06, 3)
    return s.mesh()


def dark_lamps():
    """Covers the fifteen lamps of a floodlight (stands.py), with its middle at the origin."""
    s = Shape()
    for i in range(5):
        for j in range(3):
            for radius, z, colour in ((0.80, 0.05, (0.10, 0.11, 0.15)), (0.58, 0.08, (0.19, 0.20, 0.25))):
                s.paint(colour=colour)
                m = vec((i - 2) * 1.9, (j - 1) * 1.75, z)
                ring = [m + vec(math.cos(t * TAU / 16), math.sin(t * TAU / 16), 0) * radius for t in range(16)]
                s.add(np.array(ring), [(0, t, t + 1) for t in range(1, 15)])
    return s.mesh()


def meshes():
    set_detail(1)
    files.write_mesh("stadium/stall", stall())
    for k, colour in enumerate((RED, ORANGE, rgb("#2aa7e8"))):
        files.write_mesh(f"stadium/cup_{k}", cup(colour))
    files.write_mesh("stadium/car", car())
    files.write_mesh("stadium/car_park", car_park())
    files.write_mesh("stadium/car_lights", car_lights())
    files.write_mesh("stadium/left_seats", seats())
    files.write_mesh("stadium/party", party())
    files.write_mesh("stadium/dark_lamps", dark_lamps())
