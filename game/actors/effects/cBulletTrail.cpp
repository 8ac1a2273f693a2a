/*
 * Stretches a prism into a streak and flies it along a straight line at constant speed. `create`
 * derives the travel time from the distance and places the streak at once; `update` then adds up
 * time and places it anew until that time is reached.
 */
#include "game/actors/effects/cBulletTrail.h"

#include "engine/core/scalar.h"
#include "engine/render/cRenderNodeModel.h"
#include "engine/render/cRenderPrimitives.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

static constexpr float SPEED = 70.0f;                    // metres a second
static constexpr float LENGTH = 1.5f, THICKNESS = 0.25f; // metres

cBulletTrail::cBulletTrail() = default;
cBulletTrail::~cBulletTrail() = default;

float cBulletTrail::create(cGameWorld* world, const vec3& start, const vec3& end, const vec3& color)
{
    mStart = start;
    mEnd = end;
    mTravelTime = length(end - start) / SPEED;

    cRenderResMaterial material("");
    material.loadDefault();
    material.setUniform("diffuseColor", color.x, color.y, color.z, 0.0f, true);
    mNode = std::make_unique<cRenderNodeModel>(world->mRenderWorld.get(), cRenderPrimitives::prism());
    mNode->setMaterial(material);
    place();
    return mTravelTime;
}

void cBulletTrail::update(float dt)
{
    if (isFinished() || !mNode)
        return;
    mElapsed += dt;
    place();
}

void cBulletTrail::place()
{
    // Equal start and end give a travel time of 0, which counts as finished, so nothing is divided
    // by 0.
    const float progress = isFinished() ? 1.0f : mElapsed / mTravelTime;
    const vec3 streak = normalizedOr(mEnd - mStart, {}) * LENGTH;
    // At progress 0 the head is at the start and the tail 1.5 metres behind it.
    const vec3 head = mix(mStart, mEnd + streak, progress); // in the end the tail is on the target
    mNode->setTransformMatrix(cRenderPrimitives::transformPrism(head - streak, head, THICKNESS).m);
}
