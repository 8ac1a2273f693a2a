"""A road that is played on every day and kept bare on the last, when the trucks come down it."""

from language import *

LINE_UP = 30  # metres behind the start on which the trucks stand
FIRST_COMPANY = 36  # metres from the start: a few who stand there already, so that the gunner has something to do
WARNING = 14  # metres before an ambush at which it rises; any sooner, and it is shot at the edge of the screen
FLANK_DELAY = 2.5  # seconds
LAST_LINE = 52  # metres before the road's end


def arc(centre, radius, first, last):
    """Places on a bend, between two headings as seen from its centre."""
    return [Spot(*centre, first + (last - first) * i / 6).step(radius) for i in range(7)]


class ConvoyRoad:
    def __init__(self, level, mission, road):
        self.level, self.mission, self.road = level, mission, road
        self.near = road.band(80)
        level.flatten(Box(road.at(0).step(-LINE_UP / 2), 12, LINE_UP + 10), level.height(road.at(0)))
        level.keep_clear(Box(road.at(0).step(-LINE_UP / 2), 12, LINE_UP + 10))
        self.goal = level.convoy(mission, road)

    def everyday(self, template, places, **more):
        """Things that would be in the trucks' way."""
        return self.level.each(template, places, **more).except_during(self.mission)

    def pack(self, place, count, mix=None):
        """Those within sight of the road stay at home on the day of the convoy."""
        if not self.near.holds(place):
            return self.level.pack(place, count, mix)
        return self.level.spawn(Circle(place, 6), count, mix).except_during(self.mission)

    def populate(self, route, resources, alongs, count, mix=None):
        """A pack at each distance and two boxes behind it; ammunition and health behind every fourth."""
        for i, along in enumerate(alongs):
            side = (-1) ** i
            self.pack(route.at(along, 2 * side), count + i % 3 - 1, mix)
            for ahead, resource in zip((10, 13), (resources[i % len(resources)], resources[0])):
                self.everyday(f"container_{resource}", [route.at(along + ahead, side * (ahead - 12), 25 * ahead)])
            if i % 4 == 1:
                self.everyday("ammobox", [route.at(along + 17)])
            if i % 4 == 3:
                self.everyday("hpbox", [route.at(along + 17)])

    def ambushes(self, alongs, count, mix=None):
        """By turns from the left and the right, each round two barrels that are too far out to scorch the trucks.

        While the gun is busy there, others rise on the far side: none at first, and as many again at the last."""
        welcome = Circle(self.road.at(FIRST_COMPANY, 8), 5)
        self.level.spawn(welcome, 8, "basic").during(self.mission)
        for i, along in enumerate(alongs):
            side = (-1) ** i
            tripwire = self.level.trigger(self.road.at(along - WARNING), 14, OneHit=True).during(self.mission)
            self.level.ambush(tripwire, Circle(self.road.at(along, 11 * side), 6), count, mix).during(self.mission)
            if i:
                flank, others = Circle(self.road.at(along - 4, -8 * side), 4), round(count * i / (len(alongs) - 1))
                self.level.ambush(tripwire, flank, others, mix, FLANK_DELAY).during(self.mission)
            barrels = [self.road.at(along + ahead, 11.5 * side) for ahead in (-3, 3)]
            self.level.each("barrel", barrels)
            self.level.keep_clear(Circle(self.road.at(along, 10 * side), 6))

    def say(self, along, npc, text):
        tripwire = self.level.trigger(self.road.at(along), 14, OneHit=True).during(self.mission)
        tripwire.on("Enter", self.level.message(npc, text), "show")

    def arrive(self, npc, text):
        """The run ends at the goal, so the last line comes a little before it."""
        self.say(self.road.length - LAST_LINE, npc, text)
        self.level.celebrate(self.goal)
