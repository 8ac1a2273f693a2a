/*
 * Gives an actor health and carries out its destruction in two stages. Blows and the script's
 * removal only lower the health, and the next update finds it at 0, calls imDestroyed and marks
 * the actor as DESTROYED. Collisions are likewise only noted and then dealt with in update, where
 * the hit event is raised and struck projectiles are taken. Creation also serves for waking, so
 * state that must last, such as the orientation, is saved on destruction. The health bar is
 * optional, and its functions do nothing without one.
 */
#include "game/level/objects/cActorDestroyable.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/effects/cMeshParticleSystem.h"
#include "game/actors/explosives/cActorProjectile.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/level/objects/cVoxelCarver.h"
#include "game/worlds/gameplay/cCollisionInfo.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr float HARD_HIT = 8500.0f; // newtons
constexpr float BONUS_FACTOR = 1.2f;
constexpr float SPENT_SPEED = 1.0f; // metres a second: what was thrown is harmless below it

// The blast of one that a script removes.
constexpr float REMOVAL_RADIUS = 10.0f; // metres
constexpr float REMOVAL_FORCE = 300.0f;
constexpr int REMOVAL_DAMAGE = 300;

constexpr uint16_t SCENERY_MASK = 0xff & ~eCollisionGroup::Trigger; // of the first eight groups
constexpr uint16_t BULLET_STOPPER_MASK = SCENERY_MASK | eCollisionGroup::LineOfFire;

constexpr float BAR_SHOW_TIME = 1.5f; // seconds
constexpr float BAR_FADE_TIME = 0.5f; // seconds
constexpr sGuiVec2 OFF_SCREEN = {-10000.0f, -10000.0f};

} // namespace

void cActorDestroyable::registerClass()
{
    using T = cActorDestroyable;
    cClassInfo& info = addClass();
    info.property("Health", &T::getHealth, &T::setHealth).setGroup("GameLogic");
    info.property("Side", &T::getSide, &T::setSide).setGroup("GameLogic");
    info.property("Targetable", &T::getTargetable, &T::setTargetable).setGroup("GameLogic");
    info.property("NonWalkableArea", &T::getNonWalkableArea, &T::setNonWalkableArea).setGroup("GameLogic");
    info.property("CanBeCarried", &T::getCanBeCarried, &T::setCanBeCarried).setGroup("GameLogic");
    info.property("ExplodeOnScriptRemove", &T::getExplodeOnScriptRemove, &T::setExplodeOnScriptRemove)
        .setGroup("GameLogic");
    info.property("AnimFile", &T::getAnimFile, &T::setAnimFile);
    info.property("SpawnChance", &T::getSpawnChance, &T::setSpawnChance).setGroup("GameLogic");
    info.property("HpBarYOffset", &T::getHpBarYOffset, &T::setHpBarYOffset);
    info.property("BulletStopper", &T::getBulletStopper, &T::setBulletStopper).addFlags(cAttributes::EditorFlag4);
    info.event("Hit", &T::mHitEvent);
    info.event("Destroyed", &T::mDestroyedEvent);
    info.action("remove", &T::remove);
}

cActorDestroyable::cActorDestroyable() = default;
cActorDestroyable::~cActorDestroyable() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void cActorDestroyable::create(cGameWorld* world)
{
    cActorCubicMesh::create(world);
    // Later creations are wakings, for which the animation queue keeps the file it has.
    if (mFirstCreation)
        mAnimation.setAnimationFile(mAnimFile.c_str());
    destroyMeshParticles(); // it may be created anew without having been destroyed
    setCollisionFiltering();

    if (mRenderNode)
    {
        const bbox2 box = mRenderNode->getLocalAABB();
        measureBox({box.min * mScale, box.max * mScale});
    }
    mFirstCreation = false;
}

void cActorDestroyable::createRenderNode()
{
    cActorCubicMesh::createRenderNode();
    // The base class has just replaced model and voxels, so the queue must be given the new model,
    // and a carver made for the old voxels must go.
    mAnimation.setRenderNode(mRenderNode.get());
    mCarver.reset();
}

void cActorDestroyable::measureBox(const bbox2& box)
{
    mBoxSize = box.max - box.min;
    mBoxCenter = (box.min + box.max) * 0.5f;
    // On each axis this takes the side farther from the origin. A box from -1, 0, -2 to 3, 4, 2
    // gives 3, 4, 2 and so a radius of about 5.39.
    const vec3 farthestCorner = max(max(box.min, -box.min), max(box.max, -box.max));
    // The radius starts at 1 and only grows, so a smaller box measured later does not reduce it.
    mBoundingRadius = std::max(mBoundingRadius, length(farthestCorner));
    mVirtualization.mRadius = mBoundingRadius;
}

void cActorDestroyable::destroy()
{
    // This has to be read before the base class destroys the actor. While the body lives, only the
    // position is copied from it, not the rotation.
    if (mBody)
        mOrientation = toEngine(mBody->getMatrix().getRotation()); // it wakes as it lay
    cActorCubicMesh::destroy();
    mAnimation.setRenderNode(nullptr);
    mCarver.reset();
    destroyMeshParticles();
    removeHpSlider();
}

void cActorDestroyable::update(float dt)
{
    if (!mReferencesDone)
        checkActorRefs();
    cActorCubicMesh::update(dt);
    mAnimation.update(dt);

    // However many hard hits came since the last update, the event is raised once.
    if (std::exchange(mHitPending, false))
        mHitEvent.raise(mWorld);
    takeProjectiles();
    if (mDebris)
        mDebris->update(dt);

    // Exactly 0 is meant: addDamage stops there and DESTROYED is far below, so a destroyed actor
    // doesn't come through here again.
    if (mHealth == 0)
    {
        imDestroyed();
        // This overwrites whatever health an override of imDestroyed may have left.
        mHealth = DESTROYED;
    }
    checkVirtuality();

    // Comparing squares avoids a root. Only the flag is cleared, and the damage keeps its value.
    if (mThrown && mBody && mBody->getLinearVelocity().length2() < square(SPENT_SPEED))
        mThrown = false;
}

void cActorDestroyable::checkVirtuality()
{
    if (!mCarried)
        mVirtualization.checkVirtuality(this, mWorld, mBody.get(), mPosition);
}

void cActorDestroyable::handleHit(cCollisionInfo& info, cActor* other)
{
    if (!other)
        return;
    if (info.force > HARD_HIT)
        mHitPending = true;

    auto* projectile = mDeformable ? dynamic_cast<cActorProjectile*>(other) : nullptr;
    // A projectile may touch the actor several times between two updates but is listed once. The
    // pointer is weak, because the projectile can be gone by the time it is taken.
    if (projectile && std::ranges::count(mStruckProjectiles, projectile, &weak_ptr<cActorProjectile>::get) == 0)
        mStruckProjectiles.emplace_back(projectile);
}

cObject* cActorDestroyable::getComponent_(const cClassInfo* type)
{
    return type == cComponentVirtualization::mClassInfo ? &mVirtualization : nullptr;
}

// --- harm -----------------------------------------------------------------------------------------------------------

int cActorDestroyable::addDamage(int damage, const vec3& position, cActorDestroyable* attacker, int bonus)
{
    // Without this, a blow to a destroyed actor would lift its health from -1000 to 0 through the
    // clamp below, and it would be destroyed a second time.
    if (!isAlive())
        return 0;
    // Only the sign of the bonus matters. A damage of 12 becomes 14.4 and is cut to 14. An armour
    // of 10 then leaves 4, and one of 20 still lets 1 through.
    if (bonus > 0)
        damage = int(float(damage) * BONUS_FACTOR);

    const int dealt = std::max(damage - mArmour, 1);
    mHealth = std::max(mHealth - dealt, 0);
    mDamaged = true;
    // This may be more than the health that was left: a blow of 20 to an actor with 3 answers 20.
    return dealt;
}

void cActorDestroyable::remove()
{
    if (mHealth == DESTROYED)
        return;
    // The destruction itself happens in update, so a sleeping actor is woken for it.
    mVirtualization.wake(this);
    // The health is 0 before the blast goes off, so addDamage ignores any harm the blast does to
    // this actor.
    mHealth = 0;
    if (cGameWorldZoduzoruzi* world = getGameplayWorld(); world && mExplodeOnScriptRemove)
        world->explosionOccured(
            {.center = mPosition, .radius = REMOVAL_RADIUS, .force = REMOVAL_FORCE, .damage = REMOVAL_DAMAGE});
}

void cActorDestroyable::imDestroyed()
{
    if (cGameWorldZoduzoruzi* world = getGameplayWorld())
        world->destroyableDestroyed(this);
    else
        removeFromWorld();
    // Listeners hear of it after the world has dealt with the actor.
    mDestroyedEvent.raise(mWorld);
}

// --- body -----------------------------------------------------------------------------------------------------------

void cActorDestroyable::recreatePhysics()
{
    if (!mBody && mWorld)
    {
        createPhysics();
        // A body without mass is static and has nothing to wake for.
        if (mBody && mBody->getMass() > 0.0f)
            mBody->wake();
    }
    // The filtering is set again even when the body was already there.
    setCollisionFiltering();
}

void cActorDestroyable::removePhysics()
{
    mBody.reset();
}

void cActorDestroyable::setCollisionFiltering()
{
    if (!mBody)
        return;
    if (mBulletStopper)
        mBody->setCollisionFiltering(eCollisionGroup::Scenery | eCollisionGroup::BulletStopper, BULLET_STOPPER_MASK);
    else
        mBody->setCollisionFiltering(eCollisionGroup::Scenery, SCENERY_MASK);
}

float cActorDestroyable::getVelocityVector(vec3& direction) const
{
    direction = {};
    return 0.0f;
}

void cActorDestroyable::setThrown(int damage)
{
    mThrown = true;
    mThrownDamage = damage;
}

void cActorDestroyable::clearThrown()
{
    mThrown = false;
    mThrownDamage = 1;
}

// --- health bar -----------------------------------------------------------------------------------------------------

void cActorDestroyable::addHpSlider(const char* image, float width, float height)
{
    cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || world->mEditMode)
        return;
    removeHpSlider();
    // The bar waits off the screen, since its place is first worked out in updateHpSlider.
    mHpSlider = addBar(world->mView.getViewPort(), image, {width, height}, {.at = OFF_SCREEN});
    hideHpSlider();
    world->addToHpComponentUpdateList(this);
}

void cActorDestroyable::removeHpSlider()
{
    if (mHpSlider)
        mHpSlider->removeFromParent();
    mHpSlider.reset();
}

void cActorDestroyable::updateHpSlider()
{
    // The flag is used up even when there is no bar, in which case showHpSlider returns at once.
    if (std::exchange(mDamaged, false))
        showHpSlider(BAR_SHOW_TIME);
    const cGameWorldZoduzoruzi* world = mHpSlider ? getGameplayWorld() : nullptr;
    if (!world)
        return;

    float x, y;
    const bool ahead = world->mView.getCamera().project(mPosition + Y_AXIS * (mBoxSize.y + mHpBarYOffset), x, y);
    const sGuiVec2 window = guiManager().getWindowSize();
    // The projection gives fractions of the window: 0.5 and 0.25 in one of 1280 by 720 become 640
    // and 180. For a point that is not ahead of the camera they are not used.
    mHpSlider->setPosition(ahead ? sGuiVec2{x * window.x, y * window.y} : OFF_SCREEN);
    mHpSlider->setValue(getHealthNormalized());
}

void cActorDestroyable::showHpSlider(float seconds)
{
    if (!mHpSlider)
        return;
    // A fade still running from an earlier blow would go on dimming the bar. Stopping it gives the
    // new blow its full time, followed by half a second of fading.
    mHpSlider->stopAllActions();
    mHpSlider->setOpacity(1.0f);
    mHpSlider->runAction(after(seconds, fadeTo(BAR_FADE_TIME, 0.0f)));
}

void cActorDestroyable::hideHpSlider()
{
    if (!mHpSlider)
        return;
    mHpSlider->stopAllActions();
    mHpSlider->setOpacity(0.0f);
}
