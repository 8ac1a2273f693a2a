#include "game/app/windows/cMissionWindow.h"

#include "engine/core/cLogger.h"
#include "engine/core/random.h"
#include "game/app/cApplication.h"
#include "game/app/widgets/animations.h"
#include "game/app/windows/conversation.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

static constexpr sGuiVec2 SLOT_SIZE = {575.0f, 70.0f};
static constexpr float SPOKEN_SLOT_SCALE = 1.01f;
static constexpr sGuiColor3f EMPTY_SLOT_SHADE = {0.45f, 0.45f, 0.45f};
static constexpr int PULSE_ACTION_TAG = 100;

static constexpr float FADE_TIME = 0.2f, PULSE_TIME = 0.3f; // seconds
static constexpr int VOICE_PERCENT = 40;                    // of the messages

static constexpr float COIN_FLIGHT_TIME = 0.6f;             // seconds
static constexpr sGuiVec2 COIN_COUNTER = {-220.0f, -20.0f}; // the camp's, from the top-right corner

/// Of the current map; null when it has no such mission.
static const sMission* findMission(int id)
{
    const cMapData* map = userData().getCurrentMapData();
    return map && id >= 0 ? map->getMissionByID(id) : nullptr;
}

cMissionWindow::cMissionWindow() : cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true)
{
    mMissionPanel = addPanel(this, {520, 250}, {.at = {600, mSafeMin.y + 115}});
    addHeader(mMissionPanel, "MISSION LIST", FONT_BILLBOARD);
    for (int index = 0; index < cUserData::MISSION_SLOTS; index++)
        addSlot(index);

    setEventHandler({this, &cMissionWindow::customEventHandler}, this);
    guiManager().mActionQueue.schedule({this, &cMissionWindow::updateConversation}, this, 0.0f, false);
}

void cMissionWindow::show()
{
    guiRoot()->addChild(this, eLayer::Popup);
    if (!nextMessage())
        showList(); // there may be new missions all the same
    FadeInHier(this, 0.0f, FADE_TIME, true);
}

void cMissionWindow::onMessageBoxFinished(cMessageBox* box)
{
    if (nextMessage())
        return;
    endConversation();
    application().saveConfig();
}

// --- the list -------------------------------------------------------------------------------------------------------

void cMissionWindow::addSlot(int index)
{
    const sGuiVec2 top = mMissionPanel->getContentSize() * ANCHOR_TOP;
    cButton* slot = addButton(mMissionPanel, nullptr,
                              {.at = top - sGuiVec2{0, 60 + SLOT_SIZE.y * float(index)}, .tag = FirstSlot + index},
                              {this, &cMissionWindow::onButtonPressed});
    slot->setContentSize(SLOT_SIZE);

    const sGuiVec2 middle = centerOf(slot);
    addTile(slot, "images/mission_box.png", {485, 70}, index, {.at = middle, .tag = SlotBox});
    addLabel(slot, NO_TEXT, FONT_BILLBOARD, {.at = middle, .tag = Objective});
    addSprite(slot, "images/mission_talk.png", {.at = {475, middle.y + 3}, .anchor = ANCHOR_LEFT, .tag = TalkIcon})
        ->setVisible(false);
    addSprite(slot, "images/mission_done.png", {.at = middle, .tag = DoneMark});
    showObjective(index);
}

void cMissionWindow::showList()
{
    for (int index = 0; index < cUserData::MISSION_SLOTS; index++)
    {
        showObjective(index);
        getSlot(index)->getChildByTag(SlotBox)->setScale(1.0f);
        getSlot(index)->getChildByTag(TalkIcon)->setVisible(false);
    }
}

/// A free slot keeps its last mission, struck out. One that has had none is dark, or it would look like a button.
void cMissionWindow::showObjective(int index)
{
    const int activeID = userData().getActiveMissionID(index);
    const int remaining = activeID >= 0 ? userData().getMissionCounter(activeID) : 0;

    auto* objective = static_cast<cLabel*>(getSlot(index)->getChildByTag(Objective));
    const sMission* mission = findMission(activeID >= 0 ? activeID : userData().getLastActiveMissionID(index));
    if (mission)
        objective->setLocalizedText(mission->getInfo(remaining).c_str());
    getSlot(index)->getChildByTag(SlotBox)->setColor(mission ? sGuiColor3f() : EMPTY_SLOT_SHADE);

    cWidget* stroke = getSlot(index)->getChildByTag(DoneMark);
    stroke->setVisible(remaining == 0);
    stroke->setScaleX(objective->getContentSize().x / stroke->getContentSize().x);
}

void cMissionWindow::markSpokenSlot(int missionID, bool closing)
{
    showList();
    const int index = userData().findSlot(missionID);
    if (index == cUserData::NO_SLOT)
        return;
    cWidget* slot = getSlot(index);
    slot->getChildByTag(SlotBox)->setScale(SPOKEN_SLOT_SCALE);

    auto* icon = static_cast<cSprite*>(slot->getChildByTag(TalkIcon));
    if (!slot->getActive())
        icon->setImage(closing ? "images/tick.png" : "images/mission_talk.png");
    icon->setVisible(true);
    icon->stopActionByTag(PULSE_ACTION_TAG);
    icon->setScale(1.0f);
    icon->runAction(new cGuiRepeatForever(new cGuiSequence({scaleTo(PULSE_TIME, 1.05f), scaleTo(PULSE_TIME, 0.95f)})))
        ->mTag = PULSE_ACTION_TAG;
}

// --- the conversation -----------------------------------------------------------------------------------------------

/// First the thanks for what is done, then the requests.
bool cMissionWindow::nextMessage()
{
    mPendingReward = sMission::NONE;
    while (++mMessageIndex < cUserData::MISSION_SLOTS)
    {
        const int id = userData().getActiveMissionID(mMessageIndex);
        if (userData().isMissionActiveWithZeroCounter(id) && startMessage(id))
        {
            mPendingReward = id;
            return true;
        }
    }

    for (int slot; (slot = userData().findNewMission()) != cUserData::NO_SLOT;)
        if (startMessage(userData().getActiveMissionID(slot)))
            return true;
    return false;
}

bool cMissionWindow::startMessage(int missionID)
{
    const sMission* mission = findMission(missionID);
    if (!mission)
        return false;
    const bool done = userData().isMissionActiveWithZeroCounter(missionID);
    const sMission::sMessage& message = done ? mission->postMessage : mission->preMessage;
    if (!done && message.text.empty()) // it goes with another mission, whose words cover both
        return false;

    markSpokenSlot(missionID, done);
    if (!mConversationFrame)
        createFrameConversation();
    mHeader->setText(done ? "MISSION COMPLETED" : "NEW MISSION");
    showReward(*mission, done);
    showSpeaker(message.npc);

    mSpeech->setText(message.text.c_str());
    mSpeech->mVisibleChars = 0;
    mTypingTime = 0.0f;
    mTypingDuration = float(mSpeech->getLaidOutLength()) / TYPING_SPEED;
    return true;
}

void cMissionWindow::createFrameConversation()
{
    addDimmer(this, 0.5f, -1)->setTag(Dimmer);
    cWidget* frame = mConversationFrame = addPanel(this, {640, 300}, {.at = {600, 475}});
    frame->setEventHandler({this, &cMissionWindow::customEventHandler}, this); // it lies over the slots

    mHeader = addHeader(frame, NO_TEXT, FONT_TEXT);
    mHeader->setTag(Header);
    mSpeakerName = addLabel(frame, NO_TEXT, FONT_TEXT, {.at = {78, 110}, .tag = SpeakerName});
    mPortrait = addPortrait(frame, MECHANIC_PORTRAIT, Portrait);
    mSpeech = addSpeech(frame, NO_TEXT, Speech);
    mRewardBox = addTile(frame, "images/mission_box_small.png", {380, 55}, 0,
                         {.at = {157, 60}, .anchor = ANCHOR_LEFT, .tag = RewardBox});
    mRewardLine = addLabel(frame, NO_TEXT, FONT_TEXT, {.at = {170, 60}, .anchor = ANCHOR_LEFT, .tag = RewardLine});
    addButton(frame, "images/Button_112.png", "OK", {.at = CONVERSATION_OK_POSITION, .tag = Ok},
              {this, &cMissionWindow::onButtonPressed});
}

void cMissionWindow::showReward(const sMission& mission, bool won)
{
    const sMission::sReward& reward = mission.reward;
    const std::string& name = won ? reward.postName : reward.preName;
    const bool coins = reward.type == eRewardType::Coins;

    mRewardBox->setTileIndexInt(std::max(userData().findSlot(mission.id), 0)); // has its slot's colour
    mRewardLine->setText(coins ? formatText("REWARD: \x01%d", reward.value) : formatText("REWARD: %s", name.c_str()));
    mRewardBox->setVisible(coins || !name.empty());
    mRewardLine->setVisible(mRewardBox->getVisible());
}

void cMissionWindow::showSpeaker(const std::string& npcID)
{
    const sNpc* speaker = gameData().getNpcByID(npcID.c_str());
    if (!speaker)
        return;
    mSpeakerName->setText(speaker->name.c_str());
    mPortrait->setImage(speaker->image.c_str());
    if (randomPercent(VOICE_PERCENT))
        playSound(speaker->male ? eSoundTypes::MaleVoice : eSoundTypes::FemaleVoice);
}

void cMissionWindow::updateConversation(float dt)
{
    if (!mConversationFrame)
        return;
    mTypingTime += dt;
    mSpeech->mVisibleChars = int(mTypingTime * TYPING_SPEED);
}

bool cMissionWindow::completeTyping()
{
    if (mTypingTime >= mTypingDuration)
        return false;
    mTypingTime = mTypingDuration + 1.0f;
    return true;
}

void cMissionWindow::closeMessage()
{
    if (const sMission* mission = findMission(mPendingReward))
    {
        grantReward(*mission);
        userData().retireMission(mission->id); // at once: a save before the last message must not have it paid again
    }
    if (!nextMessage())
        endConversation();
}

void cMissionWindow::endConversation()
{
    showList();
    if (cWidget* frame = std::exchange(mConversationFrame, nullptr))
    {
        FadeOutHier(frame, 0.0f, FADE_TIME, true, true);
        removeChildByTag(Dimmer);
    }
    mFinishedEvent.raiseNow(this);
    mVehicleRewarded = mWeaponRewarded = false;
}

// --- rewards --------------------------------------------------------------------------------------------------------

void cMissionWindow::grantReward(const sMission& mission)
{
    const sMission::sReward& reward = mission.reward;
    switch (reward.type)
    {
    case eRewardType::None: break;
    case eRewardType::Coins: sendCoinsToCounter(reward.value); break;
    case eRewardType::Vehicle:
        userData().unlockVehicle(reward.value);
        userData().setCurrentVehicle(reward.value);
        mVehicleRewarded = true;
        break;
    case eRewardType::Weapon:
        userData().unlockWeapon(reward.value);
        userData().setCurrentWeapon(userData().getCurrentVehicle(), reward.value);
        mWeaponRewarded = true;
        break;
    default: cLogger::logInternal(eLogSeverity::CodeError, "Not supported reward type");
    }
}

/// On a layer of their own, so that they arrive even when the window is gone by then.
void cMissionWindow::sendCoinsToCounter(int coins)
{
    auto* layer = guiRoot()->addChild(new cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true), eLayer::Popup);
    layer->runAction(new cGuiSequence({new cGuiDelay(COIN_FLIGHT_TIME), new cAddCoinAction(coins), new cGuiRemove}));
    if (!mConversationFrame)
        return;

    const sGuiVec2 start =
        layer->convertToNodeSpace(mConversationFrame->convertToWorldSpace(mRewardLine->getPosition()));
    cLabel* label =
        addLabel(layer, coinText(coins), FONT_TEXT, {.at = start + sGuiVec2{100, 0}, .anchor = ANCHOR_TOP_LEFT});
    label->runAction(new cGuiEaseInOut(moveTo(COIN_FLIGHT_TIME, layer->mSafeMax + COIN_COUNTER), 2.0f));
    label->runAction(after(COIN_FLIGHT_TIME - FADE_TIME, fadeTo(FADE_TIME, 0.0f)));
}

// --- input ----------------------------------------------------------------------------------------------------------

void cMissionWindow::onButtonPressed(cButton* button)
{
    if (button->getTag() == Ok)
    {
        if (!completeTyping())
            closeMessage();
    }
    else if (const sMission* mission = findMission(userData().getActiveMissionID(int(button->getTag()) - FirstSlot)))
    {
        startMessage(mission->preMessage.text.empty() ? mission->preMessage.mainMissionID : mission->id);
    }
}

bool cMissionWindow::customEventHandler(cWidget* widget, sGuiEvent& event)
{
    if (!mConversationFrame)
        return false;
    if (event.kind == eGuiEvent::TouchBegan)
        completeTyping();
    return true;
}

cAddCoinAction::cAddCoinAction(int coins) : mCoins(coins)
{
    application().mBeforeSaveEvent.addHandler({this, &cAddCoinAction::pay}, &mLifetime);
}

void cAddCoinAction::pay()
{
    userData().addCurrency(unsigned(std::exchange(mCoins, 0)));
}
