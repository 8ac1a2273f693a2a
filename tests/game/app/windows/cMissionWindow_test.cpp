/*
 * Runs the camp's mission list with made-up missions and checks the conversation in front of it:
 * thanks and rewards for what is done, then requests for what is new. comeBackWith() puts in the
 * five missions of chapter(), marks some as done by setting their counters to 0 and opens the
 * camp; listen() then confirms message after message and returns what was said. Restarts and a
 * second phone's game show what has really been stored.
 */
#include "game/app/windows/cMissionWindow.h"

#include "tests/game/app/windows/WindowsFixture.h"

namespace
{

constexpr int PICKUP = 1;

class MissionWindowTest : public WindowsFixture
{
protected:
    static sMission mission(int id, const std::string& request, sMission::sReward reward = {})
    {
        const std::string& speaker = gameData().getMap(0)->mMissions[0].preMessage.npc;
        return {.name = "job",
                .id = id,
                .info = "JOB " + std::to_string(id),
                .preMessage = {speaker, request, 3},
                .postMessage = {speaker, "THANKS FOR " + std::to_string(id)},
                .reward = reward};
    }
    // Missions 0 to 2 each bring another kind of reward. Number 4 has no request of its own, so
    // when 3 and 4 fill two slots together, only "TWO MORE" is said.
    static std::vector<sMission> chapter()
    {
        return {mission(0, "FIRST", {eRewardType::Coins, 500, "", ""}),
                mission(1, "SECOND", {eRewardType::Weapon, eWeaponID::Shotgun, "?", "A GUN"}),
                mission(2, "THIRD", {eRewardType::Vehicle, PICKUP, "?", "A CAR"}), mission(3, "TWO MORE"),
                mission(4, "")};
    }
    void comeBackWith(std::initializer_list<int> done)
    {
        useMissions(chapter());
        for (int id : done)
            userData().setMissionCounter(id, 0);
        openCamp();
    }

    static cMultiLabel* speech() { return find<cMultiLabel>(); }
    /// What is said until the list is alone again.
    std::string listen()
    {
        std::string said;
        // Ten messages are the limit, so a conversation that does not end fails the comparison
        // instead of hanging the test.
        for (int message = 0; message < 10 && speech(); message++)
        {
            said += read(speech());
            press("OK");
        }
        mGame->wait(SETTLE_TIME);
        return said;
    }
    static int countLists()
    {
        int count = 0;
        for (size_t i = 0; i < guiRoot()->getChildCount(); i++)
            count += dynamic_cast<cMissionWindow*>(guiRoot()->getChild(i)) != nullptr;
        return count;
    }
};

TEST_F(MissionWindowTest, ThanksAndRewardsComeBeforeNewMissions)
{
    comeBackWith({0, 2});
    EXPECT_TRUE(mGame->shows("MISSION COMPLETED"));
    mGame->tapButton("OK");
    mGame->wait(0.5f);
    EXPECT_EQ(userData().getCurrency(), 0); // still in the air
    EXPECT_TRUE(mGame->shows("REWARD: A CAR"));
    press("OK");
    EXPECT_TRUE(mGame->shows("NEW MISSION"));
    EXPECT_FALSE(mGame->shows("REWARD"));
    EXPECT_EQ(listen(), "TWO MORE|");

    EXPECT_EQ(countLists(), 1);
    // Freed slots take the next missions in order: 0 and 2 are done, so 3 goes into the first slot
    // and 4 into the third, while 1 keeps its place.
    EXPECT_EQ(read(find<cMissionWindow>()), "JOB 3|JOB 1|JOB 4|MISSION LIST|");
    restart();
    EXPECT_EQ(userData().getCurrency(), 500);
    EXPECT_EQ(userData().getCurrentVehicle(), PICKUP);
}

TEST_F(MissionWindowTest, AGameThatEndsBetweenTwoThanksPaysEachOnce)
{
    comeBackWith({0, 1});
    press("OK");
    mGame->wait(SETTLE_TIME);
    restart();
    // Only the missions are put back, not the counters, so what is still owed comes from the save:
    // mission 0 has been thanked for and is not paid again.
    map().mMissions = chapter();
    openCamp();
    EXPECT_EQ(listen(), "THANKS FOR 1|TWO MORE|");
    EXPECT_EQ(userData().getCurrency(), 500);
    EXPECT_EQ(userData().getCurrentWeapon(eVehicleID::Buggy), eWeaponID::Shotgun);
}

TEST_F(MissionWindowTest, CoinsInTheAirAreNotPaidIntoTheCloudsStory)
{
    playOnOtherPhone([](cUserData& game) {
        game.addCurrency(500); // there they have arrived
        game.setLastUnlockedMap(1);
    });
    userData().mCloud.startSync();
    mPhone.answer();
    comeBackWith({0});
    mGame->tapButton("OK");
    mGame->tapButton("OK");
    openMenu();
    mGame->wait(1.0f);
    // The cloud's story replaces this one and has its own 500 coins; if those still flying were
    // added to it, there would be 1000.
    EXPECT_EQ(userData().getCurrency(), 500);
    EXPECT_EQ(userData().getLastUnlockedMap(), 1);
}

TEST_F(MissionWindowTest, AMissionWithoutWordsIsPassedOver)
{
    map().mMissions = {mission(0, ""), mission(1, "SECOND")};
    openCamp();
    EXPECT_EQ(listen(), "SECOND|");

    goTo("test run");
    userData().restartActiveSlot();
    map().mMissions = {mission(0, "")};
    openCamp();
    EXPECT_EQ(countLists(), 1);
    EXPECT_EQ(read(find<cMissionWindow>()), "JOB 0|MISSION LIST|");
}

TEST_F(MissionWindowTest, ASlotHasItsRequestToldAgain)
{
    comeBackWith({0, 1});
    listen();
    // With 0 and 1 done, the slots hold 3, 4 and 2. Slot 1 has the silent mission 4, so it repeats
    // the request of mission 3.
    for (const auto& [slot, request] : {std::pair{2, "THIRD|"}, {1, "TWO MORE|"}}) // mission 4 goes with 3
    {
        press(button<cMissionWindow>(cMissionWindow::FirstSlot + slot));
        EXPECT_EQ(listen(), request);
    }
    EXPECT_FALSE(userData().isVehicleUnlocked(PICKUP));
}

TEST_F(MissionWindowTest, ATapOrOkFirstCompletesTheText)
{
    const std::string request = "THESE ARE SIXTY CHARACTERS, WHICH TAKE TWO SECONDS TO TYPE..";
    map().mMissions = {mission(0, request), mission(1, request)};
    openCamp();
    // 15 characters are half a second of typing at 30 a second, far from the full 60.
    EXPECT_NEAR(speech()->mVisibleChars, 15, 1);
    press(speech());
    EXPECT_GE(speech()->mVisibleChars, 60);
    press("OK");
    EXPECT_LT(speech()->mVisibleChars, 60);
    press("OK");
    EXPECT_GE(speech()->mVisibleChars, 60);
    press("OK");
    EXPECT_FALSE(speech());
}

TEST_F(MissionWindowTest, AControllerListensAndGoesOn)
{
    userData().nextDay();
    userData().nextDay();
    comeBackWith({0});
    // One A for the thanks and one for the new request; the third must then find the focus on GO.
    pad({PadA, PadA});
    EXPECT_FALSE(speech());
    EXPECT_EQ(userData().getCurrency(), 500);
    pad({PadA});
    EXPECT_FALSE(find<cMissionWindow>()) << "GO did not have the focus";
}

} // namespace
