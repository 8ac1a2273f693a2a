/*
 * Checks which things of a level are present on five days around a mission, and how the two
 * notions of a finished mission differ. The first test steps the user data through the days and
 * plays the level anew on each; the second puts isHeldBackByMissions() to the nodes directly.
 */
#include "game/worlds/levelRules.h"

#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNode_Actor.h"
#include "tests/support/GameFixture.h"

namespace
{

/// What stands in "changing_yard".
enum eThing
{
    Always = 1,
    Before,
    During,
    ExceptDuring,
    Since,
    Until,
    After,
    Goal,
    GoalButAlways,
    NoChance,
    Certain,
    Plain,
    Ammo,
    ZombieBefore,
    MissionNode = 20,
};

struct sOpenWorld : cGameWorldZoduzoruzi
{
    using cGameWorldZoduzoruzi::cGameWorldZoduzoruzi;
    using cGameWorldZoduzoruzi::mLevel;
};

using LevelRules = GameFixture;

TEST_F(LevelRules, WhatStandsInALevelFollowsItsMission)
{
    constexpr int MISSION = 1; // follows mission 0, which gives the first weapon

    // A column for each day: before the mission, during it, done but not paid, paid, after the story.
    const std::pair<eThing, std::string_view> TABLE[] = {
        {Always, "xxxxx"},        {Before, "x...."}, {During, ".xx.."}, {ExceptDuring, "x..xx"}, {Since, ".xxxx"},
        {Until, "xxx.."},         {After, "...xx"},  {Goal, ".xx.."},   {NoChance, "....."},     {Certain, "xxxxx"},
        {GoalButAlways, "xxxxx"}, {Plain, "xxxxx"},  {Ammo, ".xxxx"},   {ZombieBefore, "x...x"}, {MissionNode, ".xx.."},
    };
    const std::function<void()> DAYS[] = {
        [] { userData().forceActiveMission(0, 0); },
        [] {
            userData().forceActiveMission(0, MISSION);
            userData().setCurrentWeapon(userData().getCurrentVehicle(), 0);
        },
        [] { userData().setMissionCounter(MISSION, 0); },
        [] { userData().retireMission(MISSION); },
        [] { userData().setLastUnlockedMap(gameData().getNumMaps()); },
    };
    // Each day builds on the one before: the third only zeroes the counter of the mission that the
    // second made active, so DAYS and the columns must keep the same order. For Until, "xxx.."
    // means present on days 0 to 2 and gone once the mission is retired.
    for (size_t day = 0; day < std::size(DAYS); day++)
    {
        DAYS[day]();
        play("changing_yard");
        for (const auto& [thing, days] : TABLE)
            EXPECT_EQ(actor<cActor>(thing) != nullptr, days[day] == 'x') << "thing " << thing << " on day " << day;
    }
}

TEST_F(LevelRules, InTheCampAMissionIsFinishedBeforeItIsPaid)
{
    userData().forceActiveMission(0, 1);
    userData().setMissionCounter(1, 0);
    const cLevel& level = *play<sOpenWorld>("changing_yard").mLevel;

    std::vector<int> differing;
    for (const shared_ptr<cNode>& node : level.getNodes())
        if (const auto* thing = dynamic_cast<const cNode_Actor*>(node.get()))
            if (isHeldBackByMissions(*thing, eFinished::WhenDone) !=
                isHeldBackByMissions(*thing, eFinished::WhenRetired))
                differing.push_back(int(thing->getUID()));
    // With the counter at zero but the mission not yet retired, Until and After get different
    // answers from the two rules. The vector also fixes their order among the level's nodes.
    EXPECT_EQ(differing, (std::vector<int>{Until, After}));
}

} // namespace
