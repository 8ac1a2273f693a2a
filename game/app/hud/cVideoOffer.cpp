/*
 * Offers coins for a video and follows the offer to its end. A touch leads to accept, which hides
 * the panel and starts the video through cAdvertising. When the video has been rewarded, a message
 * box tells the player the sum, and closing the box raises mPaidEvent. The widget is hidden and
 * not removed, as it still has to receive these events.
 */
#include "game/app/hud/cVideoOffer.h"

#include "game/app/services/cAdvertising.h"
#include "game/app/widgets/animations.h"
#include "game/app/widgets/layout.h"
#include "game/app/windows/cMessageBox.h"
#include "game/audio/sounds.h"

using namespace Zelk;

static constexpr int SMALLEST = 11; // coins
static constexpr sGuiVec2 SIZE = {260.0f, 260.0f};

bool cVideoOffer::isOpen(int coins)
{
    return coins >= SMALLEST && advertising().isVideoAdAvailable(false);
}

cVideoOffer::cVideoOffer(int coins) : mCoins(coins)
{
    constexpr float MIDDLE = 0.5f * SIZE.x;
    constexpr float FADE_DELAY = 0.5f, FADE_TIME = 0.3f; // seconds

    setContentSize(SIZE);
    cWidget* panel = addPanel(this, SIZE, {.anchor = ANCHOR_BOTTOM_LEFT});
    addLabel(panel, "WATCH VIDEO AD TO", FONT_TEXT,
             {.at = {MIDDLE, 210}, .anchor = ANCHOR_BOTTOM, .color = COLOR_GREEN});
    cWidget* screen = addSprite(panel, "images/Watch_Video.png", {.at = {MIDDLE, 140}});
    addLabel(screen, coinText(coins), FONT_TEXT, {.at = centerOf(screen) - sGuiVec2{10, 0}, .scale = 0.75f});
    cWidget* button =
        addButton(panel, "images/Button_200_Green.png", "GET COINS",
                  {.at = {MIDDLE, 20}, .anchor = ANCHOR_BOTTOM, .scale = 0.8f}, {this, &cVideoOffer::onButtonPressed});

    for (cWidget* widget : {panel, screen, button})
        widget->runAction(pulseAround(widget->getColor()));
    FadeInHier(panel, FADE_DELAY, FADE_TIME, false, 1.0f);

    // A thumb that is still on the gas must not start a video.
    setActive(false);
    // Touches count from 0.5 + 0.3 = 0.8 seconds on, when the panel has faded in.
    guiManager().mActionQueue.schedule({this, &cVideoOffer::feelTouches}, this, FADE_DELAY + FADE_TIME, true);
}

void cVideoOffer::feelTouches(float)
{
    setActive(true);
}

// Takes the end of a touch anywhere on the panel, edges included. It returns false even after
// accepting, so the button may get the same touch and call accept a second time.
bool cVideoOffer::handleEvent(sGuiEvent& event)
{
    if (event.kind != eGuiEvent::TouchEnded && event.kind != eGuiEvent::TouchCancelled)
        return false;
    const sGuiVec2 point = convertToNodeSpace({event.x, event.y});
    if (point.x >= 0.0f && point.x <= SIZE.x && point.y >= 0.0f && point.y <= SIZE.y)
        accept();
    return false;
}

void cVideoOffer::accept()
{
    if (!getVisible()) // the panel and its button have both felt the finger
        return;
    setVisible(false);

    // The video that was ready when the offer was made may be gone by now, so this asks again. The
    // offer stays hidden in either case.
    if (!advertising().isVideoAdAvailable(false))
    {
        (new cMessageBox("VIDEO AD", "VIDEO AD IS UNAVAILABLE \n PLEASE TRY AGAIN LATER", eMessageBoxType::Centered))
            ->show();
        return;
    }
    advertising().mRewardedVideoEvent.addHandler({this, &cVideoOffer::onRewardedVideoCompleted}, this);
    advertising().showVideoAd(false, mCoins);
}

// The coins are already in the user data and saved when this runs: cAdvertising::onVideoAdFinished
// does that before it raises the event. From here on the player is only told, and a listener of
// mPaidEvent that added the coins to the user data would pay them twice.
void cVideoOffer::onRewardedVideoCompleted(int coins)
{
    auto* box =
        new cMessageBox("CONGRATULATIONS", formatText("YOU RECEIVED \x01%d.", coins), eMessageBoxType::Centered);
    box->mFinishedEvent.addHandler({this, &cVideoOffer::onRewardedVideoDialogFinished}, this);
    box->show();
}

void cVideoOffer::onRewardedVideoDialogFinished(cMessageBox*)
{
    constexpr float VOLUME = 0.75f;

    playSound("sounds/missiondone.wav")->setVolume(VOLUME);
    mPaidEvent.raiseNow(mCoins);
}
