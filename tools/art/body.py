"""Everything below the neck: shirt, trousers, arms, hands and shoes."""
import numpy as np
from lofts import Mesh, Shape, chain, egg, loft, rigid, strongest, tube
from maths import X, Y, Z, curve, smooth, turn, unit, vec
from skeleton import ARM, INDEX, NATURAL, PALM, warp

# Where things lie in a jersey's texture: left, bottom, right, top; 0 is the picture's upper edge.
TORSO = (0, .56, 1, 0)
SLEEVE = {"L": (0, .73, .5, .58), "R": (.5, .73, 1, .58)}
TROUSERS = {"L": (0, .93, .5, .75), "R": (.5, .93, 1, .75)}
PATCHES = ["white", "base", "accent", "trim", "dark", "trousers", "light", "deep"]


def patch(name):
    return (PATCHES.index(name) + .5) / len(PATCHES), .972


# Builds: shoulders, waist, arms and legs against the first one.
BUILDS = [dict(chest=1., waist=1., limbs=1.), dict(chest=.93, waist=.92, limbs=.92),
          dict(chest=1.07, waist=1.02, limbs=1.08), dict(chest=1.05, waist=1.16, limbs=1.07)]


def joint(name, side):
    return NATURAL[f"{name}_JNT_IK_{side}"]


def mirror(side):
    return vec(1 if side == "L" else -1, 1, 1)


def torso_skin(p):
    bones, weights = chain("Hip_Root", ("Spine1", vec(0, .92, 0), Y, .07), ("Spine2", vec(0, 1.05, 0), Y, .07),
                           ("Neck", vec(0, 1.285, 0), Y, .03))(p)
    w = np.zeros((len(p), len(INDEX)))
    np.put_along_axis(w, bones, weights, 1)
    for side, s in (("L", 1), ("R", -1)):
        share = smooth(.10, .205, p[:, 0] * s) * smooth(1.06, 1.16, p[:, 1]) * .55
        w *= 1 - share[:, None]
        w[:, INDEX[f"Shoulder_JNT_IK_{side}"]] += share
    return strongest(w)


def arm_skin(side):
    d = ARM * mirror(side)
    at = lambda n: joint(n, side)
    return chain("Spine2", (f"Shoulder_JNT_IK_{side}", at("Shoulder") - d * .02, d, .07),
                 (f"Elbow_JNT_IK_{side}", at("Elbow"), d, .045), (f"Wrist_JNT_IK_{side}", at("Wrist"), d, .02))


def leg_skin(side):
    at = lambda n: joint(n, side)
    return chain("Hip_Root", (f"Hip_JNT_IK_{side}", at("Hip"), -Y, .07), (f"Knee_JNT_IK_{side}", at("Knee"), -Y, .05),
                 (f"Ankle_JNT_IK_{side}", at("Ankle") - Y * .02, -Y, .015))


def hand_skin(side):
    d = ARM * mirror(side)
    at = lambda n: NATURAL[f"{side}_Index_Finger{n}"]
    return chain(f"Wrist_JNT_IK_{side}", (f"{side}_Index_Finger1", at(1), d, .012), (f"{side}_Index_Finger2", at(2), d, .012))


def shirt(s, build):
    s.on(torso_skin)
    keys = [(.735, .156, .116, 0), (.76, .172, .130, 0), (.84, .164, .127, .002), (.93, .156, .119, .004), (1.03, .172, .125, .005),
            (1.12, .194, .130, .002), (1.18, .188, .122, -.004), (1.222, .154, .104, -.008), (1.25, .108, .084, -.010), (1.268, .084, .076, -.009)]
    y = np.array([.76, .80, .85, .90, .95, 1.0, 1.05, 1.10, 1.145, 1.185, 1.215, 1.24, 1.262, 1.275])
    v = curve(keys, y)
    girth = build["waist"] + (build["chest"] - build["waist"]) * smooth(.92, 1.1, y)
    girth = 1 + (girth - 1) * smooth(1.24, 1.18, y)
    loft(s, np.stack([0 * y, y, v[:, 2]], 1), X, Z, v[:, 0] * girth, v[:, 1] * girth, 18, 2.35, TORSO, along=(y - .76) / .515)
    g = build["waist"]
    loft(s.paint(patch("dark")), [(0, .765, 0), (0, .80, 0)], X, Z, [.172 * g, .14 * g], [.130 * g, .10 * g], 18, 2.35)  # turned-in hem
    loft(s.paint(patch("accent")), [(0, 1.248, -.008), (0, 1.290, -.013), (0, 1.288, -.013), (0, 1.25, -.01)], X, Z,
         [.094, .083, .074, .066], [.083, .077, .068, .06], 14, 2.1, crisp=detail_is_high())


def detail_is_high():
    import lofts
    return lofts.detail >= 1


def sleeve(s, side, build):
    m, k = mirror(side), build["limbs"]
    shoulder = joint("Shoulder", "L")
    rings = [(vec(.085, 1.172, -.006), X, .050), (vec(.118, 1.174, -.006), X, .066), (vec(.150, 1.170, -.006), unit((.95, -.3, 0)), .0745),
             (vec(.181, 1.152, -.006), unit((.8, -.6, 0)), .079)]
    rings += [(shoulder + ARM * t, ARM, r) for t, r in ((.075, .079), (.115, .081), (.155, .086), (.163, .081), (.14, .05))]
    c, d = np.array([r[0] for r in rings]) * m, np.array([r[1] for r in rings]) * m
    r = np.array([r[2] for r in rings]) * (1 + (k - 1) * .8)
    s.on(arm_skin(side)).paint()
    loft(s, c, np.cross(d, Z), Z, r, r * np.linspace(1.12, .97, len(r)), 12, 2.15, SLEEVE[side],
         along=1 - np.array([0, .12, .3, .45, .6, .78, .97, 1, 1]))


def bare_arm(s, side, build, skin):
    d = ARM * mirror(side)
    t = np.array([.10, .17, .215, .245, .29, .36, .42, .455])
    r = np.array([.052, .050, .047, .047, .050, .044, .036, .036]) * build["limbs"]
    s.on(arm_skin(side)).paint(patch("white"), skin)
    loft(s, joint("Shoulder", side) + np.outer(t, d), unit(np.cross(d, Z)), Z, r, r, 10)


def trousers(s, build):
    k = build["limbs"]
    y = np.linspace(.70, .90, 6)
    v = curve([(.70, .10, .085), (.76, .158, .115), (.84, .160, .117), (.90, .150, .11)], y) * build["waist"]
    s.on(rigid("Hip_Root")).paint(patch("trousers"))
    loft(s, np.stack([0 * y, y, 0 * y], 1), X, Z, v[:, 0], v[:, 1], 14, 2.3, caps="a")
    for side in "LR":
        hip, knee, ankle = (joint(n, side) for n in ("Hip", "Knee", "Ankle"))
        t = np.array([-.05, .04, .12, .20, .27, .32, .36, .41, .48, .56, .63, .655, .66])
        v = curve([(-.06, .080, .098), (.05, .088, .100), (.18, .078, .086), (.335, .064, .068), (.42, .063, .068), (.55, .057, .063),
                   (.655, .058, .066), (.665, .05, .055)], t) * k
        v[-1] *= .8
        c = [hip + (knee - hip) * d / .335 if d < .335 else knee + (ankle - knee) * (d - .335) / .34 for d in t]
        s.on(leg_skin(side))
        loft(s, c, X, Z, v[:, 0], v[:, 1], 12, 2.15, TROUSERS[side], along=1 - (t + .05) / .71)


def body(build, skin):
    """What a jersey's texture covers, and the bare forearms in the colour of the skin."""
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
    printed = t[:, 1] <= TORSO[1] + .001
    t[printed, 0] = .5 - t[printed, 0]
    return Mesh(mesh.p, mesh.n, t, mesh.c, mesh.i, mesh.bones, mesh.weights)


def wristbands():
    s = Shape()
    for side in "LR":
        d = ARM * mirror(side)
        c = joint("Wrist", side) + np.outer([-.055, -.052, -.016, -.013], d)
        s.on(arm_skin(side)).paint(patch("accent"))
        loft(s, c, unit(np.cross(d, Z)), Z, [.034, .0455, .0455, .034], [.034, .0455, .0455, .034], 10, 2, crisp=True)
    return s.mesh(warp)


def hand(s, side, swollen=1., tips=1.):
    """Palm, four fingers, thumb; `swollen` for gloves."""
    d, palm = ARM * mirror(side), PALM * mirror(side)
    wrist = joint("Wrist", side)
    g = swollen
    s.on(hand_skin(side), "hand" + side)
    t = np.array([-.012, .015, .045, .075, .095])
    loft(s, wrist + np.outer(t, d), palm, Z, np.array([.030, .031, .031, .029, .022]) * g, np.array([.032, .043, .051, .052, .046]) * g, 10, 2.5, caps="b")
    for z, length in ((.038, .060), (.013, .070), (-.013, .067), (-.037, .054)):
        root = wrist + d * .083 + Z * z * g
        tube(s, [root, root + d * length * .5, root + d * length * 1.05, root + d * length * 1.2], np.array([.0155, .0165, .0150 * tips, .0075 * tips]) * g, 6)
    s.on(rigid(f"{side}_Thumb"), "hand" + side)
    root, out = wrist + d * .015 + Z * .036 * g, unit(d * .75 + Z * .75 + palm * .25)
    tube(s, [root, root + out * .03, root + out * .066, root + out * .08], np.array([.018, .019, .017, .008]) * g, 6)


def hands():
    s = Shape()
    for side in "LR":
        hand(s, side)
    return s.mesh(warp)


# Upper, toe and heel, sole; a row a pair of the shop, dearer ones bolder.
SHOES = [dict(upper="#f6f8fb", accent="#2c6fd6", sole="#dfe6ee"), dict(upper="#f6f8fb", accent="#e5322d", sole="#dfe6ee"),
         dict(upper="#f6f8fb", accent="#18a558", sole="#dfe6ee"), dict(upper="#2b3350", accent="#ffb31a", sole="#f6f8fb"),
         dict(upper="#e8412f", accent="#ffffff", sole="#3a2030"), dict(upper="#1fa7e0", accent="#ffe14d", sole="#ffffff"),
         dict(upper="#7b3fe0", accent="#58f0c8", sole="#f3ecff"), dict(upper="#ff8a1f", accent="#1b2a6b", sole="#ffffff"),
         dict(upper="#12141c", accent="#38e05a", sole="#38e05a"), dict(upper="#ffc83a", accent="#fff6cf", sole="#8a2be2")]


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
        s.on(chain(f"Ankle_JNT_IK_{side}", (f"{side}_Toe", vec(0, 0, .09), Z, .03)))
        k = np.array([(-.078, .020, .03, .045), (-.070, .040, .042, .05), (-.045, .048, .062, .058), (-.01, .049, .070, .062), (.03, .049, .058, .052),
                      (.075, .054, .044, .042), (.12, .055, .036, .034), (.155, .045, .029, .030), (.178, .025, .020, .026), (.186, .006, .010, .024)]) * 1.08
        bands = [accent] * 3 + [upper] * 2 + [accent] + [upper] * 4
        if not detail_is_high():
            keep = [0, 2, 3, 5, 7, 9]
            k, bands = k[keep], [bands[i] for i in keep]
        k, bands = sharp(k, bands)
        loft(s.paint(), o + np.outer(k[:, 0], z) + np.outer(k[:, 3] + .004, Y), x, Y, k[:, 1], k[:, 2], 12 if detail_is_high() else 7, 2.4, colours=bands)
        k = np.array([(-.084, .022), (-.072, .046), (-.03, .053), (.08, .060), (.125, .060), (.165, .048), (.19, .024), (.196, .004)])
        loft(s.paint(colour=sole), o + np.outer(k[:, 0], z) + Y * .016, x, Y, k[:, 1], np.full(len(k), .016), 10, 5, caps="ab")
    return s.mesh(warp)
