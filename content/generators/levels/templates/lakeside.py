"""The things of Lake Regret that grow, float or move."""

from classes import Z_AXIS

template("willow", "cActorTree", "models/scenery/willow")
for plant in "reeds", "lily_pads":
    template(plant, "cActorDestroyable", f"models/props/{plant}", shadow=None, body=False)
for afloat in "lake_jetty", "dinghy", "bath_tub", "swan_pedalo", "sluice_frame":
    scenery(f"models/props/{afloat}", shadow=None)

scenery("models/props/lake_pump", actor="cActorAnimatedMesh", SubMesh="wheel", AxisId=Z_AXIS, RotateSpeed=1)
template("sluice_gate", "cActorMovingMesh", "models/props/sluice_gate", shadow=None, body=False,
         MoveBy=(0, 2.4, 0), MoveTime=2)
