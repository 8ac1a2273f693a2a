#include "engine/world/cGameWorld.h"

#include "engine/core/cObject.h"
#include "engine/io/cFileManager.h"
#include "engine/io/cLowFile.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/render/cRenderRoot.h"
#include "engine/world/cActorMesh.h"
#include "platform/android/asset_root.h"

#include <android/asset_manager_jni.h>
#include <benchmark/benchmark.h>
#include <bgfx/bgfx.h>

// A town of 2,000 actors: half of them are logic without a picture, 800 stand about with a body, a few of which move,
// 200 are pictures only.

using namespace Zelk;

namespace
{

constexpr int ActorCount = 2000;

/// The engine's managers as far as a world needs them, on a device that draws nothing.
struct sManagers
{
    sManagers()
    {
        setAssetRoot("assets");
        cLowFile::setAssetManager(AAssetManager_fromJava(nullptr, nullptr));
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

    cFileManager files;
    cPhysicsMeshManager meshes;
    cRenderRoot* render;
};

struct sTown
{
    explicit sTown(int moving)
    {
        static sManagers& managers = *new sManagers; // for all benchmarks
        benchmark::DoNotOptimize(managers);
        for (int i = 0; i < ActorCount; i++)
        {
            cActor* actor = i % 2 ? new cActor : makeMesh(i % 10 != 0);
            actor->setPosition({float(i % 50) * 3.0f, 0.0f, float(i / 50) * 3.0f});
            world->addActor(actor);
            if (i % 2 == 0 && i % 10 != 0 && moving-- > 0)
                static_cast<cActorMesh*>(actor)->wakeUpBone();
        }
        world->mPhysicsWorld->setGravity({0.0f, 0.0f, 0.0f});
    }

    static cActor* makeMesh(bool withBody)
    {
        auto* actor = new cActorMesh;
        actor->setRenderModelFilename("models/crate.h3d");
        if (withBody)
            actor->setPhysicsFilename("models/crate.xml");
        return actor;
    }

    shared_ptr<cGameWorld> world = new cGameWorld(false, false, true);
};

} // namespace

static void TownFrame(benchmark::State& state)
{
    sTown town(int(state.range(0)));
    for (auto _ : state)
        town.world->update(1.0f / 60.0f);
}
BENCHMARK(TownFrame)->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

static void TownFrame_NoPhysics(benchmark::State& state)
{
    sTown town(0);
    const shared_ptr<PhysicsWorld> physics = std::exchange(town.world->mPhysicsWorld, nullptr);
    for (auto _ : state)
        town.world->update(1.0f / 60.0f);
    town.world->mPhysicsWorld = physics;
}
BENCHMARK(TownFrame_NoPhysics)->Unit(benchmark::kMicrosecond);

static void ReleaseAll(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        auto town = std::make_unique<sTown>(0);
        state.ResumeTiming();
        for (const auto& actor : town->world->mActors)
            town->world->releaseActor(actor.get());
        town->world->purgeActors();
        state.PauseTiming();
        town.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(ReleaseAll)->Unit(benchmark::kMicrosecond);
