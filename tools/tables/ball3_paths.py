#!/usr/bin/env python3
"""Writes data/tables/ball3_paths.tsv: 108 profiles of struck balls. Running it again changes nothing.

Only the keys and their order matter to the game. So all but three lists are random, with a fixed seed: they slow down along
the path, bounce ever lower and end on the ground."""
import random

COUNTS = """15 12 13 13 13 14  15 9 10 10 10 10  15 9 10 10 10 10  15 8 9 9 9 9  15 9 10 10 10 10  15 7 7 8 8 8
            6 5 5 5 5 4  9 9 9 8 8 7  15 15 14 13 13 13  15 15 15 15 15 15  13 12 12 12 11 11  8 7 7 7 7 7
            6 5 5 5 4 4  7 7 7 6 6 5  11 13 13 12 12 12  12 7 7 8 7 8  11 8 9 9 9 9  11 6 7 7 7 7""".split()
END = {1: 82.5, 2: 62.49, 3: 54.66, 4: 52.06, 5: 39, 6: 20.59}  # by timing window
ROLLS = {"0_1_0", "0_2_0", "0_3_0", "0_4_0", "0_5_0", "0_6_0", "1_1_5", "2_1_4", "2_1_5", "2_3_0", "2_4_0", "2_5_0", "2_6_0"}
SHORT = {"0_1_0": (60.98, .5), "0_2_0": (50.14, .57), "0_3_0": (49.87, .7), "2_3_0": (49.87, .7), "0_4_0": (50.19, .83), "2_4_0": (49.51, .8)}
LATE = {"1_1_5": (68.47, .6), "2_1_4": (68.47, .6), "2_1_5": (68.47, .6), "1_2_5": (49.41, .55), "2_2_5": (48.65, .54)}
SAME = {"0_3_4": "0_3_3", "0_4_5": "0_4_4", "0_5_5": "0_5_4", "0_6_2": "0_6_1", "0_6_5": "0_6_4", "2_1_1": "1_1_1", "1_1_3": "1_1_2",
        "2_1_2": "1_1_2", "2_1_3": "1_1_2", "2_1_4": "1_1_5", "2_1_5": "1_1_5", "1_6_3": "1_6_2", "2_3_4": "2_3_3", "2_4_4": "2_4_2",
        "2_5_3": "2_5_2", "2_6_3": "2_6_2"}
TAIL = [(.07, 68.46, .6), (.07, 75.89, .73), (.07, 80.75, .87), (.07, 82.5, 1)]
WHOLE = {
    "1_1_0": [(1.3, 3.88, .03), (2.21, 6.77, .05), (.07, 68.47, .6)] + TAIL[1:],
    "0_1_1": [(.07, 9.63, .07), (.45, 13.4, .09), (.9, 21.69, .15), (.07, 33.06, .24), (.45, 40.41, .3), (.07, 44.28, .33),
              (.45, 53.57, .42), (.45, 61.55, .51)] + TAIL,
    "0_1_0": [(.07, z, p) for z, p in zip(
        [4.84, 9.63, 14.34, 18.96, 23.49, 27.91, 32.21, 36.38, 40.41, 44.28, 48, 51.53, 54.89, 58.04, 60.98],
        [.03, .07, .1, .13, .17, .2, .23, .27, .3, .33, .37, .4, .43, .47, .5])],
}


def value_type(level, window, length):
    """2: rolls short; 0: flies high, or begins far down its path; 1: stays low."""
    if window == 6:
        return 2
    high = level == 1 or (level == 2 and (window < 3 or (window == 3 and length > 0)))
    return 0 if high else 1


def end_of(key, level, window):
    if key in SHORT:
        return SHORT[key]
    if window == 2 and level == 0:
        return 62.48, 1
    return (20.58 if key in ("0_6_0", "2_6_0") else END[window]), 1


def draw(key, count, level, window, length):
    source = random.Random(key)
    far, whole = end_of(key, level, window)
    if key in LATE:
        start, part = LATE[key]
        steps = [(start + (far - start) * (1 - (1 - i / (count - 1)) ** 1.6), part + (1 - part) * i / (count - 1)) for i in range(count)]
    else:
        first = .06
        parts = [first + (whole - first) * i / (count - 1) for i in range(count)]
        steps = [(far * (1 - max(0, 1 - p / whole) ** 1.6), p) for p in parts]
    if key in ROLLS:
        heights = [.07] * count
    else:
        top = 2.05 if value_type(level, window, length) == 0 and key not in LATE else 1.3 if window < 6 else .75
        lower = {2.05: [.9, .75, .45], 1.3: [.75, .45, .3], .75: [.45, .3, .3]}[top]
        heights = [.45, top] + [.07 if i % 2 == 0 else lower[min(i // 2, 2)] if source.random() < .8 else .3 for i in range(count - 3)] + [.07]
        if level == 1 and window in (4, 5):
            heights[2] = 0
    return [(y, round(z, 2), round(p, 2)) for y, (z, p) in zip(heights, steps)]


def main():
    paths = {}
    kinds = {}
    keys = [(a, b, c) for a in range(3) for b in range(1, 7) for c in range(6)]
    for (level, window, length), count in zip(keys, COUNTS):
        key = f"{level}_{window}_{length}"
        kinds[key] = value_type(level, window, length)
        paths[key] = paths[SAME[key]] if key in SAME else WHOLE.get(key) or draw(key, int(count), level, window, length)
        assert len(paths[key]) == int(count), key
        assert all(a[1] < b[1] and a[2] < b[2] for a, b in zip(paths[key], paths[key][1:])), key
    with open("data/tables/ball3_paths.tsv", "w") as table:
        table.write("# Written by tools/tables/ball3_paths.py. Points: height, distance, part of the time.\nkey\tvalue_type\tpoints\n")
        for key, points in paths.items():
            table.write(f"{key}\t{kinds[key]}\t{' '.join(f'{y:g},{z:g},{p:g}' for y, z, p in points)}\n")


main()
