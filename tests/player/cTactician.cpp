#include "tests/player/cTactician.h"

#include "game/actors/explosives/cActorExplodingObject.h"
#include "game/actors/people/cActorRescue.h"
#include "game/actors/people/cActorRescueNpc.h"
#include "game/actors/pickups/cActorAmmoCrate.h"
#include "game/actors/pickups/cActorHpCrate.h"
#include "game/actors/pickups/cActorWeaponPickup.h"
#include "game/actors/zombies/bosses/cActorZombieBossCorrosive.h"
#include "game/actors/zombies/cActorZombie.h"
#include "game/actors/zombies/cActorZombieSpawnerArea.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/level/logic/cActorActivityTrigger.h"
#include "game/level/logic/cActorMission.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/nodes/cNode_ScriptLink.h"
#include "game/level/objects/cActorDestroyableContainer.h"
#include "game/level/objects/cActorTree.h"

using namespace Zelk;

static constexpr float ANYWHERE = 1000.0f;   // metres
static constexpr float LAST_RESORT = 800.0f; // metres of detour to what he has given up

static cActor* actorOf(const cNode* node)
{
    const auto* actorNode = dynamic_cast<const cNode_Actor*>(node);
    return actorNode ? actorNode->getActor() : nullptr;
}

static bool isWanted(eMissionType::Enum type, int target)
{
    return std::ranges::any_of(userData().getCurrentMapData()->mMissions, [&](const sMission& mission) {
        const bool anyWillDo = mission.target == eZombieType::Any || target == cActorDestroyableContainer::ANY;
        return mission.type == type && (mission.target == target || anyWillDo) && getLeftToDo(mission.id) > 0;
    });
}

cTactician::cTactician(tWorld& world, const cRoadMap& map, bool hasMissions)
    : mWorld(world), mCar(*world.getPlayerVehicle(0)), mMap(map), mHasMissions(hasMissions)
{
    for (const shared_ptr<cNode>& node : world.mLevel->getNodes())
        if (const auto* link = dynamic_cast<const cNode_ScriptLink*>(node.get()); link && link->mAction == "decCounter")
            mCountingLinks.push_back(link);
}

sErrand cTactician::decide(float elapsed)
{
    giveUpInTime(elapsed);
    mCondemned = {};
    mZombies = findAll<cActorZombie>(mWorld);
    std::erase_if(mZombies, [](const cActorZombie* each) { return each->getKind() != eActorKind::Zombie; });

    mZombiePlaces.clear();
    for (const cActorZombie* zombie : mZombies)
        mZombiePlaces.push_back(zombie->getPosition());

    if ((mRunUpTime -= elapsed) > 0.0f)
        return mRunUp;

    const bool racing = isRacing();
    tChoice choice = racing ? followScript(racing) : fetchSupplies();
    if (!choice && mGarrison.isBesieged())
        choice = defendGate();
    if (!choice && mHasMissions && !racing)
        choice = followScript(racing);
    if (!choice && mHasMissions)
        choice = gather(ANYWHERE, PI);
    if (!choice)
        choice = hunt(mCar.getPosition(), ANYWHERE, 0.0f);
    if (!choice)
        return {.place = mCar.getPosition()};
    if (isCovered(*choice, elapsed))
        choice->manner = sErrand::Ram;
    return takeRunUp(*choice).value_or(*choice);
}

/// A gun that stays silent before its target cannot see it. For a while he tries the bumper instead.
bool cTactician::isCovered(const sErrand& errand, float elapsed)
{
    constexpr float GUNS_REACH = 17.0f;                  // metres
    constexpr float PATIENCE = 3.0f, ANOTHER_TRY = 6.0f; // seconds

    const bool aiming =
        errand.manner == sErrand::Shoot && groundDistance(errand.place, mCar.getPosition()) < GUNS_REACH;
    const bool fired = std::exchange(mAmmo, mCar.getAmmo()) != mCar.getAmmo();
    mSilence = aiming && !fired && mSilence < ANOTHER_TRY ? mSilence + elapsed : 0.0f;
    return mSilence > PATIENCE;
}

/// A slow car only nudges a zombie, and is soon surrounded. It must get away first, along the clearest line.
cTactician::tChoice cTactician::takeRunUp(const sErrand& errand)
{
    constexpr float AT_THE_BUMPER = 4.5f, WAY = 20.0f; // metres
    constexpr float SLOW = 4.0f;                       // metres a second
    constexpr float DURATION = 2.2f;                   // seconds
    constexpr int DIRECTIONS = 12;

    const vec3 car = mCar.getPosition();
    if (errand.manner != sErrand::Ram || groundDistance(errand.place, car) > AT_THE_BUMPER || mCar.getSpeed() > SLOW)
        return {};

    float lowest = UNWANTED;
    for (int i = 0; i < DIRECTIONS; i++)
    {
        const vec3 place = car + directionOf(TWO_PI * float(i) / DIRECTIONS) * WAY;
        const float cost = mMap.getWorstToll(mix(car, place, 0.15f), place) + std::abs(bearingOf(mCar, place));
        if (cost < lowest)
            mRunUp = {"a run-up", place, sErrand::Ram}, lowest = cost;
    }
    mRunUpTime = DURATION;
    return mRunUp;
}

cTactician::tChoice cTactician::fetchSupplies()
{
    constexpr float HURT = 0.5f, BADLY_HURT = 0.3f, LOW_ON_AMMO = 0.3f;
    constexpr float SHORT_DETOUR = 30.0f, DETOUR = 70.0f, LONG_DETOUR = 200.0f; // metres
    constexpr float SUNK = 2.0f; // metres; a crate that is taken hides below the ground

    const auto fetch = [this]<class Crate>(std::vector<Crate*> crates, float detour, const char* purpose) -> tChoice {
        std::erase_if(crates,
                      [this](const Crate* crate) { return crate->getPosition().y < mWorld.mWaterLevel - SUNK; });
        Crate* crate = findCheapest(crates, [this](const Crate& each) { return getEffort(each); });
        return crate && getEffort(*crate) < detour ? tChoice(goFor(*crate, purpose)) : std::nullopt;
    };
    const bool armed = mCar.getWeaponID() != eWeaponID::None, empty = mCar.getAmmo() == 0;
    const bool bossAbout = std::ranges::any_of(mZombies, [this](const cActorZombie* each) {
        return each->getImBoss() && groundDistance(each->getPosition(), mCar.getPosition()) < LONG_DETOUR;
    });

    tChoice choice;
    if (mCar.getHealthNormalized() < HURT)
        choice = fetch(findAll<cActorHpCrate>(mWorld), mCar.getHealthNormalized() < BADLY_HURT ? LONG_DETOUR : DETOUR,
                       "health");
    if (!choice && (!armed || empty))
        choice = fetch(findAll<cActorWeaponPickup>(mWorld), DETOUR, "a weapon");
    if (!choice && armed && mCar.getAmmoNormalized() < LOW_ON_AMMO)
        choice = fetch(findAll<cActorAmmoCrate>(mWorld),
                       !empty      ? SHORT_DETOUR
                       : bossAbout ? LONG_DETOUR
                                   : DETOUR,
                       "ammunition");
    return choice;
}

cTactician::tChoice cTactician::defendGate()
{
    constexpr float GATE_PULL = 2.0f;

    const vec3 gate = mGarrison.getGatePosition();
    if (const tChoice choice = mGarrison.reloadSentry(mZombiePlaces))
        return choice;
    return hunt(gate, ANYWHERE, GATE_PULL).value_or(sErrand{.place = mCar.getPosition()});
}

cTactician::tChoice cTactician::followScript(bool racing)
{
    constexpr float ON_THE_WAY = 25.0f, STILL_FAR = 40.0f; // metres
    constexpr float SWERVE = 0.3f;                         // radians

    std::vector<cActorMission*> goals = findAll<cActorMission>(mWorld);
    std::erase_if(goals, [](const cActorMission* goal) {
        return !goal->isActive() || goal->getEventCounter() <= 0 || getLeftToDo(goal->getMissionId()) <= 0;
    });
    // One mission after the other: most start over unless they are finished in a day.
    std::ranges::stable_sort(goals, {}, [this](const cActorMission* goal) {
        return std::pair{goal->getMissionId(), groundDistance(goal->getPosition(), mCar.getPosition())};
    });

    for (const cActorMission* goal : goals)
    {
        if (goal->getFinishPositionIndicator())
            return sErrand{"a signpost", goal->getPosition(), sErrand::Ram};
        cActor* cause = findCheapest(findCauses(*goal), [this](const cActor& each) {
            return std::min(getEffort(each), dynamic_cast<const cActorDestroyable*>(&each) ? UNWANTED : ANYWHERE);
        });
        if (!cause)
            continue;
        if (!racing && groundDistance(cause->getPosition(), mCar.getPosition()) > STILL_FAR &&
            std::abs(bearingOf(mCar, cause->getPosition())) < HALF_PI)
            if (const tChoice choice = gather(ON_THE_WAY, SWERVE))
                return choice;
        if (const tChoice choice = workOn(*goal, *cause))
            return choice;
    }
    return {};
}

cTactician::tChoice cTactician::workOn(const cActorMission& goal, cActor& cause)
{
    constexpr float SPAWNERS_REACH = 60.0f, SAME_PLACE = 1.0f; // metres

    if (dynamic_cast<cActorActivityTrigger*>(&cause))
        return sErrand{"a cross", cause.getPosition(), sErrand::Park};
    if (dynamic_cast<cActorRescue*>(&cause))
        return rescue(goal.getPosition());
    if (dynamic_cast<cActorZombieSpawnerArea*>(&cause))
    {
        const bool there = groundDistance(cause.getPosition(), mCar.getPosition()) < SPAWNERS_REACH;
        const tChoice choice = there ? hunt(cause.getPosition(), SPAWNERS_REACH, 0.5f) : std::nullopt;
        return choice.value_or(sErrand{"a place to clear", cause.getPosition(), sErrand::Ram});
    }

    auto* thing = dynamic_cast<cActorDestroyable*>(&cause);
    if (!thing)
        return sErrand{"a checkpoint", cause.getPosition(), sErrand::Ram};
    if (thing->getKind() == eActorKind::Zombie)
        return fight(static_cast<cActorZombie&>(*thing));
    if (thing->getKind() != eActorKind::Building)
        return goFor(*thing, "a mission's target", sErrand::Crash);

    // Where the goal points at a cross, that fires a charge.
    for (const cActorActivityTrigger* cross : findAll<cActorActivityTrigger>(mWorld))
        if (groundDistance(cross->getPosition(), goal.getPosition()) < SAME_PLACE)
            return sErrand{"a charge", cross->getPosition(), sErrand::Park};
    return blowUp(*thing);
}

/// The survivor comes out when the circle is clear, and is aboard when the car touches him.
sErrand cTactician::rescue(const vec3& centre)
{
    constexpr float CIRCLE = 15.5f, IN_SIGHT = 60.0f; // metres

    if (groundDistance(centre, mCar.getPosition()) < IN_SIGHT)
        if (const tChoice choice = hunt(centre, CIRCLE, 0.0f))
            return *choice;
    for (const cActorRescueNpc* survivor : findAll<cActorRescueNpc>(mWorld))
        if (groundDistance(centre, survivor->getPosition()) < CIRCLE)
            return {"a survivor", survivor->getPosition(), sErrand::Crash};
    return {"a rescue", centre, sErrand::Park};
}

cTactician::tChoice cTactician::blowUp(cActorDestroyable& building)
{
    const cActorExplodingObject* barrel = findCheapest(findAll<cActorExplodingObject>(mWorld), [&](const auto& each) {
        const float gap = groundDistance(each.getPosition(), building.getPosition()) - building.getBoundingRadius();
        return gap < each.getExplodeRadius() ? gap : UNWANTED;
    });
    if (!barrel)
        return {};
    mCondemned = &building;
    return sErrand{"a building's barrels", barrel->getPosition(), sErrand::Shoot};
}

cTactician::tChoice cTactician::fight(cActorZombie& zombie)
{
    const bool cornered = mMap.getToll(zombie.getPosition()) >= cRoadMap::SOLID_TOLL;
    if (!zombie.getImBoss())
        return goFor(zombie, "a zombie", cornered && mCar.getAmmo() > 0 ? sErrand::Shoot : sErrand::Ram);
    const bool soft = dynamic_cast<cActorZombieBossCorrosive*>(&zombie);
    return sErrand{"a boss", zombie.getPosition(), soft || mCar.getAmmo() == 0 ? sErrand::Ram : sErrand::Shoot};
}

cTactician::tChoice cTactician::gather(float reach, float widestTurn)
{
    std::vector<cActorDestroyable*> wanted;
    for (cActorZombie* zombie : mZombies)
        if (!zombie->getImBoss() && isWanted(eMissionType::Kill, zombie->getZombieType()))
            wanted.push_back(zombie);
    for (cActorDestroyableContainer* box : findAll<cActorDestroyableContainer>(mWorld))
        if (isWanted(eMissionType::Collect, box->getResourceType()))
            wanted.push_back(box);

    cActorDestroyable* next = findCheapest(wanted, [&](const cActor& each) {
        const bool inReach =
            groundDistance(each.getPosition(), mCar.getPosition()) < reach && getEffort(each) < LAST_RESORT;
        return inReach && std::abs(bearingOf(mCar, each.getPosition())) <= widestTurn
                   ? getEffort(each) - getCrowdBonus(each)
                   : UNWANTED;
    });
    return next ? tChoice(goFor(*next, next->getKind() == eActorKind::Zombie ? "wanted zombies" : "boxes"))
                : std::nullopt;
}

cTactician::tChoice cTactician::hunt(const vec3& centre, float radius, float pull)
{
    constexpr float BOSSES_LAST = 30.0f; // metres
    constexpr float DENT = 1.0f;         // metres for each point of health that running it over costs

    cActorZombie* prey = findCheapest(mZombies, [&](const cActorZombie& each) {
        const float distance = groundDistance(each.getPosition(), centre);
        if (distance > radius || (each.getImBoss() && mCar.getAmmo() == 0))
            return UNWANTED;
        return getEffort(each) - getCrowdBonus(each) + DENT * float(each.getHitDamage()) + pull * distance +
               (each.getImBoss() ? BOSSES_LAST : 0.0f);
    });
    return prey ? fight(*prey) : std::nullopt;
}

/// Only a race has goals that are reached by driving through.
bool cTactician::isRacing() const
{
    return mHasMissions && std::ranges::any_of(mCountingLinks, [](const cNode_ScriptLink* link) {
               const cActor* cause = actorOf(link->getSource());
               const auto* goal = dynamic_cast<const cActorMission*>(actorOf(link->getTarget()));
               return cause && cause->getClass() == cActorTrigger::mClassInfo && goal &&
                      getLeftToDo(goal->getMissionId()) > 0;
           });
}

std::vector<cActor*> cTactician::findCauses(const cActorMission& goal) const
{
    std::vector<cActor*> causes;
    for (const cNode_ScriptLink* link : mCountingLinks)
    {
        cActor* cause = actorOf(link->getTarget()) == &goal ? actorOf(link->getSource()) : nullptr;
        const auto* thing = dynamic_cast<const cActorDestroyable*>(cause);
        const bool felled = dynamic_cast<const cActorTree*>(cause) && !thing->getBone();
        if (cause && (!thing || thing->isAlive()) && !felled)
            causes.push_back(cause);
    }
    return causes;
}

float cTactician::getEffort(const cActor& actor) const
{
    constexpr float TURN = 22.0f;     // metres for each radian
    constexpr float LOYALTY = 6.0f;   // metres; or he would waver between two
    constexpr float CORNERED = 30.0f; // metres, for what stands at an obstacle

    constexpr float RUN_UP = 8.0f, RAMMING_SPEED = 6.0f;    // a slow car only nudges, and is surrounded
    constexpr float NO_RUN_UP = 60.0f, TIGHTEST_ARC = 5.0f; // metres
    constexpr float GRIP = 18.0f;                           // metres a second, each second, sideways

    const vec3 place = actor.getPosition();
    if (mMap.isHopeless(place))
        return UNWANTED;
    if (std::ranges::count(mGivenUp, &actor, &weak_ptr<cActor>::get) > 0)
        return LAST_RESORT;
    const float distance = groundDistance(place, mCar.getPosition()), turn = std::abs(bearingOf(mCar, place));
    const bool tooNear = (distance < RUN_UP && mCar.getSpeed() < RAMMING_SPEED) ||
                         arcRadiusFor(turn, distance) < std::max(TIGHTEST_ARC, square(mCar.getSpeed()) / GRIP);
    return distance + TURN * turn + (tooNear ? NO_RUN_UP : 0.0f) +
           (mMap.getToll(place) >= cRoadMap::SOLID_TOLL ? CORNERED : 0.0f) - (&actor == mQuarry.get() ? LOYALTY : 0.0f);
}

float cTactician::getCrowdBonus(const cActor& actor) const
{
    constexpr float SIGHT = 70.0f, NEIGHBOURHOOD = 4.0f, WORTH = 5.0f; // metres
    constexpr int CROWD = 7;

    const vec3 place = actor.getPosition();
    if (groundDistance(place, mCar.getPosition()) > SIGHT)
        return 0.0f;
    const auto isNeighbour = [&](const vec3& other) { return lengthSquared(other - place) < square(NEIGHBOURHOOD); };
    return WORTH * float(std::min(int(std::ranges::count_if(mZombiePlaces, isNeighbour)), CROWD));
}

sErrand cTactician::goFor(cActor& actor, const char* purpose, sErrand::eManner manner)
{
    if (mQuarry.get() != &actor)
        mChaseTime = 0.0f;
    mQuarry = &actor;
    return {purpose, actor.getPosition(), manner};
}

void cTactician::giveUpInTime(float elapsed)
{
    constexpr float CLOSE = 20.0f;    // metres
    constexpr float PATIENCE = 10.0f; // seconds
    constexpr size_t MEMORY = 12;

    if (!mQuarry || groundDistance(mQuarry->getPosition(), mCar.getPosition()) > CLOSE ||
        (mChaseTime += elapsed) < PATIENCE)
        return;
    mGivenUp.push_back(std::exchange(mQuarry, {}));
    if (mGivenUp.size() > MEMORY)
        mGivenUp.erase(mGivenUp.begin());
}
