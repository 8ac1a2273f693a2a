#pragma once

#include "pyro/CPyroParticleEmitterPrototype.h"
#include "pyro/CVector3.h"

#include <random>

namespace PyroParticles
{

class CPyroParticleLibrary;

/// A running effect. Each frame the host calls `Move` and then, unless nothing is left to do, `Prepare`; each picture
/// needs a `Render`.
///
/// Places come in the kit's units and go out times the scale. Particles stay where they are when the emitter moves.
class CPyroParticleEmitter
{
public:
    /// Emitters with different seeds look different; with the same one they repeat.
    CPyroParticleEmitter(std::shared_ptr<const CPyroParticleEmitterPrototype> prototype,
                         const CPyroParticleLibrary& library, uint32_t seed);

    void SetScale(float scale) { mScale = scale; }
    float GetScale() const { return mScale; }
    void SetDirectionMatrix(const CVector3 rows[3]) { mDirection = rows[2]; } // unit vectors; the last one leads
    void SetAirVector(const CVector3& wind) { mWind = wind * WIND_UNIT; }
    void SetShapeAxisVector(const CVector3& axis) { mShapeAxis = axis; } // along the width of the area of birth
    void SetTintColor(float red, float green, float blue, float alpha) { mTint = {red, green, blue, alpha}; }
    void SetCameraMatrix(const CVector3 rows[3]); // where the camera's right, up and back are

    void Move(float dt);                                            // what lives
    void Prepare(float dt, const CVector3& place, bool isEmitting); // what is born
    void Render() const;

    bool HasParticles() const;
    bool HasInfiniteLife() const { return mPrototype->isEndless(); }

private:
    static constexpr float WIND_UNIT = 100.0f;     // wind comes in metres, and the kit counts centimetres
    static constexpr size_t MOST_PARTICLES = 1024; // of a layer

    struct sParticle
    {
        CVector3 place; // scaled
        CVector3 speed;
        float age;           // 0 to 1
        float aging;         // part of its life a second
        float width, height; // at birth
        float angle, spin;   // radians
        float tone;          // brightness
        uint32_t frame;      // the one it starts with
    };
    struct sLayer
    {
        std::vector<sParticle> particles;
        float unborn = 0.0f; // part of the next particle
    };
    using tPrototype = CPyroParticleLayerPrototype;

    void move(std::vector<sParticle>& particles, const tPrototype& prototype, float dt) const;
    void emit(sLayer& layer, const tPrototype& prototype, float dt, const CVector3& from, const CVector3& to);
    sParticle createParticle(const tPrototype& prototype, float moment);
    CVector3 chooseDirection(float spread);
    using tOrder = std::array<uint16_t, MOST_PARTICLES>;
    tOrder sortByDepth(const std::vector<sParticle>& particles) const;
    void render(const std::vector<sParticle>& particles, const tPrototype& prototype) const;
    void writeQuad(const sParticle& particle, const tPrototype& prototype, PyroGraphics::CVertex* corners) const;

    float getMoment() const; // of the emission: 0 to 1
    float random(float from, float to);

    const std::shared_ptr<const CPyroParticleEmitterPrototype> mPrototype;
    const CPyroParticleLibrary& mLibrary;
    std::vector<sLayer> mLayers; // as in the prototype
    std::minstd_rand mRandom;

    float mScale = 1.0f;
    CVector3 mDirection = {0.0f, 1.0f, 0.0f};
    CVector3 mShapeAxis = {1.0f, 0.0f, 0.0f};
    CVector3 mWind;
    CPyroParticleColorParam::tColor mTint = {1.0f, 1.0f, 1.0f, 1.0f};
    CVector3 mRight = {1.0f, 0.0f, 0.0f};
    CVector3 mUp = {0.0f, 1.0f, 0.0f};
    CVector3 mBack = {0.0f, 0.0f, 1.0f};

    float mEmitted = 0.0f;     // seconds of emission so far
    CVector3 mLastPlace;       // where the last births ended
    bool mIsEmitting = false;  // since the last step
    bool mWasEmitting = false; // in the step before: births go on from the last place
};

} // namespace PyroParticles
