"""The bodies of the match as templates: which part is attached where. Game code finds the parts by name and order."""
import files

PART = '{pad}<node name="{name}"{more}> <SkinnedMesh mesh="{mesh}" material="{material}" figure=""{shadow}/>{beside} </node>\n'


def _body(kit, hands, guards, gloved=False):
    inside = ("wristbands", "under_short")  # parts whose shadow is inside that of the rest cast none
    part = lambda pad, name, mesh, material, more="": PART.format(
        pad=" " * pad,
        name=name,
        mesh="figure/" + mesh,
        material=material,
        more=more,
        shadow=' casts_shadows="false"' if mesh in inside else "",
        beside=" <ShirtNumber/>" if name == "body" else "",
    )
    return (
        '<template name="Body">\n'
        '  <node name="Jersey">\n' + part(4, "body", "body_0_0", kit) + "  </node>\n"
        '  <node name="Extra">\n' + part(4, "wristbands", "wristbands", kit, ' active="false"' if gloved else "") + "  </node>\n"
        '  <node name="Hands">\n' + part(4, "hands", hands, kit if gloved else "hands_0") + "  </node>\n"
        '  <node name="Heads">\n    <node name="Chr_5_Varkel">\n'
        + part(6, "HairCapHelmet_Chr_5", "under_short", "head_00")
        + part(6, "HairNormal_Chr_5", "hair_short", "head_00", ' active="false"')
        + part(6, "head", "head_00", "head_00")
        + part(6, "shoes", "shoes_0", "shoes")
        + "    </node>\n  </node>\n"
        '  <node name="Guards">\n' + "".join(part(4, name, mesh, kit) for name, mesh in guards) + "  </node>\n</template>\n"
    )


def write():
    for name, text in (
        ("fielder_body", _body("fielding_kit", "hands", [("Cap", "cap")])),
        ("batter_body", _body("batting_kit", "gloves", [("Helmet", "helmet"), ("Pads", "pads")], gloved=True)),
        ("keeper_body", _body("fielding_kit", "keeper_gloves", [("Cap", "cap"), ("Pads", "pads")], gloved=True)),
    ):
        with open(files.path("data", "templates", name + ".xml"), "w") as f:
            f.write(text)


def write_stadium():
    """Ground, boards and all fourteen stadiums; the game shows one and hides the others."""
    from stadium_looks import AIR, LOOKS

    lines = ['<template name="Stadium">']
    thing = lambda pad, name, mesh, material, more="": lines.append(
        " " * pad + f'<node name="{name}"> <MeshRenderer mesh="{mesh}" material="{material}"{more}/> </node>'
    )
    flat = ' casts_shadows="false"'
    far = flat + ' receives_shadows="false"'  # no figure's shadow reaches that far
    lines.append('  <node name="Ground">')
    for name in ("worn", "pitch", "rope"):
        thing(4, name.capitalize(), f"ground/{name}", name, flat)
    lines.append('  </node>\n  <node name="Boards">')
    for k in range(5):
        thing(4, f"Board{k}", f"stadium/boards_{k}", f"boards_{k}", flat)
    thing(4, "Back", "stadium/boards_back", "stands", far)
    lines.append('  </node>\n  <node name="Stadiums">')
    for i, look in enumerate(LOOKS):
        folder = f"stadium/{i:02}/"
        lines.append(f'    <node name="{i}"{"" if i == 12 else " active=" + chr(34) + "false" + chr(34)}>')
        air = "Air" if look.get("air") else ""
        lines.append(f'      <TimeOfDay time="{look["time"]}"/> <Turf stadium="{i}" air="{air}"/>')
        thing(6, "Sky", "stadium/sky", f"sky_{look['time']}", flat)
        thing(6, "Back", "stadium/back", f"back_{look['back']}", far)
        thing(6, "Grass", folder + "grass", "grass", flat)
        if look.get("apron"):
            thing(6, "Apron", folder + "apron", "pitch", far)
        thing(6, "Stands", folder + "stands", "stands", far)
        thing(6, "Lamps", folder + "lamps", "lamps", flat)
        for k in range(5):
            if any(arc[2] > (k > 1) + (k > 0) for arc in look["arcs"]) or k == 0:
                thing(6, f"Crowd{k}", folder + f"crowd_{k}", f"crowd_{k}", far)
        if air:
            place, motion, largest = AIR[look["air"]]
            limit = f'<EffectLook largest="{largest}"/> ' if largest else ""
            lines.append(
                f'      <node name="Air" {place}> <ParticleSystem looping="true" plays_at_once="true" gravity="0" {motion}/> {limit}</node>'
            )
        lines.append("    </node>")
    lines.append("  </node>\n</template>\n")
    with open(files.path("data", "templates", "stadium.xml"), "w") as f:
        f.write("\n".join(lines))


def write_heads():
    """The heads and hair of all characters, one hidden node each; the menu's stage shows the right one."""
    lines = ['<template name="Heads">']
    for i, look in enumerate(files.read_table("figures")):
        parts = "".join(
            f'<node name="{name}"> <SkinnedMesh mesh="{look[key].replace("figure/", "figure_fine/")}" material="{look["material"]}" figure=""/> </node> '
            for name, key in (("Face", "head"), ("Hair", "hair"))
        )
        lines.append(f'  <node name="{i}" active="false"> {parts}</node>')
    with open(files.path("data", "templates", "heads.xml"), "w") as f:
        f.write("\n".join(lines + ["</template>\n"]))
