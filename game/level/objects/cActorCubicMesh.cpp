/*
 * Loads a model, either an ordinary one or one generated from a private copy of voxels, and keeps
 * it, a second model and a soft shadow where the physics body is. With a body, update copies the
 * place from the physics to the actor, and buoyancy then works from that position. Without one,
 * the models stay where setRenderNodeTransform put them, and just the shadow is refreshed. Tops
 * that may fade are picked out when the model is created, and later updates turn their opacity up
 * or down by testing sight lines from the camera to the player's car.
 */
#include "game/level/objects/cActorCubicMesh.h"

#include "engine/core/cClassInfo.h"
#include "engine/core/scalar.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr float TOP_FADE_RATE = 2.0f; // opacity a second

std::string describe(const vec3& v)
{
    // The longest float takes 43 characters in this format, so three of them with separators and
    // the final zero need 133.
    char text[160];
    std::snprintf(text, sizeof text, "%.2f %.2f, %.2f", v.x, v.y, v.z);
    return text;
}

} // namespace

void cActorCubicMesh::registerClass()
{
    using T = cActorCubicMesh;
    cClassInfo& info = addClass();
    info.property("VoxelScale", &T::getVoxelScale, &T::setVoxelScale).addFlags(cAttributes::EditorFlag4);
    info.property("Deformable", &T::getDeformable, &T::setDeformable);
    info.property("FadeOutTop", &T::getFadeOutTop, &T::setFadeOutTop);
    info.property("Floats", &T::getFloats, &T::setFloats);
    info.property("ShadowCasterTemplate", &T::getShadowCasterTemplate, &T::setShadowCasterTemplate)
        .addFlags(cAttributes::EditorFlag4);
    info.property("RenderModel2Filename", &T::getRenderModel2Filename, &T::setRenderModel2Filename)
        .addFlags(cAttributes::EditorFlag4);
    // These three have no setter, as they are computed from the model and its voxels.
    info.property("VoxelCount", &T::getVoxelCount).setGroup("Info");
    info.property("BBC", &T::getBBC).setGroup("Info");
    info.property("BBS", &T::getBBS).setGroup("Info");
}

cActorCubicMesh::cActorCubicMesh() = default;
cActorCubicMesh::~cActorCubicMesh() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void cActorCubicMesh::create(cGameWorld* world)
{
    // Shadow and second model first: the base class ends by placing them all.
    cActor::create(world);
    createShadow();
    mRenderNode2 = loadModel(mRenderModel2Filename);
    cActorMesh::create(world);
}

void cActorCubicMesh::destroy()
{
    cActorMesh::destroy();
    mVoxels.reset();
    mRenderNode2.reset();
    mMaterial = cRenderResMaterial();
    destroyShadow();
}

void cActorCubicMesh::update(float dt)
{
    if (mBody)
    {
        // This comes before the buoyancy, which is given mPosition and would otherwise work with
        // that of the last frame.
        followBody();
        handleWaterBuoyancy(dt);
    }
    else if (mRenderNode && mShadow != NO_SHADOW)
        placeShadow(mRenderNode->getWorldMatrix(), mShadowStrength);

    if (mFadeOutTop && mRenderNode)
        updateTopFade(dt);
}

void cActorCubicMesh::followBody()
{
    const btTransform place = mBody->getMatrix();
    const matrix4 matrix = toModelMatrix(place, getModelScale());
    for (cRenderNodeModel* model : {mRenderNode.get(), mRenderNode2.get()})
        if (model)
            moveModel(*model, matrix);
    placeShadow(matrix.m, mShadowStrength);

    // Only the position is copied back. mOrientation keeps its old value while the body turns, so
    // whoever needs the present rotation must ask the body.
    mPosition = toEngine(place.getOrigin());
    stopInAbyss(place);
}

void cActorCubicMesh::setRenderNodeTransform()
{
    for (cRenderNodeModel* model : {mRenderNode.get(), mRenderNode2.get()})
        if (model)
            model->place(mPosition, mOrientation, getModelScale());
    if (mRenderNode && mShadow != NO_SHADOW)
        placeShadow(mRenderNode->getWorldMatrix(), 1.0f);
}

bool cActorCubicMesh::hasRenderNode(const cRenderNode* node) const
{
    // Without the test for null, a null node would match an actor that has no second model.
    return node && (node == mRenderNode.get() || node == mRenderNode2.get());
}

cGameWorldHmap* cActorCubicMesh::getHmapWorld() const
{
    return dynamic_cast<cGameWorldHmap*>(mWorld);
}

cGameWorldZoduzoruzi* cActorCubicMesh::getGameplayWorld() const
{
    return dynamic_cast<cGameWorldZoduzoruzi*>(mWorld);
}

int cActorCubicMesh::getVoxelCount() const
{
    // The mask itself serves as the predicate, so a voxel counts when any bit is left in it. One
    // that could be seen only from below has lost its last bit in loadVoxels and is not counted.
    return mVoxels ? int(std::ranges::count_if(mVoxels->voxels, getVoxelMask)) : 0;
}

std::string cActorCubicMesh::getBBC() const
{
    return mRenderNode ? describe(getWorldBoundingBoxCenter() - mPosition) : "";
}

std::string cActorCubicMesh::getBBS() const
{
    return mRenderNode ? describe(getWorldBoundingBoxSize()) : "";
}

// --- the model ------------------------------------------------------------------------------------------------------

void cActorCubicMesh::createRenderNode()
{
    mRenderNode.reset();
    // A null mVoxels is the mark of an ordinary model, so voxels of an earlier file must not
    // survive a change of the filename.
    mVoxels.reset();
    if (cVoxelFileCache::isVoxelFile(mRenderModelFilename))
        loadVoxels();
    else
        mRenderNode = loadModel(mRenderModelFilename);
    if (!mRenderNode)
        return;

    mMaterial = cRenderResMaterial("");
    mRenderNode->setMaterial(mMaterial);
    separateTops();
}

void cActorCubicMesh::loadVoxels()
{
    const sVoxelData* voxels =
        cSingleton<cVoxelFileCache>::mSingleton->loadVoxelData(mRenderModelFilename.c_str(), nullptr, false);
    if (!voxels)
        return;
    // The cache hands out const data, so changes such as dents need a copy that belongs to this
    // actor.
    mVoxels = voxels->clone();
    mVoxels->clearVisibilityMaskBits(eVoxelMask::Bottom); // the camera is always above
    replaceVoxelModel();
}

void cActorCubicMesh::replaceVoxelModel()
{
    mRenderNode.reset();
    // The mesh numbers in this list belonged to the model that has just gone.
    mTopMeshes.clear();

    char name[32];
    // The address gives a name that no other living actor shares, and it stays the same each time
    // this actor's model is generated anew.
    std::snprintf(name, sizeof name, "%p", static_cast<const void*>(this));
    const sVoxelBox aboveGround = {{0, 1, 0}, mVoxels->size}; // the lowest layer only shades and carries the others
    mRenderNode = std::make_unique<cRenderNodeModel>(
        mWorld->mRenderWorld.get(),
        cSingleton<cVoxelFileCache>::mSingleton->generateModel(name, mVoxels.get(), &aboveGround, nullptr));
}

// --- water ----------------------------------------------------------------------------------------------------------

void cActorCubicMesh::handleWaterBuoyancy(float dt)
{
    if (mFloats && mBody)
        mBuoyancy.update(*mBody, mPosition, mWorld, dt);
}

// --- the soft shadow ------------------------------------------------------------------------------------------------

void cActorCubicMesh::createShadow()
{
    // An actor may be created again without having been destroyed, and its earlier shadow would
    // then be left behind in the lightmapper.
    destroyShadow();
    // Without a lightmapper the handle stays NO_SHADOW, and placeShadow does nothing.
    if (cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
        mShadow = lightmapper->createProjectedRect(lightmapper->mShadowCasters, mShadowCasterTemplate);
}

void cActorCubicMesh::placeShadow(const float* matrix, float strength) const
{
    // Any other handle was given out by the lightmapper, which must therefore still exist here.
    if (mShadow != NO_SHADOW)
        cSingleton<cLightmapper>::mSingleton->updateShadowCaster(mShadow, matrix, strength);
}

void cActorCubicMesh::destroyShadow()
{
    if (cLightmapper* lightmapper = cSingleton<cLightmapper>::mSingleton)
        lightmapper->destroyProjectedRect(lightmapper->mShadowCasters, mShadow);
    mShadow = NO_SHADOW;
}

// --- tops that make way ---------------------------------------------------------------------------------------------

void cActorCubicMesh::separateTops()
{
    mTopMeshes.clear();
    mTopFade = 1.0f;
    // The tops are sought only when a model is created. If the flag is set later, the list stays
    // empty until the next creation.
    if (!mFadeOutTop)
        return;

    for (const int mesh : cRenderNodeModel::getSubMeshIDs(mRenderNode->getHandle(), true))
    {
        // The text may stand anywhere in the name, and case counts: "Tower_Top02" matches,
        // "tower_top" does not.
        if (!std::strstr(cRenderNodeModel::getMeshName(mesh), "_Top"))
            continue;
        // Meshes can share a material, and the shader flag that updateTopFade sets on it would
        // then dissolve the others as well. Hence each top gets a clone.
        const cRenderResMaterial shared(cRenderNodeModel::getMeshMaterialID(mesh));
        cRenderNodeModel::setMeshMaterial(mesh, cRenderResMaterial(shared.clone("")));
        mTopMeshes.push_back(mesh);
    }
}

bool cActorCubicMesh::hidesPlayer(const cGameWorldZoduzoruzi& world) const
{
    // The caller must have checked that there is a player's vehicle.
    const cActorVehicle& car = *world.getPlayerVehicle(0);
    const float reach = car.getCarRadius();
    const vec3 eye = world.mView.getCamera().getEyePos();
    const bbox2 box = mRenderNode->getWorldAABB();

    // A tower can stand between the middle and all the corners.
    for (const vec3& spot : {vec3(), vec3{1, 0, 1}, vec3{-1, 0, 1}, vec3{1, 0, -1}, vec3{-1, 0, -1}})
    {
        // The vector is not normalized: it runs from the eye to the spot itself. With a radius of
        // 2, the spot 1, 0, 1 lies 2 metres along x and 2 along z from the car's middle.
        const vec3 sight = car.getPosition() + spot * reach - eye;
        // The box test is cheap and spares most sight lines the exact test against the meshes.
        if (RayBoxTest(eye, sight, box.min, box.max) && mRenderNode->checkIntersection(eye, sight))
            return true;
    }
    return false;
}

void cActorCubicMesh::updateTopFade(float dt)
{
    const cGameWorldZoduzoruzi* world = getGameplayWorld();
    if (!world || !world->getPlayerVehicle(0))
        return;

    const float before = mTopFade;
    // At 2 a second, a frame of 0.1 seconds changes the opacity by 0.2, and a full fade takes half
    // a second. If the car comes into view halfway, the fade turns round from the value it has
    // reached.
    mTopFade = moveTowards(mTopFade, hidesPlayer(*world) ? 0.0f : 1.0f, TOP_FADE_RATE * dt);
    mMaterial.setUniform("diffuseColor", 1.0f, 1.0f, 1.0f, mTopFade, /*create*/ true);

    const bool dissolving = mTopFade < 1.0f, gone = mTopFade == 0.0f;
    // Shader flags and node flags change only at the ends of the fade. Going from 1 to 0.8
    // switches the dissolving on, 0.8 to 0.6 changes nothing here, and reaching 0 hides the
    // meshes. The comparison with exactly 0 needs moveTowards to land on its target.
    if (dissolving == (before < 1.0f) && gone == (before == 0.0f))
        return;
    constexpr int UNSEEN = h3dBgfx::SceneNodeFlags::SkipDraw; // it still throws its shadow, and stops the sight
    for (const int mesh : mTopMeshes)
    {
        h3dSetMaterialShaderFlag(cRenderNodeModel::getMeshMaterialID(mesh), "_F17_Disintegration", dissolving);
        // The other flags of the node are read and written back, so that only SkipDraw changes.
        cRenderNodeModel::setMeshFlags(mesh, (h3dGetNodeFlags(mesh) & ~UNSEEN) | (gone ? UNSEEN : 0), false);
    }
}
