"""What a level may say to each class of actors. A class also has all that its base has."""

from typing import NamedTuple

# What the game numbers, as values of properties.
MACHINE_GUN, ROCKETS, TESLA, SHOTGUN = range(4)  # "WeaponType" of a weapon that lies about
SEARCH, ACTIVATE, RELOAD = range(3)  # "MarkType"
X_AXIS, Y_AXIS, Z_AXIS = range(3)  # "AxisId"
ARMORED = 1  # "ZombieType"; the other kinds have theirs from their class
SLOW_BALL = 1  # "BulletType"
LARGE_CONTAINER, LARGE_CRATE = 1, 2  # "ContainerSize"; "AmmoCrateType" and "HpCrateType"


class Class(NamedTuple):
    base: str = None
    properties: str = ""
    events: str = ""
    actions: str = ""
    references: str = ""  # to another actor


CLASSES = {
    "cActor": Class(None, "UID Position Orientation Scale"),
    "cActorMesh": Class("cActor", "RenderModelFilename PhysicsFilename OrientationYPR Kinematic"),
    "cActorMesh2": Class("cActor", "RenderModelFilename PhysicsFilename OrientationYPR Kinematic"),
    "cActorParticle": Class(
        "cActor",
        "EffectFilename MaterialFilename EmitterDirection AirVector EmitterScale LocalBoundingBoxSize Emitting "
        "RemoveOnFinish PreWarmTime SimulationSpeedMul",
    ),
    # Scenery
    "cActorCubicMesh": Class("cActorMesh",
                             "VoxelScale Deformable FadeOutTop Floats ShadowCasterTemplate RenderModel2Filename"),
    "cActorDestroyable": Class(
        "cActorCubicMesh",
        "Health Side Targetable NonWalkableArea CanBeCarried ExplodeOnScriptRemove AnimFile SpawnChance HpBarYOffset "
        "BulletStopper",
        "Hit Destroyed",
        "remove",
    ),
    "cActorDestroyableBuilding": Class(
        "cActorDestroyable",
        "VehicleBreakable NeedsHpSlider Destroyed DestroyedRenderModelFilename DestroyedPhysicsFilename "
        "WalkMapFilename PartDescriptor PartSpawnDelay",
    ),
    "cActorDestroyableContainer": Class("cActorDestroyable", "ResourceType ResourceCount ContainerSize"),
    "cActorTree": Class("cActorDestroyable", events="Falling"),
    "cActorAnimatedMesh": Class(
        "cActorDestroyable", "SubMesh RotateSpeed AxisId AnimationStart AnimationEnd AnimationSpeed AnimationFilename"
    ),
    "cActorMovingMesh": Class("cActorDestroyable", "MoveBy MoveTime", actions="startMoving"),
    "cActorBaseGate": Class("cActorMovingMesh"),
    "cActorCollider": Class("cActorDestroyable", "ScaleMod"),
    "cActorCarCollider": Class("cActor", "ScaleMod"),
    "cActorDecalProjector": Class("cActorMesh", "DecalTemplate"),
    "cActorText": Class("cActorMesh", "Text FontFileName TextureWidth TextureHeight TextureSlotName"),
    "cActorSoundSource": Class("cActorMesh", "2D Volume SoundFile", actions="activate"),
    "cActorParticleSystem": Class("cActorParticle", actions="enableEmitting disableEmitting"),
    # Logic
    "cActorTrigger": Class("cActor", "ScaleMod OneHit Active", "Enter Leave", "activate deactivate"),
    "cActorActivityTrigger": Class(
        "cActorTrigger", "StayTimerEventDelay ProgressEventPercent ActivityName GroundMarkHeightOffset MarkType",
        "StayTimerFinished Progress"
    ),
    "cActorArea": Class("cActor", "ScaleMod"),
    "cActorWaypoint": Class("cActor", references="NextWaypoint"),
    "cActorPlayerStart": Class("cActorMesh", references="FirstWaypoint"),
    "cActorVirtualObject": Class("cActor", "RenderFileName"),
    "cActorTimer": Class("cActorVirtualObject", "Timer Active", "TimerFinished", "activate deactivate"),
    "cActorNpcMessage": Class("cActorVirtualObject", "NpcName Message ShowOnlyOnce", actions="show"),
    "cActorMission": Class(
        "cActorVirtualObject",
        "MissionId EventCounter Name Active FinishPositionIndicator ShowIndicator ShowIndicatorDistance ShowGroundMark "
        "GroundMarkHeightOffset",
        "Activated Finished",
        "decCounter activate deactivate missionFailed missionSuccess",
    ),
    "cActorMissionDependency": Class(
        "cActorVirtualObject",
        "MissionId",
        "LvlStartMissionActivate LvlStartMissionInactivate LvlStartMissionNotFinished LvlStartMissionFinished "
        "LvlStartMissionBefore LvlStartM_ActiveOrFinished",
    ),
    # Pickups and explosives
    "cActorAmmoCrate": Class("cActorDestroyable", "AmmoCrateType"),
    "cActorHpCrate": Class("cActorDestroyable", "HpCrateType"),
    "cActorWeaponCrate": Class("cActorDestroyable", "WeaponType"),
    "cActorSurvivalWeapon": Class("cActorDestroyable", "WeaponType CanRespawn RespawnInterval FirstSpawnDelay"),
    "cActorNitro": Class("cActorCubicMesh", "LifeTime ReturnTime"),
    "cActorPickable": Class("cActorDestroyable", actions="startMoving"),
    "cActorTargetable": Class("cActorDestroyable"),
    "cActorExplodingObject": Class("cActorTargetable", "ExplodeRadius ExplodeOnTouch DamagesCar Damage",
                                   actions="explode"),
    "cActorNoiseMaker": Class("cActorTargetable", "Exploding ExplodeRadius Damage", "Activated"),
    "cActorMine": Class("cActorDestroyable", "Damage ProxyRadius ExplosionRadius SetOffTime"),
    "cActorExplosion": Class("cActorVirtualObject", "Radius Force Damage ExplosionSize", actions="activate"),
    # Fighters
    "cActorTurret": Class("cActorDestroyable", "WeaponType Active EmptyStart WeaponDamage TurretAmmo TurretRpm",
                          actions="activate reload"),
    "cActorTurretReloadTrigger": Class("cActorActivityTrigger"),
    "cActorMovingVhc": Class("cActorDestroyable", "MaxVelocity Acceleration TurnSpeed"),
    "cActorAiVehicle": Class(
        "cActorMovingVhc",
        "TurnToTarget Damage BulletType AttackInterval BulletVelocity TurretFileName TurretTilePaletteName "
        "TurretOffset TurretZOffset ShellSpawnOffset NavigationIdleTime WreckageRenderfile WreckagePhysicsfile "
        "TurretWreckRenderfile TurretWreckPhysicsfile",
        references="ProtectArea Waypoint",
    ),
    "cActorEnemySoldier": Class("cActorAiVehicle"),
    "cActorConvoyTurret": Class("cActorMesh", "TurretRenderModelFilename"),
    # Zombies and people
    "cActorZombie": Class(
        "cActorMovingVhc",
        "HitDamage HitResistanceForce AttackDamage TextureVariance CoinsWorth ZombieType DropsCoin PermaDeath ImBoss "
        "AttackInterval RagdollPhysicsFilename",
        "Death",
    ),
    "cActorZombieCharger": Class("cActorZombie"),
    "cActorZombieCorrosive": Class("cActorZombie"),
    "cActorZombieGrenadier": Class("cActorZombieCorrosive"),
    "cActorZombieExploder": Class("cActorZombie"),
    "cActorZombieThrower": Class("cActorZombie"),
    "cActorZombieBoss": Class("cActorZombie"),
    "cActorZombieBossCharger": Class("cActorZombieCharger"),
    "cActorZombieBossCorrosive": Class("cActorZombieCorrosive", "NumProjectiles"),
    "cActorZombieBossMother": Class("cActorZombieBossCharger", "SpawnTemplate ChildLimit NumberOfSpawns"),
    "cActorZombieBossThrower": Class("cActorZombieThrower"),
    "cActorZombieSpawnerArea": Class(
        "cActorArea",
        "SpawnTemplate ChildLimit FirstSpawnDelay SpawnChance CircleSpawn SpawnEnabled SpawnSeed",
        "ZombieDeath",
        "activate",
        "HikingArea",
    ),
    "cActorZombieTrigger": Class("cActorArea", events="Enter"),
    "cActorSurvivalSpawnArea": Class("cActorArea"),
    "cActorNpc": Class("cActorZombie", "WanderAreaScale"),
    "cActorRescueNpc": Class("cActorZombie"),
    "cActorRescue": Class("cActor", "NpcTemplate CircleOffset", "Rescued"),
    "cActorMenuNpc": Class("cActorDestroyable"),
    "cActorMenuBenchSitter": Class("cActorDestroyable"),
}


def members(name, kind):
    """The "properties", "events", "actions" or "references" of a class."""
    return members(CLASSES[name].base, kind) + getattr(CLASSES[name], kind).split() if name else []
