/*
 * Plays particle effects in a world and compares pictures taken before, during and after them.
 * Effects are configured first and added to the world afterwards, then time runs in small equal
 * frames. The tests follow how an effect ends, what hides it, whether it survives the loss of the
 * graphics device, and whether scene nodes are left over, for which they compare node counts.
 */
#include "engine/world/cActorParticle.h"

#include "engine/world/cActorMesh.h"
#include "tests/support/EngineFixture.h"

namespace
{

class cActorParticleTest : public EngineFixture
{
protected:
    cActorParticle* addEffect(const char* file, std::initializer_list<std::pair<const char*, const char*>> others = {})
    {
        // File and properties are set before addActor, so the effect is created with them in
        // place; the world then keeps the actor.
        auto* actor = dynamic_cast<cActorParticle*>(cClassManager::create("cActorParticle"));
        actor->setEffectFilename(file);
        for (const auto& [name, text] : others)
            actor->getProperty(name)->fromString(actor, text);
        mWorld->addActor(actor);
        return actor;
    }

    void play(float seconds)
    {
        // 1/32 has an exact binary form, so the sum does not drift: 0.5 s is exactly 16 frames.
        // Other times are rounded up, as 0.6 s to 20 frames.
        for (float time = 0.0f; time < seconds; time += 1.0f / 32.0f)
            frame(1.0f / 32.0f);
    }
};

constexpr char BURST[] = "particles/demolution.pyro", ENDLESS[] = "particles/smoke.pyro";

} // namespace

TEST_F(cActorParticleTest, ABurstIsSeenAndThenGone)
{
    addCamera({0.0f, 3.0f, 30.0f}, {0.0f, 3.0f, 0.0f});
    frame();
    const sPicture empty = look();

    // A weak pointer does not keep the actor alive, so it turns null once the world has let go of
    // it.
    const weak_ptr<cActor> effect = addEffect(BURST, {{"RemoveOnFinish", "true"}, {"Position", "0 2 0"}});
    play(0.5f);
    const sPicture cloud = look();
    cloud.save("world_burst.png");
    EXPECT_FALSE(cloud == empty);
    EXPECT_TRUE(effect);

    play(5.0f);
    EXPECT_FALSE(effect);
    EXPECT_TRUE(look() == empty);
}

TEST_F(cActorParticleTest, SmokeRisesWhereItIsPutUntilItIsSwitchedOff)
{
    addCamera({0.0f, 3.0f, 20.0f}, {0.0f, 3.0f, 0.0f});
    auto* wall = add<cActorMesh>("cActorMesh", {{"RenderModelFilename", "models/crate.h3d"}, {"Scale", "6"}});
    frame();
    // The crate is 6 wide and stands between camera and smoke. The line of sight from x = 0, z =
    // 20 to the smoke at x = 5, z = 0 passes z = 8 at x = 3. With its centre at 3 the wall covers
    // that point; at -3 it ends at x = 0 and leaves the view open.
    const auto lookWithWall = [&](float x) {
        wall->setPosition({x, 3.0f, 8.0f});
        return look();
    };
    const sPicture open = lookWithWall(-3.0f), covered = lookWithWall(3.0f);
    cActorParticle* smoke = addEffect(ENDLESS, {{"Position", "5 2 0"}});

    // The second round lights the same smoke again and also loses the device in the middle, after
    // which the picture must come out the same.
    for (const bool isNewDevice : {false, true})
    {
        smoke->setEmitting(true);
        play(2.0f);
        const sPicture cloud = lookWithWall(-3.0f);
        cloud.save("world_smoke.png");
        if (isNewDevice)
        {
            cOffscreenEngine::loseDevice();
            EXPECT_TRUE(look() == cloud);
        }
        for (const float height : {0.5f, 1.0f, 2.0f})
            EXPECT_FALSE(
                lookAt(cloud, {5.0f, 2.0f + height, 0.0f}).isNear(lookAt(open, {5.0f, 2.0f + height, 0.0f}), 20));
        for (const vec3& beside : {vec3{5.0f, 1.0f, 0.0f}, vec3{2.0f, 3.0f, 0.0f}, vec3{8.0f, 3.0f, 0.0f}})
            EXPECT_TRUE(lookAt(cloud, beside).isNear(lookAt(open, beside)));
        // Smoke behind the wall must not show through, so the picture equals the one taken before
        // there was any.
        EXPECT_TRUE(lookWithWall(3.0f) == covered);

        smoke->setEmitting(false);
        play(0.6f);
        EXPECT_FALSE(lookWithWall(-3.0f) == open) << "what flies lives on";
        play(1.3f);
        EXPECT_TRUE(look() == open);
    }
}

TEST_F(cActorParticleTest, StaysUnlessToldOtherwiseAndBeginsAnewWhereALevelIsEdited)
{
    // Counted before any effect or camera is there, to compare with the end.
    const int nodes = h3dGetNodeCount();
    cActorParticle* plain = addEffect(BURST);
    play(5.0f);
    EXPECT_EQ(plain->getState(), eActorState::InWorld);
    plain->removeFromWorld();

    mWorld->mEditMode = true;
    cActorParticle* edited = addEffect(BURST, {{"RemoveOnFinish", "true"}});
    addCamera({0.0f, 3.0f, 30.0f}, {0.0f, 3.0f, 0.0f});
    edited->setPosition({2.0f, 3.0f, 0.0f});
    play(5.0f);
    // In edit mode the effect stays in spite of RemoveOnFinish, and after 5 s there is still
    // something to pick at its place.
    EXPECT_EQ(edited->getState(), eActorState::InWorld);
    EXPECT_TRUE(edited->hasH3dNode(pick({2.0f, 3.0f, 0.0f})->getHandle()));
    edited->removeFromWorld();
    // Removal is carried out by an update. The camera has a node of its own and has to go before
    // counting.
    mWorld->update(0.0f);
    mCamera.reset();
    EXPECT_EQ(h3dGetNodeCount(), nodes);
}

TEST_F(cActorParticleTest, ARunningEffectCanBeChanged)
{
    cActorParticle* effect = addEffect(ENDLESS, {{"EmitterScale", "2"}, {"PreWarmTime", "1"}});
    const int nodes = h3dGetNodeCount();
    EXPECT_NEAR(effect->getEmitterScale(), 2.0f, 1e-4f);
    effect->setEffectFilename("particles/enginesmoke.pyro");
    effect->setEmitterDirection({1.0f, 0.0f, 0.0f});
    // The new effect replaces the old one's nodes instead of adding to them, and the scale of 2
    // carries over.
    EXPECT_EQ(h3dGetNodeCount(), nodes);
    EXPECT_NEAR(effect->getEmitterScale(), 2.0f, 1e-4f);
    EXPECT_EQ(effect->getEmitterDirection(), (vec3{0.0f, 1.0f, 0.0f})) << "what it began with";
}
