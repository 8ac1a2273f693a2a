/*
 * Feeds gestures of fingers and keys to the game and reads from the car's physics what it was told
 * to do. Each test is a table for perform(), which starts a level in the given control scheme and
 * plays the rows in order. Fingers and keys stay down from row to row until they are lifted, so
 * the result expected in a row depends on all the rows above it. pixelOf() turns a control into a
 * point on the screen, and told() turns throttle, brake and steering angle back into driving
 * flags.
 */
#include "tests/game/actors/player/ProvingGround.h"

/// One thing that a hand does, and what the car is told from then on.
struct sGesture
{
    enum eKind
    {
        Touch,
        Slide,
        Lift,
        Press,
        Release,
    };

    eKind kind;
    int who;   // a finger or a key
    int where; // the control under the finger
    int told;  // of `eDriving`
};

class Controls : public ProvingGround
{
protected:
    using enum sGesture::eKind;

    // Beside the controls' own numbers.
    static constexpr int LEFT = eControlButtons::Left, RIGHT = eControlButtons::Right;
    static constexpr int GAS = eControlButtons::Forward, BRAKE = eControlButtons::Backward;
    // These must stay above the controls' own numbers, and the two stick places above NOWHERE:
    // pixelOf() tells them apart by that order.
    static constexpr int NOWHERE = 10, STICK_EAST = 11, STICK_WEST = 12;

    void perform(eControlScheme::Enum scheme, std::initializer_list<sGesture> gestures)
    {
        // Chosen before play(), so that the level starts with this scheme.
        userData().setCurrentControlScheme(scheme);
        play("proving_ground");
        mGame->wait(0.3f);
        ASSERT_EQ(world().getPhase(), ePhase::WaitingForStart);

        for (const sGesture& gesture : gestures)
        {
            // The car is put back on the plain before each gesture, so a long table does not drive
            // it off. The fingers are not touched by this.
            drop(PLAIN + Y_AXIS * 0.8f, {});
            switch (gesture.kind)
            {
            case Touch: mGame->touch(gesture.who, pixelOf(gesture.where)); break;
            case Slide: mGame->slide(gesture.who, pixelOf(gesture.where)); break;
            case Lift: mGame->lift(gesture.who); break;
            case Press:
            case Release: mGame->key(gesture.who, gesture.kind == Press); break;
            }
            // Steering takes time: after a slide from LEFT to RIGHT the wheels have to cross the
            // middle before the sign of their angle is right.
            mGame->wait(0.4f);
            // The rows lie next to each other in memory, so the distance from the first gives the
            // row's number, counted from 0.
            EXPECT_EQ(told(), gesture.told) << "gesture " << &gesture - gestures.begin();
        }
    }

private:
    sGuiVec2 pixelOf(int where) const
    {
        if (where == NOWHERE)
            return {480.0f, 400.0f};
        // Both stick places are measured from the control at LEFT: 70 units to one side or the
        // other, before the conversion to pixels.
        const int control = where > NOWHERE ? LEFT : where;
        const vec2 at =
            userData().getControlButtonPosition(userData().getCurrentControlScheme(), eControlButtons::Enum(control));
        const float aside = where == STICK_EAST ? 70.0f : where == STICK_WEST ? -70.0f : 0.0f;
        return world().getHudRoot()->convertToWorldSpace({at.x + aside, at.y});
    }
    int told() const
    {
        const float angle = car().getSteerAngle();
        // The pedals count only when fully pressed, and any angle other than 0 counts as steering,
        // with positive values to the left.
        return (physics().getThrottle() == 1.0f ? Gas : 0) | (physics().getBrake() == 1.0f ? Brake : 0) |
               (angle > 0.0f ? Left : 0) | (angle < 0.0f ? Right : 0);
    }
};

// clang-format off
TEST_F(Controls, Buttons)
{
    // Finger 0 mostly works the pedals and finger 1 the steering, each without disturbing the
    // other. When finger 2 takes the brake while finger 0 holds the gas, lifting finger 0 changes
    // nothing, since the brake had already won.
    perform(eControlScheme::Buttons, {
        {Touch, 0, NOWHERE, Coast},
        {Slide, 0, GAS,     Gas},
        {Touch, 1, LEFT,    Gas | Left},
        {Slide, 1, RIGHT,   Gas | Right},
        {Slide, 0, BRAKE,   Brake | Right},
        {Slide, 0, NOWHERE, Brake | Right}, // a thumb that slips keeps its hold
        {Lift,  0, 0,       Right},
        {Touch, 0, GAS,     Gas | Right},
        {Touch, 2, BRAKE,   Brake | Right}, // the later one wins
        {Lift,  0, 0,       Brake | Right},
        {Lift,  1, 0,       Brake},
        {Lift,  2, 0,       Coast},
    });
}

TEST_F(Controls, Stick)
{
    perform(eControlScheme::Pad, {
        {Touch, 0, GAS,        Gas},
        {Touch, 1, STICK_EAST, Gas | Left}, // the car looks towards the bottom of the map
        {Slide, 1, STICK_WEST, Gas | Right},
        {Slide, 0, BRAKE,      Brake | Right},
        {Lift,  1, 0,          Brake},
        {Touch, 1, STICK_EAST, Brake | Left},
        {Lift,  0, 0,          Left},
        {Lift,  1, 0,          Coast},
    });
}

TEST_F(Controls, Keys)
{
    // Keys must work alike in both schemes. Down and Right are pressed while Up and Left are held,
    // so they show only once those are released.
    for (const eControlScheme::Enum scheme : {eControlScheme::Buttons, eControlScheme::Pad})
        perform(scheme, {
            {Press,   eGuiKey::Up,    0, Gas},
            {Press,   eGuiKey::Left,  0, Gas | Left},
            {Press,   eGuiKey::Down,  0, Gas | Left}, // gas and left win
            {Press,   eGuiKey::Right, 0, Gas | Left},
            {Release, eGuiKey::Up,    0, Brake | Left},
            {Release, eGuiKey::Left,  0, Brake | Right},
            {Release, eGuiKey::Right, 0, Brake},
            {Press,   'a',            0, Brake | Left},
            {Release, eGuiKey::Down,  0, Left},
            {Release, 'a',            0, Coast},
        });
}
// clang-format on

TEST_F(Controls, ARestartStraightensTheWheels)
{
    play("proving_ground");
    drive(Gas | Left);
    mGame->wait(0.8f);
    // Makes sure that the wheels are well turned, or the zero after the restart would prove
    // nothing.
    EXPECT_GT(car().getSteerAngle(), 0.5f);

    world().restart();
    start();
    // Checked without any wait after the start, so the wheels must be set straight at once and not
    // just turn back over time.
    EXPECT_EQ(car().getSteerAngle(), 0.0f);
}
