"""Effects for the tests: effects.py FOLDER"""
import io
import sys
from pathlib import Path

from PIL import Image

sys.path.append(str(Path(__file__).resolve().parents[2] / "content/generators/effects"))
from effectfile import Emitter, Layer, effect_file

VERSIONS = (0x15000, 0x16000, 0x23000, 0x24000, 0x25000, 0x26000, 0x27000, 0x28000)


def picture(colour):
    file = io.BytesIO()
    Image.new("RGBA", (2, 2), colour).save(file, "PNG")
    return file.getvalue()


SHAPES = [[picture("green")], [picture("red"), picture("blue")]]  # nothing shows the first one

# Every kind of number that a file can hold, and an emitter inside another one.
CLOUD = Emitter("cloud", [
    Layer(1, [(0, 50), (1, 150)], 0.5, [(0, 10), (1, 30)], size_jitter=0.5, size_over_life=[(0, 1), (1, 2)], speed=100,
          jitter=0.2, spread=40, weight=50, air=1, spin=90, opacity=[(0, 1), (1, 0)], tone=0.5,
          colour=[(0, "#ff0000"), (1, "#00ff00")]),
    Layer(1, 10, 0.5, 10, glows=True)], life=1, width=[(0, 20), (1, 60)],
    carried=[Emitter("carried", [Layer(1, 1, 1, 1)])])

# Ten particles a second that stand still where they are born, each for a second.
MARKS = Emitter("marks", [Layer(1, 10, 1, 2)])

# Always 150 particles, for measuring.
CROWD = Emitter("crowd", [
    Layer(1, 150, 1, 50, size_jitter=0.4, size_over_life=[(0, 0.4), (0.3, 1), (1, 0.3)], speed=160, spread=50,
          weight=-260, air=1.5, opacity=[(0, 1), (1, 0)], tone=0.3)], width=20)

folder = Path(sys.argv[1])
folder.mkdir(exist_ok=True)
for version in VERSIONS:
    (folder / f"{version:x}.pyro").write_bytes(effect_file([CLOUD, MARKS, CROWD], SHAPES, version))
