/*
 * Checks how a world takes in, updates, releases and destroys actors, and how it divides time
 * between actors, physics and its queue. Guests write "+", "." and "-" with their letter into a
 * shared journal when created, updated and destroyed, so one string shows the exact order of
 * events. A released actor stays in the world until the next update, which destroys it first, and
 * until then it can be revived. Other tests replace the fixture's world with one that counts
 * physics steps or keeps its own list of houses.
 */
#include "engine/world/cGameWorld.h"

#include "engine/world/cActorMesh.h"
#include "tests/support/EngineFixture.h"

#include <algorithm>
#include <set>

namespace
{

/// Writes down what happens to it.
class cGuest : public cActor
{
public:
    explicit cGuest(char name) : mName(name) {}

    void create(cGameWorld* world) override
    {
        cActor::create(world);
        note('+');
    }
    void destroy() override { note('-'); }
    // Notes the update before calling mOnUpdate, so what the callback causes stands after it, as
    // in ".b+d".
    void update(float dt) override
    {
        note('.');
        if (mOnUpdate)
            mOnUpdate();
        mTime += dt;
    }
    void note(char what) { sJournal += {what, mName}; }

    std::function<void()> mOnUpdate;
    float mTime = 0.0f;
    static inline std::string sJournal;

private:
    char mName;
};

std::string takeJournal()
{
    // Leaves the journal empty, so each call returns just what happened since the last one.
    return std::exchange(cGuest::sJournal, {});
}

/// Counts the steps of its physics.
struct cCountingWorld : cGameWorld
{
    cCountingWorld() : cGameWorld(false, false, true) {}
    // Takes the place of the real physics step, so just the number and length of the steps matter.
    void physicsUpdate(float dt) override
    {
        steps++;
        time += dt;
    }
    int steps = 0;
    float time = 0.0f;
};

class cGameWorldTest : public EngineFixture
{
protected:
    cGuest* addGuest(char name)
    {
        auto* guest = new cGuest(name);
        mWorld->addActor(guest);
        return guest;
    }

    void TearDown() override
    {
        // Guests may still write while the fixture shuts down. The journal is static and is
        // emptied afterwards, or the next test would begin with those notes.
        EngineFixture::TearDown();
        takeJournal();
    }
};

} // namespace

TEST_F(cGameWorldTest, ReleasedActorsStayUntilTheNextUpdate)
{
    cGuest* a = addGuest('a');
    // Held here, because b is used again after the world has destroyed it.
    const shared_ptr<cGuest> b = addGuest('b');
    addGuest('c');
    a->mOnUpdate = [&] { b->removeFromWorld(); };
    b->setUID(5);
    b->mOnUpdate = [&] { addGuest('d'); };
    mWorld->update(0.1f);
    // b is released during a's update but still gets its own turn. d arrives in the middle of the
    // round and waits for the next one.
    EXPECT_EQ(takeJournal(), "+a+b+c.a.b+d.c");
    EXPECT_EQ(mWorld->getActorByUID(5), b.get());
    EXPECT_EQ(b->getState(), eActorState::Released);

    // Without this b would add another guest if it were updated again.
    a->mOnUpdate = b->mOnUpdate = nullptr;
    mWorld->update(0.1f);
    EXPECT_EQ(takeJournal(), "-b.a.c.d");
    EXPECT_EQ(mWorld->getActorByUID(5), nullptr);
    EXPECT_EQ(b->getWorld(), nullptr);

    mWorld->addActor(b.get());
    b->removeFromWorld();
    // Revived before an update could destroy it, so there is no "-b"; b is now the last in the
    // list.
    mWorld->reviveActor(b.get());
    mWorld->update(0.1f);
    EXPECT_EQ(takeJournal(), "+b.a.c.d.b");
}

TEST_F(cGameWorldTest, RefusesWhatCannotBe)
{
    const shared_ptr<cGuest> a = addGuest('a');
    mWorld->addActor(a.get());
    EXPECT_EQ(mLog.take(), "Invalid actor state in addActor\n");
    EXPECT_EQ(mWorld->mActors.size(), 1u);

    // The actor is in the world and not waiting to be destroyed, which fails both checks, hence
    // two messages.
    mWorld->reviveActor(a.get());
    EXPECT_EQ(mLog.take(), "Invalid actor state in reviveActor\ncouldn't find object in destroying actor list\n");

    // Null is ignored, and so is the second release of an actor already waiting; "-a" comes once.
    // After destruction a release is reported.
    mWorld->releaseActor(nullptr);
    mWorld->releaseActor(a.get());
    mWorld->releaseActor(a.get());
    mWorld->update(0.1f);
    EXPECT_EQ(takeJournal(), "+a-a");
    mWorld->releaseActor(a.get());
    EXPECT_EQ(mLog.take(), "Invalid state\n");
}

TEST_F(cGameWorldTest, PhysicsKeepsUpInFixedSteps)
{
    // A step is 0.01 s and may come a little early, with the time borrowed from later frames. In
    // the third case the first frame steps and leaves -0.0005, the second steps at 0.009 and
    // leaves -0.001, and the third only brings that to -0.0005. A frame of 0.25 s would need 25
    // steps but gets 10; the rest is dropped, or the frame after it would step again.
    const struct
    {
        std::vector<float> frames;
        int steps;
    } cases[] = {
        {{0.035f}, 3},
        {{0.0095f}, 1}, // early, as each frame usually has one
        {{0.0095f, 0.0095f, 0.0005f}, 2},
        {{0.007f}, 0},
        {{0.007f, 0.0055f}, 1},
        {{0.25f, 0.001f}, 10}, // a hitch is cut short
    };
    for (const auto& test : cases)
    {
        // A new world for each case, so no leftover time carries over.
        const shared_ptr<cCountingWorld> world = new cCountingWorld;
        mWorld = world;
        for (const float dt : test.frames)
            frame(dt);
        EXPECT_EQ(world->steps, test.steps) << test.frames[0];
        EXPECT_NEAR(world->time, 0.01f * float(test.steps), 1e-6f);
    }
}

TEST_F(cGameWorldTest, SlowMotionSlowsActorsAndPhysicsButNotTheQueue)
{
    const shared_ptr<cCountingWorld> world = new cCountingWorld;
    mWorld = world;
    const shared_ptr<cGuest> a = addGuest('a');
    world->mTimeScale = 0.5f;
    struct sClock : cWeakPtrBase
    {
        void tick(float dt) { time += dt; }
        float time = 0.0f;
    } clock;
    // Runs in each frame with the unscaled time: ten frames of 0.02 s add up to 0.2 s, while actor
    // and physics get half of that.
    world->mQueue.schedule({&clock, &sClock::tick}, &clock, 0.0f, false);
    for (int i = 0; i < 10; i++)
        frame(0.02f);
    EXPECT_NEAR(a->mTime, 0.1f, 1e-5f);
    EXPECT_NEAR(world->time, 0.1f, 0.006f);
    EXPECT_NEAR(clock.time, 0.2f, 1e-5f);
}

TEST_F(cGameWorldTest, TheLastOfAnActorMayReleaseOthers)
{
    struct cNest : cActor
    {
        // Runs while the world is destroying the nest, as the world holds the last reference, so
        // the list of released actors grows while it is being worked through. The bird is still
        // updated once and goes in the second update.
        ~cNest() override { bird->removeFromWorld(); }
        shared_ptr<cActor> bird;
    };
    auto* nest = new cNest;
    const shared_ptr<cGuest> bird = addGuest('b');
    nest->bird = bird.get();
    mWorld->addActor(nest);
    nest->removeFromWorld();
    mWorld->update(0.1f);
    mWorld->update(0.1f);
    EXPECT_EQ(takeJournal(), "+b.b-b");
}

TEST_F(cGameWorldTest, ActorsMayLeaveAsSoonAsTheyCome)
{
    struct cPasserby : cActor
    {
        void create(cGameWorld* world) override
        {
            cActor::create(world);
            // Called from within addActor, before the actor has fully arrived. The world reports
            // it but must still let the actor go at the next update.
            removeFromWorld();
        }
    };
    mWorld->addActor(new cPasserby);
    EXPECT_EQ(mLog.take(), "Invalid state\n");
    mWorld->update(0.1f);
    EXPECT_TRUE(mWorld->mActors.empty());
}

// --- crowds ---------------------------------------------------------------------------------------------------------

namespace
{

/// A world that knows its houses.
struct cTown : cGameWorld
{
    cTown() : cGameWorld(false, false, true) {}
    // Must happen here and not in the base destructor: by then the object is no longer a cTown,
    // the casts in cHouse would throw, and the set of houses would be gone.
    ~cTown() override { destroyActors(); }

    std::set<cActor*> houses;
};

/// Tells its town when it comes and goes.
struct cHouse : cActorMesh
{
    explicit cHouse(const vec3& place)
    {
        setRenderModelFilename("models/crate.h3d");
        setPhysicsFilename("models/crate.xml");
        setPosition(place);
    }
    void create(cGameWorld* world) override
    {
        // The base comes first because it sets mWorld, which the next line needs. In destroy() the
        // order is reversed, so the town is told while the house still belongs to it.
        cActorMesh::create(world);
        dynamic_cast<cTown&>(*mWorld).houses.insert(this);
    }
    void destroy() override
    {
        dynamic_cast<cTown&>(*mWorld).houses.erase(this);
        cActorMesh::destroy();
    }
};

} // namespace

TEST_F(cGameWorldTest, CrowdsComeAndGoWhileThePhysicsRuns)
{
    auto* town = new cTown;
    mWorld = town;
    std::vector<shared_ptr<cHouse>> houses;
    for (int i = 0; i < 500; i++)
    {
        // A grid of 25 by 20 houses, two units apart.
        houses.push_back(new cHouse({float(i % 25 * 2), 0.0f, float(i / 25 * 2)}));
        mWorld->addActor(houses.back().get());
    }

    for (int round = 0; round < 1000; round++)
    {
        // Each round visits 50 houses, so a given house has its turn every ten rounds.
        for (size_t i = size_t(round % 10); i < houses.size(); i += 10)
        {
            cHouse* house = houses[i].get();
            switch (house->getState())
            {
            case eActorState::Removed: mWorld->addActor(house); break;
            case eActorState::Released: mWorld->reviveActor(house); break;
            default:
                // Awake bodies are the ones the physics is working on when they are taken away.
                house->wakeUpBone();
                house->removeFromWorld();
                if (i % 3 == 0)
                    mWorld->reviveActor(house);
            }
        }
        frame();
    }
    const auto isThere = [](const auto& house) { return house->getState() != eActorState::Removed; };
    // Three records have to agree: the states of the houses, the town's own set and the world's
    // list. Of the 500 houses, the 167 whose index divides by 3 are revived as soon as they are
    // released, so well over 100 must remain.
    EXPECT_EQ(std::ranges::count_if(houses, isThere), std::ptrdiff_t(town->houses.size()));
    EXPECT_EQ(mWorld->mActors.size(), town->houses.size());
    EXPECT_GT(town->houses.size(), 100u);

    // Destroys the town and with it the pointer above; the vector keeps the houses themselves
    // alive.
    mWorld.reset();
    EXPECT_TRUE(std::ranges::none_of(houses, isThere));
    houses[0]->removeFromWorld(); // has no world any more
}

TEST_F(cGameWorldTest, WhatAnActorLeavesBehindEndsWithTheWorldToo)
{
    struct cCrumbling : cActor
    {
        // Adds an actor while the world is being emptied, so destroyActors must go on until
        // nothing is left instead of walking the list once.
        void destroy() override { getWorld()->addActor(new cGuest('d')); }
    };
    mWorld->addActor(new cCrumbling);
    mWorld->destroyActors();
    EXPECT_EQ(takeJournal(), "+d-d");
}
