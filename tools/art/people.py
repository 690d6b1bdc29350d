"""The looks of the 80 characters. They are random with a fixed seed. Of many random looks, each character gets the one that
differs most from all before, so that any two can be told apart on a small card."""
import random

# Groups of hands in the match; all others have the fourth tone.
FAIR = {0, 4, 10, 11, 17, 18, 19, 24, 26, 28, 34, 35, 36, 40, 41, 42, 49, 51, 53, 54, 58, 60, 62, 63, 65, 66, 68, 71, 74, 77, 79}
DARK = {1, 3, 9, 25, 31, 32, 33, 37, 39, 43, 44, 55, 67}
VERY_DARK = {2, 30, 47, 48, 69, 73, 76}
SKINS = ["#fbcba2", "#a5683f", "#6d442b", "#d99b6c"]
BARE_HEADED = {10: "turban", 15: "afro", 40: "mohawk", 66: "topknot"}  # they field without a cap
LEGENDS = {2, 6, 10, 16, 21, 25, 30, 31, 32, 35, 43, 46, 47, 51, 52, 54, 55, 58, 64, 73}

HAIRS = {
    "black": "#241a19",
    "brown": "#4b2d1c",
    "chestnut": "#84491f",
    "blond": "#e2b04e",
    "ginger": "#c24d1c",
    "grey": "#9a9da8",
    "white": "#eceff4",
    "teal": "#18b6a6",
    "pink": "#ef5fa0",
    "blue": "#3f6df0",
    "red": "#d8273a",
}
EXTRAS = ["#e5322d", "#2f6ff0", "#ffc629", "#18a558", "#ffffff", "#8a35e0", "#ff8a1f", "#1b2a6b"]
HIS = ["short", "quiff", "side", "afro", "curly", "mohawk", "spikes", "long", "parted", "topknot", "braids", "buzz", "bald", "none"]
HERS = ["bob", "long", "ponytail", "topknot", "braids", "curly", "afro", "parted", "scarf", "quiff"]
# Styles that look alike from afar.
OUTLINES = [
    {"none", "bald", "buzz"},
    {"short", "side", "parted", "quiff", "ponytail", "spikes"},
    {"afro", "curly"},
    {"bob", "long", "scarf"},
    {"topknot", "mohawk"},
    {"braids"},
    {"turban"},
]
WEIGHTS = dict(
    outline=2.4,
    hair=1.0,
    colour=2.0,
    beard=2.4,
    tone=2.0,
    specs=0.9,
    band=1.4,
    paint=1.4,
    mouth=0.6,
    jaw=0.5,
    nose=0.4,
    brows=0.4,
    woman=1.2,
    iris=0.3,
)


def tone(i):
    return 0 if i in FAIR else 1 if i in DARK else 2 if i in VERY_DARK else 3


def _lot(r, i):
    woman = i % 10 in (3, 7) or i in (16, 42, 58)
    t = tone(i)
    p = dict(
        tone=t,
        woman=woman,
        hair=r.choice(HERS if woman else HIS),
        beard="",
        specs="",
        band="",
        paint="",
        jaw=r.choice([0.90, 0.97, 1.04, 1.12]) if not woman else r.choice([0.88, 0.94]),
        nose=r.choice([0.85, 1.0, 1.18, 1.3]) if not woman else r.choice([0.78, 0.88]),
        brows=r.choice([0.8, 1.0, 1.3, 1.55]) if not woman else 0.7,
        lift=r.choice([0.1, 0.35, 0.7]),
        mouth=r.choice(["grin", "smile", "smirk", "teeth"]),
        iris=r.choice(["#6b4423", "#4a2c17", "#3f7f46", "#2f74b8"] if t in (0, 3) else ["#5a3416", "#3c2312"]),
        extra=r.choice(EXTRAS),
    )
    natural = (
        ["black", "brown"]
        if t in (1, 2)
        else ["black", "brown", "chestnut"]
        if t == 3
        else ["black", "brown", "chestnut", "blond", "ginger"]
    )
    p["colour"] = r.choice(natural) if i % 7 != 5 else r.choice(["grey", "white"])
    if i in LEGENDS and r.random() < 0.5:
        p["colour"] = r.choice(["teal", "pink", "blue", "red", "white", "blond"])
    if not woman and r.random() < 0.62:
        p["beard"] = r.choice(["full", "full", "big", "goatee", "moustache", "chin", "sides"])
    if r.random() < 0.15:
        p["specs"] = r.choice(["round", "square", "shades"])
    if p["hair"] in ("short", "curly", "long", "afro", "braids", "ponytail", "spikes") and r.random() < 0.25:
        p["band"] = "band"
    if r.random() < (0.5 if i in LEGENDS else 0.2):
        p["paint"] = r.choice(["zinc", "stripes", "freckles", "plaster"])
    if i in BARE_HEADED:
        p["hair"] = BARE_HEADED[i]
        if p["hair"] == "turban":
            p["beard"], p["colour"] = "big", "black"
    p["outline"] = next(k for k, styles in enumerate(OUTLINES) if p["hair"] in styles)
    return p


def _gap(a, b):
    return sum(w * (a[k] != b[k]) for k, w in WEIGHTS.items())


def _everybody():
    r, people = random.Random(8), []
    for i in range(80):
        lots = [_lot(r, i) for _ in range(150)]
        people.append(max(lots, key=lambda p: min([_gap(p, q) for q in people], default=0)))
    return people


PEOPLE = _everybody()
PEOPLE[68].update(hair="short", beard="goatee")  # long grey hair and grey whiskers look like a hood


def build(i):
    """Which of the body's builds a character has."""
    return 1 if PEOPLE[i]["woman"] else (0, 2, 3, 0, 1)[i * 7 % 5]
