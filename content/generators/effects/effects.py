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


def dust(colour, births=34, size=62, life=0.9, speed=190, weight=-60):
    """What a wheel throws up: blocks that roll out low, slow down and shrink away."""
    return [Emitter("dust", [
        Layer(BLOCK, births, life, size, size_jitter=0.4, size_over_life=PUFF, speed=speed, jitter=0.35, spread=75,
              weight=weight, air=2.5, opacity=FADE, tone=0.22, colour=colour)], width=30)]


EFFECTS = {
    "asphalt_smoke": dust("#8f8c88"),
    "grass_smoke": dust("#8f8a4c", size=50),
    "sand_smoke": dust("#d9b078", births=40, size=74, life=1.1),
    "snow_smoke": dust("#f2f6fa", births=40, size=66, life=1.1),
    "splash": [Emitter("splash", [
        Layer(BLOCK, 55, 0.7, 42, size_jitter=0.5, size_over_life=[(0, 1), (0.7, 0.8), (1, 0.1)], speed=420, jitter=0.4,
              spread=40, weight=1000, opacity=[(0, 0.9), (0.7, 0.8), (1, 0)], tone=0.1,
              colour=[(0, "#ffffff"), (1, "#8fd0e0")])], width=40)],
    "smoke": [Emitter("smoke", [
        Layer(BLOCK, 70, 1.2, 62, size_jitter=0.4, size_over_life=[(0, 0.4), (0.3, 1), (0.7, 1.2), (1, 0.3)], speed=160,
              jitter=0.35, spread=50, weight=-260, air=1.5, opacity=FADE, tone=0.28,
              colour=[(0, "#ff8a1f"), (0.1, "#77706c"), (1, "#b0aaa2")])], width=20)],
    "enginesmoke": [Emitter("smoke", [
        Layer(BLOCK, 20, 1.7, 62, size_jitter=0.35, size_over_life=[(0, 0.3), (0.4, 1), (0.75, 1.2), (1, 0.3)], speed=140,
              jitter=0.3, spread=35, weight=-260, air=0.9, opacity=FADE, tone=0.3,
              colour=[(0, "#3a383c"), (1, "#8d8884")])], width=50)],
    "demolution": [Emitter("cloud", [
        Layer(BLOCK, 260, 1.1, 95, size_jitter=0.4, size_over_life=PUFF, speed=650, jitter=0.45, spread=100, weight=-60,
              air=3, opacity=FADE, tone=0.25, colour="#d8c39a"),
        Layer(SPARK, 160, 0.9, 44, size_jitter=0.4, size_over_life=[(0, 1), (1, 0.3)], speed=900, jitter=0.4, spread=90,
              weight=900, air=1, spin=360, opacity=[(0, 1), (0.7, 1), (1, 0)], colour="#ffc24a", glows=True)],
        life=0.2, width=200)],
    "carexplode": [Emitter("fire", [
        Layer(BLOCK, 300, 1.5, 120, size_jitter=0.4, size_over_life=PUFF, speed=700, jitter=0.5, spread=100, weight=-250,
              air=2.5, opacity=FADE, tone=0.3,
              colour=[(0, "#ffe7a0"), (0.15, "#ff8a1f"), (0.45, "#d8482a"), (0.6, "#6a5a56"), (1, "#4a474b")]),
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
