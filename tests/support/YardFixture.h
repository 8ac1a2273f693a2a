/*
 * Gives a test a small running world to put actors into. SetUp builds a state with its own world,
 * camera and viewport, fills the world from a level file and only then enters the state; from
 * there the state's update drives the world and the lightmapper. Tests reach the world through the
 * fixture, and must not do so once the state has been left, because onExit lets go of it.
 */
#pragma once

#include "engine/core/cProperty.h"
#include "engine/core/scalar.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "game/app/widgets/layout.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cLevelComponent.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/worlds/worldCamera.h"
#include "tests/support/GameFixture.h"

#include <btBulletDynamicsCommon.h>

using tProperties = std::vector<std::pair<const char*, const char*>>;

/// An actor as levels make them.
template <class Actor>
Actor* addActor(cGameWorld& world, const vec3& position, const tProperties& properties = {})
{
    auto* actor = new Actor;
    actor->setPosition(position);
    // Properties are parsed from their texts before the world gets the actor, so that whatever
    // addActor sets up already finds them.
    for (const auto& [name, text] : properties)
        actor->getProperty(name)->fromString(actor, text);
    world.addActor(actor);
    return actor;
}

/// Flat ground at height 0 and a camera that looks at its middle: a world like the camp's, without car or rules.
class YardFixture : public GameFixture
{
protected:
    struct sYardState : IBaseState
    {
        void update(float dt) override
        {
            world->update(dt);
            cSingleton<cLightmapper>::mSingleton->update(*camera);
        }
        void onExit(const char*) override
        {
            // The reverse of the order in which the members below are made: the viewport was given
            // the camera, and the camera was made for this world's render world.
            viewport->removeFromParent();
            camera.reset();
            world.reset();
        }

        shared_ptr<cGameWorldHmap> world = new cGameWorldHmap;
        std::unique_ptr<cRenderNodeCamera> camera = createWorldCamera(world->mRenderWorld.get(), 50.0f, 300.0f);
        cViewport3D* viewport = guiRoot()->addChild(new cViewport3D(camera.get()));
    };

    void SetUp() override
    {
        boot(640, 400);
        states().registerState("yard", mYard = new sYardState);

        yard().mLevel = std::make_unique<cLevel>(&yard());
        cLevel& level = *yard().mLevel;
        ASSERT_TRUE(level.loadFromFile(testLevel("empty_yard").c_str()));
        yard().initWalkableMap(&level);
        for (const auto& component : level.getComponents())
            component->create();
        level.createEnvironment();

        matrix4 view;
        matrix4SetLookAtTransform(view, {9.0f, 12.0f, 17.0f}, {0.0f, 2.0f, 0.0f}, Y_AXIS);
        mYard->camera->setViewTransform(view);
        goTo("yard");
    }

    cGameWorldHmap& yard() const { return *mYard->world; }

    template <class Actor>
    Actor* add(const vec3& position, const tProperties& properties = {})
    {
        return addActor<Actor>(yard(), position, properties);
    }

    /// Out of the world and back, as one that sleeps and wakes.
    void recreate(const shared_ptr<cActor>& actor)
    {
        // The caller's shared_ptr keeps the actor alive while it is out of the world.
        yard().releaseActor(actor.get());
        yard().purgeActors();
        yard().addActor(actor.get());
    }

    // Bullet counts every collision object here, static ones too, so compare with an earlier count
    // rather than with zero.
    int countBodies() const { return yard().mPhysicsWorld->getDynamicsWorld()->getNumCollisionObjects(); }

    static matrix4 matrixOf(const cRenderNode* node) { return matrix4(node->getWorldMatrix()); }

    sYardState* mYard = nullptr;
};
