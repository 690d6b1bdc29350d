"""Posters of the sponsors on the boundary boards: one picture, one joke, readable in two seconds."""
import math
import subprocess

import files
from icons import _ball
from paint import BLACK, WHITE, Canvas, dark, light, rgb
from ui import INK

W, H = 1080, 1920
BEYOND = 240  # more of the ground, above and below: tall phones show it
LINE = 22  # outlines


def solid(s, path, colour, shade=0.8, width=LINE, span=(600, 1300)):
    """An outline, then the shape with light from above."""
    path()
    s.stroke(INK, width * 2)
    path()
    s.grade(0, span[0], 0, span[1], (0, light(colour, 0.28)), (0.5, colour), (1, dark(colour, shade)))


def cola(s):
    """A bottle whose neck turns the other way."""
    body = lambda: s.path(
        (390, 1370),
        (390, 1420, 690, 1420, 690, 1370),
        (690, 1040),
        (690, 960, 640, 940, 630, 860),
        (620, 760, 700, 740, 760, 660),
        (690, 600),
        (640, 680, 500, 700, 490, 860),
        (485, 940, 390, 960, 390, 1040),
        "close",
    )
    solid(s, body, rgb("#8b3a1c"))
    s.path((440, 1000), (430, 1100, 430, 1250, 440, 1340)).stroke(WHITE, 26, 0.5)
    s.round(372, 1090, 336, 170, 26).stroke(INK, 2 * LINE).round(372, 1090, 336, 170, 26).fill(WHITE)
    s.text("GOOGLY", 540, 1203, 82, rgb("#e5322d"), fit=290)
    s.c.save()
    s.c.translate(732, 625)
    s.c.rotate(0.7)
    s.round(-70, -50, 140, 66, 16).stroke(INK, 2 * LINE).round(-70, -50, 140, 66, 16).fill(rgb("#ffd23f"))
    s.c.restore()
    for x, y, r in ((850, 540, 26), (920, 470, 20)):
        s.oval(x, y, r).stroke(INK, 20).oval(x, y, r).fill(WHITE)


def car(s, x, y, colour, size=1.0):
    s.c.save()
    s.c.translate(x, y)
    s.c.scale(size, size)
    body = lambda: s.path(
        (-370, 60),
        (-370, -60, -330, -80, -230, -90),
        (-170, -220, -120, -230, 0, -230),
        (120, -230, 170, -200, 230, -90),
        (330, -80, 370, -60, 370, 60),
        "close",
    )
    solid(s, body, colour, span=(-230, 60))
    s.path((-180, -95), (-135, -185, -110, -190, -20, -190), (-20, -95), "close").fill(rgb("#cfeaff"))
    s.path((20, -95), (20, -190), (110, -190, 135, -170, 180, -95), "close").fill(rgb("#cfeaff"))
    for wx in (-215, 215):
        s.oval(wx, 66, 84).fill(INK).oval(wx, 66, 40).fill(rgb("#dfe8f5"))
    s.oval(345, -20, 24).fill(rgb("#fff2a0"))
    s.c.restore()


def motors(s):
    """So long has it stood there that birds live on its roof."""
    s.oval(540, 1330, 470, 60).fill(rgb("#1d7a3a"))
    car(s, 540, 1200, rgb("#e5322d"), 1.15)
    s.path((430, 925), (440, 985, 640, 985, 650, 925), "close").stroke(INK, 40).path(
        (430, 925), (440, 985, 640, 985, 650, 925), "close"
    ).fill(rgb("#a8762c"))
    for k in range(5):
        s.path((440 + k * 45, 930), (480 + k * 40, 970)).stroke(rgb("#6e4716"), 10)
    for x, c in ((490, "#ffd23f"), (590, "#ffd23f")):
        s.oval(x, 890, 46).stroke(INK, 36).oval(x, 890, 46).fill(rgb(c)).oval(x + 14, 880, 8).fill(INK)
        s.poly([(x + 42, 884), (x + 84, 896), (x + 42, 908)]).fill(rgb("#ff7a1f"))


def duck(s, x, y, size, colour):
    s.c.save()
    s.c.translate(x, y)
    s.c.scale(size, size)
    body = lambda: s.path(
        (-250, 20),
        (-270, -60, -220, -60, -170, -20),
        (-100, -60, 0, -70, 60, -50),
        (0, -110, 10, -270, 140, -270),
        (270, -270, 280, -130, 220, -60),
        (270, 20, 240, 170, 60, 180),
        (-120, 190, -230, 130, -250, 20),
        "close",
    )
    solid(s, body, colour, span=(-270, 180))
    s.path((-120, 50), (-60, 130, 80, 130, 100, 30)).stroke(dark(colour, 0.72), 18)
    beak = lambda: s.path((236, -190), (300, -200, 340, -170, 350, -150), (320, -120, 270, -120, 236, -130), "close")
    beak()
    s.stroke(INK, 30)
    beak()
    s.fill(rgb("#ff7a1f"))
    s.oval(170, -185, 26).fill(INK).oval(178, -193, 9).fill(WHITE)
    s.c.restore()


def tea(s):
    """Out for a duck? So is the duck."""
    solid(s, lambda: s.path((250, 950), (250, 1330, 390, 1370, 540, 1370), (690, 1370, 830, 1330, 830, 950), "close"), WHITE, 0.86)
    s.path((830, 1010), (980, 990, 980, 1230, 800, 1220)).stroke(INK, 92).path((830, 1010), (980, 990, 980, 1230, 800, 1220)).stroke(
        WHITE, 48
    )
    s.oval(540, 950, 290, 74).stroke(INK, 44).oval(540, 950, 290, 74).fill(rgb("#b8642a"))
    duck(s, 520, 890, 0.72, rgb("#ffd23f"))
    s.oval(540, 1400, 400, 46).stroke(INK, 40).oval(540, 1400, 400, 46).fill(rgb("#e6eefb"))


def bank(s):
    """The pig that stops every ball."""
    s.path((40, 1360), (1040, 1360)).stroke(WHITE, 40)
    body = lambda: s.oval(520, 1120, 330, 230, -0.12)
    for x in (330, 430, 620, 720):
        s.round(x - 44, 1230, 88, 150, 36).stroke(INK, 44).round(x - 44, 1230, 88, 150, 36).fill(rgb("#e8709a"))
    solid(s, body, rgb("#ff9dbf"))
    s.poly([(680, 900), (790, 860), (780, 980)]).stroke(INK, 44).poly([(680, 900), (790, 860), (780, 980)]).fill(rgb("#e8709a"))
    s.oval(835, 1120, 74, 92).stroke(INK, 44).oval(835, 1120, 74, 92).fill(rgb("#ffc3d8"))
    for y in (1095, 1150):
        s.oval(842, y, 15, 19).fill(INK)
    s.oval(730, 1030, 24).fill(INK).oval(738, 1022, 8).fill(WHITE)
    s.round(440, 894, 150, 26, 12).fill(INK)
    _ball(s, 960, 1280, 74, INK)
    s.path((1010, 1180), (1050, 1140)).stroke(WHITE, 16).path((1030, 1250), (1075, 1240)).stroke(WHITE, 16)


def cafe(s):
    """Its chair has had a leg break."""
    wood = rgb("#c9822b")
    for a, b in (((330, 1140), (300, 1390)), ((700, 1120), (745, 1380))):
        s.path(a, b).stroke(INK, 84).path(a, b).stroke(wood, 42)
    s.path((470, 1150), (440, 1230)).stroke(INK, 84).path((470, 1150), (440, 1230)).stroke(wood, 42)
    s.path((520, 1330), (610, 1392)).stroke(INK, 84).path((520, 1330), (610, 1392)).stroke(wood, 42)
    solid(s, lambda: s.poly([(280, 1080), (730, 1060), (790, 1140), (300, 1170)]), wood)
    solid(s, lambda: s.round(280, 640, 90, 470, 40), wood)
    solid(s, lambda: s.round(600, 620, 90, 470, 40), wood)
    for y in (690, 800, 910):
        solid(s, lambda y=y: s.round(310, y, 340, 66, 26), light(wood, 0.2))
    s.round(590, 1235, 190, 62, 20).stroke(INK, 30).round(590, 1235, 190, 62, 20).fill(WHITE)
    s.text("OUCH", 685, 1284, 50, rgb("#e5322d"))


def covers(s):
    """A car under the covers: rain stopped play."""
    s.c.save()
    car(s, 540, 1240, rgb("#12b5c9"), 1.2)
    s.c.restore()
    sheet = lambda: s.path(
        (90, 1250),
        (130, 1080, 250, 1080, 330, 940),
        (420, 880, 660, 880, 750, 940),
        (830, 1080, 950, 1080, 990, 1250),
        (930, 1210),
        (860, 1262),
        (780, 1205),
        (700, 1262),
        (620, 1205),
        (540, 1262),
        (460, 1205),
        (380, 1262),
        (300, 1205),
        (220, 1262),
        (150, 1210),
        "close",
    )
    solid(s, sheet, WHITE, 0.82)
    s.path((330, 960), (300, 1080, 280, 1120, 240, 1180)).stroke(rgb("#c5d4ea"), 14)
    s.path((750, 960), (780, 1080, 800, 1120, 840, 1180)).stroke(rgb("#c5d4ea"), 14)
    for k in range(16):
        x, y = 90 + (k * 197) % 920, 560 + (k * 131) % 300
        s.path((x, y), (x - 26, y + 64)).stroke(rgb("#bfe6ff"), 12)


def sweep(s):
    """The sweep, with a broom."""
    s.c.save()
    s.c.translate(560, 1000)
    s.c.rotate(0.75)
    s.round(-26, -520, 52, 640, 24).stroke(INK, 44).round(-26, -520, 52, 640, 24).fill(rgb("#c9822b"))
    solid(s, lambda: s.path((-70, 100), (70, 100), (150, 400), (-150, 400), "close"), rgb("#ffcf57"), span=(100, 400))
    for k in range(-2, 3):
        s.path((k * 24, 130), (k * 56, 392)).stroke(rgb("#b5761a"), 10)
    s.round(-84, 84, 168, 56, 20).stroke(INK, 40).round(-84, 84, 168, 56, 20).fill(rgb("#e5322d"))
    s.c.restore()
    _ball(s, 180, 820, 84, INK)
    for k in range(3):
        s.path((250 + k * 30, 880 + k * 34), (330 + k * 30, 960 + k * 34)).stroke(WHITE, 16, 0.8)


def golden(s):
    """First ball, every bath."""
    duck(s, 500, 1010, 1.2, rgb("#ffc61a"))
    s.oval(540, 1300, 520, 130).fill(WHITE)
    for k in range(13):
        x = 60 + k * 80
        s.oval(x, 1240 + 26 * math.sin(k * 2.1), 74 + 14 * (k % 3)).fill(WHITE)
    for x, y, r in ((190, 760, 40), (880, 640, 56), (800, 800, 28), (280, 620, 26)):
        s.oval(x, y, r).fill(WHITE, 0.55).oval(x - r * 0.3, y - r * 0.3, r * 0.28).fill(WHITE)


def silly(s):
    """The broken glasses of a spectator who stood too close."""
    for x in (310, 770):
        s.oval(x, 1010, 210).stroke(INK, 92).oval(x, 1010, 210).stroke(rgb("#ffd23f"), 48).oval(x, 1010, 180).fill(rgb("#d9f2ff"))
    s.path((500, 960), (520, 900, 560, 900, 580, 960)).stroke(INK, 84).path((500, 960), (520, 900, 560, 900, 580, 960)).stroke(
        rgb("#ffd23f"), 42
    )
    _ball(s, 770, 1010, 112, INK)
    for k in range(9):
        a = k * 0.7 + 0.2
        s.path(
            (770 + math.cos(a) * 118, 1010 + math.sin(a) * 118), (770 + math.cos(a + 0.16) * 176, 1010 + math.sin(a + 0.16) * 176)
        ).stroke(INK, 9)
    s.oval(310, 1010, 74).fill(rgb("#3f7b3a")).oval(330, 1010, 40).fill(INK).oval(345, 994, 14).fill(WHITE)


def hop(s):
    """Half frog, half shoe."""
    green = rgb("#46b84a")
    s.path((250, 1330), (120, 1200, 180, 1000, 330, 1060)).stroke(INK, 124).path((250, 1330), (120, 1200, 180, 1000, 330, 1060)).stroke(
        green, 80
    )
    shoe = lambda: s.path(
        (250, 1330), (240, 1180, 260, 1020, 420, 1000), (520, 1000, 560, 1100, 680, 1140), (860, 1180, 930, 1220, 930, 1330), "close"
    )
    solid(s, shoe, green)
    s.round(230, 1318, 720, 72, 32).stroke(INK, 44).round(230, 1318, 720, 72, 32).fill(WHITE)
    for k in range(3):
        s.path((500 + k * 66, 1072 + k * 30), (560 + k * 66, 1020 + k * 34)).stroke(WHITE, 22)
    for x in (330, 470):
        s.oval(x, 960, 78).stroke(INK, 44).oval(x, 960, 78).fill(green).oval(x, 950, 52).fill(WHITE).oval(x + 12, 950, 24).fill(INK)
    s.path((640, 1240), (740, 1290, 850, 1280, 905, 1240)).stroke(INK, 18)


POSTERS = [  # firm, its colours, picture, joke
    ("GOOGLY COLA", "#ff5a36", "#a3140f", cola, ("IT GOES DOWN", "THE OTHER WAY")),
    ("MID-ON MOTORS", "#58c9ff", "#1668d8", motors, ("PARKED AT MID-ON", "SINCE 1998")),
    ("PAVILION TEA", "#ffc65a", "#d9671c", tea, ("OUT FOR A DUCK?", "STAY FOR TEA")),
    ("BOUNDARY BANK", "#43d07f", "#0b7a4b", bank, ("WE SAVE FOUR.", "EVERY TIME.")),
    ("LEG BREAK CAFE", "#b98cff", "#5326b0", cafe, ("GREAT COFFEE.", "SORRY ABOUT THE CHAIRS.")),
    ("COVER DRIVE CARS", "#7f9bd8", "#24376f", covers, ("IT'S RAINING.", "IT STAYS IN.")),
    ("SWEEP & CO", "#ffe066", "#f08a12", sweep, ("HITS FOUR.", "CLEANS UP AFTER.")),
    ("GOLDEN DUCK", "#6fe0f0", "#1384b8", golden, ("OUT FIRST BALL.", "IN EVERY BATH.")),
    ("SILLY POINT", "#ff9fc0", "#c22a6a", silly, ("GLASSES FOR THOSE", "WHO STAND TOO CLOSE")),
    ("LONG HOP", "#c9ec5a", "#4c9a1a", hop, ("HALF SHOE.", "HALF FROG. NO REFUNDS.")),
]


def poster(firm, top, low, picture, joke):
    s = Canvas(W, H + 2 * BEYOND, 2 / 3)
    s.c.translate(0, BEYOND)
    top, low = rgb(top), rgb(low)
    s.box(0, -BEYOND, W, H + 2 * BEYOND).grade(0, 0, 0, H, (0, top), (1, low))
    for k in range(12):  # rays behind the picture
        a, b = k * math.pi / 6, k * math.pi / 6 + 0.24
        s.poly(
            [(540, 1040), (540 + math.cos(a) * 1500, 1040 + math.sin(a) * 1500), (540 + math.cos(b) * 1500, 1040 + math.sin(b) * 1500)]
        ).fill(WHITE, 0.10)
    s.oval(540, 1410, 430, 52).fill(BLACK, 0.22)
    picture(s)
    s.text(firm, 540, 372, 168, WHITE, outline=INK, width=18, drop=12, fit=900)
    for k, line in enumerate(joke):
        s.text(line, 540, 1610 + k * 130, 112, rgb("#ffe14d") if k else WHITE, outline=INK, width=13, drop=9, fit=960)
    return s.image().convert("RGB")


def strip(firm, top, low, _, joke, w=2048, h=128):
    """The same joke on a boundary board."""
    s = Canvas(w, h)
    s.box(0, 0, w, h).fill(rgb(top)).box(0, 0, w * 0.36, h).fill(rgb(low))
    s.poly([(w * 0.36, 0), (w * 0.39, 0), (w * 0.36, h)]).fill(rgb(low))
    s.text(firm, w * 0.18, h * 0.74, h * 0.7, WHITE, fit=w * 0.32)
    for k, line in enumerate(joke):
        s.text(line, w * (0.53 + 0.31 * k), h * 0.72, h * 0.6, INK, fit=w * 0.28)
    s.box(0, 0, w, 7).fill(WHITE, 0.8).box(0, h - 7, w, 7).fill(BLACK, 0.25)
    return s.image().convert("RGB")


def moving(frames=16, w=280, h=216):
    """Beside a match's result: the bottle sways, and its light goes round."""
    firm, top, low, picture, _ = POSTERS[0]
    pictures = []
    for frame in range(frames):
        part = frame / frames
        s = Canvas(w, h)
        s.box(0, 0, w, h).grade(0, 0, 0, h, (0, rgb(top)), (1, rgb(low)))
        for k in range(12):
            a, b = (k + part) * math.pi / 6, (k + part) * math.pi / 6 + 0.24
            s.poly([(140, 130), (140 + math.cos(a) * 300, 130 + math.sin(a) * 300), (140 + math.cos(b) * 300, 130 + math.sin(b) * 300)])
            s.fill(WHITE, 0.14)
        s.c.save()
        s.c.translate(w / 2, h + 14)
        s.c.rotate(0.16 * math.sin(part * 2 * math.pi))
        s.c.scale(0.168, 0.168)
        s.c.translate(-540, -1400)
        picture(s)
        s.c.restore()
        s.text(firm, w / 2, 46, 40, WHITE, outline=INK, width=6, drop=3, fit=w - 30)
        pictures.append(s.image().convert("RGB"))
    colors = pictures[0].quantize(64)
    pictures = [each.quantize(palette=colors, dither=0) for each in pictures]
    target = files.path("assets", "result_advert.gif")
    pictures[0].save(target, save_all=True, append_images=pictures[1:], duration=100, loop=0, disposal=1)
    subprocess.run(["gifsicle", "--batch", "-O3", "--lossy=30", target], check=True)


def write():
    moving()
    for k, each in enumerate(POSTERS):
        files.write_picture("ui", f"poster_{k}", poster(*each))
    for k, firm in enumerate((0, 1, 2, 3, 6, 7)):
        files.write_picture("textures", f"board_advert_{k}", strip(*POSTERS[firm]), 32)
