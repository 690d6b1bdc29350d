"""Writes the files that the game reads. Only here are right-handed models turned into the game's left-handed frame."""
import os
import shutil
import struct

import numpy as np
from PIL import Image

ROOT = os.path.abspath(os.path.join(os.path.dirname(__file__), "..", ".."))


def path(*parts):
    p = os.path.join(ROOT, *parts)
    os.makedirs(os.path.dirname(p), exist_ok=True)
    return p


def clear(*parts):
    """Removes everything of an earlier run."""
    shutil.rmtree(os.path.join(ROOT, *parts), ignore_errors=True)


def write_table(name, columns, rows):
    text = lambda v: f"{v + 0:g}" if isinstance(v, (int, float)) else str(v)
    with open(path("data", "tables", name + ".tsv"), "w", encoding="utf-8") as f:
        f.write("# Written by ./dev art: a change belongs into tools/art.\n")
        for row in [columns.split(), *rows]:
            f.write("\t".join(text(v) for v in row) + "\n")


def write_mesh(name, mesh, scale=1.0):
    """mesh: p, n, t, c (with occlusion in the fourth place), i and, if skinned, bones and weights (two a vertex)."""
    p, n = mesh.p * scale * (-1, 1, 1), mesh.n * (-1, 1, 1)
    v = np.zeros(len(p), [("p", "<f4", 3), ("n", "i1", 4), ("t", "<f2", 2), ("c", "u1", 4), ("b", "u1", 2), ("w", "u1", 2)])
    v["p"] = p
    v["n"][:, :3] = np.round(n * 127)
    v["t"] = mesh.t
    v["c"] = np.round(np.clip(mesh.c, 0, 1) * 255)
    skinned = mesh.bones is not None
    if skinned:
        first = np.round(mesh.weights[:, 0] * 255)
        v["b"], v["w"] = mesh.bones, np.stack([first, 255 - first], 1)
    v, back = np.unique(v, return_inverse=True)
    i = back.ravel()[mesh.i][:, [0, 2, 1]]  # negating x turned the faces inside out
    i = i[(i[:, 0] != i[:, 1]) & (i[:, 1] != i[:, 2]) & (i[:, 2] != i[:, 0])]
    order = np.unique(i.ravel(), return_index=True)  # vertices in order of first use: kind to caches and to packing
    rank = np.argsort(np.argsort(order[1]))
    used = np.full(len(v), -1)
    used[order[0]] = rank
    v, i = v[order[0][np.argsort(order[1])]], used[i]
    assert len(v) < 65536, name
    with open(path("assets", "meshes", name + ".mesh"), "wb") as f:
        f.write(struct.pack("<4sIII3f3f", b"MSH1", len(v), i.size, skinned, *v["p"].min(0), *v["p"].max(0)))
        f.write(v.tobytes())
        f.write(i.astype("<u2").tobytes())
    return len(i)


def write_picture(folder, name, image, colours=0):
    """colours: the size of a palette, which suits flat art; 0: no palette."""
    if image.mode == "RGBA" and image.getextrema()[3][0] == 255:
        image = image.convert("RGB")
    if colours:
        image = image.quantize(colours, method=Image.Quantize.FASTOCTREE if image.mode == "RGBA" else Image.Quantize.MEDIANCUT)
    image.save(path("assets", folder, name + ".png"), optimize=True)


def read_table(name):
    with open(path("data", "tables", name + ".tsv"), encoding="utf-8") as f:
        lines = [line.rstrip("\n").split("\t") for line in f if line.strip() and line[0] != "#"]
    return [dict(zip(lines[0], line)) for line in lines[1:]]


_pictures = {}


def read_picture(folder, name):
    """The same object for the same name: the preview keeps its textures by it."""
    key = path("assets", folder, name + ".png")
    if key not in _pictures:
        _pictures[key] = Image.open(key).convert("RGBA")
    return _pictures[key]
