"""One table of all surfaces."""
import figure
import files
import ground
import stadium


def table():
    files.write_table("materials", "name texture gloss metal mode tint", figure.materials() + ground.materials() + stadium.materials())
