"""Instruments for sounds.py: waves, bands of noise, voices, rooms. Sounds are mono numpy arrays at RATE."""
import numpy as np

RATE = 44100
TAU = 2 * np.pi


class Studio:
    """Every sound has its own random numbers, seeded by its name, so changing one recipe doesn't change the others."""

    def __init__(self, name):
        self.r = np.random.default_rng([ord(c) for c in name])

    def noise(self, seconds, low, high, steep=2):
        return band(self.r.normal(size=samples(seconds)), low, high, steep)


def samples(seconds):
    return int(round(RATE * seconds))


def clock(seconds):
    return np.arange(samples(seconds)) / RATE


def band(x, low, high, steep=2):
    """Keeps the frequencies between two pitches. It wraps at the end, so loops stay seamless."""
    f = np.fft.rfftfreq(len(x), 1 / RATE)
    y = np.fft.irfft(np.fft.rfft(x) / (1 + (low / np.maximum(f, 1)) ** (2 * steep)) / (1 + (f / high) ** (2 * steep)), len(x))
    return y / (np.abs(y).max() + 1e-9)


def fade(seconds, attack, decay, hold=0.0):
    """Rises, stays, dies away."""
    t = clock(seconds)
    return np.minimum(1, t / max(attack, 1e-4)) * np.exp(-np.maximum(0, t - attack - hold) * decay)


def tone(pitch, seconds, partials=(1,), decay=0.0, attack=0.002, bend=0.0, wobble=0.0):
    """`partials`: strengths of the overtones; `bend`: octaves the pitch moves until the end."""
    t = clock(seconds)
    f = pitch * 2 ** (bend * t / seconds) * (1 + wobble * np.sin(TAU * 5.5 * t))
    phase = TAU * np.cumsum(f) / RATE
    y = sum(a * np.sin(phase * (k + 1)) * np.exp(-t * decay * (1 + 0.5 * k)) for k, a in enumerate(partials))
    return y * np.minimum(1, t / attack)


def struck(seconds, modes):
    """A hit body: rows of (pitch, strength, decay)."""
    t = clock(seconds)
    return sum(a * np.sin(TAU * f * t) * np.exp(-t * d) for f, a, d in modes)


def bell(pitch, seconds, decay=6.0):
    return struck(
        seconds, [(pitch * k, a, decay * d) for k, a, d in ((1, 1, 1), (2.0, 0.5, 1.4), (2.76, 0.35, 2), (4.07, 0.16, 3), (5.4, 0.10, 4.2))]
    )


def pluck(pitch, seconds, bright=0.5, studio=None):
    """A string."""
    n = int(RATE / pitch)
    r = studio.r if studio else np.random.default_rng(1)
    ring = band(r.normal(size=max(n, 8)), 1, 1500 + 9000 * bright)
    ring -= ring.mean()  # it swings about its rest: no click where it ends
    out = np.empty(samples(seconds))
    for i in range(0, len(out), n):
        part = ring[: len(out) - i]
        out[i : i + len(part)] = part
        ring = 0.994 * (0.5 * ring + 0.5 * np.roll(ring, 1)) if bright < 0.9 else 0.996 * (0.72 * ring + 0.28 * np.roll(ring, 1))
    return out * np.minimum(1, clock(seconds) / 0.002)


def at(length, *parts):
    """Mixes (moment, sound, level) into one track."""
    out = np.zeros(samples(length))
    for moment, sound, level in parts:
        i = samples(moment)
        part = sound[: max(0, len(out) - i)]
        out[i : i + len(part)] += part * level
    return out


def room(x, studio, size=0.8, wet=0.3, tail=None, loop=False):
    """A space: a shower of echoes that dies away within `size` seconds."""
    n = samples(size * 1.2)
    echo = studio.r.normal(size=n) * np.exp(-np.arange(n) / RATE * 5.5 / size)
    echo[: samples(0.012)] = 0
    echo = band(echo, 180, 5600, 1)
    echo /= np.sqrt((echo**2).sum())
    if loop:
        wet_part = np.fft.irfft(np.fft.rfft(x) * np.fft.rfft(np.pad(echo, (0, max(0, len(x) - n)))[: len(x)]), len(x))
        return x * (1 - wet) + wet_part * wet
    length = len(x) + samples(size if tail is None else tail)
    total = len(x) + n
    wet_part = np.fft.irfft(np.fft.rfft(x, total) * np.fft.rfft(echo, total), total)[:length]
    return np.pad(x, (0, length - len(x))) * (1 - wet) + np.pad(wet_part, (0, length - len(wet_part))) * wet


def around(x, studio, loop=False):
    """Stereo from a mono sound that comes from everywhere: each ear gets its own echoes."""
    echoes = [room(x, studio, 0.7, 1, 0, loop) for _ in range(2)]
    return np.array([x + echo * np.sqrt((x**2).mean() / (echo**2).mean()) for echo in echoes])


# ---- people -----------------------------------------------------------------------------------------------------

VOWELS = dict(
    ah=((730, 90), (1150, 110), (2500, 160)),
    oh=((500, 80), (850, 90), (2400, 150)),
    ey=((480, 80), (1850, 130), (2550, 160)),
    oo=((330, 70), (780, 90), (2300, 150)),
)


def voice(studio, seconds, pitch, vowel="ah", glide=(1.0, 1.12, 0.9), breath=0.12):
    """One person's shout: a buzzing throat behind three resonances."""
    t = clock(seconds)
    f = pitch * np.interp(t / seconds, [0, 0.35, 1], glide) * (1 + 0.012 * np.sin(TAU * studio.r.uniform(4, 7) * t + studio.r.random() * 6))
    phase = TAU * np.cumsum(f) / RATE
    y = np.zeros(len(t))
    for k in range(1, max(2, min(28, int(4200 / pitch)))):
        loud = sum(a / (1 + ((pitch * k - c) / w) ** 2) for a, (c, w) in zip((1.0, 0.6, 0.3), VOWELS[vowel])) + 0.02
        y += loud / k**0.35 * np.sin(phase * k + studio.r.random() * 6)
    return y + breath * studio.noise(seconds, 500, 3500) * np.abs(y).max()


def crowd(studio, seconds, people, vowels, pitch=(110, 330), length=(0.5, 1.4), rise=0.12, when=None, glide=(1.0, 1.1, 0.85), loop=False):
    """Many shouts. `when`: gives each a moment; without it they are spread evenly."""
    n = samples(seconds)
    out = np.zeros(n)
    stock = []
    for _ in range(min(people, 36)):  # a few dozen different voices, each heard several times at other speeds
        d = studio.r.uniform(*length)
        v = voice(studio, d, np.exp(studio.r.uniform(np.log(pitch[0]), np.log(pitch[1]))), vowels[studio.r.integers(len(vowels))], glide)
        t = clock(d)
        stock.append(v * np.minimum(1, t / rise) * np.clip((d - t) / (d * 0.45), 0, 1) / (np.abs(v).max() + 1e-9))
    for _ in range(people):
        v = stock[studio.r.integers(len(stock))]
        speed = studio.r.uniform(0.9, 1.12)
        v = np.interp(np.arange(0, len(v) - 1, speed), np.arange(len(v)), v) * studio.r.uniform(0.25, 1)
        i = samples(when(studio.r) if when else studio.r.random() * seconds)
        if loop:
            np.add.at(out, (i + np.arange(len(v))) % n, v)
        elif i < n:
            v = v[: n - i]
            out[i : i + len(v)] += v
    return out / (np.abs(out).max() + 1e-9)


def clapping(studio, seconds, people, swell=None, loop=False):
    """Each person claps at their own pace."""
    n = samples(seconds)
    out = np.zeros(n)
    claps = [studio.noise(0.05, studio.r.uniform(500, 900), studio.r.uniform(1800, 3600)) * fade(0.05, 0.001, 110) for _ in range(16)]
    for _ in range(people):
        pace, t, clap = studio.r.uniform(0.20, 0.30), studio.r.random() * 0.3, claps[studio.r.integers(16)]
        level = studio.r.uniform(0.3, 1)
        while t < seconds:
            i = samples(t)
            part = clap * level * (swell(t) if swell else 1)
            if loop:
                np.add.at(out, (i + np.arange(len(part))) % n, part)
            else:
                out[i : i + len(part)] += part[: n - i]
            t += pace * studio.r.uniform(0.93, 1.07)
    return out / (np.abs(out).max() + 1e-9)


def murmur(studio, seconds, loop=True):
    """Thousands of people far away, without distinct voices."""
    n = samples(seconds)
    f = np.fft.rfftfreq(n, 1 / RATE)
    shape = np.exp(-(((np.log(np.maximum(f, 20) / 520)) / 0.62) ** 2)) + 0.35 * np.exp(-(((np.log(np.maximum(f, 20) / 1500)) / 0.40) ** 2))
    for loud, pitch in (0.020, 3500), (0.025, 7500):  # the air between them
        shape += loud * np.exp(-(((np.log(np.maximum(f, 20) / pitch)) / 0.50) ** 2))
    y = np.fft.irfft(shape * np.exp(1j * studio.r.random(len(f)) * TAU), n)
    t = np.arange(n) / n
    swell = 1 + sum(studio.r.uniform(0.04, 0.10) * np.sin(TAU * (k * t + studio.r.random())) for k in range(1, 9))
    return y * swell / (np.abs(y).max() + 1e-9)
