#pragma once

#include "pyro/CPyroParticleParam.h"
#include "pyro/CPyroParticleShape.h"

#include <memory>
#include <vector>

namespace PyroParticles
{

using tShapes = std::vector<std::shared_ptr<CPyroParticleShape>>;

/// One kind of particle of an emitter: when they are born, how they move, and what they look like.
///
/// A file keeps 42 curves for each layer. These are the ones with a meaning, by their place in the file. Lengths are in
/// the kit's units, times in seconds.
namespace eLayerCurve
{
enum Enum
{
    // Along the life of the emitter. One that never ends stays at the start.
    Births = 0, // a second
    Width = 1,
    Life = 2,
    Speed = 3,
    Jitter = 4, // part by which life and speed differ from particle to particle: 0 to 1
    Spread = 5, // degrees from the emitter's direction
    WidthJitter = 8,
    Spin = 9,  // most degrees a second, to either side; without it pictures stay upright
    Tone = 11, // part by which the darkest particles are darker: 0 to 1
    Height = 16,
    HeightJitter = 17,

    // Along the life of a particle.
    Weight = 6, // pull towards the ground, units a second squared; below 0 particles rise
    Air = 7,    // part of the speed against the air that is lost in a second
    Opacity = 10,
    WidthOverLife = 12, // times the width at birth
    HeightOverLife = 18,

    Count = 19,
};
}

class CPyroParticleLayerPrototype
{
public:
    void read(Engine::CArchive& file, const tShapes& shapes, int depth);

    const CPyroParticleParam& getCurve(eLayerCurve::Enum curve) const { return mCurves[curve]; }
    const CPyroParticleShape* getShape() const { return mShape.get(); } // null: nothing is drawn
    bool isAdditive() const { return mIsAdditive; }                     // glows instead of covering

    /// What happens to a particle at one moment of its life.
    struct sPhase
    {
        float weight, air;
        float width, height;
        CPyroParticleColorParam::tColor color;
    };
    const sPhase& getPhase(float age) const { return mPhases[uint32_t(age * (PHASE_COUNT - 1))]; } // 0 to 1

private:
    /// The curves of a particle's life are read once for all particles, in steps too short to see.
    static constexpr int PHASE_COUNT = 256;
    void fillPhases(const CPyroParticleColorParam& color);

    std::array<CPyroParticleParam, eLayerCurve::Count> mCurves;
    std::vector<sPhase> mPhases;
    std::shared_ptr<const CPyroParticleShape> mShape;
    bool mIsAdditive = false;
};

} // namespace PyroParticles
