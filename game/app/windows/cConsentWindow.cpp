/*
 * Shows a modal panel with a tick box, an OK button and a link to the privacy policy, and stores
 * the consent. The tick box flips `mAgreed`, and OK goes through only while that is true.
 * Confirming then saves the configuration, fades the window out and tells the listeners.
 */
#include "game/app/windows/cConsentWindow.h"

#include "game/app/cApplication.h"
#include "game/app/services/addresses.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr sGuiVec2 BASE_SIZE = {1280.0f, 720.0f}; // layout units
static constexpr char OK_IMAGE[] = "images/policy/button_ok.png";
static constexpr char INACTIVE_OK_IMAGE[] = "images/policy/button_ok_inactive.png";

cConsentWindow::cConsentWindow() : cDockLayout(eDockLayout::FitCenter, BASE_SIZE, true)
{
    makeModal(this);
    addDimmer(this);

    const sPressHandler onPress(this, &cConsentWindow::onButtonPressed);
    cSprite* panel =
        addSprite(this, "images/policy/policy_popup_bg.png", {.at = (mSafeMin + mSafeMax) * 0.5f, .z = 10});
    panel->setActive(true);
    const float middle = centerOf(panel).x;
    addSprite(panel, "images/policy/artwork_wreckhaven.png", {.at = {middle, 574}});

    cButton* accept = addButton(panel, "images/policy/button_accept.png", NO_TEXT,
                                {.at = {middle - 200, 254}, .z = 1, .tag = Accept}, onPress);
    mTick = addSprite(accept, "images/policy/tick.png", {.at = {40, 50}});
    mOkButton = addButton(panel, INACTIVE_OK_IMAGE, NO_TEXT, {.at = {middle + 200, 254}, .z = 1, .tag = Ok}, onPress);
    // Needs the tick and the OK button, so it comes after both are made. It brings them in line
    // with an unticked box.
    setAgreed(false);

    // The link's text is part of the panel's picture; an unseen button lies over it.
    cButton* link = addButton(panel, guiManager().mWhiteImage.get(),
                              {.at = {800, 60}, .z = 1, .tag = Policy, .opacity = 0.0f}, onPress);
    // The margins widen the button's reach by 200 to either side and by 24 above and below, to
    // cover the text in the picture.
    link->mMargins = {.left = 200, .right = 200, .top = 24, .bottom = 24};
}

void cConsentWindow::show()
{
    FadeInHier(this, 0.1f, 0.2f, true);
    setStateEnabled(eWidgetState::NotCountedOnTop, true);
    guiRoot()->addChild(this, eLayer::Consent);
}

void cConsentWindow::onButtonPressed(cButton* button)
{
    switch (button->getTag())
    {
    case Accept: setAgreed(!mAgreed); break;
    case Ok: confirm(); break;
    // Reading the policy leaves the window open and the tick as it was.
    case Policy: cSingleton<cDeviceAndSystem>::mSingleton->openURL(PRIVACY_POLICY_URL); break;
    }
}

void cConsentWindow::setAgreed(bool agreed)
{
    // The tick, the picture and the button's active state change only here, so they cannot
    // disagree with `mAgreed`.
    mAgreed = agreed;
    mTick->setVisible(agreed);
    mOkButton->setImage(agreed ? OK_IMAGE : INACTIVE_OK_IMAGE);
    mOkButton->setActive(agreed);
}

void cConsentWindow::confirm()
{
    // Consent is stored only with the box ticked, however the call came about.
    if (!mAgreed)
        return;
    userData().mAdConsent = true;
    application().saveConfig();
    FadeOutHier(this, 0.0f, 0.2f, true, true);
    // Raised last, so handlers find the consent set and the configuration saved.
    mAcceptedEvent.raiseNow(this);
}
