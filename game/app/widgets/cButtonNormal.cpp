/*
 * Adds three things to the engine's button: a flash under the finger, a short deafness to touches,
 * and a sign for the controller button that presses it. Each constructor leads to one call of
 * _init(), which schedules checkController(); from then on polling keeps the sign up to date.
 * Events pass through handleEvent() here first and then go on to cButton.
 */
#include "game/app/widgets/cButtonNormal.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "platform/director/cGameControllers.h"

#include <span>

using namespace Zelk;

static constexpr float FLASH_TIME = 0.3f;       // seconds
static constexpr float HINT_INTERVAL = 0.5f;    // seconds
static constexpr float DOUBLE_TAP_TIME = 0.25f; // seconds between the two touches
static constexpr int HINT_TAG = 1;

// The sheet of signs has a column for each of these buttons. Its first row serves all kinds of controllers but those
// that have one of the next.
static constexpr sGuiVec2 HINT_SIZE = {32.0f, 32.0f};
static constexpr int HINT_BUTTONS[] = {
    eGuiControllerButton::Confirm, eGuiControllerButton::Back,         eGuiControllerButton::X,
    eGuiControllerButton::Y,       eGuiControllerButton::LeftShoulder, eGuiControllerButton::RightShoulder};
// The position in this table plus 1 is the row of the sheet, so a new kind goes at the end, with
// its row at the bottom.
static constexpr int KINDS_WITH_OWN_HINTS[] = {6, 4, 1};

/// -1 when the table lacks it.
static int indexIn(std::span<const int> table, int value)
{
    const auto found = std::ranges::find(table, value);
    return found == table.end() ? -1 : int(found - table.begin());
}

void cButtonNormal::registerClass()
{
    addClass();
}

cButtonNormal::cButtonNormal()
{
    _init();
}

cButtonNormal::cButtonNormal(const cLocalizedString& text) : cButtonNormal(DEFAULT_IMAGE, text) {}

cButtonNormal::cButtonNormal(const char* imageFile, const cLocalizedString& text)
    : cButtonNormal(imageFile, text, FONT_BILLBOARD)
{}

cButtonNormal::cButtonNormal(const char* imageFile, const cLocalizedString& text, const char* fontFile)
    : cButton(imageFile, text, fontFile)
{
    _init();
}

cButtonNormal::cButtonNormal(cImage* image, const cLocalizedString& text) : cButton(image, text, nullptr)
{
    setFont(FONT_BILLBOARD);
    _init();
}

bool cButtonNormal::handleEvent(sGuiEvent& event)
{
    if (event.kind == eGuiEvent::TouchBegan && isInside(convertToNodeSpace({event.x, event.y})))
    {
        // Taking the touch keeps it from cButton and from whatever lies beneath. Other kinds of
        // events still go on to cButton.
        if (!mFeelsTouches)
            return true;
        cSprite* flash = addSprite(this, "images/pointer.png", {.at = centerOf(this)});
        flash->runAction(new cGuiSequence({fadeTo(FLASH_TIME, 0.0f), new cGuiRemove}));
    }
    return cButton::handleEvent(event);
}

void cButtonNormal::ignoreDoubleTap()
{
    mFeelsTouches = false;
    guiManager().mActionQueue.schedule({this, &cButtonNormal::feelTouches}, this, DOUBLE_TAP_TIME, true);
}

void cButtonNormal::_init()
{
    guiManager().mActionQueue.schedule({this, &cButtonNormal::checkController}, this, HINT_INTERVAL, false);
}

void cButtonNormal::checkController(float dt)
{
    const int column = indexIn(HINT_BUTTONS, mControllerButton);
    if (column < 0)
        return;
    // The weak pointer leaves the sign to the widget tree. If it has been removed there, the next
    // call makes a new one.
    if (!mHint.get())
        mHint = addTile(this, "images/controller_buttons.png", HINT_SIZE, 0,
                        {.at = getContentSize() * ANCHOR_LEFT, .tag = HINT_TAG});

    const cGuiManager& gui = guiManager();
    // A kind missing from the table gives -1 and thus row 0; kind 4 stands second and gives row 2.
    const int row = 1 + indexIn(KINDS_WITH_OWN_HINTS, gui.getGameControllerType(gui.getLastController()));
    mHint->setTileIndex({float(column), float(row)});
    mHint->setVisible(cGameControllers::get().getCount() > 0);
}
