"""The skeleton of all cricketers. Bodies are modelled at natural proportions (1.65 m) and then warped to the game's: short legs,
a big head, big hands. Joints and vertices are warped in the same way."""
import numpy as np
from maths import Y, Z, unit, vec

ARM = unit((0.62, -0.785, 0))  # the left arm at rest hangs 52 degrees below level
PALM = vec(-0.785, -0.62, 0)  # where the left palm looks
GAME_SCALE = 1.2  # 2.0 m tall in the match
LEGS, HEAD, HANDS = 0.895, vec(1.17, 1.09, 1.13), 1.16
HIP = 0.76


def _joints():
    rows = [
        ("Hip_Root", "", (0, 0.80, 0)),
        ("Spine1", "Hip_Root", (0, 0.93, 0)),
        ("Spine2", "Spine1", (0, 1.06, 0)),
        ("Neck", "Spine2", (0, 1.265, -0.005)),
        ("Head", "Neck", (0, 1.33, 0)),
    ]
    shoulder = vec(0.176, 1.182, -0.005)
    elbow = shoulder + ARM * 0.235
    wrist = elbow + ARM * 0.228
    for side, s in (("L", 1), ("R", -1)):
        at = lambda p: tuple(np.array(p) * (s, 1, 1))
        finger = lambda n: f"{side}_Index_Finger{n}"
        joint = lambda part: f"{part}_JNT_IK_{side}"
        rows += [
            (f"Clavical_{side}", "Spine2", at((0.05, 1.20, 0))),
            (joint("Shoulder"), f"Clavical_{side}", at(shoulder)),
            (joint("Elbow"), joint("Shoulder"), at(elbow)),
            (joint("Wrist"), joint("Elbow"), at(wrist)),
            (finger(1), joint("Wrist"), at(wrist + ARM * 0.085)),
            (finger(2), finger(1), at(wrist + ARM * 0.135)),
            (finger(3), finger(2), at(wrist + ARM * 0.167)),
            (f"{side}_Thumb", joint("Wrist"), at(wrist + ARM * 0.03 + Z * 0.035)),
            (joint("Hip"), "Hip_Root", at((0.088, 0.76, 0))),
            (joint("Knee"), joint("Hip"), at((0.098, 0.425, 0.008))),
            (joint("Ankle"), joint("Knee"), at((0.105, 0.085, -0.015))),
            (f"{side}_Toe", joint("Ankle"), at((0.112, 0.03, 0.105))),
        ]
    return rows


ROWS = _joints()
NAMES = [n for n, _, _ in ROWS]
INDEX = {n: i for i, n in enumerate(NAMES)}
PARENT = {n: p for n, p, _ in ROWS}
NATURAL = {n: np.array(p) for n, _, p in ROWS}


def warp(p, part=""):
    """From natural proportions to the game's. Parts: "head", "handL", "handR", "" for all else."""
    p = np.array(p, float)
    y = p[..., 1]
    if part == "head":
        j = NATURAL["Head"]
        return j - Y * (HIP * (1 - LEGS) + 0.030) + (p - j) * HEAD
    if part.startswith("hand"):
        j = NATURAL[f"Wrist_JNT_IK_{part[4]}"]
        return j - Y * HIP * (1 - LEGS) + (p - j) * HANDS
    p[..., 1] = np.where(y < HIP, y * LEGS, y - HIP * (1 - LEGS))
    return p


def _part_of(name):
    if name == "Head":
        return "head"
    if "Finger" in name or "Thumb" in name or "Wrist" in name:
        return "hand" + (name[0] if name[1] == "_" else name[-1])
    return ""


REST = {n: warp(p, _part_of(n)) for n, p in NATURAL.items()}


def table():
    """Rows for the game: left-handed, 2.0 m tall."""
    return [(n, PARENT[n] or "-", *(round(float(c), 4) for c in REST[n] * GAME_SCALE * (-1, 1, 1))) for n in NAMES]
