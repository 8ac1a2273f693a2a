"""A frozen pond among pines. What comes here is quick, so there is nitro all round the edge."""

from _floor import floor
from language import *

level = Level(129, "snow", "frost")
land = floor(level, 8)
level.cover(Circle((0, 0), 47), "ice", ragged=2)
for centre, radius in ((-9, 8), 9), ((9, 8), 9), ((0, 0), 30):  # somebody has skated an eight
    level.cover(Circle(centre, radius).outline.band(0.9), "snow", ragged=0.3)

level.each("nitro", ring((0, 0), 45, 6, first=30))
level.each("barrel", ring((0, 0), 22, 5))
level.each("tyres", ring((0, 0), 50, 36))
level.each("shed", [(-30, 32, 130), (33, -30, 310)])
level.each("campfire", [(-25, 35), (28, -34)])
level.each("bench", ring((0, 0), 53, 8, first=15))
level.put("signboard", (-9, -4, 160), Text="THIN ICE")

for building, place in zip(("boathouse", "cottage", "toll_booth", "cottage"), ring((0, 0), 63, 4, first=10)):
    level.build(building, place, backdrop=True)
level.scatter("snow_pine", Circle((0, 0), 100) - land, 260, gap=0.2, sizes=(1, 1.6), backdrop=True)
