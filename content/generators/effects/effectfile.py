"""Writes particle effects as ".pyro" files for pyro/, which explains what the curves mean.

A curve is a number, or keys [(position, value), ...] with positions from 0 to 1. Lengths are in centimetres."""
import struct
from dataclasses import dataclass, field

NEWEST = 0x28000


@dataclass
class Layer:
    """One kind of particle. The comments tell the places of the curves in the file."""
    shape: int                # number of its picture in the file
    births: object            # 1: a second
    life: object              # 3: seconds
    size: object              # 2 and 17: width and height at birth
    size_jitter: object = 0   # 9 and 18: 0 to 1
    size_over_life: object = 1  # 13 and 19: factor
    speed: object = 0         # 4
    jitter: object = 0        # 5: of life and speed, 0 to 1
    spread: object = 0        # 6: degrees
    weight: object = 0        # 7: a second squared
    air: object = 0           # 8: part of the speed lost in a second
    spin: object = 0          # 10: degrees a second
    opacity: object = 1       # 11
    tone: object = 0          # 12: the darkest are so much darker
    colour: object = "#ffffff"  # or keys [(position, "#rrggbb"), ...]
    glows: bool = False

    def curves(self):
        return [self.births, self.size, self.life, self.speed, self.jitter, self.spread, self.weight, self.air,
                self.size_jitter, self.spin, self.opacity, self.tone, self.size_over_life, 0, 0, 0]


@dataclass
class Emitter:
    name: str
    layers: list
    life: float = 0           # seconds of births; 0: it never ends
    width: float = 0          # of the area of birth
    carried: list = field(default_factory=list)  # emitters inside the first layer


class Writer:
    def __init__(self, version):
        self.version = version
        self.data = bytearray()

    def since(self, version):
        return self.version >= version

    def ints(self, *values):
        self.data += struct.pack(f"<{len(values)}i", *values)

    def floats(self, *values):
        self.data += struct.pack(f"<{len(values)}f", *values)

    def text(self, text):
        size = len(text)
        self.data += bytes([size]) if size < 0xFF else struct.pack("<BH", 0xFF, size)
        self.data += text.encode("latin-1")

    def blob(self, data):
        self.ints(len(data))
        self.data += data

    def curve(self, curve, factor=1):
        keys = curve if isinstance(curve, list) else [(0, curve)]
        self.ints(len(keys))
        for position, value in keys:
            self.floats(position, value * factor)
            if self.since(0x16000):
                self.ints(*[0] * 5)
        self.ints(0)

    def curves(self, count):
        for _ in range(count):
            self.curve(0)

    def colour(self, colour):
        keys = colour if isinstance(colour, list) else [(0, colour)]
        self.ints(len(keys))
        for position, text in keys:
            self.floats(position, *(int(text[i:i + 2], 16) / 255 for i in (1, 3, 5)), 1)
        self.ints(0, 0)

    def shape(self, number, frames):
        if not self.since(0x28000):
            self.ints(len(frames))
        self.text(f"shape {number}")
        self.ints(number)
        if self.since(0x28000):
            self.ints(0, len(frames))
        for png in frames:
            self.blob(png)
            self.ints(0, 0)
        self.ints(0, 0)
        self.data += bytes(3 if self.since(0x25000) else 2)

    def layer(self, layer, carried):
        self.ints(1, layer.shape)
        self.text("")
        self.ints(*[0] * 5, int(layer.glows))
        self.colour(layer.colour)
        for curve in layer.curves():
            self.curve(curve)
        if self.since(0x26000):
            for curve in (layer.size, layer.size_jitter, layer.size_over_life):
                self.curve(curve)
        self.curves(8 if self.since(0x27000) else 7)
        self.ints(0, 0)
        self.curves(3)
        self.emitters(carried)
        self.ints(*[0] * 4)
        self.curves(9)
        self.ints(0, 0, 0)
        self.curves(3)
        self.ints(0, 0)

    def emitters(self, emitters):
        self.ints(len(emitters))
        for emitter in emitters:
            self.emitter(emitter)

    def emitter(self, emitter):
        self.curves(12)
        if self.since(0x25000):
            self.curve(emitter.width)
            self.curve(emitter.width)
        else:
            self.curve(emitter.width, 0.5)
        self.curves(2)
        self.ints(0, 0)
        self.curves(1)
        self.ints(len(emitter.layers))
        for number, layer in enumerate(emitter.layers):
            self.layer(layer, [] if number else emitter.carried)
        self.text(emitter.name)
        self.floats(emitter.life)
        self.ints(0, 0, 0, int(emitter.life == 0))
        self.ints(*[0] * (6 if self.since(0x25000) else 5))
        self.curves(3)
        self.ints(*[0] * (self.since(0x16000) + self.since(0x24000)))


def effect_file(emitters, shapes, version=NEWEST):
    """The bytes of a file. Each shape is a list of frames: PNG files."""
    out = Writer(version)
    out.data += b"PYRO"
    out.ints(version, 0, 0, 0, 0)  # no bitmaps, materials, objects and meshes
    out.ints(len(shapes))
    for number, frames in enumerate(shapes):
        out.shape(number, frames)
    out.emitters(emitters)
    out.ints(*[0] * (out.since(0x16000) + 12 * out.since(0x23000)))
    return bytes(out.data)
