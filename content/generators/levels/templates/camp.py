"""The things of the camps that should not have a box's shadow."""

scenery("models/props/awning", shadow=None, NonWalkableArea=False)
for prop in "campfire", "tyres", "lighthouse":
    scenery(f"models/props/{prop}", shadow="blob")
scenery("models/props/pole", shadow=None)
