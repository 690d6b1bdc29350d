"""Icons, flags, emblems and the arrows of the deliveries. Drawn on a square of side 1, with a thick outline in the dark of
their own colour, so that they are clear at 72 pixels."""
import math

import files
from jerseys import JERSEYS, sign
from paint import BLACK, WHITE, Canvas, dark, light, mix, rgb, star
from ui import INK, burst

GOLD_INK = rgb("#7a3b00")
GOLD = [(0, rgb("#fff3a6")), (.35, rgb("#ffd23c")), (1, rgb("#ff9f12"))]


def square(n=256, room=0.):
    """`room`: what stays free all round."""
    s = Canvas(1, 1, n)
    s.c.translate(room, room)
    s.c.scale(1 - 2 * room, 1 - 2 * room)
    return s


def solid(s, path, ink, *shades, width=.075, span=(0, 0, 0, 1)):
    """Outline first, then the shape in a gradient over it. `path` lays it down each time."""
    path()
    s.stroke(ink, width)
    path()
    s.grade(*span, *shades)
    return s


def bat_and_ball(s, x, y, size, wood, shade, turn=.62, ball=True):
    for dy, c in ((.05, shade), (0, wood)):
        s.c.save()
        s.c.translate(x, y + dy * size)
        s.c.scale(size, size)
        s.c.rotate(turn)
        s.round(-.07, -.88, .14, .60, .06).fill(c).round(-.21, -.36, .42, 1.20, .17).fill(c)
        s.c.restore()
        if ball:
            s.oval(x - .50 * size, y + (.45 + dy) * size, .20 * size).fill(c)


def coin(face="both"):
    s, x, y, r = square(), .5, .47, .41
    s.oval(x, y + .055, r + .020).fill(GOLD_INK).oval(x, y + .05, r).grade(x - r, 0, x + r, 0, (0, rgb("#b45f06")), (.35, rgb("#f2a51a")), (.6, rgb("#d9820f")), (1, rgb("#9c4f04")))
    s.oval(x, y, r + .020).fill(GOLD_INK).oval(x, y, r).grade(x - r * .6, y - r, x + r * .6, y + r, *GOLD)
    s.oval(x, y, r * .80).grade(x, y - r, x, y + r, (0, rgb("#d98006")), (1, rgb("#ffc93a"))).oval(x, y + .008, r * .765).grade(x - r * .5, y - r, x + r * .5, y + r, (0, rgb("#ffb81f")), (1, rgb("#ff9d0a")))
    wood, shade = rgb("#fff0a0"), rgb("#b55f00")
    if face == "ball":
        for dy, c in ((.016, shade), (0, wood)):
            s.oval(x, y + dy, r * .50).fill(c)
        s.path((x - r * .36, y - r * .34), (x - r * .02, y - r * .14, x - r * .02, y + r * .14, x - r * .36, y + r * .34)).stroke(shade, .018)
        s.path((x + r * .36, y - r * .34), (x + r * .02, y - r * .14, x + r * .02, y + r * .14, x + r * .36, y + r * .34)).stroke(shade, .018)
    else:
        bat_and_ball(s, x, y, r * .66, wood, shade, ball=face == "both")
    s.oval(x, y, r).inside()
    s.poly([(x - r * .55, y - r), (x - r * .15, y - r), (x - r * .95, y + r * .6), (x - r * 1.2, y + r * .3)]).fill(WHITE, .30)
    return s.poly([(x - r * .02, y - r), (x + r * .10, y - r), (x - r * .74, y + r * .95), (x - r * .84, y + r * .8)]).fill(WHITE, .25).outside()


def gem(colour="#19c37d"):
    s, b = square(), rgb(colour)
    a = [(.28, .13), (.72, .13), (.93, .38), (.5, .90), (.07, .38)]
    s.poly(a).stroke(dark(b, .28), .075).poly(a).fill(b)
    for points, c in (([(.28, .13), (.5, .13), (.34, .38)], light(b, .65)), ([(.5, .13), (.72, .13), (.66, .38)], light(b, .35)), ([(.5, .13), (.66, .38), (.34, .38)], light(b, .50)),
                      ([(.28, .13), (.34, .38), (.07, .38)], light(b, .30)), ([(.72, .13), (.93, .38), (.66, .38)], dark(b, .85)), ([(.07, .38), (.34, .38), (.5, .90)], dark(b, .92)),
                      ([(.34, .38), (.66, .38), (.5, .90)], light(b, .18)), ([(.66, .38), (.93, .38), (.5, .90)], dark(b, .62))):
        s.poly(points).fill(c)
    s.poly([(.31, .16), (.46, .16), (.35, .33), (.17, .345)]).fill(WHITE, .35)
    for x, y, r in ((.80, .20, .085), (.22, .60, .05)):
        s.poly(star(x, y, r, 4, .22)).fill(WHITE, .95)
    return s


def trophy():
    s, ink = square(), GOLD_INK
    g = [(0, rgb("#c97a0a")), (.18, rgb("#ffe680")), (.34, rgb("#ffc21f")), (.62, rgb("#ff9f0f")), (.80, rgb("#ffd75a")), (1, rgb("#b86405"))]
    cup = lambda: s.path((.25, .10), (.75, .10), (.75, .42, .66, .56, .55, .60), (.55, .70), (.45, .70), (.45, .60), (.34, .56, .25, .42, .25, .10), "close")
    for k in (1, -1):
        x = .5 + k * .24
        for c, w in ((ink, .095), (rgb("#ffb31a"), .052), (rgb("#ffe58a"), .016)):
            s.path((x, .17), (x + k * .21, .13, x + k * .20, .40, x - k * .05, .46)).stroke(c, w)
    solid(s, cup, ink, *g, width=.045, span=(.25, 0, .75, 0))
    solid(s, lambda: s.round(.215, .065, .57, .085, .04), ink, *g, width=.045, span=(.2, 0, .8, 0))
    s.round(.24, .078, .52, .024, .012).fill(WHITE, .55)
    solid(s, lambda: s.round(.36, .68, .28, .075, .03), ink, *g, width=.045, span=(.36, 0, .64, 0))
    solid(s, lambda: s.round(.27, .75, .46, .17, .035), ink, (0, rgb("#4a6bd8")), (1, rgb("#22368f")), width=.045, span=(0, .75, 0, .92))
    s.round(.38, .815, .24, .06, .015).fill(rgb("#ffd75a"))
    return s.poly(star(.5, .347, .125)).fill(rgb("#b86405")).poly(star(.5, .33, .12)).fill(rgb("#fff3b0"))


def tick():
    s = square()
    path = lambda: s.path((.16, .54), (.40, .77), (.85, .25))
    return path().stroke(rgb("#0b4a18"), .28) and path().stroke(rgb("#43d648"), .17) and s.path((.17, .52), (.40, .74), (.84, .23)).stroke(rgb("#b6f7a8"), .05)


def back():
    s = square()
    arrow = [(.12, .5), (.50, .14), (.50, .34), (.88, .34), (.88, .66), (.50, .66), (.50, .86)]
    return s.poly(arrow).stroke(INK, .12).poly(arrow).grade(0, .1, 0, .9, (0, WHITE), (1, rgb("#cfe0ff")))


def loader():
    s = square()
    for k in range(10):
        a = k / 10 * 2 * math.pi
        s.oval(.5 + math.cos(a) * .36, .5 + math.sin(a) * .36, .030 + .045 * k / 9).fill(WHITE, .25 + .75 * k / 9)
    return s


def searching():
    s = square()
    s.path((.62, .62), (.86, .86)).stroke(INK, .22).path((.64, .64), (.86, .86)).stroke(rgb("#ffa51f"), .12)
    s.oval(.42, .42, .33).fill(INK).oval(.42, .42, .28).fill(WHITE).oval(.42, .42, .215).glow(.42, .42, .22, (0, rgb("#c8ecff")), (1, rgb("#58b4f5")))
    return s.path((.28, .38), (.31, .30, .36, .27, .42, .26)).stroke(WHITE, .05, .9)


def crown():
    s = square()
    shape = [(.10, .30), (.31, .50), (.5, .16), (.69, .50), (.90, .30), (.82, .80), (.18, .80)]
    solid(s, lambda: s.poly(shape), GOLD_INK, *GOLD, width=.11, span=(0, .16, 0, .85))
    s.box(.18, .68, .64, .09).fill(rgb("#e8850c"))
    for x, y, c in ((.10, .28, "#ff5a5a"), (.5, .14, "#4aa8ff"), (.90, .28, "#ff5a5a")):
        s.oval(x, y, .078).fill(GOLD_INK).oval(x, y, .050).fill(rgb(c))
    return s


def _disc(colour):
    b, s = rgb(colour), square()
    s.oval(.5, .52, .47).fill(dark(b, .30)).oval(.5, .49, .43).fill(dark(b, .62)).oval(.5, .475, .43, .42).grade(0, .05, 0, .9, (0, light(b, .38)), (.5, b), (1, dark(b, .85)))
    return s, dark(b, .30)


def _bat(s, x, y, size, turn, ink=None):
    s.c.save()
    s.c.translate(x, y)
    s.c.rotate(turn)
    s.c.scale(size, size)
    blade, grip = lambda: s.round(-.17, -.30, .34, 1.12, .13), lambda: s.round(-.065, -.92, .13, .68, .05)
    if ink:
        grip().stroke(ink, .16)
        blade().stroke(ink, .16)
    grip().fill(rgb("#2f6ff0"))
    for k in range(4):
        s.box(-.065, -.82 + k * .14, .13, .05).fill(rgb("#1a3f9c"))
    blade().grade(-.17, 0, .17, 0, (0, rgb("#fbe3a8")), (.5, rgb("#f3cd84")), (1, rgb("#d9a55a")))
    s.box(-.17, -.05, .34, .20).fill(rgb("#ef4034"))
    s.c.restore()


def _ball(s, x, y, r, ink):
    s.oval(x, y, r * 1.16).fill(ink).oval(x, y, r).glow(x, y, r * 1.1, (0, rgb("#ff8a7a")), (.45, rgb("#e02a2a")), (1, rgb("#9c0f1c")), inner=(x - r * .35, y - r * .4))
    for k in (-.10, .10):
        s.path((x + k * r - r * .30, y - r * .90), (x + k * r + r * .16, y - r * .3, x + k * r + r * .16, y + r * .3, x + k * r - r * .30, y + r * .90)).stroke(rgb("#fff1dc"), r * .07)


def bat():
    s = square(512)
    _bat(s, .5, .5, .46, .62, dark(rgb("#6b3d10"), .7))
    return s


def ball():
    s = square(512)
    _ball(s, .5, .5, .38, rgb("#4a0610"))
    return s


def role(k):
    s, ink = _disc(("#2f7bff", "#ef4444", "#18a558", "#a04af0")[k])
    if k == 0:
        _bat(s, .5, .49, .33, .62, ink)
    elif k == 1:
        _ball(s, .56, .44, .22, ink)
        for i in range(3):
            s.path((.20 + i * .035, .66 + i * .055), (.33 + i * .03, .53 + i * .055)).stroke(WHITE, .042, .9)
    elif k == 2:  # a keeper's glove
        glove = lambda: s.path((.33, .78), (.30, .55), (.20, .52, .16, .40, .24, .37), (.31, .36, .33, .42, .35, .45), (.34, .24), (.36, .16, .46, .16, .47, .24), (.50, .16, .60, .17, .60, .25),
                               (.64, .20, .73, .22, .72, .31), (.71, .55), (.70, .68, .66, .72, .64, .78), "close")
        glove().stroke(ink, .075)
        glove().grade(0, .2, 0, .8, (0, rgb("#ffe9a8")), (1, rgb("#f5b73a")))
        s.round(.31, .73, .35, .10, .03).fill(ink).round(.335, .75, .30, .06, .02).fill(WHITE)
        for x in (.47, .60):
            s.path((x, .27), (x, .46)).stroke(rgb("#c98a1a"), .018)
    else:
        _bat(s, .43, .50, .31, .45, ink)
        _ball(s, .68, .62, .135, ink)
    return s


def versus():
    s = Canvas(360, 260)
    s.poly([(196, 2), (110, 140), (170, 132), (150, 258), (262, 104), (196, 112), (246, 2)]).fill(rgb("#ffc21f")).poly([(196, 2), (110, 140), (170, 132), (150, 258), (262, 104), (196, 112), (246, 2)]).stroke(GOLD_INK, 8)
    for x, t, a, b in ((104, "V", "#bfe3ff", "#2f8cff"), (262, "S", "#ffc7bf", "#f0402f")):
        s.text(t, x, 192, 190, outline=INK, width=14, drop=9)
        s.text(t, x, 192, 190, outline=WHITE, width=5, shades=[(0, rgb(a)), (1, rgb(b))])
    return s


def power(kind):
    s, ink = _disc("#ffa51f" if kind == "super_shot" else "#12b5c9")
    if kind == "super_shot":
        flame = lambda: s.path((.30, .80), (.08, .52, .30, .40, .30, .20), (.42, .26, .46, .36, .46, .42), (.52, .34, .56, .24, .52, .12), (.74, .22, .90, .52, .70, .80), "close")
        flame().stroke(ink, .06)
        flame().grade(0, .12, 0, .8, (0, rgb("#ff5a2f")), (1, rgb("#ffd23f")))
        _bat(s, .50, .56, .24, .62, ink)
    else:
        s.path((.16, .26), (.30, .30, .42, .50, .50, .70), (.56, .52, .68, .42, .84, .40)).stroke(ink, .13)
        s.path((.16, .26), (.30, .30, .42, .50, .50, .70), (.56, .52, .68, .42, .84, .40)).stroke(WHITE, .06)
        s.oval(.50, .74, .20, .07).stroke(rgb("#ffe14d"), .035)
        _ball(s, .80, .36, .10, ink)
    return s


# ---- deliveries by type, as the bowler sees the ball go away from him -------------------------------------------------


def arrow(row):
    kind, movement = row["name"], int(row["movement"])
    side = 1 if movement > 0 else -1
    strong = 1.25 if abs(movement) == 2 else 1.
    colour = rgb({"Fast": "#ff5a3c", "Slower": "#8fe06a", "Medium": "#5fc0ff", "Straight": "#5fc0ff"}.get(kind, "#ffc21f" if "Spin" in kind else "#ff7ad0" if "Wrong" in kind else "#c58aff" if "Reverse" in kind else "#5fe0d0"))
    s = square(128, .08)
    tip, lean = (.5, .14), 0.
    if movement == 0:
        line = lambda: s.path((.5, .92), (.5, .30))
        if kind == "Slower":
            line = lambda: s.path((.5, .92), (.34, .80, .66, .68, .5, .56), (.40, .48, .56, .40, .5, .32))
    elif "Spin" in kind or "Wrong" in kind:  # straight to the bounce, then off at an angle
        x = .5 + side * .25 * strong
        line, tip, lean = lambda: s.path((.5 - side * .10, .92), (.5 - side * .10, .52), (.5 + side * .13 * strong, .28)), (x - side * .02, .17), side * .75 * strong
    elif "Reverse" in kind:  # away first, then late the other way
        line, tip, lean = lambda: s.path((.5, .92), (.5 - side * .34, .74, .5 - side * .30, .46, .5 + side * .10, .30)), (.5 + side * .22, .19), side * .9
    else:
        line, tip, lean = lambda: s.path((.5 - side * .14, .92), (.5 - side * .20 * strong, .62, .5 - side * .14, .44, .5 + side * .10 * strong, .28)), (.5 + side * .20 * strong, .15), side * .62 * strong
    head = []
    for a, r in ((0, .16), (2.25, .19), (-2.25, .19)):
        head.append((tip[0] + math.sin(lean + a) * r, tip[1] + .08 - math.cos(lean + a) * r))
    for c, w in ((dark(colour, .28), .26), (colour, .14)):
        line()
        s.stroke(c, w)
        s.poly(head).stroke(c, w * .55).poly(head).fill(c)
    if kind == "Fast":
        for x in (.22, .78):
            s.path((x, .84), (x, .52)).stroke(WHITE, .045)
    if "Spin" in kind or "Wrong" in kind:
        s.oval(.5 - side * .10, .52, .085).fill(dark(colour, .28)).oval(.5 - side * .10, .52, .05).fill(WHITE)
    return s


# ---- flags ------------------------------------------------------------------------------------------------------

def _union(s, x, y, w, h):
    s.box(x, y, w, h).inside()
    s.box(x, y, w, h).fill(rgb("#1b2f7a"))
    for c, k in ((WHITE, .22), (rgb("#d0142c"), .08)):
        for a, b in (((x, y), (x + w, y + h)), ((x + w, y), (x, y + h))):
            s.path(a, b).stroke(c, h * k)
    for c, k in ((WHITE, .34), (rgb("#d0142c"), .20)):
        s.box(x, y + h / 2 - h * k / 2, w, h * k).fill(c).box(x + w / 2 - h * k / 2, y, h * k, h).fill(c)
    s.outside()


def flag(code):
    w, h = 192, 132
    s = Canvas(w, h)
    s.round(0, 0, w, h, 22).fill(dark(INK, .8))
    s.round(6, 6, w - 12, h - 12, 17).inside()
    s.c.translate(6, 6)
    w, h = w - 12, h - 12
    fill = lambda c, x=0, y=0, ww=w, hh=h: s.box(x, y, ww, hh).fill(rgb(c))
    if code == "IN":
        fill("#ff9a33"), fill("#ffffff", 0, h / 3), fill("#138a2e", 0, h * 2 / 3)
        s.oval(w / 2, h / 2, h * .135).stroke(rgb("#14207a"), 4)
        for k in range(12):
            a = k * math.pi / 6
            s.path((w / 2, h / 2), (w / 2 + math.cos(a) * h * .12, h / 2 + math.sin(a) * h * .12)).stroke(rgb("#14207a"), 1.6)
    elif code == "PK":
        fill("#0a5a2c"), fill("#ffffff", 0, 0, w * .25)
        s.oval(w * .61, h * .5, h * .30).fill(WHITE).oval(w * .65, h * .44, h * .26).fill(rgb("#0a5a2c")).poly(star(w * .72, h * .33, h * .12)).fill(WHITE)
    elif code == "BD":
        fill("#0a6b4c")
        s.oval(w * .45, h / 2, h * .31).fill(rgb("#f0303c"))
    elif code == "EN":
        fill("#ffffff"), fill("#d3142a", 0, h * .39, w, h * .22), fill("#d3142a", w / 2 - h * .11, 0, h * .22)
    elif code in ("AU", "NZ"):
        fill("#10247a")
        _union(s, 0, 0, w * .5, h * .5)
        if code == "AU":
            s.poly(star(w * .25, h * .75, h * .15, 7, .5)).fill(WHITE)
        for x, y, r in ((.75, .18, .09), (.64, .44, .09), (.86, .38, .09), (.75, .80, .10)):
            s.poly(star(w * x, h * y, h * r * 1.15, 5 if code == "NZ" else 7, .5)).fill(WHITE)
            if code == "NZ":
                s.poly(star(w * x, h * y, h * r * .82)).fill(rgb("#d8142c"))
    elif code == "LK":
        fill("#ffc02e")
        s.round(w * .05, h * .08, w * .13, h * .84, 3).fill(rgb("#0a6b4f")).round(w * .19, h * .08, w * .13, h * .84, 3).fill(rgb("#ef7a1a")).round(w * .37, h * .08, w * .58, h * .84, 3).fill(rgb("#8a1a34"))
        s.c.save()  # a golden lion, as far as one can be seen at this size
        s.c.translate(w * .66, h * .52)
        s.c.scale(h * .30, h * .30)
        gold = rgb("#ffc02e")
        s.round(-.62, -.22, 1.05, .48, .2).fill(gold).oval(-.62, -.36, .34).fill(gold)
        for x in (-.50, -.14, .28):
            s.round(x, .10, .17, .68, .06).fill(gold)
        s.path((.42, -.05), (.95, -.10, .80, -.70, .55, -.72)).stroke(gold, .13).path((-.88, .12), (-.98, -.95)).stroke(gold, .09)
        s.c.restore()
    elif code == "ZA":
        fill("#e23a2c"), fill("#15308f", 0, h / 2)
        y = lambda c, k: (s.path((-20, -h * .18), (w * .42, h / 2), (w * 1.1, h / 2)).stroke(c, k), s.path((-20, h * 1.18), (w * .42, h / 2), (w * 1.1, h / 2)).stroke(c, k))
        y(WHITE, h * .36)
        s.poly([(0, h * .10), (w * .31, h / 2), (0, h * .90)]).fill(rgb("#ffb81c"))
        y(rgb("#0a7a4c"), h * .21)
        s.poly([(0, h * .24), (w * .20, h / 2), (0, h * .76)]).fill(BLACK)
    else:  # WI
        fill("#7a1a34"), fill("#f5b81c", 0, h * .78), fill("#2a9a4c", 0, h * .86)
        s.oval(w / 2, h * .46, h * .26).fill(rgb("#ffc83a"))
        s.path((w * .50, h * .80), (w * .47, h * .6, w * .50, h * .45, w * .53, h * .32)).stroke(rgb("#4a2410"), 7)
        for k in range(6):
            a = -2.9 + k * .52
            s.path((w * .53, h * .32), (w * .53 + math.cos(a) * 16, h * .32 + math.sin(a) * 16 - 5, w * .53 + math.cos(a) * 28, h * .32 + math.sin(a) * 20, w * .53 + math.cos(a) * 34, h * .32 + math.sin(a) * 18 + 12)).stroke(rgb("#1f7a3c"), 7)
    s.box(0, 0, w, h * .5).grade(0, 0, 0, h * .5, (0, (1, 1, 1, .28)), (1, (1, 1, 1, 0)))
    s.outside()
    return s


def emblem(k):
    kinds = ["star", "shield", "flame", "crown", "wave", "bolt", "peak", "flower", "moon", "palm"]
    pairs = [("#ffe800", "#ff4db3"), ("#0061a8", "#ffb300"), ("#ff4d00", "#e6b300"), ("#ffb300", "#e6331a"), ("#990000", "#1a66b3"), ("#b83d69", "#1c3b91"), ("#330066", "#cc9919"),
             ("#eb3638", "#cccccc"), ("#00de7a", "#330066"), ("#e60033", "#330066")]
    a, b = (rgb(c) for c in pairs[k])
    s = square()
    shape = lambda g: s.path((.5, .03 + g), (.66, .12 + g * .6, .80, .12 + g, .92 - g, .11 + g), (.96 - g, .55, .82 - g * .5, .82, .5, .97 - g), (.18 + g * .5, .82, .04 + g, .55, .08 + g, .11 + g), (.20, .12 + g, .34, .12 + g * .6, .5, .03 + g), "close")
    shape(0).fill(dark(a, .28))
    shape(.035).fill(light(b, .1))
    shape(.075).grade(0, .05, 0, .95, (0, light(a, .30)), (.5, a), (1, dark(a, .78)))
    s.c.save()
    s.c.translate(.5, .48)
    for dy, c in ((.06, dark(a, .45)), (0, WHITE if .3 * a[0] + .59 * a[1] + .11 * a[2] < .72 else dark(b, .55))):
        s.c.save()
        s.c.translate(0, dy * .35)
        s.c.scale(.25, .25)
        sign(s, kinds[k], c)
        s.c.restore()
    s.c.restore()
    return s


def badge(k):
    """What a level's number stands on; six of them, ever richer."""
    a = rgb(["#8fb4d9", "#c98a52", "#b9c6d8", "#ffc629", "#38d0c0", "#b86bff"][k])
    s = square(room=.07)
    if k > 2:
        for x in (-1, 1):
            for j in range(3):
                s.c.save()
                s.c.translate(.5 + x * .30, .55 + j * .05)
                s.c.rotate(x * (1.0 + j * .38))
                s.oval(0, -.16, .07, .20).fill(dark(a, .35)).oval(0, -.16, .045, .17).fill(light(a, .35))
                s.c.restore()
    points, inner = (6, .88) if k < 2 else (8, .86) if k < 4 else (10, .84)
    s.poly(star(.5, .5, .44, points, inner)).fill(dark(a, .30)).poly(star(.5, .49, .385, points, inner)).grade(0, .1, 0, .9, (0, light(a, .5)), (.5, a), (1, dark(a, .75)))
    return s.poly(star(.5, .49, .29, points, inner)).fill(dark(a, .55)).poly(star(.5, .50, .275, points, inner)).grade(0, .2, 0, .8, (0, dark(a, .80)), (1, a))


def figure(kind):
    """The profile's figures: streak, best score, runs, wickets."""
    s, ink = _disc(dict(win_streak="#ff7a1f", high_score="#ffc21f", total_runs="#2f7bff", total_wickets="#ef4444")[kind])
    if kind == "win_streak":
        flame = lambda: s.path((.34, .78), (.10, .50, .34, .42, .36, .18), (.52, .28, .52, .40, .54, .46), (.60, .40, .62, .34, .62, .28), (.86, .50, .78, .72, .62, .80), "close")
        flame().stroke(ink, .07)
        flame().grade(0, .2, 0, .8, (0, rgb("#ffe14d")), (1, WHITE))
    elif kind == "high_score":
        s.poly(star(.5, .48, .33)).stroke(ink, .08).poly(star(.5, .48, .33)).fill(WHITE)
    elif kind == "total_runs":
        _bat(s, .5, .49, .33, .62, ink)
    else:
        for x in (.34, .5, .66):
            s.round(x - .05, .26, .10, .52, .03).stroke(ink, .05).round(x - .05, .26, .10, .52, .03).fill(rgb("#ffdf90"))
        for x in (.42, .58):
            s.round(x - .085, .20, .17, .055, .02).stroke(ink, .03).round(x - .085, .20, .17, .055, .02).fill(WHITE)
    return s


PLAIN = {
    "coin": coin, "gem": gem, "trophy": trophy, "tick": tick, "back": back, "loader": loader, "searching": searching, "crown": crown, "bat": bat, "ball": ball,
    "coin_bat": lambda: coin("bat"), "coin_ball": lambda: coin("ball"), "vs": versus, "power_super_shot": lambda: power("super_shot"), "power_bounce": lambda: power("bounce"),
    **{f"role_{k}": (lambda k=k: role(k)) for k in range(4)},
    **{f"emblem_{k}": (lambda k=k: emblem(k)) for k in range(10)},
    **{f"xp_badge_{k}": (lambda k=k: badge(k)) for k in range(6)},
    **{kind: (lambda k=kind: figure(k)) for kind in ("win_streak", "high_score", "total_runs", "total_wickets")},
    **{f"flag_{code}": (lambda c=code: flag(c)) for code in ("IN", "PK", "BD", "EN", "AU", "LK", "NZ", "WI", "ZA")},
}


def arrows():
    return {f"arrow_{row['type']}": arrow(row) for row in files.read_table("delivery_types")}


def write():
    for name, image in {**{name: make() for name, make in PLAIN.items()}, **arrows()}.items():
        files.write_picture("ui", name, image.image())
