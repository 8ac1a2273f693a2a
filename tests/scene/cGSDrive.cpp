/*
 * Sets up town, car, camera and HUD, and runs the drive a frame at a time. Controls come from the
 * player or, until the first touch, from a simple pilot that follows the road points; then the
 * town is stepped, and camera, HUD and log read the result. A paused HUD skips the whole frame.
 * The camera lives in the town's render world, so onExit takes things down from the HUD back to
 * the town. A handler added at program start registers this state and switches to it.
 */
#include "tests/scene/cGSDrive.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/frame/cGameEngine.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/render/cRenderRoot.h"
#include "game/app/cApplication.h"
#include "tests/scene/cActorTarget.h"
#include "tests/support/terrainCommands.h"

using namespace Zelk;

static constexpr int BEST_DETAIL = 3;
static constexpr float EYE_HEIGHT = 23.0f, EYE_DISTANCE = 15.0f; // metres from the car
static constexpr float LEAD_TIME = 0.3f;                         // seconds that the camera looks ahead
static constexpr float LEAD_RATE = 2.0f, SWING_RATE = 0.8f;      // per second, at which it gets there
static constexpr float PATIENCE = 1.5f; // seconds that the pilot pushes against something, and then backs out
static constexpr float KMH = 3.6f;

// --- start and end --------------------------------------------------------------------------------------------------

void cGSDrive::onEnter(const char* previousState, const char* parameter)
{
    cApplication& application = *cSingleton<cApplication>::mSingleton;
    application.mLevelOfDetail = BEST_DETAIL;
    application.setupLevelOfDetail(true);
    application.eraseSafeModeFlag();

    // Comes before the town and goes after it, because targets play their sounds through the sound
    // manager's singleton.
    mSounds = std::make_unique<cSoundMgr>();
    mSounds->loadTypes("sounds/Sounds.json");
    cSingleton<cAudioEngine>::mSingleton->setSourceAttenuation(30.0f, 90.0f);

    mTown = new cTown;
    mBuggy = new cActorBuggy;
    const vec3 start = mTown->getRoad(0), way = mTown->getRoad(1) - start;
    mBuggy->setPosition(start + vec3{0.0f, 1.2f, 0.0f});
    mBuggy->setOrientation({{0.0f, 1.0f, 0.0f}, std::atan2(way.x, way.z)});
    // Position and orientation are set first, since cActorBuggy::create passes them on to the
    // vehicle.
    mTown->addActor(mBuggy.get());
    // way isn't of unit length, but its direction is what matters: moveCamera brings the distance
    // to EYE_DISTANCE in the first frame.
    mEye = start - way * EYE_DISTANCE;

    createCamera();
    cWidget::setGlobalMaterial("default.gmt");
    mHud = new cDriveHud;
    cWidget* root = cSingleton<cGuiManager>::mSingleton->getRootWidget();
    root->addChild(mViewport.get());
    root->addChild(mHud.get(), 1);
}

void cGSDrive::createCamera()
{
    registerTerrainCommands();
    cRenderResPipeline pipeline(cSingleton<cApplication>::mSingleton->getPipelineName());
    pipeline.loadFromFile();
    cRenderResMaterial final("postFinal.material");
    final.loadFromFile();
    final.setTexture("vignetteMap", cRenderResTexture("vignette.png"), 0, true);
    final.setUniform("coloringPfxParams", 0.03f, 0.0f, -0.05f, 1.0f, true); // warm

    using Camera = cRenderNodeCamera;
    mCamera = std::make_unique<Camera>(mTown->mRenderWorld.get(), pipeline,
                                       Camera::RelativeViewport | Camera::AutoAspect | Camera::ResizeBuffers);
    mCamera->setProjection(60.0f, 1.0f, 1.0f, 1000.0f, 0.0f, 0.0f);
    mViewport = new cViewport3D(mCamera.get());
}

void cGSDrive::onExit(const char* nextState)
{
    for (cWidget* widget : {mViewport.get(), static_cast<cWidget*>(mHud.get())})
        widget->removeFromParent();
    mHud.reset();
    mViewport.reset();
    mCamera.reset();
    mBuggy.reset();
    mTown.reset();
    mSounds.reset();
}

// --- a frame --------------------------------------------------------------------------------------------------------

void cGSDrive::update(float dt)
{
    if (mHud->isPaused())
        return;

    const cActorBuggy::sControls player = getPlayer();
    // Once set it stays set, so a single touch ends the pilot's turn for good.
    mPlayerDrives |= player.throttle + player.brake + std::abs(player.steering) > 0.0f;
    mBuggy->drive(mPlayerDrives ? player : getPilot(dt));
    // Has to precede the town's update, in which the walkers head for this place.
    mTown->mPrey = mBuggy->getPosition();
    mTown->update(dt);

    moveCamera(dt);
    updateHud();
    report(dt);
}

cActorBuggy::sControls cGSDrive::getPlayer() const
{
    return {.throttle = float(mHud->isHeld(cDriveHud::Gas)),
            .brake = float(mHud->isHeld(cDriveHud::Brake)),
            .steering = float(mHud->isHeld(cDriveHud::Left) - mHud->isHeld(cDriveHud::Right))};
}

cActorBuggy::sControls cGSDrive::getPilot(float dt)
{
    const vec3 place = mBuggy->getPosition(), forward = mBuggy->getForward();
    const int point = mTown->findRoad(place);
    const auto angleTo = [&](float distance) { // to the left of where the car points
        // The distance counts road points onward from the nearest one, not metres.
        const vec3 way = mTown->getRoad(point + int(distance)) - place;
        return std::atan2(way.x * forward.z - way.z * forward.x, way.x * forward.x + way.z * forward.z);
    };
    const float speed = mBuggy->getSpeed();
    // Above 1 m/s the time goes back to 0, unless backing out has begun: then it runs on from 1.5
    // to 3 seconds whatever the speed, and starts afresh.
    mStuckTime = speed < 1.0f || mStuckTime > PATIENCE ? mStuckTime + dt : 0.0f;
    if (mStuckTime > 2.0f * PATIENCE)
        mStuckTime = 0.0f;
    // Going backwards, wheels turned away from the road swing the nose towards it.
    if (mStuckTime > PATIENCE)
        return {.brake = 1.0f, .steering = angleTo(8.0f) > 0.0f ? -1.0f : 1.0f}; // backs out

    // Aims for 17 m/s on a straight and 8 where the road ahead lies a radian or more to the side;
    // half a radian gives 12.5. The look ahead grows with speed, to leave room for braking.
    const float wanted = 17.0f - 9.0f * std::min(std::abs(angleTo(8.0f + speed)), 1.0f);
    // Between the wanted speed and 3 m/s above it the car coasts, so that gas and brake don't
    // alternate. Steering reaches full lock at 0.4 radians.
    return {.throttle = speed < wanted ? 1.0f : 0.0f,
            .brake = speed > wanted + 3.0f ? 1.0f : 0.0f,
            .steering = std::clamp(2.5f * angleTo(4.0f + 0.4f * speed), -1.0f, 1.0f)};
}

/// The eye trails behind the car as if on a rope: it follows the way the car takes, not every twitch of it. Slowly it
/// also swings behind the car, or it would end up in front of one that backs out.
void cGSDrive::moveCamera(float dt)
{
    const vec3 car = mBuggy->getPosition(), forward = mBuggy->getForward();
    vec3 rope = mEye - car;
    // Pulls the rope towards the point straight behind the car. The exponential makes the pace
    // independent of the frame rate: about 55 % of the gap closes in a second.
    rope -= (rope + forward * EYE_DISTANCE) * (1.0f - std::exp(-SWING_RATE * dt));
    // Flattened before it is normalized, so that EYE_DISTANCE is measured along the ground and the
    // height can be set on its own.
    rope.y = 0.0f;
    mEye = car + normalized(rope) * EYE_DISTANCE;
    mEye.y = EYE_HEIGHT;

    const vec3 lead = forward * (mBuggy->getSpeed() * LEAD_TIME);
    mLead += (lead - mLead) * (1.0f - std::exp(-LEAD_RATE * dt));
    matrix4 view;
    // The lead shifts eye and target alike, so the picture slides ahead without turning.
    matrix4SetLookAtTransform(view, mEye + mLead, vec3{car.x, 2.0f, car.z} + mLead, {0.0f, 1.0f, 0.0f});
    mCamera->setViewTransform(view);

    cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    const vec3 ahead = car - mEye;
    audio.setListenerPosition(mEye.x, mEye.y, mEye.z);
    audio.setListenerOrientation(ahead.x, ahead.y, ahead.z, 0.0f, 1.0f, 0.0f);
}

void cGSDrive::updateHud()
{
    mTopSpeed = std::max(mTopSpeed, mBuggy->getSpeed());
    mHud->setMission(0, "SMASH CRATES", mTown->mTargetsDown, 20);
    mHud->setMission(1, "GREET ZOMBIES", mTown->mZombiesDown, 15);
    mHud->setMission(2, "REACH KM/H", int(mTopSpeed * KMH), 80);
    mHud->setSpeed(int(mBuggy->getSpeed() * KMH));
    mHud->setRevs(mBuggy->getRpm() / 7000.0f);
}

/// Every ten seconds the log tells how the drive goes.
void cGSDrive::report(float dt)
{
    mWay += mBuggy->getSpeed() * dt;
    // Whole tens before and after the step are compared: going from 9.99 to 10.01 seconds logs
    // once, whatever the frame rate.
    const int before = int(mTime / 10.0f);
    mTime += dt;
    if (int(mTime / 10.0f) > before)
        cLogger::logInternal(eLogSeverity::ImportantInfo, "drive: %.0f s, %.0f m, %d targets and %d zombies down",
                             mTime, mWay, mTown->mTargetsDown, mTown->mZombiesDown);
}

// --- how the game gets here -----------------------------------------------------------------------------------------

static void beginWithDrive(StateManager* states)
{
    // Both classes must be known before the state is entered, since cTown creates its actors by
    // class name.
    cActorTarget::registerClass();
    cActorWalker::registerClass();
    states->registerState("drive", new cGSDrive);
    states->changeState("drive", "", 0.0f, true);
}

// The comma turns the call into a bool, so that the handler is added while static variables are
// initialized.
static const bool gRegistered = (cApplication::mStatesEvent.addHandler(beginWithDrive, &gDummyEventTarget), true);
