/*
 * Checks the life of a resource through the C interface: how it is found by type and name, when it
 * is offered for loading, and when it is freed. Handles are plain numbers with 0 for "none", so
 * the tests compare them directly. Adding a resource takes a reference, removing gives it back,
 * and only `h3dReleaseUnusedResources()` frees what nobody holds.
 */
#include "h3d-bgfx/hbResource.h"

#include "h3d-bgfx/h3d.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

class ResourceTest : public RendererFixture
{
protected:
    static int add(int type, const char* name) { return h3dAddResource(type, name, 0); }
};

TEST_F(ResourceTest, aNameStandsForOneResourceOfAType)
{
    const int stone = add(ResourceTypes::Material, "Stone");
    EXPECT_EQ(add(ResourceTypes::Material, "sTONE"), stone);
    EXPECT_NE(add(ResourceTypes::Texture, "Stone"), stone);
    EXPECT_NE(add(ResourceTypes::Material, ""), add(ResourceTypes::Material, ""));
    EXPECT_EQ(h3dGetUnloadedResourceCount(), 2) << "nothing can be loaded for those without a name";

    EXPECT_EQ(h3dCloneResource(stone, "stone"), 0) << "the name is taken";
    const int copy = h3dCloneResource(stone, "");
    EXPECT_EQ(h3dGetResName(copy), "Stone|" + std::to_string(copy));
}

TEST_F(ResourceTest, isAskedForOnceEvenWhenItsFileIsMissing)
{
    const int lost = add(ResourceTypes::Animation, "lost.anim");
    EXPECT_EQ(h3dQueryUnloadedResource(0), lost);
    // Loading null data fails, but it also settles the request, so the query below has nothing
    // left to offer.
    EXPECT_FALSE(h3dLoadResource(lost, nullptr, 0));
    EXPECT_EQ(h3dQueryUnloadedResource(0), 0);
    EXPECT_FALSE(h3dIsResLoaded(lost));
}

TEST_F(ResourceTest, goesWithTheLastOneWhoNeedsIt)
{
    // The texture has the lower handle, so it only becomes free after its turn.
    const int texture = add(ResourceTypes::Texture, "stone.png");
    const int material = add(ResourceTypes::Material, "stone.material");
    const std::string text = "Sampler albedoMap { map = stone.png }";
    ASSERT_TRUE(h3dLoadResource(material, text.data(), int(text.size())));
    // This gives back the reference from `add()`. The one held by the material's sampler remains
    // and keeps the texture through the release below.
    EXPECT_EQ(h3dRemoveResource(texture), 0);
    EXPECT_EQ(h3dRemoveResource(texture), 0) << "there is no reference left to give back";
    h3dReleaseUnusedResources();
    EXPECT_EQ(h3dGetResType(texture), ResourceTypes::Texture) << "the material needs it";

    h3dRemoveResource(material);
    // One call has to free both: the texture loses its last reference only when the material goes.
    h3dReleaseUnusedResources();
    EXPECT_EQ(h3dFindResource(ResourceTypes::Texture, "stone.png"), 0);
    EXPECT_NE(h3dFindResource(ResourceTypes::Texture, "$Tex2D"), 0) << "the renderer's own stay";
    EXPECT_EQ(add(ResourceTypes::Material, "next.material"), texture) << "the lowest free handle comes first";
}
