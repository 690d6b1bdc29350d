"""The interface: panels and buttons that stretch, frames, words, ribbons and small parts. One pixel is one unit of the
1080 wide canvas. Everything has a dark outer shape, a darker lower lip, a vertical gradient and a gloss above."""
import math
import random

import numpy as np
from PIL import Image, ImageFilter

import files
from paint import BLACK, CHINESE, DISPLAY, HINDI, WHITE, Canvas, dark, light, mix, rgb, star

INK = rgb("#0a1c4d")
NIGHT = rgb("#060a2c")
RARITY = dict(
    common=("#a9cbe9", "#4a77ad", "#284a78"),
    rare=("#ffc46a", "#f07a1a", "#a84305"),
    epic=("#d59aff", "#8a35e0", "#4b1394"),
    legendary=("#ffec86", "#21c7b7", "#0b6d86"),
)


def panel(w, h, top, low, r, lip=10, gloss=0.20, rim=6):
    s, edge = Canvas(w, h), dark(low, 0.38)
    s.round(0, 0, w, h, r).fill(edge)
    s.round(rim, rim, w - 2 * rim, h - 2 * rim, r - rim).fill(dark(low, 0.66))
    s.round(rim, rim, w - 2 * rim, h - 2 * rim - lip, r - rim).grade(
        0, rim, 0, h - lip, (0, light(top, 0.10)), (0.5, mix(top, low, 0.45)), (1, low)
    )
    s.round(rim + 5, rim + 4, w - 2 * rim - 10, max(10, r * 0.62), r * 0.5).grade(
        0, rim, 0, rim + r * 0.7, (0, (1, 1, 1, gloss * 1.6)), (1, (1, 1, 1, gloss * 0.5))
    )
    return s


def button(colour):
    w, h = 180, 132
    b, s = rgb(colour), Canvas(w, h)
    s.round(0, 6, w, h - 6, 34).fill(BLACK, 0.28)
    s.round(0, 0, w, h - 6, 34).fill(dark(b, 0.32))
    s.round(6, 6, w - 12, h - 18, 29).fill(dark(b, 0.64))
    s.round(6, 6, w - 12, h - 32, 29).grade(0, 6, 0, h - 26, (0, light(b, 0.42)), (0.48, light(b, 0.06)), (0.52, b), (1, dark(b, 0.90)))
    s.round(14, 11, w - 28, 30, 15).grade(0, 11, 0, 41, (0, (1, 1, 1, 0.55)), (1, (1, 1, 1, 0.14)))
    return s


def tab(chosen):
    """The tab of a page. The chosen one is higher and lit, with a golden foot, so that it doesn't look like a button."""
    w, h, top = 160, 112, 0 if chosen else 10
    s = Canvas(w, h)

    def head(inset, foot):
        return s.round(inset, top + inset, w - 2 * inset, h - top - inset - foot, 28 - inset)

    if not chosen:
        head(0, 0).fill(dark(INK, 0.75))
        return head(5, 5).grade(0, top, 0, h, (0, rgb("#1c3f92")), (1, rgb("#132c6c")))
    head(0, 0).fill(INK)
    head(5, 5).fill(rgb("#ffd23f"))
    head(5, 17).grade(0, 0, 0, h, (0, rgb("#7cc4ff")), (0.5, rgb("#3f93ff")), (1, rgb("#2f7bff")))
    return s.round(13, 10, w - 26, 24, 12).grade(0, 10, 0, 34, (0, (1, 1, 1, 0.45)), (1, (1, 1, 1, 0.10)))


def tile(top, low):
    """A square thing to press, with room for a picture and a word at its foot."""
    w, h, top, low = 150, 160, rgb(top), rgb(low)
    s = Canvas(w, h)
    s.round(0, 6, w, h - 6, 36).fill(BLACK, 0.30)
    s.round(0, 0, w, h - 6, 36).fill(INK)
    s.round(6, 6, w - 12, h - 18, 31).fill(dark(low, 0.62))
    s.round(6, 6, w - 12, h - 29, 31).grade(0, 6, 0, h - 23, (0, light(top, 0.12)), (0.55, top), (1, low))
    s.round(13, 11, w - 26, 30, 15).grade(0, 11, 0, 41, (0, (1, 1, 1, 0.42)), (1, (1, 1, 1, 0.08)))
    return s


def card(kind, w=200, h=260):
    a, b, d = (rgb(c) for c in RARITY[kind])
    s = Canvas(w, h)
    s.round(0, 4, w, h - 4, 30).fill(BLACK, 0.25)
    s.round(0, 0, w, h - 4, 30).fill(dark(d, 0.5))
    s.round(5, 5, w - 10, h - 14, 26).grade(0, 0, 0, h, (0, light(a, 0.55)), (0.12, a), (0.6, b), (1, d))
    s.round(15, 15, w - 30, h - 34, 18).fill(dark(d, 0.55))
    s.round(18, 18, w - 36, h - 40, 16).inside()
    s.box(0, 0, w, h).glow(w / 2, h * 0.42, h * 0.62, (0, light(a, 0.42)), (0.5, a), (1, b))
    for i in range(12):
        t = i / 12 * 2 * math.pi
        s.poly(
            [
                (w / 2, h * 0.45),
                (w / 2 + math.cos(t) * 400, h * 0.45 + math.sin(t) * 400),
                (w / 2 + math.cos(t + 0.26) * 400, h * 0.45 + math.sin(t + 0.26) * 400),
            ]
        ).fill(WHITE, 0.10)
    s.outside()
    if kind == "legendary":
        for x, y, r in ((34, 34, 9), (w - 34, 34, 9)):
            s.poly(star(x, y, r, 4, 0.3)).fill(WHITE, 0.9)
    return s


def card_glow(w=224, h=284):
    s = Canvas(w, h)
    for k in range(9):
        s.round(k * 1.4, k * 1.4, w - k * 2.8, h - k * 2.8, 40 - k).stroke((1, 0.86, 0.25), 3, 0.10 + 0.05 * k)
    s.round(12, 12, w - 24, h - 24, 30).stroke((1, 0.93, 0.45), 9).round(12, 12, w - 24, h - 24, 30).stroke(WHITE, 3)
    return s


def white(w=64, h=64, r=20):
    return Canvas(w, h).round(0, 0, w, h, r).fill(WHITE)


def plate():
    s = Canvas(96, 64)
    return s.round(0, 0, 96, 64, 32).fill(WHITE, 0.16).round(2, 2, 92, 59, 30).fill((0.03, 0.08, 0.24), 0.82)


def bar_back():
    s = Canvas(80, 48)
    return (
        s.round(0, 0, 80, 48, 24)
        .fill(dark(INK, 0.8))
        .round(5, 6, 70, 37, 18)
        .grade(0, 6, 0, 43, (0, (0.05, 0.10, 0.28)), (1, (0.12, 0.20, 0.46)))
    )


def bar_fill():
    s = Canvas(60, 36)
    s.round(0, 0, 60, 36, 18).grade(0, 0, 0, 36, (0, WHITE), (0.5, (0.93, 0.93, 0.93)), (1, (0.72, 0.72, 0.72)))
    return s.round(7, 4, 46, 11, 5).fill(WHITE, 0.8)


def panel_white():
    s = Canvas(140, 140)
    s.round(0, 6, 140, 134, 40).fill(BLACK, 0.18)
    return s.round(0, 0, 140, 132, 40).fill(rgb("#c3d3ea")).round(0, 0, 140, 124, 40).grade(0, 0, 0, 124, (0, WHITE), (1, rgb("#eaf1fb")))


# Picture and its borders: left, bottom, right, top.
SLICED = {
    "panel_blue": (lambda: panel(160, 160, rgb("#3f86ff"), rgb("#123a9c"), 44), 52, 58, 52, 52),
    "panel_dark": (lambda: panel(160, 160, rgb("#24407e"), rgb("#0c1c4c"), 44, gloss=0.10), 52, 58, 52, 52),
    "panel_gold": (lambda: panel(160, 160, rgb("#ffd75a"), rgb("#f08a12"), 44), 52, 58, 52, 52),
    "panel_purple": (lambda: panel(160, 160, rgb("#a95cff"), rgb("#5a20b4"), 44), 52, 58, 52, 52),
    "panel_white": (panel_white, 46, 52, 46, 46),
    "button_green": (lambda: button("#35c63a"), 50, 50, 50, 50),
    "button_orange": (lambda: button("#ffa51f"), 50, 50, 50, 50),
    "button_red": (lambda: button("#ef4444"), 50, 50, 50, 50),
    "button_blue": (lambda: button("#2f7bff"), 50, 50, 50, 50),
    "button_grey": (lambda: button("#8693ad"), 50, 50, 50, 50),
    "tab": (lambda: tab(False), 40, 40, 40, 44),
    "tab_open": (lambda: tab(True), 40, 40, 40, 44),
    "tile": (lambda: tile("#4b96ff", "#1b4fc4"), 50, 50, 50, 50),
    "tile_gold": (lambda: tile("#ffd75a", "#f08a12"), 50, 50, 50, 50),
    "plate": (plate, 32, 31, 32, 31),
    "bar_back": (bar_back, 26, 23, 26, 23),
    "bar_fill": (bar_fill, 20, 17, 20, 17),
    "white": (white, 22, 22, 22, 22),
    "card_common": (lambda: card("common"), 40, 44, 40, 40),
    "card_rare": (lambda: card("rare"), 40, 44, 40, 40),
    "card_epic": (lambda: card("epic"), 40, 44, 40, 40),
    "card_legendary": (lambda: card("legendary"), 50, 50, 50, 50),
    "card_glow": (card_glow, 48, 48, 48, 48),
}


# ---- big words ---------------------------------------------------------------------------------------------------


def burst(s, x, y, r, colour, points=18, inner=0.78):
    s.poly(star(x, y + r * 0.04, r * 1.06, points, inner)).fill(dark(colour, 0.38))
    s.poly(star(x, y, r, points, inner)).glow(x, y, r, (0, light(colour, 0.55)), (0.6, colour), (1, dark(colour, 0.82)))


def word(text, small, top, low, ink, rays, font=DISPLAY):
    w, h = 700, 420
    s = Canvas(w, h)
    if rays:
        s.c.save()
        s.c.translate(w / 2, h / 2)
        s.c.scale(1.55, 1)
        burst(s, 0, 0, 196, rays, 20, 0.80)
        s.c.restore()
    size = 300 if len(text) < 2 else 250 if len(text) < 4 else 200
    y = h / 2 + size * 0.34 - (34 if small else 0)
    fit = w * (0.64 if rays and len(text) < 6 else 0.86)  # clear of its plate's points
    face = DISPLAY if text.isascii() else font
    shades = [(0, light(top, 0.3)), (0.48, top), (0.52, low), (1, dark(low, 0.9))]
    s.text(text, w / 2, y, size, outline=ink, width=20, drop=14, fit=fit, font=face)
    s.text(text, w / 2, y, size, outline=WHITE, width=7, fit=fit, shades=shades, font=face)
    if small:
        s.text(small, w / 2, y + 96, 84 if font == DISPLAY else 106, WHITE, outline=ink, width=11, drop=8, font=font)
    return s


WORDS = {
    "run_0": ("0", "RUNS", "#dfe8f5", "#93a5c0", "#22304e", None),
    "run_1": ("1", "RUN", "#ffe78a", "#ffb31a", "#5a2600", None),
    "run_2": ("2", "RUNS", "#ffe78a", "#ffb31a", "#5a2600", None),
    "run_3": ("3", "RUNS", "#ffe78a", "#ffb31a", "#5a2600", None),
    "run_4": ("FOUR!", "", "#fff08a", "#ffb31a", "#5a2300", "#1f9d3a"),
    "run_6": ("SIX!", "", "#fff6b0", "#ffc21f", "#4b0f6e", "#a63cf0"),
    "out": ("OUT!", "", "#ffd2c4", "#ff5a3c", "#4a0612", "#c3162b"),
    "not_out": ("NOT OUT!", "", "#d9ffc9", "#35c94f", "#063c1c", "#1f8fd6"),
}

# The same in the other languages: data/tables/texts.tsv names the pictures.
SPOKEN = {
    "hindi": (HINDI, {"RUNS": "रन", "RUN": "रन", "FOUR!": "चौका!", "SIX!": "छक्का!", "OUT!": "आउट!", "NOT OUT!": "नॉट आउट!"}),
    "chinese": (CHINESE, {"RUNS": "分", "RUN": "分", "FOUR!": "四分!", "SIX!": "六分!", "OUT!": "出局!", "NOT OUT!": "未出局!"}),
}


def words():
    for name, (text, small, *looks) in WORDS.items():
        looks = [rgb(c) if c else None for c in looks]
        yield name, word(text, small, *looks)
        for language, (font, said) in SPOKEN.items():
            yield f"{name}_{language}", word(said.get(text, text), said.get(small, small), *looks, font=font)


def ribbon(top, low, text):
    w, h = 900, 260
    s, t, b = Canvas(w, h), rgb(top), rgb(low)
    for k in (0, 1):
        x = lambda v: w - v if k else v
        s.poly([(x(6), 92), (x(190), 92), (x(190), 228), (x(6), 228), (x(62), 160)]).fill(dark(b, 0.42))
        s.poly([(x(18), 98), (x(184), 98), (x(184), 220), (x(18), 220), (x(72), 159)]).grade(
            0, 98, 0, 220, (0, dark(t, 0.80)), (1, dark(b, 0.78))
        )
        s.poly([(x(132), 196), (x(190), 196), (x(190), 236)]).fill(dark(b, 0.45))
    s.round(126, 30, 648, 172, 26).fill(dark(b, 0.40)).round(134, 38, 632, 150, 20).fill(dark(b, 0.70))
    s.round(134, 38, 632, 140, 20).grade(0, 38, 0, 178, (0, light(t, 0.2)), (0.5, t), (1, b))
    s.round(146, 46, 608, 40, 18).grade(0, 46, 0, 86, (0, (1, 1, 1, 0.5)), (1, (1, 1, 1, 0.08)))
    if text:
        s.text(text, w / 2, 142, 96, outline=dark(b, 0.35), width=8, drop=6, fit=560)
    return s


def stripe():
    """Slanted band with loose ends."""
    s = Canvas(1080, 300)
    s.poly([(0, 84), (1080, 20), (1080, 216), (0, 280)]).fill(WHITE)
    s.poly([(0, 60), (1080, -4), (1080, 8), (0, 72)]).fill(WHITE, 0.7)
    return s.poly([(0, 290), (1080, 226), (1080, 234), (0, 298)]).fill(WHITE, 0.7)


def weave():
    """A strip of the curtain between two balls: cloth that catches the light; the game gives it a side's colour."""
    s = Canvas(1080, 276)
    s.box(0, 0, 1080, 276).grade(0, 0, 0, 276, (0, (1, 1, 1)), (0.5, (0.93, 0.93, 0.93)), (1, (0.74, 0.74, 0.78)))
    for x in range(-276, 1080, 180):
        s.poly([(x + 276, 0), (x + 366, 0), (x + 90, 276), (x, 276)]).fill((0, 0, 0), 0.07)
    return s.box(0, 0, 1080, 6).fill(WHITE, 0.6)


def rays():
    s = Canvas(1080, 1080)
    for i in range(16):
        t = i / 16 * 2 * math.pi
        s.poly(
            [(540, 540), (540 + math.cos(t) * 560, 540 + math.sin(t) * 560), (540 + math.cos(t + 0.2) * 560, 540 + math.sin(t + 0.2) * 560)]
        ).glow(540, 540, 540, (0, (1, 1, 1, 0.95)), (0.55, (1, 1, 1, 0.5)), (1, (1, 1, 1, 0)))
    return s


def full_house(w=540, h=540):
    """Behind the first batter of a side, on the side's colour: floodlights, and spectators who are only seen as shapes."""
    s, q, high = Canvas(w, h), random.Random(3), 28  # above a title
    s.box(0, 0, w, h).grade(0, 0, 0, h, (0, (*NIGHT, 0.5)), (0.45, (*NIGHT, 0)))
    floodlights, beams = ((0.13 * w, 1), (0.87 * w, -1)), Canvas(w, h)
    for x, way in floodlights:
        for reach, wide, alpha in ((0.15, 0.16, 0.30), (0.50, 0.20, 0.22), (0.95, 0.22, 0.12)):
            foot = x + way * reach * w
            beams.poly([(x - 16, high), (x + 16, high), (foot + wide * w, h), (foot - wide * w, h)]).grade(
                0, high, 0, h * 0.95, (0, (1, 1, 1, alpha)), (1, (1, 1, 1, 0))
            )
    s.paste(beams.image().filter(ImageFilter.GaussianBlur(7)), 0, 0, w, h)
    for x, _ in floodlights:
        s.oval(x, high, 74).glow(x, high, 74, (0, (1, 1, 1, 0.75)), (0.4, (1, 1, 1, 0.22)), (1, (1, 1, 1, 0)))
        for lamp in range(8):
            s.oval(x + (lamp % 4 - 1.5) * 15, high - 8 + lamp // 4 * 15, 5.5).fill(WHITE, 0.95)
    for row in range(7):
        y, size, alpha = h * (0.50 + 0.078 * row), 11 + 1.3 * row, 0.17 + 0.05 * row
        s.c.push_group()
        s.box(0, y + size * 1.7, w, h).fill(NIGHT)
        for k in range(-1, round(w / size / 2.7) + 2):
            x, head = (k + 0.5 * (row % 2) + q.uniform(-0.12, 0.12)) * size * 2.7, y + q.uniform(-2, 2)
            s.oval(x, head, size * 0.78).fill(NIGHT)
            s.round(x - size * 1.15, head + size * 0.85, size * 2.3, size * 3, size * 0.8).fill(NIGHT)
            if q.random() < 0.3:
                for arm in (-size, size):
                    s.path((x + arm * 0.9, head + size * 1.3), (x + arm * 1.35, head - size * 1.3)).stroke(NIGHT, size * 0.5)
        s.c.pop_group_to_source()
        s.c.paint_with_alpha(alpha)
    for _ in range(9):  # telephones held up
        x, y, size = q.uniform(0, w), q.uniform(h * 0.5, h * 0.9), q.uniform(5, 9)
        s.oval(x, y, size).glow(x, y, size, (0, (1, 1, 1, 0.8)), (0.3, (1, 1, 1, 0.35)), (1, (1, 1, 1, 0)))
    return s


def ring():
    return Canvas(256, 256).oval(128, 128, 112).stroke(WHITE, 24)


def arc():
    """Runs round a stadium's medallion while the player waits."""
    s = Canvas(512, 512)
    s.c.arc(256, 256, 236, 0, 1.9)
    return s.stroke(WHITE, 24)


def glow():
    return Canvas(256, 256).oval(128, 128, 128).glow(128, 128, 128, (0, (1, 1, 1, 1)), (0.4, (1, 1, 1, 0.5)), (1, (1, 1, 1, 0)))


def beam():
    """Light that comes out of something narrow at its foot. Without steps, for it is stretched over the whole screen."""
    w, h = 256, 512
    x, up = np.meshgrid((np.arange(w) + 0.5) / w * 2 - 1, 1 - (np.arange(h) + 0.5) / h)
    side = np.abs(x) / (0.28 + 0.68 * up)
    alpha = np.clip(1 - side, 0, 1) ** 0.8 * (1 - up) ** 1.2 * np.clip(up / 0.02, 0, 1)
    alpha = alpha * 235 + np.random.default_rng(5).random((h, w))
    return Image.fromarray(np.dstack([np.full((h, w, 3), 255), alpha]).astype(np.uint8), "RGBA")


def over_ball(filled):
    s = Canvas(64, 64)
    s.oval(32, 34, 29).fill(BLACK, 0.3).oval(32, 31, 29).fill(INK)
    if not filled:
        return s.oval(32, 31, 24).fill((0.16, 0.26, 0.55)).oval(32, 31, 24).stroke((0.35, 0.48, 0.82), 3)
    return s.oval(32, 31, 25).grade(0, 6, 0, 56, (0, WHITE), (1, (0.80, 0.84, 0.90))).oval(32, 20, 15, 8).fill(WHITE)


def vignette(n=256):
    """Lies over the whole screen, and colours its edge."""
    x, y = np.abs(np.linspace(-1, 1, n))[None, :], np.abs(np.linspace(-1, 1, n))[:, None]
    out = np.clip(((x**5 + y**5) ** 0.2 - 0.78) / 0.26, 0, 1)
    a = np.full((n, n, 4), 255, np.uint8)
    a[..., 3] = out**1.6 * 255
    return Image.fromarray(a, "RGBA")


def pointer():
    s = Canvas(96, 96)
    return (
        s.poly([(14, 20), (82, 20), (48, 84)])
        .stroke(INK, 16)
        .poly([(14, 20), (82, 20), (48, 84)])
        .grade(0, 14, 0, 84, (0, WHITE), (1, (1, 0.88, 0.35)))
    )


def tail():
    """The tail of a white speech bubble; its upper edge covers the bubble's border."""
    s = Canvas(96, 96)
    s.poly([(6, 4), (90, 4), (48, 84)]).stroke(rgb("#c3d3ea"), 10).poly([(6, 4), (90, 4), (48, 84)]).fill(rgb("#c3d3ea"))
    face = [(6, -6), (90, -6), (48, 72)]
    return s.poly(face).stroke(rgb("#eef3fc"), 10).poly(face).fill(rgb("#eef3fc"))


def joystick_base():
    s = Canvas(360, 360)
    s.oval(180, 180, 176).fill(BLACK, 0.25).oval(180, 180, 168).fill(WHITE, 0.14).oval(180, 180, 168).stroke(WHITE, 8, 0.75).oval(
        180, 180, 108
    ).stroke(WHITE, 4, 0.35)
    for k in range(8):
        a = k * math.pi / 4
        x, y = 180 + math.cos(a) * 140, 180 + math.sin(a) * 140
        s.poly([(x + math.cos(a + d) * 15, y + math.sin(a + d) * 15) for d in (0, 2.3, -2.3)]).fill(WHITE, 0.85)
    return s


def joystick_handle():
    s = Canvas(180, 180)
    s.oval(90, 94, 84).fill(BLACK, 0.3).oval(90, 88, 84).fill(dark(rgb("#2f7bff"), 0.35)).oval(90, 84, 76).glow(
        90, 84, 78, (0, rgb("#8fc4ff")), (0.7, rgb("#2f7bff")), (1, rgb("#1a4fc0")), inner=(72, 56)
    )
    return s.oval(90, 52, 46, 22).fill(WHITE, 0.35)


def step(way, state):
    """Sidestep buttons, with an arrow, because a shoe would be too small to recognise."""
    colour = dict(on="#2f7bff", off="#8693ad", busy="#ffa51f")[state]
    b, s = rgb(colour), Canvas(160, 160)
    s.oval(80, 84, 76).fill(BLACK, 0.28).oval(80, 78, 76).fill(dark(b, 0.34)).oval(80, 78, 69).fill(dark(b, 0.68)).oval(
        80, 74, 69, 66
    ).grade(0, 8, 0, 140, (0, light(b, 0.40)), (0.5, b), (1, dark(b, 0.88)))
    s.oval(80, 40, 46, 22).fill(WHITE, 0.26)
    x = lambda v: 160 - v if way == "right" else v
    arrow = [(x(34), 76), (x(78), 36), (x(78), 60), (x(124), 60), (x(124), 92), (x(78), 92), (x(78), 116)]
    s.poly(arrow).stroke(dark(b, 0.34), 12).poly(arrow).fill(WHITE, 0.6 if state == "off" else 1)
    return s


def hand():
    """The hand that shows how to swipe. The tip of the finger is in the upper left quarter."""
    s = Canvas(200, 200)
    s.c.translate(100, 100)
    s.c.rotate(-0.62)
    s.c.translate(-100, -100)
    parts = (
        lambda: s.round(78, 14, 38, 110, 19),  # the finger
        lambda: s.round(72, 84, 92, 86, 34),  # the fist
        lambda: s.round(46, 92, 62, 32, 16),  # the thumb
        lambda: s.round(80, 156, 76, 34, 12),  # the cuff
    )
    for part in parts:
        part()
        s.stroke(INK, 16)
    for part in parts[:3]:
        part()
        s.grade(0, 10, 0, 180, (0, WHITE), (1, rgb("#d5e2f7")))
    parts[3]()
    s.fill(rgb("#2f7bff"))
    for x in (116, 138):
        s.path((x, 96), (x, 124)).stroke(rgb("#a9bddd"), 5)
    return s


PLAIN = {
    "ribbon_win": lambda: ribbon("#ffd23f", "#f08a12", ""),
    "ribbon_lose": lambda: ribbon("#8fa8d8", "#3f568f", ""),
    "stripe": stripe,
    "weave": weave,
    "rays": rays,
    "full_house": full_house,
    "ring": ring,
    "arc": arc,
    "glow": glow,
    "ball_empty": lambda: over_ball(False),
    "ball_filled": lambda: over_ball(True),
    "hand": hand,
    "pointer": pointer,
    "tail": tail,
    "joystick_base": joystick_base,
    "joystick_handle": joystick_handle,
    **{
        f"step_{way}{'' if state == 'on' else '_' + state}": (lambda w=way, t=state: step(w, t))
        for way in ("left", "right")
        for state in ("on", "off", "busy")
    },
}


def write():
    for name, (make, *_) in SLICED.items():
        files.write_picture("ui", name, make().image())
    files.write_picture("ui", "beam", beam())
    files.write_picture("ui", "vignette", vignette())
    for name, picture in words():
        files.write_picture("ui", name, picture.image())
    for name, make in PLAIN.items():
        files.write_picture("ui", name, make().image())
    with open(files.path("assets", "ui", "borders.tsv"), "w") as f:
        f.write(
            "name\tleft\tbottom\tright\ttop\n"
            + "".join("\t".join(map(str, (name, *border))) + "\n" for name, (_, *border) in SLICED.items())
        )
