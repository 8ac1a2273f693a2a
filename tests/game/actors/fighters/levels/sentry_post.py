"""An empty sentry beside the start, with its cross a short drive ahead."""

from language import *

level = Level(size=129, soil="sand", light="default")
level.start((0, 0))
gun = level.put("sentry", (-5, 14), EmptyStart=True, Active=False, TurretAmmo=4, id=1)
level.trigger((0, 10), 7, template="reloadTrigger", id=2).on("StayTimerFinished", gun, "reload")
