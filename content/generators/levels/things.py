"""What stands in a level, and the links between such things."""

from typing import NamedTuple

from classes import members
from refusal import Refusal, known


class Link(NamedTuple):
    source: "Thing"
    event: str
    target: "Thing"
    action: str = ""
    parameter: str = ""
    delay: float = 0.0
    once: bool = False


class Wired:
    """What can be said of one thing and of several alike. Every call answers what it was called on."""

    def on(self, event, target, action, delay=0.0, once=False, parameter=""):
        """When the event happens here, the target, or each of several, does the action."""
        for source in self:
            known(event, members(source.template.actor, "events"), f"{source.template.actor} event")
            for each in source.level.own(target):
                if action:
                    known(action, members(each.template.actor, "actions"), f"{each.template.actor} action")
                source.level.links.append(Link(source, event, each, action, parameter, delay, once))
        return self

    def refer(self, reference, target):
        """Such as "NextWaypoint" or "HikingArea"."""
        for source in self:
            known(reference, members(source.template.actor, "references"), f"{source.template.actor} reference")
            source.level.links += [Link(source, reference, each) for each in source.level.own(target)]
        return self

    def set(self, **properties):
        for thing in self:
            thing.level.check(thing.template, properties)
            thing.properties |= properties
        return self

    # On which days it is there. Without one of these, what is linked to a mission is there only during it.

    def always(self):
        return self._depend("LvlStartMissionActivate", -1)

    def before(self, mission):
        return self._depend("LvlStartMissionBefore", mission)

    def during(self, mission):
        return self._depend("LvlStartMissionActivate", mission)

    def except_during(self, mission):
        return self._depend("LvlStartMissionInactivate", mission)

    def since(self, mission):
        """During the mission and after it."""
        return self._depend("LvlStartM_ActiveOrFinished", mission)

    def until(self, mission):
        """Before the mission and during it."""
        return self._depend("LvlStartMissionNotFinished", mission)

    def after(self, mission):
        return self._depend("LvlStartMissionFinished", mission)

    def _depend(self, event, mission):
        for thing in self:
            if thing.conditional:
                raise Refusal(f"{thing} has two conditions, but the game heeds only one.")
            thing.conditional = True
            thing.level.dependency(mission).on(event, thing, "")
        return self


class Thing(Wired):
    def __init__(self, level, template, spot, name, id, y, above, pitch, scale):
        self.level, self.template, self.name, self.id = level, template, name, id
        self.spot, self.pitch, self.scale = spot, pitch, scale
        self.y, self.above = y, above  # y is None until the land is final
        self.properties = {}
        self.placed = True  # false where the place means nothing, as for a timer
        self.backdrop = False  # it may stand outside the rim
        self.conditional = False

    def __iter__(self):
        yield self

    def __str__(self):
        return f'"{self.name or self.template.name}" at ({self.spot.x:.0f}, {self.spot.z:.0f})'

    def value(self, name, default=None):
        return self.properties.get(name, self.template.properties.get(name, default))

    @property
    def radius(self):
        return self.template.radius * self.scale


class Things(list, Wired):
    def __add__(self, others):
        return Things([*self, *others])
