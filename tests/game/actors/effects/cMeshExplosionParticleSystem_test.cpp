/*
 * Sets off mesh explosions in the yard and checks that they are seen, burn out and return their
 * scene nodes, then reads their looks from a file. The first test goes through the actor, the
 * second drives the particle system by hand, and the third covers the reader alone.
 */
#include "game/actors/effects/cMeshExplosionParticleSystem.h"

#include "game/actors/effects/cActorMeshExplosionParticleSystem.h"
#include "tests/support/YardFixture.h"
#include "tests/support/tempFiles.h"

using MeshExplosion = YardFixture;

TEST_F(MeshExplosion, GlowsBurnsOutAndLeavesNothing)
{
    const int nodes = h3dGetNodeCount();
    // -7 lies outside the usual numbers and must still give a visible blast.
    for (const char* type : {"0", "1", "-7"})
    {
        const sPicture before = mGame->look();
        const weak_ptr<cActor> blast = add<cActorMeshExplosionParticleSystem>(Y_AXIS, {{"ExplosionType", type}});
        mGame->wait(0.15f);
        EXPECT_FALSE(mGame->look(std::string("blast_") + type).at(320, 210).isNear(before.at(320, 210), 20)) << type;
        EXPECT_TRUE(mGame->waitUntil([&] { return !blast; }, 5.0f));
        EXPECT_EQ(h3dGetNodeCount(), nodes);
    }
}

TEST_F(MeshExplosion, AFireReusesItsCubesAndCanBeLitAgain)
{
    cMeshExplosionParticleSystem fire({}, eExplosionParticleType::Smoke);
    // Runs 4 s in steps of 1/60; the last update passes no time and just tells whether anything
    // still burns.
    const auto burn = [&] {
        for (int frame = 0; frame < 240; frame++)
            fire.update(1.0f / 60.0f);
        return fire.update(0.0f);
    };
    EXPECT_TRUE(burn());
    const int nodes = h3dGetNodeCount();
    fire.mEmitting = false;
    EXPECT_FALSE(burn());

    const sPicture cold = mGame->look();
    fire.mEmitting = true;
    EXPECT_TRUE(burn());
    // Lighting the fire again has to reuse nodes; one more than before is tolerated.
    EXPECT_LE(h3dGetNodeCount(), nodes + 1);
    EXPECT_FALSE(mGame->look("fire").at(320, 210).isNear(cold.at(320, 210), 20));
}

TEST_F(MeshExplosion, TheFileChangesOnlyWhatItNames)
{
    const tExplosionDescs looks = readExplosionDescs(writeFile("looks.json", R"({
        "1": { "SmokeParticleCount": 12.7, "SmokeLife": "2.5", "SparkLife": true, "GlowColorLDR": [1, 2] }
        "3": {}
        "0": { "SmokeLife": 9 } })")
                                                         .c_str());
    EXPECT_NE(mLog.take().find("Invalid type in"), std::string::npos);
    // Fractions are cut off, numbers in quotes are read, and true gives 0. Trails are not named in
    // the file and keep their 1.5.
    EXPECT_EQ(looks[1].smoke.count, 12);
    EXPECT_EQ(looks[1].smoke.life, 2.5f);
    EXPECT_EQ(looks[1].sparks.life, 0.0f);
    EXPECT_EQ(looks[1].trails.life, 1.5f);
    // The colour is multiplied by 1.5, and the missing third part counts as 0.
    EXPECT_EQ(looks[1].getGlowColor(), (vec3{1.5f, 3.0f, 0.0f}));
    // The entries have no commas between them, and the 9 given for this one is not taken over.
    EXPECT_EQ(looks[0].smoke.life, 3.0f);

    EXPECT_EQ(readExplosionDescs("nothing.json")[0].getBaseColor(), (vec3{1.0f, 1.0f, 1.0f}));
}
