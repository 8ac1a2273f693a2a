"""One of each piece of a script along x = 0. A drive straight ahead sets them off, one after the other."""

from language import *

level = Level(size=129)
first, second = level.put("waypoint", (0, -60), id=2), level.put("waypoint", (0, 0), id=3)
level.put("playerStartPos", (-2, -100), id=1).refer("FirstWaypoint", first)
first.refer("NextWaypoint", second)

entrance = level.trigger((0, -80), 8, 2, id=4)
door = level.put("door", (0, -55), MoveBy=(12, 0, 0), MoveTime=1, id=5)
horn = level.put("soundSource", (0, -55), **{"2D": False})
pause = level.timer(1, id=6)
entrance.on("Enter", door, "startMoving").on("Enter", horn, "activate")
entrance.on("Enter", level.message("vince", "The door is open. Park on the cross and have a good look round.",
                                   once=True, id=7), "show")
entrance.on("Leave", pause, "activate").on("Leave", entrance, "deactivate")
pause.on("TimerFinished", level.message("nell", "Mind my tree!", id=8), "show")

goal = level.pointer(1, (0, 10), EventCounter=2, Active=False, ShowGroundMark=True, id=9)
smoke = level.put("particles", (-6, -25), Emitting=False, RemoveOnFinish=False, id=10)
level.put("missionDep", MissionId=1, id=11).on("LvlStartMissionActivate", goal, "activate")
goal.on("Activated", smoke, "enableEmitting")

search = level.trigger((0, -25), 10, 20, template="activityTrigger", ActivityName="SEARCHING",
                       StayTimerEventDelay=2, id=12)
search.on("Progress", smoke, "disableEmitting").on("StayTimerFinished", goal, "decCounter")
level.put("pine", (0, 10), id=13).on("Hit", horn, "activate", once=True).on("Falling", goal, "decCounter")

goal.on("Finished", level.put("wind_pump", (20, 30), ExplodeOnScriptRemove=True, id=14), "remove")
level.put("container", (16, 26), id=15)
level.put("pine", (18, 36))
clock = level.timer(20, id=17)
house = level.put("house", (27, 30), Health=200, id=16)
house.on("Destroyed", level.put("door", (-14, 30), MoveBy=(0, 4, 0), id=18), "startMoving")
house.on("Destroyed", [clock, entrance], "activate")

end = level.put("mission")
clock.on("TimerFinished", end, "missionSuccess")
level.trigger((0, -115), 8, 2, OneHit=True).on("Enter", end, "missionFailed")

level.put("signboard", (8, -92, 180), Text="Greg's depot ahead", id=19)
level.put("signboard", (-8, -92, 180), Text="All done", id=20).after(1)
level.put("area", (10, -4), scale=2, ScaleMod=(3, 9, 5), id=21)
level.put("collider", (0, 40), ScaleMod=(20, 4, 1))
level.put("carCollider", (0, 60), ScaleMod=(80, 40, 8)).always()
