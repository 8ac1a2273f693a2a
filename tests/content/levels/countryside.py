"""A full-sized map with some of everything that the language can say."""

from language import *

level = Level(257, "grass", "morning", mix={"armored": 10, "exploding": 10})
level.roll(1.6)
land = level.rim(Area((-190, -150), (0, -200), (190, -160), (200, 20), (160, 190), (-30, 180), (-195, 140)))
level.hill(Circle((-20, 20), 16), 7)
level.lake(Circle((110, 40), 48) - Circle((120, 50), 14))
level.cover(Circle((-130, 110), 45), "snow")
level.cover(Circle((120, -120), 50), "sand")
level.cover(Circle((20, 130), 30), "red_rock")

ring_road = level.road((-130, -90), (0, -140), (130, -90), (170, 60), (90, 140), (-60, 120), (-150, 40), closed=True)
track = level.road((-130, -90), (-40, -40), (50, 10), (120, 50), kind="dirt", wades=True)
level.convoy(6, ring_road.part(0, 520))

field = level.field(Box((10, -80, 15), 70, 40))
level.fence(field.outline)
level.yard(Circle((-80, 0), 22))
level.build("barn", (-90, -8, 70))
level.build("house", ring_road.at(90, right=-12, turn=-90))

level.put("signboard", ring_road.at(60, right=8, turn=180), Text="MIND THE TURNIPS")
level.hold(0, ring_road.at(150))
level.rescue(1, (-80, 10, 90), "farmer")
level.clear(2, field, 50, waves=2)
level.race(3, ring_road.part(200, 700), 60)
level.blast(4, level.build("house", ring_road.at(420), name="roadblock"))
level.finale(level.boss(5, "boss", (-50, 75)), "greg", "There goes my deposit.")
level.ambush(level.trigger(track.at(120)), Circle(track.at(145), 9), 20).during(2)
level.sentry("tesla", ring_road.at(250, right=12))
level.hint(ring_road.at(20), "vince", "Mind the turnips.")
level.populate(ring_road, ("wood", "food"))

level.scatter(["pine", "acacia"], land, 220, gap=2, sizes=(0.9, 1.2))
level.scatter("pine", land.grown(30) - land, 200, backdrop=True)
level.scatter(["rock_1", "rock_2"], land, 60)
