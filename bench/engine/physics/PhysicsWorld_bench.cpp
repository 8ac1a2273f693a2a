/*
 * Measures one simulation step of 300 awake boxes on a height field, in PhysicsWorld and in a bare
 * Bullet world set up alike. Both worlds offer the same constructor and step, so sSettled can wrap
 * either and let the boxes fall before anything is timed. The worlds are static and go on from one
 * measurement to the next.
 */
#include "engine/physics/PhysicsWorld.h"

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/BulletShape.h"

#include <BulletCollision/CollisionShapes/btHeightfieldTerrainShape.h>
#include <btBulletDynamicsCommon.h>

#include <benchmark/benchmark.h>

#include <deque>

// 300 boxes that never sleep, on hills of 257 x 257 samples. The reference is Bullet itself with the same settings.

using namespace Zelk;

namespace
{

constexpr int SIDE = 257; // samples
constexpr int BOX_COUNT = 300;
constexpr float EDGES[] = {1.0f, 1.0f, 1.0f};

std::vector<float> makeHills()
{
    std::vector<float> heights(SIDE * SIDE);
    // The sum of two sines stays between -2 and 2, the limits both height fields are given.
    for (int i = 0; i < SIDE * SIDE; i++)
        heights[i] = std::sin(float(i % SIDE) * 0.2f) + std::sin(float(i / SIDE) * 0.3f);
    return heights;
}

// Bullet's height field keeps a pointer to the samples, so they have to live as long as the
// worlds.
const std::vector<float> HILL_HEIGHTS = makeHills();

btTransform placeOfBox(int i)
{
    // Three layers of 10 x 10 boxes, 1.5 apart and 2 above each other. Box 234 starts at (6, 9,
    // 4.5).
    return btTransform(btQuaternion::getIdentity(),
                       {float(i % 10) * 1.5f, 5.0f + float(i / 100) * 2.0f, float(i / 10 % 10) * 1.5f});
}

struct sOurWorld
{
    explicit sOurWorld(const std::vector<float>& heights)
    {
        world.init({0.0f, -11.0f, 0.0f}, 10, false, false);
        hills.init(btTransform::getIdentity(), nullptr, 0.0f);
        hills.setData(heights.data(), SIDE, SIDE, -2.0f, 2.0f, 1.0f);
        box.init(btTransform::getIdentity(), EDGES, 10.0f);
        bodies.push_back(world.createRigidBody(&hills, btTransform::getIdentity()));
        for (int i = 0; i < BOX_COUNT; i++)
        {
            bodies.push_back(world.createRigidBody(&box, placeOfBox(i)));
            // Resting boxes would otherwise fall asleep and the step would get cheaper with time.
            bodies.back()->disableDeactivation();
        }
    }

    void step() { world.step(1.0f / 60.0f, 1); }

    PhysicsWorld world;
    BulletShapeHeightField hills;
    BulletShapeBox box;
    // Declared last, so the bodies are destroyed before the shapes and the world they were made
    // with.
    std::vector<std::unique_ptr<BulletRigidBody>> bodies;
};

struct sBareWorld
{
    explicit sBareWorld(const std::vector<float>& heights)
        : hills(SIDE, SIDE, heights.data(), -2.0f, 2.0f, 1, false), box(btVector3(0.5f, 0.5f, 0.5f))
    {
        world.setGravity({0.0f, -11.0f, 0.0f});
        world.getSolverInfo().m_warmstartingFactor = 0.05f;
        world.getDispatchInfo().m_useContinuous = false;
        world.setForceUpdateAllAabbs(false);
        add(0.0f, hills, btTransform::getIdentity());
        for (int i = 0; i < BOX_COUNT; i++)
            add(10.0f, box, placeOfBox(i)).setActivationState(DISABLE_DEACTIVATION);
    }
    ~sBareWorld()
    {
        // The bodies are destroyed before the world, as they are declared after it, so the world
        // has to let go of them first.
        for (btRigidBody& body : bodies)
            world.removeRigidBody(&body);
    }

    btRigidBody& add(float mass, btCollisionShape& shape, const btTransform& place)
    {
        // Stays zero for a mass of 0, which is how Bullet marks a static body such as the hills.
        btVector3 inertia(0.0f, 0.0f, 0.0f);
        if (mass > 0.0f)
            shape.calculateLocalInertia(mass, inertia);
        btMotionState& state = states.emplace_back(place);
        btRigidBody& body =
            bodies.emplace_back(btRigidBody::btRigidBodyConstructionInfo(mass, &state, &shape, inertia));
        world.addRigidBody(&body);
        return body;
    }

    // A time of 1/60 with a fixed step of 1/60 and at most one substep: one call is one step.
    void step() { world.stepSimulation(1.0f / 60.0f, 1, 1.0f / 60.0f); }

    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    btHeightfieldTerrainShape hills;
    btBoxShape box;
    // Deques, because the world and the bodies keep pointers to the elements, and adding to the
    // end of a deque doesn't move the earlier ones.
    std::deque<btDefaultMotionState> states;
    std::deque<btRigidBody> bodies;
};

/// A world whose boxes have come down.
template <class World>
struct sSettled : World
{
    sSettled() : World(HILL_HEIGHTS)
    {
        // 600 steps of 1/60 are ten seconds of simulated time.
        for (int i = 0; i < 600; i++)
            World::step();
    }
};

} // namespace

// Each round of a measurement goes on with the same world.

static void PhysicsStep(benchmark::State& state)
{
    // Static, because the library may call this function several times to find its number of
    // iterations; the boxes settle only once.
    static sSettled<sOurWorld> world;
    for (auto _ : state)
        world.step();
}
BENCHMARK(PhysicsStep)->Unit(benchmark::kMicrosecond);

static void PhysicsStep_Reference(benchmark::State& state)
{
    static sSettled<sBareWorld> world;
    for (auto _ : state)
        world.step();
}
BENCHMARK(PhysicsStep_Reference)->Unit(benchmark::kMicrosecond);
