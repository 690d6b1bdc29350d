"""The boards round the ground: still ones, and some that slide."""
from ground import hoop
from lofts import Shape
from measures import M
from paint import BLACK, WHITE, Canvas, rgb

BOARDS = [  # three sets of two still boards, then the three that slide
    ["HOWZAT!", "SUPER SIX", "GOOGLY COLA", "YORKER"],
    ["FULL TOSS", "MID-ON MOTORS", "CATCH IT!", "RUN RUN RUN"],
    ["THE LAST OVER", "SWEEP & CO", "BAT ON!", "PAVILION TEA"],
    ["SILLY POINT", "COVER DRIVE CARS", "STUMPED?", "LONG HOP"],
    ["LEG BREAK CAFE", "SIXER", "GOLDEN DUCK", "NIGHT WATCH"],
    ["DOOSRA", "POWER PLAY", "BOUNDARY BANK", "HAT-TRICK"],
    ["CRICKET FESTIVAL", "PLAY FAIR", "CRICKET FESTIVAL", "HIT IT BIG"],
    ["BOWL FAST", "SMILE!", "BAT DEEP", "FIELD SHARP"],
    ["SIX! SIX! SIX!", "WELL PLAYED", "OVER TO YOU", "SHINE THE BALL"],
]
BOARD_COLOURS = [
    ("#0b3fa8", "#ffffff"),
    ("#e5322d", "#ffffff"),
    ("#ffb81c", "#3a1c00"),
    ("#0a9f6a", "#ffffff"),
    ("#6d33d6", "#ffffff"),
    ("#ffffff", "#0b3fa8"),
    ("#ff6a1f", "#ffffff"),
    ("#12b5c9", "#06304a"),
]


def board_texture(k, w=2048, h=128):
    s, words = Canvas(w, h), BOARDS[k]
    part = w / len(words)
    for i, text in enumerate(words):
        back, ink = (rgb(c) for c in BOARD_COLOURS[(i * 3 + k * 2) % len(BOARD_COLOURS)])
        x = i * part
        s.box(x, 0, part + 1, h).fill(back)
        s.poly([(x, 0), (x + part * 0.10, 0), (x + part * 0.04, h), (x, h)]).fill(ink, 0.16).poly(
            [(x + part, 0), (x + part * 0.94, 0), (x + part * 0.88, h), (x + part, h)]
        ).fill(ink, 0.16)
        s.text(text, x + part / 2, h * 0.5 + h * 0.235, h * 0.66, ink, fit=part * 0.74)
    s.box(0, 0, w, 7).fill(WHITE, 0.8).box(0, h - 7, w, 7).fill(BLACK, 0.25)
    return s.image()


def boards(k):
    """Two still boards, three that slide, in turns round the ground."""
    s = Shape()
    for j in range(3):
        a = (j * 5 + k) / 15
        hoop(s, [(0, 0.05, 1), (0.12, 1.35, 0)], M["boards_radius"], 8, uv=15, arc=(a, a + 1 / 15))
    return s.mesh()


def sight_screen(s):
    """In front of the boards behind the striker's wicket. The score lies over it while the player waits for the ball."""
    middle, wide, panels = 0.75, 1 / 30, 16
    at = lambda height: (-0.14 + height / 11, height, 0)
    for k in range(panels):
        a = middle - wide + 2 * wide * k / panels
        blue = (0.05, 0.14, 0.33) if k % 2 else (0.06, 0.17, 0.39)
        for low, high, colour in ((0.03, 0.14, (0.03, 0.08, 0.2)), (0.14, 1.25, blue), (1.25, 1.38, (0.95, 0.72, 0.16))):
            hoop(s.paint(colour=colour), [at(low), at(high)], M["boards_radius"], 1, arc=(a, a + 2 * wide / panels))


def boards_back():
    """The backs of the boards, and slim posts between two boards, whose texts don't continue."""
    s = Shape()
    hoop(s.paint(colour=(0.25, 0.28, 0.36)), [(0.12, 1.35, 0), (0.5, 1.35, 0), (0.6, 0, 0)], M["boards_radius"], 90)
    s.paint(colour=(0.07, 0.11, 0.27))
    for k in set(range(15)) - {11}:  # not in front of the sight screen
        a, wide = k / 15, 0.0005
        hoop(s, [(-0.16, 0.0, 0), (-0.05, 1.42, 0), (0.3, 1.42, 0)], M["boards_radius"], 1, arc=(a - wide, a + wide))
    sight_screen(s)
    return s.mesh()
