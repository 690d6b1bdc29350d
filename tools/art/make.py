"""Makes the game's art.  ./dev art [PART...]   parts: see PARTS; none: all. `sheet [NAME...]` draws contact sheets."""
import importlib
import sys
import time

PARTS = {
    "figure": ("figure.tables", "figure.match_meshes", "figure.textures", "templates.write", "templates.write_heads"),
    "menu_figure": ("figure.menu_meshes",),
    "ground": ("ground.textures", "ground.meshes"),
    "stadium": (
        "stadium.textures",
        "turf.textures",
        "fans.textures",
        "stadium.meshes",
        "endings.meshes",
        "gulls.meshes",
        "stadium.tables",
        "templates.write_stadium",
    ),
    "ui": (
        "ui.write",
        "icons.write",
        "menu.write",
        "bags.write",
        "lucky_wheel.write",
        "badges.write",
        "line_up.write",
        "wardrobe.write",
        "fans.menu",
    ),
    "pictures": (
        "pictures.avatars",
        "pictures.arenas",
        "pictures.vistas",
        "pictures.covers",
        "pictures.portraits",
        "pictures.large_portraits",
        "opening.write",
    ),
    "posters": ("posters.write",),
    "fonts": ("fonts.write",),
    "sounds": ("sounds.write",),
    "tutorial": ("tutorial.write",),
    "voice": ("voice.write",),
    "films": ("films.write",),
    "materials": ("materials.table",),
}


def run(step):
    module, name = step.rsplit(".", 1)
    began = time.time()
    getattr(importlib.import_module(module), name)()
    print(f"{step}: {time.time() - began:.1f} s", flush=True)


if __name__ == "__main__":
    wanted = sys.argv[1:] or list(PARTS)
    if wanted[0] == "sheet":
        import sheets

        sheets.draw(wanted[1:])
    else:
        for part in wanted:
            if part not in PARTS:
                sys.exit(f"No part {part}. There are: {', '.join(PARTS)}")
            for step in PARTS[part]:
                run(step)
