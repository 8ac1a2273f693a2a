"""Zombies, people and the machines that walk among them."""

from classes import ARMORED, SLOW_BALL

FOLDER = "models/Enemies/Zombies"


def zombie(kind, actor, health, attack, hit, coins, **properties):
    clips = "anim" if kind == "basic" else f"anim_{kind}"
    numbers = {"Health": health, "AttackDamage": attack, "HitDamage": hit, "CoinsWorth": coins}
    files = {"AnimFile": f"{FOLDER}/{clips}.json", "RagdollPhysicsFilename": f"{FOLDER}/zombie_{kind}.xml"}
    template(f"zombie_{kind}", actor, f"{FOLDER}/zombie_{kind}", **numbers, **files, **properties)


# Kind, class, health, damage of its attack, damage to a car that runs it over, coins.
zombie("basic", "cActorZombie", 30, 6, 2, 2, AttackInterval=1.5, TextureVariance=4)
zombie("armored", "cActorZombie", 90, 12, 8, 4, MaxVelocity=1.6, AttackInterval=1.5, ZombieType=ARMORED)
zombie("exploding", "cActorZombieExploder", 20, 35, 10, 4, MaxVelocity=2.5)
zombie("thrower", "cActorZombieThrower", 60, 18, 4, 4, MaxVelocity=3.5)
zombie("heavy", "cActorZombieCharger", 200, 24, 20, 8, AttackInterval=2)
zombie("corrosive", "cActorZombieCorrosive", 40, 10, 4, 4, MaxVelocity=1.8)
zombie("mortar", "cActorZombieGrenadier", 60, 18, 4, 6, MaxVelocity=1.6)
zombie("boss", "cActorZombieBoss", 1500, 20, 0, 100, MaxVelocity=3, ImBoss=True)
zombie("boss_thrower", "cActorZombieBossThrower", 3000, 30, 0, 200, MaxVelocity=4, ImBoss=True)
zombie("boss_corrosive", "cActorZombieBossCorrosive", 7000, 15, 0, 300, MaxVelocity=2, ImBoss=True, HpBarYOffset=-2)
zombie("boss_charger", "cActorZombieBossCharger", 5000, 50, 0, 400, MaxVelocity=2, ImBoss=True)
SUMMONS = {"SpawnTemplate": "zombie_basic", "ChildLimit": 6, "NumberOfSpawns": 8}
zombie("mother", "cActorZombieBossMother", 9000, 50, 0, 500, MaxVelocity=2, ImBoss=True, AttackInterval=3, **SUMMONS)

PERSON = {"body": "models/Npc/npc.xml", "AnimFile": "models/Npc/anim_npc.json"}
for who in "survivor", "mechanic", "farmer", "doctor", "soldier", "mrx":
    template(f"npc_{who}", "cActorNpc", f"models/Npc/{who}", Side=1, MaxVelocity=1.2, **PERSON)
    template(f"rescue_{who}", "cActorRescueNpc", f"models/Npc/{who}", **PERSON | {"body": "models/Npc/survivor.xml"})
like("rescue_survivor", "rescue_npc")
template("benchSitter", "cActorMenuBenchSitter", "models/Npc/mrx_seated", AnimFile="models/Npc/anim_seated.json")

SLOW_BALLS = {"Damage": 10, "BulletType": SLOW_BALL}
template("tollTank", "cActorAiVehicle", "models/Enemies/toll_tank", "car", TurretOffset=1, **SLOW_BALLS,
         TurretFileName="models/Enemies/toll_tank_turret.h3d", ShellSpawnOffset=(0, 1.4, -2.9),
         ExplodeOnScriptRemove=True)
template("warden", "cActorEnemySoldier", "models/Enemies/tin_warden", Health=60, **SLOW_BALLS,
         TurretFileName="models/Enemies/tin_warden_turret.h3d", ShellSpawnOffset=(0, 0, -1.1))
template("convoyTurret", "cActorConvoyTurret", TurretRenderModelFilename="vehicles/Convoy_gunner/gunner_machinegun.h3d")

for gun, kind in enumerate(("machine_gun", "shotgun", "rockets", "tesla")):
    rpm, rounds = (200, 50) if kind == "machine_gun" else (50, 12)
    for mark in 1, 2:
        template(f"sentry_{kind}_{mark}", "cActorTurret", "models/gameobjects/sentry_base",
                 WeaponType=2 * gun + mark - 1, WeaponDamage=40 * mark, TurretRpm=rpm, TurretAmmo=rounds, Active=True)
like("sentry_machine_gun_1", "sentry")
