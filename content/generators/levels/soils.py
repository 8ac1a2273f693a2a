"""What the ground can be made of."""

from typing import NamedTuple

# The first of the eight tiles of each type of ground. The type decides grain, dust and skid marks.
TILES = {"sand": 0, "grass": 8, "snow": 16, "rock": 24, "asphalt": 32}
FIRST_SMALL_TILE, LAST_TILE = 60, 123  # all asphalt


class Soil(NamedTuple):
    ground: str
    colour: str
    drifts: str  # broad, soft changes of colour
    patches: tuple  # two colours, the second within the first
    plants: tuple = (0, 0)  # share of the cells with a tuft: on the plain soil, on the patches
    worn: str = "#a67c4f"  # where wheels and feet have been
    cliff: str = "#9d8468"


SOILS = {
    "sand": Soil("sand", "#c89a5e", "#dab47a", ("#c2a35c", "#aa9850"), (0.05, 0.4)),
    "beach": Soil("sand", "#d6b882", "#e3cb9a", ("#d1b886", "#bdb075"), (0.01, 0.2), "#b89868", "#8a8580"),
    "dirt": Soil("sand", "#a67c4f", "#b58c5c", ("#9e754b", "#946d47"), (0, 0.04), "#8f6943"),
    "mud": Soil("sand", "#75603f", "#836c48", ("#6b5c3c", "#5f5a38"), (0.02, 0.2), "#635036"),
    "meadow": Soil("grass", "#aa9850", "#bba55a", ("#9c9a4c", "#8a9045"), (0.2, 0.45)),
    "grass": Soil("grass", "#7f9a48", "#96a851", ("#739144", "#65853f"), (0.16, 0.45), "#a3844f", "#8f8770"),
    "lawn": Soil("grass", "#74994c", "#80a352", ("#7a9f4e", "#6e9449"), (0, 0.03), "#a89c84", "#8f8770"),
    "marsh": Soil("grass", "#72905a", "#8a9c62", ("#618556", "#547851"), (0.2, 0.6), "#8c7c56", "#737d70"),
    "wheat": Soil("grass", "#c7a548", "#d6b858", ("#cfae4e", "#bf9c44"), (0.8, 0.9)),
    "snow": Soil("snow", "#d0d8e0", "#dee3e6", ("#c7d2de", "#bac8d8"), (0.01, 0.12), "#a3a8b0", "#757c87"),
    "ice": Soil("snow", "#94bdd1", "#abcfde", ("#b5d4e0", "#c9e0e8"), (0, 0), "#c2d9e3"),
    "rock": Soil("rock", "#8c8880", "#9e998f", ("#858770", "#757f5e"), (0.01, 0.25), "#756e66", "#706e6e"),
    "red_rock": Soil("rock", "#b5704a", "#c78a5a", ("#ab6644", "#9c5a3e"), (0.02, 0.14), "#cc9c6b", "#a1573b"),
    "gravel": Soil("rock", "#9c917f", "#a89e8c", ("#968b7a", "#8c8272"), (0, 0.03), "#857a6b"),
    "concrete": Soil("rock", "#a39e94", "#aba69c", ("#9e998f", "#99948c"), (0, 0), "#8c877f"),
    "ash": Soil("rock", "#57504b", "#665d55", ("#4d4744", "#423e3c"), (0, 0), "#3d3937"),
}


def ground_types():
    types = {first + i: ground for ground, first in TILES.items() for i in range(8)}
    return types | dict.fromkeys(range(FIRST_SMALL_TILE, LAST_TILE + 1), "asphalt")
