/*
 * Pulls three vehicles along a route and lets the stick aim a gun on the first. setup() reads the
 * route once; formUp(), which restart() runs too, then lines up the vehicles and makes a puller
 * for each. Under way, update() moves each vehicle's target along the route, and physicsUpdate()
 * pulls towards it and evens out the distances. Hits lower one shared health: at zero
 * checkGameOver() blows the convoy up, while updateIngame() wins the run once no active mission
 * has anything left to count.
 */
#include "game/worlds/modes/cGameWorldConvoy.h"

#include "engine/physics/BulletRigidBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/btmath.h"
#include "game/actors/fighters/cActorConvoyTurret.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/app/hud/banners.h"
#include "game/app/widgets/actions.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/level/logic/cActorPlayerStart.h"
#include "game/level/logic/cActorWaypoint.h"
#include "game/worlds/modes/cActorPuller.h"

#include <btBulletDynamicsCommon.h>

using namespace Zelk;

static constexpr float SIGHT_FACTOR = 2.0f;
static constexpr float HP_PER_UPGRADE = 1.35f;   // a factor
static constexpr float SQUISH_THRESHOLD = 50.0f; // slow as they are, the trucks still run zombies over
static constexpr int TRUCK_HEALTH = 100;         // never touched: blows go to the convoy as a whole
static constexpr int AMBULANCE_MAP = 5;
static constexpr int LEADER = 1; // among the player's vehicles, whose first is his own; in the line it is the first
static constexpr int CONSOLATION = 1; // coins that the results show for a convoy that is lost
static constexpr int TURRET_HINT_TAG = 555;

// Speeds are the pullers': the vehicles follow at about an eighth of them.
static constexpr float CRUISING_SPEED = 35.0f, CATCH_UP_SPEED = 40.0f;
static constexpr float START_ACCELERATION = 5.0f, CLOSING_ACCELERATION = 1.5f, BRAKING = 4.0f;
// Tied to the two lines above: 7 s at 5 metres a second gained each second make 35, the cruising
// speed. Change one and the followers leave the start phase faster or slower than the leader.
static constexpr float START_TIME = 7.0f;    // seconds, in which all gather speed like the leader
static constexpr float GAP_TOLERANCE = 0.3f; // metres

static bool liesOnItsRoof(const cActorVehicle& vehicle)
{
    // Column 1 is the vehicle's own up axis in world space. Its y falls below zero once the tilt
    // passes 90 degrees, so a vehicle lying exactly on its side does not count.
    const btVector3 up = vehicle.getBone()->getMatrix().getBasis().getColumn(1);
    return up.y() < 0.0f;
}

/// Between -2 and 2, and out of step with that of every other place in the line. Rates are radians a second.
static float waver(size_t place, float time, float firstRate, float secondRate)
{
    // The place only shifts the phase: at time 0 the first vehicle gets 1 + 0 = 1, the second
    // about -1.00 + 0.93 = -0.07.
    return std::cos(3.2f * float(place) + firstRate * time) + std::sin(1.2f * float(place) + secondRate * time);
}

bool cGameWorldConvoy::isDueToday()
{
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const sMission* mission = getActiveMission(slot); mission && mission->type == eMissionType::Convoy)
            return true;
    return false;
}

// --- forming up -----------------------------------------------------------------------------------------------------

cGameWorldConvoy::cGameWorldConvoy(cGameWorldZoduzoruziCallback* callback) : cGameWorldGuardDuty(callback)
{
    mBasicZombieSightFactor = SIGHT_FACTOR;
    mView.setMode(cRunView::StrategicCamera);
}

cGameWorldConvoy::~cGameWorldConvoy() = default;

void cGameWorldConvoy::setup()
{
    cGameWorldGuardDuty::setup();
    mHudRoot->getChildByTag(CameraButton)->setVisible(false);
    createConvoyHpSlider();

    const cMapData* map = userData().getCurrentMapData();
    // Two upgrades turn 600 into 810 and then 1093, cut to a whole number. This stays out of
    // formUp(): without a map record it starts from mConvoyHpMax itself, so running it for each
    // restart would add the upgrades again.
    float health = float(map ? map->mConvoyHp : mConvoyHpMax);
    for (int level = 0; level < userData().getConvoyUpgradeLevel(); level++)
        health *= HP_PER_UPGRADE;
    mConvoyHpMax = int(health);

    // The points are appended and kept for later runs, so this must not be repeated in restart().
    // formUp() needs them to know which way the line faces.
    initConvoyNavigation();
    formUp();
}

void cGameWorldConvoy::restart()
{
    // formUp() appends to both lists, so the old entries have to go first. They also point to the
    // vehicles of the run that is ending.
    destroyPullers();
    mConvoyVehicles.clear();
    cGameWorldGuardDuty::restart();
    formUp();
}

void cGameWorldConvoy::createConvoyHpSlider()
{
    createHealthPanel("CONVOY HP");
}

void cGameWorldConvoy::formUp()
{
    // Relies on mConvoyHpMax being final. The vehicles must exist before the pullers, which are
    // built from their list, and before the camera is given the leader to follow.
    mConvoyHp = mConvoyHpMax;
    mConvoyTime = 0.0f;
    mArrived = mCompleted = false;
    createConvoy();
    createPullers();

    mView.follow(*mPlayerVehicles[LEADER]);
    mView.updateCamera(0.0f);
}

void cGameWorldConvoy::initConvoyNavigation()
{
    for (const shared_ptr<cActor>& actor : mActors)
    {
        auto* start = dynamic_cast<cActorPlayerStart*>(actor.get());
        if (!start)
            continue;
        // The start itself is the first point. For waypoints A, B, C that lead back to A, the
        // route becomes start, A, B, C and ends there.
        mRoutePoints.push_back(start->getPosition());

        std::vector<const cActor*> visited; // a ring is driven once
        for (cActor* next = start->getFirstWaypoint(); next && std::ranges::count(visited, next) == 0;)
        {
            auto* waypoint = dynamic_cast<cActorWaypoint*>(next);
            if (!waypoint)
            {
                // The points gathered so far are kept, so the route simply ends before the actor
                // that is no waypoint.
                cLogger::logInternal(eLogSeverity::ImportantInfo, "Invalid waypoint class:%s",
                                     next->getClass()->mName.c_str());
                break;
            }
            visited.push_back(waypoint);
            mRoutePoints.push_back(waypoint->getPosition());
            next = waypoint->getNextWaypoint();
        }
    }
}

void cGameWorldConvoy::createConvoy()
{
    constexpr float BUMPER_ROOM = 2.0f, CAR_SPAWN_HEIGHT = 1.5f; // metres

    // addTruck() appends to mPlayerVehicles, so the leader has to be added first to be found at
    // LEADER, where the camera and the gun look for it.
    cActorVehicle* leader = addTruck(eVehicleID::ConvoyLeader);
    cActorVehicle* last =
        addTruck(userData().getCurrentMap() == AMBULANCE_MAP ? eVehicleID::ConvoyAmbulance : eVehicleID::ConvoyTruck);
    if (mPlayerVehicle->getVehicleData()->mIsTank)
        mPlayerVehicle->dropAmmo();
    else
        mPlayerVehicle->removeTurret();

    // With a single point, or two at the same place, there is no direction to take, and the line
    // faces along Z.
    const vec3 ahead = mRoutePoints.size() > 1 ? normalizedOr(mRoutePoints[1] - mRoutePoints[0], Z_AXIS) : Z_AXIS;
    vec3 place = mStartPosition;
    float tail = 0.0f; // of the one ahead, behind its origin
    for (cActorVehicle* vehicle : {leader, mPlayerVehicle, last})
    {
        const float halfLength = 0.5f * vehicle->getBoxSize().z, middle = vehicle->getBoxCenter().z;
        // Gaps run from origin to origin, though boxes need not be centred on theirs. A leader 6 m
        // long with its box centre at 0.5 has a tail of 3 - 0.5 = 2.5; a car 4 m long, centred,
        // then gets 2.5 + 2 + 2 + 0 = 6.5, which leaves 2 m between the bumpers. The leader's own
        // gap stays 0, as it stands on the start position.
        const float gap = vehicle == leader ? 0.0f : tail + BUMPER_ROOM + halfLength + middle;
        const float height = vehicle == mPlayerVehicle ? CAR_SPAWN_HEIGHT : vehicle->getVehicleData()->mSpawnHeight;
        place = place - ahead * gap;
        tail = halfLength - middle;

        vehicle->setMatrix(place + Y_AXIS * height, directionFromVector(ahead));
        vehicle->makeInvulnerable();
        vehicle->setSquishThreshold(SQUISH_THRESHOLD);
        mConvoyVehicles.push_back({vehicle, gap});
    }
    mountTurret(leader);
}

void cGameWorldConvoy::mountTurret(cActorVehicle* truck)
{
    constexpr vec3 ON_THE_BED = {0.0f, 3.2f, -2.57f};

    mTurret = new cActorConvoyTurret;
    mTurret->setTurretRenderModelFilename("vehicles/Convoy_gunner/gunner_machinegun.h3d");
    mTurret->setTurretLocalPos(ON_THE_BED);
    mTurret->setTurretLocalOri(quat(Y_AXIS, PI));
    mTurret->setVehicle(truck);
    addActor(mTurret);
}

cActorVehicle* cGameWorldConvoy::addTruck(int id)
{
    auto* truck = new cActorVehicle;
    truck->setVehicleData(gameData().getVehicleByID(id));
    // Only a first place: createConvoy() sets the final one when the sizes of all three are known.
    truck->setPosition(mStartPosition);
    addActor(truck);
    truck->setHealth(TRUCK_HEALTH);
    // Being in this list is what exposes a truck to the roof check in checkGameOver() and to the
    // blasts in blowUpConvoy().
    return mPlayerVehicles.emplace_back(truck);
}

void cGameWorldConvoy::createPullers()
{
    // Keeps the order of mConvoyVehicles, since physicsUpdate() uses one index for both lists.
    for (const sConvoyVehicleInfo& member : mConvoyVehicles)
        mPullers.push_back(std::make_unique<cActorPuller>(mPhysicsWorld.get(), member.vehicle));
}

void cGameWorldConvoy::destroyPullers()
{
    // physicsUpdate() loops over the pullers, so an empty list also stops all steering and gap
    // keeping.
    mPullers.clear();
}

void cGameWorldConvoy::dayAnnouncement()
{
    cGameWorldGuardDuty::dayAnnouncement();
    announceOrder(mHudRoot.get(), "DEFEND THE CONVOY");
}

// --- under way ------------------------------------------------------------------------------------------------------

void cGameWorldConvoy::update(float dt)
{
    cGameWorldGuardDuty::update(dt);
    // Each vehicle walks its own target, so the followers take the bends where the leader took
    // them instead of cutting across to it.
    if (!mArrived)
        for (sConvoyVehicleInfo& member : mConvoyVehicles)
            convoyNavigate(member.navigation, member.vehicle->GetPosition());
    aimTurret();
}

/// Walks the target along the route until it is far enough ahead, and would only get further.
void cGameWorldConvoy::convoyNavigate(sNavigationInfo& navigation, const vec3& position)
{
    constexpr float LOOK_AHEAD = 20.0f, STEP = 0.1f; // metres

    auto& [waypoint, progress, target] = navigation;
    // True once a target, not the vehicle, has run off the end of the route, and any one of the
    // three is enough. A route with fewer than two points counts as arrived at the first call.
    mArrived |= waypoint + 1 >= mRoutePoints.size();

    // Once set, it stays set for the rest of this walk, which carries the target on through a bend
    // as long as that brings it nearer. On a straight, a target 25 m away is far already and the
    // next step is farther, so it waits until the vehicle is within 20 m.
    bool far = false;
    for (; waypoint + 1 < mRoutePoints.size(); waypoint++, progress = 0.0f)
    {
        const vec3 &from = mRoutePoints[waypoint], &to = mRoutePoints[waypoint + 1];
        // The step is a share of the stretch: 0.1 m of 50 m is 0.002. Two equal points make it
        // infinite, so the loop is skipped and the walk goes on with the next stretch.
        for (const float step = STEP / length(to - from); progress + step <= 1.0f; progress += step)
        {
            target = mix(from, to, progress);
            const float distance = length(target - position);
            far |= distance > LOOK_AHEAD;
            if (far && length(mix(from, to, progress + step) - position) > distance)
                return;
        }
        target = to;
    }
}

void cGameWorldConvoy::physicsUpdate(float dt)
{
    constexpr float SURGE = 1.2f, SWAY = 1.5f; // metres a second: no two drivers are alike

    cGameWorldGuardDuty::physicsUpdate(dt);
    // The line stands still until the first touch, and nothing is pulled any more after arrival.
    // Winning does not stop it: only the acceleration below asks for isPlaying().
    if (mPhase == ePhase::WaitingForStart || mArrived)
        return;
    mConvoyTime += dt;

    vec3 ahead; // where the vehicle in front is pulled to
    for (size_t i = 0; i < mPullers.size(); i++)
    {
        // Surge and sway shape only this step's pull and are not added to member.speed, so they
        // never build up.
        const float surge = SURGE * waver(i, mConvoyTime, 0.4f, 0.15f);
        const float sway = SWAY * waver(i, mConvoyTime, 0.3f, 1.0f);

        sConvoyVehicleInfo& member = mConvoyVehicles[i];
        const vec3 now = member.vehicle->GetPosition();
        const vec3 direction = normalizedOr(member.navigation.target - now, Z_AXIS);
        const vec3 next = now + direction * ((member.speed + surge) * dt);

        // After START_TIME only the leader still gathers speed by itself; the followers' speed is
        // then left to keepGap().
        if (isPlaying() && member.speed < CRUISING_SPEED && (i == 0 || mConvoyTime < START_TIME))
            member.speed += START_ACCELERATION * dt;
        // Measured between the points the vehicles are pulled to, before sway is added, so that
        // weaving sideways does not count as distance.
        if (i > 0)
            member.keepGap(length(ahead - next), dt);
        ahead = next;

        mPullers[i]->pull(next + cross(Y_AXIS, direction) * (sway * dt), direction);
    }
}

void cGameWorldConvoy::sConvoyVehicleInfo::keepGap(float distance, float dt)
{
    // Between the gap and GAP_TOLERANCE beyond it the speed is left alone, which keeps a follower
    // from switching between braking and closing. With a gap of 6.5 it brakes below 6.5, holds up
    // to 6.8 and closes above that. The cap lies above the cruising speed, or a straggler could
    // not catch up with the leader.
    if (distance < gap)
        speed -= BRAKING * dt;
    else if (distance > gap + GAP_TOLERANCE)
        speed += CLOSING_ACCELERATION * dt;
    speed = std::min(speed, CATCH_UP_SPEED);
}

// --- the gun --------------------------------------------------------------------------------------------------------

void cGameWorldConvoy::createControls()
{
    const vec2 saved = userData().getControlButtonPosition(eControlScheme::Pad, eControlButtons::Backward);
    const sGuiVec2 stick = {saved.x, saved.y + 30.0f};

    mControlsRoot = mHudRoot->addChild(new cWidget, HUD_Z);
    mControlPositions.fill({-1.0f, -1.0f});
    addStick(stick);
    addSprite(mControlsRoot.get(), "images/tutorial_turret.png",
              {.at = stick + sGuiVec2{-66, 170}, .z = HUD_Z, .tag = TURRET_HINT_TAG});
}

void cGameWorldConvoy::touchBegan(int id, float x, float y)
{
    cGameWorldGuardDuty::touchBegan(id, x, y);
    // This is what sets the convoy moving, as physicsUpdate() does nothing while the phase is
    // WaitingForStart.
    if (mPhase == ePhase::WaitingForStart)
        mPhase = ePhase::Playing;
    if (cWidget* hint = mControlsRoot->getChildByTag(TURRET_HINT_TAG))
        hint->runAction(new cGuiSequence({fadeTo(1.0f, 0.0f), new cGuiRemove}));
}

void cGameWorldConvoy::updateControls(bool pressed, sGuiVec2 position, int id)
{
    // A finger that slides out of reach neither moves nor frees the stick; only lifting it does.
    if (!pressed)
        releaseControl(id);
    else if (position.distance(mControlPositions[LeftOrStick]) < STICK_REACH)
        holdStick(position, id);
}

void cGameWorldConvoy::aimTurret()
{
    constexpr float AIM_DISTANCE = 25.0f; // metres

    const bool firing = isPlaying() && mTouches.stick != NO_TOUCH;
    mTurret->setEngage(firing);
    // The target is set anew with each update, so it travels with the leader while the stick is
    // held. Letting go stops the firing but leaves the last target in place.
    if (firing)
        mTurret->setTurretTargetPos(flat(getPlayerVehicle(LEADER)->GetPosition()) + getStickDirection() * AIM_DISTANCE);
}

void cGameWorldConvoy::targetPicking(sGuiVec2 point)
{
    constexpr float RANGE = 200.0f; // metres

    const auto [eye, direction] = mView.getRayThrough(point);
    const sPhysicsRayHit hit =
        mPhysicsWorld->castRay(toBullet(eye), toBullet(eye + direction * RANGE), eCollisionGroup::Scenery);
    // Only a body without a user pointer is accepted. A miss, or a hit on anything else, keeps the
    // old target.
    if (hit.hit && !hit.object->getUserPointer())
        mTurret->setTurretTargetPos(hit.point);
}

// --- through, or lost -----------------------------------------------------------------------------------------------

void cGameWorldConvoy::vehicleDamaged(int damage)
{
    // The vehicles roll on after the win, so later blows must not count. The floor of 0 keeps the
    // health bar's value from going negative.
    if (!mCompleted)
        mConvoyHp = std::max(mConvoyHp - damage, 0);
}

void cGameWorldConvoy::updateIngame(float dt)
{
    cGameWorldGuardDuty::updateIngame(dt);
    // Set again with each call while the convoy is under way, so that a loss at any moment finds
    // it; complete() replaces it with the reward.
    mCollectedCoins = CONSOLATION;
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const sMission* mission = getActiveMission(slot); mission && userData().getMissionCounter(mission->id) > 0)
            return;
    complete(); // even if it has just blown up: the save game counts the mission already
}

void cGameWorldConvoy::complete()
{
    mCompleted = true;
    mView.stopFollowing(); // it rolls on, out of the picture
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const sMission* mission = getActiveMission(slot))
            mCollectedCoins = mission->reward.value;
    // Has to follow the loop above, which puts the reward in place of the consolation.
    userData().addCurrency(mCollectedCoins);
    win();
}

void cGameWorldConvoy::checkGameOver()
{
    if (isPlaying() && mConvoyHp <= 0)
        blowUpConvoy();
    // Checked after the health, so a vehicle on its roof empties the bar first and the convoy
    // blows up at the next check.
    for (const cActorVehicle* vehicle : mPlayerVehicles)
        if (liesOnItsRoof(*vehicle))
            mConvoyHp = 0;
}

void cGameWorldConvoy::blowUpConvoy()
{
    constexpr float BLAST_RADIUS = 15.0f, BLAST_FORCE = 400.0f;
    constexpr int BLAST_DAMAGE = 500;

    mPhase = ePhase::Failed; // before the blasts, so that nothing they kill counts
    config().setInt(SETTING_CONVOY_LOST, 1);
    // The pullers must be gone before the blasts, or they would go on dragging the wrecks along
    // the route.
    destroyPullers();
    for (cActorVehicle* vehicle : mPlayerVehicles)
    {
        vehicle->blowUp();
        vehicle->pauseSounds();
        explosionOccured(
            {.center = vehicle->GetPosition(), .radius = BLAST_RADIUS, .force = BLAST_FORCE, .damage = BLAST_DAMAGE});
    }
    playSound(eSoundTypes::GameOver, getPlayerPos());
    endRun(ePhase::Wrecked, "");
}
