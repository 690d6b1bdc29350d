"""What a cricketer wears and holds beside the kit: pads, gloves, cap, helmet, bat, ball, stumps."""
import numpy as np
from body import FINGERS, PALM, arm_skin, detail_is_high, far, hand, hand_skin, joint, leg_skin, mirror, patch
from lofts import Shape, egg, loft, rigid, rounded_box, sheet, tube
from maths import X, Y, Z, smooth, unit
from measures import M
from paint import dark, rgb
from skeleton import ARM, warp
import skull

WHITE = (0.95, 0.96, 0.98)


def pads():
    s = Shape()
    for side in "LR":
        hip, knee, ankle = (joint(n, side) for n in ("Hip", "Knee", "Ankle"))
        s.on(leg_skin(side))

        def roll(ys, widths, spot="white", colour=WHITE, z=0.016, deep=0.004, swell=None):
            ys = np.array(ys)
            x = np.interp(ys, [ankle[1], knee[1], hip[1]], [ankle[0], knee[0], hip[0]])
            w = np.array(widths)
            s.paint(patch(spot), colour)
            loft(
                s,
                np.stack([x, ys, np.full(len(ys), z)], 1),
                X,
                Z,
                w,
                w + deep,
                16 if detail_is_high() else 5 if far() else 8,
                2.3,
                swell=swell,
                crisp=True,
            )

        if detail_is_high():
            ribs = lambda angle, k: 1 + 0.055 * np.abs(np.sin(angle * 4)) * (np.sin(angle) > -0.01) * (1 < k < 6)
            roll([0.088, 0.092, 0.13, 0.20, 0.28, 0.335, 0.352, 0.356], [0.05, 0.080, 0.083, 0.085, 0.088, 0.090, 0.088, 0.05], swell=ribs)
            for y in (0.165, 0.285):
                roll([y - 0.014, y - 0.012, y + 0.012, y + 0.014], [0.07, 0.0955, 0.0965, 0.07], "accent", (1, 1, 1), z=0.0165, deep=0.0045)
            roll([0.350, 0.356, 0.385, 0.415, 0.421], [0.05, 0.097, 0.101, 0.097, 0.05], deep=0.010)
            roll([0.417, 0.423, 0.452, 0.480, 0.486], [0.05, 0.097, 0.101, 0.096, 0.05], deep=0.010)
            roll([0.480, 0.486, 0.53, 0.575, 0.582], [0.05, 0.093, 0.097, 0.096, 0.06], z=0.018)
            roll([0.527, 0.529, 0.551, 0.553], [0.07, 0.1005, 0.1015, 0.07], "accent", (1, 1, 1), z=0.0185)
        else:
            roll([0.088, 0.20, 0.350], [0.081, 0.086, 0.090])
            roll([0.20, 0.202, 0.235, 0.237], [0.08, 0.093, 0.094, 0.08], "accent", (1, 1, 1), z=0.0165)
            roll([0.348, 0.386, 0.420], [0.085, 0.102, 0.085], deep=0.010)
            roll([0.416, 0.452, 0.486], [0.085, 0.102, 0.085], deep=0.010)
            roll([0.484, 0.578, 0.582], [0.093, 0.097, 0.06], z=0.018)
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
            for z, _ in FINGERS:
                root = wrist + d * 0.075 + Z * z * 1.2 - palm * 0.022
                tube(s, [root, root + d * 0.022, root + d * 0.045], [0.015, 0.0195, 0.015], 6)
        s.on(arm_skin(side))
        k = 1.2 if keeper else 1.0
        loft(
            s,
            wrist + np.outer([-0.068, -0.064, -0.024, 0.004], d),
            unit(np.cross(d, Z)),
            Z,
            np.array([0.03, 0.052, 0.048, 0.044]) * k,
            np.array([0.03, 0.054, 0.051, 0.05]) * k,
            10 if detail_is_high() else 7,
            crisp=True,
        )
    return s.mesh(warp)


def visor(s, r0, r1, y, reach, droop, half_angle, colour_below, steps=12):
    """Curved brim: from the front of the cap outwards."""
    steps = steps if detail_is_high() else 4 if far() else 8
    a = np.radians(np.linspace(-half_angle, half_angle, steps + 1))
    rows = []
    for k in np.linspace(0, 1, 4 if detail_is_high() else 2 if far() else 3):
        out = reach * np.maximum(np.cos(a * 90 / half_angle), 0) ** 0.55 * k
        rows.append(
            np.stack([np.sin(a) * (r0 + out * 0.35), y - droop * k - 0.030 * np.sin(a) ** 2 * (0.4 + 0.6 * k), np.cos(a) * r1 + out], 1)
        )
    top = np.array(rows)
    under = top - Y * 0.009
    s_colour = s.colour
    sheet(s, top[:, ::-1], both=False)
    s.colour = colour_below
    sheet(s, under, both=False)
    sheet(s, np.stack([top[-1], under[-1]])[:, ::-1], both=False)
    s.colour = s_colour


def cap():
    s = Shape().on(rigid("Head"), "head").paint(patch("base"))
    t = np.linspace(0.66, 1, 9)
    v, g = skull.outline(t), 0.018
    c = np.stack([0 * t, skull.height(t) + g * smooth(0.66, 1, t) + 0.012 * smooth(0.7, 0.9, t), v[:, 2]], 1)
    r0, r1 = v[:, 0] + g, v[:, 1] + g
    loft(s, c, X, Z, r0, r1, 18, 2.15)
    egg(s.paint(patch("trim")), c[-1] + Y * 0.002, (0.016, 0.010, 0.016), 8, 4)
    loft(
        s.paint(patch("accent")),
        [c[0] - Y * 0.006, c[0] - Y * 0.005, c[0] + Y * 0.010, c[0] + Y * 0.012],
        X,
        Z,
        [r0[0] - 0.01, r0[0] + 0.004, r0[0] + 0.004, r0[0] - 0.01],
        [r1[0] - 0.01, r1[0] + 0.004, r1[0] + 0.004, r1[0] - 0.01],
        18 if detail_is_high() else 7 if far() else 12,
        2.15,
        crisp=True,
    )
    visor(s.paint(patch("base")), r0[0], r1[0] - 0.004, c[0, 1] + 0.004, 0.108, 0.010, 66, (0.62, 0.62, 0.66))
    return s.mesh(warp)


def helmet():
    s = Shape().on(rigid("Head"), "head").paint(patch("base"))
    t = np.linspace(0.20, 1, 14)
    v, g = skull.outline(t), 0.031 if detail_is_high() else 0.036
    c = np.stack([0 * t, skull.height(t) + g * smooth(0.5, 1, t), v[:, 2] - 0.004], 1)
    r0, r1 = v[:, 0] + g, v[:, 1] + g
    r0[-1], r1[-1] = 0.03, 0.03
    loft(s, c, X, Z, r0, r1, 20 if detail_is_high() else 10 if far() else 11, 2.15, caps="b", crisp=detail_is_high())
    shell = s.parts[-1][0]  # opens the face by pulling the front up to the brow
    front = smooth(0.02, 0.38, shell[:, 2] / 0.18)
    shell[:, 1] += front * np.maximum(0, 1.600 - shell[:, 1])
    visor(s.paint(patch("dark")), r0[7] + 0.004, r1[7] - 0.004, 1.610, 0.080, 0.024, 66, (0.7, 0.7, 0.74))
    egg(s.paint(patch("trim")), (0, 1.665, 0.178), (0.026, 0.026, 0.010), 8, 5, crisp=True)  # badge
    s.paint(patch("white"), (0.78, 0.81, 0.87))
    if far():
        return s.mesh(warp)
    wires = (1.452, 1.412, 1.372) if detail_is_high() else (1.452, 1.385)
    for k, y in enumerate(wires):
        a = np.radians(np.linspace(-88, 88, 11 if detail_is_high() else 7))
        r = 0.186 - 0.010 * k
        tube(
            s,
            np.stack([np.sin(a) * (r - 0.006), y - 0.012 * np.cos(a), np.cos(a) * (r + 0.022) - 0.008], 1),
            0.0055,
            5 if detail_is_high() else 3,
            caps="",
        )
    for x in (-1, 1):
        tube(s, [(x * 0.176, 1.56, 0.045), (x * 0.182, 1.47, 0.050), (x * 0.170, 1.37, 0.05)], 0.0065, 4, caps="")
    if detail_is_high():
        for x in (-0.052, 0.052):
            tube(s, [(x, 1.445, 0.192), (x, 1.40, 0.186), (x, 1.358, 0.176)], 0.005, 5, caps="")
    return s.mesh(warp)


BATS = {"bat": dict(wood="#f3d391", grip="#1a40c0", band="#f0402f")}


def bat(look):
    """Origin at the top of the handle, the blade downwards, its face along +z."""
    wood, grip, band = (rgb(look[k]) for k in ("wood", "grip", "band"))
    s = Shape().paint(colour=grip)
    tube(s, [(0, 0, 0), (0, -0.01, 0), (0, -0.15, 0), (0, -0.29, 0)], [0.017, 0.0195, 0.0185, 0.018], 8)
    s.paint(colour=dark(grip, 0.75))
    tube(s, [(0, 0.004, 0), (0, -0.012, 0)], 0.022, 8)
    if detail_is_high():
        for k in range(6):
            tube(s, [(0, -0.04 - 0.038 * k, 0), (0, -0.048 - 0.038 * k, 0)], 0.0205, 8, caps="")
    palette = [wood, band, dark(grip, 0.8)]
    k = np.array(
        [
            (0.27, 0.016, 0.015, 0),
            (0.285, 0.022, 0.017, 0),
            (0.32, 0.046, 0.020, 0),
            (0.36, 0.056, 0.022, 0),
            (0.40, 0.058, 0.024, 0),
            (0.40, 0.058, 0.024, 1),
            (0.47, 0.059, 0.027, 1),
            (0.47, 0.059, 0.027, 2),
            (0.485, 0.059, 0.028, 2),
            (0.485, 0.059, 0.028, 0),
            (0.62, 0.061, 0.037, 0),
            (0.72, 0.062, 0.038, 0),
            (0.78, 0.062, 0.030, 0),
            (0.81, 0.056, 0.022, 0),
            (0.825, 0.035, 0.015, 0),
            (0.83, 0.01, 0.006, 0),
        ]
    )
    loft(
        s.paint(),
        np.stack([0 * k[:, 0], -k[:, 0], -k[:, 2] * 0.35], 1),
        X,
        Z,
        k[:, 1],
        k[:, 2],
        16 if detail_is_high() else 8,
        3.6,
        colours=[palette[int(i)] for i in k[:, 3]],
        caps="ab",
        swell=lambda a, ring: 1 + 0.35 * np.maximum(0, -np.sin(a)) ** 6,
    )
    return s.mesh(weld=False)


def ball(leather="#c8161d", seam="#fff3df"):
    """Unit: metres of the match. The seam runs round the middle, two rows of stitches beside it."""
    r = M["ball_radius"]
    s = Shape()
    a = np.array([4, 20, 42, 62, 76, 84, 86.5, 93.5, 96, 104, 118, 138, 160, 176])
    colours = [rgb(leather)] * 6 + [rgb(seam)] * 2 + [rgb(leather)] * 6
    th = np.radians(a)
    swollen = np.where((a > 86) & (a < 94), 1.035, 1.0)
    loft(s, np.outer(-np.cos(th) * r, X), Y, Z, np.sin(th) * r * swollen, np.sin(th) * r * swollen, 20, colours=colours, caps="ab")
    return s.mesh(weld=False)


def stump():
    """One stump with its foot at the origin."""
    s = Shape().paint(colour=rgb("#f7d27a"))
    h = M["stump_height"]
    tube(s, [(0, -0.02, 0), (0, h * 0.55, 0), (0, h - 0.02, 0), (0, h, 0)], [0.021, 0.021, 0.021, 0.014], 8)
    s.paint(colour=rgb("#e23a2e"))
    tube(s, [(0, h * 0.80, 0), (0, h * 0.86, 0)], 0.0222, 8, caps="")
    return s.mesh()


def bail():
    """Middle at the origin, along x."""
    s = Shape().paint(colour=rgb("#e23a2e"))
    w = M["stump_spacing"]
    tube(
        s,
        [(-w * 0.52, 0, 0), (-w * 0.30, 0, 0), (-w * 0.25, 0, 0), (w * 0.25, 0, 0), (w * 0.30, 0, 0), (w * 0.52, 0, 0)],
        [0.010, 0.010, 0.016, 0.016, 0.010, 0.010],
        6,
    )
    return s.mesh()


def cool_box():
    """The box of drinks beside the pitch, which is also the loser's seat. Its foot is at the origin."""
    s = Shape().paint(colour=rgb("#1d6fe0"))
    rounded_box(s, (0, 0.18, 0), (0.76, 0.36, 0.44), 0.05)
    s.paint(colour=rgb("#e8402f"))
    rounded_box(s, (0, 0.41, 0), (0.84, 0.13, 0.52), 0.05)
    for side in (-1, 1):  # handles
        tube(s, [(side * 0.375, 0.26, -0.12), (side * 0.44, 0.25, -0.10), (side * 0.44, 0.25, 0.10), (side * 0.375, 0.26, 0.12)], 0.022, 6)
    return s.mesh()
