"""What the two defences share: a gate that looks along +z, and lanes that run straight at it, as zombies walk."""

from language import *

GATE = Spot(0, -38)
SPAWN_DISTANCE = 47
FIRST_WAVE = 2  # seconds
GROWTH = 3  # the last wave is so many times the first


def out(bearing, distance, right=0.0, turn=0.0):
    """A place as seen from the gate; it looks away from it."""
    return GATE.step(turn=bearing).step(distance, right, turn)


class Siege:
    def __init__(self, level, health, missions, gap):
        """The gate has that health, and a wave comes every `gap` seconds."""
        self.level, self.last, self.gap = level, missions - 1, gap
        self.gate = level.put("gate", GATE, name="gate", Health=health).always()
        level.put("gate_towers", GATE, NonWalkableArea=False)
        # No wider: zombies notice the gate only four metres from its middle.
        self.goal = level.area(Box(GATE, 3.6, 1), "zombieTrigger").always()
        for mission in range(missions):
            level.pointer(mission, GATE)

    def lane(self, bearing, mines, npc, warning):
        """Mined, and with a look-out who reports the first zombie on it."""
        level = self.level
        level.keep_clear(Route(GATE, out(bearing, SPAWN_DISTANCE + 6)).band(11))
        level.each("mine", [out(bearing, 22 + 2.6 * i, (-2.4, 2.4, 0)[i % 3]) for i in range(mines)])
        lookout = level.area(Circle(out(bearing, SPAWN_DISTANCE), 6), "zombieTrigger")
        lookout.on("Enter", level.message(npc, warning, once=True), "show")
        return bearing

    def send(self, mission, second, lane, count, mix=None):
        spawners = self.level.spawn(Circle(out(lane, SPAWN_DISTANCE, turn=180), 5.5), count, mix, second, self.goal)
        # The last stay for free roam.
        return spawners.since(mission) if mission == self.last else spawners.during(mission)

    def waves(self, mission, total, plan):
        """`plan` names the lanes of each wave. The waves grow, and add up to `total`."""
        weights = [1 + (GROWTH - 1) * wave / (len(plan) - 1) for wave in range(len(plan))]
        for wave, (lanes, weight) in enumerate(zip(plan, weights)):
            for lane in lanes:
                self.send(mission, FIRST_WAVE + self.gap * wave, lane,
                          round(total * weight / sum(weights) / len(lanes)))

    def at(self, mission, second):
        """A timer that raises "TimerFinished" so far into the mission."""
        return self.level.timer(second, running=True).during(mission)

    def radio(self, mission, *lines):
        """Each line is (second, who, text)."""
        for second, npc, text in lines:
            self.at(mission, second).on("TimerFinished", self.level.message(npc, text), "show")
