"""A gull, larger than life: it stands on the origin and looks along +z. Its wings are raised, so scaling them along y makes
them beat."""
import numpy as np

import files
from lofts import MATCH, MENU, Shape, egg, loft, set_detail, tube
from maths import X, Y, Z, turn, vec
from paint import rgb

SNOW, GREY, TIP = (0.97, 0.98, 1.0), rgb("#93a3b8"), rgb("#2b3140")
BEAK, FEET, EYE = rgb("#ffb01f"), rgb("#ff8a2b"), rgb("#14161c")


def body():
    s = Shape()
    set_detail(MENU)  # its face is seen from near
    egg(s.paint(colour=SNOW), vec(0, 0.46, 0.12), (0.125, 0.112, 0.125), 12, 8)
    for side in (-1, 1):
        egg(s.paint(colour=(1, 1, 1)), vec(0.08 * side, 0.5, 0.195), (0.05, 0.055, 0.042), 8, 5)
        egg(s.paint(colour=EYE), vec(0.082 * side, 0.497, 0.226), (0.026, 0.032, 0.02), 8, 5)
    set_detail(MATCH)
    lean = turn(X, -20)  # chest up, tail down
    egg(s.paint(colour=SNOW), vec(0, 0.23, -0.01), (0.155, 0.14, 0.21), 12, 8, axes=lean)
    egg(s, vec(0, 0.34, 0.09), (0.095, 0.13, 0.095), 10, 6, axes=turn(X, 18))  # neck
    egg(s, vec(0, 0.18, -0.24), (0.085, 0.025, 0.12), 8, 5, axes=lean)  # tail
    egg(s.paint(colour=TIP), vec(0, 0.155, -0.31), (0.08, 0.024, 0.07), 8, 5, axes=lean)
    for side in (-1, 1):
        egg(s.paint(colour=GREY), vec(0.13 * side, 0.26, -0.04), (0.045, 0.09, 0.2), 8, 6, axes=lean)  # a folded wing
        egg(s.paint(colour=TIP), vec(0.095 * side, 0.19, -0.24), (0.03, 0.03, 0.12), 6, 5, axes=lean)
        tube(s.paint(colour=FEET), [vec(0.07 * side, 0.14, 0.02), vec(0.07 * side, 0.01, 0.02)], 0.018, 5)
        egg(s, vec(0.078 * side, 0.013, 0.05), (0.05, 0.014, 0.075), 8, 5)
    tube(s.paint(colour=BEAK), [vec(0, 0.455, 0.225), vec(0, 0.45, 0.335), vec(0, 0.41, 0.375)], [0.046, 0.034, 0.008], 8)
    return s.mesh()


def wings():
    s = Shape()
    x = np.array([0, 0.14, 0.32, 0.5, 0.64, 0.71])
    back = np.array([0, 0.01, 0, -0.06, -0.14, -0.19])
    chord = [0.11, 0.145, 0.135, 0.105, 0.06, 0.015]
    colours = [SNOW, GREY, GREY, GREY, TIP, TIP]
    for side in (-1, 1):
        centres = np.stack([side * x, 0.6 * x, back], 1)
        loft(s, centres, Z, Y, chord, 0.018, 8, colours=colours, caps="b", crisp=True)
    return s.mesh()


def meshes():
    files.write_mesh("stadium/gull", body())
    files.write_mesh("stadium/gull_wings", wings())
