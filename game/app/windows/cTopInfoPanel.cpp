#include "game/app/windows/cTopInfoPanel.h"

#include "game/app/widgets/actions.h"
#include "game/app/widgets/layout.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr float UPDATE_INTERVAL = 0.1f, PUFF_TIME = 0.4f, SLIDE_TIME = 0.3f; // seconds
static constexpr float PUFF_SCALE = 2.0f;
static constexpr float BACK_HIDDEN_X = -130.0f;

static bool isActiveWithAncestors(const cWidget* widget)
{
    return !widget || (widget->getActive() && isActiveWithAncestors(widget->getParent()));
}

cTopInfoPanel::cTopInfoPanel(IPanelDock* dock)
    : cDockLayout(eDockLayout::FitWidth, DESIGN_SIZE, true), mShownCoins(userData().getCurrency())
{
    const float top = mSafeMax.y;
    addSprite(this, "images/top_infopanel.png", {.at = {480, top}, .anchor = ANCHOR_TOP})->setActive(true);

    cButton* back = addButton(this, "images/Button_112_back.png", NO_TEXT,
                              {.at = {0, top}, .anchor = ANCHOR_TOP_LEFT, .z = 2, .tag = Back},
                              {this, &cTopInfoPanel::onButtonPressed});
    back->mControllerButton = eGuiControllerButton::Back;
    back->setVisible(false);
    back->setActive(false);

    const cVehicleData* vehicle = gameData().getVehicleByID(userData().getCurrentVehicle());
    addLabel(this, vehicle ? vehicle->getName().c_str() : NO_TEXT, FONT_TEXT,
             {.at = {600, top - 16}, .z = 1, .tag = VehicleName});
    mCoinLabel = addLabel(this, formatText("%d", mShownCoins), FONT_TEXT,
                          {.at = {915, top - 32}, .anchor = ANCHOR_RIGHT, .z = 1});

    guiManager().mActionQueue.schedule({this, &cTopInfoPanel::update}, this, UPDATE_INTERVAL, false);
}

void cTopInfoPanel::setBackVisible(bool visible)
{
    cWidget* back = getChildByTag(Back);
    if (visible == isActiveWithAncestors(back))
        return;
    const sGuiVec2 hidden = {BACK_HIDDEN_X, mSafeMax.y}, shown = {0.0f, mSafeMax.y};
    back->setActive(visible);
    if (visible)
    {
        back->setVisible(true);
        back->setPosition(hidden);
    }
    back->runAction(moveTo(SLIDE_TIME, visible ? shown : hidden));
}

void cTopInfoPanel::onButtonPressed(cButton* button)
{
    mPressedID = int(button->getTag());
    mPressedEvent.raiseNow(this);
}

void cTopInfoPanel::update(float dt)
{
    const int coins = userData().getCurrency();
    if (coins == mShownCoins)
        return;

    // The old amount goes up in a puff.
    cLabel* puff = addLabel(this, formatText("%d", mShownCoins), FONT_TEXT,
                            {.at = mCoinLabel->getPosition() - sGuiVec2{centerOf(mCoinLabel).x, 0.0f}, .z = 2});
    puff->runAction(scaleTo(PUFF_TIME, PUFF_SCALE));
    puff->runAction(new cGuiSequence({fadeTo(PUFF_TIME, 0.0f), new cGuiRemove}));

    mShownCoins = coins;
    mCoinLabel->setText(formatText("%d", coins));
}
