"""The skull: outline, hair and beard as layers over it, and the texture that goes round it."""
import numpy as np
from maths import TAU, curve, smooth

LOW, HIGH = 1.330, 1.725
_RINGS = [(0, .030, .045, .030), (.03, .066, .074, .026), (.10, .104, .106, .017), (.20, .130, .129, .009), (.33, .145, .143, .004),
          (.48, .148, .150, 0), (.62, .151, .154, -.003), (.75, .144, .148, -.005), (.86, .120, .125, -.006), (.94, .083, .086, -.006),
          (.985, .042, .043, -.006), (1, .008, .008, -.006)]


def outline(t):
    """At heights 0 (chin) to 1 (crown): half width, half depth, middle's z."""
    return curve(_RINGS, np.atleast_1d(t))


def height(t):
    return LOW + t * (HIGH - LOW)


# The texture of a head, 512 x 512. The upper three quarters go round it from -135 to +135 degrees; the back of the
# head takes the edge. Below lie the eye and patches of plain colour.
SIZE, FACE = 512, .75
AROUND = np.radians(270)
PATCHES = ["skin", "lid", "hair", "brow", "lash", "white", "extra", "extra2"]


def patch(name):
    return .25 + (PATCHES.index(name) + .5) * .09375, .875


def unwrapped(angle, t):
    """angle: 0 at the character's left, a quarter turn at the front."""
    off = (np.pi / 2 - angle + np.pi) % TAU - np.pi
    return np.clip(.5 - off / AROUND, .002, .998), (1 - np.clip(t, 0, 1)) * FACE


# ---- hair -------------------------------------------------------------------------------------------------------
# How thick the hair is at an angle and height; below zero it lies under the skin. So a hair line needs no modelling.

def _hair(angle, t, line=.40, rise=.34, back=-.35, front=.72, thick=.018, crown=.010, edge=.07):
    f = np.sin(angle)
    d = t - (line + rise * smooth(back, front, f))
    return thick * smooth(0, edge, d) - .012 * (1 - smooth(-.03, .02, d)) + crown * smooth(.7, 1, t)


def _on(hair, more):
    """Adds curls and the like, but only where there is hair."""
    return hair + more * smooth(.002, .014, hair)


def _curls(angle, t, size, around=9, rows=7):
    return size * np.sin(angle * around + np.floor(t * rows) * 1.7) * np.sin(t * rows * np.pi)


HAIR = {
    "none": None,
    "buzz": lambda a, t: _hair(a, t, .44, .30, thick=.006, crown=0, edge=.05),
    "short": lambda a, t: _hair(a, t, thick=.020),
    "quiff": lambda a, t: _hair(a, t, thick=.015) + .052 * smooth(.70, .88, t) * smooth(-.3, .9, np.sin(a)),
    "side": lambda a, t: _hair(a, t, rise=.30 + .10 * np.cos(a), thick=.017) + .034 * smooth(.70, .92, t) * smooth(-.8, .9, -np.cos(a)),
    "afro": lambda a, t: _hair(a, t, .36, .34, thick=.075, crown=.03, edge=.14),
    "curly": lambda a, t: _on(_hair(a, t, .36, .36, thick=.040, crown=.012, edge=.08), _curls(a, t, .012)),
    "mohawk": lambda a, t: _hair(a, t, .44, .30, thick=.005, crown=0, edge=.05) + .075 * smooth(.62, .86, t) * smooth(.42, .12, np.abs(np.cos(a))),
    "spikes": lambda a, t: _hair(a, t, thick=.018) + .040 * smooth(.66, .8, t) * (.5 + .5 * np.sin(a * 7)) * smooth(1.0, .9, t),
    "bob": lambda a, t: _hair(a, t, .10, .64, -.10, .62, thick=.034, crown=.010),
    "long": lambda a, t: _hair(a, t, -.02, .74, -.10, .55, thick=.028, crown=.012),
    "parted": lambda a, t: _hair(a, t, .22, .52, -.1, .75, thick=.026) - .014 * smooth(.16, .0, np.abs(np.cos(a) - .35)) * smooth(.72, .8, t) * (np.sin(a) > 0),
    "topknot": lambda a, t: _hair(a, t, .42, .34, thick=.012, crown=.006),
    "ponytail": lambda a, t: _hair(a, t, .36, .38, -.3, .7, thick=.016, crown=.008),
    "braids": lambda a, t: _on(_hair(a, t, .36, .36, thick=.018, crown=0), .008 * np.abs(np.sin(a * 8))),
    "turban": lambda a, t: _hair(a, t, .50, .20, -.6, .8, thick=.048, crown=.018, edge=.09) + .006 * np.abs(np.sin(t * 26 + np.abs(np.cos(a)) * 5)) * smooth(.5, .6, t) * (t > .7),
    "scarf": lambda a, t: _hair(a, t, .02, .70, .35, .80, thick=.026, crown=.012, edge=.05),
    "bald": lambda a, t: np.where(t > .70, -.012, _hair(a, t, .40, .5, -.1, .5, thick=.012, crown=0, edge=.05)),
}


def beard(kind):
    """full, big, goatee, moustache, chin, sides"""
    def thickness(angle, t):
        front, x = np.sin(angle), np.abs(np.cos(angle))
        top = np.interp(x, [0, .16, .27, .36, .6, .9, 1.01], [.165, .17, .235, .255, .27, .40, .44])
        chin = smooth(.018, -.018, t - top) * smooth(-.1, .05, front)
        lip = smooth(0, .012, .036 - np.abs(t - .300 + x * x * .55)) * (x < .30) * (front > 0)
        if kind == "moustache":
            cover = lip * 1.15
        elif kind == "goatee":
            cover = np.maximum(chin * smooth(.42, .30, x), lip * .75)
        elif kind == "chin":
            cover = chin * smooth(.30, .20, x) * smooth(.22, .17, t)
        elif kind == "sides":
            cover = chin * smooth(.34, .48, x)
        else:
            cover = np.maximum(chin, lip * .75)
        thick = {"big": .034, "moustache": .021}.get(kind, .017)
        return thick * cover - .010 * (1 - cover)
    return thickness
