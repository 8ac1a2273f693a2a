"""The light of each place. It is written to an environment file for the things, and baked into the ground."""

import math
from typing import NamedTuple

import numpy as np


class Light(NamedTuple):
    altitude: float = 41  # of the sun, degrees
    azimuth: float = -51
    sun: str = "ffedc7"
    intensity: float = 1.15
    sky: str = "6b809e"  # the light from above
    earth: str = "38332e"  # and from below
    fog: str = "adc2cc"
    sight: float = 170  # metres to full fog
    plants: str = "dry"
    tint: tuple = (0, 0, 0)  # added share of red, green and blue

    def towards_sun(self):
        altitude, azimuth = math.radians(self.altitude), math.radians(self.azimuth)
        return np.array((-math.cos(altitude) * math.sin(azimuth), math.sin(altitude), -math.cos(altitude) * math.cos(azimuth)))

    def environment(self):
        return {
            "sunLight": {"altitude": self.altitude, "azimuth": self.azimuth, "color": self.sun, "colorIntensity": self.intensity},
            "fog": {"distance": self.sight, "curvePow": 2, "color": self.fog},
            "ambientLight": {"bottom_color": self.earth, "top_color": self.sky, "var_x": 0, "var_z": 0},
            "reflectionMap": {"filename": ""},
            "skydomeMesh": {"filename": ""},
            "postBloom": {"threshold": 1, "offset": 0, "greyscale": 0, "skydomeIntensity": 1},
            "postFinal": dict(zip("rgb", self.tint)) | {"scale": 1, "vignette_filename": "vignette.png"},
            "vegetation": {"textureFilename": f"plants_{self.plants}.png"},
        }


LIGHTS = {
    "default": Light(),  # a clear afternoon
    "garage": Light(36, -120, "ffe6bd", 1.2, "74829a", "463c33", "d9c8a8", 150),
    "noon": Light(60, -40, "fff2d4", 0.98, "66778f", "4a3d2e", "e0cfa8", 190),
    "morning": Light(38, 70, "fff6d8", 1.2, "6f8aa6", "35402e", "c4dbe0", 170, "green"),
    "sunset": Light(27, -100, "ffc487", 1.55, "73709a", "4d3028", "e8a878", 160),
    "mist": Light(44, 35, "eef5dc", 0.9, "739ea3", "334542", "94c2bd", 115, "reeds"),
    "storm": Light(46, 140, "e8ecf5", 0.92, "6b758f", "30333b", "7d8799", 135, "green"),
    "frost": Light(33, -30, "fff3e0", 1.05, "7891b8", "5c6b80", "c9dbed", 150, "snow"),
    "evening": Light(29, 105, "ffc9b5", 1.45, "807aa6", "453640", "e3adb8", 165, "green"),
    "dusk": Light(28, -140, "ffdcbd", 1.15, "668ac7", "333d57", "7a9cd1", 175, "dry"),
}
