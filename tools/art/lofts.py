"""Solid shapes from rings. A part is a row of rings (centre, two axes, two radii). Overlapping parts look like sewn clothes,
so they need no stitching. Two nearly equal rings make a crisp hem."""
import numpy as np
from maths import TAU, X, Z, curve, unit
from skeleton import INDEX

FAR, MATCH, MENU, PORTRAIT = 0.2, 0.5, 1, 2  # levels of detail
detail = MENU


def set_detail(level):
    global detail
    detail = level


class Mesh:
    def __init__(self, p, n, t, c, i, bones=None, weights=None):
        self.p, self.n, self.t, self.c, self.i, self.bones, self.weights = p, n, t, c, i, bones, weights


class Shape:
    """Collects parts. `uv` and `colour` apply to the next parts; `skin` says which bones move them."""

    def __init__(self):
        self.parts = []
        self.uv, self.colour, self.skin, self.kind = (0.5, 0.5), (1.0, 1.0, 1.0), None, ""

    def paint(self, uv=None, colour=(1.0, 1.0, 1.0)):
        self.uv, self.colour = uv or self.uv, colour
        return self

    def on(self, skin, kind=""):
        """skin: function from points to (bones, weights); kind: how skeleton.warp treats the part."""
        self.skin, self.kind = skin, kind
        return self

    def add(self, p, i, t=None, c=None):
        p = np.asarray(p, float)
        t = np.broadcast_to(self.uv if t is None else t, (len(p), 2)).astype(float)
        c = np.broadcast_to(self.colour if c is None else c, (len(p), 3)).astype(float)
        self.parts.append([p, np.asarray(i, int), t.copy(), c.copy(), self.skin, self.kind])

    def mesh(self, warp=None, weld=False):
        """Joins the parts. Normals are smooth within a part, or over all of it with `weld`."""
        out, base = [], 0
        for k, (p, i, t, c, skin, kind) in enumerate(self.parts):
            bones, weights = skin(p) if skin else (np.zeros((len(p), 2), int), np.tile([1.0, 0.0], (len(p), 1)))
            out.append((warp(p, kind) if warp else p, i + base, t, c, bones, weights, np.full(len(p), 0 if weld else k)))
            base += len(p)
        p, i, t, c, bones, weights, part = (np.concatenate(a) for a in zip(*out))
        faces = np.cross(p[i[:, 1]] - p[i[:, 0]], p[i[:, 2]] - p[i[:, 0]])
        i = i[np.linalg.norm(faces, axis=1) > 1e-11]
        faces = np.cross(p[i[:, 1]] - p[i[:, 0]], p[i[:, 2]] - p[i[:, 0]])
        _, same = np.unique(np.column_stack([np.round(p * 20000), part]), axis=0, return_inverse=True)
        same = same.ravel()
        n = np.zeros((same.max() + 1, 3))
        for k in range(3):
            np.add.at(n, same[i[:, k]], faces)
        n = n[same]
        n /= np.linalg.norm(n, axis=1, keepdims=True) + 1e-12
        skinned = any(part[4] for part in self.parts)
        c = np.column_stack([c, np.ones(len(c))])
        return Mesh(p, n, t, c, i, bones if skinned else None, weights if skinned else None)


def _thinned(rings, keep):
    """Drops the rings that are missed least."""
    rings = list(rings)
    while len(rings) > max(keep, 2):
        r = np.array(rings)
        missed = [np.abs(r[k] - (r[k - 1] + r[k + 1]) / 2).sum() for k in range(1, len(r) - 1)]
        rings.pop(1 + int(np.argmin(missed)))
    return np.array(rings)


def loft(shape, centres, u, w, ru, rw, sides=12, power=2.0, box=None, colours=None, caps="", swell=None, along=None, crisp=False):
    """Skin over rings. `power`: 2 round, higher squarer. `box` (u0, v0, u1, v1): its place in a texture, else the
    shape's own spot. `caps`: "a", "b" close the ends. `swell(angle, ring)` scales radii. `crisp` keeps every ring."""
    c = np.asarray(centres, float)
    m = len(c)
    wide = lambda a, k: np.broadcast_to(np.asarray(a, float).reshape(-1, k) if k > 1 else np.asarray(a, float), (m, k) if k > 1 else (m,))
    along = np.linspace(0, 1, m) if along is None else np.asarray(along, float)
    rings = np.column_stack([c, wide(u, 3), wide(w, 3), wide(ru, 1), wide(rw, 1), wide(power, 1), along])
    free = swell is None and colours is None and not crisp and m > 3
    if free and detail > 1:
        rings = curve(np.column_stack([np.arange(m), rings]), np.linspace(0, m - 1, (m - 1) * 2 + 1))
        rings[:, 9:11] = np.maximum(rings[:, 9:11], 0)
    elif free and detail < 1:
        rings = _thinned(rings, round(m * (0.6 if detail >= MATCH else 0.42)))
    if not crisp:
        sides = max(5 if detail >= MATCH else 4, round(sides * (detail if detail > 1 else detail**0.6)))
    c, u, w, ru, rw, power, along = rings[:, :3], rings[:, 3:6], rings[:, 6:9], rings[:, 9], rings[:, 10], rings[:, 11], rings[:, 12]
    m, q = len(c), sides + 1
    angle = np.linspace(0, TAU, q)
    cos, sin = np.cos(angle), np.sin(angle)
    p, t = [], []
    for k in range(m):
        r = (np.abs(cos) ** power[k] + np.abs(sin) ** power[k]) ** (-1 / power[k])
        if swell:
            r = r * swell(angle, k)
        p.append(c[k] + np.outer(cos * r * ru[k], u[k]) + np.outer(sin * r * rw[k], w[k]))
        if box:
            t.append(np.stack([box[0] + (box[2] - box[0]) * np.linspace(1, 0, q), np.full(q, box[1] + (box[3] - box[1]) * along[k])], 1))
    p, t = np.concatenate(p), np.concatenate(t) if box else None
    col = np.repeat(np.asarray(colours, float), q, 0) if colours is not None else None
    a = (np.arange(m - 1)[:, None] * q + np.arange(sides)).ravel()
    faces = np.concatenate([np.stack([a, a + q, a + 1], 1), np.stack([a + 1, a + q, a + q + 1], 1)])
    for end, ring in (("a", 0), ("b", m - 1)):
        if end in caps:
            o, hub = ring * q, len(p)
            p = np.vstack([p, c[ring]])
            t = np.vstack([t, t[o : o + q].mean(0)]) if box else None
            col = np.vstack([col, col[o]]) if col is not None else None
            ring_faces = [(hub, o + k, o + k + 1) if end == "a" else (hub, o + k + 1, o + k) for k in range(sides)]
            faces = np.vstack([faces, ring_faces])
    g = p[faces]
    outwards = (np.cross(g[:, 1] - g[:, 0], g[:, 2] - g[:, 0]) * (g.mean(1) - c.mean(0))).sum()
    shape.add(p, faces if outwards > 0 else faces[:, [0, 2, 1]], t, col)
    return p


def egg(shape, centre, radii, sides=10, rings=7, axes=np.eye(3), **more):
    a = np.linspace(0.02, np.pi - 0.02, rings)
    c = np.array(centre) + np.outer(-np.cos(a) * radii[1], axes[:, 1])
    return loft(shape, c, axes[:, 0], axes[:, 2], np.sin(a) * radii[0], np.sin(a) * radii[2], sides, **more)


def tube(shape, points, radius, sides=6, flat=1.0, caps="ab", power=2.0, **more):
    """Round rod along points."""
    p = np.array(points, float)
    r = np.broadcast_to(radius, len(p))
    d = np.gradient(p, axis=0)
    u, us = np.cross(d[0], Z if abs(unit(d[0])[2]) < 0.9 else X), []
    for step in d:
        u = unit(u - step * np.dot(u, step) / np.dot(step, step))
        us.append(u)
    ws = [unit(np.cross(step, u)) for step, u in zip(d, us)]
    return loft(shape, p, us, ws, r, r * flat, sides, power, caps=caps, **more)


def sheet(shape, grid, both=True, back_colour=None):
    """Thin surface through a grid of points (rows, columns, 3), seen from both sides."""
    m, n = grid.shape[:2]
    p = grid.reshape(-1, 3)
    a = (np.arange(m - 1)[:, None] * n + np.arange(n - 1)).ravel()
    faces = np.concatenate([np.stack([a, a + 1, a + n], 1), np.stack([a + 1, a + n + 1, a + n], 1)])
    shape.add(p, faces)
    if both:
        shape.add(p, faces[:, [0, 2, 1]], c=back_colour)


def rounded_box(shape, centre, size, r, steps=3):
    """A cube's grid pushed onto a rounded hull."""
    h = np.array(size, float) / 2
    g = np.concatenate([np.linspace(0, 1, steps), np.linspace(0, 1, steps) + 2])
    place = lambda a, half: np.where(a <= 1, -half + r * a, half - r + r * (a - 2))
    for axis in range(3):
        for sign in (1, -1):
            a, b = (axis + 1) % 3, (axis + 2) % 3
            u, w = np.meshgrid(g, g, indexing="ij")
            p = np.zeros((len(g), len(g), 3))
            p[..., a], p[..., b], p[..., axis] = place(u, h[a]), place(w, h[b]), sign * h[axis]
            core = np.clip(p, -(h - r), h - r)
            d = p - core
            p = (core + r * d / (np.linalg.norm(d, axis=-1, keepdims=True) + 1e-9) + centre).reshape(-1, 3)
            n = len(g)
            k = (np.arange(n - 1)[:, None] * n + np.arange(n - 1)).ravel()
            faces = np.concatenate([np.stack([k, k + n, k + 1], 1), np.stack([k + 1, k + n, k + n + 1], 1)])
            shape.add(p, faces if sign > 0 else faces[:, [0, 2, 1]])


# ---- which bones move a point ----------------------------------------------------------------------------------


def rigid(bone):
    return lambda p: (np.tile([INDEX[bone], INDEX[bone]], (len(p), 1)), np.tile([1.0, 0.0], (len(p), 1)))


def chain(first, *links):
    """Hand-over along a limb. A link is (bone, joint position, direction, half the width of the bend)."""
    from maths import smooth

    def skin(p):
        w = np.zeros((len(p), len(INDEX)))
        w[:, INDEX[first]] = 1
        for bone, joint, direction, width in links:
            share = smooth(-width, width, (p - joint) @ unit(direction))[:, None]
            w *= 1 - share
            w[:, INDEX[bone]] += share[:, 0]
        return strongest(w)

    return skin


def strongest(w):
    order = np.argsort(-w, 1, kind="stable")[:, :2]
    v = np.take_along_axis(w, order, 1)
    return order, v / v.sum(1, keepdims=True)
