#!/usr/bin/env python3
"""Writes data/tables/rig_shots.tsv from data/tables/batting_cells.tsv: run it from the project's folder."""

LENGTHS = [7, 8, 0, 1, 2, 3, 4, 5]  # the order of a line's rows
CLASS = {7: 0, 8: 0, 0: 1, 1: 1, 2: 2, 3: 2, 4: 3, 5: 3}  # of a length, in the match's cells
OUT_KIND = {0: 0, 1: 1, 2: 2, 3: 2, 4: 4, 8: 1}  # how a match's ways to be out map to those of the rig; all others are a miss
MISS, RUNS = 6, 7

LAID_DOWN = {  # line, length: runs, outs, misses
    (0, 7): ("0 0 0 0 0 4 4 6 6 6", "6 6 6 6 6 7 7 7 7 7", "22 22 22 22 22 2 2 2 2 2"),
    (0, 1): ("0 0 0 0 0 -1 -1 6 6 4", "6 6 6 6 6 0 0 7 7 7", "21 21 21 21 21 1 1 1 1 1"),
    (2, 4): ("-1 -1 -1 -1 -1 -1 -1 4 4 4", "0 0 0 2 0 0 0 7 7 7", "24 24 24 24 24 24 24 24 24 24"),
    (5, 7): ("6 6 6 6 6 6 0 0 0 0", "7 7 7 7 7 7 6 6 6 6", "52 52 52 52 52 52 32 32 32 32"),
    (7, 0): ("4 4 4 4 -1 -1 -1 -1 -1 -1", "7 7 7 7 4 4 4 4 4 4", "70 70 70 70 70 70 70 70 70 70"),
}


def cells():
    with open("data/tables/batting_cells.tsv") as file:
        lines = [line.rstrip("\n").split("\t") for line in file if not line.startswith("#")]
    names, rows = lines[0], lines[1:]
    return [dict(zip(names, row)) for row in rows]


def row(cell, line, length):
    right = {int(sector) for sector in cell["right0"].split()}
    runs, outs, misses = [], [], []
    for sector, way_out in enumerate(map(int, cell["out"].split())):
        if sector in right:
            runs.append(6 if length in (7, 8, 0) or sector in (2, 7) else 4), outs.append(RUNS)
        elif way_out in OUT_KIND:
            runs.append(-1), outs.append(OUT_KIND[way_out])
        else:
            runs.append(0), outs.append(MISS)
        reached = line if runs[-1] else line + (2 if line < 4 else -2)  # the batter plays along another line
        misses.append(10 * reached + {7: 2, 8: 3}.get(length, length))
    return [" ".join(map(str, values)) for values in (runs, outs, misses)]


table = cells()
with open("data/tables/rig_shots.tsv", "w") as file:
    file.write("# Written by tools/tables/rig.py: what the test rig makes of a shot, by contact point and, in each cell, by sector.\n")
    file.write("line\tlength\tmaxRunLogic\toutShotLogic\tmissShotLogic\n")
    for line in range(8):
        for length in LENGTHS:
            cell = table[4 * (min(max(line, 1), 6) - 1) + CLASS[length]]
            values = LAID_DOWN.get((line, length)) or row(cell, line, length)
            file.write("\t".join([str(line), str(length), *values]) + "\n")
