/*
 * Shows a radio message on a panel of the HUD and shares the screen with other messages through
 * one flag in the world. `show` either takes the flag and builds the panel or leaves the actor
 * waiting, in which case `update` tries again each frame. While typing, `update` reveals the text;
 * `type` then hands the panel to a sequence of actions that frees the flag and removes it. A swipe
 * or `destroy` can cut this short, and the panel's active state tells whether it still holds the
 * flag. Whoever ends the turn must clear both, and only once, or a later message would lose its
 * turn.
 */
#include "game/level/logic/cActorNpcMessage.h"

#include "engine/gui/sGuiEvent.h"
#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"
#include "game/level/logic/surroundings.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

using namespace Zelk;

namespace
{

constexpr sGuiVec2 PANEL_SIZE = {595.0f, 175.0f};
constexpr sGuiVec2 PANEL_HIDDEN = {580.0f, -100.0f}; // its middle, from the bottom of the screen
// The panel is 175 high, so with its middle at -100 its top is 12.5 below the edge. Risen by 200,
// its middle is at 100 and its lower edge 12.5 above.
constexpr float PANEL_RISE = 200.0f;
constexpr int PANEL_LAYER = 10, TEXT_LAYER = 100;
constexpr int TEXT_TAG = 1, PANEL_TAG = 2;
constexpr float SWIPE_LENGTH = 80.0f;

// On the panel: the speaker to the left, what is said to the right.
constexpr sGuiVec2 PORTRAIT_MIDDLE = {75.0f, 100.0f};
constexpr sGuiVec2 NAME_MIDDLE = {75.0f, 20.0f};
constexpr sGuiVec2 TEXT_CORNER = {150.0f, 165.0f};
// 595 - 150 - 30 leaves 415 for a line of text.
constexpr float TEXT_WIDTH = PANEL_SIZE.x - TEXT_CORNER.x - 30.0f; // clear of the bolt in the corner

constexpr float SLIDE_TIME = 0.5f;   // seconds
constexpr float READING_TIME = 5.0f; // seconds
constexpr float TYPING_RATE = 30.0f; // bytes a second

cGuiFiniteTimeAction* slideBy(float rise)
{
    return new cGuiLinearBy(SLIDE_TIME, cWidget::getPropertyPosition(), {0.0f, rise});
}

/// Ends a panel's turn: the next message may come, and this one can't be swiped any more.
class cActionSetNpcMessageActive : public cGuiFiniteTimeAction
{
public:
    explicit cActionSetNpcMessageActive(cGameWorldZoduzoruzi* world) : mWorld(world) {}

    void update(float t) override
    {
        mTarget->setActive(false);
        if (mWorld)
            mWorld->setMessageShown(false);
    }

private:
    // Weak, since the action belongs to the panel and must not keep the world alive.
    weak_ptr<cGameWorldZoduzoruzi> mWorld;
};

} // namespace

void cActorNpcMessage::registerClass()
{
    using T = cActorNpcMessage;
    cClassInfo& info = addClass();
    info.property("NpcName", &T::getNpcName, &T::setNpcName);
    info.property("Message", &T::getMessage, &T::setMessage);
    info.property("ShowOnlyOnce", &T::getShowOnlyOnce, &T::setShowOnlyOnce);
    info.action("show", &T::show);
}

void cActorNpcMessage::update(float dt)
{
    cActorVirtualObject::update(dt);
    if (mWorld->mEditMode)
        return;
    // This comes before the typing, so a message that gets its turn now also starts to type in
    // this frame.
    if (mWaiting)
        show();
    if (mTyping)
        type(dt);
}

void cActorNpcMessage::destroy()
{
    cActorVirtualObject::destroy();
    mTyping = false;
    // Null if no panel was made or it has already removed itself. The shared pointer keeps the
    // panel alive past its removal from the parent, as its state is read after that.
    const shared_ptr<cWidget> panel = std::exchange(mPanel, {}).get();
    if (!panel)
        return;
    panel->removeFromParent();
    if (panel->getActive()) // otherwise another's turn may have begun
        getGameplayWorld(*this)->setMessageShown(false);
}

void cActorNpcMessage::show()
{
    cGameWorldZoduzoruzi* world = getGameplayWorld(*this);
    if (mShown || !world || !world->getHudRoot() || isMorningReplay(*this))
        return;
    // `mShown` stays false while waiting, so that the next attempt gets past the check above.
    mWaiting = world->isMessageShown();
    if (mWaiting)
        return;

    // Comes after the wait, so a message that never gets its turn is not recorded as seen. A test
    // level neither reads nor writes the record.
    if (mShowOnlyOnce && world->remembersActors() && !world->mTestLevel)
    {
        if (userData().isActorInSet(getUID()))
        {
            removeFromWorld();
            return;
        }
        userData().addActorToSet(getUID());
    }

    // From here on further calls of `show` return at once, as nothing sets this back.
    mShown = true;
    world->setMessageShown(true);
    createPanel(world->getHudRoot(), world->getHudRoot()->mSafeMin.y);
}

void cActorNpcMessage::createPanel(cWidget* hud, float screenBottom)
{
    mPanel = addPanel(hud, PANEL_SIZE,
                      {.at = {PANEL_HIDDEN.x, screenBottom + PANEL_HIDDEN.y}, .z = PANEL_LAYER, .tag = PANEL_TAG});
    mPanel->setEventHandler({this, &cActorNpcMessage::FrameEventHandler}, this);
    mPanel->runAction(slideBy(PANEL_RISE));
    mTyping = true;

    addSpeaker();
    // The message is passed as an argument, not as the format, so a percent sign in it stays plain
    // text. The label starts with no visible characters and `type` uncovers them.
    addText(mPanel.get(), formatText("%s", mMessage.c_str()), FONT_TEXT, TEXT_WIDTH,
            {.at = TEXT_CORNER, .anchor = ANCHOR_TOP_LEFT, .z = TEXT_LAYER, .tag = TEXT_TAG})
        ->mVisibleChars = 0;
}

void cActorNpcMessage::addSpeaker() const
{
    const sNpc* npc = gameData().getNpcByID(mNpcName.c_str());
    // An unknown speaker costs only the name and the portrait; `createPanel` still adds the text.
    if (!npc)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Invalid npc name (%s) in npcMessage", mNpcName.c_str());
        return;
    }
    addLabel(mPanel.get(), NO_TEXT, FONT_TEXT, {.at = NAME_MIDDLE})->setLocalizedText(npc->name.c_str());
    addSprite(mPanel.get(), npc->image.c_str(), {.at = PORTRAIT_MIDDLE});
}

void cActorNpcMessage::type(float dt)
{
    mElapsed += dt;
    // A message of 60 bytes is complete after 2 seconds; an empty one passes the check below in
    // the first frame.
    const int typed = int(mElapsed * TYPING_RATE);
    static_cast<cMultiLabel*>(mPanel->getChildByTag(TEXT_TAG))->mVisibleChars = typed;
    if (typed < int(mMessage.size()))
        return;

    // The turn is given up before the panel slides out, so the next one may rise while this one
    // sinks.
    mPanel->runAction(
        new cGuiSequence({new cGuiDelay(READING_TIME), new cActionSetNpcMessageActive(getGameplayWorld(*this)),
                          slideBy(-PANEL_RISE), new cGuiRemove}));
    // Otherwise the next frame would queue the closing sequence again.
    mTyping = false;
}

bool cActorNpcMessage::FrameEventHandler(cWidget* panel, sGuiEvent& event)
{
    if (!event.isTouch())
        return false;

    // Measured on the panel, where y grows upwards: a touch that began at y = 150 has to get below
    // 70 to count as a swipe.
    const sGuiVec2 point = panel->convertToNodeSpace({event.x, event.y});
    if (event.kind == eGuiEvent::TouchBegan)
    {
        if (point.x >= 0.0f && point.x <= PANEL_SIZE.x && point.y >= 0.0f && point.y <= PANEL_SIZE.y)
        {
            mTrackedTouch = event.code;
            mSwipeStart = point;
        }
    }
    else if (event.code == mTrackedTouch)
    {
        // Any other kind of event for this finger ends the tracking.
        if (event.kind != eGuiEvent::TouchMoved)
            mTrackedTouch = NO_TOUCH;
        else if (point.y < mSwipeStart.y - SWIPE_LENGTH)
            swipeAway(*panel);
    }
    return false; // the same finger may be meant for a pedal
}

void cActorNpcMessage::swipeAway(cWidget& panel)
{
    // `type` would otherwise go on and add its own closing sequence.
    mTyping = false;
    panel.setActive(false);
    // Must come before the new sequence, which it would stop as well. A closing sequence left
    // running would clear the world's flag a second time, perhaps during another message.
    panel.stopAllActions();
    panel.runAction(new cGuiSequence({slideBy(-PANEL_RISE), new cGuiRemove}));
    if (cGameWorldZoduzoruzi* world = getGameplayWorld(*this))
        world->setMessageShown(false);
}
