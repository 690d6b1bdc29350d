"""The badges of a career: four families with different outlines, each in 26 steps. Every metal has five steps, which add
stars. From the middle on there are laurels, and the last step is a crown."""
import math

import files
from icons import square
from paint import WHITE, dark, light, rgb, star
from ui import INK

METALS = ["#c9794a", "#c4d0e0", "#ffc531", "#3fd07a", "#37a9ff", "#ff4f86"]  # bronze, silver, gold, emerald, sapphire, ruby


def shield(s, r):
    s.path(
        (0.5 - r, 0.46 - r),
        (0.5 + r, 0.46 - r),
        (0.5 + r, 0.50, 0.5 + r * 0.8, 0.46 + r * 0.8, 0.5, 0.46 + r * 1.2),
        (0.5 - r * 0.8, 0.46 + r * 0.8, 0.5 - r, 0.50, 0.5 - r, 0.46 - r),
        "close",
    )


def medal(s, r):
    s.oval(0.5, 0.48, r * 1.05)


def hexagon(s, r):
    s.poly([(0.5 + math.sin(k * math.pi / 3) * r * 1.16, 0.48 - math.cos(k * math.pi / 3) * r * 1.16) for k in range(6)])


def burst(s, r):
    s.poly(star(0.5, 0.48, r * 1.25, 9, 0.80))


def bat(s, c):
    s.c.save()
    s.c.translate(0.5, 0.47)
    s.c.rotate(0.6)
    s.round(-0.018, -0.17, 0.036, 0.12, 0.015).fill(c).round(-0.045, -0.07, 0.09, 0.22, 0.03).fill(c)
    s.c.restore()


def runs(s, c):
    for k in range(3):
        s.round(0.38 + k * 0.09, 0.53 - k * 0.055, 0.06, 0.07 + k * 0.055, 0.015).fill(c)


def stumps(s, c):
    for k in (-1, 0, 1):
        s.round(0.485 + k * 0.07, 0.39, 0.03, 0.20, 0.01).fill(c)
    s.round(0.42, 0.365, 0.07, 0.022, 0.01).fill(c).round(0.51, 0.365, 0.07, 0.022, 0.01).fill(c)


def flame(s, c):
    s.path(
        (0.5, 0.33),
        (0.62, 0.43, 0.62, 0.50, 0.60, 0.54),
        (0.58, 0.62, 0.42, 0.62, 0.40, 0.54),
        (0.385, 0.49, 0.42, 0.45, 0.44, 0.43),
        (0.45, 0.46, 0.47, 0.47, 0.48, 0.46),
        (0.47, 0.42, 0.47, 0.37, 0.5, 0.33),
        "close",
    ).fill(c)


FAMILIES = dict(high_score=(shield, bat), total_runs=(medal, runs), total_wickets=(hexagon, stumps), win_streak=(burst, flame))


def badge(family, step):
    outline, sign = FAMILIES[family]
    metal, stars = rgb(METALS[min((step - 1) // 5, 5)]), (step - 1) % 5 + 1
    s, r = square(160), 0.27 + 0.0016 * step
    if step > 10:  # laurels
        for k in (-1, 1):
            for i in range(6):
                a = math.radians(115 + i * 24) * k + math.pi / 2 * 0
                x, y = 0.5 + math.sin(a) * 0.40, 0.50 - math.cos(a) * 0.38
                s.oval(x, y, 0.075, 0.034, a + k * 0.9).stroke(INK, 0.03).oval(x, y, 0.075, 0.034, a + k * 0.9).fill(
                    rgb("#ffd23c") if step > 20 else rgb("#5fd068")
                )
    outline(s, r + 0.035)
    s.fill(INK)
    outline(s, r)
    s.grade(0, 0.15, 0, 0.85, (0, light(metal, 0.55)), (0.5, metal), (1, dark(metal, 0.6)))
    outline(s, r * 0.78)
    s.grade(0, 0.2, 0, 0.8, (0, dark(metal, 0.45)), (1, dark(metal, 0.72)))
    sign(s, WHITE)
    for i in range(stars):
        x = 0.5 + (i - (stars - 1) / 2) * 0.125
        y = 0.86 - 0.018 * (2 - abs(i - (stars - 1) / 2))
        s.poly(star(x, y, 0.075)).stroke(INK, 0.045).poly(star(x, y, 0.075)).fill(rgb("#ffe14d"))
    if step == 26:
        crown = lambda: s.poly([(0.34, 0.19), (0.31, 0.04), (0.42, 0.11), (0.5, 0.01), (0.58, 0.11), (0.69, 0.04), (0.66, 0.19)])
        crown()
        s.stroke(INK, 0.045)
        crown()
        s.fill(rgb("#ffd23c"))
    return s


def write():
    for family in FAMILIES:
        for step in range(1, 27):
            files.write_picture("ui", f"badge_{family}_{step}", badge(family, step).image(), 64)
