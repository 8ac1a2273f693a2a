/*
 * Builds the widgets of the drive once, in the constructor, and then lets its user fill in numbers
 * and ask for controls. Fingers are read from the buttons' tracked touch and keys from mKeys,
 * which handleEvent keeps up to date; isHeld joins the two. Pausing sets a flag and mutes looped
 * sounds, while stopping the world is up to whoever asks isPaused.
 */
#include "tests/scene/cDriveHud.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/widgets/cAnimSprite.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cSprite.h"

using namespace Zelk;

static constexpr float PEDAL_SIZE = 128.0f; // of a picture in "pedal.png"
static constexpr sGuiVec2 REVS_SIZE = {134.0f, 30.0f};
static constexpr sGuiColor3f HELD = {0.8f, 0.8f, 0.8f};
static constexpr sGuiColor3f ORANGE = {1.0f, 0.42f, 0.0f};

// Where the controls lie, counted from the lower left or right corner, and their keys.
static constexpr struct
{
    // The rows keep the order of eControl and of the pictures in "pedal.png", since one index
    // serves for all three. The sign of x chooses the corner.
    float x, y;
    int key;
} CONTROLS[] = {{94.0f, 163.0f, eGuiKey::Left},
                {232.0f, 93.0f, eGuiKey::Right},
                {-240.0f, 86.0f, eGuiKey::Down},
                {-100.0f, 152.0f, eGuiKey::Up}};

cDriveHud::cDriveHud() : cDockLayout(eDockLayout::FitWidth, {1200.0f, 675.0f}, true)
{
    addControls();
    addMissions();
    addGauges();
    addPause();
}

void cDriveHud::addControls()
{
    for (int i = 0; i < ControlCount; i++)
    {
        const auto& control = CONTROLS[i];
        mButtons[i] = new cButton("images/pedal.png");
        mButtons[i]->setImageRectangle({PEDAL_SIZE * float(i), 0.0f, PEDAL_SIZE, PEDAL_SIZE});
        // Gas, with x = -100, lies 100 to the left of the safe area's right edge.
        mButtons[i]->setPosition({control.x + (control.x > 0.0f ? mSafeMin.x : mSafeMax.x), mSafeMin.y + control.y});
        addChild(mButtons[i]);
    }
}

void cDriveHud::addMissions()
{
    for (int i = 0; i < MISSION_COUNT; i++)
    {
        // The rows go downwards, 36 apart: the third lies 92 below the safe top.
        const sGuiVec2 left = {mSafeMin.x + 5.0f, mSafeMax.y - 20.0f - 36.0f * float(i)};
        auto* row = new cAnimSprite("images/mission_bg.png", {192.0f, 36.0f});
        row->setTileIndexInt(i);
        row->setAnchorPoint({0.0f, 0.5f});
        row->setPosition(left);
        addChild(row);
        mMissions[i] = addLabel("fonts/font.fnt", left + sGuiVec2{37.0f, 0.0f}, 0.0f);
        mDone[i] = new cSprite("images/mission_done.png");
        mDone[i]->setAnchorPoint({0.0f, 0.5f});
        mDone[i]->setPosition(left + sGuiVec2{32.0f, 0.0f});
        addChild(mDone[i]);
    }
}

void cDriveHud::addGauges()
{
    const sGuiVec2 top = mSafeMax - sGuiVec2{90.0f, 80.0f};
    addLabel("fonts/font.fnt", top, 0.5f)->setText("KM/H");
    mSpeed = addLabel("fonts/font_big.fnt", top - sGuiVec2{0.0f, 36.0f}, 0.5f);
    mSpeed->setColor(ORANGE);

    // mRevs is overwritten and ends up as the full bar, which setRevs shortens; the empty one
    // stays whole at the same place.
    for (const bool full : {false, true}) // the picture has the full bar above the empty one
    {
        mRevs = new cButton("images/o2_bar.png"); // can show a part of its picture
        mRevs->setImageRectangle({0.0f, full ? 0.0f : REVS_SIZE.y, REVS_SIZE.x, REVS_SIZE.y});
        // Held at its left end, so that a shorter bar still starts at the same place.
        mRevs->setAnchorPoint({0.0f, 0.5f});
        mRevs->setPosition(top - sGuiVec2{REVS_SIZE.x * 0.5f, 78.0f});
        mRevs->setActive(false);
        addChild(mRevs);
    }
}

void cDriveHud::addPause()
{
    auto* pause = new cButton("images/ingame_pause.png");
    pause->setPosition(mSafeMax - sGuiVec2{30.0f, 20.0f});
    pause->mMargins = {20.0f, 20.0f, 20.0f, 20.0f};
    pause->mKeyCode = eGuiKey::Back;
    pause->mOnPressed.addHandler({this, &cDriveHud::togglePause}, this);
    addChild(pause);
}

void cDriveHud::togglePause(cButton*)
{
    mPaused = !mPaused;
    cAudioEngine& audio = *cSingleton<cAudioEngine>::mSingleton;
    mPaused ? audio.muteLoopedSounds() : audio.unmuteLoopedSounds();
}

// The label becomes a child of the layout; the pointer returned is for changing it later. The
// position means the middle of its height.
cLabel* cDriveHud::addLabel(const char* font, const sGuiVec2& position, float anchor)
{
    auto* label = new cLabel("", font);
    label->setAnchorPoint({anchor, 0.5f});
    label->setPosition(position);
    addChild(label);
    return label;
}

void cDriveHud::setMission(int index, const char* text, int done, int all)
{
    // The count shown stops at the goal: 23 of 20 reads 20/20. Callers may repeat this each frame,
    // as an unchanged text is left alone.
    mMissions[index]->setTextIfChanged(LocalizedStringPrintf("%s %d/%d", text, std::min(done, all), all));
    mDone[index]->setVisible(done >= all);
}

void cDriveHud::setSpeed(int kilometresPerHour)
{
    mSpeed->setTextIfChanged(LocalizedStringPrintf("%d", kilometresPerHour));
}

void cDriveHud::setRevs(float share)
{
    // The picture is cut, not squeezed: half the revs show its left 67 units. The lower limit
    // keeps a sliver of about 2.7, so the width doesn't reach zero.
    mRevs->setImageRectangle({0.0f, 0.0f, REVS_SIZE.x * std::clamp(share, 0.02f, 1.0f), REVS_SIZE.y});
}

// --- controls -------------------------------------------------------------------------------------------------------

bool cDriveHud::isHeld(eControl control) const
{
    return mKeys[control] || mButtons[control]->mTrackedTouch >= 0;
}

bool cDriveHud::handleEvent(sGuiEvent& event)
{
    if (event.kind != eGuiEvent::KeyDown && event.kind != eGuiEvent::KeyUp)
        return false;
    for (int i = 0; i < ControlCount; i++)
    {
        if (event.code != CONTROLS[i].key)
            continue;
        mKeys[i] = event.kind == eGuiEvent::KeyDown;
        return true;
    }
    // Other keys, such as Back for the pause button, are left to others.
    return false;
}

void cDriveHud::drawHier(cGuiRenderer* renderer)
{
    // Set from isHeld before drawing, so that a key darkens its button just as a finger does.
    for (int i = 0; i < ControlCount; i++)
        mButtons[i]->setColor(isHeld(eControl(i)) ? HELD : sGuiColor3f());
    cDockLayout::drawHier(renderer);
}
