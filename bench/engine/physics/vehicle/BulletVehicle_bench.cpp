/*
 * Times a throttled car above a small test world, beside four ray tests in a world of the same
 * type. Both worlds and the car are built before the loop over the state, so loading the car is
 * not timed.
 */
#include "engine/physics/vehicle/BulletVehicle.h"

#include "tests/engine/physics/sSmallWorld.h"
#include "tests/support/sGameContent.h"

#include <btBulletDynamicsCommon.h>

#include <benchmark/benchmark.h>

// One step of the player's car. The reference is what it cannot do without: a bare ray for each wheel.

using namespace Zelk;

static void VehicleUpdate(benchmark::State& state)
{
    const sGameContent content;
    sSmallWorld small;
    BulletVehicle car(&small.world);
    car.create("vehicles/Buggy/buggy.xml", btTransform(btQuaternion::getIdentity(), {0.0f, 0.8f, 0.0f}));
    car.setThrottle(0.1f);
    for (auto _ : state)
        car.update(0.0f);
}
BENCHMARK(VehicleUpdate);

static void VehicleUpdate_Reference(benchmark::State& state)
{
    sSmallWorld small;
    for (auto _ : state)
    {
        for (float x : {0.8f, -0.8f})
        {
            for (float z : {1.3f, -1.3f})
            {
                const btVector3 from(x, 0.8f, z), to(x, -0.1f, z);
                // Made anew for each ray: the callback keeps the nearest fraction found so far,
                // and a used one would cut the next ray short.
                btCollisionWorld::ClosestRayResultCallback hit(from, to);
                small.world.getDynamicsWorld()->rayTest(from, to, hit);
                benchmark::DoNotOptimize(hit.m_closestHitFraction);
            }
        }
    }
}
BENCHMARK(VehicleUpdate_Reference);
