#include "engine/world/cGameWorld.h"

#include "engine/core/cObject.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/render/cRenderRoot.h"
#include "engine/world/cActorMesh.h"
#include "engine/world/cActorParticle.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbScene.h"
#include "tests/support/sGameContent.h"

#include <benchmark/benchmark.h>
#include <bgfx/bgfx.h>

// A town of 2,000 actors: half of them are logic without a picture, 800 have a body, of which 50 turn,
// 200 are pictures only. Beside them 60 fires smoke, with some 130 particles each.

using namespace Zelk;

namespace
{

constexpr int ACTOR_COUNT = 2000, FIRE_COUNT = 60;

/// The engine's managers as far as a world needs them, on a device that draws nothing.
struct sManagers
{
    sManagers()
    {
        bgfx::Init init;
        init.type = bgfx::RendererType::Noop;
        bgfx::init(init);
        render = new cRenderRoot(nullptr);
        render->addResourcePath(eRenderResourceType::Code, "engine/h3d-bgfx/shaders/");
        render->addResourcePath(eRenderResourceType::Shader, "engine/h3d-bgfx/shaders/");
        render->addResourcePath(eRenderResourceType::Material, "engine/h3d-bgfx/materials/");
        cObject::registerClass();
        cGameWorld::registerClasses();
    }

    sGameContent content;
    cPhysicsMeshManager meshes;
    cRenderRoot* render;
};

struct sTown
{
    sTown()
    {
        static sManagers& managers = *new sManagers; // for all benchmarks
        benchmark::DoNotOptimize(managers);
        for (int i = 0; i < ACTOR_COUNT; i++)
        {
            cActor* actor = i % 2 ? new cActor : makeMesh(i % 10 != 0);
            actor->setPosition({float(i % 50) * 3.0f, 0.0f, float(i / 50) * 3.0f});
            world->addActor(actor);
        }
        for (int i = 0; i < FIRE_COUNT; i++)
            world->addActor(makeFire({float(i % 10) * 15.0f, 0.0f, float(i / 10) * 20.0f}));
        world->mPhysicsWorld->setGravity({0.0f, 0.0f, 0.0f});
        for (int i = 2; i < ACTOR_COUNT; i += 40)
            spin(*static_cast<cActorMesh&>(*world->mActors[i]).getBone());
    }

    static cActor* makeMesh(bool withBody)
    {
        auto* actor = new cActorMesh;
        actor->setRenderModelFilename("models/crate.h3d");
        if (withBody)
            actor->setPhysicsFilename("models/crate.xml");
        return actor;
    }

    static cActor* makeFire(const vec3& place)
    {
        auto* fire = new cActorParticle;
        fire->setEffectFilename("particles/smoke.pyro");
        fire->setPosition(place);
        fire->setPreWarmTime(2.0f);
        return fire;
    }

    static void spin(BulletRigidBody& body)
    {
        body.disableDeactivation();
        body.setAngularVelocity({0.0f, 1.0f, 0.0f});
    }

    shared_ptr<cGameWorld> world = new cGameWorld(false, false, true);
};

} // namespace

// A frame, beside the physics alone.

static void TownFrame(benchmark::State& state)
{
    sTown town;
    for (auto _ : state)
    {
        town.world->update(1.0f / 60.0f);
        h3dBgfx::Modules::_sceneManager->updateNodes(); // what moved costs again when the frame is drawn
    }
}
BENCHMARK(TownFrame)->Unit(benchmark::kMicrosecond);

static void TownFrame_PhysicsAlone(benchmark::State& state)
{
    sTown town;
    for (auto _ : state)
        town.world->mPhysicsWorld->step(1.0f / 60.0f, 1);
}
BENCHMARK(TownFrame_PhysicsAlone)->Unit(benchmark::kMicrosecond);

// Everybody leaves at once, beside the end of their models and bodies alone.

template <class Empty>
static void emptyTown(benchmark::State& state, const Empty& empty)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        auto town = std::make_unique<sTown>();
        state.ResumeTiming();
        empty(*town->world);
        state.PauseTiming();
        town.reset();
        state.ResumeTiming();
    }
}

static void TownLeaves(benchmark::State& state)
{
    emptyTown(state, [](cGameWorld& world) { world.destroyActors(); });
}
BENCHMARK(TownLeaves)->Unit(benchmark::kMicrosecond);

static void TownLeaves_DestroyAlone(benchmark::State& state)
{
    emptyTown(state, [](cGameWorld& world) {
        for (const shared_ptr<cActor>& actor : world.mActors)
            actor->destroy();
    });
}
BENCHMARK(TownLeaves_DestroyAlone)->Unit(benchmark::kMicrosecond);
