/*
 * Throws small mesh pieces into the yard and follows them from the first moment through landing,
 * spreading and sinking until they are gone. Time passes through run(), which updates the pieces
 * once per game frame, and pieces are found again by a ray from above. Counts of nodes and bodies
 * show what is reused and what is given back.
 */
#include "game/actors/effects/cMeshParticleSystem.h"

#include "tests/support/YardFixture.h"

class MeshParticles : public YardFixture
{
protected:
    static constexpr int CUBE = 4;

    void SetUp() override
    {
        YardFixture::SetUp();
        mPieces.emplace(&yard());
        mPieces->addType(CUBE, "particles/voxel.h3d", "particles/voxel.xml", 0.5f);
    }
    void TearDown() override
    {
        // The pieces were built on the yard and have to go before the fixture takes it down.
        mPieces.reset();
        YardFixture::TearDown();
    }

    void run(float seconds)
    {
        // The comma makes the condition false whatever update() returns, so the wait lasts its
        // full time.
        mGame->waitUntil([&] { return mPieces->update(1.0f / 60.0f), false; }, seconds - 1.0f / 60.0f);
    }
    /// The highest piece at this x.
    cRenderNode* pieceAt(float x) const
    {
        const vec3 sky = {x, 20.0f, 0.0f};
        return yard().mRenderWorld->pickNode(sky, {0.0f, -25.0f, 0.0f}, nullptr, nullptr);
    }

    std::optional<cMeshParticleSystem> mPieces;
};

TEST_F(MeshParticles, APieceIsInItsPlaceAtOnceLandsAndSpreads)
{
    const int bodies = countBodies();
    mPieces->emitParticleColor({3.0f, 5.0f, 0.0f}, X_AXIS, {}, {1.0f, 0.0f, 0.0f}, CUBE, 9.0f, false, true, 0.0f);
    const cRenderNode* piece = pieceAt(3.0f);
    ASSERT_TRUE(piece);
    // At a scale of 0.5 the point X_AXIS of the mesh lies 0.5 from its centre; this holds before
    // any update has run.
    EXPECT_NEAR(length(matrixOf(piece) * X_AXIS - vec3{3.0f, 5.0f, 0.0f}), 0.5f, 0.001f);
    EXPECT_EQ(countBodies(), bodies);

    run(3.0f); // it falls for one
    vec3 position, scale;
    piece->getTransform(&position, static_cast<ypr*>(nullptr), &scale);
    // Falling 5 units takes about a second, in which a speed of 1 carries the piece from x = 3 to
    // 4, where it stays. The other two seconds widen it by 1.5 each, from 0.5 to 2, while its
    // height is unchanged.
    EXPECT_NEAR(length(position - vec3{4.0f, 0.0f, 0.0f}), 0.0f, 0.05f);
    EXPECT_NEAR(scale.x, 0.5f * (1.0f + 2.0f * 1.5f), 0.05f);
    EXPECT_NEAR(scale.y, 0.5f, 0.001f);
}

TEST_F(MeshParticles, ASpareIsUsedAgainAsIfItWereNew)
{
    constexpr int DROP = 5;
    mPieces->addType(DROP, "particles/voxel.h3d", "", 0.5f, /*spares*/ 1);
    // Counted after addType, so the spare is already included and emitting must not raise the
    // number.
    const int nodes = h3dGetNodeCount();
    for (const float x : {3.0f, -3.0f})
    {
        mPieces->emitParticleColor({x, 5.0f, 0.0f}, {}, {}, {1.0f, 0.0f, 0.0f}, DROP, 2.0f, false, true, 0.0f);
        const cRenderNode* piece = pieceAt(x);
        ASSERT_TRUE(piece);
        // In the second round the spare has already spread once; its size must be back at 0.5.
        EXPECT_NEAR(length(matrixOf(piece) * X_AXIS - vec3{x, 5.0f, 0.0f}), 0.5f, 0.001f);
        run(1.9f); // it lands and spreads
        EXPECT_EQ(pieceAt(x), piece);
        run(0.2f);
        EXPECT_NE(pieceAt(x), piece);
        EXPECT_EQ(h3dGetNodeCount(), nodes);
    }
}

TEST_F(MeshParticles, PiecesSinkAndGoEachAtItsOwnTime)
{
    const int nodes = h3dGetNodeCount(), bodies = countBodies();
    mPieces->mFadeTime = 2.0f;
    mPieces->emitParticle({}, {}, CUBE + 1, 9.0f); // no such kind
    mPieces->emitParticle({-3.0f, 1.0f, 0.0f}, {}, CUBE, 0.0f);
    cMeshParticleEntry* last =
        mPieces->emitUserParticle("particles/voxel.h3d", "particles/voxel.xml", {3.0f, 1.0f, 0.0f}, {}, {}, {}, 4.0f);
    // Element 13 is the height in the column-major matrix that is drawn.
    const auto drawnHeight = [&] { return matrixOf(last->getRenderNode()).m[13]; };
    EXPECT_EQ(countBodies(), bodies + 2);

    run(1.9f);
    EXPECT_EQ(countBodies(), bodies + 1);
    EXPECT_NEAR(drawnHeight(), 0.5f, 0.1f);
    run(2.0f);
    // The piece lives 4 s and sinks by 1 over the last 2. At 3.9 s it has sunk 0.95, from 0.5 to
    // -0.45.
    EXPECT_NEAR(drawnHeight(), -0.45f, 0.1f);
    run(0.2f);
    EXPECT_EQ(h3dGetNodeCount(), nodes);
    EXPECT_EQ(countBodies(), bodies);
}
