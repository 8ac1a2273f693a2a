"""The things of the gulch and the pass that are round, can be driven over, or move."""

from classes import Z_AXIS

for rock in "gulch_cliff", "gulch_hoodoo", "gulch_boulder", "snow_crag":
    scenery(f"models/scenery/{rock}", shadow="blob")
for litter in "gulch_pear", "mine_rails", "snow_pole", "log_stump":
    scenery(f"models/props/{litter}", shadow=None, NonWalkableArea=False)

scenery("models/props/mine_headframe", actor="cActorAnimatedMesh", SubMesh="wheel", AxisId=Z_AXIS, RotateSpeed=1,
        FadeOutTop=True)
scenery("models/props/toll_gantry", shadow=None, NonWalkableArea=False, FadeOutTop=True)
template("snowman", "cActorTree", "models/props/snowman")
