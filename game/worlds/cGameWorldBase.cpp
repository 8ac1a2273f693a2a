/*
 * Shows one car on a stand, with a view that the player turns by finger. Touches change the stored
 * yaw and pitch; update then measures or brakes the turning speed, advances sway and blend, and
 * places the camera from all of them. The place of the stand, read once from the level, anchors
 * the car, the effect, the camera and the soft shadows. changeCar replaces the car as a whole,
 * also when its data file changes.
 */
#include "game/worlds/cGameWorldBase.h"

#include "engine/core/scalar.h"
#include "engine/gui/cWidget.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/world/cActorParticle.h"
#include "game/actors/player/cActorGarageVehicle.h"
#include "game/app/widgets/layout.h"
#include "game/data/records/cGameData.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/worlds/levelRules.h"
#include "game/worlds/worldCamera.h"

using namespace Zelk;

// Metres.
static constexpr float VIEW_RANGE = 300.0f;
static constexpr float ORBIT_HEIGHT = 1.6f, EFFECT_HEIGHT = 3.0f; // above the stand

// Degrees and seconds.
static constexpr float FIELD_OF_VIEW = 60.0f;
static constexpr float FIRST_YAW = 35.0f; // off the car's nose
static constexpr float LOWEST_PITCH = 12.0f, HIGHEST_PITCH = 90.0f;
static constexpr float TURN_PER_PIXEL = 0.2f;
static constexpr float FASTEST_TURN = 200.0f, TURN_FRICTION = 50.0f;
static constexpr float FINGER_FOLLOW_RATE = 10.0f; // per second, at which the turn takes the finger's speed
static constexpr float YAW_SWAY = 1.0f, PITCH_SWAY = 0.5f;
// Yaw swings once in about 7 seconds and pitch in about 14.
static constexpr float YAW_SWAY_RATE = 0.9f, PITCH_SWAY_RATE = 0.45f; // radians a second
static constexpr float BLEND_TIME = 0.5f;

// The tiles along the bottom are as wide as the screen. On a flat one they reach so high that the car must move up.
static constexpr float FLAT_ASPECT = 16.0f / 9.0f;
static constexpr float LIFT_PER_ASPECT = 0.22f; // halves of the picture

static constexpr int RELOAD_KEY = 'r';

cGameWorldBase::cGameWorldBase(const char* levelFile, float shadowDistance, float aoDistance)
    : cGameWorldBackdrop(levelFile, FIELD_OF_VIEW, VIEW_RANGE), mShadowDistance(shadowDistance), mAoDistance(aoDistance)
{
    // Named with its class, as no override of a derived class can run during construction.
    cGameWorldBase::createLevel();
    if (const cNode* stand = findNodeOfTemplate(*mLevel, "playerStartPos"))
    {
        mStandPosition = stand->getPosition();
        mStandOrientation = stand->getOrientation();
    }
    // The stand's heading is taken off, so the first view has the same angle to the car however
    // the stand is turned. Both yaws start equal, so that a drag before the first update measures
    // no jump.
    mYaw = mPreviousYaw = FIRST_YAW - headingOf(mStandOrientation * Z_AXIS) * (180.0f / PI);
    placeCamera();

    mViewport->setEventHandler({this, &cGameWorldBase::eventHandler}, this);
    mViewport->setActive(true);
}

cGameWorldBase::~cGameWorldBase() = default;

void cGameWorldBase::createLevel()
{
    for (const auto& component : mLevel->getComponents())
        component->create();
    for (const shared_ptr<cNode>& node : mLevel->getNodes())
    {
        auto* actor = dynamic_cast<cNode_Actor*>(node.get());
        if (actor && actor->getActorTemplate() && !isIdleMission(*actor) &&
            !isHeldBackByMissions(*actor, eFinished::WhenDone))
            actor->create();
    }
    mLevel->createEnvironment();
}

void cGameWorldBase::update(float dt)
{
    cGameWorldBackdrop::update(dt);

    updateTurning(dt);
    mSwayTime += dt;
    mBlendProgress = moveTowards(mBlendProgress, 1.0f, dt / BLEND_TIME);
    placeCamera();

    // Set in each frame, so it also reaches a sun that a reload has put in place of the old one.
    setSunShadowRange(mShadowDistance);
    laySoftShadowsAround(mStandPosition, mAoDistance);
}

void cGameWorldBase::reloadResource(const char* file)
{
    const std::string_view name = file;
    if (name == "vehicles/vehicles.json")
        changeCar(mCarId, false);
    else if (name == "models/garage/garage.h3d")
        mGarageModel = std::make_unique<cRenderNodeModel>(mRenderWorld.get(), file, 0);
    else
        cGameWorldBackdrop::reloadResource(file);
}

// --- the car --------------------------------------------------------------------------------------------------------

void cGameWorldBase::changeCar(int vehicleID, bool fullTuning)
{
    // Remembered even if there is no such record, so that a reload of the data can look for it
    // again. The old car goes in any case, and the pointer stays null until a new one exists.
    mCarId = vehicleID;
    releaseActor(std::exchange(mGarageVehicle, nullptr));

    const cVehicleData* record = gameData().getVehicleOrBuggy(vehicleID);
    if (!record)
        return;

    mGarageVehicle = new cActorGarageVehicle(fullTuning);
    mGarageVehicle->setVehicleData(record);
    mGarageVehicle->setOrientation(mStandOrientation);
    addActor(mGarageVehicle);
    // A car whose bottom lies at -0.4 is placed 0.4 above the stand, so that it rests on it.
    mGarageVehicle->setPosition(mStandPosition - Y_AXIS * mGarageVehicle->getCarBottom());
}

void cGameWorldBase::applyCarTuning(bool animate)
{
    if (mGarageVehicle)
        mGarageVehicle->applyTuning(animate);
}

void cGameWorldBase::spawnEffect()
{
    auto* effect = new cActorParticle;
    effect->setEffectFilename("particles/demolution.pyro");
    effect->setPosition(mStandPosition + Y_AXIS * EFFECT_HEIGHT);
    effect->setRemoveOnFinish(true);
    addActor(effect);
}

// --- the view -------------------------------------------------------------------------------------------------------

void cGameWorldBase::setCameraParams(const sFraming& framing)
{
    // Starts from what is shown now, so a call in the middle of a blend causes no jump. This must
    // come first, as getFraming reads the fields set below.
    mBlendFrom = getFraming();
    mBlendTo = framing;
    mBlendProgress = 0.0f;
}

bool cGameWorldBase::eventHandler(cWidget* widget, sGuiEvent& event)
{
    if (event.kind == eGuiEvent::KeyUp && event.code == RELOAD_KEY)
        changeCar(mCarId, false);
    if (!event.isTouch() || event.code != 0) // only the first finger turns the view
        return true;

    if (event.kind == eGuiEvent::TouchBegan)
    {
        mDragging = true;
        mYawSpeed = 0.0f;
        mLastTouch = {event.x, event.y};
    }
    else if (event.kind != eGuiEvent::TouchMoved)
        mDragging = false;
    else if (mDragging)
        dragTo({event.x, event.y});
    return true;
}

void cGameWorldBase::dragTo(const sGuiVec2& point)
{
    // The exchange stores the new point and hands back the old one. A move of 50 in x adds 10
    // degrees.
    const sGuiVec2 turn = (point - std::exchange(mLastTouch, point)) * TURN_PER_PIXEL;
    mYaw += turn.x;
    mPitch = std::clamp(mPitch - turn.y, LOWEST_PITCH, HIGHEST_PITCH);
}

void cGameWorldBase::updateTurning(float dt)
{
    if (!mDragging)
    {
        // Coasts after the finger is lifted: from 100 degrees a second it takes two seconds to
        // stop.
        mYaw += mYawSpeed * dt;
        mYawSpeed = moveTowards(mYawSpeed, 0.0f, TURN_FRICTION * dt);
    }
    else if (dt > 0.0f)
    {
        // dragTo has already moved the yaw; here only its speed is measured. 2 degrees in 0.02
        // seconds make 100 a second, of which a fifth is taken, so one frame lifts the speed from
        // 0 to 20. A finger held still brings it down again, so letting go after a rest causes
        // little spin.
        const float fingerSpeed = (mYaw - mPreviousYaw) / dt;
        mYawSpeed = mix(mYawSpeed, fingerSpeed, saturate(FINGER_FOLLOW_RATE * dt));
        mYawSpeed = std::clamp(mYawSpeed, -FASTEST_TURN, FASTEST_TURN);
    }
    // Also while coasting, or the next drag would take that turn for the finger's.
    mPreviousYaw = mYaw;
}

cGameWorldBase::sFraming cGameWorldBase::getFraming() const
{
    const float t = mBlendProgress;
    // Slow at both ends: 0.25 gives 0.125, and 0.75 gives 0.875.
    const float eased = t < 0.5f ? 2.0f * square(t) : 1.0f - 2.0f * square(1.0f - t);
    return {mix(mBlendFrom.distance, mBlendTo.distance, eased), mix(mBlendFrom.offsetY, mBlendTo.offsetY, eased)};
}

void cGameWorldBase::placeCamera()
{
    const sFraming framing = getFraming();
    const vec3 target = mStandPosition + Y_AXIS * ORBIT_HEIGHT;
    matrix4 view;
    // The sway is added to the view alone, so it neither piles up in the stored angles nor counts
    // as turning speed.
    matrix4SetObjectViewTransform(view, target.x, target.y, target.z, framing.distance,
                                  mYaw + YAW_SWAY * std::sin(YAW_SWAY_RATE * mSwayTime),
                                  mPitch + PITCH_SWAY * std::sin(PITCH_SWAY_RATE * mSwayTime));
    mCamera->setViewTransform(view);
    // Up to 16:9 there is no lift; an aspect of 2 gives about 0.049.
    const float lift = LIFT_PER_ASPECT * std::max(getWindowAspect() - FLAT_ASPECT, 0.0f);
    setWorldProjection(*mCamera, FIELD_OF_VIEW, VIEW_RANGE, {0.0f, framing.offsetY - lift});
}
