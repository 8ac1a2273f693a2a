/*
 * Rebuilds the body of a mesh actor on demand and converts its angles between degrees and the
 * radians of cActorMesh. The work of making the body stays in createBody(); this class chooses how
 * the mesh is loaded and adds the surface values left out there.
 */
#include "engine/world/cActorMesh2.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/cPhysicsMeshManager.h"

namespace Zelk
{

void cActorMesh2::registerClass()
{
    cClassInfo& info = addClass();
    info.property("RenderModelFilename", &cActorMesh2::getRenderModelFilename, &cActorMesh2::setRenderModelFilename);
    info.property("PhysicsFilename", &cActorMesh2::getPhysicsFilename, &cActorMesh2::setPhysicsFilename);
    // These accessors aren't virtual, so the class must register its own pair to have the property
    // in degrees.
    info.property("OrientationYPR", &cActorMesh2::getOrientationYPR, &cActorMesh2::setOrientationYPR)
        .addFlags(cAttributes::EditorFlag2 | cAttributes::EditorFlag4);
    info.property("Kinematic", &cActorMesh2::getKinematic, &cActorMesh2::setKinematic);
}

void cActorMesh2::createPhysics(bool dynamic)
{
    mBody.reset();
    if (!mWorld || mPhysicsFilename.empty())
        return;

    cPhysicsMeshManager& meshes = *cSingleton<cPhysicsMeshManager>::mSingleton;
    // The manager is shared, so the override is taken back right after the load, before a failure
    // can return.
    meshes.mMassOverride = dynamic;
    const cPhysicsMeshEntry* mesh = meshes.loadMesh(mPhysicsFilename.c_str(), mScale, dynamic);
    meshes.mMassOverride = false;
    // The old body is gone by now, so a failed load leaves the actor without one.
    if (!mesh)
        return cLogger::logInternal(eLogSeverity::AssetError, "File not found or invalid: %s",
                                    mPhysicsFilename.c_str());

    createBody(*mesh);
    mBody->setRollingFriction(mesh->rollingFriction);
    mBody->setRestitution(mesh->restitution);
}

eMobility::Enum cActorMesh2::getMobility() const
{
    if (!mBody)
        return eMobility::None;
    return mBody->getMass() > 0.0f ? eMobility::Dynamic : eMobility::Static;
}

void cActorMesh2::setOrientationYPR(const ypr& degrees)
{
    // 90 degrees go on as about 1.571.
    cActorMesh::setOrientationYPR({degrees.x * RADIANS, degrees.y * RADIANS, degrees.z * RADIANS});
}

ypr cActorMesh2::getOrientationYPR() const
{
    const ypr radians = cActorMesh::getOrientationYPR();
    return {radians.x * DEGREES, radians.y * DEGREES, radians.z * DEGREES};
}

} // namespace Zelk
