"""The line-up screen: the ground from above, on which fielders are placed, and the icons of its buttons."""
import math

import numpy as np
from PIL import Image, ImageFilter

import files
from paint import BLACK, WHITE, Canvas, dark, rgb
from ui import INK

GROUND = 1060  # units across, as the screen shows it


def ground():
    s, m = Canvas(GROUND, GROUND, 0.85), GROUND / 2
    s.oval(m, m + 5, m - 6).fill(BLACK, 0.25).oval(m, m, m - 10).fill(WHITE)
    s.oval(m, m, m - 20).inside()
    s.box(0, 0, GROUND, GROUND).grade(0, 0, 0, GROUND, (0, rgb("#88ba3e")), (1, rgb("#69a02f")))
    for k in range(0, 12, 2):  # mown in stripes
        s.box(0, k * GROUND / 12, GROUND, GROUND / 12).fill(WHITE, 0.07)
    s.outside()
    s.oval(m, m, 362).fill(rgb("#ffe14d"), 0.09)
    for k in range(48):  # the inner circle is a dashed line
        a = 2 * math.pi * k / 48
        s.c.new_sub_path()
        s.c.arc(m, m, 362, a, a + 0.08)
        s.stroke(WHITE, 7, 0.9)
    s.round(m - 34, m - 22, 68, 236, 8).fill(rgb("#d9a877")).round(m - 30, m - 18, 60, 228, 6).fill(rgb("#f7cb9a"))
    for y in (m + 6, m + 186):
        s.path((m - 26, y), (m + 26, y)).stroke(WHITE, 4)
        for x in (-8, 0, 8):
            s.oval(m + x, y + (-8 if y < m + 90 else 8), 4).fill(rgb("#c8862f"))
    return s


def onlookers(w=540, h=400):
    """The stands behind one half of the ground, from above: out of the dark, and out of focus."""
    seats = np.asarray(files.read_picture("textures", "crowd_1").convert("RGB"), float)
    finer = 2
    y, x = np.mgrid[0 : h * finer, 0 : w * finer] + 0.5
    unit = 1080 / (w * finer)
    x, y = x * unit - 540, h * finer * unit - y * unit
    far, around = np.hypot(x, y) - GROUND / 2, np.arctan2(x, y)
    deep = 250
    u, v = around / (2 * np.pi) * 9 % 1, 0.999 - np.clip(far / deep, 0, 0.998)
    view = seats[(v * seats.shape[0]).astype(int), (u * seats.shape[1]).astype(int)]
    shade = (0.9 - 0.45 * np.clip(far / deep, 0, 1))[..., None]
    seen = np.clip(far / 4 + 1.5, 0, 1) * np.clip(1 - far / 225, 0, 1) ** 1.2
    image = Image.fromarray(np.dstack([view * shade, 255 * seen]).astype(np.uint8), "RGBA")
    return image.resize((w, h), Image.LANCZOS).filter(ImageFilter.GaussianBlur(0.6))


def _sign(draw):
    s = Canvas(1, 1, 192)
    for colour, width in ((INK, 0.20), (WHITE, 0.095)):
        draw(s, colour, width)
    return s


def _arrow(s, a, b, colour, width):
    t, head = math.atan2(b[1] - a[1], b[0] - a[0]), 0.17
    s.path(a, b).stroke(colour, width)
    s.path(
        *((b[0] - math.cos(t + k) * head, b[1] - math.sin(t + k) * head) for k in (0.75,)),
        b,
        (b[0] - math.cos(t - 0.75) * head, b[1] - math.sin(t - 0.75) * head)
    ).stroke(colour, width)


def move():
    return _sign(lambda s, c, w: (_arrow(s, (0.34, 0.80), (0.34, 0.18), c, w), _arrow(s, (0.66, 0.20), (0.66, 0.82), c, w)))


def swap():
    return _sign(lambda s, c, w: (_arrow(s, (0.20, 0.34), (0.82, 0.34), c, w), _arrow(s, (0.80, 0.66), (0.18, 0.66), c, w)))


def rows():
    def draw(s, c, w):
        for y in (0.24, 0.5, 0.76):
            s.path((0.20, y), (0.2001, y)).stroke(c, w * 1.3)
            s.path((0.42, y), (0.84, y)).stroke(c, w)

    return _sign(draw)


def field():
    s = Canvas(1, 1, 192)
    s.oval(0.5, 0.5, 0.46).fill(INK).oval(0.5, 0.5, 0.41).fill(WHITE).oval(0.5, 0.5, 0.365).fill(rgb("#78a236"))
    s.round(0.45, 0.42, 0.10, 0.26, 0.02).fill(rgb("#f7cb9a"))
    for x, y in ((0.28, 0.34), (0.72, 0.34), (0.24, 0.62), (0.76, 0.62), (0.5, 0.22), (0.5, 0.80)):
        s.oval(x, y, 0.058).fill(INK).oval(x, y, 0.038).fill(rgb("#ffe14d"))
    return s


def rest():
    """A moon: the character rests."""
    s = Canvas(1, 1, 192)
    moon = lambda: s.path(
        (0.62, 0.10),
        (0.10, 0.12, 0.06, 0.90, 0.62, 0.90),
        (0.76, 0.90, 0.86, 0.82, 0.90, 0.72),
        (0.52, 0.80, 0.36, 0.36, 0.62, 0.10),
        "close",
    )
    moon()
    s.stroke(INK, 0.09)
    moon()
    s.grade(0, 0, 0, 1, (0, rgb("#fff3a6")), (1, dark(rgb("#ffd23c"), 0.92)))
    return s


def write():
    files.write_picture("ui", "field_ground", ground().image(), 255)
    files.write_picture("ui", "field_stands", onlookers())
    for name, draw in dict(sign_move=move, sign_swap=swap, tab_rows=rows, tab_field=field, sign_rest=rest).items():
        files.write_picture("ui", name, draw().image())
