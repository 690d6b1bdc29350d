"""The 21 jerseys: one texture each, laid out as body.py says. A jersey is a row of this table."""
from paint import BLACK, WHITE, Canvas, dark, light, mix, rgb, star
import body

# Colours follow the table by which stands and emblems are tinted. Nine clubs, ten countries, two gifts.
#         base       accent     trim       pattern      emblem   trousers
JERSEYS = [("#ffe100", "#1b2a6b", "#ff8a1f", "wings", "star", None),
           ("#2440b0", "#0b1a55", "#ffc629", "panels", "shield", None),
           ("#ea4340", "#7a1020", "#ffd23f", "chevrons", "flame", None),
           ("#7740b8", "#2f1560", "#ffcf3a", "sash", "crown", None),
           ("#4499e3", "#143a7a", "#ffffff", "hoops", "wave", None),
           ("#4364c4", "#e5322d", "#ffffff", "halves", "shield", None),
           ("#f570a3", "#3b2a86", "#ffffff", "wings", "bolt", None),
           ("#f54245", "#1a1a22", "#ffffff", "stripes", "star", None),
           ("#fc5900", "#141a30", "#ffd23f", "rays", "flame", None),
           ("#42a8e8", "#ff7a1f", "#ffffff", "panels", "wheel", "#1e5fb4"),
           ("#056b4c", "#e0212d", "#ffffff", "sun", "tiger", None),
           ("#0a9bff", "#d8212d", "#101820", "chevrons", "peak", None),
           ("#123a68", "#ffb81c", "#3fa0e8", "wings", "lion", None),
           ("#ff7a60", "#0b6b3a", "#ffd23f", "sash", "flower", "#0b6b3a"),
           ("#d4d4d4", "#15171c", "#15171c", "fern", "fern", "#15171c"),
           ("#ebd603", "#0a6b3c", "#0a6b3c", "hoops", "star", None),
           ("#852938", "#ffcc33", "#ffcc33", "panels", "palm", None),
           ("#4f9e3c", "#0a4a24", "#f5f9d8", "halves", "moon", None),
           ("#5cb5eb", "#d8212d", "#0b2a5c", "rays", "rose", "#0b2a5c"),
           ("#e60f1a", "#ffffff", "#0f7a3c", "snow", "tree", None),
           ("#23603b", "#ffc83a", "#ffffff", "stripes", "crown", None)]
NUMBERS = [7, 10, 18, 45, 33, 3, 99, 23, 12, 1, 75, 19, 28, 17, 22, 8, 333 % 100, 56, 66, 25, 50]


def texture(i):
    base, accent, trim, pattern, emblem, legs = JERSEYS[i]
    b, a, t = rgb(base), rgb(accent), rgb(trim)
    p = rgb(legs) if legs else b
    s = Canvas(1, 1, 512)
    s.box(0, 0, 1, 1).fill(b)
    # Torso: once round the body; the back's middle lies at .25, the chest's at .75.
    h = body.TORSO[1]
    s.box(0, 0, 1, h).inside()
    PATTERNS[pattern](s, h, b, a, t)
    s.box(0, 0, 1, .075 * h).fill(a).box(0, .075 * h, 1, .014 * h).fill(t).box(0, .95 * h, 1, .05 * h).fill(a)
    s.box(.7475, .09 * h, .005, .17 * h).fill(dark(b, .7), .8)
    for k in range(3):
        s.oval(.75, (.125 + .055 * k) * h, .007).fill(t)
    plate = readable(b, a, t)
    _emblem(s, emblem, .835, .30 * h, .036, a, t)
    number = str(NUMBERS[i])
    s.text(number, .25, .70 * h, .21, plate[0], outline=plate[1], width=.009, fit=.24)
    s.text(number, .75, .62 * h, .085, plate[0], outline=plate[1], width=.006)
    s.outside()
    for side in "LR":
        u0, v1, u1, v0 = body.SLEEVE[side]
        s.box(u0, v0 - .01, .5, v1 - v0 + .02).fill(b)
        if pattern in ("stripes", "halves", "panels"):
            s.box(u0, v0 - .01, .5, .06).fill(a)
        s.box(u0, v1 - .045, .5, .06).fill(a).box(u0, v1 - .055, .5, .012).fill(t)
        u0, v1, u1, v0 = body.TROUSERS[side]
        s.box(u0, v0 - .01, .5, v1 - v0 + .02).fill(p)
        x = .5 if side == "L" else .75  # the outer side of each leg
        stripe = a if p == b else b
        for x in ((u0, u1) if side == "L" else ((u0 + u1) / 2,)):
            s.box(x - .024, v0 - .01, .048, v1 - v0 + .02).inside().box(u0, 0, .5, 1).fill(stripe).outside()
            s.box(x - .008, v0 - .01, .016, v1 - v0 + .02).inside().box(u0, 0, .5, 1).fill(t).outside()
    colours = dict(white=WHITE, base=b, accent=a, trim=t, dark=dark(b, .72), trousers=p, light=light(mix(b, a, .15), .35), deep=dark(a, .8))
    for k, name in enumerate(body.PATCHES):
        s.box(k / len(body.PATCHES), .945, 1 / len(body.PATCHES) + .002, .06).fill(colours[name])
    return s.image().convert("RGB")


def readable(b, a, t):
    """Colours of the number: fill and outline, whichever stand out on the shirt."""
    bright = lambda c: .3 * c[0] + .59 * c[1] + .11 * c[2]
    fill = max((WHITE, t, a), key=lambda c: abs(bright(c) - bright(b)) + (.12 if c == t else 0))
    return fill, dark(a, .75) if abs(bright(dark(a, .75)) - bright(fill)) > .3 else (WHITE if bright(fill) < .5 else BLACK)


# ---- patterns: each for chest (middle at .75) and back (.25) ------------------------------------------------------

def _wings(s, h, b, a, t):
    for f in (.25, .75):
        for k in (1, -1):
            x = f + k * .25
            s.path((x, .12 * h), (x - k * .05, .4 * h, x - k * .16, .65 * h, x - k * .06, h), (x + k * .01, h), (x + k * .01, .12 * h), "close").fill(a)
            s.path((x, .12 * h), (x - k * .05, .4 * h, x - k * .16, .65 * h, x - k * .06, h)).stroke(t, .010)


def _panels(s, h, b, a, t):
    for x in (0, .5, 1):
        s.box(x - .075, 0, .15, h).fill(a)
        for k in (1, -1):
            s.box(x + k * .083 - .005, 0, .010, h).fill(t)


def _hoops(s, h, b, a, t):
    s.box(0, .40 * h, 1, .16 * h).fill(a).box(0, .375 * h, 1, .022 * h).fill(t).box(0, .563 * h, 1, .022 * h).fill(t)


def _sash(s, h, b, a, t):
    for f, k in ((.75, 1), (.25, -1)):
        line = lambda y, w: s.poly([(f - k * .25, y * h), (f + k * .25, (y + .62) * h), (f + k * .25, (y + .62 + w) * h), (f - k * .25, (y + w) * h)])
        line(.14, .27).fill(a)
        line(.11, .03).fill(t)
        line(.41, .03).fill(t)


def _chevrons(s, h, b, a, t):
    for k in range(6):
        for f in (.25, .75):
            y = (.52 + k * .095) * h
            s.poly([(f - .25, y - .10 * h), (f, y), (f + .25, y - .10 * h), (f + .25, y - .05 * h), (f, y + .05 * h), (f - .25, y - .05 * h)]).fill(a, .25 + .13 * k)


def _stripes(s, h, b, a, t):
    for k in range(14):
        s.box((k + .5) / 14 - .014, 0, .028, h).fill(a)


def _halves(s, h, b, a, t):
    s.box(.25, 0, .5, h).fill(a).box(.244, 0, .012, h).fill(t).box(.744, 0, .012, h).fill(t)


def _rays(s, h, b, a, t):
    import math
    for f in (.25, .75):
        s.box(f - .25, 0, .5, h).inside()
        for k in range(9):
            x = math.pi * (k + .25) / 9
            s.poly([(f, 1.05 * h)] + [(f - math.cos(x + d) * .9, 1.05 * h - math.sin(x + d) * .9) for d in (0, .17)]).fill(a, .75)
        s.outside()


def _sun(s, h, b, a, t):
    for f in (.25, .75):
        s.oval(f, .62 * h, .13).fill(a)


def _fern(s, h, b, a, t):
    for x in (0, .5, 1):
        for k in range(9):
            for d in (1, -1):
                s.c.save()
                s.c.translate(x, (.98 - k * .085) * h)
                s.c.rotate(d * .6)
                s.oval(0, -.045, .011, .050).fill(a)
                s.c.restore()


def _snow(s, h, b, a, t):
    for k in range(40):
        s.oval((k * .381) % 1, (.12 + (k * .618) % 1 * .65) * h, .006 + .003 * (k % 3)).fill(WHITE, .9)
    s.box(0, .80 * h, 1, .20 * h).fill(WHITE).box(0, .80 * h, 1, .03 * h).fill(t)


PATTERNS = {f.__name__[1:]: f for f in (_wings, _panels, _hoops, _sash, _chevrons, _stripes, _halves, _rays, _sun, _fern, _snow)}


def _emblem(s, kind, x, y, r, a, t):
    s.path((x - r, y - r), (x + r, y - r), (x + r, y + r * .4), (x + r, y + r, x, y + r * 1.5, x, y + r * 1.5), (x, y + r * 1.5, x - r, y + r, x - r, y + r * .4), "close").fill(t)
    s.c.save()
    s.c.translate(x, y + r * .1)
    s.c.scale(r * .78, r * .78)
    sign(s, kind, a)
    s.c.restore()


def sign(s, kind, c):
    """A team's sign within -1 .. 1, in one colour."""
    if kind == "star":
        s.poly(star(0, 0, 1)).fill(c)
    elif kind == "shield":
        s.path((-.8, -.8), (.8, -.8), (.8, .2), (.8, .7, 0, 1, 0, 1), (0, 1, -.8, .7, -.8, .2), "close").fill(c)
    elif kind == "flame":
        s.path((0, -1), (.2, -.4, .8, -.2, .7, .4), (.6, 1, -.6, 1, -.7, .4), (-.8, 0, -.4, 0, -.35, -.4), (-.2, -.2, 0, -.5, 0, -1), "close").fill(c)
    elif kind == "crown":
        s.poly([(-.9, .7), (-.9, -.5), (-.4, .1), (0, -.8), (.4, .1), (.9, -.5), (.9, .7)]).fill(c)
    elif kind == "wave":
        for k in range(3):
            y = -.6 + k * .6
            s.path((-.9, y), (-.5, y - .5, -.3, y + .4, 0, y), (.3, y - .4, .5, y + .5, .9, y)).stroke(c, .26)
    elif kind == "bolt":
        s.poly([(.2, -1), (-.6, .15), (-.05, .15), (-.25, 1), (.6, -.25), (.05, -.25)]).fill(c)
    elif kind in ("wheel", "sun", "flower"):
        s.poly(star(0, 0, 1, 12 if kind == "wheel" else 8, .55)).fill(c)
    elif kind == "peak":
        s.poly([(-1, .7), (-.35, -.5), (0, 0), (.35, -.9), (1, .7)]).fill(c)
    elif kind in ("tiger", "lion"):
        s.poly(star(0, 0, 1, 9, .72)).fill(c)
    elif kind == "fern":
        for k in range(5):
            for d in (1, -1):
                s.oval(d * .32, .6 - k * .36, .36 - k * .04, .13, d * -.6).fill(c)
    elif kind == "palm":
        s.path((0, 1), (-.1, .3, 0, 0, 0, -.2)).stroke(c, .2)
        for k in range(5):
            s.oval(0, 0, .01)
            s.c.new_path()
            s.c.save()
            s.c.translate(0, -.3)
            s.c.rotate(-1.5 + k * .75)
            s.oval(0, -.45, .15, .5).fill(c)
            s.c.restore()
    elif kind == "moon":
        s.path((.3, -.9), (-.5, -.9, -.9, -.4, -.9, 0), (-.9, .5, -.4, .9, .3, .9), (-.2, .5, -.3, -.5, .3, -.9), "close").fill(c)
        s.poly(star(.45, 0, .38)).fill(c)
    elif kind == "rose":
        for k in range(5):
            s.c.save()
            s.c.rotate(k * 1.2566)
            s.oval(0, -.5, .42).fill(c)
            s.c.restore()
    elif kind == "tree":
        for k in range(3):
            s.poly([(0, -1 + k * .45), (.4 + k * .2, -.1 + k * .45), (-.4 - k * .2, -.1 + k * .45)]).fill(c)
