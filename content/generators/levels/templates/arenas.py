"""The things of the arenas. Most give way or are only painted on: a car is meant to keep its speed here."""

from classes import Y_AXIS

for flat in "kerb", "parking_bay", "zebra_crossing", "ground_arrow", "daisies", "scrap_litter", "wheat_stand":
    scenery(f"models/props/{flat}", shadow=None, NonWalkableArea=False)
for line in "bunting", "bunting_arch", "fairy_lights", "rink_board_teal", "rink_board_blue", "tin_fence":
    scenery(f"models/props/{line}", shadow=None, NonWalkableArea=False)
for loose in ("skittle", "trolley", "penguin", "curling_stone_red", "curling_stone_blue", "show_jump_red",
              "show_jump_blue"):
    template(loose, "cActorDestroyable", f"models/props/{loose}")
for missile in "washing_machine", "oil_drum":
    template(missile, "cActorDestroyable", f"models/props/{missile}", CanBeCarried=True)
for landmark in "giant_skittle", "bowling_ball", "big_top", "winter_tree", "scrap_pile", "flying_saucer":
    scenery(f"models/props/{landmark}", shadow="blob")

scenery("models/props/roundabout", actor="cActorAnimatedMesh", shadow="blob", SubMesh="ride", AxisId=Y_AXIS,
        RotateSpeed=0.7)
scenery("models/props/scrap_crane", actor="cActorAnimatedMesh", shadow=None, SubMesh="jib", AxisId=Y_AXIS,
        RotateSpeed=0.25, NonWalkableArea=False)
