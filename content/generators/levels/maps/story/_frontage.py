"""What stands beside a road is told by how far down it stands, and on which side."""

LEFT, RIGHT = -1, 1


class Frontage:
    def __init__(self, level, road):
        self.level, self.road = level, road

    def plot(self, along, side, back=12):
        """Looks at the road, and a little towards who comes down it: the camera should see fronts."""
        return self.road.at(along, side * back, turn=side * 110)

    def build(self, side, buildings, back=12):
        """`buildings` are templates by their distance down the road."""
        for along, building in buildings.items():
            self.level.build(building, self.plot(along, side, back))

    def sign(self, along, side, text):
        self.level.sign(self.road.at(along, side * 8), text)

    def line(self, side, start, end, template="fence", back=9):
        return self.level.fence(self.road.part(start, end, side * back), template)
