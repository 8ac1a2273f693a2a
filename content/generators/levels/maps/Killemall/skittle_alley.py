"""A bowling lane bent into an oval round a fun fair, with the zombies set up in triangles of ten.

Six clean strikes win."""

from language import *

level = Level(161, "sand", "default")
land = level.rim(Area((-52, -78), (0, -100), (52, -78), (60, 0), (52, 78), (0, 100), (-52, 78), (-60, 0)), 6)
level.flatten(land, 0)
CORNERS = ((-34, -48), (-34, 0), (-34, 48), (-24, 71), (0, 81), (24, 71), (34, 48), (34, 0), (34, -48), (24, -71),
           (0, -81), (-24, -71))
lane, oval = Route(*CORNERS, closed=True), Area(*CORNERS)
level.keep_clear(lane.band(20))
level.cover(oval, "meadow")
level.cover(lane.band(19), "dirt", ragged=0.3)
level.plants(lane.band(21), 0)
for board in range(7):
    level.paint(lane.part(0, lane.length, 2 * board - 6).band(1.9), ("#e0b478", "#cf9c5e")[board % 2])
for side in -1, 1:
    level.fence(lane.part(0, lane.length, 7.6 * side), "kerb")
level.start(lane.at(0))

HEADS = [28 + i * (lane.length - 50) / 11 for i in range(12)]
for frame, along in enumerate(HEADS):
    aside = (0, 2, -2)[frame % 3]
    head = lane.at(along, right=aside)
    level.paint(Area(head.step(-2), head.step(6, -4), head.step(6, 4), straight=True), "#b5523a")
    level.put("ground_arrow", lane.at(along - 8, right=aside))
    for row in range(4):
        kind = "zombie_exploding" if row == 0 and frame % 3 == 2 else "zombie_basic"
        level.each(kind, (head.step(1.6 * row, 1.5 * (pin - row / 2), turn=180) for pin in range(row + 1)))
    if frame % 4 == 3:
        level.put("barrel", head.step(7))
    if frame % 2 == 0:
        level.put("bunting_arch", lane.at(along + 12))
    spare = lane.at(along + 20, right=(-5, 5)[frame % 2])
    level.each("skittle", [spare, spare.step(1.3, -0.8), spare.step(1.3, 0.8)])

for weapon, along in (MACHINE_GUN, 14), (SHOTGUN, HEADS[2] + 16), (ROCKETS, HEADS[5] + 16), (TESLA, HEADS[8] + 16):
    level.put("weaponCrate", lane.at(along), WeaponType=weapon)
level.each("nitro", [lane.at(HEADS[0] + 16), lane.at(HEADS[6] + 16)])

# Outside the lane: stands along the straights, and a row of skittles as tall as houses round each bend.
for side in -1, 1:
    level.each("grandstand", [(48.5 * side, z, -90 * side) for z in (-26, -13, 13, 26)])
    level.each("pitch_light", [(46 * side, z, -90 * side) for z in (-37, 37)])
    level.put("signboard", (46 * side, 0, -90 * side), Text="NO OUTDOOR SHOES")
    level.each("bunting", [(45 * side, z, 90) for z in (-46, 46)])
    level.each("giant_skittle", [Spot(0, 48 * side, 90 - 90 * side + turn).step(46) for turn in range(-60, 61, 15)],
               backdrop=True)
level.put("signboard", lane.at(14, right=11, turn=160), Text="MIND THE GUTTER")

# Inside it: the fair, which is a short cut for those who don't mind the stalls.
level.road((0, -62), (3, -25), (-3, 25), (0, 62), kind="dirt", width=5)
level.put("big_top", (10, 2, 270))
level.each("roundabout", [(-15, -20), (14, 38)])
level.each("bowling_ball", [(-19, -42, 20), (19, -12, 140), (-10, 62, 250), (10, -62)])
level.build("diner", (-16, 10, 270))
level.build("caravan", (14, -44, 80))
for stall, place in zip(
    ("melon_stall", "harbour_hut_red", "harbour_hut_teal", "melon_stall", "harbour_hut_yellow", "harbour_hut_red"),
    ((-19, -6, 270), (-19, 28, 270), (-19, 35, 270), (19, 20, 90), (19, -25, 90), (19, -32, 90)),
):
    level.build(stall, place)
for i, place in enumerate([(-19, -32), (-20, 20, 60), (-17, 46, 140), (20, 27, 200), (13, 53), (-10, -58, 90),
                           (17, -54, 30)]):
    level.put(f"harbour_parasol_{('red', 'teal', 'yellow')[i % 3]}", place)
infield = oval.grown(-10)
level.scatter(["palm", "acacia"], infield, 14, gap=1.5)
level.scatter(["wheelie_bin", "bench", "crate"], infield, 22, gap=1.5)
level.scatter("daisies", infield, 40)

level.scatter(["saguaro", "desert_scrub", "desert_scrub", "tyres"], land - oval, 70, gap=1.5)
beyond = land.grown(26) - land
level.scatter(["acacia", "palm"], beyond, 60, sizes=(0.9, 1.4), backdrop=True)
level.scatter(["rock_1", "rock_2", "desert_scrub"], beyond, 110, sizes=(0.9, 1.8), backdrop=True)
level.boulders(land.outline)
