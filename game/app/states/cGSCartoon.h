#pragma once

#include "game/app/states/cGameState.h"

/// The comic page before each chapter, and after the last. Entering it is what moves the story on to the next map. The
/// page builds up panel by panel; one tap completes it, the next leaves for the camp, or in the end for the credits.
class cGSCartoon : public cGameState
{
public:
    /// Whether the way to the camp leads through here: in a new game, and when a chapter is done.
    static bool needToShowCartoon();
    static const char* getStateTowardsCamp() { return needToShowCartoon() ? "cartoon" : "base"; }

    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override { mBuildUpTime -= dt; }
    void onExit(const char* nextState) override;
    void onLoadingDeinit() override { onExit(nullptr); }

private:
    void showIntro(bool animated);
    void addTitle(bool animated);
    float addPanels(bool animated); // answers when the last one is there

    bool eventHandler(Zelk::cWidget* widget, Zelk::sGuiEvent& event);
    void goToBase();

    int mChapter = 0;          // the map that begins; after the last one, the number of maps
    float mBuildUpTime = 0.0f; // seconds until the page is complete
    Zelk::shared_ptr<Zelk::cDockLayout> mPage;
};
