#pragma once

#include "engine/core/cSmartPtr.h"
#include "engine/core/vecmath.h"

#include <memory>
#include <string>
#include <vector>

namespace Zelk
{
class cActorMesh;
}
class cBulletTrail;
class cGameWorldZoduzoruzi;
class cMeshParticleEntry;
class cMeshParticleSystem;
class cTeslaRenderer;

/// The pieces that a fight throws about.
namespace eGameWorldMeshParticles
{
enum Enum : int
{
    Voxel = 0, // blood, dust, spit
    Shell = 1,
    ShotgunShell = 2,
    SmallBoxPart = 3, // the first of four
    LargeBoxPart = 7, // the first of four
};
}

/// What a fight leaves in the air: the trails of bullets, lightning, and blood, dust and casings. It is only looked at;
/// nothing here hurts.
class cCombatEffects
{
public:
    static constexpr Zelk::vec3 BLOOD_COLOR = {0.7f, 0.0f, 0.25f};

    explicit cCombatEffects(cGameWorldZoduzoruzi& world);
    ~cCombatEffects();

    void update(float dt); // after the actors, which lightning follows
    void clear();

    /// Answers the seconds until it arrives.
    float addBulletTrail(const Zelk::vec3& start, const Zelk::vec3& end, const Zelk::vec3& color);

    /// Lightning between two actors; between the same two it only lasts longer.
    void createElectricCharge(Zelk::cActorMesh* from, Zelk::cActorMesh* to, float seconds);
    void findAndReplaceChargedZombie(const Zelk::cActorMesh* zombie, Zelk::cActorMesh* ragdoll); // it stays on the body

    void meshParticleSpark(int count, const Zelk::vec3& color, const Zelk::vec3& position, const Zelk::vec3& direction,
                           bool spreadsOnGround);
    void meshParticleBulletDust(int count, const Zelk::vec3& position, const Zelk::vec3& color);
    void meshParticleShellCasing(const Zelk::vec3& baseVelocity, const Zelk::vec3& position,
                                 const Zelk::vec3& direction, eGameWorldMeshParticles::Enum type);
    void meshParticleZombieSquish(const Zelk::vec3& size, const Zelk::vec3& center); // under the car
    void meshParticleBlood(const Zelk::vec3& size, const Zelk::vec3& center, const Zelk::vec3& blowVelocity);
    void meshParticleSplash(const Zelk::vec3& position);                                         // of spit
    void meshParticleBox(bool large, const Zelk::vec3& position, const Zelk::quat& orientation); // falls apart
    cMeshParticleEntry* addUserMeshParticle(const std::string& model, const std::string& physics,
                                            const Zelk::vec3& position, const Zelk::quat& orientation,
                                            const Zelk::vec3& velocity, const Zelk::vec3& angularVelocity, float life);

private:
    struct cElectricCharge
    {
        Zelk::weak_ptr<Zelk::cActorMesh> from, to;
        float time; // seconds left
    };

    void updateTrails(float dt);
    void handleElectricCharges(float dt);
    /// A tinted cube without a body.
    void emitDrop(const Zelk::vec3& position, const Zelk::vec3& velocity, const Zelk::vec3& color, float life,
                  bool spreadsOnGround);

    cGameWorldZoduzoruzi& mWorld;
    std::vector<std::unique_ptr<cBulletTrail>> mBulletTrails;
    std::vector<cElectricCharge> mElectricCharges;
    std::unique_ptr<cTeslaRenderer> mTeslaRenderer;
    std::unique_ptr<cMeshParticleSystem> mMeshParticles;
};
