#!/usr/bin/env python3
"""Writes data/tables/levels*.tsv: run it from the project's folder after a change here."""
import random

NONE, BOUNDARIES, SIXES, WICKETS, DOTS, TARGET, WIN = 0, 1, 3, 5, 7, 11, 13
ONLINE, OFFLINE, FRIEND, COUNTRY, SUPEROVER = range(5)
BOWLING, BATTING, FULL_MATCH, TUTORIAL_MATCH = range(4)
COLUMNS = """levelNumber currentLevelIndex objective1Type objective1Count objective2Type objective2Count objective3Type
objective3Count cashReward gemsReward levelGameType tutorialCompleteIndex maxTrophies gamePlayMode""".split()


def level(number, mode, kind, objectives, coins, gems=0):
    flat = [value for objective in objectives for value in objective]
    return [number, number - 1, *flat, coins, gems, kind, 0, 0, mode]


def normal(index):
    number = index + 1
    chance = random.Random(index)
    if index < 2:  # the dashboard's offline matches use these
        return level(number, OFFLINE, TUTORIAL_MATCH, [(TARGET, 8 + 4 * index), (BOUNDARIES, 1), (SIXES, 1)], 20)
    if index == 2:  # the first bowling lesson
        return level(number, OFFLINE, BOWLING, [(TARGET, 12), (WICKETS, 1), (DOTS, 2)], 30)
    mode = OFFLINE if index < 6 else ONLINE
    if mode == ONLINE:  # each brings the league team a cup
        objectives = [(WIN, 1), (BOUNDARIES, 5), (WICKETS, 3)]
    else:
        objectives = [(WIN, 1), (BOUNDARIES, 3), (chance.choice([SIXES, WICKETS, DOTS]), 2)]
    return level(number, mode, FULL_MATCH, objectives, 40 + 5 * index, 1 if number % 5 == 0 else 0)


def write(name, rows):
    with open(f"data/tables/{name}.tsv", "w") as file:
        print("# Written by tools/tables/levels.py.", file=file)
        for row in [COLUMNS, *rows]:
            print(*row, sep="\t", file=file)


write("levels", [normal(index) for index in range(75)])
# Levels 1 to 3 are treated as lessons, so these have higher numbers.
none = [(WIN, 1), (NONE, 0), (NONE, 0)]
write("levels_special", [level(101, FRIEND, FULL_MATCH, none, 0), level(102, COUNTRY, FULL_MATCH, none, 0)])
write("levels_super", [level(201, SUPEROVER, BATTING, [(TARGET, 15), (NONE, 0), (NONE, 0)], 50)])
