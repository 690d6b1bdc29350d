"""Vectors, turns and smooth curves for the generators.

While modelling, a figure stands right-handed: y up, it looks along +z, its left is +x.
Only files.py knows the game's own left-handed frame."""
import numpy as np

TAU = 2 * np.pi
X, Y, Z = np.eye(3)


def vec(*a):
    return np.array(a, float)


def unit(v):
    v = np.asarray(v, float)
    return v / (np.linalg.norm(v) + 1e-12)


def smooth(a, b, x):
    """0 below a, 1 above b, no corner between."""
    t = np.clip((x - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)


def turn(axis, degrees):
    a, t = unit(axis), np.radians(degrees)
    k = np.array([[0, -a[2], a[1]], [a[2], 0, -a[0]], [-a[1], a[0], 0]])
    return np.eye(3) + np.sin(t) * k + (1 - np.cos(t)) * k @ k


def euler(x=0, y=0, z=0):
    return turn(Y, y) @ turn(X, x) @ turn(Z, z)


def frame(direction, hint):
    """Axes: the first is the direction, the second points towards the hint."""
    d = unit(direction)
    h = unit(hint - d * np.dot(d, hint))
    return np.stack([d, h, np.cross(d, h)], 1)


def curve(keys, at):
    """Smooth values between keys: rows of (position, value, value ...)."""
    k, at = np.array(keys, float), np.asarray(at, float)
    t = k[:, 0]
    i = np.clip(np.searchsorted(t, at, side="right") - 1, 0, len(t) - 2)
    h = t[i + 1] - t[i]
    s = (at - t[i]) / h
    columns = []
    for y in k[:, 1:].T:
        m = np.gradient(y, t)
        columns.append(
            (2 * s**3 - 3 * s**2 + 1) * y[i]
            + (s**3 - 2 * s**2 + s) * h * m[i]
            + (-2 * s**3 + 3 * s**2) * y[i + 1]
            + (s**3 - s**2) * h * m[i + 1]
        )
    return np.stack(columns, 1)
