/*
 * Takes a decal from the lightmapper at creation, moves it with the hidden model and gives it back
 * on destruction. The model's world matrix supplies the point and the direction, and the height
 * comes from the terrain, except right after the actor itself has been placed.
 */
#include "game/level/objects/cActorDecalProjector.h"

#include "engine/core/cClassInfo.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/worlds/cGameWorldHmap.h"

using namespace Zelk;

static constexpr uint32_t UNTINTED = 0xffffffff;

static cLightmapper& lightmapper()
{
    // The lightmapper must exist before an actor of this class is created.
    return *cSingleton<cLightmapper>::mSingleton;
}

void cActorDecalProjector::registerClass()
{
    using T = cActorDecalProjector;
    addClass().property("DecalTemplate", &T::getDecalTemplate, &T::setDecalTemplate).addFlags(cAttributes::EditorFlag4);
}

cActorDecalProjector::cActorDecalProjector() : mDecal(cLightmapper::NONE)
{
    mRenderModelFilename = "editor/models/group.h3d";
}

void cActorDecalProjector::create(cGameWorld* world)
{
    cActorMesh::create(world);
    setVisible(false);
    mDecal = lightmapper().createDecal(mDecalTemplate, UNTINTED);
    placeDecal(/*onGround*/ true); // one that wakes is drawn before its first update
}

void cActorDecalProjector::destroy()
{
    cActorMesh::destroy();
    // The handle is cleared in the same step, so destroying the actor twice returns the decal
    // once.
    if (mDecal != cLightmapper::NONE)
        lightmapper().destroyProjectedRect(lightmapper().mDecals, std::exchange(mDecal, cLightmapper::NONE));
}

void cActorDecalProjector::update(float dt)
{
    cActorMesh::update(dt);
    placeDecal(/*onGround*/ true);
}

void cActorDecalProjector::setRenderNodeTransform()
{
    cActorMesh::setRenderNodeTransform();
    // The matrix is read after the base class has placed the model. The decal takes the model's
    // own height here, and the next update lowers it to the ground.
    placeDecal(/*onGround*/ false);
}

void cActorDecalProjector::placeDecal(bool onGround)
{
    if (!mRenderNode || mDecal == cLightmapper::NONE)
        return;

    const float* matrix = mRenderNode->getWorldMatrix();
    // Elements 12 to 14 hold the translation, and 0 to 2 the x axis that is passed on below.
    vec3 point = {matrix[12], matrix[13], matrix[14]};
    if (onGround)
    {
        const auto* world = dynamic_cast<const cGameWorldHmap*>(mWorld);
        point.y = world ? world->getGroundHeight(point.x, point.z) : 0.0f;
    }
    lightmapper().updateDecal(mDecal, point, {matrix[0], matrix[1], matrix[2]}, 1.0f);
}
