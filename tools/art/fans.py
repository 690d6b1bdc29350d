"""The spectators: the game's own characters in their clubs' shirts, as pictures. In the stands they are part of a larger
picture; those who stand up are separate (crowd.py)."""
import functools
import random

import numpy as np
from PIL import Image

import body
import files
import gear
import heads
import jerseys
import lofts
import pictures
import poses
import preview
from crowd import FANS, FANS_ABREAST, MEN
from maths import TAU, Y, euler, turn, vec
from paint import Canvas, light, rgb
from people import PEOPLE, SKINS, build
from skeleton import warp
from stadium_looks import R, TIERS
from stands import CROWD_ROUND, ROW_HEIGHT, STEP

BRIGHT = [None, 0, 2, 4, None, 6, 8, 0, 13, None, 18, 17, 6, 14]  # shirts that can take a team's colour
TROUSERS = ["#3f5284", "#6a5443", "#37667a", "#5a5a78"]
# The first sixteen are also seen on their feet.
WATCH = [15, 17, 30, 3, 28, 23, 10, 69, 0, 1, 4, 5, 7, 8, 9, 12, 14, 18, 25, 27]
WATCH += [31, 32, 33, 35, 37, 39, 40, 42, 43, 47, 48, 50, 53, 57, 60, 63, 67, 70, 73, 76]
# The stadium's own light comes over it once more.
PHOTO = dict(
    sun=(-0.25, 0.5, 0.8), sunlight=(0.90, 0.84, 0.76), sky=(1.0, 1.02, 1.08), ground=(0.84, 0.80, 0.78), haze=(0, 0, 0), thickness=0.0
)


def cheering(lean, wide=0.19, high=0.36):
    """Both arms up."""
    p = poses.Pose()
    p.turns = {"Spine2": euler(x=-4, z=3 * lean), "Head": euler(x=-8, z=4 * lean)}
    p.work()
    for side, s in (("L", 1), ("R", -1)):
        p.reach(side, "leg", vec(0.13 * s, 0.085, 0), vec(0.2 * s, 0, 1), None, 0)
        hand = poses.hand(side, vec(0.12 * s, 1, 0.1), vec(-1 * s, 0.1, 0.2))
        p.reach(
            side, "arm", p.placed[f"Shoulder_JNT_IK_{side}"][1] + vec(wide * s, high + 0.05 * lean * s, 0.08), vec(1 * s, -0.2, -0.3), hand
        )
        p.curl(side, 12, 10, 5)
    return p


@functools.cache
def _figure(k, up, pose=None, sits=False):
    """Spectator number k, ready to be drawn. Cheering ones open their mouth wide."""
    i, kit = WATCH[k], BRIGHT[k % len(BRIGHT)]
    p = PEOPLE[i]
    cap = k > 5 and k % 2 == 1 and p["hair"] not in ("turban", "scarf", "topknot", "afro")  # those before show their hair in the menu
    skin, face = rgb(SKINS[p["tone"]]), heads.texture({**p, "mouth": "roar"} if up else p)
    shirt, hands = jerseys.texture(kit, with_number=False, trousers=TROUSERS[k % 4]), body.hands()
    hands.c[:, :3] = skin
    parts = [
        (body.body(body.BUILDS[build(i)], skin), shirt),
        (heads.head(p), face),
        (heads.hair(p["hair"], p["band"], hat=cap).mesh(warp), face),
        (hands, None),
        (body.shoes(body.SHOES[k % 10]), None),
    ]
    if cap:
        parts.append((gear.cap(), shirt))
    preview.shade_hollows([m for m, _ in parts], rays=24, least=0.6)
    pose = pose or (cheering((-1, 0.4, 1)[k % 3], *((0.27, 0.14) if sits else ())) if up else poses.standing())
    return [preview.item(poses.posed(m, pose), t, 0) for m, t in parts]


@functools.cache
def photo(k, up, low, high, size):
    """The part between two heights, in metres, from the front."""
    middle, far = (low + high) / 2, 12
    fov = np.degrees(2 * np.arctan((high - low) / 2 / far))
    return preview.draw(_figure(k, up, sits=low > 0), (0, middle + 0.3, far), (0, middle, 0), fov, size, PHOTO, (0, 0.9, 0), 1.3)


def vivid(image):
    """From afar a crowd is the mean of its colours, which would be brown."""
    a = np.asarray(image.convert("RGBA"), float) / 255
    c, grey = a[..., :3], a[..., :3] @ (0.3, 0.59, 0.11)
    a[..., :3] = np.clip(grey[..., None] + (c - grey[..., None]) * 1.35, 0, 1) ** 0.66 * (0.9, 1, 1)
    return Image.fromarray((a * 255).astype(np.uint8), "RGBA")


def crowd(frame, full=True, w=2048, h=1024, rows=7, places=26):
    """Two frames: sitting, and many on their feet."""
    s, q = Canvas(w, h), random.Random(7)
    seat = (0.34, 0.42, 0.74)
    s.box(0, 0, w, h).fill(STEP)
    rh, pw = h / rows, w / places
    low, high, wide, larger = 0.84, 1.80, 1.3, 1.05  # as large as those on their feet
    metre = rh / ROW_HEIGHT * larger
    size = round(metre * wide), round(metre * (high - low))
    narrow = w / (TAU * (R + TIERS[0][0][0]) / CROWD_ROUND) * larger * wide
    for r in range(rows):  # no figure reaches into the next row: each row has its own step
        y = r * rh
        s.box(0, y + rh * 0.93, w, rh * 0.07).fill(light(STEP, 0.25))
        for i in range(places):
            who, jitter, here, arms, bob = (
                q.randrange(len(WATCH)),
                q.uniform(-0.1, 0.1),
                q.random() < 0.95,
                q.random(),
                q.uniform(-0.05, 0.05),
            )
            x = (i + 0.5 + jitter + (r % 2) * 0.5) * pw
            for at in {x, x - w} if x > w - pw else {x, x + w} if x < pw else {x}:
                s.round(at - pw * 0.38, y + rh * 0.40, pw * 0.76, rh * 0.53, pw * 0.14).fill(seat)
                if here and full:
                    up = arms < (0.20 if frame == 0 else 0.62)
                    s.paste(vivid(photo(who, up, low, high, size)), at - narrow / 2, y + rh * (1 + 0.3 * bob) - size[1], narrow, size[1])
    return s.image()


def on_their_feet(w=128, h=256):
    """Two rows: standing, arms up."""
    s = Canvas(w * MEN, h * 2)
    for up in (0, 1):
        for i in range(MEN):
            s.paste(photo(i, bool(up), -0.02, 2.08, (w, h)), i * w, up * h, w, h)
    return s.image()


def from_near(w=192, h=384):
    """The spectators beside whom a six comes down."""
    s = Canvas(w * FANS_ABREAST, h * FANS // FANS_ABREAST)
    for i in range(FANS):
        s.paste(photo(i, True, -0.02, 2.08, (w, h)), i % FANS_ABREAST * w, i // FANS_ABREAST * h, w, h)
    return s.image()


def _at_detail(level):
    lofts.set_detail(level)
    _figure.cache_clear()
    photo.cache_clear()


def textures():
    _at_detail(lofts.MENU)
    for name, image, colours in (
        ("crowd_1", crowd(0), 160),
        ("crowd_2", crowd(1), 160),
        ("seats", crowd(0, full=False).resize((1024, 512)), 32),
        ("spectators", on_their_feet(), 0),
        ("fans", from_near(), 0),
    ):
        files.write_picture("textures", name, image, colours)


# ---- in the menu -------------------------------------------------------------------------------------------------


def friends():
    """Three waving characters, down to the knees, for the room below a short list."""
    items = []
    for k, x, z, yaw in ((3, -0.78, -0.1, 10), (0, 0, 0.1, 0), (5, 0.78, -0.1, -10)):
        items += [{**part, "mesh": poses.moved(part["mesh"], turn(Y, yaw), (x, 0, z))} for part in _figure(k, True)]
    return preview.draw(items, (0, 1.5, 9), (0, 1.28, 0), 9.2, (960, 560), preview.STUDIO, (0, 0.9, 0), 1.8)


def _waving_over(edge):
    """One hand up, the other one on an edge in front."""
    p = poses.Pose()
    p.turns = {"Spine2": euler(x=2, z=4), "Head": euler(x=-6, z=-6)}
    p.work()
    up = p.placed["Shoulder_JNT_IK_R"][1] + vec(-0.24, 0.36, 0.1)
    p.reach("R", "arm", up, vec(-1, -0.3, -0.2), poses.hand("R", vec(-0.25, 1, 0.1), vec(1, 0.2, 0.2)))
    p.reach("L", "arm", edge, vec(0.35, -1, -0.6), poses.hand("L", vec(-0.1, -0.75, 0.65), vec(-1, 0, 0.1)))
    p.curl("R", 12, 10, 5)
    p.curl("L", 25, 25, 10)
    return p


def behind_calendar():
    """A happy character behind the calendar."""
    s, size, high = Canvas(760, 900), 760, -125
    items = _figure(1, True, _waving_over(vec(0.26, 1.16, 0.22)))
    man, hands = (
        preview.draw(i, (0, 1.5, 9), (0, 1.42, 0), 7.2, (size, size), preview.STUDIO, (0, 0.9, 0), 1.3) for i in (items, items[3:4])
    )
    s.paste(man, 0, high, size, size).paste(files.read_picture("ui", "nav_events"), 125, 385, 510, 510)
    s.paste(hands.crop((size // 2, 0, size, size)), size / 2, high, size / 2, size)  # one hand lies on its edge
    return s.image()


def big_hit():
    """The character on the super over's screen."""
    man = pictures.hero(27, 2, (1800, 1800))
    man = man.crop(man.getbbox())
    return man.resize((round(man.width * 800 / man.height), 800), Image.LANCZOS)


def menu():
    _at_detail(lofts.PORTRAIT)
    files.write_picture("ui", "friends_wave", friends())
    files.write_picture("ui", "behind_calendar", behind_calendar())
    files.write_picture("ui", "big_hit", big_hit())
