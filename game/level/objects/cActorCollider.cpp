/*
 * Makes a trigger out of a wall mesh and records a box stretched by its own factors. Both creation
 * and update go past cActorDestroyable, so what they still need of it is repeated here.
 */
#include "game/level/objects/cActorCollider.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/world/cGameWorld.h"

using namespace Zelk;

void cActorCollider::registerClass()
{
    addClass().property("ScaleMod", &cActorCollider::getScaleMod, &cActorCollider::setScaleMod);
}

cActorCollider::cActorCollider()
{
    mKind = eActorKind::Collider;
    mNonWalkableArea = true;
    mRenderModelFilename = "editor/models/Invisible_wall.h3d";
    mPhysicsFilename = "editor/models/Invisible_wall.xml";
}

void cActorCollider::create(cGameWorld* world)
{
    cActorCubicMesh::create(world);
    if (mRenderNode)
    {
        // With a scale of 2 and factors of 1, 3, 1, a mesh from -1 to 1 on each axis gives a box
        // of 4 by 12 by 4.
        const matrix4 stretch({}, {}, mScaleMod * mScale);
        const bbox2 box = mRenderNode->getLocalAABB();
        measureBox({stretch * box.min, stretch * box.max});
    }
    if (mBody)
        mBody->setTrigger();
    if (!world->mShowLogic)
        setVisible(false);
    // cActorDestroyable::create would clear this, but it is not called.
    mFirstCreation = false;
}

void cActorCollider::update(float dt)
{
    if (mBody)
    {
        const btTransform place = mBody->getMatrix();
        mPosition = toEngine(place.getOrigin());
        if (mRenderNode)
            moveModel(*mRenderNode, toModelMatrix(place, mScaleMod * mScale));
    }
    checkVirtuality();
}
