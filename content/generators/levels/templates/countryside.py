"""The scenery of Dust End and Turnip County that is no obstacle to zombies, or that moves."""

from classes import Z_AXIS

for prop in "cow_skull", "desert_scrub", "turnip_bed", "cabbage_bed":
    scenery(f"models/props/{prop}", shadow=None, NonWalkableArea=False)
for prop in "mailbox", "road_cone", "milk_churn", "pumpkin", "scarecrow":
    scenery(f"models/props/{prop}", shadow="blob")
for plant, shadow in ("saguaro", "blob"), ("sunflowers", None), ("farm_hedge", "box"):
    scenery(f"models/buildings/{plant}", shadow=shadow, BulletStopper=False, NonWalkableArea=False)

scenery("models/buildings/haystack", shadow="blob")
scenery("models/props/farm_silo", shadow="blob", FadeOutTop=True)
scenery("models/props/farm_windmill", actor="cActorAnimatedMesh", shadow="blob", SubMesh="sails", AxisId=Z_AXIS,
        RotateSpeed=0.8, FadeOutTop=True)
template("stranded_mechanic", "cActorDestroyable", "models/Npc/stranded_mechanic", shadow=None, body=False)
