#pragma once

#include "game/app/services/cCloudSave.h"
#include "game/app/states/cGameState.h"
#include "game/app/widgets/layout.h"
#include "game/app/windows/cMessageBox.h"
#include "platform/director/cGameControllers.h"
#include "tests/game/data/save/SaveFixture.h"
#include "tests/support/GameFixture.h"

/// The windows where the player meets them, in the menu and in the camp, on a phone that is offline.
class WindowsFixture : public GameFixture
{
protected:
    static constexpr float SETTLE_TIME = 0.5f; // seconds; longer than any fade

    enum ePadKey // as Android numbers them
    {
        PadUp = 19,
        PadDown = 20,
        PadLeft = 21,
        PadRight = 22,
        PadA = 96,
        PadB = 97,
    };

    void SetUp() override
    {
        mPhone.set("network", "off");
        GameFixture::SetUp();
    }
    void TearDown() override
    {
        if (cGameControllers::get().getCount() > 0)
            cGameControllers::get().disconnect(PAD, 0);
        mGame.reset();
        std::istringstream lines(mLog.take());
        for (std::string line; std::getline(lines, line);)
            EXPECT_TRUE(line.starts_with("showFullScreenAd@")) << line; // every camp asks for one
    }

    static cApplication& app() { return *cSingleton<cApplication>::mSingleton; }

    void openMenu()
    {
        goTo("menu");
        mGame->wait(SETTLE_TIME);
    }
    void openCamp()
    {
        goTo("base");
        dynamic_cast<cGameState&>(*states().getStateClass("base")).onLoadingFinished();
        mGame->wait(SETTLE_TIME);
    }
    /// On a day on which nobody has anything to say.
    void openGarage()
    {
        while (userData().findNewMission() != cUserData::NO_SLOT || userData().getCurrentDay() < 2)
            userData().nextDay();
        openCamp();
        press("GO");
    }

    /// From this phone's save game on. What comes of it lies in the cloud.
    void playOnOtherPhone(const std::function<void(cUserData&)>& play)
    {
        userData().saveToConfig();
        const std::string own = getStoredBlob();
        play(userData());
        userData().saveToConfig();
        const std::string further = getStoredBlob();

        mPhone.set("network", "on");
        cSingleton<cCloudSave>::mSingleton->saveData("UserData", further.data(), unsigned(further.size()), {}, nullptr);
        mPhone.answer();
        config().setBlob("UserData", own.data(), uint32_t(own.size()));
        userData().loadFromConfig();
    }

    /// The player goes to the home screen, and the system ends the game there.
    void restart()
    {
        mGame->leave();
        boot();
    }

    // Each waits until the screen is at rest again.
    void press(const cWidget* widget)
    {
        ASSERT_TRUE(mGame->tap(widget));
        mGame->wait(SETTLE_TIME);
    }
    void press(const char* caption)
    {
        SCOPED_TRACE(caption);
        press(mGame->findButton(caption));
    }
    void pressBack()
    {
        mGame->key(eGuiKey::Back, true);
        mGame->key(eGuiKey::Back, false);
        mGame->wait(SETTLE_TIME);
    }
    void pad(std::initializer_list<ePadKey> keys)
    {
        cGameControllers& controllers = cGameControllers::get();
        if (controllers.getCount() == 0)
        {
            controllers.connect(PAD, 0);
            mGame->wait(SETTLE_TIME);
        }
        for (ePadKey key : keys)
        {
            controllers.setButton(PAD, 0, key, true);
            controllers.setButton(PAD, 0, key, false);
            mGame->wait(SETTLE_TIME);
        }
    }

    template <class Window>
    static Window* find()
    {
        return cRunningGame::findWidget<Window>();
    }
    /// The foremost button with that tag in a window.
    template <class Window>
    static cButton* button(int tag)
    {
        Window* window = find<Window>();
        const auto fits = [tag](const cButton& each) { return each.getTag() == tag; };
        return window ? cRunningGame::findWidget<cButton>(fits, window) : nullptr;
    }
    /// What can be read on a widget, from the back to the front, each text followed by "|".
    static std::string read(const cWidget* widget)
    {
        if (!widget || !widget->getVisible())
            return "";
        std::string texts(cRunningGame::textOf(*widget));
        if (!texts.empty())
            texts += '|';
        for (size_t i = 0; i < widget->getChildCount(); i++)
            texts += read(widget->getChild(i));
        return texts;
    }

private:
    static constexpr int PAD = 7;
};
