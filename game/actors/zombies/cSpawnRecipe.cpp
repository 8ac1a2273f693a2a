#include "game/actors/zombies/cSpawnRecipe.h"

#include "engine/core/cClassInfo.h"
#include "game/actors/fighters/cActorMovingVhc.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

cSpawnRecipe::cSpawnRecipe(const std::string& templateName)
    : cSpawnRecipe(dynamic_cast<const cNodeTemplate_Actor*>(cNodeTemplate::get(templateName)))
{}

cSpawnRecipe::cSpawnRecipe(const cNodeTemplate_Actor* kind) : mKind(kind)
{
    mClass = kind ? cClassManager::getClassInfo(kind->mClassName.c_str()) : nullptr;
    if (!mClass)
        return;

    mRadius = cLevelResourceHelper::getTemplateRadius(kind->mName);
    for (const auto& [name, value] : kind->mProperties)
        if (const auto found = std::ranges::find(mClass->mProperties, name, &cProperty::mName);
            found != mClass->mProperties.end())
            mSettings.push_back({*found, value.c_str()});
}

shared_ptr<cActor> cSpawnRecipe::make(const vec3& position, const quat& orientation) const
{
    const shared_ptr<cObject> object = mClass ? mClass->create() : nullptr;
    auto* actor = dynamic_cast<cActor*>(object.get());
    if (!actor)
        return nullptr;

    actor->setPosition(position);
    actor->setOrientation(orientation);
    for (const sSetting& setting : mSettings)
        setting.property->fromString(actor, setting.value);
    if (auto* mover = dynamic_cast<cActorMovingVhc*>(actor))
    {
        mover->snapToGroundAtCreate();
        mover->setShadowCasterTemplate(mKind->mName);
    }
    return actor;
}

void cSpawnRecipe::release(cActor* actor, cGameWorld* world) const
{
    if (!actor)
        return;
    auto* run = dynamic_cast<cGameWorldZoduzoruzi*>(world);
    if (run && run->isVirtualizationEnabled())
        return run->addActorAsVirtual(actor, mRadius);

    world->addActor(actor);
    if (run)
        run->tuneActorForDifficulty(actor);
}

// --- where ----------------------------------------------------------------------------------------------------------

vec3 spotInEllipse(float radiusX, float radiusZ, const vec3& dice)
{
    const float angle = TWO_PI * dice.x; // the roots below keep the spots from crowding in the middle
    return {radiusX * std::sqrt(dice.y) * std::cos(angle), 0.0f, -radiusZ * std::sqrt(dice.z) * std::sin(angle)};
}

static constexpr uint32_t SEED_FOR_ZERO = 0xf1352465; // which would stay 0 for ever
static constexpr uint32_t MULTIPLIER = 16807;

cSpawnPoints::cSpawnPoints(const vec3& min, const vec3& max, uint32_t seed)
    : mCenter(flat(min + max) * 0.5f), mSize(Zelk::max(max - min, min - max)), mState(seed ? seed : SEED_FOR_ZERO)
{}

vec3 cSpawnPoints::nextInBox()
{
    return mCenter + vec3{(roll() - 0.5f) * mSize.x, 0.0f, (roll() - 0.5f) * mSize.z};
}

vec3 cSpawnPoints::nextInEllipse()
{
    return mCenter + spotInEllipse(0.5f * mSize.x, 0.5f * mSize.z, {roll(), roll(), roll()});
}

float cSpawnPoints::roll()
{
    mState *= MULTIPLIER;
    return float(mState >> 9) * 0x1p-23f; // its top 23 bits
}
