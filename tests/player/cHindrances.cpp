#include "tests/player/cHindrances.h"

#include "engine/physics/PhysicsWorld.h"
#include "engine/world/cActorMesh.h"

#include <btBulletDynamicsCommon.h>

#include <numeric>
#include <ranges>

using namespace Zelk;

/// "sign (-87, -71)", where it stands now.
static std::string describeThing(const cActor& actor)
{
    const auto* thing = dynamic_cast<const cActorMesh*>(&actor);
    const std::string file = thing ? std::filesystem::path(thing->getRenderModelFilename()).filename().string() : "";
    const std::string name = file.empty() ? actor.getClass()->mName : file.substr(0, file.find('.'));
    const vec3 place = actor.getPosition();
    return name + " (" + std::to_string(std::lround(place.x)) + ", " + std::to_string(std::lround(place.z)) + ")";
}

void cHindrances::follow(tWorld& world, bool holdsGas, float dt)
{
    constexpr float STANDING = 1.0f;      // metres a second
    constexpr float UPRIGHT = 0.5f;       // of its height that the car's up points upwards
    constexpr float RIGHTS_ITSELF = 2.0f; // seconds

    if (!world.isPlaying())
        return;
    mTime += dt;
    const cActorVehicle& car = *world.getPlayerVehicle(0);
    if (holdsGas && car.getSpeed() < STANDING)
        mStandingTimes[findHindrance(world)] += dt;

    const float before = mLyingTime;
    mLyingTime = car.getBone()->getMatrix().getBasis().getColumn(1).y() < UPRIGHT ? mLyingTime + dt : 0.0f;
    mTumbles += before <= RIGHTS_ITSELF && mLyingTime > RIGHTS_ITSELF;
}

void cHindrances::add(const cHindrances& run)
{
    mTime += run.mTime;
    mTumbles += run.mTumbles;
    for (const auto& [name, seconds] : run.mStandingTimes)
        mStandingTimes[name] += seconds;
}

float cHindrances::getStandingTime() const
{
    return std::accumulate(mStandingTimes.begin(), mStandingTimes.end(), 0.0f,
                           [](float sum, const auto& entry) { return sum + entry.second; });
}

int cHindrances::getStandingShare() const
{
    return int(std::lround(100.0f * getStandingTime() / std::max(mTime, 1.0f)));
}

/// The worst three, each with its seconds.
std::string cHindrances::describe() const
{
    constexpr size_t WORST = 3;
    constexpr float WORTH_TELLING = 1.0f; // seconds

    std::vector<std::pair<std::string, float>> all(mStandingTimes.begin(), mStandingTimes.end());
    std::ranges::stable_sort(all, std::greater(), [](const auto& entry) { return entry.second; });
    std::string text;
    for (const auto& [name, seconds] : all | std::views::take(WORST))
        if (seconds >= WORTH_TELLING)
            text += (text.empty() ? ": " : ", ") + name + " " + std::to_string(std::lround(seconds));
    return "stood " + std::to_string(std::lround(getStandingTime())) + " s" + text;
}

/// What the chassis touches. A thing counts before the zombies that press the car against it, and they before the
/// ground.
std::string cHindrances::findHindrance(tWorld& world)
{
    const btCollisionObject* chassis = world.getPlayerVehicle(0)->getBone()->getBody();
    btDispatcher& dispatcher = *world.mPhysicsWorld->getDynamicsWorld()->getDispatcher();
    std::string found = "nothing";
    for (int i = 0; i < dispatcher.getNumManifolds(); i++)
    {
        const btPersistentManifold& contacts = *dispatcher.getManifoldByIndexInternal(i);
        const bool first = contacts.getBody0() == chassis;
        const btCollisionObject* other = first ? contacts.getBody1() : contacts.getBody0();
        if ((!first && contacts.getBody1() != chassis) || contacts.getNumContacts() == 0 ||
            !other->hasContactResponse())
            continue;
        const auto* actor = static_cast<const cActor*>(other->getUserPointer());
        const auto* creature = dynamic_cast<const cActorDestroyable*>(actor);
        if (creature && creature->getKind() == eActorKind::Zombie)
            found = "zombies";
        else if (actor)
            return describeThing(*actor);
    }
    return found;
}
