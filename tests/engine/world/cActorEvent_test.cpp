/*
 * Checks how actor events call the actions linked to them, using bells that add the text they get
 * to one shared string and then raise their own event. A link on a bell's "Rung" sets off "ring"
 * at its target, whose own links carry on from there, so the order of letters shows the order of
 * calls. The tests link bells by UID, raise the first one's event and compare the string.
 */
#include "engine/world/cActorEvent.h"

#include "tests/support/EngineFixture.h"

namespace
{

/// Writes down what it is told, and tells others.
class cBell : public cActor
{
    CLASS_DECL2(cBell, "cActor")

public:
    void ring(eActorEventParamType::Enum type, const void* parameter)
    {
        // Written down before the bell raises its own event, so whatever that sets off is heard
        // after its cause.
        sHeard += type == eActorEventParamType::Text ? static_cast<const char*>(parameter) : "?";
        mRung.raise(mWorld);
    }

    cActorEvent mRung;
    static inline std::string sHeard; // by all bells
};

void cBell::registerClass()
{
    cClassInfo& info = addClass();
    info.event("Rung", &cBell::mRung);
    info.action("ring", &cBell::ring);
}

class cActorEventTest : public EngineFixture
{
protected:
    static void SetUpTestSuite() { cBell::registerClass(); }

    /// As a level's script does it: by names and ids.
    static void link(cActor* from, int target, const char* text, float delay = 0.0f, bool once = false)
    {
        // Looked up at the sender though the target performs it, which fits because both are
        // bells.
        const auto* ring = dynamic_cast<cPropertyActorAction*>(from->getProperty("ring"));
        dynamic_cast<cPropertyActorEvent*>(from->getProperty("Rung"))
            ->set(from, sActorLink{cActorRef(target), ring, text, delay, once});
    }

    std::string ringFirst()
    {
        cBell::sHeard.clear();
        mFirst->mRung.raise(mWorld.get());
        return cBell::sHeard;
    }

    cBell* mFirst = add<cBell>("cBell", {{"UID", "1"}});
    cBell* mSecond = add<cBell>("cBell", {{"UID", "2"}});
};

} // namespace

TEST_F(cActorEventTest, CallsItsLinksAndDropsThoseThatWorkOnce)
{
    // The list starts as [a, b, c, nobody]. When a goes, nobody moves to the front, finds no actor
    // 99 and goes too; then c moves to the front and b follows, hence "acb".
    link(mFirst, 2, "a", 0.0f, true);
    link(mFirst, 2, "b");
    link(mFirst, 2, "c");
    link(mFirst, 99, "nobody", 0.0f, true);
    EXPECT_EQ(ringFirst(), "acb") << "the last takes the place of one that goes";
    EXPECT_EQ(ringFirst(), "cb");
    EXPECT_EQ(mFirst->mRung.mLinks.size(), 2u);

    mFirst->mRung.add(sActorLink{.target = cActorRef(2)});
    mSecond->mRung.addLinks(mFirst->mRung);
    EXPECT_EQ(mSecond->mRung.mLinks.size(), 2u) << "without an action there is no link";
}

TEST_F(cActorEventTest, DelayedActionsComeInTimeAndNotAfterTheirActorHasLeft)
{
    add<cBell>("cBell", {{"UID", "3"}});
    link(mFirst, 2, "late", 0.45f, true);
    link(mFirst, 3, "never", 0.45f, true);
    EXPECT_EQ(ringFirst(), "");
    mWorld->getActorByUID(3)->removeFromWorld();
    // Four updates make 0.4 s, just short of the delay of 0.45 s.
    for (int i = 0; i < 4; i++)
        mWorld->update(0.1f);
    EXPECT_EQ(cBell::sHeard, "");
    for (int i = 0; i < 20; i++)
        mWorld->update(0.1f);
    EXPECT_EQ(cBell::sHeard, "late");
}

TEST_F(cActorEventTest, ActionsMayRaiseTheSameEventAgain)
{
    // A link that works once must leave the list before its action runs, or a would call itself
    // again. With a gone, d moves ahead of b; the nested raise calls d, the next one b, and the
    // second bell answers with c.
    link(mFirst, 1, "a", 0.0f, true);
    link(mFirst, 2, "b", 0.0f, true);
    link(mSecond, 1, "c", 0.0f, true);
    link(mFirst, 1, "d", 0.0f, true);
    EXPECT_EQ(ringFirst(), "adbc");
    EXPECT_TRUE(mFirst->mRung.mLinks.empty());
}

TEST_F(cActorEventTest, CirclesOfLinksEnd)
{
    link(mFirst, 2, "a");
    link(mFirst, 2, "b");
    link(mSecond, 1, "c");
    // Two links lead to the second bell, so the calls could double with each turn of the circle; a
    // limit on depth alone would not keep the string short.
    EXPECT_LT(ringFirst().size(), 200u) << "nor are all ways through the circle tried";
    EXPECT_EQ(mLog.take(), "Actors are linked in an endless circle\n");

    mSecond->mRung.mLinks.clear();
    EXPECT_EQ(ringFirst(), "ab");
}

TEST_F(cActorEventTest, ReferencesFindWhoeverHasTheIdNow)
{
    cActorRef reference(2);
    // Without a world nothing can be looked up. After the first success the actor is remembered,
    // so the same call then finds it.
    EXPECT_EQ(reference.get(nullptr), nullptr);
    EXPECT_EQ(reference.get(mWorld.get()), mSecond);
    EXPECT_EQ(reference.get(nullptr), mSecond);

    shared_ptr<cActor> held = mSecond;
    mSecond->removeFromWorld();
    mWorld->update(0.0f);
    auto* successor = add<cBell>("cBell", {{"UID", "2"}});
    EXPECT_EQ(reference.get(mWorld.get()), held.get()) << "somebody keeps it, so it may come back";
    held.reset();
    EXPECT_EQ(reference.get(mWorld.get()), successor);
    EXPECT_EQ(cActorRef().get(mWorld.get()), nullptr);
}
