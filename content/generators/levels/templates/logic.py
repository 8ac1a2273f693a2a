"""What nobody sees: the parts of a level's script."""

from classes import RELOAD

template("playerStartPos", "cActorPlayerStart")
template("waypoint", "cActorWaypoint")
template("trigger", "cActorTrigger")
template("activityTrigger", "cActorActivityTrigger", StayTimerEventDelay=3)
template("reloadTrigger", "cActorTurretReloadTrigger", StayTimerEventDelay=1.5, ActivityName="RELOADING",
         MarkType=RELOAD)
template("area", "cActorArea")
template("timer", "cActorTimer")
template("npcMessage", "cActorNpcMessage")
template("mission", "cActorMission")
template("missionDep", "cActorMissionDependency")
template("carCollider", "cActorCarCollider")
template("collider", "cActorCollider")

# After the story every template whose name begins with "zombie" is there whatever its conditions, so no spawner has
# such a name.
template("spawner", "cActorZombieSpawnerArea", SpawnTemplate="zombie_basic")
template("zombieTrigger", "cActorZombieTrigger")
template("survivalArea", "cActorSurvivalSpawnArea")
template("rescue", "cActorRescue")

template("explosion", "cActorExplosion")
template("soundSource", "cActorSoundSource", SoundFile="sounds/horn.wav")
template("particles", "cActorParticleSystem", EffectFilename="particles/smoke.pyro",
         MaterialFilename="particle.material")
template("decal", "cActorDecalProjector", DecalTemplate="decal_scorch")
