"""Letters of further scripts: one font for each, beside the game's two own fonts. All are under the SIL Open Font Licence."""
import os
import shutil
import subprocess

SCRIPTS = "Arabic Bengali Devanagari Gujarati Gurmukhi Kannada Malayalam Oriya Sinhala Tamil Telugu".split()
CHINESE = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"
SIMPLIFIED = 2  # its face for simplified Chinese
FOLDER = os.path.join(os.path.dirname(__file__), "..", "..", "assets", "fonts")


def _common_chinese():
    """The 7445 characters of GB 2312, which name everything that a game says."""
    for row in range(0xA1, 0xF8):
        for cell in range(0xA1, 0xFF):
            try:
                yield ord(bytes([row, cell]).decode("gb2312"))
            except UnicodeDecodeError:
                pass


def write():
    for script in SCRIPTS:
        shutil.copy(f"/usr/share/fonts/truetype/noto/NotoSans{script}-Bold.ttf", os.path.join(FOLDER, f"{script.lower()}.ttf"))
    letters = ",".join(f"{letter:x}" for letter in _common_chinese())
    subprocess.run(
        [
            "hb-subset",
            CHINESE,
            f"--face-index={SIMPLIFIED}",
            f"--unicodes={letters}",
            "--no-hinting",
            "--layout-features=",
            f"--output-file={os.path.join(FOLDER, 'han.otf')}",
        ],
        check=True,
    )
