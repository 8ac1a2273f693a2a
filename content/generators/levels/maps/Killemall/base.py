"""Greg's yard, behind both arcade hubs. As in the camps, nothing tall may stand between 11 and 20 m from the car."""

from language import *

level = Level(65, "sand", "garage")
view = Spot(0, 0, 145)  # away from where the camera begins
level.rim(Circle((0, 0), 42), 9, slope=16)
level.road(view.step(-22, -66), view.step(-24, 0), view.step(-18, 66), height=0)
level.yard(Box(view.step(3), 44, 44), "concrete")
for ahead, right, radius in (0, 0.5, 1.8), (7, -5, 1.3), (13, 2, 2.4), (-4, 6, 1):
    level.stain(view.step(ahead, right), radius, "#4a4444", 0.4)
level.put("playerStartPos", (0, 0))

level.build("garage", view.step(22, -1, turn=180))
level.put("water_tower", view.step(30, 16), scale=1.3)
level.each("freight_blue", [view.step(18, -17, turn=115), view.step(2, 24, turn=10), view.step(-6, -24)])
level.each("freight_red", [view.step(17, 16, turn=60), view.step(9, -23, turn=160)])
level.put("freight_red", view.step(18, -17, turn=108), above=2.7)
level.each("wreck", [view.step(9, 13, turn=40), view.step(-8, 22, turn=100)])
level.each("tyres", [view.step(9, -8), view.step(15, 8, turn=80), view.step(16, -10, turn=30), view.step(-5, 9)])
level.each("barrel", [view.step(7, 7), view.step(8.2, 7.8), view.step(5, -10)])
level.put("armchair", view.step(8, -5, turn=160))
level.put("npc_mechanic", view.step(2, 5, turn=200), WanderAreaScale=(2, 1, 2))

beyond = Circle((0, 0), 60) - Circle((0, 0), 28)
level.scatter(["acacia", "dead_tree"], beyond, 20, sizes=(0.9, 1.4), backdrop=True)
level.scatter(["rock_1", "rock_2"], beyond, 24, sizes=(0.9, 1.8), backdrop=True)
