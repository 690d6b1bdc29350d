"""The picture with which the game opens: night, full stands, and a ball in the air. It consists of layers, because the game
moves them."""
import numpy as np
from PIL import ImageFilter

import files
import gear
import lofts
import poses
import preview
import sheets
from maths import Y, turn, vec
from paint import WHITE, Canvas, dark, rgb
from pictures import stadium_items
from preview import item
from ui import INK

W, H = 1080, 1920
FLOODLIT = dict(sunlight=(1.62, 1.46, 1.22), thickness=0.0)


def bowler(at):
    pose, about = poses.bowling(), turn(Y, 180)
    return [item(poses.moved(poses.posed(m, pose), about, at), t, g) for m, t, g in sheets.dressed(16, 4, "fielder")]


def ground():
    """The view of the batter: the pitch, the bowler in the light, the stands in the dark."""
    lofts.set_detail(lofts.MENU)
    items, light_ = stadium_items(12, "night", (0.86, 0.80, 1, 1))
    sky = next(x for x in items if x["mode"] == "unlit")  # from this close, clouds would have edges
    sky["image"] = sky["image"].filter(ImageFilter.GaussianBlur(90))
    eye, at = vec(0.55, 1.05, -3.4), vec(0.05, 3.1, 8)
    view = preview.draw(items + bowler(vec(-0.45, 0, 12.0)), eye, at, 58, (W, H), {**light_, **FLOODLIT}, (0, 0, 6), 14)
    s = Canvas(W, H)
    s.paste(view, 0, 0, W, H)
    s.box(0, 0, W, H).grade(
        0,
        0,
        0,
        H,
        (0, (*rgb("#070b2e"), 0.85)),
        (0.34, (*rgb("#0b1c66"), 0.40)),
        (0.56, (*rgb("#1a2f9a"), 0.08)),
        (0.76, (*INK, 0.08)),
        (1, (*rgb("#050a26"), 0.92)),
    )
    floodlights, beams = ((90, 0.34), (330, 0.13), (750, -0.13), (990, -0.34)), Canvas(W, H)
    for x, lean in floodlights:
        for wide, strength in ((0.16, 0.10), (0.07, 0.13)):
            far = lambda d: (x + np.sin(lean + d) * 1900, 500 + np.cos(lean + d) * 1900)
            beams.poly([(x - 14, 500), far(-wide), far(wide), (x + 14, 500)]).glow(
                x, 500, 1150, (0, (0.75, 0.86, 1, strength * 1.9)), (1, (0.75, 0.86, 1, 0))
            )
    s.paste(beams.image().filter(ImageFilter.GaussianBlur(14)), 0, 0, W, H)
    for x, _ in floodlights:
        s.oval(x, 500, 190).glow(
            x, 500, 190, (0, (1, 1, 1, 0.95)), (0.12, (0.86, 0.93, 1, 0.75)), (0.4, (0.5, 0.68, 1, 0.25)), (1, (0.4, 0.6, 1, 0))
        )
    return s.image().convert("RGB")


def batter(size=(1080, 1300)):
    """The batter from behind, so that every player can be them."""
    lofts.set_detail(lofts.PORTRAIT)
    pose, place = poses.batting()
    parts = sheets.dressed(27, 0, "batter")  # the shirt in which every player begins
    preview.shade_hollows([m for m, _, _ in parts], rays=64, size=512)
    items = [item(poses.posed(m, pose), t, g) for m, t, g in parts] + [item(poses.moved(gear.bat(gear.BATS["bat"]), *place), None, 0.3)]
    lofts.set_detail(lofts.MENU)
    night = dict(
        sun=(-0.35, 0.62, 0.70),
        sunlight=(1.75, 1.55, 1.30),
        sky=(0.72, 0.66, 0.95),
        ground=(0.42, 0.34, 0.42),
        haze=(0, 0, 0),
        thickness=0.0,
    )
    return preview.draw(items, vec(0.75, 1.35, -3.3), vec(0.0, 0.98, 0.2), 30, size, night, (0, 0.8, 0), 1.4)


def comet(w=520, h=420):
    """The ball, alight, and its way from the bowler's hand."""
    s, ball, over, hand_ = Canvas(w, h), np.array((140, 190)), np.array((330, 90)), np.array((473, 303))
    s.oval(*ball, 138).glow(*ball, 138, (0, (1, 0.8, 0.3, 0.9)), (0.55, (1, 0.5, 0.1, 0.45)), (1, (1, 0.3, 0.05, 0)))
    for size, colour, strength in ((1.0, "#ff4a12", 0.07), (0.72, "#ff9a1f", 0.09), (0.4, "#fff0a0", 0.13)):
        for k in range(90):
            t = 1 - k / 89
            x, y = ball * (1 - t) ** 2 + over * 2 * t * (1 - t) + hand_ * t * t
            s.oval(x, y, (3 + 72 * (1 - t) ** 1.5) * size).fill(rgb(colour), strength)
    return s.paste(files.read_picture("ui", "ball"), *(ball - 84), 168, 168)


def logo(w=1000, h=420):
    """The name, with the ball through it."""
    s, word, x = Canvas(w, h), "CRICKET", 0
    s.c.select_font_face("Lilita One")
    sizes = [250, 216, 190, 182, 190, 216, 250]
    wide = []
    for letter, size in zip(word, sizes):
        s.c.set_font_size(size)
        wide.append(s.c.text_extents(letter).x_advance * 1.0)
    x = (w - sum(wide)) / 2
    places = []
    for k, (letter, size, room) in enumerate(zip(word, sizes, wide)):
        places.append((letter, size, x + room / 2, 262 + abs(k - 3) ** 2 * 5.2, (k - 3) * -0.028))
        x += room

    def each(draw):
        for letter, size, cx, base, lean in places:
            s.c.save()
            s.c.translate(cx, base)
            s.c.rotate(-lean)
            draw(letter, size)
            s.c.restore()

    each(lambda t, size: s.text(t, 0, 0, size, outline=dark(INK, 0.55), width=25, drop=20))
    each(lambda t, size: s.text(t, 0, 0, size, outline=rgb("#1f5fe8"), width=14, drop=8))
    each(
        lambda t, size: s.text(
            t,
            0,
            0,
            size,
            outline=WHITE,
            width=5,
            shades=[(0, rgb("#fff9d0")), (0.46, rgb("#ffd83a")), (0.5, rgb("#ffb41a")), (1, rgb("#f07a08"))],
        )
    )
    return s


def account(n=160):
    """A neutral person, without the mark of any service."""
    s = Canvas(n, n)
    s.oval(80, 84, 76).fill(INK, 0.35).oval(80, 80, 74).fill(INK).oval(80, 80, 66).grade(0, 14, 0, 146, (0, WHITE), (1, rgb("#c9dcff")))
    s.oval(80, 80, 66).inside()
    s.oval(80, 148, 48, 50).fill(rgb("#2f7bff")).oval(80, 66, 27, 29).fill(rgb("#2f7bff"))
    return s.outside()


def bar_stripes(w=240, h=52):
    s = Canvas(w, h)
    for x in range(-60, w + 60, 60):
        s.poly([(x, h), (x + 30, h), (x + 56, 0), (x + 26, 0)]).fill(WHITE)
    return s


def write():
    files.write_picture("ui", "account", account().image())
    files.write_picture("ui", "bar_stripes", bar_stripes().image())
    files.write_picture("ui", "opening_ground", ground(), 0)
    files.write_picture("ui", "opening_batter", batter())
    files.write_picture("ui", "opening_ball", comet().image())
    files.write_picture("ui", "logo", logo().image())
