/*
 * Sets up missions by hand, plays a level and checks the counters and the pointers on the screen
 * as kills and visited places are reported. Kills go in through onKilled() and places through
 * decCounter(), so no fight or visit is needed. Counters hold what is still to be done, and a
 * mission at 0 gives up its marks.
 */
#include "engine/gui/widgets/cSprite.h"
#include "game/level/logic/cActorMission.h"
#include "tests/game/worlds/gameplay/RangeFixture.h"

namespace
{

class Missions : public RangeFixture
{
protected:
    /// The arrows and markers that are shown.
    std::vector<const cSprite*> pointers() const { return mGame->findWidgets<cSprite>(world().mView.getViewPort()); }
};

TEST_F(Missions, TwoHuntsForOneKindCountTogetherAndTheLongerTakesOverItsMarks)
{
    useMissions({mission(0, eMissionType::Kill, eZombieType::Armored, 1),
                 mission(1, eMissionType::Kill, eZombieType::Armored, 2),
                 mission(2, eMissionType::Kill, eZombieType::Any, 5)});
    play("firing_range");
    EXPECT_EQ(world().getKillMissionId(eZombieType::Basic), sMission::NONE) << "a hunt for any kind marks nobody";

    // Each kill counts for all three missions. The first completes mission 0, so mission 1 marks
    // the kind next; the second completes that one, and nobody marks it for the third. The open
    // hunt ends at 5 - 3 = 2.
    for (const int marking : {0, 1, sMission::NONE})
    {
        EXPECT_EQ(world().getKillMissionId(eZombieType::Armored), marking);
        world().onKilled(eZombieType::Armored);
    }
    EXPECT_EQ(userData().getMissionCounter(1), 0);
    EXPECT_EQ(userData().getMissionCounter(2), 2);
}

TEST_F(Missions, AllPlacesOfAMissionMustBeDoneInOneDay)
{
    useMissions({mission(0, eMissionType::Script, 0, 1)});
    for (int day = 0; day < 2; day++)
    {
        play("errand_plain");
        start();
        // The level's two places set the counter, not the 1 given above. One place done leaves 1,
        // and the next day starts at 2 again, so half an errand is not carried over.
        EXPECT_EQ(userData().getMissionCounter(0), 2);
        actor<cActorMission>(1)->decCounter();
        EXPECT_EQ(userData().getMissionCounter(0), 1);
    }
}

TEST_F(Missions, ASlowCarIsShownTheWayAndAFastOneOnlyWhatIsNear)
{
    useMissions({mission(0, eMissionType::Script, 0, 1)});
    play("errand_plain");
    mGame->wait(1.0f);
    mGame->snapshot("mission_arrows");
    ASSERT_EQ(pointers().size(), 2u);
    // Cosines of opposite sign have a negative product, as with angles 0 and 180 degrees: 1 * -1.
    // The product does not depend on which arrow comes first in the list.
    EXPECT_LT(std::cos(pointers()[0]->getRotation()) * std::cos(pointers()[1]->getRotation()), 0.0f) << "to both sides";

    drive(Gas);
    mGame->wait(4.5f);
    mGame->snapshot("mission_marker");
    // At speed the two arrows have given way to a single marker. The size is asserted because the
    // next line reads the first element.
    ASSERT_EQ(pointers().size(), 1u);
    const sGuiVec2 marker = pointers()[0]->getPosition();
    EXPECT_NEAR(marker.x, 0.0f, 1.0f) << "+X is to the left of who looks along +Z";

    actor<cActorMission>(1)->decCounter();
    mGame->frame();
    // Doing the place takes its marker away by the next frame, and no arrow to the other place may
    // step in while the car is fast.
    EXPECT_TRUE(pointers().empty());
}

} // namespace
