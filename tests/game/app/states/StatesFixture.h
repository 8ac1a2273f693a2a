#pragma once

#include "game/app/windows/IPanelDock.h"
#include "game/app/windows/cLoadingWindow.h"
#include "game/app/windows/cMessageBox.h"
#include "game/app/windows/cMissionWindow.h"
#include "tests/support/GameFixture.h"

/// A player in front of the game's own states, offline so that nothing waits for the cloud.
class StatesFixture : public GameFixture
{
protected:
    void SetUp() override
    {
        mPhone.set("network", "off");
        start();
    }
    void TearDown() override
    {
        mGame.reset();
        std::istringstream lines(mLog.take());
        for (std::string line; std::getline(lines, line);)
            EXPECT_TRUE(line.starts_with("showFullScreenAd@")) << line;
    }

    /// As after a kill: only what was saved is there.
    void start(int width = 960, int height = 540)
    {
        boot(width, height);
        mGame->setFrameTime(0.05f);
    }

    /// Behind the loading window, as from the menu.
    bool play(const char* mode)
    {
        goTo("menu");
        dynamic_cast<IPanelDock*>(states().getCurrentStateClass())->play(mode);
        return settle();
    }
    /// Until the loading window has gone and the screen stands still.
    bool settle()
    {
        mGame->frame();
        const bool loaded = mGame->waitUntil([&] { return !mGame->findWidget<cLoadingWindow>(); }, 10.0f);
        mGame->wait(0.5f);
        return loaded;
    }
    /// The state to which a tap leads.
    template <class What>
    std::string follow(What what)
    {
        if constexpr (std::is_convertible_v<What, const char*>)
            EXPECT_TRUE(mGame->tapButton(what)) << what;
        else if constexpr (std::is_same_v<What, sGuiVec2>)
            mGame->tap(what);
        else
            EXPECT_TRUE(mGame->tap(what));
        EXPECT_TRUE(settle());
        return mGame->getState();
    }
    std::string pressKey(int key)
    {
        mGame->key(key, true);
        mGame->frame();
        mGame->key(key, false);
        EXPECT_TRUE(settle());
        return mGame->getState();
    }

    /// OK to all that people have to say.
    void listen()
    {
        for (int i = 0; i < 30 && mGame->findButton("OK"); i++)
            follow("OK");
    }

    static cButton* button(int tag)
    {
        return cRunningGame::findWidget<cButton>([&](const cButton& each) { return each.getTag() == tag; });
    }
    static cWidget* tile(std::string_view mapName)
    {
        cWidget* name =
            cRunningGame::findWidget([&](const cWidget& each) { return cRunningGame::textOf(each) == mapName; });
        return name ? name->getParent() : nullptr;
    }
    template <class Widget>
    static int countInRoot()
    {
        const cWidget* root = cSingleton<cGuiManager>::mSingleton->getRootWidget();
        int count = 0;
        for (size_t i = 0; i < root->getChildCount(); i++)
            count += dynamic_cast<Widget*>(root->getChild(i)) != nullptr;
        return count;
    }

    /// A save game on that day of a chapter, whose first missions have been given.
    static void reach(int chapter, int day)
    {
        userData().setLastUnlockedMap(chapter);
        userData().setCurrentMap(chapter);
        while (userData().getCurrentDay() < day)
            userData().nextDay();
        while (userData().findNewMission() != cUserData::NO_SLOT)
            ;
    }
    static void doMissions()
    {
        for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
            if (const int id = userData().getActiveMissionID(slot); id != sMission::NONE)
                userData().setMissionCounter(id, 0);
    }
};
