/*
 * Places the run's camera in each frame and derives from it the listener, the bounds of the
 * picture and the rays through points of the window. updateCamera() keeps a fixed order: shake,
 * view, frustum planes, listener, because the last two read what the view step has just set. The
 * chase camera advances separately in physicsUpdate(), and the action view only takes its result.
 * isInCameraFrustum() answers from the planes of the last updateCamera(), so cameraShake(), which
 * asks it, judges by that picture.
 */
#include "game/worlds/gameplay/cRunView.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/random.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/physics/btmath.h"
#include "engine/render/cRenderNodeLight.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/settings.h"
#include "game/level/nodes/cLevel.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"
#include "game/worlds/worldCamera.h"

using namespace Zelk;

static constexpr float FIELD_OF_VIEW = 60.0f;                             // degrees
static constexpr float ACTION_RANGE = 1000.0f, STRATEGIC_RANGE = 1500.0f; // metres
static constexpr float LOOK_HEIGHT = 2.0f;                                // metres: the view doesn't jump with the car
static constexpr float SHAKE_MARGIN = 1.5f;                               // metres

/// A run begins some metres further behind the car.
static constexpr cCarCamera2::sSettings FIRST_LOOK = {.distance = 20.0f, .eyeHeight = 17.0f, .reverseView = false};
static constexpr cCarCamera2::sSettings ACTION_CAMERA = {.distance = 15.0f, .eyeHeight = 23.0f, .reverseView = false};

/// Between two steps of the physics, like its model.
static vec3 getShownPosition(const cActorVehicle& vehicle)
{
    return toEngine(vehicle.getBone()->getMatrix().getOrigin());
}

// Elements 8 to 10 are the node's Z axis in the world, taken as the way the light travels. A level
// without a sun counts as lit straight from above.
static vec3 getSunDirection(const cLevel& level)
{
    if (!level.getSun())
        return -Y_AXIS;
    const float* matrix = level.getSun()->getWorldMatrix();
    return {matrix[8], matrix[9], matrix[10]};
}

// The settings hold a plain number. Whatever isn't ActionCamera gets the strategic view, and the
// next switchMode() turns it into ActionCamera.
cRunView::cRunView(cGameWorldZoduzoruzi& world)
    : mWorld(world), mCamera(createWorldCamera(world.mRenderWorld.get(), FIELD_OF_VIEW, STRATEGIC_RANGE)),
      mViewport(guiRoot()->addChild(new cViewport3D(mCamera.get()))),
      mMode(eMode(config().getInt(SETTING_CAMERA_MODE, ActionCamera)))
{}

cRunView::~cRunView()
{
    // The widget draws with mCamera, so it leaves the gui tree before the members are destroyed.
    // The tree could otherwise keep it longer than the camera lives.
    mViewport->removeFromParent();
}

// --- following a car ------------------------------------------------------------------------------------------------

void cRunView::follow(cActorVehicle& car)
{
    mCar = &car;
    mFollows = true;
    // Set before cameraToBasePos(), so that the start is taken from these values.
    // updateCameraAction() puts ACTION_CAMERA in their place in its next frame.
    mChaseCamera.mSettings = FIRST_LOOK;
    mChaseCamera.setTarget(&car);
    mChaseCamera.cameraToBasePos();
}

void cRunView::stopFollowing()
{
    // mCar stays set. As updateCamera() now returns at once, the view, the planes, the listener
    // and a running shake are frozen until follow().
    mFollows = false;
}

void cRunView::switchMode()
{
    mMode = mMode == ActionCamera ? StrategicCamera : ActionCamera;
    config().setInt(SETTING_CAMERA_MODE, mMode);
}

void cRunView::updateCamera(float dt)
{
    if (!mFollows)
        return;

    const vec3 shake = advanceShake(dt);
    if (mMode == ActionCamera)
        updateCameraAction(shake);
    else
        updateCameraStrategic(shake);
    updateFrustumPlanes();
    updateListener();
}

void cRunView::updateCameraAction(const vec3& shake)
{
    vec3 lastPosition; // of the car; the view looks at where it is shown
    mChaseCamera.mSettings = ACTION_CAMERA;
    mChaseCamera.getParams(mCameraPoint, lastPosition);

    if (!mCar)
        return;
    matrix4 view;
    // The shake moves the point looked at and not the eye, so the picture swings while
    // mCameraPoint, and the listener with it, stays steady.
    matrix4SetLookAtTransform(view, mCameraPoint, flat(getShownPosition(*mCar.get())) + Y_AXIS * LOOK_HEIGHT + shake,
                              Y_AXIS);
    mCamera->setViewTransform(view);
    setWorldProjection(*mCamera, FIELD_OF_VIEW, ACTION_RANGE);
}

void cRunView::updateCameraStrategic(const vec3& shake)
{
    constexpr vec3 ANCHOR_OFFSET = {-5.0f, 14.0f, 14.0f}; // from the car
    constexpr float CLIMB_SHARE = 0.4f;                   // of the car's height
    constexpr float CLEARANCE = 2.0f;                     // metres above the ground
    constexpr float DISTANCE = 10.0f, SIDE = -3.0f;       // metres from the anchor
    constexpr float YAW = 27.0f, PITCH = 52.9f;           // degrees

    vec3& anchor = mCameraPoint;
    if (mCar)
    {
        const vec3 position = getShownPosition(*mCar.get());
        // Only a share of the climb is passed on, which calms the view on hills: a car at (100,
        // 10, 50) puts the anchor at (95, 18, 64). Without a car the anchor starts from its last
        // place.
        anchor = vec3{position.x, CLIMB_SHARE * position.y, position.z} + ANCHOR_OFFSET;
    }
    anchor += shake;
    // After the shake, so that no jolt takes the anchor below the clearance. With the ground at
    // 17, an anchor at 18 is lifted to 19.
    anchor.y = std::max(anchor.y, mWorld.getGroundHeight(anchor.x, anchor.z) + CLEARANCE);

    matrix4 orbit, sideStep;
    matrix4SetObjectViewTransform(orbit, anchor.x, anchor.y, anchor.z, DISTANCE, YAW, PITCH);
    sideStep.setTranslation(SIDE, 0.0f, 0.0f);
    mCamera->setViewTransform(orbit * sideStep);
    setWorldProjection(*mCamera, FIELD_OF_VIEW, STRATEGIC_RANGE);
}

void cRunView::updateListener() const
{
    cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    audio.setListenerPosition(mCameraPoint.x, mCameraPoint.y, mCameraPoint.z);
    // The listener counts as standing still, so the camera's own movement adds no Doppler shift.
    audio.setListenerVelocity(0.0f, 0.0f, 0.0f);
    if (mCar)
    {
        const vec3 ahead = getShownPosition(*mCar.get()) - mCameraPoint;
        audio.setListenerOrientation(ahead.x, ahead.y, ahead.z, 0.0f, 1.0f, 0.0f);
    }
}

// --- what is in view ------------------------------------------------------------------------------------------------

void cRunView::updateFrustumPlanes()
{
    // The corners go round the picture, and each side lies between two neighbours. The opposite
    // order would turn all normals inwards and invert isInCameraFrustum().
    constexpr vec2 CORNERS[] = {{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}, {0.0f, 1.0f}};

    vec3 origin, rays[4];
    for (int i = 0; i < 4; i++)
        mCamera->unproject(CORNERS[i].x, CORNERS[i].y, origin, rays[i]);

    const vec3 eye = mCamera->getEyePos();
    const vec3 sunlight = getSunDirection(*mWorld.mLevel);
    for (int i = 0; i < 4; i++)
    {
        const vec3 normal = normalized(cross(rays[i], rays[(i + 1) % 4]));
        // A side that the light enters from outside moves outwards, by up to one metre when the
        // light meets it head on. For the other sides the dot product isn't negative, and they
        // stay where they are.
        const float shadowMargin = std::max(0.0f, -dot(normal, sunlight));
        mFrustumPlanes[i] = {normal, -dot(normal, eye) - shadowMargin};
    }
}

bool cRunView::isInCameraFrustum(const vec3& position, float radius, float margin) const
{
    // Four sides through the eye and no far plane: distance alone puts nothing out of view. A
    // sphere is out once it lies wholly beyond one side by more than the margin.
    for (const sPlane& side : mFrustumPlanes)
        if (dot(side.normal, position) + side.distance > radius + margin)
            return false;
    return true;
}

cRunView::sRay cRunView::getRayThrough(const sGuiVec2& point) const
{
    const sGuiVec2 window = guiManager().getWindowSize();
    vec3 eye, direction;
    // unproject() takes shares of the window: in one of 1280 by 720, the point (640, 180) becomes
    // (0.5, 0.25).
    mCamera->unproject(point.x / window.x, point.y / window.y, eye, direction);
    return {eye, normalized(direction)};
}

// --- shaking --------------------------------------------------------------------------------------------------------

void cRunView::cameraShake(float amplitude, float decay, const vec3& point)
{
    if (!isInCameraFrustum(point, 0.0f, SHAKE_MARGIN))
        return;
    mShakeAmplitude = amplitude;
    mShakeDecay = decay;
}

void cRunView::explosion(int size)
{
    struct sShake
    {
        float amplitude, decay;
    };
    static constexpr sShake SHAKES[] = {{1.0f, 6.0f}, {1.5f, 9.0f}, {2.5f, 12.0f}, {3.5f, 15.0f}};

    // Size 3 takes the third entry, 2.5 metres falling by 12 a second, which is over after about
    // 0.2 seconds. Sizes such as 0 or 5 fall back to the first entry.
    const bool known = size >= 1 && size <= std::ssize(SHAKES);
    const sShake& shake = SHAKES[known ? size - 1 : 0];
    mShakeAmplitude = shake.amplitude;
    mShakeDecay = shake.decay;
}

vec3 cRunView::advanceShake(float dt)
{
    if (mShakeAmplitude <= 0.0f)
        return {};
    // A new direction in each frame makes it a rattle. Three random numbers near zero have no
    // direction, hence the fallback to Y.
    const vec3 direction = normalizedOr({randomSpread(1.0f), randomSpread(1.0f), randomSpread(1.0f)}, Y_AXIS);
    const vec3 shake = direction * mShakeAmplitude;
    // Lowered after use, so the first frame gets the full amplitude. It may end below zero, which
    // the test at the top takes as finished. From 1.0 with a decay of 6, it lasts about ten frames
    // at 60 a second.
    mShakeAmplitude -= mShakeDecay * dt;
    return shake;
}
