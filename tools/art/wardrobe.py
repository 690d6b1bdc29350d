"""The pictures on the wardrobe's tiles: jerseys, shoes, a celebration, and the emojis of a match."""
import numpy as np
from PIL import Image

import body
import files
import jerseys
import lofts
import pictures
import poses
import preview
from maths import TAU, X, Y, curve, turn
from icons import _ball, square
from paint import WHITE, rgb, star
from preview import item
from skeleton import warp
from ui import INK


def fitted(image, size=256, rim=6):
    """As large as it can be, in the middle."""
    image = image.crop(image.getbbox())
    k = (size - 2 * rim) / max(image.size)
    w, h = (round(x * k) for x in image.size)
    out = Image.new("RGBA", (size, size))
    out.paste(image.resize((w, h), Image.LANCZOS), ((size - w) // 2, (size - h) // 2))
    return out


def jersey(kit, size=(360, 360)):
    """An empty shirt, a little from the side."""
    s = lofts.Shape()
    body.shirt(s, body.BUILDS[1])
    for side in "LR":
        body.sleeve(s, side, body.BUILDS[1])
    shirt = poses.posed(s.mesh(warp), poses.standing())
    preview.shade_hollows([shirt], rays=48)
    a = np.radians(14)
    eye, middle = (3 * np.sin(a), 1.16, 3 * np.cos(a)), (0, 1.0, 0)
    return fitted(preview.draw([item(shirt, jerseys.texture(kit), 0.06)], eye, middle, 14, size, preview.STUDIO, (0, 1, 0), 0.8))


# An empty shoe: from heel to toe, half its width and half its height.
LAST = np.array(
    [
        (-0.086, 0.010, 0.040),
        (-0.080, 0.030, 0.050),
        (-0.062, 0.044, 0.056),
        (-0.030, 0.047, 0.056),
        (0.005, 0.046, 0.055),
        (0.040, 0.048, 0.047),
        (0.080, 0.053, 0.037),
        (0.120, 0.054, 0.031),
        (0.155, 0.045, 0.027),
        (0.178, 0.029, 0.022),
        (0.190, 0.008, 0.014),
    ]
)
SOLE = 0.024  # high


def shoe(look, at, yaw):
    """With the parts that a foot hides: opening, tongue and laces."""
    s, power = lofts.Shape(), 2.5
    upper, accent, sole = (rgb(look[k]) for k in ("upper", "accent", "sole"))
    z = np.linspace(LAST[0, 0], LAST[-1, 0], 60)
    half = curve(LAST, z)

    def skin(along, angle, off=0.0):
        w, h = (np.interp(along, z, half[:, k]) for k in (0, 1))
        c, n = np.cos(np.radians(angle)), np.sin(np.radians(angle))
        r = (abs(c) ** power + abs(n) ** power) ** (-1 / power)
        return np.array([c * (r * w + off), SOLE + h + n * (r * h + off), along])

    colours = [accent if k < -0.052 or k > 0.142 else upper for k in z]
    centres = np.stack([0 * z, SOLE + half[:, 1], z], 1)
    lofts.loft(s, centres, X, Y, half[:, 0], half[:, 1], 36, power, colours=colours, caps="ab", crisp=True)

    around = np.linspace(0, TAU, 33)  # the collar, which rises behind
    rim = np.stack([0.030 * np.sin(around), 0 * around, -0.030 + 0.047 * np.cos(around)], 1)
    rim[:, 1] = SOLE + 0.113 - 0.004 * np.cos(around) + 0.010 * np.maximum(0, -np.cos(around)) ** 2
    s.paint(colour=rgb("#1a2138"))
    s.add(np.vstack([rim, rim.mean(0) + (0, 0.002, 0)]), [(len(rim), i, i + 1) for i in range(len(rim) - 1)])
    lofts.tube(s.paint(colour=accent), rim, 0.0095, 12, caps="", crisp=True)
    lofts.egg(s.paint(colour=upper), (0, SOLE + 0.112, 0.019), (0.025, 0.034, 0.008), 20, 14, turn(X, 14))

    pale = "#ffffff" if sum(upper) < 2.3 else look["accent"]
    s.paint(colour=rgb(pale))
    for k, along in enumerate((0.036, 0.054, 0.072, 0.090)):
        lean = 0.006 * (-1) ** k
        lace = [skin(along + lean * np.cos(np.radians(a)), a, 0.003) for a in np.linspace(52, 128, 9)]
        lofts.tube(s, lace, 0.0042, 8, crisp=True)
    s.paint(colour=accent)
    for along in (-0.012, 0.012):  # a mark on both sides
        for side in (1, -1):
            stripe = [skin(along + 0.034 * k, 90 - side * (94 - 62 * k), 0.001) for k in np.linspace(0, 1, 9)]
            lofts.tube(s, stripe, 0.0056, 8, crisp=True)

    edge = np.array([half[:, 0] + 0.006, np.full(len(z), SOLE * 0.62)])
    lofts.loft(s, np.stack([0 * z, 0 * z + SOLE * 0.62, z * 1.03], 1), X, Y, *edge, 36, 5, colours=[sole] * len(z), caps="ab", crisp=True)
    for part in s.parts:
        part[0] = part[0] @ turn(Y, yaw).T + at
    return s.mesh()


def shoes(look, size=(720, 720)):
    """The pair, toes towards the lower right, one half behind the other."""
    pair = [shoe(look, (0.062, 0, 0.028), 4), shoe(look, (-0.070, 0, -0.05), -10)]
    preview.shade_hollows(pair, rays=48)
    a = np.radians(-58)
    eye = (1.6 * np.sin(a), 0.86, 1.6 * np.cos(a))
    items = [item(m, None, 0.22) for m in pair]
    return fitted(preview.draw(items, eye, (0, 0.05, 0.03), 15, size, preview.STUDIO, (0, 0, 0), 0.5))


def celebration():
    return fitted(pictures.hero(28, 1, (560, 560)))


# ---- emojis: three packs, each with a face for cool, angry, laughing and crying

MOODS = ("cool", "angry", "laughing", "crying")
HEADS = ("sun", "ball", "helmet")


def _head(s, kind):
    """Returns the colour of its lines."""
    if kind == "ball":
        _ball(s, 0.5, 0.5, 0.42, INK)
        s.oval(0.5, 0.5, 0.40).inside()
        s.box(0, 0, 1, 1).fill(rgb("#d8262c"), 0.35).outside()
        return rgb("#4a0508")
    top, low = (rgb("#fff09a"), rgb("#ffb31a")) if kind == "sun" else (rgb("#ffd9b0"), rgb("#f0a56a"))
    s.oval(0.5, 0.5, 0.46).fill(INK).oval(0.5, 0.5, 0.41).grade(0, 0.1, 0, 0.9, (0, top), (1, low))
    return rgb("#5a2a00") if kind == "sun" else rgb("#3c1a10")


def _over(s, kind, mood):
    """Headwear."""
    if kind != "helmet":
        return
    shell = lambda: s.path((0.07, 0.40), (0.06, -0.02, 0.94, -0.02, 0.93, 0.40), (0.93, 0.40), "close")
    shell()
    s.stroke(INK, 0.08)
    shell()
    s.grade(0, 0, 0, 0.4, (0, rgb("#5aa2ff")), (1, rgb("#1a4fd0")))
    s.round(0.02, 0.34, 0.96, 0.09, 0.045).stroke(INK, 0.06).round(0.02, 0.34, 0.96, 0.09, 0.045).fill(rgb("#123a9c"))
    s.poly(star(0.5, 0.20, 0.095)).fill(rgb("#ffd23f"))


def _mouth_open(s, line, y, deep):
    m = lambda: s.path((0.27, y), (0.30, y + deep * 1.45, 0.70, y + deep * 1.45, 0.73, y), "close")
    m()
    s.fill(line)
    m()
    s.inside()
    s.box(0.27, y, 0.46, 0.055).fill(WHITE).oval(0.5, y + deep * 1.15, 0.13, 0.09).fill(rgb("#ff6a6a")).outside()


def emoji(kind, mood):
    s = square()
    line = _head(s, kind)
    drop = 0.06 if kind == "helmet" else 0
    y = 0.43 + drop
    if mood == "cool":
        for x in (0.315, 0.685):
            s.round(x - 0.155, y - 0.08, 0.31, 0.20, 0.09).fill(INK)
            s.path((x - 0.08, y - 0.03), (x - 0.02, y + 0.07)).stroke(WHITE, 0.035, 0.75)
        s.path((0.12, y - 0.045), (0.88, y - 0.045)).stroke(INK, 0.05)
        s.path((0.34, 0.70), (0.44, 0.80, 0.60, 0.79, 0.70, 0.66)).stroke(line, 0.055)
    elif mood == "angry":
        for k in (-1, 1):
            s.path((0.5 + k * 0.29, y - 0.11), (0.5 + k * 0.09, y + 0.01)).stroke(line, 0.075)
            s.oval(0.5 + k * 0.18, y + 0.075, 0.055, 0.065).fill(line).oval(0.5 + k * 0.18 - 0.015, y + 0.055, 0.02).fill(WHITE)
        s.round(0.31, 0.655, 0.38, 0.15, 0.07).fill(line).round(0.335, 0.68, 0.33, 0.10, 0.045).fill(WHITE)
        for x in (0.42, 0.50, 0.58):
            s.path((x, 0.68), (x, 0.78)).stroke(line, 0.018)
    elif mood == "laughing":
        for x in (0.31, 0.69):
            s.path((x - 0.10, y + 0.05), (x - 0.05, y - 0.09, x + 0.05, y - 0.09, x + 0.10, y + 0.05)).stroke(line, 0.06)
        _mouth_open(s, line, 0.585, 0.21)
    else:
        for x in (0.31, 0.69):
            s.path((x - 0.10, y + 0.01), (x - 0.04, y + 0.07, x + 0.04, y + 0.07, x + 0.10, y + 0.01)).stroke(line, 0.055)
            s.path((x - 0.055, y + 0.08), (x - 0.055, 0.86), (x + 0.055, 0.86), (x + 0.055, y + 0.08), "close").grade(
                0, y, 0, 0.86, (0, rgb("#9adcff")), (1, rgb("#2f9bff"))
            )
        s.oval(0.5, 0.73, 0.115, 0.085).fill(line)
    _over(s, kind, mood)
    return s


def write():
    lofts.set_detail(lofts.MENU)
    for i in range(len(jerseys.JERSEYS)):
        files.write_picture("ui", f"jersey_{i}", jersey(i), 255)
    for i, look in enumerate(body.SHOES):
        files.write_picture("ui", f"shoes_{i}", shoes(look), 255)
    files.write_picture("ui", "celebration_0", celebration(), 255)
    for p, kind in enumerate(HEADS):
        for k, mood in enumerate(MOODS):
            files.write_picture("ui", f"emoji_{p * len(MOODS) + k}", emoji(kind, mood).image(), 255)
