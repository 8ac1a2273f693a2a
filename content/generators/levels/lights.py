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
    zenith: str = "5c9ec7"

    def towards_sun(self):
        altitude, azimuth = math.radians(self.altitude), math.radians(self.azimuth)
        return np.array((-math.cos(altitude) * math.sin(azimuth), math.sin(altitude),
                         -math.cos(altitude) * math.cos(azimuth)))

    def environment(self, dome):
        return {
            "sunLight": {"altitude": self.altitude, "azimuth": self.azimuth, "color": self.sun,
                         "colorIntensity": self.intensity},
            "fog": {"distance": self.sight, "curvePow": 2, "color": self.fog},
            "ambientLight": {"bottom_color": self.earth, "top_color": self.sky, "var_x": 0, "var_z": 0},
            "reflectionMap": {"filename": ""},
            "skydomeMesh": {"filename": dome},
            "postBloom": {"threshold": 1, "offset": 0, "greyscale": 0, "skydomeIntensity": 1},
            "postFinal": {"r": 0, "g": 0, "b": 0, "scale": 1, "vignette_filename": "vignette.png"},
            "vegetation": {"textureFilename": f"plants_{self.plants}.png"},
        }


LIGHTS = {
    "default": Light(),  # a clear afternoon
    "garage": Light(36, 160, "ffe6bd", 1.1, "6b7890", "463c33", "e8cfa0", 150, "dry", "5fa3ad"),
    "coast": Light(24, 125, "ffd29a", 1.5, "6f7896", "4a3a33", "f7c98a", 135, "dry", "5799ad"),
    "noon": Light(60, 170, "fff2d4", 0.9, "5c6e87", "4a3d2e", "e0cfa8", 190, "dry", "59a6c7"),
    "morning": Light(38, 130, "fff6d8", 1.0, "617a96", "35402e", "c4dbe0", 170, "green", "61a8db"),
    "sunset": Light(27, 115, "ffc487", 1.45, "73709a", "4d3028", "e8a878", 160, "dry", "7373a8"),
    "mist": Light(44, 145, "eef5dc", 0.8, "6b9499", "334542", "94c2bd", 115, "reeds", "6ba3ab"),
    "storm": Light(46, 140, "e8ecf5", 0.88, "666f87", "30333b", "7d8799", 135, "green", "414a61"),
    "frost": Light(36, 150, "fff0d6", 1.0, "6e87b0", "5c6b80", "c9dbed", 150, "snow", "7aa8db"),
    "evening": Light(29, 105, "ffc9b5", 1.35, "7a739e", "453640", "e3adb8", 165, "green", "7875b8"),
    "dusk": Light(28, 125, "ffdcbd", 1.1, "6185c2", "333d57", "7a9cd1", 150, "dry", "334f99"),
}

# A sky has to span the whole map, but in the camps the camera sees no farther than 300 m. So each light has two.
SKY_RADII = {"": 260, "_wide": 1000}
LARGEST_SMALL_MAP = 129


def environment_name(light, size):
    return light + ("_wide" if size > LARGEST_SMALL_MAP else "") + ".env"
