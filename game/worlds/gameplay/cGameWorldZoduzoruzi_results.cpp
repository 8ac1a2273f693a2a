/*
 * Shows the results of a run and pays out the coin bonus. createBaseResults opens the screen, sets
 * aside half the collected coins in mPendingCoins and adds rows with empty, tagged labels.
 * refreshResults finds these by tag, fills them and moves the bonus over step by step, while
 * bankEarnings pays the rest at once. When nothing is pending any more, the bonus row turns into
 * the best combo.
 */
#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "game/app/cApplication.h"
#include "game/app/hud/cKillCombo.h"
#include "game/app/hud/cVideoOffer.h"
#include "game/app/hud/resultRows.h"
#include "game/app/widgets/animations.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

namespace
{
enum eResultsTag
{
    ResultsTag = 25,
    HintTag = 26, // beside the results, in the HUD
    KillsTag = 40,
    CoinsTag = 41,
    ComboTag = 42,
    BonusTag = 43,
    BonusCaptionTag = 44,
    // Slots are added to this tag, giving 45, 46 and so on, so it has to stay the highest.
    FirstMissionTag = 45,
};
}

static constexpr sGuiVec2 PANEL_SIZE = {555.0f, 575.0f};

static cLabel* findLabel(const shared_ptr<cWidget>& results, int tag)
{
    // Null when the screen is closed or the label was not made, as for an empty mission slot.
    return results ? dynamic_cast<cLabel*>(results->getChildByTag(tag)) : nullptr;
}

// --- the screen -----------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::resetResults()
{
    mHudRoot->removeChildByTag(ResultsTag);
    mHudRoot->removeChildByTag(HintTag);
    mResultsRoot.reset();
    mControlsRoot->setVisible(true);
    // A bonus not yet paid is dropped here, so bankEarnings has to come first if it is to count.
    mPendingCoins = 0;
}

cWidget* cGameWorldZoduzoruzi::openResults(const sGuiVec2& panelSize, float panelY)
{
    resetResults();
    mControlsRoot->setVisible(false);

    const sGuiVec2 middle = {DESIGN_CENTER.x, 0.5f * getSafeSize().y + 5.0f};
    mResultsRoot = addWidget(mHudRoot.get(), new cWidget, {.at = middle, .z = cWidget::ON_TOP, .tag = ResultsTag});
    // Shrinks the screen until its top fits, but does not enlarge it. With a safe height of 500,
    // the middle is at 255 and 245 remain above it; a panel 575 high at panelY 0 needs 287.5, so
    // the scale is about 0.85.
    mResultsRoot->setScale(std::min((getSafeSize().y - middle.y) / (panelY + 0.5f * panelSize.y), 1.0f));

    addPanel(mResultsRoot.get(), panelSize, {.at = {0.0f, panelY}});
    addSprite(mResultsRoot.get(), "images/results_header.png", {.at = {0.0f, RESULTS_HEADER_Y}, .z = RESULTS_GROUND_Z});
    createResultsTitle();
    return mResultsRoot.get();
}

void cGameWorldZoduzoruzi::createResultsTitle()
{
    addResultTitle(mResultsRoot.get(), formatText("DAY %d COMPLETE", mCurrentDay));
}

void cGameWorldZoduzoruzi::createBaseResults()
{
    if (mKillCounter == 0)
        achievements().achievementEventNonIncrement(eAchievementTypes::RunWithoutKill, 1);

    cWidget* results = openResults(PANEL_SIZE, 0.0f);
    // Must follow openResults, which sets the pending coins to 0. Halves are rounded down: 101
    // coins give 50.
    mPendingCoins = mCollectedCoins / 2;
    addCountedRows();
    addMissionBoxes();
    pressOnBack(addRunButton(results, "images/button_228.png", "BACK TO CAMP", {0, -230}, ToCampButton));

    addVideoOffer();
    addHint();
    // No time passes here; the call fills the empty labels as soon as they are made.
    refreshResults(0.0f);
    application().saveConfig();
}

void cGameWorldZoduzoruzi::addCountedRows()
{
    cWidget* results = mResultsRoot.get();
    tellResultRow(results, 0, RESULTS_ROW_Y[0], "ZOMBIES KILLED", NO_TEXT, COLOR_GREEN).value->setTag(KillsTag);
    tellResultRow(results, 1, RESULTS_ROW_Y[1], "COINS COLLECTED", NO_TEXT, COLOR_GOLD).value->setTag(CoinsTag);

    const sResultRow bonus = tellResultRow(results, 2, RESULTS_ROW_Y[2], "COIN BONUS", NO_TEXT, COLOR_GOLD);
    bonus.caption->setTag(BonusCaptionTag);
    bonus.value->setTag(BonusTag);
    // Lies on the same spot as the bonus value, at scale 0, until resultsChangeToMaxCombo pops it
    // up.
    addLabel(results, NO_TEXT, FONT_TEXT,
             {.at = bonus.value->getPosition(),
              .anchor = ANCHOR_RIGHT,
              .z = RESULTS_TEXT_Z,
              .tag = ComboTag,
              .scale = 0.0f,
              .color = COLOR_ORANGE});
}

void cGameWorldZoduzoruzi::addMissionBoxes()
{
    constexpr float EMPTY_OPACITY = 0.2f;
    constexpr float FIRST_Y = -8.0f, PITCH = MISSION_BOX_SIZE.y + 1.0f;

    if (!userData().isOnLastUnlockedMap())
        return;
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
    {
        const float y = FIRST_Y - PITCH * float(slot);
        // An empty slot keeps a faint box but gets no label, so refreshResults passes over it.
        const bool used = getActiveMission(slot);
        addTile(mResultsRoot.get(), "images/mission_box.png", MISSION_BOX_SIZE, slot,
                {.at = {0.0f, y}, .z = RESULTS_GROUND_Z, .opacity = used ? 1.0f : EMPTY_OPACITY});
        if (used)
            addLabel(mResultsRoot.get(), NO_TEXT, FONT_BILLBOARD,
                     {.at = {0.0f, y + 2.0f}, .z = RESULTS_TEXT_Z, .tag = FirstMissionTag + slot});
    }
}

void cGameWorldZoduzoruzi::addVideoOffer()
{
    // Half of the full earnings: 100 collected and 50 pending give 75. Paying the bonus moves
    // coins from one to the other, so the sum does not depend on how far that has come.
    const int coins = (mCollectedCoins + mPendingCoins) / 2;
    if (!cVideoOffer::isOpen(coins))
        return;
    addWidget(mResultsRoot.get(), new cVideoOffer(coins),
              {.at = {0.5f * PANEL_SIZE.x + 23.0f, 28.0f}, .anchor = ANCHOR_BOTTOM_LEFT})
        ->mPaidEvent.addHandler({this, &cGameWorldZoduzoruzi::onVideoPaid}, this);
}

void cGameWorldZoduzoruzi::onVideoPaid(int coins)
{
    mCollectedCoins += coins;
    updateCoins();
}

/// At the lower edge. On a low screen it shrinks together with the results, until they no longer meet.
void cGameWorldZoduzoruzi::addHint()
{
    constexpr sGuiVec2 SIZE = {PANEL_SIZE.x, 100.0f};
    constexpr float GAP = 5.0f;

    const float room = mResultsRoot->getPosition().y - mHudRoot->mSafeMin.y;
    // Half the results, the gap and the hint together need 392.5. With 325 of room the scale is
    // about 0.83, and both panels take it, so they just fit. This replaces the scale set by
    // openResults.
    const float scale = std::min(room / (0.5f * PANEL_SIZE.y + GAP + SIZE.y), 1.0f);
    mResultsRoot->setScale(scale);

    cWidget* panel = addPanel(mHudRoot.get(), SIZE,
                              {.at = {DESIGN_CENTER.x, mHudRoot->mSafeMin.y},
                               .anchor = ANCHOR_BOTTOM,
                               .z = RESULTS_GROUND_Z,
                               .tag = HintTag,
                               .scale = scale});
    addText(panel, formatText("%s", cGameData::getHintStr()), FONT_BILLBOARD, SIZE.x - 20.0f,
            {.at = centerOf(panel), .z = RESULTS_TEXT_Z});
}

// --- counting -------------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::refreshResults(float dt)
{
    if (!mResultsRoot)
        return;
    mCoinTransferDelay -= dt;
    // At most one step is paid in a call, however long the frame was.
    if (mCoinTransferDelay < 0.0f && mPendingCoins > 0)
        transferSomeBonus();

    const auto show = [this](int tag, const cLocalizedString& text) {
        if (cLabel* label = findLabel(mResultsRoot, tag))
            label->setTextIfChanged(text);
    };
    show(KillsTag, formatText("%d", mKillCounter));
    show(CoinsTag, coinText(mCollectedCoins));
    show(BonusTag, coinText(mPendingCoins));
    show(ComboTag, formatText("%d", mKillCombo->getMaxCombo()));

    if (cWidget* hint = mHudRoot->getChildByTag(HintTag))
        hint->setVisible(!isMessageShown()); // that takes the same place

    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (cLabel* label = findLabel(mResultsRoot, FirstMissionTag + slot); label && getActiveMission(slot))
            showObjective(label, *getActiveMission(slot));
}

/// A tenth at a time, so that a big bonus takes hardly longer than a small one.
void cGameWorldZoduzoruzi::transferSomeBonus()
{
    constexpr int SMALLEST_STEP = 2;
    constexpr float STEP_TIME = 0.02f; // seconds

    // 1000 pending coins give a step of 100, and 12 give 2 rather than 1. The outer min lets a
    // last single coin go without taking the bonus below zero.
    const int amount = std::min(std::max(mPendingCoins / 10, SMALLEST_STEP), mPendingCoins);
    mCoinTransferDelay = STEP_TIME;
    playSound(eSoundTypes::ResourcePickup);
    payBonus(amount);
}

void cGameWorldZoduzoruzi::payBonus(int amount)
{
    constexpr float COMBO_DELAY = 0.75f; // seconds

    // The coins move from pending to collected, and the same amount is credited to the user, so
    // the run's total stays the same.
    mPendingCoins -= amount;
    mCollectedCoins += amount;
    userData().addCurrency(amount);
    updateCoins();

    // Reached only by a payment that empties the bonus. A run with no bonus makes no payment, so
    // its row does not change to the combo.
    if (mPendingCoins == 0)
        mQueue.schedule({this, &cGameWorldZoduzoruzi::resultsChangeToMaxCombo}, this, COMBO_DELAY, true);
}

void cGameWorldZoduzoruzi::bankEarnings()
{
    // Pays what refreshResults has not yet moved, in one go, before keepRecord is called.
    if (mPendingCoins > 0)
        payBonus(mPendingCoins);
    keepRecord();
}

void cGameWorldZoduzoruzi::resultsChangeToMaxCombo(float elapsed)
{
    constexpr float FADE_TIME = 0.2f, POP_DELAY = 0.8f; // seconds

    // The screen may have been closed during the delay. The caption and the combo label are made
    // together with this one in addCountedRows, so they are not tested again.
    cLabel* bonus = findLabel(mResultsRoot, BonusTag);
    if (!bonus)
        return;
    FadeOutHier(bonus, 0.0f, FADE_TIME, true, true);

    cLabel* caption = findLabel(mResultsRoot, BonusCaptionTag);
    caption->setText("MAX COMBO");
    fadeIn(caption, 0.0f, FADE_TIME);
    // The delay is longer than the fade, so the bonus is gone before the combo appears in its
    // place.
    popUp(findLabel(mResultsRoot, ComboTag), POP_DELAY);
}
