/*
 * Turns a press on a tile into movement and gives up the press when the list is dragged.
 * handleEvent() starts or ends the movement first and then passes the event to cButton, while
 * mTrackedTouch tells whether a finger holds the tile. sinkIn() notes where the tile rests and
 * where the list stands; springBack() and hasListMoved() rely on these notes. The focus is handled
 * apart from that, in onStateChanged().
 */
#include "game/app/widgets/cButtonPanel.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float TITLE_INSET = 12.0f; // from the upper edge
static constexpr int SELECTION_Z = 100;
static constexpr float PRESSED_SCALE = 0.95f;
static constexpr float SINK_TIME = 0.1f, SPRING_TIME = 0.2f; // seconds
static constexpr float SCROLL_TOLERANCE = 0.001f;            // of the list's size

cButtonPanel::cButtonPanel()
{
    addSelection();
}

cButtonPanel::cButtonPanel(const char* imageFile, const cLocalizedString& title) : cButton(imageFile)
{
    mTitle = addLabel(this, title, FONT_TEXT, {.at = {centerOf(this).x, getContentSize().y - TITLE_INSET}});
    addSelection();
}

void cButtonPanel::setSelectedImage(const char* imageFile)
{
    mSelection->setImage(imageFile);
    mSelection->setPosition(centerOf(this));
}

void cButtonPanel::setTitleColor(const sGuiColor3f& color)
{
    if (mTitle)
        mTitle->setColor(color);
}

bool cButtonPanel::handleEvent(sGuiEvent& event)
{
    const bool held = mTrackedTouch != -1;
    if (event.kind == eGuiEvent::TouchBegan && isInside(convertToNodeSpace({event.x, event.y})))
    {
        sinkIn();
    }
    else if (held && (event.kind == eGuiEvent::TouchEnded || event.kind == eGuiEvent::TouchCancelled))
    {
        springBack();
    }
    else if (held && event.kind == eGuiEvent::TouchMoved && hasListMoved())
    {
        springBack();
        // Gives up the touch before cButton sees the event. The release that follows then finds no
        // held tile and does not spring back again.
        mTrackedTouch = -1;
    }
    return cButton::handleEvent(event);
}

void cButtonPanel::onStateChanged(uint32_t bits, bool on)
{
    if (!(bits & eWidgetState::Focused))
        return;
    // A tile whose middle is at 940 in a list 1200 wide asks for 940 - 600 = 340. Outside a scroll
    // area just the frame changes.
    if (auto* list = dynamic_cast<cScrollArea*>(getParent()); list && on)
        list->setVirtualPositionAnimated({getPosition().x + getMiddle().x - centerOf(list).x, 0.0f});
    mSelection->setVisible(on);
}

void cButtonPanel::_updateContentSize()
{
    cButton::_updateContentSize();
    mSelection->setPosition(centerOf(this));
}

void cButtonPanel::addSelection()
{
    mSelection = addSprite(this, "images/garage/upgrade_panel_select.png", {.at = centerOf(this), .z = SELECTION_Z});
    mSelection->setVisible(false);
}

void cButtonPanel::sinkIn()
{
    // Kept from the first press on, since a later one may come while the tile is still springing
    // back and not yet in its place.
    if (mRestPosition == sGuiVec2())
        mRestPosition = getPosition();
    if (getParent())
        mParentAnchorAtPress = getParent()->getAnchorPoint();

    stopAllActions();
    runAction(scaleTo(SINK_TIME, PRESSED_SCALE));
    // Scaling goes around the anchor, so the tile is shifted to keep its middle in place: 200 wide
    // and hung on its left corner, it moves by 100 * 0.05 = 5.
    runAction(moveTo(SINK_TIME, mRestPosition + getMiddle() * (1.0f - PRESSED_SCALE)));
}

void cButtonPanel::springBack()
{
    stopAllActions();
    runAction(scaleTo(SPRING_TIME, 1.0f));
    runAction(moveTo(SPRING_TIME, mRestPosition));
}

sGuiVec2 cButtonPanel::getMiddle() const
{
    return centerOf(this) - getAnchorPointInPoints();
}

bool cButtonPanel::hasListMoved() const
{
    return getParent() && getParent()->getAnchorPoint().distance(mParentAnchorAtPress) > SCROLL_TOLERANCE;
}
