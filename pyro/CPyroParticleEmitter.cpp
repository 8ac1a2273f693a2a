/*
 * Moves, creates and draws the particles of one running emitter, whose prototype is shared and
 * never changed here. In each frame Move comes first, then Prepare adds births, and Render shows
 * the result; Move and Prepare pass on through two flags whether the emitter was already emitting.
 * Curves are read once, at birth, by the emitter's moment, while phases are looked up by the
 * particle's age for as long as it lives. Each entry of mLayers belongs to the prototype's layer
 * of the same index.
 */
#include "pyro/CPyroParticleEmitter.h"

#include "pyro/CPyroParticleLibrary.h"

#include <algorithm>
#include <limits>
#include <numbers>
#include <numeric>

namespace PyroParticles
{

constexpr float FULL_TURN = 2.0f * std::numbers::pi_v<float>;
constexpr float DEGREES_TO_RADIANS = FULL_TURN / 360.0f;

static CVector3 getPerpendicular(const CVector3& v)
{
    // Swaps two components and negates one, which gives a right angle. The component left out must
    // not hold nearly all the length, or the division would be by almost zero: straight up, (0, 1,
    // 0), takes the second form and gives (0, 0, 1).
    const CVector3 side = std::abs(v.y) < 0.9f ? CVector3{-v.z, 0.0f, v.x} : CVector3{0.0f, -v.z, v.y};
    return side * (1.0f / std::sqrt(side.x * side.x + side.y * side.y + side.z * side.z));
}

CPyroParticleEmitter::CPyroParticleEmitter(std::shared_ptr<const CPyroParticleEmitterPrototype> prototype,
                                           const CPyroParticleLibrary& library, uint32_t seed)
    : mPrototype(std::move(prototype)), mLibrary(library), mLayers(mPrototype->getLayers().size()), mRandom(seed)
{}

void CPyroParticleEmitter::SetCameraMatrix(const CVector3 rows[3])
{
    mRight = rows[0];
    mUp = rows[1];
    mBack = rows[2];
}

bool CPyroParticleEmitter::HasParticles() const
{
    return std::ranges::any_of(mLayers, [](const sLayer& layer) { return !layer.particles.empty(); });
}

float CPyroParticleEmitter::random(float from, float to)
{
    return std::uniform_real_distribution<float>(from, to)(mRandom);
}

// --- moving ---------------------------------------------------------------------------------------------------------

void CPyroParticleEmitter::Move(float dt)
{
    // Prepare sets the flag again if it emits. After a pause it thus starts at the new place, and
    // draws no trail from the old one.
    mWasEmitting = std::exchange(mIsEmitting, false);
    for (size_t i = 0; i < mLayers.size(); i++)
        if (!mLayers[i].particles.empty())
            move(mLayers[i].particles, mPrototype->getLayers()[i], dt);
}

void CPyroParticleEmitter::move(std::vector<sParticle>& particles, const tPrototype& prototype, float dt) const
{
    for (size_t i = 0; i < particles.size();)
    {
        sParticle& particle = particles[i];
        // Age runs from 0 to 1, and aging is the share of a life per second: a particle that lives
        // 2 seconds has 0.5 and gains 0.05 in a step of 0.1.
        particle.age += particle.aging * dt;
        if (particle.age >= 1.0f)
        {
            particle = particles.back(); // pictures have an order of their own
            particles.pop_back();
            // The index stays, because the particle that was moved here hasn't had its turn yet.
            continue;
        }
        const tPrototype::sPhase& phase = prototype.getPhase(particle.age);
        // The cap keeps a long frame from overshooting the wind. With air 4, a step of 0.1 closes
        // 40% of the difference; one of 0.5 would close 200% and is held at all of it.
        particle.speed += (mWind - particle.speed) * std::min(phase.air * dt, 1.0f);
        particle.speed.y -= phase.weight * dt;
        // Places are stored with the scale in them, speeds without it.
        particle.place += particle.speed * (mScale * dt);
        particle.angle += particle.spin * dt;
        i++;
    }
}

// --- births ---------------------------------------------------------------------------------------------------------

float CPyroParticleEmitter::getMoment() const
{
    return mPrototype->isEndless() ? 0.0f : mEmitted / mPrototype->getLife();
}

void CPyroParticleEmitter::Prepare(float dt, const CVector3& place, bool isEmitting)
{
    // The last step is cut to what is left of the life: with 1.95 of 2 seconds emitted, a step of
    // 0.1 becomes 0.05. An emitter without any life stops here, before getMoment would divide by
    // it.
    const float step = mPrototype->isEndless() ? dt : std::min(dt, mPrototype->getLife() - mEmitted);
    if (!isEmitting || step <= 0.0f)
        return;
    const CVector3 from = mWasEmitting ? mLastPlace : place;
    for (size_t i = 0; i < mLayers.size(); i++)
        emit(mLayers[i], mPrototype->getLayers()[i], step, from, place);
    // Only after the loop, so that all layers see the same moment, the one at the start of the
    // step.
    mEmitted += step;
    mLastPlace = place;
    mIsEmitting = true;
}

/// Spreads the births evenly over the step and over the way that the emitter went in it.
void CPyroParticleEmitter::emit(sLayer& layer, const tPrototype& prototype, float dt, const CVector3& from,
                                const CVector3& to)
{
    const float moment = getMoment();
    const float births = std::max(prototype.getCurve(eLayerCurve::Births).at(moment) * dt, 0.0f);
    // The fraction of a birth carries over to the next step. With 0.3 left and 1.2 new ones, 1.5
    // are due: one is born now and 0.5 stays. Births beyond the room are dropped, not carried
    // over.
    const float alreadyDue = std::exchange(layer.unborn, 0.0f);
    const float due = alreadyDue + births;
    const auto room = float(MOST_PARTICLES - layer.particles.size());
    const float count = std::min(std::floor(due), room);
    layer.unborn = due - std::floor(due);

    for (float number = 1.0f; number <= count; number++)
    {
        // The first of them is due when the carried part has grown to 1: (1 - 0.3) / 1.2 is 0.58
        // of the step. Without births less than 1 is due, so the loop doesn't run and nothing is
        // divided by zero.
        const float when = std::min((number - alreadyDue) / births, 1.0f); // part of the step
        sParticle particle = createParticle(prototype, moment);
        // A particle born within the step has already lived and flown for the rest of it. Move
        // sees it only in the next frame.
        particle.age = particle.aging * dt * (1.0f - when);
        particle.place = (particle.place + from + (to - from) * when + particle.speed * (dt * (1.0f - when))) * mScale;
        if (particle.age < 1.0f)
            layer.particles.push_back(particle);
    }
}

CPyroParticleEmitter::sParticle CPyroParticleEmitter::createParticle(const tPrototype& prototype, float moment)
{
    const auto at = [&](eLayerCurve::Enum curve) { return prototype.getCurve(curve).at(moment); };

    sParticle particle = {};
    const float alongWidth = random(-0.5f, 0.5f), alongHeight = random(-0.5f, 0.5f);
    // Somewhere on a rectangle around the emitter. The place is relative and unscaled until emit
    // adds the emitter's own.
    particle.place = mShapeAxis * (mPrototype->getWidth().at(moment) * alongWidth) +
                     cross(mDirection, mShapeAxis) * (mPrototype->getHeight().at(moment) * alongHeight);

    const float haste = std::clamp(at(eLayerCurve::Jitter), 0.0f, 0.9f) * random(-1.0f, 1.0f); // never at rest
    particle.speed = chooseDirection(at(eLayerCurve::Spread)) * (at(eLayerCurve::Speed) * (1.0f + haste));
    // The same haste shortens the life, so all fly about equally far: speed 10 for 2 seconds
    // covers 20, and with haste 0.5 it is 15 for 1.33 seconds. The lower limit keeps a life of
    // zero from dividing by zero.
    particle.aging = (1.0f + haste) / std::max(at(eLayerCurve::Life), 0.001f); // the quick ones die first

    // One number for both sides, so that with equal jitter a particle keeps its proportions.
    const float growth = random(-1.0f, 1.0f);
    particle.width = at(eLayerCurve::Width) * (1.0f + at(eLayerCurve::WidthJitter) * growth);
    particle.height = at(eLayerCurve::Height) * (1.0f + at(eLayerCurve::HeightJitter) * growth);

    particle.spin = at(eLayerCurve::Spin) * DEGREES_TO_RADIANS * random(-1.0f, 1.0f);
    // Without spin the angle stays 0, the picture stands upright and writeQuad skips the rotation.
    if (particle.spin != 0.0f)
        particle.angle = random(0.0f, FULL_TURN);
    particle.tone = 1.0f - at(eLayerCurve::Tone) * random(0.0f, 1.0f);
    // Any number will do, since writeQuad reduces it to the count of frames.
    particle.frame = mRandom();
    return particle;
}

/// Anywhere in the cone around the emitter's direction.
CVector3 CPyroParticleEmitter::chooseDirection(float spread)
{
    // The tilt is measured from the axis, so a spread of 30 gives a cone 60 degrees wide.
    const float tilt = spread * DEGREES_TO_RADIANS * std::sqrt(random(0.0f, 1.0f)); // the root fills the cone evenly
    const float turn = random(0.0f, FULL_TURN);
    const CVector3 side = getPerpendicular(mDirection);
    const CVector3 aside = side * std::cos(turn) + cross(mDirection, side) * std::sin(turn);
    return mDirection * std::cos(tilt) + aside * std::sin(tilt);
}

// --- drawing --------------------------------------------------------------------------------------------------------

void CPyroParticleEmitter::Render() const
{
    for (size_t i = 0; i < mLayers.size(); i++)
    {
        const tPrototype& prototype = mPrototype->getLayers()[i];
        // A layer without a texture is only left out of the picture. Its particles go on moving.
        if (!mLayers[i].particles.empty() && prototype.getShape() && prototype.getShape()->getTexture())
            render(mLayers[i].particles, prototype);
    }
}

/// The particles' numbers, far ones first, so that near ones cover them. The cloud is cut into slices too thin to see,
/// which takes a fraction of the time of an exact order.
CPyroParticleEmitter::tOrder CPyroParticleEmitter::sortByDepth(const std::vector<sParticle>& particles) const
{
    constexpr size_t SLICE_COUNT = 256;
    // Arrays of fixed size are enough because emit never lets a layer grow past MOST_PARTICLES.
    float nearness[MOST_PARTICLES];
    float farthest = std::numeric_limits<float>::max(), nearest = -farthest;
    for (size_t i = 0; i < particles.size(); i++)
    {
        nearness[i] = dot(particles[i].place, mBack);
        farthest = std::min(farthest, nearness[i]);
        nearest = std::max(nearest, nearness[i]);
    }

    // The farthest particle gets slice 0 and the nearest 255. For depths from -10 to 0 that is
    // 25.5 slices per unit, and -5 falls into slice 127. The lower limit serves a cloud without
    // depth, which lands in slice 0.
    const float slicesPerUnit = float(SLICE_COUNT - 1) / std::max(nearest - farthest, 1e-6f);
    uint8_t slices[MOST_PARTICLES];
    uint16_t begins[SLICE_COUNT + 1] = {};
    for (size_t i = 0; i < particles.size(); i++)
    {
        slices[i] = uint8_t((nearness[i] - farthest) * slicesPerUnit);
        // Counted one place further on, so that the sums give the number of particles in all
        // slices before: slices 2, 0, 2 lead to begins 0, 1, 1, 3 and to the order 1, 0, 2.
        begins[slices[i] + 1]++;
    }
    std::partial_sum(std::begin(begins), std::end(begins), begins);

    // Only as many entries are filled as there are particles; the rest must not be read.
    tOrder order;
    for (size_t i = 0; i < particles.size(); i++)
        order[begins[slices[i]]++] = uint16_t(i);
    return order;
}

void CPyroParticleEmitter::render(const std::vector<sParticle>& particles, const tPrototype& prototype) const
{
    PyroGraphics::IDevice& device = mLibrary.getDevice();
    PyroGraphics::IVertexBuffer2& buffer = mLibrary.getVertexBuffer();
    device.SetBlendFunc(PyroGraphics::SourceAlpha,
                        prototype.isAdditive() ? PyroGraphics::One : PyroGraphics::InverseSourceAlpha);

    const tOrder order = sortByDepth(particles);
    constexpr size_t MOST_QUADS = CPyroParticleLibrary::GetMaxRenderParticleQuads();
    PyroGraphics::CVertex vertices[4 * MOST_QUADS];
    // The buffer holds a limited number of quads, so a large layer takes several draws, still from
    // far to near.
    for (size_t done = 0; done < particles.size(); done += MOST_QUADS)
    {
        const size_t count = std::min(particles.size() - done, MOST_QUADS);
        for (size_t i = 0; i < count; i++)
            writeQuad(particles[order[done + i]], prototype, vertices + 4 * i);
        buffer.CopyBufferSubData(vertices, int(4 * count));
        device.SetTexture(prototype.getShape()->getTexture()); // each draw forgets it
        device.RenderQuads2(buffer, int(count));
    }
}

void CPyroParticleEmitter::writeQuad(const sParticle& particle, const tPrototype& prototype,
                                     PyroGraphics::CVertex* corners) const
{
    const tPrototype::sPhase& phase = prototype.getPhase(particle.age);
    const auto& frames = prototype.getShape()->getFrames();
    const auto frameCount = uint32_t(frames.size());
    // Runs through all frames once in a life, from a random start: with 8 frames, the number 13
    // and age 0.5 it is (13 + 4) % 8 = 1. The shape needs at least one frame.
    const auto& frame = frames[(particle.frame + uint32_t(particle.age * float(frameCount))) % frameCount];

    const auto pack = [&](int channel, float tone) {
        // A tint may push the value out of range, so it is clamped before it is rounded into its
        // byte. Channel 0 takes the lowest byte; tone darkens the colors but not channel 3.
        const float value = phase.color[size_t(channel)] * mTint[size_t(channel)] * tone * 255.0f;
        return uint32_t(int(std::clamp(value, 0.0f, 255.0f) + 0.5f)) << (8 * channel);
    };
    const uint32_t color = pack(0, particle.tone) | pack(1, particle.tone) | pack(2, particle.tone) | pack(3, 1.0f);

    CVector3 right = mRight, up = mUp;
    if (particle.angle != 0.0f)
    {
        const float c = std::cos(particle.angle), s = std::sin(particle.angle);
        right = mRight * c + mUp * s;
        up = mUp * c - mRight * s;
    }
    // Half the size, because the corners are measured from the middle.
    right = right * (0.5f * mScale * particle.width * phase.width);
    up = up * (0.5f * mScale * particle.height * phase.height);

    const auto write = [&](const CVector3& corner, float u, float v) {
        *corners++ = {corner.x, corner.y, corner.z, 1.0f, color, u, v};
    };
    // The corners go around the quad, and `write` moves on by one vertex each time, so the order
    // of these calls is the order in the buffer.
    write(particle.place - right - up, frame.u0, frame.v1);
    write(particle.place + right - up, frame.u1, frame.v1);
    write(particle.place + right + up, frame.u1, frame.v0);
    write(particle.place - right + up, frame.u0, frame.v0);
}

} // namespace PyroParticles
