"""Makes the whole cricketer: meshes, textures, and the tables that assign them to characters."""
import numpy as np

import body
import files
import gear
import heads
import jerseys
import lofts
import preview
import skeleton
from paint import rgb
from people import PEOPLE, SKINS, build
from skeleton import GAME_SCALE, warp


def write(name, mesh, folder):
    return files.write_mesh(folder + name, mesh, GAME_SCALE)


def meshes(folder, detail, rays, ending=""):
    """folder: "figure/" for the match, "figure_fine/" for menus. The ending "_far" is for figures that look small."""
    lofts.set_detail(detail)
    plain = {**PEOPLE[0], "beard": "", "specs": "", "jaw": 1.0, "woman": False}  # the head to which shared parts are fitted
    if not ending:
        files.clear("assets", "meshes", folder)
    trunk, face = body.body(body.BUILDS[0], (1, 1, 1)), heads.head(plain)
    worn = dict(hands=body.hands(), wristbands=body.wristbands(), shoes=body.shoes(body.SHOES[0]))
    count = {}

    def make(name, mesh, beside):
        if len(mesh.i) > 2:
            preview.shade_hollows([mesh, *beside], [mesh], rays)
        if ending:  # with few rings, some faces fold under the skin
            corners = mesh.p[mesh.i]
            outwards = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
            mesh.i = mesh.i[(outwards * mesh.n[mesh.i].sum(1)).sum(1) > 0]
        count[name] = write(name + ending, mesh, folder)

    for k, shape in enumerate(body.BUILDS):
        for tone, skin in enumerate(SKINS):
            whole = body.body(shape, rgb(skin))
            make(f"body_{k}_{tone}", whole, [face, worn["hands"], worn["shoes"]])
            write(f"body_{k}_{tone}_mirrored{ending}", body.mirrored(whole), folder)
    make("hands", worn["hands"], [trunk])
    make("wristbands", worn["wristbands"], [trunk, worn["hands"]])
    for k, look in enumerate(body.SHOES):
        make(f"shoes_{k}", body.shoes(look), [trunk])
    make("pads", gear.pads(), [trunk, worn["shoes"]])
    make("gloves", gear.gloves(), [trunk])
    make("keeper_gloves", gear.gloves(keeper=True), [trunk])
    make("cap", gear.cap(), [face])
    make("helmet", gear.helmet(), [face, trunk])
    make("bat", gear.bat(gear.BATS["bat"]), [])
    for style, band in sorted({(p["hair"], p["band"]) for p in PEOPLE}):
        make(f"hair_{style}{band and '_' + band}", heads.hair(style, band).mesh(warp), [face, trunk])
        make(f"under_{style}", heads.hair(style, hat=True).mesh(warp), [face, trunk])
    for i, p in enumerate(PEOPLE):
        make(f"head_{i:02}", heads.head(p), [heads.hair(p["hair"], p["band"]).mesh(warp), trunk])
    batter = sum(count[n] for n in ("body_0_0", "head_00", "under_short", "shoes_0", "pads", "gloves", "helmet", "bat"))
    print(f"{folder}{ending}: a batter has {batter} triangles")


def tables():
    files.write_table("skeleton", "name parent x y z", skeleton.table())
    files.write_table(
        "figures",
        "character body head hair under_hat material hands open_face",
        [
            (
                i,
                f"figure/body_{build(i)}_{p['tone']}",
                f"figure/head_{i:02}",
                f"figure/hair_{p['hair']}{p['band'] and '_' + p['band']}",
                f"figure/under_{p['hair']}",
                f"head_{i:02}",
                p["tone"],
                int(not p["beard"] and not p["specs"]),  # whether the face shows moods
            )
            for i, p in enumerate(PEOPLE)
        ],
    )


def textures():
    for i, p in enumerate(PEOPLE):
        files.write_picture("textures", f"heads/{i:02}", heads.texture(p), 160)
        files.write_picture("textures", f"heads/{i:02}_beaten", heads.mood(p, "sad"))
        files.write_picture("textures", f"heads/{i:02}_firm", heads.mood(p, "firm"))
        files.write_picture("textures", f"heads/{i:02}_roars", heads.mood(p, "roar"))
    for tone in range(len(SKINS)):
        files.write_picture("textures", f"heads/laughing_{tone}", heads.laughing_eyes(tone))
    for i in range(len(jerseys.JERSEYS)):
        files.write_picture("textures", f"jerseys/{i:02}", jerseys.texture(i, with_number=False), 96)
    for i in range(1, len(PEOPLE) + 1):
        files.write_picture("textures", f"numbers/{i}", jerseys.number(i), 16)


def _as_light(colour):
    """Tints of lit surfaces are multiplied with light, not with the screen's colours."""
    return "#" + "".join(f"{round(c**2.2 * 255):02x}" for c in rgb(colour))


def materials():
    """name, texture, gloss, metal, mode, tint"""
    rows = [(f"head_{i:02}", f"textures/heads/{i:02}", 0.14, 0, "lit", "") for i in range(80)]
    rows += [(f"hands_{i}", "", 0.12, 0, "lit", _as_light(skin)) for i, skin in enumerate(SKINS)]
    rows += [
        ("batting_kit", "textures/jerseys/01", 0.06, 0, "lit", ""),
        ("fielding_kit", "textures/jerseys/02", 0.06, 0, "lit", ""),
        ("shoes", "", 0.25, 0, "lit", ""),
        ("bat", "", 0.3, 0, "lit", ""),
    ]
    return rows


def match_meshes():
    meshes("figure/", lofts.MATCH, 32)
    meshes("figure/", lofts.FAR, 24, "_far")


def menu_meshes():
    meshes("figure_fine/", lofts.MENU, 48)
