"""The skull: outline, hair and beard as layers over it, and the texture round it."""
import numpy as np
from maths import TAU, curve, smooth

LOW, HIGH = 1.330, 1.725
_RINGS = [
    (0, 0.030, 0.045, 0.030),
    (0.03, 0.066, 0.074, 0.026),
    (0.10, 0.104, 0.106, 0.017),
    (0.20, 0.130, 0.129, 0.009),
    (0.33, 0.145, 0.143, 0.004),
    (0.48, 0.148, 0.150, 0),
    (0.62, 0.151, 0.154, -0.003),
    (0.75, 0.144, 0.148, -0.005),
    (0.86, 0.120, 0.125, -0.006),
    (0.94, 0.083, 0.086, -0.006),
    (0.985, 0.042, 0.043, -0.006),
    (1, 0.008, 0.008, -0.006),
]


def outline(t):
    """At heights 0 (chin) to 1 (crown): half width, half depth, middle's z."""
    return curve(_RINGS, np.atleast_1d(t))


def height(t):
    return LOW + t * (HIGH - LOW)


# The texture of a head, 512 x 512. The upper three quarters go round it from -135 to +135 degrees; the back of the
# head takes the edge. Below are the eye and patches of plain colour.
SIZE, FACE = 512, 0.75
AROUND = np.radians(270)
PATCHES = ["skin", "lid", "hair", "brow", "lash", "white", "extra", "extra2"]


def patch(name):
    return 0.25 + (PATCHES.index(name) + 0.5) * 0.09375, 0.875


def unwrapped(angle, t):
    """angle: 0 at the character's left, a quarter turn at the front."""
    off = (np.pi / 2 - angle + np.pi) % TAU - np.pi
    return np.clip(0.5 - off / AROUND, 0.002, 0.998), (1 - np.clip(t, 0, 1)) * FACE


# ---- hair -------------------------------------------------------------------------------------------------------
# The thickness of the hair at an angle and height. Below zero it is under the skin, so a hair line needs no modelling.


def _hair(angle, t, line=0.40, rise=0.34, back=-0.35, front=0.72, thick=0.018, crown=0.010, edge=0.07):
    f = np.sin(angle)
    d = t - (line + rise * smooth(back, front, f))
    return thick * smooth(0, edge, d) - 0.012 * (1 - smooth(-0.03, 0.02, d)) + crown * smooth(0.7, 1, t)


def _on(hair, more):
    """Adds curls and the like, but only where there is hair."""
    return hair + more * smooth(0.002, 0.014, hair)


def _curls(angle, t, size, around=9, rows=7):
    return size * np.sin(angle * around + np.floor(t * rows) * 1.7) * np.sin(t * rows * np.pi)


HAIR = {
    "none": None,
    "buzz": lambda a, t: _hair(a, t, 0.44, 0.30, thick=0.006, crown=0, edge=0.05),
    "short": lambda a, t: _hair(a, t, thick=0.020),
    "quiff": lambda a, t: _hair(a, t, thick=0.015) + 0.052 * smooth(0.70, 0.88, t) * smooth(-0.3, 0.9, np.sin(a)),
    "side": lambda a, t: _hair(a, t, rise=0.30 + 0.10 * np.cos(a), thick=0.017)
    + 0.034 * smooth(0.70, 0.92, t) * smooth(-0.8, 0.9, -np.cos(a)),
    "afro": lambda a, t: _hair(a, t, 0.36, 0.34, thick=0.075, crown=0.03, edge=0.14),
    "curly": lambda a, t: _on(_hair(a, t, 0.36, 0.36, thick=0.040, crown=0.012, edge=0.08), _curls(a, t, 0.012)),
    "mohawk": lambda a, t: _hair(a, t, 0.44, 0.30, thick=0.005, crown=0, edge=0.05)
    + 0.075 * smooth(0.62, 0.86, t) * smooth(0.42, 0.12, np.abs(np.cos(a))),
    "spikes": lambda a, t: _hair(a, t, thick=0.018) + 0.040 * smooth(0.66, 0.8, t) * (0.5 + 0.5 * np.sin(a * 7)) * smooth(1.0, 0.9, t),
    "bob": lambda a, t: _hair(a, t, 0.10, 0.64, -0.10, 0.62, thick=0.034, crown=0.010),
    "long": lambda a, t: _hair(a, t, -0.02, 0.74, -0.10, 0.55, thick=0.028, crown=0.012),
    "parted": lambda a, t: _hair(a, t, 0.22, 0.52, -0.1, 0.75, thick=0.026)
    - 0.014 * smooth(0.16, 0.0, np.abs(np.cos(a) - 0.35)) * smooth(0.72, 0.8, t) * (np.sin(a) > 0),
    "topknot": lambda a, t: _hair(a, t, 0.42, 0.34, thick=0.012, crown=0.006),
    "ponytail": lambda a, t: _hair(a, t, 0.36, 0.38, -0.3, 0.7, thick=0.016, crown=0.008),
    "braids": lambda a, t: _on(_hair(a, t, 0.36, 0.36, thick=0.018, crown=0), 0.008 * np.abs(np.sin(a * 8))),
    "turban": lambda a, t: _hair(a, t, 0.50, 0.20, -0.6, 0.8, thick=0.048, crown=0.018, edge=0.09)
    + 0.006 * np.abs(np.sin(t * 26 + np.abs(np.cos(a)) * 5)) * smooth(0.5, 0.6, t) * (t > 0.7),
    "scarf": lambda a, t: _hair(a, t, 0.02, 0.70, 0.35, 0.80, thick=0.026, crown=0.012, edge=0.05),
    "bald": lambda a, t: np.where(t > 0.70, -0.012, _hair(a, t, 0.40, 0.5, -0.1, 0.5, thick=0.012, crown=0, edge=0.05)),
}


def beard(kind):
    """full, big, goatee, moustache, chin, sides"""

    def thickness(angle, t):
        front, x = np.sin(angle), np.abs(np.cos(angle))
        top = np.interp(x, [0, 0.16, 0.27, 0.36, 0.6, 0.9, 1.01], [0.165, 0.17, 0.235, 0.255, 0.27, 0.40, 0.44])
        chin = smooth(0.018, -0.018, t - top) * smooth(-0.1, 0.05, front)
        lip = smooth(0, 0.012, 0.036 - np.abs(t - 0.300 + x * x * 0.55)) * (x < 0.30) * (front > 0)
        if kind == "moustache":
            cover = lip * 1.15
        elif kind == "goatee":
            cover = np.maximum(chin * smooth(0.42, 0.30, x), lip * 0.75)
        elif kind == "chin":
            cover = chin * smooth(0.30, 0.20, x) * smooth(0.22, 0.17, t)
        elif kind == "sides":
            cover = chin * smooth(0.34, 0.48, x)
        else:
            cover = np.maximum(chin, lip * 0.75)
        thick = {"big": 0.034, "moustache": 0.021}.get(kind, 0.017)
        return thick * cover - 0.010 * (1 - cover)

    return thickness
