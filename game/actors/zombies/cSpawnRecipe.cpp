/*
 * Turns a template into finished actors in steps: the constructor resolves class and properties,
 * makePlain creates an actor and fills it from them, make adds shadow and ground, and release
 * hands it to a world. A recipe without template or class stays usable and gives null actors.
 */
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

    // A property that the class doesn't have is skipped. The value stays a pointer into the
    // template's string, so the template must outlive the recipe unchanged.
    for (const auto& [name, value] : kind->mProperties)
        if (const auto found = std::ranges::find(mClass->mProperties, name, &cProperty::mName);
            found != mClass->mProperties.end())
            mSettings.push_back({*found, value.c_str()});
}

float cSpawnRecipe::getRadius() const
{
    return mKind ? cLevelResourceHelper::getTemplateRadius(mKind->mName) : 0.0f;
}

shared_ptr<cActor> cSpawnRecipe::makePlain(const vec3& position, std::optional<quat> orientation) const
{
    const shared_ptr<cObject> object = mClass ? mClass->create() : nullptr;
    auto* actor = dynamic_cast<cActor*>(object.get());
    if (!actor)
        return nullptr;

    actor->setPosition(position);
    if (orientation)
        actor->setOrientation(*orientation);
    for (const sSetting& setting : mSettings)
        setting.property->fromString(actor, setting.value);
    return actor;
}

shared_ptr<cActor> cSpawnRecipe::make(const vec3& position, std::optional<quat> orientation) const
{
    shared_ptr<cActor> actor = makePlain(position, orientation);
    // A null actor fails both casts and is returned as it is. With an actor there is also a
    // template, since mClass is only set from one.
    if (auto* mesh = dynamic_cast<cActorCubicMesh*>(actor.get()))
        mesh->setShadowCasterTemplate(mKind->mName);
    if (auto* mover = dynamic_cast<cActorMovingVhc*>(actor.get()))
        mover->snapToGroundAtCreate();
    return actor;
}

void cSpawnRecipe::release(cActor* actor, cGameWorld* world) const
{
    if (!actor)
        return;
    auto* run = dynamic_cast<cGameWorldZoduzoruzi*>(world);
    // The sleepers take the actor instead of the world, so neither addActor nor the tuning below
    // is called here.
    if (run && run->mSleepers.isVirtualizationEnabled())
        return run->mSleepers.addActorAsVirtual(actor, getRadius());

    world->addActor(actor);
    if (run)
        run->tuneActorForDifficulty(actor);
}
