"""Poses for pictures: joints are turned by code, hands and feet placed where they belong."""
import numpy as np
from maths import X, Y, Z, euler, frame, turn, unit, vec
from skeleton import ARM, NAMES, PALM, PARENT, REST


class Pose:
    def __init__(self):
        self.turns, self.fixed, self.shift = {}, {}, vec(0, 0, 0)
        self.facing = np.eye(3)

    def work(self):
        self.placed = {}
        for n in NAMES:
            parent = PARENT[n]
            if not parent:
                self.placed[n] = self.facing @ self.turns.get(n, np.eye(3)), self.facing @ (REST[n] + self.shift)
                continue
            r, p = self.placed[parent]
            self.placed[n] = self.fixed.get(n, r @ self.turns.get(n, np.eye(3))), p + r @ (REST[n] - REST[parent])
        return self

    def reach(self, side, limb, target, pole, end=None, twist=0.5):
        """Bends two bones so that wrist or ankle is on the target."""
        a, b, c = (f"{n}_JNT_IK_{side}" for n in (("Shoulder", "Elbow", "Wrist") if limb == "arm" else ("Hip", "Knee", "Ankle")))
        self.work()
        start, target = self.placed[a][1], np.array(target, float)
        l1, l2 = np.linalg.norm(REST[b] - REST[a]), np.linalg.norm(REST[c] - REST[b])
        length = min(np.linalg.norm(target - start), (l1 + l2) * 0.999)
        u = unit(target - start)
        cos = (l1 * l1 + length**2 - l2 * l2) / (2 * l1 * length)
        side_ = unit(pole - u * np.dot(pole, u))
        bend = start + (u * cos + side_ * np.sqrt(max(0, 1 - cos * cos))) * l1
        hinge, r1, r2 = -unit(np.cross(u, side_)), unit(REST[b] - REST[a]), unit(REST[c] - REST[b])
        rest_hinge = np.cross(r1, Z if limb == "arm" else -Z)
        self.fixed[a] = frame(bend - start, hinge) @ frame(r1, rest_hinge).T
        low = frame(start + u * length - bend, hinge) @ frame(r2, rest_hinge).T
        if end is not None:
            self.fixed[c] = end
            q, t = low.T @ end, unit(np.cross(r2, vec(0.3, 0.5, 0.8)))  # the forearm takes half of the wrist's twist
            tt = unit(q @ t - r2 * np.dot(q @ t, r2))
            low = low @ turn(r2, np.degrees(np.arctan2(np.dot(np.cross(t, tt), r2), np.dot(t, tt))) * twist)
        self.fixed[b] = low
        self.work()

    def curl(self, side, fingers, tips, thumb):
        s = 1 if side == "L" else -1
        axis = np.cross(ARM * (s, 1, 1), PALM * (s, 1, 1))
        self.turns[f"{side}_Index_Finger1"], self.turns[f"{side}_Index_Finger2"] = turn(axis, fingers), turn(axis, tips)
        self.turns[f"{side}_Thumb"] = turn(axis, thumb)
        self.work()


def hand(side, fingers, thumb):
    s = 1 if side == "L" else -1
    return frame(fingers, thumb) @ frame(ARM * (s, 1, 1), Z).T


def standing():
    p = Pose()
    p.shift = vec(0, -0.008, 0)
    p.turns = {"Hip_Root": euler(y=6, z=2), "Spine1": euler(z=-2), "Spine2": euler(x=-2, y=-3), "Head": euler(x=-1, y=-6, z=3)}
    p.work()
    p.reach("L", "leg", vec(0.125, 0.085, 0.05), vec(0.2, 0, 1), turn(Y, 16), 0)
    p.reach("R", "leg", vec(-0.125, 0.085, -0.02), vec(-0.2, 0, 1), turn(Y, -18), 0)
    for side, s in (("L", 1), ("R", -1)):
        shoulder = p.placed[f"Shoulder_JNT_IK_{side}"][1]
        p.reach(
            side,
            "arm",
            shoulder + vec(0.115 * s, -0.415, 0.05),
            vec(0.6 * s, 0, -1),
            hand(side, vec(0.05 * s, -1, 0.18), vec(-0.35 * s, 0.15, 1)),
        )
        p.curl(side, 30, 35, 15)
    return p


def batting():
    """Returns the pose and the bat's place: (turn, top of the handle)."""
    p = Pose()
    p.shift, p.facing = vec(0, -0.095, 0), turn(Y, -62)
    p.turns = {
        "Hip_Root": euler(x=14),
        "Spine1": euler(x=12, y=6),
        "Spine2": euler(x=10, y=12),
        "Neck": euler(x=-8, y=22),
        "Head": euler(x=-16, y=24),
    }
    p.work()
    r = p.facing
    for side, x, z, yaw in (("L", 0.235, 0.015, 12), ("R", -0.215, -0.01, -14)):
        p.reach(side, "leg", r @ vec(x, 0.085, z), r @ vec(0.22 if side == "L" else -0.22, 0, 1), r @ turn(Y, yaw), 0)
    blade, face, top = unit(r @ vec(-0.50, -1, 0.02)), unit(r @ vec(1, 0, 0.25)), r @ vec(0.03, 0.76, 0.33)
    for side, s, down, f in (("L", 1, 0.075, unit(r @ vec(-0.75, 0, 0.5))), ("R", -1, 0.185, unit(r @ vec(0.75, 0, 0.65)))):
        f = unit(f - blade * np.dot(f, blade))
        h = hand(side, f, blade)
        p.reach(side, "arm", top + blade * down - f * 0.078 - h @ (PALM * (s, 1, 1)) * 0.034, r @ vec(0.9 * s, -0.45, -0.1), h)
        p.curl(side, 70, 95, 35)
    y = -blade
    z = unit(face - y * np.dot(face, y))
    return p, (np.stack([np.cross(y, z), y, z], 1), top)


def bowling():
    p = Pose()
    p.shift = vec(0, -0.05, 0.04)
    p.turns = {
        "Hip_Root": euler(x=4, y=-34, z=2),
        "Spine1": euler(y=-4, z=10),
        "Spine2": euler(x=-4, z=14),
        "Neck": euler(y=16, z=-12),
        "Head": euler(x=4, y=22, z=-14),
    }
    p.work()
    p.reach("L", "leg", vec(0.02, 0.115, 0.50), vec(0.05, 0, 1), euler(x=-14), 0)
    p.reach("R", "leg", vec(-0.13, 0.17, -0.36), vec(-0.5, -0.1, 1), euler(x=46, y=-50), 0)
    p.turns["R_Toe"], p.turns["Clavical_R"] = turn(X, -30), euler(z=-24)
    p.work()
    p.reach(
        "R",
        "arm",
        p.placed["Shoulder_JNT_IK_R"][1] + vec(-0.20, 0.43, 0.06),
        vec(-1, 0, -0.6),
        hand("R", vec(-0.12, 1, 0.16), vec(0.5, 0, 0.9)),
    )
    p.curl("R", 30, 45, 30)
    p.reach(
        "L",
        "arm",
        p.placed["Shoulder_JNT_IK_L"][1] + vec(0.17, -0.10, 0.27),
        vec(0.9, -0.6, -0.3),
        hand("L", vec(-0.1, 0.55, 1), vec(-0.9, 0.4, 0)),
    )
    p.curl("L", 25, 30, 10)
    return p


def posed(mesh, pose):
    """The mesh, bent."""
    from lofts import Mesh

    turns, places = (np.stack([pose.placed[n][k] for n in NAMES]) for k in (0, 1))
    rest = np.stack([REST[n] for n in NAMES])
    p, n = np.zeros_like(mesh.p), np.zeros_like(mesh.n)
    for k in range(2):
        b, w = mesh.bones[:, k], mesh.weights[:, k : k + 1]
        p += w * (np.einsum("nij,nj->ni", turns[b], mesh.p - rest[b]) + places[b])
        n += w * np.einsum("nij,nj->ni", turns[b], mesh.n)
    return Mesh(p, n / (np.linalg.norm(n, axis=1, keepdims=True) + 1e-9), mesh.t, mesh.c, mesh.i)


def moved(mesh, r=np.eye(3), by=(0, 0, 0), scale=1.0):
    from lofts import Mesh

    return Mesh(mesh.p * scale @ r.T + by, mesh.n @ r.T, mesh.t, mesh.c, mesh.i, mesh.bones, mesh.weights)


def lofting():
    """The end of a great hit: bat high over the shoulder, eyes after the ball. Returns the bat's place too."""
    p = Pose()
    p.shift, p.facing = vec(0, -0.05, 0), turn(Y, -24)
    p.turns = {
        "Hip_Root": euler(x=4, y=10, z=-3),
        "Spine1": euler(x=-4, y=14),
        "Spine2": euler(x=-6, y=16, z=4),
        "Neck": euler(x=-8, y=-6),
        "Head": euler(x=-12, y=-10, z=-4),
    }
    p.work()
    r = p.facing
    p.reach("L", "leg", r @ vec(0.20, 0.085, 0.30), r @ vec(0.3, 0, 1), r @ turn(Y, 20), 0)
    p.reach("R", "leg", r @ vec(-0.17, 0.11, -0.20), r @ vec(-0.2, 0, 1), r @ euler(x=24, y=-30), 0)
    blade, top = unit(r @ vec(0.80, 0.74, -0.22)), r @ vec(0.08, 0.99, 0.37)
    for side, s, down in (("L", 1, 0.075), ("R", -1, 0.185)):
        f = r @ (vec(-0.55, 0.25, 0.6) if side == "L" else vec(0.75, 0.1, 0.55))
        f = unit(f - blade * np.dot(f, blade))
        h = hand(side, f, blade)
        p.reach(side, "arm", top + blade * down - f * 0.078 - h @ (PALM * (s, 1, 1)) * 0.034, r @ vec(0.9 * s, -0.7, 0.1), h)
        p.curl(side, 70, 95, 35)
    y = -blade
    z = unit(r @ vec(-0.3, 0.2, 1) - y * np.dot(r @ vec(-0.3, 0.2, 1), y))
    return p, (np.stack([np.cross(y, z), y, z], 1), top)
