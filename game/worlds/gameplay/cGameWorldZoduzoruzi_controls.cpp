/*
 * Turns fingers and keys into steering, gas and brake for the player's car, and taps on the scene
 * into picked targets. Events only note in mTouches who holds which control; the update of each
 * step reads that and drives the car, except that with the stick a touch also takes effect at
 * once. Touches arrive in window coordinates and are converted to the HUD's units before they are
 * compared with the controls. createControls() must have run first, since the other methods use
 * its widgets and positions.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "engine/gui/sGuiEvent.h"
#include "engine/physics/btmath.h"
#include "engine/physics/vehicle/BulletVehicle.h"
#include "game/actors/explosives/cActorTargetable.h"
#include "game/actors/player/cActorVehicle.h"
#include "game/app/hud/banners.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

// In the HUD's units. A thumb needn't hit the picture: the nearest control within reach is meant.
static constexpr float BUTTON_REACH = 130.0f;
// Smaller than BUTTON_REACH on purpose of no gap: a tap 110 units from a button presses it and can
// pick a target as well.
static constexpr float NO_PICKING_REACH = 100.0f; // around a button
static constexpr float KNOB_TRAVEL = 90.0f;

// Tags of the sprites: the first one's and on by `eControl`, but the stick has no right button and a knob instead.
static constexpr int FIRST_CONTROL_TAG = 256, KNOB_TAG = 257;

static constexpr int KEYBOARD = 1; // holds controls as this finger

// Keys for developers, and what they do.
static constexpr int WRECK_KEY = 'x', SINK_KEY = 'r', SLOW_MOTION_KEY = 277;
static constexpr int WRECK_DAMAGE = 2000;
static constexpr float SLOW_MOTION_TIME = 2.5f; // seconds

// Full lock is 1, so the wheels are straight again after 0.2 seconds.
static constexpr float STEERING_RETURN_RATE = 5.0f;                 // radians a second
static constexpr float COUNTER_STEERING_FACTOR = 2.0f;              // back to the middle the wheels turn faster
static constexpr float BUTTON_TORQUE = 20.0f, STICK_TORQUE = 10.0f; // help the tyres; newton metres a kilogram
static constexpr float STICK_NORTH = 0.51f; // radians: the stick is a compass that is fitted to the strategic camera
static constexpr float STICK_MAX_ANGLE = 0.9f, STICK_DEAD_ANGLE = 0.1f;
static constexpr float STICK_MIN_SPEED = 3.0f; // metres a second; a slower car gets no help

// Read anew at each call, so a changed scheme counts at once, but the sprites change only with the
// next createControls().
static bool usesStick()
{
    return userData().getCurrentControlScheme() == eControlScheme::Pad;
}

// --- what is on the screen ------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createControls()
{
    // Indexed by eControl; the last two pictures lie in the other order in the image.
    constexpr int PEDAL_TILES[ControlCount] = {0, 1, 3, 2};
    constexpr sGuiVec2 PEDAL_SIZE = {128.0f, 128.0f};
    constexpr float BLINK_TIME = 0.2f, BLINK_OPACITY = 0.5f; // the gas asks to be pressed

    // Lets the method be called again, after a change of scheme or layout, without leaving the old
    // sprites behind.
    if (mControlsRoot)
        mControlsRoot->removeFromParent();
    mControlsRoot = mHudRoot->addChild(new cWidget, HUD_Z);

    for (int control = 0; control < ControlCount; control++)
    {
        const vec2 saved =
            userData().getControlButtonPosition(userData().getCurrentControlScheme(), eControlButtons::Enum(control));
        mControlPositions[control] = {saved.x, saved.y};

        const sPlace place = {.at = mControlPositions[control], .z = 1, .tag = FIRST_CONTROL_TAG + control};
        // With the stick only the pedals get tiles; the first control becomes the stick and the
        // right button is left out.
        if (!usesStick() || control >= Gas)
            addTile(mControlsRoot.get(), "images/pedal.png", PEDAL_SIZE, PEDAL_TILES[control], place);
        else if (control == LeftOrStick)
            addStick(place.at);
    }

    // The gas tile exists under both schemes, so the lookup finds it. startRun() ends the
    // blinking.
    mControlsRoot->getChildByTag(FIRST_CONTROL_TAG + Gas)->runAction(blink(BLINK_TIME, BLINK_OPACITY));
}

void cGameWorldZoduzoruzi::addStick(const sGuiVec2& position)
{
    mControlPositions[LeftOrStick] = position;
    addSprite(mControlsRoot.get(), "images/dpad_base.png", {.at = position, .z = 1, .tag = FIRST_CONTROL_TAG});
    // Added after the base, with the same z. moveKnob() finds it by its tag.
    addSprite(mControlsRoot.get(), "images/dpad.png", {.at = position, .z = 1, .tag = KNOB_TAG});
}

void cGameWorldZoduzoruzi::holdStick(const sGuiVec2& position, int id)
{
    mTouches.stick = id;
    moveKnob(position - mControlPositions[LeftOrStick]);
}

vec3 cGameWorldZoduzoruzi::getStickDirection() const
{
    // The minus turns the stick's sense of rotation into that of the ground plane. An offset of
    // (90, 0) gives the bearing 0.51 and the direction (0.87, 0, 0.49); (0, 90) gives (0.49, 0,
    // -0.87).
    const float bearing = STICK_NORTH - std::atan2(mStickOffset.y, mStickOffset.x);
    return {std::cos(bearing), 0.0f, std::sin(bearing)};
}

void cGameWorldZoduzoruzi::releaseControls()
{
    // Done before the touches are cleared, as they tell whether the stick is held.
    if (mTouches.stick != NO_TOUCH)
        moveKnob({});
    mTouches = {};
}

void cGameWorldZoduzoruzi::moveKnob(const sGuiVec2& offset)
{
    // Shortens long offsets and leaves short ones alone: a length of 180 is halved to 90, while 45
    // keeps the factor 1. The maximum also prevents a division by zero at the centre.
    mStickOffset = offset * (KNOB_TRAVEL / std::max(offset.length(), KNOB_TRAVEL));
    if (cWidget* knob = mControlsRoot->getChildByTag(KNOB_TAG))
        knob->setPosition(mControlPositions[LeftOrStick] + mStickOffset);
}

cGameWorldZoduzoruzi::eControl cGameWorldZoduzoruzi::findControl(const sGuiVec2& position, float buttonReach) const
{
    eControl nearest = NoControl;
    float nearestDistance = FLT_MAX;
    for (const eControl control : {LeftOrStick, Right, Gas, Brake})
    {
        const float reach = control == LeftOrStick && usesStick() ? STICK_REACH : buttonReach;
        const float distance = mControlPositions[control].distance(position);
        // A control with a negative x is left out. Of several within reach the nearest wins: 60
        // units from the brake and 80 from the gas means the brake.
        if (mControlPositions[control].x >= 0.0f && distance < reach && distance < nearestDistance)
        {
            nearest = control;
            nearestDistance = distance;
        }
    }
    return nearest;
}

bool cGameWorldZoduzoruzi::inControlArea(float x, float y) const
{
    return findControl(mHudRoot->convertToNodeSpace({x, y}), NO_PICKING_REACH) != NoControl;
}

// --- fingers and keys -----------------------------------------------------------------------------------------------

bool cGameWorldZoduzoruzi::eventHandler(cWidget* widget, sGuiEvent& event)
{
    switch (event.kind)
    {
    case eGuiEvent::KeyDown:
    case eGuiEvent::KeyUp: onKey(event.code, event.kind == eGuiEvent::KeyDown); break;
    case eGuiEvent::TouchBegan: touchBegan(event.code, event.x, event.y); break;
    case eGuiEvent::TouchMoved: touchMoved(event.code, event.x, event.y); break;
    case eGuiEvent::TouchEnded:
    case eGuiEvent::TouchCancelled: touchEnded(event.code, event.x, event.y); break;
    default: break;
    }

    // Runs after the switch, so a tap is first tested for picking and then for pressing. A moving
    // finger counts as pressed, which lets it slide from one button to another.
    if (event.isTouch())
    {
        const bool pressed = event.kind == eGuiEvent::TouchBegan || event.kind == eGuiEvent::TouchMoved;
        updateControls(pressed, mHudRoot->convertToNodeSpace({event.x, event.y}), event.code);
    }
    return true;
}

void cGameWorldZoduzoruzi::onKey(int key, bool down)
{
    // Letting go of a key frees the control even if a finger has taken it in the meantime.
    const int holder = down ? KEYBOARD : NO_TOUCH;
    switch (key)
    {
    case eGuiKey::Left:
    case 'a': mTouches.left = holder; break;
    case eGuiKey::Right:
    case 'd': mTouches.right = holder; break;
    case eGuiKey::Up: mTouches.throttle = holder; break;
    case eGuiKey::Down: mTouches.brake = holder; break;

    case WRECK_KEY:
        if (down)
            mPlayerVehicle->addDamage(WRECK_DAMAGE, getPlayerPos(), nullptr, 0);
        break;
    case SINK_KEY:
        if (!down)
            rescueCar();
        break;
    case SLOW_MOTION_KEY:
        if (!down)
            bulletTimeStart(SLOW_MOTION_TIME);
        break;
    }

    // Only the pedal keys start the run; steering alone leaves it waiting.
    if (down && (key == eGuiKey::Up || key == eGuiKey::Down))
        startRun();
}

void cGameWorldZoduzoruzi::touchBegan(int id, float x, float y)
{
    // Near a control the tap is meant for driving, so it picks nothing there.
    if (isPlaying() && !inControlArea(x, y))
        pickingTest(x, y);
}

void cGameWorldZoduzoruzi::pickingTest(float x, float y)
{
    constexpr float FAT_FINGER = 2.0f; // times a target's size

    const auto [eye, direction] = mView.getRayThrough({x, y});

    for (cActorDestroyable* destroyable : mDestroyables)
    {
        auto* target = dynamic_cast<cActorTargetable*>(destroyable);
        // Only targets that updateTargetables() has marked can be picked, and the tap may miss by
        // up to twice their radius.
        if (target && target->isTargeted() &&
            RayPointDist(eye, direction, target->getPosition()) < FAT_FINGER * target->getBoundingRadius())
        {
            target->picked();
            return;
        }
    }
}

void cGameWorldZoduzoruzi::updateControls(bool pressed, sGuiVec2 position, int id)
{
    if (pressed)
        pressControl(findControl(position, BUTTON_REACH), position, id);
    else
        releaseControl(id);
    // Brings a touch of the stick to the car without waiting for the next step; with buttons it
    // does nothing.
    virtualStickUpdate();
}

/// Of two opposite controls the one touched last is held. A finger that slides off them all keeps what it had.
void cGameWorldZoduzoruzi::pressControl(eControl control, const sGuiVec2& position, int id)
{
    // Gives the finger to the pressed control and frees its opposite: finger 7 on the gas sets the
    // throttle to 7 and the brake to NO_TOUCH.
    const auto holder = [&](eControl which) { return control == which ? id : NO_TOUCH; };

    if (control == Gas || control == Brake)
    {
        mTouches.throttle = holder(Gas);
        mTouches.brake = holder(Brake);
        startRun();
    }
    else if (control != NoControl && !usesStick())
    {
        // The pedals stay as they are, so a finger that slides from the gas to a steering button
        // holds both.
        mTouches.left = holder(LeftOrStick);
        mTouches.right = holder(Right);
    }
    else if (control == LeftOrStick)
        holdStick(position, id);
}

void cGameWorldZoduzoruzi::releaseControl(int id)
{
    // Has to come before the loop, which forgets who held the stick.
    if (id == mTouches.stick)
        moveKnob({});
    // All are checked, because one finger can hold several controls.
    for (int* holder : {&mTouches.left, &mTouches.right, &mTouches.throttle, &mTouches.brake, &mTouches.stick})
        if (*holder == id)
            *holder = NO_TOUCH;
}

void cGameWorldZoduzoruzi::startRun()
{
    // Called at every press of a pedal, but the phase changes only the first time, so a run that
    // is over isn't started again.
    if (mPhase == ePhase::WaitingForStart)
        mPhase = ePhase::Playing;

    if (cWidget* gasPedal = mControlsRoot->getChildByTag(FIRST_CONTROL_TAG + Gas))
    {
        gasPedal->stopAllActions();
        // The blinking may have been stopped halfway, with the pedal still faint.
        gasPedal->setOpacity(1.0f);
    }
}

// --- driving --------------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::updateControls(float dt)
{
    // Keys work like the buttons under either scheme, until the wheels are straight again.
    const bool keysSteer = mTouches.left != NO_TOUCH || mTouches.right != NO_TOUCH || mSteerValue != 0.0f;
    // The stick sets the angle directly and would cut short the way back to the middle that the
    // keys have begun.
    if (usesStick() && !keysSteer)
    {
        virtualStickUpdate();
        return;
    }
    steerByButtons(dt);
    applyPedals();
}

void cGameWorldZoduzoruzi::applyPedals()
{
    const bool gas = isPlaying() && mTouches.throttle != NO_TOUCH;
    // The gas wins if both pedals are held, and outside play neither works.
    const bool brake = isPlaying() && !gas && mTouches.brake != NO_TOUCH;
    mPlayerVehicle->setThrottle(gas ? 1.0f : 0.0f);
    mPlayerVehicle->setBrake(brake ? 1.0f : 0.0f);
}

void cGameWorldZoduzoruzi::steerByButtons(float dt)
{
    cActorVehicle& car = *mPlayerVehicle;
    // Left is positive, and it wins if both are held, which two keys can bring about.
    const float side = mTouches.left != NO_TOUCH ? 1.0f : mTouches.right != NO_TOUCH ? -1.0f : 0.0f;

    const bool grounded = car.getPhysicsVehicle()->getWheelsOnGround() == car.getWheelCount();
    // The extra torque needs all wheels on the ground and no brake, even if the gas overrides that
    // brake.
    const bool helped = isPlaying() && grounded && mTouches.brake == NO_TOUCH;
    car.setTurnHelp(helped ? side * BUTTON_TORQUE * car.getSteerHelp() : 0.0f);

    const bool counterSteering = side * mSteerValue < 0.0f;
    const float heldRate = cActorVehicle::STEERING_RATE * (counterSteering ? COUNTER_STEERING_FACTOR : 1.0f);
    // With no button held and steps of 0.02 seconds, 0.25 goes to 0.15, 0.05 and 0. It has to
    // arrive at exactly zero, since updateControls() waits for that before the stick may steer
    // again.
    mSteerValue = moveTowards(mSteerValue, side, (side != 0.0f ? heldRate : STEERING_RETURN_RATE) * dt);
    car.setSteerAngle(mSteerValue);
}

void cGameWorldZoduzoruzi::virtualStickUpdate()
{
    if (!usesStick())
        return;

    float angle = 0.0f;
    if (mTouches.stick != NO_TOUCH)
    {
        const vec3 wanted = getStickDirection();
        const vec3 forward = toEngine(mPlayerVehicle->getBone()->getMatrix().getBasis().getColumn(2));
        // Grows with the angle between the car and the stick without being that angle: 0 when they
        // agree, 0.5 at 60 degrees, and 1 at a right angle, which is capped to 0.9.
        const float error = std::min(1.0f - dot(wanted, forward), STICK_MAX_ANGLE);
        // The cross product tells the side: positive is left, as with the buttons. If the stick
        // points straight back the product is zero and the car turns right.
        angle = cross(forward, wanted).y > 0.0f ? error : -error;
    }
    mPlayerVehicle->setSteerAngle(angle);
    // The dead zone ends where the dot product falls below 0.9, about 26 degrees off course for a
    // level car.
    const bool helped =
        isPlaying() && std::abs(angle) > STICK_DEAD_ANGLE && mPlayerVehicle->getSpeed() > STICK_MIN_SPEED;
    // The torque has the same strength at any angle beyond the dead zone; only its sign follows
    // the angle.
    mPlayerVehicle->setTurnHelp(helped ? std::copysign(STICK_TORQUE, angle) : 0.0f);
    applyPedals();
}
