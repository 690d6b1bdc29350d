"""One table of all surfaces."""
import figure
import files


def table():
    files.write_table("materials", "name texture gloss metal mode tint", figure.materials())
