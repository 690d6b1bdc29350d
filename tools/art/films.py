"""Records lessons in the running game, and writes them as GIF films: assets/lessons."""
import os
import subprocess
import tempfile
from dataclasses import dataclass
from pathlib import Path

from PIL import Image, ImageDraw

HOME = Path(__file__).resolve().parents[2]
WIDTH, HEIGHT, EVERY = 270, 480, 0.1  # of the game's window, in pixels; seconds between two pictures
FINER = 4  # the game draws them this many times larger
UNITS = 1080 / WIDTH / FINER  # of the interface, in a pixel that the game draws
READY = "#30f030"


@dataclass
class Finger:
    begins: float  # seconds
    ends: float
    start: tuple  # in units of the interface
    end: tuple = None

    def paste(self, picture, time, hand):
        if not self.begins <= time < self.ends:
            return
        part = (time - self.begins) / (self.ends - self.begins)
        x, y = (a + (b - a) * part for a, b in zip(self.start, self.end or self.start))
        picture.paste(hand, (int(x / UNITS - 10 * FINER), int(picture.height - y / UNITS - 8 * FINER)), hand)


@dataclass
class Triangle:  # over the bowler's head: white at first, green when the ball may go
    begins: float
    green: float
    ends: float
    tip: tuple

    def paste(self, picture, time, _):
        if not self.begins <= time < self.ends:
            return
        x, y = self.tip[0] / UNITS, picture.height - self.tip[1] / UNITS
        wide, high = 14 * FINER, 21 * FINER
        shape = [(x, y), (x - wide, y - high), (x + wide, y - high)]
        ImageDraw.Draw(picture).polygon(shape, fill=READY if time >= self.green else "#ffffff", outline="#10204a", width=2 * FINER)


@dataclass
class Lesson:
    options: list
    before: list  # steps of the script
    filmed: list
    seconds: float
    part: tuple  # of the window's height, from the top
    drawn: list  # over the pictures


NEXT = "wait EVENT_START_NEW_DELIVERY 60"
LESSONS = {
    "batting": Lesson(
        [],
        ["match offline", "hands auto", NEXT, NEXT, "deliver 0_1_1419", NEXT, "hands off"],
        ["wait release", "wait 0.22", "swipe 540,560 -250 40 0.12"],
        2.6,
        (0.1, 0.9),
        [Finger(0.3, 0.68, (540, 560)), Finger(0.68, 0.84, (540, 560), (290, 600))],
    ),
    "bowling": Lesson(
        [],
        ["match offline first=bowl", "hands auto", NEXT, NEXT, "hands off", "wait EVENT_RECEIVED_BOTH_READY_DELIVERY 60", "wait 1.2"],
        ["wait 0.8", "swipe 672,520 -50 420 0.6"],
        4.6,
        (0.1, 0.9),
        [Finger(0.3, 0.8, (672, 520)), Finger(0.8, 1.2, (672, 520), (639, 800))],
    ),
    "BowlingTutGif": Lesson(
        ["--cards"],
        ["net role=bowl bowler=11 bat=miss delay=2", "wait EVENT_RECEIVED_BOTH_READY_DELIVERY 60"],
        ["wait 0.7", "drag Card0 300,560 2.6"],
        5.2,
        (0.36, 1),
        [Finger(0.3, 0.7, (200, 340)), Finger(0.7, 3.3, (200, 340), (300, 560)), Triangle(0.7, 2.4, 3.3, (210, 680))],
    ),
    "batsman_position": Lesson(
        [],
        [
            "call SetUserHighestArenaIndex 3",
            "match offline",
            "hands auto",
            NEXT,
            NEXT,
            "hands off",
            "deliver 0_1_0919",
            "wait EVENT_RECEIVED_BOTH_READY_DELIVERY 60",
            "wait 1.1",
        ],
        [
            "wait 0.5",
            "tap StepLeft",
            "wait 0.5",
            "tap StepLeft",
            "wait EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME 9",
            "wait 0.25",
            "swipe 540,560 0 260 0.12",
        ],
        3.9,
        (0.1, 0.9),
        [
            Finger(0.2, 0.7, (110, 330)),
            Finger(0.85, 1.2, (110, 330)),
            Finger(2.4, 2.7, (540, 560)),
            Finger(2.7, 2.85, (540, 560), (540, 820)),
        ],
    ),
}


def crop(picture, lesson):
    top, bottom = lesson.part
    box = (0, top * picture.height, picture.width, bottom * picture.height)
    return picture.resize((WIDTH, int(HEIGHT * bottom) - int(HEIGHT * top)), Image.BOX, box)


def film(name):
    lesson = LESSONS[name]
    hand = Image.open(HOME / "assets/ui/hand.png").convert("RGBA").resize((50 * FINER, 50 * FINER), Image.LANCZOS)
    with tempfile.TemporaryDirectory() as folder:
        script = Path(folder) / "script"
        steps = lesson.before + [f"film {folder} {EVERY} {lesson.seconds}"] + lesson.filmed + [f"wait {lesson.seconds}"]
        script.write_text("\n".join(steps) + "\n")
        game = [HOME / "build/cricket", "--headless", "--serverless", "--no-tutorial", "--seed", "3"]
        subprocess.run(
            [*game, "--size", f"{WIDTH * FINER},{HEIGHT * FINER}", "--script", script, *lesson.options],
            check=True,
            stdout=subprocess.DEVNULL,
            env={**os.environ, "XDG_DATA_HOME": folder},  # a new player, each time
        )
        pictures = []
        for number, file in enumerate(sorted(Path(folder).glob("*.png"))):
            picture = Image.open(file).convert("RGB")
            for thing in lesson.drawn:
                thing.paste(picture, number * EVERY, hand)
            pictures.append(crop(picture, lesson))
    # One palette for all, because a colour that changes between pictures would flicker and compress badly.
    sheet = Image.new("RGB", (pictures[0].width, pictures[0].height * 8 + 60), READY)
    for i in range(8):
        sheet.paste(pictures[i * (len(pictures) - 1) // 7], (0, i * pictures[0].height))
    colors = sheet.quantize(96, kmeans=3)
    pictures = [picture.quantize(palette=colors, dither=Image.NONE) for picture in pictures]
    target = HOME / f"assets/lessons/{name}.gif"
    target.parent.mkdir(exist_ok=True)
    pictures[0].save(target, save_all=True, append_images=pictures[1:], duration=int(EVERY * 1000), loop=0, optimize=False, disposal=1)
    subprocess.run(["gifsicle", "--batch", "-O3", "--lossy=50", target], check=True)
    print(f"{target.relative_to(HOME)}: {len(pictures)} pictures, {target.stat().st_size // 1000} kB")


def write():
    subprocess.run([HOME / "dev", "build", "cricket"], check=True)
    for name in LESSONS:
        film(name)
