/*
 * Loads an actor's model and rigid body from files and keeps them together while the physics runs.
 * create() builds the model, then the body. From then on update() carries the body's place over to
 * the model each frame, while setPosition() and setOrientation() push the actor's own place to
 * both. Model and body may each be absent, so the methods that touch them test for null first.
 * Loading needs mWorld, whose scene and physics world take in what is made here.
 */
#include "engine/world/cActorMesh.h"

#include "engine/core/cClassInfo.h"
#include "engine/physics/btmath.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/world/cGameWorld.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCompoundShape.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace Zelk
{

constexpr float ABYSS_DEPTH = 150.0f; // below the world's bounds; what falls deeper stops falling
constexpr uint16_t WALKABLE_MASK = eCollisionGroup::Default | eCollisionGroup::Vehicle | eCollisionGroup::Ray |
                                   eCollisionGroup::Debris | eCollisionGroup::Scenery;

void cActorMesh::registerClass()
{
    cClassInfo& info = addClass();
    info.property("RenderModelFilename", &cActorMesh::getRenderModelFilename, &cActorMesh::setRenderModelFilename);
    info.property("PhysicsFilename", &cActorMesh::getPhysicsFilename, &cActorMesh::setPhysicsFilename);
    info.property("OrientationYPR", &cActorMesh::getOrientationYPR, &cActorMesh::setOrientationYPR)
        .addFlags(cAttributes::EditorFlag2 | cAttributes::EditorFlag4);
    info.property("Kinematic", &cActorMesh::getKinematic, &cActorMesh::setKinematic);
}

void cActorMesh::setRenderModelFilename(const std::string& file)
{
    mRenderModelFilename = file;
    // addActor() sets this state only after create() has returned, so a name given earlier is just
    // kept for create() to load. A new model starts without the actor's place, hence the second
    // call below.
    if (getState() != eActorState::InWorld)
        return;
    createRenderNode();
    setRenderNodeTransform();
}

void cActorMesh::create(cGameWorld* world)
{
    // The base comes first: the loaders below read mWorld. The model is placed last, when it
    // exists; the body gets its place as it is made.
    cActor::create(world);
    createRenderNode();
    createPhysics();
    setRenderNodeTransform();
}

void cActorMesh::createRenderNode()
{
    // The old model goes first, so an empty name or a missing file leaves no model rather than the
    // previous one.
    mRenderNode.reset();
    mRenderNode = loadModel(mRenderModelFilename);
}

std::unique_ptr<cRenderNodeModel> cActorMesh::loadModel(const std::string& file) const
{
    if (file.empty())
        return nullptr;
    cRenderResModel model(file);
    model.loadWithGeometry();
    auto node = std::make_unique<cRenderNodeModel>(mWorld->mRenderWorld.get(), model);
    if (!node->getHandle())
        node.reset(); // the file is missing, as the log says by now
    return node;
}

void cActorMesh::createPhysics()
{
    if (mPhysicsFilename.empty())
        return;
    cPhysicsMeshManager& meshes = *cSingleton<cPhysicsMeshManager>::mSingleton;
    if (const cPhysicsMeshEntry* mesh = meshes.loadMesh(mPhysicsFilename.c_str(), mScale, false))
        createBody(*mesh);
    else
        cLogger::logInternal(eLogSeverity::AssetError, "File not found: %s", mPhysicsFilename.c_str());
}

void cActorMesh::createBody(const cPhysicsMeshEntry& mesh)
{
    // The body gets a bare pointer and the mesh entry keeps the shape, which must therefore
    // outlive the body. cGameWorld destroys its actors before it flushes the meshes.
    mBody = mWorld->mPhysicsWorld->createRigidBody(mesh.shape.get(), getBodyTransform());
    mBody->setFriction(mesh.friction);
    // User data is an untyped pointer, so it must be read back as the very type stored here,
    // cActor, not cActorMesh.
    mBody->setUserData(static_cast<cActor*>(this));
    if (mKinematic)
        mBody->setKinematic();
    if (mesh.walkable)
        mBody->setCollisionFiltering(eCollisionGroup::Scenery, WALKABLE_MASK);
    mBody->sleep();
}

void cActorMesh::destroy()
{
    // The file names stay, so an actor that was removed can be added to a world again and create()
    // rebuilds everything.
    mDebugBoxes.clear();
    mRenderNode.reset();
    mBody.reset();
}

void cActorMesh::reset()
{
    if (mBody)
    {
        mBody->reset();
        mBody->sleep();
    }
    setVisible(true);
}

void cActorMesh::update(float dt)
{
    if (!mBody)
        return;
    const btTransform place = mBody->getMatrix();
    stopInAbyss(place);
    if (mRenderNode)
        moveModel(*mRenderNode, toModelMatrix(place, mScale));
}

void cActorMesh::stopInAbyss(const btTransform& place)
{
    // With bounds that begin at y = -20, a body below -170 is put to sleep. update() repeats the
    // test each frame, so one that is woken down there sleeps again.
    if (place.getOrigin().y() < mWorld->mBounds.min.y - ABYSS_DEPTH)
        mBody->sleep();
}

void cActorMesh::moveModel(cRenderNode& model, const matrix4& matrix)
{
    // Most bodies rest, and the scene has work with each node that is set.
    const float* shown = nullptr;
    model.getTransformMatrices(&shown, nullptr);
    // All 16 numbers must be exactly equal for the call to be left out; the slightest movement
    // still reaches the scene.
    if (!std::equal(matrix.m, matrix.m + 16, shown))
        model.setTransformMatrix(matrix.m);
}

void cActorMesh::setPosition(const vec3& position)
{
    // The base comes first because both helpers take the place from the actor's fields, not from
    // the argument.
    cActor::setPosition(position);
    setRenderNodeTransform();
    setBonePosOri();
}

void cActorMesh::setOrientation(const quat& orientation)
{
    cActor::setOrientation(orientation);
    setRenderNodeTransform();
    setBonePosOri();
}

void cActorMesh::setScale(float scale)
{
    cActor::setScale(scale);
    setRenderNodeTransform();
}

void cActorMesh::setOrientationYPR(const ypr& angles)
{
    if (!mRenderNode)
        return;
    // The model serves as the converter: it takes the angles and hands the same turn back as the
    // quaternion that the actor keeps.
    mRenderNode->setTransform(mPosition, angles, {mScale, mScale, mScale});
    mRenderNode->getTransform(nullptr, &mOrientation, nullptr);
}

ypr cActorMesh::getOrientationYPR() const
{
    ypr angles;
    // Read from the model and not from mOrientation, so the angles follow a body that the physics
    // has turned.
    if (mRenderNode)
        mRenderNode->getTransform(nullptr, &angles, nullptr);
    return angles;
}

void cActorMesh::setRenderNodeTransform()
{
    if (mRenderNode)
        mRenderNode->setTransform(mPosition, mOrientation, {mScale, mScale, mScale});
}

void cActorMesh::setBonePosOri()
{
    if (mBody)
        mBody->setMatrix(getBodyTransform());
}

btTransform cActorMesh::getBodyTransform() const
{
    return btTransform(toBullet(mOrientation), toBullet(mPosition));
}

void cActorMesh::sleepBone()
{
    if (mBody)
        mBody->sleep();
}

void cActorMesh::wakeUpBone()
{
    if (mBody)
        mBody->wake();
}

/// Calls `visit` with each box of a body's shape and its place in the world.
template <class Visit>
static void forEachBox(const BulletRigidBody& body, Visit visit)
{
    // Other shapes are passed over: a compound of box, sphere and box gives two visits. Only
    // direct children are looked at, so boxes of a compound inside a compound aren't offered.
    const auto offer = [&](const btCollisionShape* shape, const btTransform& place) {
        if (shape->getShapeType() == BOX_SHAPE_PROXYTYPE)
            visit(*static_cast<const btBoxShape*>(shape), place);
    };

    const btCollisionShape* shape = body.getBody()->getCollisionShape();
    const btTransform place = body.getMatrix();
    offer(shape, place);
    if (!shape->isCompound())
        return;
    const auto* compound = static_cast<const btCompoundShape*>(shape);
    // A child's place is relative to the body. For an unturned body at (10, 0, 0), a child at (0,
    // 2, 0) is visited at (10, 2, 0).
    for (int i = 0; i < compound->getNumChildShapes(); i++)
        offer(compound->getChildShape(i), place * compound->getChildTransform(i));
}

void cActorMesh::updateDebugBoxes(const BulletRigidBody& body)
{
    if (mDebugBoxes.empty())
        addDebugBoxes(body);
    size_t next = 0;
    forEachBox(body, [&](const btBoxShape&, const btTransform& place) {
        // Boxes are matched by order alone, as forEachBox() visits the shape in the same order
        // each time. The test matters when the body given has more boxes than were made.
        if (next < mDebugBoxes.size())
            mDebugBoxes[next++]->place(toEngine(place.getOrigin()), toEngine(place.getRotation()));
    });
}

void cActorMesh::addDebugBoxes(const BulletRigidBody& body)
{
    forEachBox(body, [this](const btBoxShape& box, const btTransform&) {
        // Bullet keeps half sizes: half extents of (0.5, 1, 2) become a box of (1, 2, 4).
        addDebugBox(toEngine(box.getHalfExtentsWithMargin()) * 2.0f);
    });
}

void cActorMesh::addDebugBox(const vec3& size)
{
    mDebugBoxes.push_back(std::make_unique<cDebugBoxPrimitive>(size, mWorld->mRenderWorld.get()));
}

void cActorMesh::setVisible(bool visible)
{
    // The flag is on the node and not on the actor, so a model loaded later doesn't inherit it.
    if (mRenderNode)
        mRenderNode->setNodeFlags(visible ? 0 : cRenderNode::HIDDEN, true);
}

int cActorMesh::getTriangleCount() const
{
    return mRenderNode ? mRenderNode->getGeometry().getIndexCount() / 3 : 0;
}

} // namespace Zelk
