"""Drawing with cairo: colours, shapes, gradients and lettering."""
import json
import math
import os
import shutil
import subprocess
import tempfile

import numpy as np
from PIL import Image

# Cairo's simple text calls look for fonts below XDG_DATA_HOME; this must be set before it is loaded.
_here = os.path.dirname(os.path.abspath(__file__))
_fonts = os.path.join(tempfile.gettempdir(), f"art-fonts-{os.getuid()}")
os.makedirs(os.path.join(_fonts, "fonts"), exist_ok=True)
shutil.copy(os.path.join(_here, "..", "..", "assets", "fonts", "display.ttf"), os.path.join(_fonts, "fonts"))
os.environ["XDG_DATA_HOME"] = _fonts
import cairo  # noqa: E402

DISPLAY = "Lilita One"
HINDI = "Noto Sans Devanagari"
CHINESE = "Noto Sans CJK SC"
WHITE, BLACK = (1.0, 1.0, 1.0), (0.0, 0.0, 0.0)


def rgb(text):
    h = text.lstrip("#")
    return tuple(int(h[i : i + 2], 16) / 255 for i in (0, 2, 4))


def mix(a, b, t):
    return tuple(x + (y - x) * t for x, y in zip(a, b))


def dark(c, k=0.8):
    return tuple(x * k for x in c)


def shaded(c, k=0.8):
    """Out of the sun: darker, and bluer, as only the sky lights it."""
    return (c[0] * k * 0.8, c[1] * k * 0.92, min(1, c[2] * k * 1.2))


def light(c, t=0.25):
    return mix(c, WHITE, t)


class Canvas:
    """Origin top left. Shapes are laid as a path, then filled or stroked: `c.round(...).fill(colour)`."""

    def __init__(self, width, height, scale=1.0):
        self.w, self.h = width, height
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, round(width * scale), round(height * scale))
        self.c = cairo.Context(self.surface)
        self.c.scale(scale, scale)
        self.c.set_line_cap(cairo.LINE_CAP_ROUND)
        self.c.set_line_join(cairo.LINE_JOIN_ROUND)

    def image(self):
        s = self.surface
        s.flush()
        w, h = s.get_width(), s.get_height()
        a = np.ndarray((h, s.get_stride() // 4, 4), np.uint8, bytes(s.get_data()))[:, :w].astype(float)
        alpha = a[..., 3:4]
        colour = np.where(alpha > 0, a[..., :3] * 255 / np.maximum(alpha, 1), 0)[..., ::-1]
        return Image.fromarray(np.concatenate([colour, alpha], 2).round().clip(0, 255).astype(np.uint8), "RGBA")

    # paths
    def box(self, x, y, w, h):
        self.c.rectangle(x, y, w, h)
        return self

    def round(self, x, y, w, h, r):
        c, q = self.c, math.pi / 2
        r = max(0, min(r, w / 2, h / 2))
        c.new_sub_path()
        for k, (cx, cy) in enumerate(((x + w - r, y + r), (x + w - r, y + h - r), (x + r, y + h - r), (x + r, y + r))):
            c.arc(cx, cy, r, (k - 1) * q, k * q)
        c.close_path()
        return self

    def oval(self, x, y, rx, ry=None, turn=0.0):
        c = self.c
        c.save()
        c.translate(x, y)
        c.rotate(turn)
        c.scale(rx, ry or rx)
        c.new_sub_path()
        c.arc(0, 0, 1, 0, 2 * math.pi)
        c.restore()
        return self

    def poly(self, points):
        self.c.move_to(*points[0])
        for p in points[1:]:
            self.c.line_to(*p)
        self.c.close_path()
        return self

    def path(self, *steps):
        """(x, y) moves or draws a line; six numbers a curve; "close" closes."""
        first = True
        for s in steps:
            if s == "close":
                self.c.close_path()
                first = True
            elif len(s) == 6:
                self.c.curve_to(*s)
            elif first:
                self.c.move_to(*s)
                first = False
            else:
                self.c.line_to(*s)
        return self

    # paint
    def fill(self, colour, alpha=1.0, keep=False):
        self.c.set_source_rgba(*colour, alpha)
        (self.c.fill_preserve if keep else self.c.fill)()
        return self

    def stroke(self, colour, width, alpha=1.0, keep=False):
        self.c.set_source_rgba(*colour, alpha)
        self.c.set_line_width(width)
        (self.c.stroke_preserve if keep else self.c.stroke)()
        return self

    def _stops(self, g, stops):
        for t, colour in stops:
            g.add_color_stop_rgba(t, *colour, *((1.0,) if len(colour) == 3 else ()))
        return g

    def grade(self, x0, y0, x1, y1, *stops, keep=False):
        self.c.set_source(self._stops(cairo.LinearGradient(x0, y0, x1, y1), stops))
        (self.c.fill_preserve if keep else self.c.fill)()
        return self

    def glow(self, x, y, r, *stops, keep=False, inner=None):
        fx, fy = inner or (x, y)
        self.c.set_source(self._stops(cairo.RadialGradient(fx, fy, 0, x, y, r), stops))
        (self.c.fill_preserve if keep else self.c.fill)()
        return self

    def inside(self):
        """Clips to the path until `outside`."""
        path = self.c.copy_path()
        self.c.save()
        self.c.new_path()
        self.c.append_path(path)
        self.c.clip()
        return self

    def outside(self):
        self.c.restore()
        return self

    def _letters(self, words, font, size):
        """Extents of the words, and a function that lays them as a path. Hindi's letters change beside each other."""
        c = self.c
        c.select_font_face(font, cairo.FONT_SLANT_NORMAL, cairo.FONT_WEIGHT_NORMAL if font == DISPLAY else cairo.FONT_WEIGHT_BOLD)
        c.set_font_size(size)
        if font != HINDI:
            return c.text_extents(words), lambda x, y: (c.move_to(x, y), c.text_path(words))
        file = "/usr/share/fonts/truetype/noto/NotoSansDevanagari-Bold.ttf"
        shape = ["hb-shape", "--no-glyph-names", "--no-clusters", "--output-format=json", f"--font-size={round(size * 64)}", file, words]
        glyphs, x = [], 0
        for g in json.loads(subprocess.run(shape, capture_output=True, check=True).stdout):
            glyphs.append((g["g"], (x + g["dx"]) / 64, -g["dy"] / 64))
            x += g["ax"]
        place = lambda x, y: [cairo.Glyph(g, x + dx, y + dy) for g, dx, dy in glyphs]
        return c.glyph_extents(place(0, 0)), lambda x, y: c.glyph_path(place(x, y))

    def text(self, words, x, y, size, colour=WHITE, align=0.5, outline=None, width=0.0, drop=0.0, shades=None, fit=None, font=DISPLAY):
        """Baseline at y. `fit`: shrinks to that width. `drop`: how far the outline is repeated below."""
        c = self.c
        e, lay = self._letters(words, font, size)
        if fit and e.width > fit:
            size *= fit / e.width
            e, lay = self._letters(words, font, size)
        x -= e.width * align + e.x_bearing
        for dy in ([drop] if drop else []) + [0]:
            if outline:
                lay(x, y + dy)
                c.set_source_rgba(*outline, 1)
                c.set_line_width(width * 2)
                c.stroke_preserve()
                c.fill()
        lay(x, y)
        if shades:
            self.grade(0, y - size * 0.75, 0, y, *shades)
        else:
            self.fill(colour)
        return self

    def paste(self, image, x, y, w, h):
        """A picture, scaled smoothly."""
        a = np.asarray(image.convert("RGBA").resize((round(w), round(h)), Image.LANCZOS)).astype(float)
        a[..., :3] *= a[..., 3:] / 255
        data = np.ascontiguousarray(a[..., [2, 1, 0, 3]].round().astype(np.uint8))
        s = cairo.ImageSurface.create_for_data(bytearray(data.tobytes()), cairo.FORMAT_ARGB32, data.shape[1], data.shape[0])
        self.c.set_source_surface(s, x, y)
        self.c.paint()
        return self


def star(x, y, r, points=5, inner=0.48, turn=-math.pi / 2):
    return [
        (
            x + math.cos(turn + i * math.pi / points) * (r if i % 2 == 0 else r * inner),
            y + math.sin(turn + i * math.pi / points) * (r if i % 2 == 0 else r * inner),
        )
        for i in range(2 * points)
    ]
