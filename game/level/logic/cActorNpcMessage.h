#pragma once

#include "engine/gui/cWidget.h"
#include "game/level/logic/cActorVirtualObject.h"

/// A line of radio. A panel with the speaker's portrait slides up from the bottom of the screen, types the message,
/// stays a while and slides away; a swipe downwards ends it sooner. Each speaks once a run, and one at a time: the
/// others wait their turn.
class cActorNpcMessage : public cActorVirtualObject
{
    CLASS_DECL2(cActorNpcMessage, "cActorVirtualObject")

public:
    cActorNpcMessage() : cActorVirtualObject("editor/models/npcmessage.h3d") {}

    void update(float dt) override;
    void destroy() override;

    void show(); // the script's action

    const std::string& getNpcName() const { return mNpcName; }
    void setNpcName(const std::string& id) { mNpcName = id; }
    const std::string& getMessage() const { return mMessage; }
    void setMessage(const std::string& message) { mMessage = message; }
    bool getShowOnlyOnce() const { return mShowOnlyOnce; }
    void setShowOnlyOnce(bool once) { mShowOnlyOnce = once; }

private:
    static constexpr int NO_TOUCH = -1;

    void createPanel(Zelk::cWidget* hud, float screenBottom);
    void addSpeaker() const;
    void type(float dt);
    bool FrameEventHandler(Zelk::cWidget* panel, Zelk::sGuiEvent& event);
    void swipeAway(Zelk::cWidget& panel);

    std::string mNpcName; // the speaker's id in the game's data
    std::string mMessage;
    bool mShowOnlyOnce = false; // in the whole story

    bool mShown = false;
    bool mWaiting = false;                // for another message to leave
    Zelk::weak_ptr<Zelk::cWidget> mPanel; // until it has left the screen
    bool mTyping = false;                 // afterwards the panel's own actions take over
    float mElapsed = 0.0f;                // seconds of typing

    int mTrackedTouch = NO_TOUCH;
    Zelk::sGuiVec2 mSwipeStart; // on the panel
};
