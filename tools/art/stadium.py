"""All files of the stadiums."""
import files
import preview
from boards import BOARDS, board_texture, boards, boards_back
from crowd import before_them, fan, neighbours, spectators
from horizon import Horizon, sky_texture, surroundings
from lofts import set_detail
from maths import Y, unit
from stadium_looks import LOOKS, TIMES
from stands import floodlight, masts, roofs, stands
from turf import apron, earth, file_of, lawn_of


def textures():
    put = lambda name, image, colours=0: files.write_picture("textures", name, image, colours)
    for k in range(len(BOARDS)):
        put(f"boards_{k}", board_texture(k), 32)
    for time in TIMES:
        put(f"sky_{time}", sky_texture(time).convert("RGB"), 0)
    for kind in sorted({look["back"] for look in LOOKS}):
        put(f"back_{kind}", Horizon(kind).s.image(), 96)


def _shine(mesh):
    mesh.c[:, 3] = 1
    return mesh


def meshes():
    set_detail(1)
    files.clear("assets", "meshes", "stadium")
    sky, back = surroundings()
    files.write_mesh("stadium/sky", sky)
    files.write_mesh("stadium/back", back)
    for k in range(5):
        files.write_mesh(f"stadium/boards_{k}", boards(k))
    files.write_mesh("stadium/boards_back", boards_back())
    for i, look in enumerate(LOOKS):
        name, (building, crowd, lamps) = f"stadium/{i:02}/", stands(look)
        shaded = [c for c in crowd if c]
        preview.shade_hollows([building, *shaded], rays=48, size=1024, least=0.45)
        for section in shaded:  # keeps the spectators visible
            section.c[:, 3] = 0.95 + 0.05 * section.c[:, 3]
            section.n = unit(section.n * 0.7 + Y)  # also with the sun behind them
        files.write_mesh(name + "stands", building)
        for k, section in enumerate(crowd):
            if section:
                files.write_mesh(name + f"crowd_{k}", section)
        if lamps:
            files.write_mesh(name + "lamps", _shine(lamps))
        files.write_mesh(name + "grass", lawn_of(look))
        if look.get("apron"):
            files.write_mesh(name + "apron", apron(look))
        for layer, shade in enumerate(("light", "medium", "dark")):
            files.write_mesh(f"stadium/crowd/{shade}_{i:02}", spectators(layer, look))
    for layer in range(3):
        files.write_mesh(f"stadium/crowd/hands_{layer}", spectators(layer, LOOKS[12], arms=1))
        files.write_mesh(f"stadium/crowd/neighbours_{layer}", neighbours(layer, 0))
        files.write_mesh(f"stadium/crowd/neighbours_aside_{layer}", neighbours(layer, 0.9))
        files.write_mesh(f"stadium/crowd/before_them_{layer}", before_them(layer))
    for k in range(11):
        files.write_mesh(f"stadium/fan_{k}", fan(k))


def tables():
    files.write_table(
        "stadiums",
        "index name time lawn pitch earth rope stands lamps masts",
        [
            (
                i,
                look["name"],
                look["time"],
                "turf/" + file_of(look["name"]),
                "pitches/" + file_of(look["soil"]),
                earth(look),
                look["rope"],
                " ".join(f"{a:g} {b:g}" for a, b, tiers, _ in look["arcs"] if tiers),
                " ".join(f"{v:g}" for v in floodlight(look)),
                " ".join(f"{a:.4f}" for a in masts(look)),
            )
            for i, look in enumerate(LOOKS)
        ],
    )
    files.write_table("stadium_roofs", "stadium turn out up", list(roofs()))
    row = lambda v: ", ".join(f"{x:g}" for x in v)
    files.write_table(
        "daylight",
        "time to_sun sun sky ground haze haze_density",
        [
            (name, row(t["sun"]), row(t["sunlight"]), row(t["sky"]), row(t["ground"]), row(t["haze"]), t["thickness"])
            for name, t in TIMES.items()
        ],
    )


def materials():
    rows = [
        ("stands", "", 0.05, 0, "lit", ""),
        ("lamps", "", 0, 0, "unlit", ""),
        ("spectators", "textures/spectators", 0, 0, "cut", ""),
        ("fans", "textures/fans", 0, 0, "cut", ""),
        ("platform", "textures/crowd_1", 0, 0, "lit", ""),
    ]
    rows += [(f"crowd_{k}", "textures/crowd_1", 0, 0, "lit", "") for k in range(5)]
    rows += [(f"boards_{k}", f"textures/boards_{k if k < 2 else k + 4}", 0, 0, "unlit", "") for k in range(5)]
    rows += [(f"sky_{time}", f"textures/sky_{time}", 0, 0, "unlit", "") for time in TIMES]
    rows += [(f"back_{kind}", f"textures/back_{kind}", 0, 0, "cut", "") for kind in sorted({look["back"] for look in LOOKS})]
    return rows
