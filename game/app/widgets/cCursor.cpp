/*
 * Keeps one widget focused, marks it by pulsing colours and an image hovering at its side, and
 * passes keys and controller buttons on to it. handleEvent() offers a command to the focused
 * widget first and moves the focus only if that refuses it. update() replaces a focus that has
 * gone or can no longer get input. Both find their candidates by walking the widget tree in input
 * order with a probe event, so nothing behind a modal window is found. Without a controller,
 * setFocusedWidget() merely remembers its widget.
 */
#include "game/app/widgets/cCursor.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "platform/director/cGameControllers.h"

#include <ranges>

using namespace Zelk;

namespace
{

// About 8 degrees to either side.
constexpr float MIN_ALIGNMENT = 0.99f;   // cosine: a neighbour lies all but straight in the direction
constexpr float CENTER_WEIGHT = 0.0001f; // of equally near ones, that with the nearest middle wins
constexpr float TOUCHING_GAP = 0.01f;    // pixels

constexpr sGuiColor3f FOCUS_FLASH = {1.5f, 1.5f, 1.5f};
constexpr int PULSE_ACTION_TAG = 9998;
constexpr float WOBBLE_SPEED = 10.0f; // radians a second
constexpr float WOBBLE_REACH = 5.0f;  // pixels

struct sCommand
{
    int key;
    int button;
    sGuiVec2 direction;
};
constexpr sCommand COMMANDS[] = {
    {eGuiKey::Left, eGuiControllerButton::Left, {-1.0f, 0.0f}},
    {eGuiKey::Right, eGuiControllerButton::Right, {1.0f, 0.0f}},
    {eGuiKey::Up, eGuiControllerButton::Up, {0.0f, 1.0f}},
    {eGuiKey::Down, eGuiControllerButton::Down, {0.0f, -1.0f}},
    {eGuiKey::Confirm, eGuiControllerButton::Confirm, {}},
};

const sCommand* findCommand(const sGuiEvent& event)
{
    const bool isKey = event.kind == eGuiEvent::KeyDown || event.kind == eGuiEvent::KeyUp;
    const bool isButton = event.kind == eGuiEvent::ControllerButtonDown || event.kind == eGuiEvent::ControllerButtonUp;
    for (const sCommand& command : COMMANDS)
        if ((isKey && event.code == command.key) || (isButton && event.value == command.button))
            return &command;
    return nullptr;
}

bool isControllerConnected()
{
    return cGameControllers::get().getCount() > 0;
}

/// Visits the widgets in the order in which input is offered to them, until a visit answers true.
template <class Visit>
bool walkLikeInput(cWidget* widget, const Visit& visit)
{
    if (!widget->getVisible() || !widget->getActive())
        return false;
    // Relies on children being sorted by z-order. With -1, 0 and 2 the visits go 2, 0, the widget
    // itself, -1; the second loop goes on where the first stopped.
    size_t remaining = widget->getChildCount();
    while (remaining > 0 && widget->getChild(remaining - 1)->getZOrder() >= 0)
        if (walkLikeInput(widget->getChild(--remaining), visit))
            return true;
    if (visit(widget))
        return true;
    while (remaining > 0)
        if (walkLikeInput(widget->getChild(--remaining), visit))
            return true;
    return false;
}

/// Only a widget that takes everything takes the probe.
bool isModal(cWidget* widget)
{
    sGuiEvent probe = {.kind = eGuiEvent::FocusProbe};
    return widget->_handleEvent(probe);
}

sGuiVec2 getWindowCenter(const cWidget* widget)
{
    return widget->convertToWorldSpace(centerOf(widget));
}

/// A mirrored widget has its corners the other way round.
sGuiRectangle getWindowRectangle(const cWidget* widget)
{
    const sGuiVec2 a = widget->convertToWorldSpace({});
    const sGuiVec2 b = widget->convertToWorldSpace(widget->getContentSize());
    return RectangleFromTwoPoints(a.x, a.y, b.x, b.y);
}

/// How far the focus would have to jump, in diagonals of the window; infinite for what does not lie in that direction.
float getJumpCost(const cWidget* from, const cWidget* to, const sGuiVec2& direction)
{
    sGuiVec2 start, end;
    GetNearestPoints(getWindowRectangle(from), getWindowRectangle(to), start, end);
    const float gap = start.distance(end);
    const sGuiVec2 betweenCenters = getWindowCenter(to) - getWindowCenter(from);

    // Touching or overlapping rectangles have no usable way between their nearest points, so their
    // middles give the direction.
    sGuiVec2 way = gap < TOUCHING_GAP ? betweenCenters : end - start;
    way.normalize();
    const float alignment = way.x * direction.x + way.y * direction.y;
    if (alignment <= MIN_ALIGNMENT)
        return INFINITY;
    // In a window of 1200 x 1600, whose diagonal is 2000, a gap of 100 straight ahead costs 0.05,
    // and middles 300 apart add 0.03.
    return gap / guiManager().getWindowSize().length() / std::sqrt(alignment) + betweenCenters.length() * CENTER_WEIGHT;
}

/// The first one on a tie; null when no cost is finite.
template <class Cost>
cWidget* findCheapest(const std::vector<cWidget*>& widgets, const Cost& getCost)
{
    cWidget* best = nullptr;
    float lowest = INFINITY;
    for (cWidget* widget : widgets)
    {
        if (const float cost = getCost(widget); cost < lowest)
        {
            lowest = cost;
            best = widget;
        }
    }
    return best;
}

} // namespace

void cCursor::registerClass()
{
    addClass();
}

cCursor::cCursor()
{
    _init();
}

cCursor::~cCursor()
{
    // Another cursor may have registered itself since, and its entry must stay.
    if (guiManager().mFocusHandler == this)
        guiManager().mFocusHandler = nullptr;
}

cCursor* cCursor::install()
{
    cGuiManager& gui = guiManager();
    auto* cursor = guiRoot()->addChild(new cCursor, eLayer::Cursor, 0);
    cursor->setScale(gui.getWindowSize().x / DESIGN_SIZE.x);
    gui.mFocusHandler = cursor;
    return cursor;
}

void cCursor::setFocusedWidget(cWidget* widget)
{
    if (!mControllerPresent)
    {
        mRemembered = widget;
        return;
    }
    if (cWidget* previous = mFocused.get())
    {
        // The old widget gets its colours back before the table is cleared and the new one is
        // saved. Focusing the same widget again therefore saves its real colours, not those of the
        // pulse.
        previous->setStateEnabled(eWidgetState::Focused, false);
        stopAnimRec(previous);
    }
    mSavedColors.clear();

    mFocused = widget;
    if (!widget)
        return;
    widget->setStateEnabled(eWidgetState::Focused, true);
    startAnimRec(widget);
    mLastFocusCenter = getWindowCenter(widget);
}

void cCursor::setEnabled(bool enabled)
{
    mEnabled = enabled;
    // Connections are not followed while disabled, as handleEvent() returns early, so the state is
    // read afresh. The focus itself is left to the next update().
    if (enabled)
        mControllerPresent = isControllerConnected();
    else
        setFocusedWidget(nullptr);
}

void cCursor::setImage(const char* file)
{
    setImage(guiManager().loadImage(file).get());
}

void cCursor::setImage(cImage* image)
{
    mImage = image;
    if (image)
        setContentSize({float(image->getWidth()), float(image->getHeight())});
}

bool cCursor::handleEvent(sGuiEvent& event)
{
    if (!mEnabled)
        return false;
    // No command matches these two events, so the method goes on to return false and does not keep
    // them from other widgets.
    if (event.kind == eGuiEvent::ControllerConnected || event.kind == eGuiEvent::ControllerDisconnected)
        onControllersChanged();

    const sCommand* command = findCommand(event);
    if (!command)
        return false;
    const bool pressed = event.kind == eGuiEvent::KeyDown || event.kind == eGuiEvent::ControllerButtonDown;
    const bool moves = pressed && command->key != eGuiKey::Confirm;
    // Runs before the focus moves, and mFocused is read again afterwards, since the widget's
    // reaction may have changed or removed it.
    const bool taken = offerToFocused(event); // a slider keeps left and right for itself
    if (moves && !taken && mFocused.get())
        if (cWidget* neighbour = findNeighbour(mFocused.get(), command->direction))
            setFocusedWidget(neighbour);
    // Commands are taken even when nothing was focused or no neighbour lies that way.
    return true;
}

bool cCursor::isWidgetFocusable(cWidget* widget, bool checkOnScreen)
{
    // The walk through the tree is the costliest test and comes last. update() skips the screen
    // test, so a widget scrolled out of view keeps the focus, but offerToFocused() gives it no
    // input there.
    return widget->getState() & eWidgetState::Focusable && (!checkOnScreen || isOnScreen(widget)) &&
           canGetEvents(widget);
}

void cCursor::collectFocusable(std::vector<cWidget*>& list, cWidget* root)
{
    walkLikeInput(root, [&list](cWidget* widget) {
        if (widget->getState() & eWidgetState::Focusable && isOnScreen(widget))
            list.push_back(widget);
        return isModal(widget);
    });
}

bool cCursor::canGetEvents(cWidget* widget)
{
    sGuiEvent probe = {.kind = eGuiEvent::FocusProbe};
    bool reached = false;
    _callHandleEventHier(guiRoot(), probe, widget, reached);
    return reached;
}

bool cCursor::isOnScreen(const cWidget* widget)
{
    return isInBox(getWindowCenter(widget), {}, guiManager().getWindowSize());
}

void cCursor::_init()
{
    setAnchorPoint(ANCHOR_CENTER);
    setStateEnabled(eWidgetState::NotCountedOnTop, true);
    mControllerPresent = isControllerConnected();
    guiManager().mStateQueue.schedule({this, &cCursor::update}, this, 0.0f, false);
}

void cCursor::_callHandleEventHier(cWidget* root, sGuiEvent& event, const cWidget* target, bool& reached)
{
    walkLikeInput(root, [&](cWidget* widget) {
        // Overwritten at each visit, but the walk stops at the target, so true survives. If
        // another widget takes the probe first, it stays false.
        reached = widget == target;
        return reached || widget->_handleEvent(event);
    });
}

void cCursor::update(float dt)
{
    if (!mEnabled || !mControllerPresent || !getVisible() || !getActive() || !getParent())
        return;
    // A modal window that opens above the focused widget takes the probe, so a new focus is sought
    // here, among the widgets of the window.
    if (!mFocused.get() || !isWidgetFocusable(mFocused.get(), false))
        setFocusedWidget(findNewFocus());
    if (const cWidget* focused = mFocused.get())
        follow(focused, dt);
}

void cCursor::onControllersChanged()
{
    // Must come first: setFocusedWidget() reads the flag to choose between focusing and
    // remembering.
    mControllerPresent = isControllerConnected();
    setFocusedWidget(mControllerPresent ? mRemembered.get() : nullptr);
}

bool cCursor::offerToFocused(sGuiEvent& event)
{
    cWidget* focused = mFocused.get();
    return focused && isWidgetFocusable(focused, true) && focused->_handleEvent(event);
}

cWidget* cCursor::findNeighbour(const cWidget* from, const sGuiVec2& direction) const
{
    std::vector<cWidget*> candidates;
    collectFocusable(candidates, getParent());
    std::erase(candidates, from);
    return findCheapest(candidates, [&](const cWidget* widget) { return getJumpCost(from, widget, direction); });
}

/// The hindmost widget that wants the focus, or else the nearest to where it was.
cWidget* cCursor::findNewFocus() const
{
    std::vector<cWidget*> candidates;
    collectFocusable(candidates, getParent());
    // The list runs from front to back, so it is searched from its end.
    for (cWidget* widget : std::views::reverse(candidates))
        if (widget->getState() & eWidgetState::PreferredFocus)
            return widget;
    return findCheapest(candidates,
                        [this](const cWidget* widget) { return getWindowCenter(widget).distance(mLastFocusCenter); });
}

/// Hovers at the edge that the player sees on the right.
void cCursor::follow(const cWidget* widget, float dt)
{
    mWobbleAngle += WOBBLE_SPEED * dt;
    // Kept up to date while the widget moves, so that findNewFocus() can search around its last
    // place if it vanishes.
    mLastFocusCenter = getWindowCenter(widget);
    const sGuiVec2 edge = widget->getContentSize() * (widget->getScaleXY().x < 0.0f ? ANCHOR_LEFT : ANCHOR_RIGHT);
    setPosition(getParent()->convertToNodeSpace(widget->convertToWorldSpace(edge)) +
                sGuiVec2{std::sin(mWobbleAngle) * WOBBLE_REACH, 0.0f});
}

void cCursor::startAnimRec(cWidget* widget)
{
    // Saved before the flash, from which the pulse then starts: a channel of 0.8 goes from 1.5 to
    // 0.6, then swings between 0.96 and 0.6.
    const sGuiColor3f color = mSavedColors[widget] = widget->getColor();
    widget->setColor(FOCUS_FLASH);
    widget->runAction(pulseAround(color))->mTag = PULSE_ACTION_TAG;
    for (size_t i = 0; i < widget->getChildCount(); i++)
        startAnimRec(widget->getChild(i));
}

void cCursor::stopAnimRec(cWidget* widget)
{
    // Stopped before the colour is set, or the pulse would paint over it.
    widget->stopActionByTag(PULSE_ACTION_TAG);
    // Children added since the focus came have no entry and keep their colour.
    if (const auto saved = mSavedColors.find(widget); saved != mSavedColors.end())
        widget->setColor(saved->second);
    for (size_t i = 0; i < widget->getChildCount(); i++)
        stopAnimRec(widget->getChild(i));
}
