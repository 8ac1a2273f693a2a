"""The things of Lake Regret that grow, float or move."""

from classes import Z_AXIS

template("willow", "cActorTree", "models/scenery/willow")
for plant in "reeds", "lily_pads":
    template(plant, "cActorDestroyable", f"models/props/{plant}", shadow=None, body=False)
for wet in "lake_jetty", "sluice_frame":
    scenery(f"models/props/{wet}", shadow=None)
for afloat in "boat", "dinghy", "bath_tub", "swan_pedalo", "harbour_buoy":
    scenery(f"models/props/{afloat}", shadow=None, Floats=True)

scenery("models/props/lake_pump", actor="cActorAnimatedMesh", SubMesh="wheel", AxisId=Z_AXIS, RotateSpeed=1)
template("sluice_gate", "cActorMovingMesh", "models/props/sluice_gate", shadow=None, body=False,
         MoveBy=(0, 2.4, 0), MoveTime=2)
