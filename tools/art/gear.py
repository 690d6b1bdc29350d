"""What a cricketer wears and holds beside the kit: pads, gloves, cap, helmet, bat, ball, stumps."""
import numpy as np
from body import PALM, arm_skin, detail_is_high, hand, hand_skin, joint, leg_skin, mirror, patch
from lofts import Shape, egg, loft, rigid, sheet, tube
from maths import TAU, X, Y, Z, smooth, turn, unit, vec
from measures import M
from paint import dark, rgb
from skeleton import ARM, GAME_SCALE, warp
import skull

WHITE = (.95, .96, .98)


def pads():
    s = Shape()
    for side in "LR":
        hip, knee, ankle = (joint(n, side) for n in ("Hip", "Knee", "Ankle"))
        s.on(leg_skin(side))

        def roll(ys, widths, spot="white", colour=WHITE, z=.016, deep=.004, swell=None):
            ys = np.array(ys)
            x = np.interp(ys, [ankle[1], knee[1], hip[1]], [ankle[0], knee[0], hip[0]])
            w = np.array(widths)
            s.paint(patch(spot), colour)
            loft(s, np.stack([x, ys, np.full(len(ys), z)], 1), X, Z, w, w + deep, 16 if detail_is_high() else 8, 2.3, swell=swell, crisp=True)
        if detail_is_high():
            ribs = lambda angle, k: 1 + .055 * np.abs(np.sin(angle * 4)) * (np.sin(angle) > -.01) * (1 < k < 6)
            roll([.088, .092, .13, .20, .28, .335, .352, .356], [.05, .080, .083, .085, .088, .090, .088, .05], swell=ribs)
            for y in (.165, .285):
                roll([y - .014, y - .012, y + .012, y + .014], [.07, .0955, .0965, .07], "accent", (1, 1, 1), z=.0165, deep=.0045)
            roll([.350, .356, .385, .415, .421], [.05, .097, .101, .097, .05], deep=.010)
            roll([.417, .423, .452, .480, .486], [.05, .097, .101, .096, .05], deep=.010)
            roll([.480, .486, .53, .575, .582], [.05, .093, .097, .096, .06], z=.018)
            roll([.527, .529, .551, .553], [.07, .1005, .1015, .07], "accent", (1, 1, 1), z=.0185)
        else:
            roll([.088, .20, .350], [.081, .086, .090])
            roll([.20, .202, .235, .237], [.08, .093, .094, .08], "accent", (1, 1, 1), z=.0165)
            roll([.348, .386, .420], [.085, .102, .085], deep=.010)
            roll([.416, .452, .486], [.085, .102, .085], deep=.010)
            roll([.484, .578, .582], [.093, .097, .06], z=.018)
    return s.mesh(warp)


def gloves(keeper=False):
    s = Shape()
    for side in "LR":
        d, palm = ARM * mirror(side), PALM * mirror(side)
        wrist = joint("Wrist", side)
        s.paint(patch("white" if not keeper else "light"), WHITE if not keeper else (1, 1, 1))
        hand(s, side, 1.32 if keeper else 1.2, tips=1.25)
        s.on(hand_skin(side), "hand" + side).paint(patch("accent"))
        if detail_is_high():  # a padded roll over the back of each finger
            for z in (.038, .013, -.013, -.037):
                root = wrist + d * .075 + Z * z * 1.2 - palm * .022
                tube(s, [root, root + d * .022, root + d * .045], [.012, .0155, .012], 6)
        s.on(arm_skin(side))
        k = 1.2 if keeper else 1.
        loft(s, wrist + np.outer([-.068, -.064, -.024, .004], d), unit(np.cross(d, Z)), Z, np.array([.03, .052, .048, .044]) * k,
             np.array([.03, .054, .051, .05]) * k, 10 if detail_is_high() else 7, crisp=True)
    return s.mesh(warp)


def visor(s, r0, r1, y, reach, droop, half_angle, colour_below, steps=12):
    """Curved brim: from the front of the cap outwards."""
    steps = steps if detail_is_high() else 6
    a = np.radians(np.linspace(-half_angle, half_angle, steps + 1))
    rows = []
    for k in np.linspace(0, 1, 4 if detail_is_high() else 2):
        out = reach * np.maximum(np.cos(a * 90 / half_angle * .97), 0)**.6 * k
        rows.append(np.stack([np.sin(a) * (r0 + out * .35), y - droop * k - .030 * np.sin(a)**2 * (.4 + .6 * k), np.cos(a) * r1 + out], 1))
    top = np.array(rows)
    under = top - Y * .009
    s_colour = s.colour
    sheet(s, top[:, ::-1], both=False)
    s.colour = colour_below
    sheet(s, under, both=False)
    sheet(s, np.stack([top[-1], under[-1]])[:, ::-1], both=False)
    s.colour = s_colour


def cap():
    s = Shape().on(rigid("Head"), "head").paint(patch("base"))
    t = np.linspace(.66, 1, 9)
    v, g = skull.outline(t), .018
    c = np.stack([0 * t, skull.height(t) + g * smooth(.66, 1, t) + .012 * smooth(.7, .9, t), v[:, 2]], 1)
    r0, r1 = v[:, 0] + g, v[:, 1] + g
    loft(s, c, X, Z, r0, r1, 18, 2.15)
    egg(s.paint(patch("trim")), c[-1] + Y * .002, (.016, .010, .016), 8, 4)
    loft(s.paint(patch("accent")), [c[0] - Y * .006, c[0] - Y * .005, c[0] + Y * .010, c[0] + Y * .012], X, Z,
         [r0[0] - .01, r0[0] + .004, r0[0] + .004, r0[0] - .01], [r1[0] - .01, r1[0] + .004, r1[0] + .004, r1[0] - .01], 18 if detail_is_high() else 12, 2.15, crisp=True)
    visor(s.paint(patch("base")), r0[0], r1[0] - .004, c[0, 1] + .004, .092, .014, 64, (.62, .62, .66))
    return s.mesh(warp)


def helmet():
    s = Shape().on(rigid("Head"), "head").paint(patch("base"))
    t = np.linspace(.20, 1, 14)
    v, g = skull.outline(t), .031 if detail_is_high() else .036
    c = np.stack([0 * t, skull.height(t) + g * smooth(.5, 1, t), v[:, 2] - .004], 1)
    r0, r1 = v[:, 0] + g, v[:, 1] + g
    r0[-1], r1[-1] = .03, .03
    loft(s, c, X, Z, r0, r1, 20 if detail_is_high() else 11, 2.15, caps="b", crisp=detail_is_high())
    shell = s.parts[-1][0]                     # open the face: what lies in front is pulled up to the brow
    front = smooth(.02, .38, shell[:, 2] / .18)
    shell[:, 1] += front * np.maximum(0, 1.600 - shell[:, 1])
    visor(s.paint(patch("dark")), r0[7] + .004, r1[7] - .004, 1.610, .080, .024, 66, (.7, .7, .74))
    egg(s.paint(patch("trim")), (0, 1.665, .178), (.026, .026, .010), 8, 5)  # badge
    s.paint(patch("white"), (.78, .81, .87))
    wires = (1.452, 1.412, 1.372) if detail_is_high() else (1.452, 1.385)
    for k, y in enumerate(wires):
        a = np.radians(np.linspace(-88, 88, 11 if detail_is_high() else 7))
        r = .186 - .010 * k
        tube(s, np.stack([np.sin(a) * (r - .006), y - .012 * np.cos(a), np.cos(a) * (r + .022) - .008], 1), .0055, 5 if detail_is_high() else 3, caps="")
    for x in (-1, 1):
        tube(s, [(x * .176, 1.56, .045), (x * .182, 1.47, .050), (x * .170, 1.37, .05)], .0065, 4, caps="")
    if detail_is_high():
        for x in (-.052, .052):
            tube(s, [(x, 1.445, .192), (x, 1.40, .186), (x, 1.358, .176)], .005, 5, caps="")
    return s.mesh(warp)


BATS = {"bat": dict(wood="#f3d391", grip="#1a40c0", band="#f0402f")}


def bat(look):
    """Origin at the top of the handle, the blade downwards, its face along +z."""
    wood, grip, band = (rgb(look[k]) for k in ("wood", "grip", "band"))
    s = Shape().paint(colour=grip)
    tube(s, [(0, 0, 0), (0, -.01, 0), (0, -.15, 0), (0, -.29, 0)], [.017, .0195, .0185, .018], 8)
    s.paint(colour=dark(grip, .75))
    tube(s, [(0, .004, 0), (0, -.012, 0)], .022, 8)
    if detail_is_high():
        for k in range(6):
            tube(s, [(0, -.04 - .038 * k, 0), (0, -.048 - .038 * k, 0)], .0205, 8, caps="")
    palette = [wood, band, dark(grip, .8)]
    k = np.array([(.27, .016, .015, 0), (.285, .022, .017, 0), (.32, .046, .020, 0), (.36, .056, .022, 0), (.40, .058, .024, 0), (.40, .058, .024, 1),
                  (.47, .059, .027, 1), (.47, .059, .027, 2), (.485, .059, .028, 2), (.485, .059, .028, 0), (.62, .061, .037, 0), (.72, .062, .038, 0),
                  (.78, .062, .030, 0), (.81, .056, .022, 0), (.825, .035, .015, 0), (.83, .01, .006, 0)])
    loft(s.paint(), np.stack([0 * k[:, 0], -k[:, 0], -k[:, 2] * .35], 1), X, Z, k[:, 1], k[:, 2], 16 if detail_is_high() else 8, 3.6,
         colours=[palette[int(i)] for i in k[:, 3]], caps="ab", swell=lambda a, ring: 1 + .35 * np.maximum(0, -np.sin(a))**6)
    return s.mesh(weld=False)


def ball(leather="#c8161d", seam="#fff3df"):
    """Unit: metres of the match. The seam runs round the middle, two rows of stitches beside it."""
    r = M["ball_radius"]
    s = Shape()
    a = np.array([4, 20, 42, 62, 76, 84, 86.5, 93.5, 96, 104, 118, 138, 160, 176])
    colours = [rgb(leather)] * 6 + [rgb(seam)] * 2 + [rgb(leather)] * 6
    th = np.radians(a)
    swollen = np.where((a > 86) & (a < 94), 1.035, 1.)
    loft(s, np.outer(-np.cos(th) * r, X), Y, Z, np.sin(th) * r * swollen, np.sin(th) * r * swollen, 20, colours=colours, caps="ab")
    return s.mesh(weld=False)


def stump():
    """One stump with its foot at the origin."""
    s = Shape().paint(colour=rgb("#f7d27a"))
    h = M["stump_height"]
    tube(s, [(0, -.02, 0), (0, h * .55, 0), (0, h - .02, 0), (0, h, 0)], [.021, .021, .021, .014], 8)
    s.paint(colour=rgb("#e23a2e"))
    tube(s, [(0, h * .80, 0), (0, h * .86, 0)], .0222, 8, caps="")
    return s.mesh()


def bail():
    """Middle at the origin, along x."""
    s = Shape().paint(colour=rgb("#e23a2e"))
    w = M["stump_spacing"]
    tube(s, [(-w * .52, 0, 0), (-w * .30, 0, 0), (-w * .25, 0, 0), (w * .25, 0, 0), (w * .30, 0, 0), (w * .52, 0, 0)], [.010, .010, .016, .016, .010, .010], 6)
    return s.mesh()
