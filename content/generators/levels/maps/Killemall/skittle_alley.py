"""A sand oval with the zombies set up in triangles of ten. Six clean strikes win."""

from language import *

level = Level(129, "sand", "default")
level.roll(0.6)
land = level.rim(Area((-52, -78), (0, -98), (52, -78), (60, 0), (52, 78), (0, 98), (-52, 78), (-60, 0)))
lane = level.road((-34, -52), (-34, 0), (-34, 52), (0, 78), (34, 52), (34, 0), (34, -52), (0, -78), kind="dirt", width=14, closed=True, height=0)
level.cover(Box((0, 0), 40, 110), "meadow")
level.start(lane.at(0))

HEADS = [28 + i * (lane.length - 50) / 11 for i in range(12)]
for frame, along in enumerate(HEADS):
    head = lane.at(along, right=(0, 2, -2)[frame % 3])
    level.stain(head.step(2.5), 4.5, "#f3e6c4", 0.5)
    for row in range(4):
        kind = "zombie_exploding" if row == 0 and frame % 3 == 2 else "zombie_basic"
        level.each(kind, (head.step(1.6 * row, 1.5 * (pin - row / 2), turn=180) for pin in range(row + 1)))
    if frame % 4 == 3:
        level.put("barrel", head.step(7))

for weapon, along in zip((0, 3, 1, 2), (14, HEADS[2] + 16, HEADS[5] + 16, HEADS[8] + 16)):
    level.put("weaponCrate", lane.at(along), WeaponType=weapon)
level.each("nitro", [lane.at(HEADS[0] + 16), lane.at(HEADS[6] + 16)])

# The infield is a short cut for those who don't mind the club house.
level.build("shop", (0, 8, 270))
level.build("shed", (4, -30, 90))
level.put("water_tower", (-4, 38))
level.put("signboard", lane.at(16, right=10, turn=160), Text="MIND THE GUTTER")
level.each("tyres", lane.every(7, right=10.5) + lane.every(14, right=-10))
level.each("bench", [(-16, z, 270) for z in (-22, -18, -14, 22, 26)])
level.each("awning", [(-12, -18, 270), (14, 24, 90)])
level.each("pole", lane.every(40, 20, right=13, turn=90), backdrop=True)

level.scatter(["acacia", "palm"], Box((0, 0), 36, 110), 12, gap=5)
beyond = land.grown(26) - land
level.scatter(["acacia", "dead_tree"], beyond, 60, sizes=(0.9, 1.4), backdrop=True)
level.scatter(["rock_1", "rock_2"], beyond, 70, sizes=(0.9, 1.8), backdrop=True)
