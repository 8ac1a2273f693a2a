"""The game's particle effects: effects.py FOLDER"""
import sys
from pathlib import Path

from effectfile import Emitter, Layer, effect_file
from sprites import glow, spark, tumbling_cube

BLOCK, FLAME, SPARK, GLOW = range(4)
SHAPES = [tumbling_cube(0.6), tumbling_cube(0.85), spark(), glow()]

# How most blocks come and go.
BILLOW = [(0, 0.3), (0.25, 0.9), (1, 1.4)]
PUFF = [(0, 0.45), (0.2, 1), (0.7, 0.9), (1, 0.2)]
FADE = [(0, 1), (0.6, 0.85), (1, 0)]
CLOUD = [(0, 1), (0.3, 0.85), (1, 0)]
SPARKLE = [(0, 1), (0.7, 1), (1, 0)]


def dust(colour, births=40, size=74, life=0.9, speed=190, weight=-60):
    """What a wheel throws up: blocks that roll out low, slow down and shrink away."""
    return [Emitter("dust", [
        Layer(BLOCK, births, life, size, size_jitter=0.4, size_over_life=PUFF, speed=speed, jitter=0.35, spread=75,
              weight=weight, air=2.5, opacity=FADE, tone=0.22, colour=colour)], width=30)]


EFFECTS = {
    "asphalt_smoke": dust("#b9b1a4"),
    "grass_smoke": dust("#8f8a4c", size=60),
    "sand_smoke": dust("#e8c894", births=44, size=84, life=1.1),
    "snow_smoke": dust("#f2f6fa", births=44, size=78, life=1.1),
    "splash": [Emitter("splash", [
        Layer(BLOCK, 55, 0.7, 42, size_jitter=0.5, size_over_life=[(0, 1), (0.7, 0.8), (1, 0.1)], speed=420, jitter=0.4,
              spread=40, weight=1000, opacity=[(0, 0.9), (0.7, 0.8), (1, 0)], tone=0.1,
              colour=[(0, "#ffffff"), (1, "#8fd0e0")])], width=40)],
    "smoke": [Emitter("smoke", [
        Layer(BLOCK, 100, 1.2, 85, size_jitter=0.4, size_over_life=BILLOW, speed=330, jitter=0.35, spread=28,
              weight=-160, air=1, opacity=[(0, 0.9), (0.3, 0.6), (1, 0)], tone=0.28,
              colour=[(0, "#ffa52e"), (0.08, "#ff5a1e"), (0.16, "#6a625f"), (1, "#b0aaa2")])], width=20)],
    "enginesmoke": [Emitter("smoke", [
        Layer(BLOCK, 30, 1.7, 80, size_jitter=0.35, size_over_life=BILLOW, speed=190, jitter=0.3, spread=30,
              weight=-200, air=0.9, opacity=[(0, 0.9), (0.4, 0.6), (1, 0)], tone=0.3,
              colour=[(0, "#2c2a2e"), (1, "#8d8884")])],
        width=50)],
    "demolution": [Emitter("cloud", [
        Layer(BLOCK, 400, 1.3, 115, size_jitter=0.45, size_over_life=PUFF, speed=1300, jitter=0.5, spread=95,
              weight=-60, air=5, opacity=CLOUD, tone=0.25, colour="#d8c39a"),
        Layer(SPARK, 200, 0.9, 40, size_jitter=0.4, size_over_life=[(0, 1), (1, 0.3)], speed=1200, jitter=0.4,
              spread=80, weight=1300, air=1, spin=360, opacity=SPARKLE, colour="#ffc24a", glows=True)],
        life=0.15, width=200)],
    "carexplode": [Emitter("fire", [
        Layer(BLOCK, 260, 2.2, 150, size_jitter=0.4, size_over_life=BILLOW, speed=1100, jitter=0.5, spread=80,
              weight=-420, air=4, opacity=[(0, 0), (0.1, 0.75), (0.5, 0.6), (1, 0)], tone=0.25,
              colour=[(0, "#6a5a56"), (1, "#9a8c7c")]),
        Layer(FLAME, 450, 0.85, 150, size_jitter=0.45, size_over_life=[(0, 0.6), (0.2, 1), (0.6, 0.8), (1, 0.1)],
              speed=1500, jitter=0.5, spread=95, weight=-250, air=6,
              colour=[(0, "#fff6cf"), (0.2, "#ffd75a"), (0.5, "#ffa52e"), (0.75, "#ff5a1e"), (1, "#8a3a26")]),
        Layer(BLOCK, 160, 1.2, 26, size_jitter=0.5, speed=1500, jitter=0.5, spread=70, weight=2000, air=0.6, spin=300,
              tone=0.4, colour="#4c3c38"),
        Layer(GLOW, 120, 0.4, 450, size_jitter=0.3, size_over_life=[(0, 0.6), (0.2, 1), (1, 0.8)], speed=1500,
              spread=60, air=6, opacity=[(0, 0.35), (1, 0)], colour="#ffb040", glows=True),
        Layer(SPARK, 240, 1.1, 46, size_jitter=0.5, size_over_life=[(0, 1), (1, 0.3)], speed=1800, jitter=0.5,
              spread=80, weight=1500, air=1, spin=540, opacity=SPARKLE, colour=[(0, "#ffe7a0"), (1, "#ff5a1e")],
              glows=True)],
        life=0.15, width=150)],
}


def main(folder):
    particles = Path(folder, "particles")
    particles.mkdir(parents=True, exist_ok=True)
    for name, emitters in EFFECTS.items():
        used = {layer.shape for emitter in emitters for layer in emitter.layers}
        shapes = [frames if number in used else [] for number, frames in enumerate(SHAPES)]
        (particles / f"{name}.pyro").write_bytes(effect_file(emitters, shapes))


main(sys.argv[1])
