"""The lucky wheel: its face with twelve slices, without the prizes, and the pointer above it."""
import math

import files
from icons import GOLD, GOLD_INK
from paint import WHITE, Canvas, dark, light, rgb
from ui import INK

COLOURS = ["#ff4f6d", "#ffb21f", "#35b8ff", "#8a5cff", "#2fcf7a", "#ff7a2f"]


def face():
    """Slice k is 30k degrees clockwise from the top."""
    s, r = Canvas(1, 1, 960), 0.5
    s.oval(0.5, 0.5, r * 0.99).fill(INK).oval(0.5, 0.5, r * 0.965).grade(0, 0, 0, 1, *GOLD)
    s.oval(0.5, 0.5, r * 0.865).fill(INK)
    for k in range(12):
        a = math.radians(30 * k - 90)
        b, e = a - math.pi / 12, a + math.pi / 12
        colour = rgb(COLOURS[k % 6])
        s.c.move_to(0.5, 0.5)
        s.c.arc(0.5, 0.5, r * 0.84, b, e)
        s.c.close_path()
        s.glow(0.5, 0.5, r * 0.84, (0, dark(colour, 0.55)), (0.55, colour), (1, light(colour, 0.25)), keep=True)
        s.stroke(INK, 0.007)
        s.oval(0.5 + math.cos(e) * r * 0.915, 0.5 + math.sin(e) * r * 0.915, 0.014).fill(GOLD_INK)
        s.oval(0.5 + math.cos(e) * r * 0.915, 0.5 + math.sin(e) * r * 0.915, 0.0105).fill(WHITE if k % 2 else rgb("#fff3a6"))
    return s


def hub():
    s = Canvas(1, 1, 256)
    s.oval(0.5, 0.52, 0.47).fill(INK).oval(0.5, 0.5, 0.44).grade(0, 0, 0, 1, *GOLD).oval(0.5, 0.5, 0.33).fill(INK)
    s.oval(0.5, 0.5, 0.30).grade(0, 0.2, 0, 0.8, (0, rgb("#ff7a86")), (1, rgb("#c01f35")))
    s.path((0.5, 0.21), (0.62, 0.36, 0.62, 0.64, 0.5, 0.79)).stroke(WHITE, 0.022)
    s.oval(0.42, 0.36, 0.07, 0.045, -0.6).fill(WHITE, 0.6)
    return s


def pointer():
    s = Canvas(1, 1, 192)
    shape = lambda: s.path((0.5, 0.93), (0.18, 0.40), (0.05, 0.06, 0.95, 0.06, 0.82, 0.40), "close")
    shape()
    s.stroke(INK, 0.14)
    shape()
    s.grade(0, 0, 0, 1, (0, rgb("#ff8a94")), (1, rgb("#d01f38")))
    s.oval(0.5, 0.33, 0.13).fill(WHITE)
    return s


def write():
    for name, draw in dict(wheel_face=face, wheel_hub=hub, wheel_pointer=pointer).items():
        files.write_picture("ui", name, draw().image())
