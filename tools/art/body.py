"""Everything below the neck: shirt, trousers, arms, hands and shoes."""
import numpy as np
from lofts import Mesh, Shape, chain, loft, rigid, strongest, tube
from maths import X, Y, Z, curve, smooth, turn, unit, vec
from skeleton import ARM, INDEX, NATURAL, PALM, warp

# The parts of a jersey's texture: left, bottom, right, top; 0 is the picture's upper edge.
TORSO = (0, 0.56, 1, 0)
SLEEVE = {"L": (0, 0.73, 0.5, 0.58), "R": (0.5, 0.73, 1, 0.58)}
TROUSERS = {"L": (0, 0.93, 0.5, 0.75), "R": (0.5, 0.93, 1, 0.75)}
PATCHES = ["white", "base", "accent", "trim", "dark", "trousers", "light", "deep"]


def patch(name):
    return (PATCHES.index(name) + 0.5) / len(PATCHES), 0.972


# Builds: shoulders, waist, arms and legs against the first one.
BUILDS = [
    dict(chest=1.0, waist=1.0, limbs=1.0),
    dict(chest=0.93, waist=0.92, limbs=0.92),
    dict(chest=1.07, waist=1.02, limbs=1.08),
    dict(chest=1.05, waist=1.16, limbs=1.07),
]


def joint(name, side):
    return NATURAL[f"{name}_JNT_IK_{side}"]


def mirror(side):
    return vec(1 if side == "L" else -1, 1, 1)


def torso_skin(p):
    bones, weights = chain(
        "Hip_Root", ("Spine1", vec(0, 0.92, 0), Y, 0.07), ("Spine2", vec(0, 1.05, 0), Y, 0.07), ("Neck", vec(0, 1.285, 0), Y, 0.03)
    )(p)
    w = np.zeros((len(p), len(INDEX)))
    np.put_along_axis(w, bones, weights, 1)
    for side, s in (("L", 1), ("R", -1)):
        share = smooth(0.10, 0.205, p[:, 0] * s) * smooth(1.06, 1.16, p[:, 1]) * 0.55
        w *= 1 - share[:, None]
        w[:, INDEX[f"Shoulder_JNT_IK_{side}"]] += share
    return strongest(w)


def arm_skin(side):
    d = ARM * mirror(side)
    at = lambda n: joint(n, side)
    return chain(
        "Spine2",
        (f"Shoulder_JNT_IK_{side}", at("Shoulder") - d * 0.02, d, 0.07),
        (f"Elbow_JNT_IK_{side}", at("Elbow"), d, 0.045),
        (f"Wrist_JNT_IK_{side}", at("Wrist"), d, 0.02),
    )


def leg_skin(side):
    at = lambda n: joint(n, side)
    return chain(
        "Hip_Root",
        (f"Hip_JNT_IK_{side}", at("Hip"), -Y, 0.07),
        (f"Knee_JNT_IK_{side}", at("Knee"), -Y, 0.05),
        (f"Ankle_JNT_IK_{side}", at("Ankle") - Y * 0.02, -Y, 0.015),
    )


def hand_skin(side):
    d = ARM * mirror(side)
    at = lambda n: NATURAL[f"{side}_Index_Finger{n}"]
    return chain(f"Wrist_JNT_IK_{side}", (f"{side}_Index_Finger1", at(1), d, 0.012), (f"{side}_Index_Finger2", at(2), d, 0.012))


def shirt(s, build):
    s.on(torso_skin)
    keys = [
        (0.735, 0.156, 0.116, 0),
        (0.76, 0.172, 0.130, 0),
        (0.84, 0.164, 0.127, 0.002),
        (0.93, 0.156, 0.119, 0.004),
        (1.03, 0.172, 0.125, 0.005),
        (1.12, 0.194, 0.130, 0.002),
        (1.18, 0.188, 0.122, -0.004),
        (1.222, 0.154, 0.104, -0.008),
        (1.25, 0.108, 0.084, -0.010),
        (1.268, 0.084, 0.076, -0.009),
    ]
    y = np.array([0.76, 0.80, 0.85, 0.90, 0.95, 1.0, 1.05, 1.10, 1.145, 1.185, 1.215, 1.24, 1.262, 1.275])
    v = curve(keys, y)
    girth = build["waist"] + (build["chest"] - build["waist"]) * smooth(0.92, 1.1, y)
    girth = 1 + (girth - 1) * smooth(1.24, 1.18, y)
    loft(s, np.stack([0 * y, y, v[:, 2]], 1), X, Z, v[:, 0] * girth, v[:, 1] * girth, 18, 2.35, TORSO, along=(y - 0.76) / 0.515)
    g = build["waist"]
    loft(
        s.paint(patch("dark")), [(0, 0.765, 0), (0, 0.80, 0)], X, Z, [0.172 * g, 0.14 * g], [0.130 * g, 0.10 * g], 18, 2.35
    )  # turned-in hem
    loft(
        s.paint(patch("accent")),
        [(0, 1.248, -0.008), (0, 1.290, -0.013), (0, 1.288, -0.013), (0, 1.25, -0.01)],
        X,
        Z,
        [0.094, 0.083, 0.074, 0.066],
        [0.083, 0.077, 0.068, 0.06],
        14,
        2.1,
        crisp=detail_is_high(),
    )


def far():
    import lofts

    return lofts.detail < lofts.MATCH


def detail_is_high():
    import lofts

    return lofts.detail >= 1


def sleeve(s, side, build):
    m, k = mirror(side), build["limbs"]
    shoulder = joint("Shoulder", "L")
    rings = [
        (vec(0.085, 1.172, -0.006), X, 0.050),
        (vec(0.118, 1.174, -0.006), X, 0.066),
        (vec(0.150, 1.170, -0.006), unit((0.95, -0.3, 0)), 0.0745),
        (vec(0.181, 1.152, -0.006), unit((0.8, -0.6, 0)), 0.079),
    ]
    rings += [(shoulder + ARM * t, ARM, r) for t, r in ((0.075, 0.079), (0.115, 0.081), (0.155, 0.086), (0.163, 0.081), (0.14, 0.05))]
    c, d = np.array([r[0] for r in rings]) * m, np.array([r[1] for r in rings]) * m
    r = np.array([r[2] for r in rings]) * (1 + (k - 1) * 0.8)
    s.on(arm_skin(side)).paint()
    loft(
        s,
        c,
        np.cross(d, Z),
        Z,
        r,
        r * np.linspace(1.12, 0.97, len(r)),
        12,
        2.15,
        SLEEVE[side],
        along=1 - np.array([0, 0.12, 0.3, 0.45, 0.6, 0.78, 0.97, 1, 1]),
    )


def bare_arm(s, side, build, skin):
    d = ARM * mirror(side)
    t = np.array([0.10, 0.17, 0.215, 0.245, 0.29, 0.36, 0.42, 0.455])
    r = np.array([0.052, 0.050, 0.047, 0.047, 0.050, 0.044, 0.036, 0.036]) * build["limbs"]
    s.on(arm_skin(side)).paint(patch("white"), skin)
    loft(s, joint("Shoulder", side) + np.outer(t, d), unit(np.cross(d, Z)), Z, r, r, 10)


def trousers(s, build):
    k = build["limbs"]
    y = np.linspace(0.70, 0.90, 6)
    v = curve([(0.70, 0.10, 0.085), (0.76, 0.158, 0.115), (0.84, 0.160, 0.117), (0.90, 0.150, 0.11)], y) * build["waist"]
    s.on(rigid("Hip_Root")).paint(patch("trousers"))
    loft(s, np.stack([0 * y, y, 0 * y], 1), X, Z, v[:, 0], v[:, 1], 14, 2.3, caps="a")
    for side in "LR":
        hip, knee, ankle = (joint(n, side) for n in ("Hip", "Knee", "Ankle"))
        t = np.array([-0.05, 0.04, 0.12, 0.20, 0.27, 0.32, 0.36, 0.41, 0.48, 0.56, 0.63, 0.655, 0.66])
        v = (
            curve(
                [
                    (-0.06, 0.080, 0.098),
                    (0.05, 0.088, 0.100),
                    (0.18, 0.078, 0.086),
                    (0.335, 0.064, 0.068),
                    (0.42, 0.063, 0.068),
                    (0.55, 0.057, 0.063),
                    (0.655, 0.058, 0.066),
                    (0.665, 0.05, 0.055),
                ],
                t,
            )
            * k
        )
        v[-1] *= 0.8
        c = [hip + (knee - hip) * d / 0.335 if d < 0.335 else knee + (ankle - knee) * (d - 0.335) / 0.34 for d in t]
        s.on(leg_skin(side))
        loft(s, c, X, Z, v[:, 0], v[:, 1], 12, 2.15, TROUSERS[side], along=1 - (t + 0.05) / 0.71)


def body(build, skin):
    """Everything that a jersey's texture covers, and the bare forearms in the colour of the skin."""
    s = Shape()
    shirt(s, build)
    for side in "LR":
        sleeve(s, side, build)
        bare_arm(s, side, build, skin)
    trousers(s, build)
    return s.mesh(warp)


def mirrored(mesh):
    """The same body for left-handers, who are mirrored figures: shirt and number are printed the other way round."""
    t = mesh.t.copy()
    printed = t[:, 1] <= TORSO[1] + 0.001
    t[printed, 0] = 0.5 - t[printed, 0]
    return Mesh(mesh.p, mesh.n, t, mesh.c, mesh.i, mesh.bones, mesh.weights)


def wristbands():
    s = Shape()
    for side in "LR":
        d = ARM * mirror(side)
        c = joint("Wrist", side) + np.outer([-0.055, -0.052, -0.016, -0.013], d)
        s.on(arm_skin(side)).paint(patch("accent"))
        loft(s, c, unit(np.cross(d, Z)), Z, [0.034, 0.0455, 0.0455, 0.034], [0.034, 0.0455, 0.0455, 0.034], 10, 2, crisp=True)
    return s.mesh(warp)


def hand(s, side, swollen=1.0, tips=1.0):
    """Palm, three fingers, thumb; `swollen` for gloves."""
    d, palm = ARM * mirror(side), PALM * mirror(side)
    wrist = joint("Wrist", side)
    g = swollen
    s.on(hand_skin(side), "hand" + side)
    t = np.array([-0.012, 0.015, 0.045, 0.075, 0.095])
    loft(
        s,
        wrist + np.outer(t, d),
        palm,
        Z,
        np.array([0.030, 0.031, 0.031, 0.029, 0.022]) * g,
        np.array([0.032, 0.043, 0.051, 0.052, 0.046]) * g,
        10,
        2.5,
        caps="b",
    )
    if far():  # a mitten will do
        loft(s, wrist + np.outer([0.09, 0.15], d), palm, Z, np.array([0.022, 0.012]) * g, np.array([0.05, 0.036]) * g, 6, 2.5, caps="b")
    else:
        for z, length in FINGERS:
            root = wrist + d * 0.080 + Z * z * g
            _finger(s, root + np.outer([0, 0.5, 1.0, 1.2], d * length), np.array([0.0195, 0.0210, 0.0195 * tips, 0.0105 * tips]) * g)
    s.on(rigid(f"{side}_Thumb"), "hand" + side)
    root, out = wrist + d * 0.012 + Z * 0.034 * g, unit(d * 0.8 + Z * 0.7 + palm * 0.25)
    _finger(s, root + np.outer([0, 0.062, 0.078], out), np.array([0.0225, 0.0205, 0.0110]) * g)


FINGERS = ((0.034, 0.056), (0.0, 0.064), (-0.034, 0.054))  # across the hand, and how long: three thick ones, as toys have


def _finger(s, points, radius):  # needs every ring, or it looks like a claw
    tube(s, points, radius, 5 if not detail_is_high() else 8, caps="b", crisp=True)


def hands():
    s = Shape()
    for side in "LR":
        hand(s, side)
    return s.mesh(warp)


# Upper, toe and heel, sole; a row a pair of the shop, dearer ones bolder.
SHOES = [
    dict(upper="#f6f8fb", accent="#2c6fd6", sole="#dfe6ee"),
    dict(upper="#f6f8fb", accent="#e5322d", sole="#dfe6ee"),
    dict(upper="#f6f8fb", accent="#18a558", sole="#dfe6ee"),
    dict(upper="#2b3350", accent="#ffb31a", sole="#f6f8fb"),
    dict(upper="#e8412f", accent="#ffffff", sole="#3a2030"),
    dict(upper="#1fa7e0", accent="#ffe14d", sole="#ffffff"),
    dict(upper="#7b3fe0", accent="#58f0c8", sole="#f3ecff"),
    dict(upper="#ff8a1f", accent="#1b2a6b", sole="#ffffff"),
    dict(upper="#12141c", accent="#38e05a", sole="#38e05a"),
    dict(upper="#ffc83a", accent="#fff6cf", sole="#8a2be2"),
]


def sharp(rings, colours):
    """Two rings at one place wherever the colour changes."""
    r, c = [], []
    for k, (ring, colour) in enumerate(zip(rings, colours)):
        if k and colour != colours[k - 1]:
            middle = (ring + rings[k - 1]) / 2
            r += [middle, middle]
            c += [colours[k - 1], colour]
        r.append(ring)
        c.append(colour)
    return np.array(r), c


def shoes(look):
    from paint import rgb

    s = Shape()
    upper, accent, sole = (rgb(look[k]) for k in ("upper", "accent", "sole"))
    for side in "LR":
        ankle = joint("Ankle", side)
        yaw = turn(Y, 6 if side == "L" else -6)
        x, z, o = yaw @ X, yaw @ Z, vec(ankle[0], 0, ankle[2])
        s.on(chain(f"Ankle_JNT_IK_{side}", (f"{side}_Toe", vec(0, 0, 0.09), Z, 0.03)))
        k = (
            np.array(
                [
                    (-0.078, 0.020, 0.03, 0.045),
                    (-0.070, 0.040, 0.042, 0.05),
                    (-0.045, 0.048, 0.062, 0.058),
                    (-0.01, 0.049, 0.070, 0.062),
                    (0.03, 0.049, 0.058, 0.052),
                    (0.075, 0.054, 0.044, 0.042),
                    (0.12, 0.055, 0.036, 0.034),
                    (0.155, 0.045, 0.029, 0.030),
                    (0.178, 0.025, 0.020, 0.026),
                    (0.186, 0.006, 0.010, 0.024),
                ]
            )
            * 1.08
        )
        bands = [accent] * 3 + [upper] * 2 + [accent] + [upper] * 4
        if not detail_is_high():
            keep = [0, 2, 3, 5, 7, 9]
            k, bands = k[keep], [bands[i] for i in keep]
        k, bands = sharp(k, bands)
        loft(
            s.paint(),
            o + np.outer(k[:, 0], z) + np.outer(k[:, 3] + 0.004, Y),
            x,
            Y,
            k[:, 1],
            k[:, 2],
            12 if detail_is_high() else 7,
            2.4,
            colours=bands,
        )
        k = np.array(
            [(-0.084, 0.022), (-0.072, 0.046), (-0.03, 0.053), (0.08, 0.060), (0.125, 0.060), (0.165, 0.048), (0.19, 0.024), (0.196, 0.004)]
        )
        loft(s.paint(colour=sole), o + np.outer(k[:, 0], z) + Y * 0.016, x, Y, k[:, 1], np.full(len(k), 0.016), 10, 5, caps="ab")
    return s.mesh(warp)
