#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/cGuiAction.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "game/data/records/sMission.h"

class cMessageBox;
namespace Zelk
{
class cAnimSprite;
class cButton;
class cLabel;
class cMultiLabel;
class cSprite;
} // namespace Zelk

/// The camp's list of the three missions, and the conversations about them. When it is shown, the people of the camp
/// first thank for every mission that is done and hand over its reward, and then give new ones while a slot is free. A
/// tap on a mission has its request told again.
class cMissionWindow : public Zelk::cDockLayout
{
public:
    enum eTag
    {
        // On the conversation's frame.
        Speech = 1,
        RewardLine = 2,
        RewardBox = 3,
        SpeakerName = 4,
        Portrait = 5,
        Header = 6,
        Ok = 14,

        FirstSlot = 7, // on the list

        // On a slot.
        SlotBox = 10,
        Objective = 11,
        TalkIcon = 12,
        DoneMark = 13,

        Dimmer = 15,
    };

    cMissionWindow();

    void show();

    /// Ends the conversation, unless there is more to say, and saves.
    void onMessageBoxFinished(cMessageBox* box);

    Zelk::cEvent<cMissionWindow*> mFinishedEvent; // the last message was closed, and the list is alone again
    bool mVehicleRewarded = false;                // by the conversation that has just finished
    bool mWeaponRewarded = false;                 // by the conversation that has just finished

private:
    void addSlot(int index);
    cWidget* getSlot(int index) const { return mMissionPanel->getChildByTag(FirstSlot + index); }
    void showList(); // as the save game has it, without a mark
    void showObjective(int index);
    void markSpokenSlot(int missionID, bool closing);

    bool nextMessage();               // false when there is none
    bool startMessage(int missionID); // false when nobody has anything to say of this mission
    void createFrameConversation();
    void showReward(const sMission& mission, bool won);
    void showSpeaker(const std::string& npcID);
    void updateConversation(float dt);
    bool completeTyping(); // false when the whole text was there already
    void closeMessage();
    void endConversation();

    void grantReward(const sMission& mission);
    void sendCoinsToCounter(int coins);

    void onButtonPressed(Zelk::cButton* button);
    bool customEventHandler(cWidget* widget, Zelk::sGuiEvent& event);

    cWidget* mMissionPanel = nullptr;

    cWidget* mConversationFrame = nullptr; // null between conversations; what follows lies on it
    Zelk::cLabel* mHeader = nullptr;
    Zelk::cLabel* mSpeakerName = nullptr;
    Zelk::cSprite* mPortrait = nullptr;
    Zelk::cMultiLabel* mSpeech = nullptr;
    Zelk::cAnimSprite* mRewardBox = nullptr;
    Zelk::cLabel* mRewardLine = nullptr;

    float mTypingTime = 0.0f; // seconds since the message began
    float mTypingDuration = 0.0f;
    int mMessageIndex = -1;              // the last slot that was searched for a mission that is done
    int mPendingReward = sMission::NONE; // the mission that the next OK pays
};

/// Gives the player coins when its turn comes, or sooner when the game is saved: their mission is retired already.
class cAddCoinAction : public Zelk::cGuiFiniteTimeAction
{
public:
    explicit cAddCoinAction(int coins);

    void update(float t) override { pay(); }

private:
    void pay();

    int mCoins;                   // still owed
    Zelk::cWeakPtrBase mLifetime; // owns the handler
};
