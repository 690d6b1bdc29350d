"""Draws contact sheets into out/sheets, with similar things side by side. Look at them before you commit."""
import os

import numpy as np
from PIL import Image

import body
import bags
import files
import gear
import heads
import icons
import jerseys
import lofts
import menu
import pictures
import poses
import preview
import ui
from lofts import Shape
from maths import vec
from paint import rgb
from people import PEOPLE, SKINS, build
from preview import item
from skeleton import warp
from stadium_looks import TIMES

BACK = (66, 134, 214, 255)
OUT = os.path.join(files.ROOT, "out", "sheets")


def _grid(name, images, columns, cell, gap=8, back=BACK):
    """Pictures are fitted into their cells, never enlarged."""
    rows = -(-len(images) // columns)
    w, h = cell
    sheet = Image.new("RGBA", (columns * (w + gap) + gap, rows * (h + gap) + gap), back)
    for k, image in enumerate(images):
        image = image.convert("RGBA")
        size = min(1, w / image.width, h / image.height)
        image = image.resize((max(1, round(image.width * size)), max(1, round(image.height * size))), Image.LANCZOS)
        sheet.alpha_composite(
            image, (gap + k % columns * (w + gap) + (w - image.width) // 2, gap + k // columns * (h + gap) + (h - image.height) // 2)
        )
    os.makedirs(OUT, exist_ok=True)
    sheet.convert("RGB").save(os.path.join(OUT, name + ".png"))
    print(os.path.join("out", "sheets", name + ".png"))


def _shipped(name):
    return Image.open(files.path("assets", "ui", name + ".png"))


def heads_():
    cards = [_shipped(f"card_{kind}").resize((150, 195)) for kind in ui.RARITY]
    out = []
    for i in range(80):
        card = cards[i % 4].convert("RGBA").copy()
        card.alpha_composite(_shipped(f"portrait_{i:02}").convert("RGBA").resize((140, 164), Image.LANCZOS), (5, 22))
        out.append(card)
    _grid("heads", out, 16, (100, 130), 4)


def dressed(i, kit, gear_on):
    """A whole cricketer: fielder, batter or keeper."""
    p, shirt = PEOPLE[i], jerseys.texture(kit)
    skin, face = rgb(SKINS[p["tone"]]), heads.texture(p)
    parts = [
        (body.body(body.BUILDS[build(i)], skin), shirt, 0.06),
        (heads.head(p), face, 0.14),
        (heads.hair(p["hair"], p["band"], hat=True).mesh(warp), face, 0.2),
        (body.shoes(body.SHOES[i % 10]), None, 0.25),
    ]
    if gear_on == "fielder":
        hands = body.hands()
        hands.c[:, :3] = skin
        parts += [(gear.cap(), shirt, 0.1), (body.wristbands(), shirt, 0.05), (hands, None, 0.12)]
    else:
        parts += [
            (gear.pads(), shirt, 0.12),
            (gear.gloves(gear_on == "keeper"), shirt, 0.1),
            (gear.helmet() if gear_on == "batter" else gear.cap(), shirt, 0.4 if gear_on == "batter" else 0.1),
        ]
    preview.shade_hollows([m for m, _, _ in parts], rays=24)
    return parts


def _lawn():
    s = Shape()
    s.paint(colour=rgb("#74c552")).add([(-4, 0, -4), (4, 0, -4), (4, 0, 4), (-4, 0, 4)], [(0, 2, 1), (0, 3, 2)])
    return item(s.mesh(), files.read_picture("textures", "grass"), 0)


def figures():
    """Match figures from four sides, above; the menu's finer ones, below."""
    out, lawn = [], _lawn()
    for detail in (lofts.MATCH, lofts.MENU):
        lofts.set_detail(detail)
        batter, bowler, keeper = dressed(1, 1, "batter"), dressed(6, 2, "fielder"), dressed(33, 8, "keeper")
        stance, place = poses.batting()
        bat = item(poses.moved(gear.bat(gear.BATS["bat"]), *place), None, 0.3)
        for who, pose, more in ((batter, stance, [bat]), (bowler, poses.bowling(), []), (keeper, poses.standing(), [])):
            for k in range(4 if who is not keeper else 2):
                a = np.radians(20 + 90 * k)
                things = [lawn] + [item(poses.posed(m, pose), t, g) for m, t, g in who] + more
                out.append(
                    preview.draw(
                        things,
                        (4.4 * np.sin(a), 1.5, 4.4 * np.cos(a)),
                        (0, 0.84, 0),
                        25,
                        (300, 400),
                        preview.DAY,
                        (0, 0.8, 0),
                        1.5,
                        back=(0.62, 0.82, 0.97, 1),
                    )
                )
    _grid("figures", out, 10, (300, 400), 2)


def jerseys_():
    lofts.set_detail(lofts.MENU)
    out, stand = [], poses.standing()
    for i in range(21):
        parts = [item(poses.posed(m, stand), t, g) for m, t, g in dressed((i * 7 + 4) % 80, i, "fielder")]
        for yaw in (24, 204):
            a = np.radians(yaw)
            out.append(
                preview.draw(
                    parts, (4.2 * np.sin(a), 1.25, 4.2 * np.cos(a)), (0, 0.82, 0), 25, (170, 270), preview.STUDIO, (0, 0.8, 0), 1.3
                )
            )
    _grid("jerseys", out, 14, (140, 230), 4)


def stadiums():
    out = []
    for time in TIMES:
        for i in range(14):
            items, light = pictures.stadium_items(i, time)
            out.append(preview.draw(items, vec(0, 17, -30), vec(0, 15.2, -20), 60, (270, 330), light, (0, 0, 6), 14))
    _grid("stadiums", out, 14, (135, 165), 2)


def _sliced(name, w, h):
    """Stretched as the game does it."""
    image = _shipped(name).convert("RGBA")
    left, bottom, right, top = ui.SLICED[name][1:]
    out = Image.new("RGBA", (w, h))
    xs, us = (0, left, w - right, w), (0, left, image.width - right, image.width)
    ys, vs = (0, top, h - bottom, h), (0, top, image.height - bottom, image.height)
    for i in range(3):
        for k in range(3):
            if xs[i + 1] > xs[i] and ys[k + 1] > ys[k]:
                part = image.crop((us[i], vs[k], us[i + 1], vs[k + 1])).resize((xs[i + 1] - xs[i], ys[k + 1] - ys[k]), Image.BILINEAR)
                out.paste(part, (xs[i], ys[k]))
    return out


def interface():
    """Each plate small and stretched."""
    out = []
    for name in ui.SLICED:
        out += [
            _sliced(name, 220, 132 if name.startswith("b") or name == "plate" else 240),
            _sliced(name, 420, 150 if not name.startswith("card") else 300),
        ]
    _grid("interface", out, 6, (300, 200), 10)
    _grid("words", [_shipped(name) for name in [*ui.WORDS, *ui.PLAIN]], 6, (300, 180), 10)


def icons_():
    """At 72 pixels, where they must still be clear, and large."""
    names = (
        [*icons.PLAIN, *menu.PLAIN]
        + [f"bag_{name}" for name in bags.BAGS]
        + [f"arrow_{k}" for k in range(29)]
        + [f"avatar_{k}" for k in range(9)]
        + [f"arena_{k}" for k in range(14)]
    )
    _grid("icons", [_shipped(name) for name in names], 16, (72, 72), 10)
    _grid("vistas", [_shipped(f"vista_{k}") for k in range(14)], 7, (225, 400), 6)
    _grid("icons_large", [_shipped(name) for name in names], 12, (150, 150), 10)


SHEETS = dict(heads=heads_, figures=figures, jerseys=jerseys_, stadiums=stadiums, interface=interface, icons=icons_)


def draw(names):
    for name in names or SHEETS:
        SHEETS[name]()
