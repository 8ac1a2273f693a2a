"""What is picked up, smashed or blown up."""

from classes import LARGE_CONTAINER, LARGE_CRATE

LOOSE = {"shadow": "box", "Floats": True}
RESOURCES = "money", "water", "food", "medicine", "cloth", "metal", "wood", "tool", "wire", "explosive"

template("ammobox", "cActorAmmoCrate", "models/Resources/ammobox", **LOOSE)
template("hpbox", "cActorHpCrate", "models/Resources/hpbox", **LOOSE)
like("ammobox", "ammobox_large", AmmoCrateType=LARGE_CRATE)
like("hpbox", "hpbox_large", HpCrateType=LARGE_CRATE)

template("container", "cActorDestroyableContainer", "models/Resources/container", Health=10, **LOOSE)
template("container_large", "cActorDestroyableContainer", "models/Resources/container_large", Health=20,
         ContainerSize=LARGE_CONTAINER, **LOOSE)
template("comboBox", "cActorDestroyableContainer", "models/Resources/combobox", Health=10,
         ResourceType=RESOURCES.index("money"), **LOOSE)
for number, resource in enumerate(RESOURCES):
    like("container", f"container_{resource}", ResourceType=number)

# What throwers throw.
template("crate", "cActorDestroyable", "models/Resources/fruit_crate", CanBeCarried=True, **LOOSE)
template("hay_bale", "cActorDestroyable", "models/Resources/hay_bale", CanBeCarried=True, **LOOSE)

# These choose their model themselves.
WEAPON = {"model": "vehicles/Weapons/machine_gun_mk3", "body": "models/gameobjects/weapon_crate.xml"}
template("weaponCrate", "cActorWeaponCrate", **WEAPON)
template("survivalWeapon", "cActorSurvivalWeapon", **WEAPON, RespawnInterval=25)

template("nitro", "cActorNitro", "models/Resources/nitro")
template("parcel", "cActorPickable", "models/Resources/parcel", "box")
template("barrel", "cActorExplodingObject", "models/gameobjects/barrel", Damage=300, Floats=True)
template("riggedCar", "cActorNoiseMaker", "models/gameobjects/rigged_car", "car", Exploding=True)
template("siren", "cActorNoiseMaker", "models/gameobjects/siren", NonWalkableArea=True)
template("mine", "cActorMine", "models/gameobjects/landmine", shadow=None, body=False)
