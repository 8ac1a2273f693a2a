"""The coast road, and Mr X waiting under his dark lighthouse. The buttons cover the middle of the picture."""

from language import *

level = Level(129, "beach", "coast")
level.roll(0.8, 20)
cape = Circle((36, -70), 13) | Route((36, -70), (58, -48), (70, -15)).band(20)
level.lake(Box((0, -150), 400, 256) - cape, bank=6)
level.hill(Circle((36, -70), 6), 3.5, slope=7)
level.hill(Circle((75, -35), 12), 7)

# Walkers cross from x = -21 to 24 on this road; both ends have to be out of sight.
road = level.road((-128, -1.9), (128, -1.9), height=0.3, width=6)
level.cover(Box((0, -10), 120, 7), "meadow")
level.put("playerStartPos", (0, 14), y=4.2)  # the eye
level.put("hpbox", (0, -8), y=3.6, scale=0.001, PhysicsFilename="")  # what it looks at, too small to be seen

level.put("lighthouse", (36, -70, -20))
level.each("boat", [(-34, -62, 70), (-14, -96, 100), (-62, -90, 60)], y=-0.7)

seat = Spot(-8.5, -7, 20)
level.flatten(Circle(seat, 3), 0.3, slope=2)
level.put("bench", seat)
level.put("benchSitter", seat)
level.put("pole", (-13, -6.5, 80))
level.put("wreck", (10, -11, 60))
level.each("palm", [(-15, -10), (-18.5, -14, 120), (20, -15, 200)])
level.fence(Route((-30, -9.5), (-10.5, -9.5)))
level.put("tyres", (-6, 3.5, 20))
level.scatter(["rock_1", "rock_2"], cape - Circle((36, -70), 5), 30, sizes=(1, 2.4), backdrop=True)
level.scatter(["rock_1", "rock_2"], Box((0, -18), 80, 6), 8)
