"""Where things stand on the ground, in metres. The game reads the same numbers from data/tables/measures.tsv."""

MEASURES = [
    ("striker_wicket_z", 0.16, "middle stump at the batting end; x is 0 for both"),
    ("bowler_wicket_z", 13.4, "middle stump at the bowling end"),
    ("crease_distance", 1.22, "from the stumps to the popping crease"),
    ("stump_height", 0.72, "top of the stumps"),
    ("stump_spacing", 0.11, "from the middle stump to the next"),
    ("ball_radius", 0.045, "drawn larger than life, or nobody sees it"),
    ("pitch_half_width", 1.55, "the brown strip"),
    ("pitch_beyond_wicket", 1.7, "how far the pitch goes on behind each wicket"),
    ("ground_middle_z", 6.75, "middle of rope and stands"),
    ("rope_radius", 29, "the boundary"),
    ("boards_radius", 51, "advertising boards in front of the stands"),
    ("stands_radius", 55, "nothing stands nearer: the cameras need the room"),
]
M = {name: value for name, value, _ in MEASURES}
