#include "game/level/objects/cActorDestroyableContainer.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/cornerCollision.h"
#include "game/data/records/eCollactableItem.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

static constexpr int HEALTH = 10;
static constexpr int BURSTING_DAMAGE = 1000;
static constexpr float PLAYER_RANGE = 20.0f; // metres: loot is not spilled where nobody picks it up

void cActorDestroyableContainer::registerClass()
{
    using T = cActorDestroyableContainer;
    cClassInfo& info = addClass();
    info.property("ResourceType", &T::getResourceType, &T::setResourceType)
        .setGroup("GameLogic")
        .editorEnum({{"Any", ANY},
                     {"Money", eCollactableItem::Money},
                     {"Water", eCollactableItem::Water},
                     {"Food", eCollactableItem::Food},
                     {"Meds", eCollactableItem::Medicine},
                     {"Cloth", eCollactableItem::Cloth},
                     {"Metal", eCollactableItem::Metal},
                     {"Wood", eCollactableItem::Wood},
                     {"Tool", eCollactableItem::Tool},
                     {"Wire", eCollactableItem::Wire},
                     {"Explosive", eCollactableItem::Explosive}});
    info.property("ResourceCount", &T::getResourceCount, &T::setResourceCount).setGroup("GameLogic");
    info.property("ContainerSize", &T::getContainerSize, &T::setContainerSize).setGroup("GameLogic");
}

cActorDestroyableContainer::cActorDestroyableContainer()
{
    mKind = eActorKind::Container;
    mHealth = HEALTH;
}

void cActorDestroyableContainer::create(cGameWorld* world)
{
    cActorDestroyable::create(world);
    if (mBody)
        meetTerrainWithCorners(*mBody);
}

void cActorDestroyableContainer::handleHit(cCollisionInfo& info, cActor* other)
{
    cActorDestroyable::handleHit(info, other);
    if (!isAlive() || !dynamic_cast<cActorMesh*>(other))
        return;
    const cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (world && !world->mEditMode &&
        lengthSquared(other->getPosition() - world->getPlayerPos()) < square(PLAYER_RANGE))
        burst();
}

void cActorDestroyableContainer::inExplosionArea(const vec3& center, float radius, float distance, float force,
                                                 int damage, bool spin)
{
    if (!isCarried())
        burst();
}

void cActorDestroyableContainer::imDestroyed()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world)
        return removeFromWorld();
    world->destroyableDestroyed(this);
    world->containerDestroyed(this);
}

void cActorDestroyableContainer::burst()
{
    addDamage(BURSTING_DAMAGE, {}, nullptr, 0);
}
