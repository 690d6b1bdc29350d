"""A recipe for every sound of the game, under the name that the game uses. Each recipe gets a studio and returns a track. The
table sets the loudness: UI taps below hits, hits below the crowd's great moments, music far below all."""
import os
import subprocess
import tempfile
import wave

import numpy as np

import files
from synth import RATE, TAU, Studio, around, at, band, bell, clapping, clock, crowd, fade, murmur, pluck, room, samples, struck, tone, voice

NOTE = lambda n: 440 * 2 ** ((n - 69) / 12)  # by keyboard number; 60 is the middle C


# ---- bat, ball, wicket -------------------------------------------------------------------------------------------


def hit(power):
    """Willow on leather: first a crack, bright and dry, then the blade's own tones, a thump for strong strokes, and the
    ground's answer. The crack must be heard through a crowd, whose voices lie below 2 kHz."""

    def make(s):
        k = 0.6 + 0.4 * power
        wood = struck(0.30, [(395 * k + 60, 0.45, 46 - 12 * power), (870, 0.45, 62), (1630, 0.55, 80), (2750, 0.55, 95), (4150, 0.35, 130)])
        crack = s.noise(0.07, 2100, 9500) * fade(0.07, 0.0004, 75 - 20 * power) * (1.7 + 0.6 * power)
        snap = s.noise(0.012, 3500, 14000) * fade(0.012, 0.0002, 420) * 1.6
        thump = tone(118 - 26 * power, 0.22, decay=20, bend=-0.5) * power * 0.6
        return room(at(0.42, (0, snap, 1), (0.0006, crack, 1), (0, wood, 1), (0.001, thump, 1)), s, 0.55 + 0.4 * power, 0.08 + 0.08 * power)

    return make


def nick(s):
    return room(
        at(
            0.3,
            (0, struck(0.14, [(1250, 0.8, 90), (2480, 0.8, 120), (4200, 0.5, 150)]), 1),
            (0, s.noise(0.02, 3000, 10000) * fade(0.02, 0.0004, 260), 1.1),
        ),
        s,
        0.4,
        0.1,
    )


def swish(s, seconds=0.42, low=350, high=2600, rise=0.5):
    t = clock(seconds) / seconds
    air = s.noise(seconds, low, high) * np.exp(-(((t - rise) / 0.16) ** 2))
    return air + 0.5 * s.noise(seconds, high, high * 2.4) * np.exp(-(((t - rise - 0.03) / 0.09) ** 2))


def stumps(kind):
    """A rattle: three stumps and two bails, each struck a little later."""

    def make(s):
        parts = []
        for k in range((3, 5, 7)[kind]):
            f = s.r.uniform(620, 1050) * (1.5 if k > 2 else 1)
            parts.append(
                (
                    0.000 if k == 0 else s.r.uniform(0.012, 0.26),
                    struck(0.26, [(f, 1, 34), (f * 2.58, 0.6, 55), (f * 4.9, 0.28, 85)])
                    + 0.6 * np.pad(s.noise(0.02, 1500, 8000) * fade(0.02, 0.0004, 220), (0, samples(0.26) - samples(0.02))),
                    1 if k == 0 else s.r.uniform(0.3, 0.7),
                )
            )
        return room(at(0.7, *parts), s, 0.6, 0.14)

    return make


def glove(s):
    """Leather smacks into a glove at the end of its way: a slap on top of a thud."""
    return room(
        at(
            0.3,
            (0, s.noise(0.03, 1500, 6500) * fade(0.03, 0.0004, 150), 1.3),
            (0.006, s.noise(0.10, 160, 1300) * fade(0.10, 0.008, 48), 1),
            (0.006, tone(150, 0.14, decay=30, attack=0.008, bend=-0.8), 0.4),
        ),
        s,
        0.35,
        0.14,
    )


def step(heavy):
    """One step of a bowler's run-up on turf."""
    return lambda s: at(
        0.11,
        (0, s.noise(0.11, 140, 1100) * fade(0.11, 0.002, 42), 1),
        (0, s.noise(0.05, 1200, 4800) * fade(0.05, 0.001, 70), 0.35),
        (0, tone(74, 0.11, decay=32), heavy),
    )


# ---- the stands ---------------------------------------------------------------------------------------------------


def whistle(s):
    """Two fingers in the mouth."""
    d = s.r.uniform(0.35, 0.7)
    t = clock(d)
    f = s.r.uniform(1900, 2500) * (1 + 0.28 * np.sin(np.pi * np.clip(t / d * 1.3, 0, 1)) + 0.01 * np.sin(TAU * 24 * t))
    return np.sin(TAU * np.cumsum(f) / RATE) * np.sin(np.pi * t / d) ** 0.5


def stands(s, people, vowels, seconds, burst=0.25, die=1.1, start=0.12, claps=0, pitch=(120, 380), glide=(1.0, 1.12, 0.86), far=0.38):
    """A cheer, a groan, a gasp: most begin together, the rest trickle in. A few sit near and can be told apart."""
    moment = lambda r: abs(r.normal(0, burst)) + (r.exponential(0.5) if r.random() < 0.35 else 0)
    y = crowd(s, seconds, people, vowels, pitch, (0.7, 1.7), start, moment, glide)
    t = clock(seconds)
    bed = murmur(s, seconds) * np.minimum(1, t / (start * 1.5)) * np.exp(-np.maximum(0, t - 0.6) * die)
    y = y * np.exp(-np.maximum(0, t - 0.9) * die) + bed * 0.75
    if claps:
        y += clapping(s, seconds, claps, lambda x: min(1, x / 0.5)) * 0.5 * np.exp(-np.maximum(0, t - 1.6) * die * 0.7)
    whole = room(y, s, 1.4, far)
    near = crowd(s, seconds, 16, vowels, pitch, (0.6, 1.5), start * 0.6, moment, glide) * np.exp(-np.maximum(0, t - 0.7) * die * 1.2)
    if claps:
        near += at(seconds, *((s.r.uniform(0.25, seconds * 0.55), whistle(s), s.r.uniform(0.10, 0.22)) for _ in range(claps // 30)))
    whole[: len(near)] += near * 0.55 * np.abs(whole).max()
    return whole * np.pad(np.clip((seconds - t) / 0.5, 0, 1), (0, samples(1.4)))


def cheer(s):
    return stands(s, 90, ["ah", "ey"], 2.4, 0.3, 1.3, 0.2, 110)


def cheered_stroke(s):
    """The bowling player hears nothing else of a big stroke, so the cheer begins with the bat, from across the ground."""
    people = cheer(s)
    bat = room(band(hit(0.9)(s), 500, 6500), s, 0.9, 0.35)
    return at(len(people) / RATE, (0, people / np.abs(people).max(), 1), (0, bat / np.abs(bat).max(), 0.6))


def roar(s):
    """A ball comes down among the spectators: they gasp, and cheer half a second later."""
    gasp = stands(s, 120, ["oh", "ah"], 0.8, 0.08, 2, 0.08, 0, (180, 420), (0.9, 1.15, 1.3))
    loose = stands(s, 260, ["ah", "ey", "ah"], 4.6, 0.28, 0.55, 0.10, 120, (150, 460), (1.0, 1.25, 0.95))
    return at(0.45 + len(loose) / RATE, (0, gasp / np.abs(gasp).max(), 0.2), (0.45, loose / np.abs(loose).max(), 1))


def hum(people, claps, vowels=("ah", "oh")):
    """The ground between balls, endless."""

    def make(s, seconds=8.0):
        y = (
            murmur(s, seconds)
            + 0.30 * crowd(s, seconds, people, list(vowels), (110, 380), (0.4, 1.2), 0.15, loop=True)
            + 0.16 * clapping(s, seconds, claps, loop=True)
        )
        return room(y, s, 1.5, 0.5, loop=True)

    return make


def expectation(s, seconds=18.0):
    """The ground while a bowler walks back: a quiet hum, and clapping in time. It loops without a seam, and nothing in it stands
    out."""
    y = murmur(s, seconds) + 0.22 * crowd(s, seconds, 60, ["oh", "oo"], (100, 300), (0.8, 1.6), 0.3, loop=True)
    return room(y + 0.10 * clapping(s, seconds, 14, loop=True), s, 1.5, 0.55, loop=True)


def clapped_along(s):
    """One beat of the stands, as a bowler runs up: a big drum, and all hands with it."""
    drum = at(0.45, (0, tone(66, 0.45, decay=13, bend=-0.5), 1), (0, s.noise(0.07, 60, 420) * fade(0.07, 0.002, 50), 0.5))
    hands = at(0.2, *((abs(s.r.normal(0, 0.014)), s.noise(0.03, 700, 3600) * fade(0.03, 0.0006, 120), s.r.uniform(0.3, 1)) for _ in range(40)))
    return room(at(0.5, (0, drum / np.abs(drum).max(), 1), (0, hands / np.abs(hands).max(), 0.34)), s, 0.9, 0.3)


def horn(s):
    """A hooter in the top row: two notes, not quite in tune. Its man looks at the ball first: it comes as that lands."""
    t = clock(0.95)
    y = sum(tone(f, 0.95, [1, 0.8, 0.7, 0.5, 0.4, 0.3, 0.2], attack=0.03, wobble=0.004) for f in (311, 391.5))
    return room(at(1.07, (0.12, band(y * np.clip((0.95 - t) / 0.1, 0, 1), 220, 3800), 1)), s, 1.3, 0.3)


def firework(size):
    def make(s):
        seconds = 1.5 + 0.5 * size
        t = clock(seconds)
        boom = tone(78 - 14 * size, seconds, decay=7, bend=-1) + s.noise(seconds, 60, 900) * np.exp(-t * 8)
        crackle = sum(
            np.pad(
                s.noise(0.02, 2500, 9000) * fade(0.02, 0.0005, 240),
                (i := samples(s.r.uniform(0.18, seconds - 0.4)), samples(seconds) - samples(0.02) - i),
            )
            * s.r.uniform(0.1, 0.55)
            for _ in range(26 + 16 * size)
        )
        whistle = tone(900 + 300 * size, 0.22, bend=1.1) * fade(0.22, 0.05, 6) * 0.16
        return room(at(seconds + 0.22, (0, whistle, 1), (0.2, boom, 1), (0.2, crackle, 0.8)), s, 1.6, 0.28)

    return make


# Where a ball over the rope comes down.


def clatter(count, low, high, seconds, die, hiss=0.5):
    """Things struck one after the other, ever softer."""

    def make(s):
        parts = []
        for k in range(count):
            f, begins = s.r.uniform(low, high), 0 if k == 0 else (seconds - 0.25) * (k / count) ** 1.3 + s.r.uniform(0, 0.03)
            knock = struck(0.22, [(f, 1, die), (f * 2.43, 0.55, die * 1.5), (f * 4.1, 0.3, die * 2.2)])
            dry = np.pad(s.noise(0.018, 1500, 8000) * fade(0.018, 0.0004, 240), (0, samples(0.22) - samples(0.018)))
            parts.append((begins, knock + hiss * dry, 1.0 if k == 0 else s.r.uniform(0.25, 0.75) * (1 - 0.6 * k / count)))
        return at(seconds, *parts)

    return make


def on_roof(s):
    bang = tone(92, 0.5, decay=11, bend=-0.4) + np.pad(s.noise(0.2, 120, 900) * fade(0.2, 0.001, 22), (0, samples(0.5) - samples(0.2)))
    return room(at(1.5, (0, bang, 1.1), (0, clatter(13, 260, 620, 1.4, 26)(s), 0.9)), s, 0.9, 0.2)


def on_lamps(s):
    zap = (tone(100, 0.7, [1, 0.8, 0.7, 0.6, 0.5, 0.5, 0.4, 0.4], 4) * (s.noise(0.7, 5, 40) > 0)) * 0.5
    return room(
        at(1.6, (0, clatter(22, 2300, 5200, 1.3, 30, 1.2)(s), 1), (0.02, zap, 0.5), (0, tone(130, 0.3, decay=22), 0.8)), s, 0.8, 0.2
    )


def on_stall(s):
    splash = s.noise(0.7, 500, 5200) * fade(0.7, 0.02, 7)
    return room(at(1.4, (0, clatter(16, 520, 1250, 1.2, 48, 0.3)(s), 1), (0.04, splash, 0.55)), s, 0.5, 0.12)


def on_car(s):
    """A dent in its roof, and the alarm goes off."""
    bang = tone(150, 0.4, [1, 0.5, 0.4], 12, bend=-0.3) + np.pad(clatter(3, 300, 700, 0.35, 22)(s), (0, samples(0.4) - samples(0.35)))
    beep = tone(440, 0.17, [1, 0.6, 0.5, 0.4, 0.3]) + tone(554, 0.17, [1, 0.6, 0.5, 0.4, 0.3])
    beep = beep * fade(0.17, 0.008, 2)
    return room(at(1.7, (0, bang, 1.6), *((0.25 + 0.34 * k, beep, 0.28) for k in range(4))), s, 0.7, 0.15)


def on_boards(s):
    return room(at(0.6, (0, tone(105, 0.35, decay=16, bend=-0.3), 1.1), (0, clatter(4, 180, 420, 0.55, 30)(s), 0.8)), s, 0.7, 0.18)


def among_people(s):
    """A smack into hands, and those around cry out."""
    return at(1.6, (0, glove(s), 0.8), (0.05, stands(s, 26, ["ey", "ah"], 1.5, 0.08, 1.2, 0.05, 12, (170, 420), far=0.1), 1))


def gulls(s):
    """Two of them complain; wings clap."""

    def cry(pitch, seconds):
        t = clock(seconds) / seconds
        phase = TAU * np.cumsum(pitch * (0.72 + 0.4 * np.sin(np.pi * np.minimum(1, t * 1.15)) ** 0.7)) / RATE
        voice = sum(a * np.sin(phase * (k + 1)) for k, a in enumerate((1, 0.75, 0.5, 0.28, 0.14)))
        rough = 0.75 + 0.25 * np.sin(TAU * 62 * t * seconds)
        return voice * rough * np.sin(np.pi * t) ** 0.6

    cries = [(0.02, cry(1180, 0.26), 1), (0.2, cry(1390, 0.18), 0.6), (0.34, cry(1100, 0.34), 0.9), (0.62, cry(1010, 0.3), 0.5)]
    claps = [(0.09 * k, s.noise(0.06, 300, 2200) * fade(0.06, 0.01, 60), 0.7 - 0.08 * k) for k in range(7)]
    return room(at(1.1, *cries, *claps), s, 0.7, 0.22)


def laughter(s):
    """The stands laugh: each one in a row of short breaths, ever lower."""
    out = np.zeros(samples(2.2))
    for _ in range(13):  # more voices would sound like noise
        pitch, pace = np.exp(s.r.uniform(np.log(130), np.log(430))), s.r.uniform(0.13, 0.19)
        begins, vowel = s.r.uniform(0.02, 0.5), ("ah", "ey", "oh")[s.r.integers(3)]
        ha = voice(s, 0.1, pitch, vowel, (1.15, 1.0, 0.8), 0.25) * fade(0.1, 0.012, 30)
        ha *= s.r.uniform(0.3, 1) / np.abs(ha).max()
        for k in range(s.r.integers(5, 9)):
            breath = np.interp(np.arange(0, len(ha) - 1, 0.96**k), np.arange(len(ha)), ha) * 0.9**k
            i = samples(begins + k * pace)
            breath = breath[: len(out) - i]
            out[i : i + len(breath)] += breath
    return room(out, s, 0.7, 0.25)


def slide_whistle(s):
    """Round and round, and down."""
    t = clock(1.35)
    pitch = 1250 * 2 ** (-1.5 * (t / 1.35) ** 1.6 + 0.16 * np.sin(TAU * 3.2 * t))
    phase = TAU * np.cumsum(pitch) / RATE
    return (np.sin(phase) + 0.22 * np.sin(2 * phase) + 0.12 * s.noise(1.35, 900, 3000)) * np.minimum(1, t / 0.04) * np.clip((1.35 - t) / 0.08, 0, 1)


def spring(s):
    """Something that is stuck trembles."""
    t = clock(0.9)
    phase = TAU * np.cumsum(150 * (1 + 0.5 * np.exp(-5 * t)) * (1 + 0.28 * np.sin(TAU * 15 * t) * np.exp(-2.5 * t))) / RATE
    boing = sum(a * np.sin(phase * k) for k, a in ((1, 1), (2, 0.7), (3, 0.5), (5, 0.3), (7, 0.16))) * np.exp(-4.5 * t)
    return at(0.95, (0, boing, 1), (0, glove(s), 0.5))


def slam(s):
    """A word falls like a stamp: a drum so large that one feels it, a body that small speakers have, too, and the clap of
    its edge."""
    drum = tone(98, 0.8, [1, 0.35, 0.12], 7, bend=-0.9)
    body = s.noise(0.35, 300, 1200) * fade(0.35, 0.01, 10)
    clap = s.noise(0.09, 500, 5200) * fade(0.09, 0.0005, 55)
    return room(at(1.2, (0, drum, 0.3), (0, body, 1), (0, clap, 0.3)), s, 1.0, 0.2)


def slow_hit(s):
    """A hit that is shown once more, slowly: the bat comes through the air, and its blow is deep and far away."""
    meets = 0.25
    drum = tone(92, 0.5, [1, 0.3], 9, bend=-0.8)
    wood = struck(0.4, [(210, 1, 16), (430, 0.6, 24), (870, 0.3, 40)])
    body = s.noise(0.25, 250, 1300) * fade(0.25, 0.004, 16)
    return room(at(1.0, (0, whoosh(True, meets + 0.02)(s), 0.5), (meets, drum, 0.4), (meets, wood, 0.5), (meets, body, 0.9)), s, 1.0, 0.25)


def introduced(s):
    """A little tune; then the stands grow louder, until the ground's own hum is there."""
    tune = notes([69, 76, 81], 0.10, 0.5, "pluck", 4, 0.9)(s)
    seconds = 6.2
    people = hum(70, 18)(s, seconds) * np.interp(clock(seconds), [0, 0.5, 5, seconds], [0, 0.5, 1, 0])
    return at(seconds, (0, tune / np.abs(tune).max(), 1), (0, people / np.abs(people).max(), 0.8))


def told(tune):
    """The result of a lesson; the stands settle while the player reads it, and hum on for half a minute."""

    def make(s):
        said, seconds = tune(s), 30.0
        people = hum(70, 40)(s, seconds) * np.interp(clock(seconds), [0, 2, 12, 24, seconds], [0, 1, 0.6, 0.4, 0])
        return at(seconds, (0, said / np.abs(said).max(), 1), (0, people / np.abs(people).max(), 0.6))

    return make


# ---- interface ----------------------------------------------------------------------------------------------------


def notes(pitches, gap, length=0.5, instrument="bell", decay=7.0, last=None):
    """The little tune of most menus."""

    def make(s):
        play = dict(
            bell=lambda f, d: bell(f, d, decay),
            pluck=lambda f, d: pluck(f, d, 0.6, s),
            pipe=lambda f, d: tone(f, d, [1, 0.35, 0.22, 0.08], decay, 0.012),
            brass=lambda f, d: band(tone(f, d, [1, 0.9, 0.75, 0.6, 0.45, 0.32, 0.22], decay * 0.3, 0.035, wobble=0.003), 100, 3600)
            * np.clip((d - clock(d)) / 0.12, 0, 1),
        )[instrument]
        parts = [(k * gap, play(NOTE(n), last or length if k == len(pitches) - 1 else length), 0.8) for k, n in enumerate(pitches)]
        return room(at(gap * (len(pitches) - 1) + (last or length), *parts), s, 0.5, 0.12)

    return make


def chord(*pitches, spread=0.0, length=0.7, instrument="bell", decay=5.0):
    return notes(pitches, spread, length, instrument, decay)


def click(pitch=1500, body=420):
    return lambda s: at(
        0.09,
        (0, tone(pitch, 0.05, decay=95, bend=-1.2), 0.8),
        (0, tone(body, 0.08, decay=60), 0.7),
        (0, s.noise(0.01, 2500, 8000) * fade(0.01, 0.0003, 420), 0.35),
    )


def pop(low=300, high=900):
    return lambda s: tone(low, 0.16, [1, 0.3], decay=22, attack=0.004, bend=np.log2(high / low))


def whoosh(up=True, seconds=0.45):
    def make(s):
        t = clock(seconds) / seconds
        slow, fast = s.noise(seconds, 200, 900), s.noise(seconds, 1000, 4200)
        k = t if up else 1 - t
        return (slow * (1 - k) + fast * k) * np.sin(np.pi * t) ** 1.4

    return make


def counting(s):
    """Six seconds: a tick each, the last three higher."""
    parts = [(k, tone(880 if k < 3 else 1175 if k < 5 else 1568, 0.12, [1, 0.3], decay=34), 0.9 if k >= 3 else 0.7) for k in range(6)]
    parts += [(k + 0.5, tone(620, 0.07, decay=60), 0.35) for k in range(6)]
    return at(6.2, *parts)


def tally(s):
    return at(0.5, *((k * 0.045, tone(900 + 60 * k, 0.05, [1, 0.2], decay=70), 0.8) for k in range(10)))


def wheel(s):
    """A tick for each peg that passes the pointer. It turns as in the game: for five seconds, ever more slowly, and some
    1650 degrees, for each prize a few more or less."""
    pegs = np.arange(15, 1650, 30) / 1650
    tick = struck(0.05, [(1900, 1, 130), (3100, 0.5, 170)])
    return at(4.1, *((5 * (1 - np.cbrt(1 - peg)), tick, 0.5 + 0.5 * peg) for peg in pegs))


def tear(s):
    t = clock(0.42)
    grain = np.repeat(s.r.random(samples(0.42) // 90 + 1), 90)[: samples(0.42)]
    return s.noise(0.42, 900, 7000) * (grain**3 * 0.9 + 0.1) * np.sin(np.pi * t / 0.42) ** 0.6


def coins(count):
    return lambda s: room(
        at(
            0.35 + 0.07 * count,
            *((k * 0.065 + s.r.uniform(0, 0.02), bell(s.r.choice([1975, 2217, 2489, 2637]) * 1.0, 0.35, 13), 0.7) for k in range(count)),
        ),
        s,
        0.3,
        0.08,
    )


def coin_lands(note):  # one after the other they climb
    return lambda s: room(at(0.5, (0, bell(NOTE(note), 0.45, 9), 0.8), (0, bell(NOTE(note) * 2, 0.2, 20), 0.25)), s, 0.3, 0.08)


def bag_fall(s):
    """It rushes down for a third of a second, as long as the picture takes, and thuds."""
    t = clock(0.34)
    return room(
        at(
            0.94,
            (0, s.noise(0.34, 250, 1500) * (t / 0.34) ** 2, 0.25),
            (0.34, s.noise(0.25, 60, 500) * fade(0.25, 0.002, 18), 1),
            (0.34, tone(68, 0.3, decay=13, bend=-0.6), 1),
            (0.34, s.noise(0.16, 500, 2600) * fade(0.16, 0.002, 28), 1),
        ),
        s,
        0.5,
        0.15,
    )


def zip_open(s):
    """A zip; then something rises out of the bag for two seconds, and shows itself."""
    t = clock(0.5)
    teeth = 0.5 + 0.5 * np.sign(np.sin(TAU * np.cumsum(90 + 260 * t / 0.5) / RATE))
    r = clock(2.0) / 2.0
    rising = sum(tone(f, 2.0, (1, 0.3), bend=1, wobble=0.004) for f in (294, 440, 587)) / 3 + 0.5 * s.noise(2.0, 3000, 9000) * r
    return room(
        at(
            4.3,
            (0, s.noise(0.5, 1500, 8000) * teeth * np.sin(np.pi * t / 0.5) ** 0.5, 1),
            (1.0, rising * r**1.6 * np.clip((1 - r) / 0.03, 0, 1), 0.4),
            (3.0, shown(s), 0.8),
        ),
        s,
        0.8,
        0.15,
    )


def shown(s):
    """A reward stands there."""
    return at(
        1.3,
        *((0.02 * k, bell(f, 1.2, 5), 0.35) for k, f in enumerate((1175, 1480, 1760, 2349))),
        (0, s.noise(0.2, 2500, 9000) * fade(0.2, 0.003, 22), 0.4),
    )


def bag_click(s):
    """A pat on the bag; the reward that jumps out appears 0.4 s later."""
    t = clock(0.4) / 0.4
    return room(
        at(
            1.7,
            (0, click(800, 260)(s), 1),
            (0, s.noise(0.4, 900, 5000) * t**2 * np.clip((1 - t) / 0.08, 0, 1), 0.25),
            (0.4, shown(s), 0.7),
        ),
        s,
        0.6,
        0.12,
    )


def typing(s):
    return at(0.07, (0, s.noise(0.03, 1800, 7000) * fade(0.03, 0.0004, 160), 0.8), (0, tone(700, 0.05, decay=90), 0.4))


def drumroll(s):
    parts = [
        (
            k * 0.052,
            band(s.noise(0.09, 180, 5200) * fade(0.09, 0.001, 46), 150, 6000) + tone(185, 0.09, decay=40),
            0.35 + 0.65 * (k / 24) ** 1.5,
        )
        for k in range(24)
    ]
    parts.append(
        (
            24 * 0.052 + 0.05,
            s.noise(0.8, 2500, 12000) * fade(0.8, 0.002, 6) + np.pad(tone(90, 0.4, decay=11), (0, samples(0.8) - samples(0.4))),
            1.1,
        )
    )
    return room(at(2.2, *parts), s, 0.7, 0.15)


# ---- music --------------------------------------------------------------------------------------------------------


# Whistled lines of four bars: (beat, note, beats it lasts).
TUNE = [
    *((0, 74, 1), (1, 71, 0.5), (1.5, 74, 0.5), (2, 79, 1.5), (3.5, 78, 0.5), (4, 76, 1), (5, 74, 0.5), (5.5, 76, 0.5), (6, 71, 2)),
    *((8, 72, 1), (9, 76, 0.5), (9.5, 74, 0.5), (10, 72, 1.5), (11.5, 71, 0.5), (12, 69, 1), (13, 71, 0.5), (13.5, 72, 0.5), (14, 74, 2)),
]
VARIED = [
    *((0, 71, 1), (1, 72, 0.5), (1.5, 74, 0.5), (2, 79, 1.5), (3.5, 78, 0.5), (4, 76, 1.5), (5.5, 78, 0.5), (6, 79, 2)),
    *((8, 79, 1), (9, 76, 0.5), (9.5, 74, 0.5), (10, 72, 1), (11, 76, 1), (12, 78, 1), (13, 76, 0.5), (13.5, 78, 0.5), (14, 81, 2)),
]
ANSWER = [
    *((0, 76, 0.5), (0.5, 76, 0.5), (1, 79, 1), (2, 76, 0.5), (2.5, 74, 0.5), (3, 72, 1), (4, 74, 0.5), (4.5, 74, 0.5), (5, 78, 1)),
    *((6, 81, 2), (8, 78, 1), (9, 74, 1), (10, 71, 1.5), (11.5, 74, 0.5), (12, 79, 3)),
]
AGREES = [
    *((0, 76, 1.5), (1.5, 79, 0.5), (2, 76, 1), (3, 74, 1), (4, 78, 1.5), (5.5, 76, 0.5), (6, 74, 2)),
    *((8, 74, 1), (9, 78, 1), (10, 74, 1), (11, 71, 1), (12, 71, 1), (13, 74, 0.5), (13.5, 76, 2)),
]
SINGS = [(0, 83, 2), (2, 81, 1), (3, 79, 1), (4, 79, 3), (7, 78, 1), (8, 76, 2), (10, 79, 2), (12, 78, 1), (13, 76, 1), (14, 74, 2)]
RESTS = [(0, 79, 3), (3, 76, 1), (4, 74, 4), (8, 76, 3), (11, 72, 1), (12, 74, 4)]
WAKES = [(0, 76, 2), (2, 79, 2), (4, 83, 3), (7, 81, 1), (8, 81, 2), (10, 76, 2), (12, 78, 2), (14, 81, 2)]


def music(s):
    """Four parts of sixteen bars that go round: a tune over hand drums, its answer, a dance of plucked strings, and a rest
    that leads back to the tune."""
    beat = 60 / 116
    g, a_minor, b_minor, c, d, e_minor = (55, 59, 62), (57, 60, 64), (47, 50, 54), (48, 52, 55), (50, 54, 57), (52, 55, 59)
    verse = [g, e_minor, c, d]
    chords = verse * 4 + [c, d, b_minor, e_minor] * 4 + [e_minor, g, c, d] * 4 + [c, g, a_minor, d] * 3 + verse
    lines = {4: TUNE, 8: VARIED, 16: ANSWER, 20: AGREES, 24: ANSWER, 28: AGREES, 40: SINGS, 44: SINGS, 52: RESTS, 56: WAKES, 60: TUNE}
    out = np.zeros(samples(len(chords) * 4 * beat))

    def put(beats, sound, level):  # by hand: never twice quite the same
        i = samples(beats * beat + s.r.normal(0, 0.003)) + np.arange(len(sound))
        np.add.at(out, i % len(out), sound * level * s.r.uniform(0.85, 1.1))

    kick = tone(105, 0.22, decay=17, bend=-1.1) + np.pad(s.noise(0.01, 800, 4000) * 0.3, (0, samples(0.22) - samples(0.01)))
    slap = tone(330, 0.10, [1, 0.5, 0.3], decay=38) + s.noise(0.10, 700, 4000) * fade(0.10, 0.0008, 60) * 0.8
    tap = tone(520, 0.07, [1, 0.4], decay=60) + s.noise(0.07, 1500, 6000) * fade(0.07, 0.0008, 90) * 0.4
    shaker = s.noise(0.06, 5000, 13000) * fade(0.06, 0.012, 70)
    clap = sum(
        np.pad(s.noise(0.09, 900, 4200) * fade(0.09, 0.001, 55), (samples(d), samples(0.03) - samples(d))) for d in (0, 0.011, 0.023)
    )
    for b, chord_ in enumerate(chords):
        answers, dances, rests = 16 <= b < 32, 32 <= b < 48, 48 <= b < 60
        for k in (0, 2.5) if rests else (0, 1.5, 2.5) if b % 2 else (0, 0.75, 2, 2.5):
            put(b * 4 + k, kick, 0.5)
        for k in () if rests else (1, 3):
            put(b * 4 + k, slap if b < 4 else clap, 0.42)
        for k in (1.5, 3.5) if rests else (0.5, 1.25, 1.75, 2.25, 3.5, 3.75):
            put(b * 4 + k, tap if k % 0.5 else slap, 0.26)
        for k in range(16 if dances else 8):
            put(b * 4 + k / (4 if dances else 2), shaker, 0.10 + 0.06 * (k % 2))
        for k, n in ((0, 0), (2, 7)) if rests else ((0, 0), (0.75, 0), (1.5, 7), (2, 0), (3, 12), (3.5, 7)):
            put(b * 4 + k, band(tone(NOTE(chord_[0] + n), 0.36, [1, 0.55, 0.3, 0.15], decay=5), 40, 1600), 0.42)
        for k in (0.5, 1, 1.5, 2.5, 3, 3.5) if answers else (0.5, 1.5, 2.5, 3.5):
            for j, n in enumerate(chord_):
                put(b * 4 + k + j * 0.02, pluck(NOTE(n + 12), 0.5, 0.5, s), 0.17)
        for k, j in enumerate((0, 2, 1, 2, 0, 2, 1) if dances else (0, 1, 2, 1) if rests else ()):
            put(b * 4 + k * (0.5 if dances else 1), pluck(NOTE(chord_[j] + 24), 0.7, 0.7, s), 0.30)
    for bar, line in lines.items():
        for b, n, beats in line:
            d = beats * beat * 0.96 + 0.10
            if bar == 40:  # a squeeze-box sings before the whistler does
                note = tone(NOTE(n - 12), d, [1, 0.8, 0.6, 0.45, 0.3, 0.2, 0.1], 0.4, 0.05, wobble=0.004)
            else:
                note = tone(NOTE(n), d, [1, 0.22, 0.10], 0.8, 0.025, wobble=0.006)
                put(bar * 4 + b, bell(NOTE(n + 12), 0.5, 9), 0.055)
            put(bar * 4 + b, note * np.clip((d - clock(d)) / 0.10, 0, 1), 0.15 if bar == 40 else 0.22)
    return room(out, s, 0.9, 0.14, loop=True)


def logo(s):
    return room(
        at(
            2.4,
            (0, whoosh(True, 0.5)(s), 0.5),
            (0.42, hit(0.95)(s), 1.0),
            (0.60, notes([67, 71, 74, 79], 0.11, 0.9, "brass", 2, 1.2)(s), 0.8),
        ),
        s,
        1.2,
        0.2,
    )


def watched(power, breath):
    """A stroke after which all heads turn up: while the ball climbs the stands draw their breath, louder and higher, and
    hold it. The roar that lets it go is a sound of its own, and comes when the ball lands."""

    def make(s):
        stroke, seconds = hit(power)(s), 2.3
        t = clock(seconds) / seconds
        voices = crowd(s, seconds, 150, ["oo", "oh"], (150, 340), (1.2, 2.2), 0.5, None, (0.8, 1.1, 1.45))
        drawn = (voices + 0.5 * murmur(s, seconds)) * t**1.6 * np.clip((1 - t) / 0.05, 0, 1)
        return at(3.2, (0, stroke, 1), (0.85, room(drawn, s, 0.5, 0.3), breath * np.abs(stroke).max()))

    return make


# name: (recipe, loudness in decibels below full scale)
TAP, SOFT, PLAIN, HIT, LOUD = -29, -26, -24, -18, -17
SOUNDS = {
    # bat and ball
    "runs_1": (hit(0.25), -22),
    "runs_2": (hit(0.45), -21.5),
    "runs_3": (hit(0.6), -21),
    "runs_4": (watched(0.85, 0.09), -19.5),
    "runs_6": (watched(1.15, 0.13), -18),
    "cut": (nick, -21.5),
    "ballMiss": (lambda s: swish(s), -25),
    "stump0": (stumps(0), HIT),
    "stumps1": (stumps(1), HIT),
    "stumps2": (stumps(2), HIT),
    "ball3EndSound": (glove, -27),
    "bowlerFast": (step(0.3), -31),
    "bowlerSpin": (step(0.12), -32),
    "onBowlingStart": (expectation, -27),
    "runUpBeat": (clapped_along, -25),
    # stands
    "crowdSound1": (lambda s: hum(70, 18)(s, 17.0), -27.5),
    "crowdSound2": (hum(90, 26), -27),
    "crowdOnRuns": (cheered_stroke, -20.5),
    "cheer": (cheer, -22),
    "crowdReactOn6": (roar, LOUD),
    "catchOut1": (lambda s: stands(s, 200, ["ah", "oh"], 3.6, 0.12, 0.75, 0.06, 90, (130, 420), (0.85, 1.25, 1.0)), -18),
    "airHonk": (horn, -21),
    "playerWonApplause": (lambda s: stands(s, 200, ["ah", "ey"], 5.6, 0.6, 0.34, 0.3, 260, (140, 420)), -18),
    "playerLoseNegative": (lambda s: stands(s, 150, ["oh", "oo"], 3.0, 0.16, 0.8, 0.12, 0, (95, 240), (1.15, 1.0, 0.68)), -20),
    "forcedOutSounds_1": (lambda s: stands(s, 170, ["ah"], 3.0, 0.08, 0.9, 0.04, 30, (140, 330), (0.8, 1.3, 1.2)), -20),
    "forcedOutSounds_2": (lambda s: stands(s, 190, ["ey", "ah"], 3.2, 0.14, 0.8, 0.06, 60, (150, 400), (0.9, 1.2, 1.0)), -20),
    "forcedOutSounds_3": (lambda s: stands(s, 160, ["oh", "ah"], 3.0, 0.10, 0.85, 0.05, 50, (120, 360), (0.9, 1.3, 0.8)), -20),
    "fireWorksExplode1": (firework(0), -21),
    "fireWorksExplode2": (firework(1), -21),
    "fireWorksExplode3": (firework(2), -20),
    "gameOverFireWorksSounds_1": (firework(0), -35),
    "gameOverFireWorksSounds_2": (firework(1), -35),
    "gameOverFireWorksSounds_3": (firework(2), -34),
    "landRoof": (on_roof, -19),
    "landLamps": (on_lamps, -19),
    "landStall": (on_stall, -19),
    "landCar": (on_car, -19),
    "landBoards": (on_boards, -19),
    "landCrowd": (among_people, -20),
    "outSlam": (slam, -22),
    "hitFromNear": (slow_hit, -22),
    "gulls": (gulls, -26),
    "laughter": (laughter, -22),
    "slideWhistle": (slide_whistle, -25),
    "spring": (spring, -23),
    # match interface
    "lastBall": (drumroll, -23),
    "deliveryPerfect": (notes([76, 80, 83, 88], 0.06, 0.45, "bell", 7), -21),
    "deliveryWrong": (notes([58, 52], 0.13, 0.3, "brass", 4), -25),
    "ballAim": (lambda s: tone(520, 0.30, [1, 0.25], 5, 0.03, 0.35) * fade(0.30, 0.03, 5), -26),
    "aimSet": (lambda s: at(0.28, (0, click(1900, 700)(s), 1), (0.04, bell(1568, 0.24, 16), 0.7)), -24),
    "overChanged": (notes([67, 67, 72, 76], 0.12, 0.35, "brass", 3, 0.7), -22),
    "scoreBoard": (lambda s: at(0.8, (0, whoosh(True, 0.4)(s), 0.6), (0.32, chord(60, 64, 67, length=0.45)(s), 0.6)), -25),
    "selectionCountDown": (counting, -21),
    "screenTransition": (whoosh(True, 0.55), -27),
    "summeryBoxAppear": (lambda s: at(0.7, (0, whoosh(True, 0.3)(s), 0.6), (0.22, chord(64, 71, length=0.4)(s), 0.7)), SOFT),
    "opponentFound": (introduced, -20),
    "opponentFoundMultiplayer": (notes([64, 69, 76, 81], 0.09, 0.5, "brass", 3, 0.8), -20),
    # rewards and menus
    "buttonClick": (click(), -27),
    "popup": (pop(), -27),
    "coinRewardCollected": (coins(6), -28),
    "coinRewardPopup": (coins(2), SOFT),
    **{f"coinLands_{i + 1}": (coin_lands(note), -24) for i, note in enumerate((84, 86, 88, 91, 96))},
    "gemRewardCollected": (notes([88, 93, 100], 0.07, 0.5, "bell", 6), -28),
    "gemRewardPopup": (notes([93, 98], 0.08, 0.4, "bell", 8), -27),
    "progressBarTally": (tally, TAP),
    "poweUpBounceIndicatorActive": (notes([72, 79, 84], 0.05, 0.3, "pipe", 8), SOFT),
    "powerUpSuperShotActive": (
        lambda s: at(0.9, (0, whoosh(True, 0.5)(s), 0.8), (0.35, chord(55, 62, 67, 74, length=0.5, instrument="brass", decay=2)(s), 0.7)),
        PLAIN,
    ),
    "powerUpSuperShotDeactive": (
        lambda s: at(0.6, (0, whoosh(False, 0.45)(s), 0.8), (0.1, notes([67, 60], 0.12, 0.3, "pipe", 8)(s), 0.5)),
        SOFT,
    ),
    "playerLevelUpAppear": (notes([60, 64, 67, 72, 76, 79], 0.085, 0.5, "brass", 2, 1.1), -22),
    "prizeReveal_01": (notes([72, 76], 0.10, 0.5, "bell", 6), -22.5),
    "prizeReveal_02": (notes([72, 76, 79], 0.10, 0.5, "bell", 6), -22.5),
    "prizeReveal_03": (notes([72, 76, 79, 84], 0.10, 0.6, "bell", 5, 1.2), -23),
    "itemBuy": (lambda s: at(0.8, (0, click(1200, 500)(s), 0.8), (0.08, coins(4)(s), 0.8)), -25),
    "inventoryItemlocked": (notes([50, 50], 0.10, 0.14, "brass", 8), SOFT),
    "inventoryItemUnlocked": (lambda s: at(0.7, (0, click(2200, 900)(s), 1), (0.09, notes([76, 83], 0.07, 0.4)(s), 0.7)), -24),
    "spinWheelSound": (wheel, -26),
    "cardTearSound": (tear, -26),
    "cardTravelSound": (whoosh(True, 0.28), -28),
    "kitBagFall": (bag_fall, -22),
    "kitBagOpen": (zip_open, -23),
    "kitBagClick": (bag_click, -22),
    # tutorial
    "onboardingCoachAppearance": (notes([67, 71, 74], 0.09, 0.4, "pluck", 4), -26),
    "onboardingCoachPositiveOutcome": (notes([72, 76, 79, 84], 0.08, 0.4, "pluck", 4, 0.8), -26),
    "onboardingCoachNegativeOutcome": (notes([64, 60, 57], 0.14, 0.35, "pluck", 4), -26),
    "onboardingNextDialogueButtonTap": (click(1300, 520), TAP),
    "onboardingNextDialogue": (pop(420, 760), TAP),
    "onboardinglevelMapPopUp": (lambda s: at(0.6, (0, pop(260, 700)(s), 1), (0.1, whoosh(True, 0.3)(s), 0.4)), SOFT),
    "onboardingObjectiveBoxAppearance": (notes([69, 74], 0.08, 0.35, "bell", 8), SOFT),
    "onboardingBatSwoosh": (lambda s: swish(s, 0.34, 500, 3400, 0.45), -26),
    "onboardingTypewriter": (typing, -33),
    "onboardingPositiveUserInput": (notes([79, 84], 0.06, 0.3, "bell", 9), SOFT),
    "onboardingnNegativeUserInput": (notes([55, 51], 0.09, 0.2, "brass", 6), -27),
    "sagaGameOverWin": (told(notes([67, 67, 67, 72, 76, 79, 84], 0.11, 0.4, "brass", 2, 1.3)), -23),
    "sagaGameOverLoose": (told(notes([67, 63, 60, 55], 0.22, 0.5, "brass", 2, 1.1)), -24),
    "sagaButtonLocked": (click(500, 180), -27),
    "sagaButtonUnLocked": (notes([74, 81], 0.06, 0.35), -24),
    # music
    "logoSound": (logo, -22),
    "mainMusic": (music, -16.2),
}
OFTEN = {"laughter", "crowdOnRuns", "crowdReactOn6", "gulls", "airHonk", "bowlerFast", "bowlerSpin", "runUpBeat"}  # three takes each, heard in turn
HUMS = {"crowdSound1", "crowdSound2", "onBowlingStart"}  # they come and go softly, and are never heard twice at once
LOOPS = HUMS | {"mainMusic"}
STANDS = {  # heard from all around
    "crowdSound1",
    "crowdSound2",
    "onBowlingStart",
    "crowdOnRuns",
    "cheer",
    "crowdReactOn6",
    "catchOut1",
    "playerWonApplause",
    "playerLoseNegative",
    "forcedOutSounds_1",
    "forcedOutSounds_2",
    "forcedOutSounds_3",
    "laughter",
}


def loudness(y):
    """Of the loudest fifth of a second, as the ear weighs it (the usual A curve)."""
    length = y.shape[-1]
    f = np.maximum(np.fft.rfftfreq(length, 1 / RATE), 1) ** 2
    ear = 1.26 * 12194**2 * f**2 / ((f + 20.6**2) * np.sqrt((f + 107.7**2) * (f + 737.9**2)) * (f + 12194**2))
    heard, n = (np.fft.irfft(np.fft.rfft(y) * ear, length) ** 2).mean(axis=0), samples(0.2)
    heard = np.pad(heard, (0, max(0, n - len(heard))))
    return 10 * np.log10(max(heard[i : i + n].mean() for i in range(0, len(heard) - n + 1, n // 4)) + 1e-12)


def finished(name):
    """One row a side; most sounds have one."""
    kind = name.split(".")[0]
    (recipe, wanted), studio = SOUNDS[kind], Studio(name)
    y = recipe(studio)
    y = around(y, studio, kind in LOOPS) if kind in STANDS else y[np.newaxis]
    y = y - y.mean(axis=1, keepdims=True)
    if name not in LOOPS:  # no click at either end
        n = samples(0.006)
        y[:, : n // 6] *= np.linspace(0, 1, n // 6)
        loud = np.nonzero(np.abs(y).max(axis=0) > np.abs(y).max() * 0.002)[0]
        y = y[:, : loud[-1] + n]
        y[:, -n:] *= np.linspace(1, 0, n)
    y = y * 10 ** ((wanted - loudness(y)) / 20)
    limit = 0.66  # peaks are rounded off, never cut; and there is room for several sounds at once
    return np.where(np.abs(y) > limit * 0.7, np.sign(y) * limit * (0.7 + 0.3 * np.tanh((np.abs(y) / limit - 0.7) / 0.3)), y)


def encode(name, y):
    with tempfile.TemporaryDirectory() as folder:
        raw = os.path.join(folder, "a.wav")
        with wave.open(raw, "wb") as w:
            w.setparams((len(y), 2, RATE, 0, "NONE", ""))
            w.writeframes((y.T * 32767).round().astype("<i2").tobytes())
        subprocess.run(
            [
                "oggenc",
                "-Q",
                "--serial",
                "1",
                "-q",
                "4" if name == "mainMusic" else "3",
                *(["-c", "HUM=yes"] if name in HUMS else []),
                "-o",
                files.path("assets", "sounds", name + ".ogg"),
                raw,
            ],
            check=True,
        )


def write():
    for name in SOUNDS:
        for take in (name, name + ".2", name + ".3") if name in OFTEN else (name,):
            encode(take, finished(take))
