/*
 * Reads one layer and turns the curves of a particle's life into a table of phases. What isn't
 * kept is stepped over, so that the archive ends up at the next layer. `fillPhases` has to come
 * after the curves, the heights of older files included, because it samples them.
 */
#include "pyro/CPyroParticleLayerPrototype.h"

#include "pyro/CPyroParticleEmitterPrototype.h"

#include <algorithm>

namespace PyroParticles
{

void CPyroParticleLayerPrototype::read(Engine::CArchive& file, const tShapes& shapes, int depth)
{
    if (file.readFlag())
    {
        // The id is looked up right here, so the shapes must have been read before. An unknown one
        // leaves null.
        const auto shape = std::ranges::find(shapes, file.readInt(), &CPyroParticleShape::getId);
        mShape = shape == shapes.end() ? nullptr : *shape;
    }
    file.readString(); // name
    file.skipValues(5);
    mIsAdditive = file.readInt() & 1;
    CPyroParticleColorParam color;
    color.read(file);

    // Older files know particles as high as they are wide.
    const int stored = file.version >= 0x26000 ? eLayerCurve::Count : eLayerCurve::Height;
    for (int i = 0; i < stored; i++)
        mCurves[size_t(i)].read(file);
    // Only curves 0 to 15 were read, so 16, 17 and 18 are taken from 1, 8 and 12.
    if (stored < eLayerCurve::Count)
    {
        mCurves[eLayerCurve::Height] = mCurves[eLayerCurve::Width];
        mCurves[eLayerCurve::HeightJitter] = mCurves[eLayerCurve::WidthJitter];
        mCurves[eLayerCurve::HeightOverLife] = mCurves[eLayerCurve::WidthOverLife];
    }
    fillPhases(color);

    CPyroParticleParam::skip(file, file.version >= 0x27000 ? 8 : 7);
    file.skipValues(2);
    CPyroParticleParam::skip(file, 3);
    // The result is dropped, but reading is the way past them.
    readEmitters(file, shapes, depth + 1); // those that particles carry along don't run
    file.skipValues(4);
    CPyroParticleParam::skip(file, 9);
    file.skipValues(4 * size_t(file.readCount(16))); // meshes
    file.skipValues(2);
    CPyroParticleParam::skip(file, 3);
    file.skipValues(2);
}

void CPyroParticleLayerPrototype::fillPhases(const CPyroParticleColorParam& color)
{
    mPhases.resize(PHASE_COUNT);
    for (int i = 0; i < PHASE_COUNT; i++)
    {
        // Divided by 255, so that the last entry lies at exactly 1, where `getPhase` looks for it.
        const float age = float(i) / (PHASE_COUNT - 1);
        sPhase& phase = mPhases[size_t(i)];
        phase = {getCurve(eLayerCurve::Weight).at(age), getCurve(eLayerCurve::Air).at(age),
                 getCurve(eLayerCurve::WidthOverLife).at(age), getCurve(eLayerCurve::HeightOverLife).at(age),
                 color.at(age)};
        // An opacity curve without keys gives 0 and makes the layer invisible.
        phase.color[3] *= getCurve(eLayerCurve::Opacity).at(age);
    }
}

} // namespace PyroParticles
