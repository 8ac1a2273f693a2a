"""The things of the dam and of the harbour that do more, or less, than stand in the way."""

for piece in "wall", "spillway", "portal":  # their box takes in the lake behind them
    scenery(f"models/props/dam_{piece}", shadow=None, NonWalkableArea=False)
for thin in "dam_pylon", "harbour_quay":
    scenery(f"models/props/{thin}", shadow=None)
for post in "dam_floodlight", "harbour_groyne":
    template(post, "cActorTree", f"models/props/{post}", shadow=None)
for toy in "parasol_red", "parasol_teal", "parasol_yellow", "sandcastle":  # nothing that a car should stop for
    scenery(f"models/props/harbour_{toy}", shadow=None, NonWalkableArea=False)
for mover in "ferry", "beams":
    template(f"harbour_{mover}", "cActorMovingMesh", f"models/props/harbour_{mover}", shadow=None)
