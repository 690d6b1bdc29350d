"""The bodies of the match as templates: which part hangs where. Game code finds the parts by name and by order."""
import files

PART = '{pad}<node name="{name}"{more}> <SkinnedMesh mesh="{mesh}" material="{material}" figure=""/> </node>\n'


def _body(kit, hands, guards, gloved=False):
    part = lambda pad, name, mesh, material, more="": PART.format(pad=" " * pad, name=name, mesh="figure/" + mesh, material=material, more=more)
    return ('<template name="Body">\n'
            '  <node name="Jersey">\n' + part(4, "body", "body_0_0", kit) + "  </node>\n"
            '  <node name="Extra">\n' + part(4, "wristbands", "wristbands", kit, ' active="false"' if gloved else "") + "  </node>\n"
            '  <node name="Hands">\n' + part(4, "hands", hands, kit if gloved else "hands_0") + "  </node>\n"
            '  <node name="Heads">\n    <node name="Chr_5_Varkel">\n'
            + part(6, "HairCapHelmet_Chr_5", "under_short", "head_00") + part(6, "HairNormal_Chr_5", "hair_short", "head_00", ' active="false"')
            + part(6, "head", "head_00", "head_00") + part(6, "shoes", "shoes_0", "shoes") + "    </node>\n  </node>\n"
            '  <node name="Guards">\n' + "".join(part(4, name, mesh, kit) for name, mesh in guards) + "  </node>\n</template>\n")


def write():
    for name, text in (("fielder_body", _body("fielding_kit", "hands", [("Cap", "cap")])),
                       ("batter_body", _body("batting_kit", "gloves", [("Helmet", "helmet"), ("Pads", "pads")], gloved=True)),
                       ("keeper_body", _body("fielding_kit", "keeper_gloves", [("Cap", "cap"), ("Pads", "pads")], gloved=True))):
        with open(files.path("data", "templates", name + ".xml"), "w") as f:
            f.write(text)
