#pragma once

#include "engine/render/cRenderNodeModel.h"
#include "game/actors/effects/sExplosionDesc.h"

#include <memory>
#include <vector>

/// One cube of an explosion.
struct sExplosionParticle
{
    std::unique_ptr<Zelk::cRenderNodeModel> node;
    float age = 0.0f; // seconds
    Zelk::vec3 position;
    Zelk::vec3 velocity;
    Zelk::vec3 rotation;      // degrees
    Zelk::vec3 rotationSpeed; // degrees a second
    float scale = 1.0f;       // in the prime of its life
    int trailCount = 0;       // puffs that a spark has left
};

/// An explosion as a swarm of glowing cubes: a puff that cools to smoke, debris, sparks with trails, and a ring that
/// runs over the ground. Or, with continuous smoke, a fire. Its cubes belong to no world and go with it.
class cMeshExplosionParticleSystem
{
public:
    enum ePart : uint32_t
    {
        Smoke = 1,
        Debris = 2,
        Sparks = 4,
        SparkTrails = 8,
        Shockwave = 16,
    };

    cMeshExplosionParticleSystem(const Zelk::vec3& position, eExplosionParticleType::Enum type); // it is off at once

    /// False when nothing of it is left, and nothing is to come.
    bool update(float dt);

    static void loadTemplates(); // the first explosion does it
    static inline tExplosionDescs mDesc;
    static inline uint32_t mEmitPart = 255; // the parts that explosions have

    Zelk::vec3 mPosition;  // of the ring, and of cubes to come
    bool mEmitting = true; // continuous smoke

private:
    using tCubes = std::vector<sExplosionParticle>;

    sExplosionParticle& addCube(tCubes& cubes);
    sExplosionParticle& reuseCube(tCubes& cubes, float life); // one that has burnt out, or else a new one
    void launch(sExplosionParticle& cube, const sExplosionDesc::sCubes& kind) const;
    void ignite(sExplosionParticle& cube, const sExplosionDesc::sCubes& kind) const;
    void createShockwave();

    bool emitContinuousSmoke(float dt);
    void leaveTrail(sExplosionParticle& spark, float progress);
    void cool(sExplosionParticle& cube, float progress) const;
    bool updateShockwave(float dt);

    static inline bool mLoadedTemplates = false;

    const sExplosionDesc& mLook;
    Zelk::cRenderResModel mCubeModel{"particles/explosion_cube.h3d"};
    Zelk::cRenderResModel mShockwaveModel{"particles/Shockwave.h3d"};

    tCubes mSmoke, mDebris, mSparks, mTrails; // those that have burnt out stay, hidden
    float mSmokeDue = 0.0f;                   // the part of a puff that is left over from the last frame

    std::unique_ptr<Zelk::cRenderNodeModel> mShockwave;
    Zelk::cRenderResMaterial mShockwaveMaterial;
    float mShockwaveTime = 0.0f; // seconds
};
