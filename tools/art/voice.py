"""Icons for the talk between two players, and the click that the other player hears when a microphone opens."""
import wave

import numpy as np

import files
from icons import _disc, square
from paint import WHITE, dark, rgb
from ui import INK

GREEN, RED, GREY = "#2fb83f", "#e0383c", "#7486ad"


def microphone(s, ink, colour=WHITE, x=0.5, y=0.44, k=1.0):
    body = lambda: s.round(x - 0.11 * k, y - 0.27 * k, 0.22 * k, 0.38 * k, 0.11 * k)
    bow = lambda: s.path((x - 0.20 * k, y - 0.02 * k), (x - 0.20 * k, y + 0.28 * k, x + 0.20 * k, y + 0.28 * k, x + 0.20 * k, y - 0.02 * k))
    foot = lambda: s.path((x, y + 0.21 * k), (x, y + 0.34 * k))
    for c, more in ((ink, 0.07 * k), (colour, 0)):
        for line in (bow, foot):
            line().stroke(c, 0.065 * k + more)
        body().stroke(c, more) if more else body().fill(c)
    return s


def speaker(s, ink, colour=WHITE):
    shape = [(0.10, 0.38), (0.26, 0.38), (0.48, 0.18), (0.48, 0.82), (0.26, 0.62), (0.10, 0.62)]
    return s.poly(shape).stroke(ink, 0.12).poly(shape).fill(colour)


def waves(s, ink, colour, x, y=0.5):
    for c, width in ((ink, 0.15), (colour, 0.075)):
        for r in (0.16, 0.30):
            s.path((x, y - r), (x + r * 0.9, y - r * 0.45, x + r * 0.9, y + r * 0.45, x, y + r)).stroke(c, width)
    return s


def button(open_, colour=None):
    s, ink = _disc(colour or (GREEN if open_ else RED))
    microphone(s, ink)
    if not open_:
        s.path((0.24, 0.22), (0.76, 0.74)).stroke(ink, 0.16).path((0.24, 0.22), (0.76, 0.74)).stroke(WHITE, 0.07)
    return s


def bubble(colour, sign):
    s, ink = square(), dark(rgb(colour), 0.35)
    path = lambda: s.path((0.10, 0.16), (0.90, 0.16), (0.90, 0.70), (0.46, 0.70), (0.26, 0.90), (0.28, 0.70), (0.10, 0.70), "close")
    path().stroke(ink, 0.13)
    path().stroke(rgb(colour), 0.06)
    path().fill(rgb(colour))
    if sign == "!":
        return s.round(0.46, 0.24, 0.08, 0.24, 0.04).fill(WHITE).oval(0.5, 0.58, 0.05).fill(WHITE)
    for k in range(3):
        s.oval(0.30 + 0.20 * k, 0.43, 0.06).fill(WHITE)
    return s


PICTURES = {
    "voice_open": lambda: button(True),
    "voice_muted": lambda: button(False),
    "voice_off": lambda: button(False, GREY),  # not in the voice channel
    "voice_mic": lambda: microphone(square(), INK, x=0.5, y=0.46, k=1.15),
    "voice_mic_speaks": lambda: waves(microphone(square(), INK, rgb("#8dff7a"), x=0.30, y=0.46, k=1.1), INK, rgb("#8dff7a"), 0.62),
    "voice_other": lambda: speaker(square(), INK),
    "voice_other_speaks": lambda: waves(speaker(square(), INK, rgb("#8dff7a")), INK, rgb("#8dff7a"), 0.60),
    "voice_before": lambda: bubble(GREY, "..."),
    "voice_in": lambda: bubble(GREEN, "..."),
    "voice_failed": lambda: bubble(RED, "!"),
}


def click():
    rate, t = 48000, np.arange(int(48000 * 0.11)) / 48000
    tick = lambda at, pitch: np.where(t >= at, np.sin((t - at) * 2 * np.pi * pitch) * np.exp(-np.clip(t - at, 0, 1) * 130), 0)
    sound = 0.5 * tick(0, 1500) + 0.5 * tick(0.045, 2100)
    with wave.open(files.path("assets", "sounds", "voice", "click.wav"), "wb") as f:
        f.setnchannels(1), f.setsampwidth(2), f.setframerate(rate)
        f.writeframes((sound * 30000).astype("<i2").tobytes())


def write():
    for name, make in PICTURES.items():
        files.write_picture("ui", name, make().image())
    click()
