/*
 * Fills the transient vertex memory of one frame almost to the end and checks that only what still
 * fits is handed out.
 */
#include "h3d-bgfx/hbTransientVertices.h"

#include "tests/support/GpuFixture.h"

class TransientVertices : public GpuFixture
{};

TEST_F(TransientVertices, AreRefusedWhenTheFrameHasNoRoomLeft)
{
    const auto layoutOf = [](uint8_t floats) {
        bgfx::VertexLayout layout;
        layout.begin().add(bgfx::Attrib::Position, floats, bgfx::AttribType::Float).end();
        return layout;
    };
    const uint32_t floats = bgfx::getCaps()->limits.transientVbSize / sizeof(float);
    bgfx::TransientVertexBuffer buffer;
    // Leaves room for one float, 4 bytes. The requests for 12 and 8 bytes fail and use nothing up,
    // so 4 bytes still fit afterwards.
    ASSERT_TRUE(h3dBgfx::allocTransientVertices(buffer, floats - 1, layoutOf(1)));
    EXPECT_FALSE(h3dBgfx::allocTransientVertices(buffer, 1, layoutOf(3)));
    EXPECT_FALSE(h3dBgfx::allocTransientVertices(buffer, 2, layoutOf(1)));
    EXPECT_TRUE(h3dBgfx::allocTransientVertices(buffer, 1, layoutOf(1)));
    bgfx::frame();
    EXPECT_TRUE(h3dBgfx::allocTransientVertices(buffer, 1, layoutOf(3)));
}
