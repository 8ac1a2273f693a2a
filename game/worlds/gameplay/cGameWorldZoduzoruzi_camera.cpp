/*
 * Moves the camera of a run after the player's car and answers questions that depend on the view.
 * An update turns the shake, the car's position and the camera mode into a view matrix, then
 * derives the side planes of the picture from it and places the listener. The planes are therefore
 * as old as the last update that ran. The rest turns a tap into a ray, marks the targets near the
 * car and keeps the health sliders current.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/random.h"
#include "engine/core/scalar.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeLight.h"
#include "game/actors/explosives/cActorTargetable.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/app/widgets/layout.h"
#include "game/level/nodes/cLevel.h"
#include "game/worlds/worldCamera.h"

using namespace Zelk;

static constexpr float FIELD_OF_VIEW = 60.0f;                             // degrees
static constexpr float ACTION_RANGE = 1000.0f, STRATEGIC_RANGE = 1500.0f; // metres, as the rest
static constexpr float LOOK_HEIGHT = 2.0f;                                // the view doesn't jump with the car
static constexpr float SHAKE_MARGIN = 1.5f;
static constexpr float TARGET_RANGE = 30.0f; // from the car

static constexpr cCarCamera2::sSettings ACTION_CAMERA = {
    .distance = 15.0f, .lookAhead = 20.0f, .eyeHeight = 23.0f, .reverseView = false};

/// Between two steps of the physics, like its model.
static vec3 getShownPosition(const cActorVehicle& vehicle)
{
    return toEngine(vehicle.getBone()->getMatrix().getOrigin());
}

// The third axis of the sun's matrix serves as the way its light travels. A level without a sun
// counts as lit from straight above.
static vec3 getSunDirection(const cLevel& level)
{
    if (!level.getSun())
        return -Y_AXIS;
    const float* matrix = level.getSun()->getWorldMatrix();
    return {matrix[8], matrix[9], matrix[10]};
}

// --- the view -------------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createCamera()
{
    mCamera = createWorldCamera(mRenderWorld.get(), FIELD_OF_VIEW, STRATEGIC_RANGE);
    mViewport = guiRoot()->addChild(new cViewport3D(mCamera.get()));
}

cWidget* cGameWorldZoduzoruzi::getViewPort() const
{
    return mViewport.get();
}

// The normals point outwards, so a positive sum is the distance beyond that side. With radius 0
// and margin 1.5, a point 1.4 outside still counts as seen and one 1.6 outside doesn't.
bool cGameWorldZoduzoruzi::isInCameraFrustum(const vec3& position, float radius, float margin) const
{
    for (const sPlane& side : mFrustumPlanes)
        if (dot(side.normal, position) + side.distance > radius + margin)
            return false;
    return true;
}

void cGameWorldZoduzoruzi::cameraShake(float amplitude, float decay, const vec3& point)
{
    if (!isInCameraFrustum(point, 0.0f, SHAKE_MARGIN))
        return;
    // A new shake replaces the running one, even a stronger one; they don't add up.
    mShakeAmplitude = amplitude;
    mShakeDecay = decay;
}

void cGameWorldZoduzoruzi::updateCamera(float dt)
{
    if (!mCameraFollows)
        return;

    // Advanced once, whichever mode uses it. While the camera doesn't follow, the return above
    // also keeps the shake from fading.
    const vec3 shake = advanceShake(dt);
    if (mCameraMode == ActionCamera)
        updateCameraAction(dt, shake);
    else if (mCameraMode == StrategicCamera)
        updateCameraStrategic(dt, shake);
    updateFrustumPlanes();
    updateListener();
}

vec3 cGameWorldZoduzoruzi::advanceShake(float dt)
{
    if (mShakeAmplitude <= 0.0f)
        return {};
    const vec3 direction = normalizedOr({randomSpread(1.0f), randomSpread(1.0f), randomSpread(1.0f)}, Y_AXIS);
    const vec3 shake = direction * mShakeAmplitude;
    // This may end below zero, which the test at the top takes as the end of the shake.
    mShakeAmplitude -= mShakeDecay * dt;
    return shake;
}

void cGameWorldZoduzoruzi::updateCameraAction(float dt, const vec3& shake)
{
    vec3 ahead;
    mChaseCamera.mSettings = ACTION_CAMERA;
    mChaseCamera.getParams(mCameraPoint, ahead);

    const cActorVehicle* car = getPlayerVehicle(mCameraTargetIndex);
    if (!car)
        return;
    matrix4 view;
    // The shake moves the point looked at and not the eye, so the view swings while the camera
    // stays in its place.
    matrix4SetLookAtTransform(view, mCameraPoint, flat(getShownPosition(*car)) + Y_AXIS * LOOK_HEIGHT + shake, Y_AXIS);
    mCamera->setViewTransform(view);
    // Set at every update, because the strategic mode gives the same camera a longer range.
    setWorldProjection(*mCamera, FIELD_OF_VIEW, ACTION_RANGE);
}

void cGameWorldZoduzoruzi::updateCameraStrategic(float dt, const vec3& shake)
{
    constexpr vec3 ANCHOR_OFFSET = {-5.0f, 14.0f, 14.0f};
    constexpr float CLIMB_SHARE = 0.4f; // of the car's height
    constexpr float CLEARANCE = 2.0f;   // metres above the ground

    // A reference to the member, so that updateListener() hears from the same point. Without a car
    // it isn't placed anew.
    vec3& anchor = mCameraPoint;
    if (const cActorVehicle* car = getPlayerVehicle(mCameraTargetIndex))
    {
        const vec3 position = getShownPosition(*car);
        anchor = vec3{position.x, CLIMB_SHARE * position.y, position.z} + ANCHOR_OFFSET;
    }
    anchor += shake;
    // For a car at height 10 the anchor is at 0.4 * 10 + 14 = 18; over ground at 17 it is lifted
    // to 19.
    anchor.y = std::max(anchor.y, getGroundHeight(anchor.x, anchor.z) + CLEARANCE);

    matrix4 orbit, sideStep;
    matrix4SetObjectViewTransform(orbit, anchor.x, anchor.y, anchor.z, mStrategicView.distance, mStrategicView.yaw,
                                  mStrategicView.pitch);
    sideStep.setTranslation(mStrategicView.side, 0.0f, 0.0f);
    mCamera->setViewTransform(orbit * sideStep);
    setWorldProjection(*mCamera, FIELD_OF_VIEW, STRATEGIC_RANGE);
}

void cGameWorldZoduzoruzi::updateFrustumPlanes()
{
    // The corners go round the picture, so each one and the next span a side plane; after the last
    // the index wraps to the first.
    constexpr vec2 CORNERS[] = {{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}, {0.0f, 1.0f}};

    vec3 origin, rays[4];
    for (int i = 0; i < 4; i++)
        mCamera->unproject(CORNERS[i].x, CORNERS[i].y, origin, rays[i]);

    const vec3 eye = mCamera->getEyePos();
    const vec3 sunlight = getSunDirection(*mLevel);
    for (int i = 0; i < 4; i++)
    {
        const vec3 normal = normalized(cross(rays[i], rays[(i + 1) % 4]));
        // Positive where the light comes in through this side. The plane then moves outwards, so
        // that things just outside, whose shadows may fall into the picture, still count as seen.
        // With light from straight above, a normal with y = 0.5 gives a margin of 0.5.
        const float shadowMargin = std::max(0.0f, -dot(normal, sunlight));
        mFrustumPlanes[i] = {normal, -dot(normal, eye) - shadowMargin};
    }
}

void cGameWorldZoduzoruzi::updateListener() const
{
    cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    audio.setListenerPosition(mCameraPoint.x, mCameraPoint.y, mCameraPoint.z);
    // The camera's own motion is kept out of the sound, so it causes no Doppler shift.
    audio.setListenerVelocity(0.0f, 0.0f, 0.0f);
    if (const cActorVehicle* car = getPlayerVehicle(mCameraTargetIndex))
    {
        const vec3 ahead = getShownPosition(*car) - mCameraPoint;
        audio.setListenerOrientation(ahead.x, ahead.y, ahead.z, 0.0f, 1.0f, 0.0f);
    }
}

// --- marks over the scene -------------------------------------------------------------------------------------------

cGameWorldZoduzoruzi::sRay cGameWorldZoduzoruzi::getRayThrough(const sGuiVec2& point) const
{
    const sGuiVec2 window = guiManager().getWindowSize();
    vec3 eye, direction;
    // unproject() takes shares of the window: the point (400, 300) in a window of 800 by 600
    // becomes (0.5, 0.5).
    mCamera->unproject(point.x / window.x, point.y / window.y, eye, direction);
    return {eye, normalized(direction)};
}

void cGameWorldZoduzoruzi::pickingTest(float x, float y)
{
    constexpr float FAT_FINGER = 2.0f; // times a target's size

    const auto [eye, direction] = getRayThrough({x, y});

    // The first match in the list is picked, not the one nearest to the eye, and one tap picks no
    // more than one target.
    for (cActorDestroyable* destroyable : mDestroyables)
    {
        auto* target = dynamic_cast<cActorTargetable*>(destroyable);
        if (target && target->isTargeted() &&
            RayPointDist(eye, direction, target->getPosition()) < FAT_FINGER * target->getBoundingRadius())
        {
            target->picked();
            return;
        }
    }
}

void cGameWorldZoduzoruzi::updateTargetables()
{
    const vec3 car = getPlayerPos();
    for (cActorDestroyable* destroyable : mDestroyables)
        if (destroyable->getKind() != eActorKind::Zombie) // most are, and none of them is a target
            if (auto* target = dynamic_cast<cActorTargetable*>(destroyable))
                target->setTargeted(target->getTargetable() &&
                                    lengthSquared(target->getPosition() - car) < square(TARGET_RANGE));
}

void cGameWorldZoduzoruzi::addToHpComponentUpdateList(cActorDestroyable* actor)
{
    // An actor is listed once, however often it is reported, or its slider would be updated
    // several times a step.
    if (std::ranges::none_of(mHpComponents, [&](const auto& listed) { return listed.get() == actor; }))
        mHpComponents.emplace_back(actor);
}

void cGameWorldZoduzoruzi::updateHpComponents()
{
    // Entries whose actor is gone have to go first, since the loop below calls through each one
    // without a test.
    std::erase_if(mHpComponents, [](const auto& actor) { return !actor; });
    for (size_t i = 0; i < mHpComponents.size(); i++)
        mHpComponents[i]->updateHpSlider();
}
