"""Pictures of the game's own figures and stadiums: portraits for cards, avatars, arenas."""
import numpy as np
from PIL import ImageFilter

import body
import files
import gear
import ground
import heads
import jerseys
import lofts
import poses
import preview
from boards import boards
from crowd import spectators
from horizon import surroundings
from maths import vec
from paint import BLACK, WHITE, Canvas, dark, light, rgb
from people import PEOPLE, SKINS, build
from preview import item
from skeleton import warp
from stadium_looks import LOOKS, TIMES
from stands import stands
from turf import apron, earth, file_of, lawn_of
from ui import INK


def person(i, kit, hat=None, rays=32):
    """Meshes of a character with picture and gloss: body, head, hair, and a cap if wished."""
    p = PEOPLE[i]
    face, shirt = heads.texture(p), jerseys.texture(kit)
    parts = [
        (body.body(body.BUILDS[build(i)], rgb(SKINS[p["tone"]])), shirt, 0.06),
        (heads.head({**p, "specs": None}), face, 0.14),
        (heads.hair(p["hair"], p["band"], hat=bool(hat)).mesh(warp), face, 0.2),
    ]
    if hat:
        parts.append((gear.cap(), shirt, 0.1))
    preview.shade_hollows([m for m, _, _ in parts], rays=rays)
    specs = [(heads.specs(p), face, 0.14)] if p["specs"] else []
    return parts, specs


def portrait(i, size, kit, height=1.385, fov=15.6, yaw=17, hat=None):
    a, pose = np.radians(yaw), poses.standing()
    parts, specs = person(i, kit, hat)
    items = [item(poses.posed(m, pose), t, g) for m, t, g in parts]
    items += [item(poses.posed(m, pose), t, g, shadow=False) for m, t, g in specs]
    eye = (3 * np.sin(a), height + 0.08, 3 * np.cos(a))
    return preview.draw(items, eye, (0, height, 0), fov, size, preview.STUDIO, (0, 1.2, 0), 0.9)


def portraits():
    lofts.set_detail(lofts.MENU)
    for i in range(80):
        files.write_picture("ui", f"portrait_{i:02}", portrait(i, (256, 300), None), 255)


def large_portraits():
    """For the card that players share."""
    lofts.set_detail(lofts.MENU)
    for i in range(80):
        files.write_picture("ui", f"man_{i:02}", portrait(i, (560, 656), None), 255)


AVATARS = [
    (7, "#ffb31a"),
    (2, "#2f9bff"),
    (10, "#38c96a"),
    (16, "#a65cf5"),
    (23, "#ff6f5a"),
    (33, "#17b8b0"),
    (52, "#ff8a2f"),
    (66, "#5a6bf0"),
    (47, "#f0559a"),
]


def avatars():
    lofts.set_detail(lofts.MENU)
    for k, (i, colour) in enumerate(AVATARS):
        c, s = rgb(colour), Canvas(256, 256)
        s.oval(128, 131, 124).fill(BLACK, 0.25).oval(128, 126, 124).fill(dark(c, 0.30)).oval(128, 126, 117).grade(
            0, 10, 0, 240, (0, WHITE), (1, light(c, 0.55))
        )
        s.oval(128, 126, 106).inside().box(0, 0, 256, 256).glow(128, 100, 150, (0, light(c, 0.6)), (0.6, c), (1, dark(c, 0.7)))
        s.paste(portrait(i, (232, 232), (k * 4 + 1) % 9, 1.41, 14.5, 14), 12, 18, 232, 232).outside()
        files.write_picture("ui", f"avatar_{k}", s.image())


def stadium_items(i, time=None, tint=(0.95, 0.84, 0.84, 1), **other):
    """Everything that stands in a stadium, and the light there."""
    look = {**LOOKS[i], **other}
    time = time or look["time"]
    building, crowd, lamps = stands(look)
    preview.shade_hollows([building, *(c for c in crowd if c)], rays=24, size=512, least=0.45)
    half, z0, z1 = ground.pitch_size()
    strip, worn, sky = lofts.Shape(), lofts.Shape(), surroundings()
    ground.plate(strip, -half, z0, half, z1, 0.014)
    ground.plate(worn, -3.4, z0 - 3.2, 3.4, z1 + 3.2, 0.007)
    shipped = lambda name: files.read_picture("textures", name)
    soil = shipped("pitches/" + file_of(look["soil"]))
    items = [
        item(lawn_of(look), shipped("turf/" + file_of(look["name"])), 0),
        item(strip.mesh(), soil, 0),
        item(worn.mesh(), shipped("worn"), 0, mode="blend", tint=(*rgb(earth(look)), 1)),
        item(ground.rope(), None, 0.1, tint=(*rgb(look["rope"]), 1)),
        item(building, None, 0.05, shadow=False),
        item(sky[0], shipped(f"sky_{time}"), mode="unlit"),
        item(sky[1], shipped(f"back_{look['back']}"), 0, mode="cut", shadow=False),
    ]
    items += [item(c, shipped("crowd_1"), 0, tint=tint, shadow=False) for c in crowd if c]
    if look.get("apron"):
        items.append(item(apron(look), soil, 0))
    if lamps:
        items.append(item(lamps, None, mode="unlit"))
    for k in range(5):
        items.append(item(boards(k), shipped(f"boards_{k if k < 2 else k + 4}"), mode="unlit"))
    items += [item(spectators(k, look), shipped("spectators"), 0, mode="cut", shadow=False) for k in range(3)]
    stump = gear.stump()
    items += [item(poses.moved(stump, by=(x, 0, z)), None, 0.2) for z in (0.16, 13.4) for x in (-0.11, 0, 0.11)]
    return items, TIMES[time]


def arena(i):
    """A round picture of a stadium, from high outside: the near stands are only seen from within. Where these bear domes
    it's taken from above the ground, so that none hides it, and without the way between two stands."""
    domes = LOOKS[i]["arcs"][0][3] == "domes"
    items, light_ = stadium_items(i, arcs=[(0, 1, 2, "domes")]) if domes else stadium_items(i)
    eye, at = (vec(0, 92, 102), vec(0, 3, -9)) if domes else (vec(0, 92, 128), vec(0, 3, 2))
    view = preview.draw(items, eye, at, 52 if domes else 48, (640, 640), {**light_, "thickness": 0.0}, (0, 0, 6), 14)
    s = Canvas(700, 700)
    s.oval(350, 362, 338).fill(BLACK, 0.25).oval(350, 346, 338).fill(INK).oval(350, 346, 326).grade(
        0, 20, 0, 670, (0, rgb("#fff0a0")), (0.5, rgb("#ffc21f")), (1, rgb("#e0850c"))
    )
    s.oval(350, 346, 306).fill(INK).oval(350, 346, 300).inside()
    s.paste(view, 30, 26, 640, 640)
    s.box(0, 0, 700, 260).grade(0, 40, 0, 260, (0, (1, 1, 1, 0.22)), (1, (1, 1, 1, 0)))
    return s.outside().image()


def arenas():
    lofts.set_detail(lofts.MENU)
    for i in range(14):
        files.write_picture("ui", f"arena_{i}", arena(i), 255)


def hero(i, kit, size):
    """A batter after a six, on clear ground."""
    import sheets

    lofts.set_detail(lofts.PORTRAIT)
    pose, place = poses.lofting()
    parts = [p for p in sheets.dressed(i, kit, "batter")]
    parts = (
        parts[:2] + [(heads.hair(PEOPLE[i]["hair"], PEOPLE[i]["band"]).mesh(warp), parts[2][1], 0.2)] + parts[3:-1]
    )  # bare-headed, to show the face
    preview.shade_hollows([m for m, _, _ in parts], rays=64, size=512)
    items = [item(poses.posed(m, pose), t, g) for m, t, g in parts] + [item(poses.moved(gear.bat(gear.BATS["bat"]), *place), None, 0.3)]
    lofts.set_detail(lofts.MENU)
    return preview.draw(items, (-0.75, 0.72, 4.3), (0.10, 0.98, 0), 27, size, preview.STUDIO, (0, 0.8, 0), 1.4)


def vista(i, w=720, h=1280):
    """An arena as the backdrop of the player's first batter, and therefore a little out of focus."""
    items, light_ = stadium_items(i)
    view = preview.draw(items, vec(-2.4, 2.3, 31), vec(0.6, 7.4, -12), 54, (w, h), {**light_, "thickness": 0.0004}, (0, 0, 6), 14)
    s, dim = Canvas(w, h), LOOKS[i]["time"] == "night"
    s.paste(view.filter(ImageFilter.GaussianBlur(1.3)), 0, 0, w, h)
    x, y = w / 2, h * 0.60
    for k in range(18):  # rays behind the character
        t = k / 18 * 2 * np.pi
        s.poly([(x, y), (x + np.cos(t) * 1500, y + np.sin(t) * 1500), (x + np.cos(t + 0.17) * 1500, y + np.sin(t + 0.17) * 1500)]).glow(
            x, y, 860, (0, (1, 1, 1, 0.20 if dim else 0.34)), (0.5, (1, 1, 1, 0.07 if dim else 0.12)), (1, (1, 1, 1, 0))
        )
    s.box(0, 0, w, h).grade(0, 0, 0, h, (0, (*INK, 0.34)), (0.26, (*INK, 0.04)), (0.62, (*INK, 0)), (1, (*INK, 0.55)))
    return s.image().convert("RGB")


def vistas():
    lofts.set_detail(lofts.MENU)
    for i in range(14):
        files.write_picture("ui", f"vista_{i}", vista(i))


def background(w=1080, h=1920):
    """Behind menus: rays, and bats and balls that are barely seen."""
    s = Canvas(w, h)
    s.box(0, 0, w, h).glow(540, 560, 1500, (0, rgb("#3f86ff")), (0.30, rgb("#2a4fd0")), (0.62, rgb("#232f9c")), (1, rgb("#130f52")))
    for k in range(16):
        t = k / 16 * 2 * np.pi
        s.poly(
            [(540, 800), (540 + np.cos(t) * 2200, 800 + np.sin(t) * 2200), (540 + np.cos(t + 0.19) * 2200, 800 + np.sin(t + 0.19) * 2200)]
        ).fill(WHITE, 0.055)
    for row in range(11):
        for column in range(6):
            x, y = column * 200 + (row % 2) * 100 + 40, row * 180 + 60
            s.c.save()
            s.c.translate(x, y)
            if (row + column) % 2:
                s.oval(0, 0, 30).stroke(WHITE, 7, 0.07).path((-10, -26), (6, -8, 6, 8, -10, 26)).stroke(WHITE, 5, 0.07)
            else:
                s.c.rotate(0.7)
                s.round(-13, -16, 26, 66, 9).fill(WHITE, 0.07).round(-5, -52, 10, 34, 4).fill(WHITE, 0.07)
            s.c.restore()
    return s.image().convert("RGB")


def covers():
    files.write_picture("ui", "background", background(), 0)
