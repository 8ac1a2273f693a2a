#pragma once

#include "engine/audio/cSoundSource.h"
#include "engine/core/vecmath.h"

#include <array>
#include <string>
#include <vector>

/// What can be heard in the game, by the number that the sound table gives it.
namespace eSoundTypes
{
enum Enum
{
    ZombieDeath = 0,
    ContainerDestroyed = 1,
    DelayedDamage = 2,
    RagdollHit = 3,
    GameOver = 4,
    ZombieTaunt = 5,
    GunShot = 6,
    Explosion = 7,
    AmmoPickup = 8,
    TreeHit = 9,
    ResourcePickup = 10,
    PlayerDamage = 11,
    ContinuousFire = 12,
    ZombieSpawn = 13,
    TeslaOrb = 14,
    TurretActivate = 15,
    Rocket = 17,
    ProjectileHit = 18,
    CorrosiveAttack = 20,
    BossTaunt = 21,
    MaleVoice = 22,
    FemaleVoice = 23,
    ExploderAttack = 24,
    ExploderTaunt = 25,
    HealthPickup = 26,
    WaterSplash = 27,
    NoiseMaker = 28,
    SurvivalPickup = 29,
    TankShot = 30,
    Count = 31,
};
}

/// One kind of sound: several files that take turns at random, never the same twice in a row. Three at a time are as
/// many as anybody can tell apart; what is asked for beyond them is dropped.
class cSoundType
{
public:
    void addSoundVariant(const char* fileName, float volume) { mVariants.push_back({fileName, volume}); }

    // False when nothing was started.
    bool play(const Zelk::vec3& position);
    bool play2D();

private:
    struct sVariant
    {
        std::string fileName;
        float volume;
    };

    /// Null when nothing was started.
    Zelk::shared_ptr<Zelk::cSoundSource> start(uint32_t flags);
    const sVariant& pickVariant();

    std::vector<sVariant> mVariants;
    std::array<Zelk::weak_ptr<Zelk::cSoundSource>, 3> mPlaying; // null where one has ended
    size_t mLastVariant = SIZE_MAX;
};

/// The game's recurring effects, described by the sound table:
///
///     { "snd": { "id": 7, "sourcevariant": { "name": "sounds/mineexplode.wav", "volume": 0.8 }, "sourcevariant": ...
///     },
///       "snd": ... }
class cSoundMgr
{
public:
    cSoundMgr();
    ~cSoundMgr();

    void loadTypes(const char* path);

    // False when nothing was started: the kind has no files, or enough of them can be heard already.
    bool playSound(eSoundTypes::Enum type, const Zelk::vec3& position) { return mTypes[type].play(position); }
    bool playSound2D(eSoundTypes::Enum type) { return mTypes[type].play2D(); }

private:
    std::array<cSoundType, eSoundTypes::Count> mTypes;
};
