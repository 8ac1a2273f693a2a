"""The things of the dam and of the harbour that do more, or less, than stand in the way."""

for piece in "wall", "spillway", "portal":  # their box takes in the lake behind them
    scenery(f"models/props/dam_{piece}", shadow=None, NonWalkableArea=False)
for thin in "dam_pylon", "harbour_quay":
    scenery(f"models/props/{thin}", shadow=None)
for post in "dam_floodlight", "harbour_groyne":
    template(post, "cActorTree", f"models/props/{post}", shadow=None)
for colour in "red", "teal", "yellow":
    scenery(f"models/props/harbour_parasol_{colour}", shadow=None)
scenery("models/buildings/harbour_sandcastle", shadow=None, BulletStopper=False, NonWalkableArea=False)
for mover in "ferry", "beams":
    template(f"harbour_{mover}", "cActorMovingMesh", f"models/props/harbour_{mover}", shadow=None)
