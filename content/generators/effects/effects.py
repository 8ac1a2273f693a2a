"""The game's particle effects: effects.py FOLDER"""
import sys
from pathlib import Path

from effectfile import Emitter, Layer, effect_file
from sprites import spark, turning_block

BLOCK, SPARK = 0, 1
SHAPES = [turning_block(), spark()]

# How most blocks come and go.
PUFF = [(0, 0.45), (0.2, 1), (0.7, 0.9), (1, 0.2)]
FADE = [(0, 1), (0.6, 0.85), (1, 0)]


def dust(colour, births=26, size=38, life=0.9, speed=150, weight=-60):
    """What a wheel throws up: blocks that roll out low, slow down and shrink away."""
    return [Emitter("dust", [
        Layer(BLOCK, births, life, size, size_jitter=0.4, size_over_life=PUFF, speed=speed, jitter=0.35, spread=75,
              weight=weight, air=2.5, opacity=FADE, tone=0.22, colour=colour)], width=30)]


EFFECTS = {
    "asphalt_smoke": dust("#8f8c88"),
    "grass_smoke": dust("#8f8a4c", size=30),
    "sand_smoke": dust("#d9b078", births=34, size=46, life=1.1),
    "snow_smoke": dust("#f2f6fa", births=34, size=40, life=1.1),
    "splash": [Emitter("splash", [
        Layer(BLOCK, 40, 0.7, 24, size_jitter=0.5, size_over_life=[(0, 1), (0.7, 0.8), (1, 0.1)], speed=420, jitter=0.4,
              spread=40, weight=1000, opacity=[(0, 0.9), (0.7, 0.8), (1, 0)], tone=0.1,
              colour=[(0, "#ffffff"), (1, "#8fd0e0")])], width=40)],
    "smoke": [Emitter("smoke", [
        Layer(BLOCK, 40, 1.3, 44, size_jitter=0.3, size_over_life=[(0, 0.4), (0.25, 1), (0.7, 1.2), (1, 0.3)], speed=70,
              jitter=0.3, spread=60, weight=-90, air=1.5, opacity=FADE, tone=0.25,
              colour=[(0, "#ff8a1f"), (0.08, "#8a7f78"), (1, "#5d5a5c")])], width=10)],
    "enginesmoke": [Emitter("smoke", [
        Layer(BLOCK, 16, 1.6, 40, size_jitter=0.3, size_over_life=[(0, 0.4), (0.3, 1), (0.7, 1.3), (1, 0.3)], speed=120,
              jitter=0.3, spread=25, weight=-120, air=1, opacity=FADE, tone=0.3, colour="#4a474b")], width=40)],
    "demolution": [Emitter("cloud", [
        Layer(BLOCK, 260, 1.1, 95, size_jitter=0.4, size_over_life=PUFF, speed=650, jitter=0.45, spread=100, weight=-60,
              air=3, opacity=FADE, tone=0.25, colour="#d8c39a"),
        Layer(SPARK, 160, 0.9, 44, size_jitter=0.4, size_over_life=[(0, 1), (1, 0.3)], speed=900, jitter=0.4, spread=90,
              weight=900, air=1, spin=360, opacity=[(0, 1), (0.7, 1), (1, 0)], colour="#ffc24a", glows=True)],
        life=0.2, width=200)],
    "carexplode": [Emitter("fire", [
        Layer(BLOCK, 300, 1.5, 120, size_jitter=0.4, size_over_life=PUFF, speed=700, jitter=0.5, spread=100, weight=-250,
              air=2.5, opacity=FADE, tone=0.3,
              colour=[(0, "#ffe7a0"), (0.12, "#ff8a1f"), (0.3, "#c0452a"), (0.45, "#54504f"), (1, "#3a383c")]),
        Layer(SPARK, 300, 1.1, 50, size_jitter=0.5, size_over_life=[(0, 1), (1, 0.3)], speed=1300, jitter=0.5, spread=85,
              weight=1100, air=0.8, spin=540, opacity=[(0, 1), (0.7, 1), (1, 0)],
              colour=[(0, "#ffe7a0"), (1, "#ff5a1e")], glows=True)],
        life=0.2, width=150)],
}


def main(folder):
    particles = Path(folder, "particles")
    particles.mkdir(parents=True, exist_ok=True)
    for name, emitters in EFFECTS.items():
        (particles / f"{name}.pyro").write_bytes(effect_file(emitters, SHAPES))


main(sys.argv[1])
