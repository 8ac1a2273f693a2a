#include "tests/h3d-bgfx/SceneFixture.h"

using namespace h3dBgfx;

namespace
{

/// Looks down on a plain whose material can be exchanged.
class MaterialOnScreen : public SceneFixture
{
protected:
    void SetUp() override
    {
        SceneFixture::SetUp();
        mCamera = addCamera();
        h3dSetNodeTransform(mCamera, 0, 20, 0, -90, 0, 0, 1, 1, 1);
        mMesh = h3dGetNodeChild(addGround(40), 0);
    }

    static int addMaterial(const char* color)
    {
        const int material = h3dAddResource(ResourceTypes::Material, "", 0);
        const std::string text = std::string("Shader = plain.shader float4 diffuseColor = ") + color;
        EXPECT_TRUE(h3dLoadResource(material, text.data(), int(text.size())));
        loadPending();
        return material;
    }

    /// The mesh holds it alone from now on.
    void handOver(int material)
    {
        h3dSetNodeParamI(mMesh, H3DMesh::MatResI, material);
        h3dRemoveResource(material);
        h3dReleaseUnusedResources();
    }

    /// The bright ones of the channels "rgb" in the middle of the next picture.
    std::string draw()
    {
        const sPicture picture = SceneFixture::draw(mCamera);
        const sPicture::sPixel pixel = picture.at(picture.width / 2, picture.height / 2);
        std::string bright;
        for (const auto& [name, value] : {std::pair('r', pixel.r), {'g', pixel.g}, {'b', pixel.b}})
            if (value > 150)
                bright += name;
        return bright;
    }

    int mCamera = 0;
    int mMesh = 0;
};

} // namespace

TEST_F(MaterialOnScreen, EveryChangeShowsInTheNextPicture)
{
    handOver(addMaterial("[1, 0, 0, 1]"));
    EXPECT_EQ(draw(), "r");
    h3dSetMaterialUniform(h3dGetNodeParamI(mMesh, H3DMesh::MatResI), "diffuseColor", 0, 1, 0, 1);
    EXPECT_EQ(draw(), "g");

    // The second of them is likely to lie where the first one lay.
    handOver(addMaterial("[0, 0, 1, 1]"));
    EXPECT_EQ(draw(), "b");
    handOver(addMaterial("[1, 1, 0, 1]"));
    EXPECT_EQ(draw(), "rg");

    const int shader = h3dFindResource(ResourceTypes::Shader, "plain.shader");
    h3dUnloadResource(shader);
    EXPECT_NE(draw(), "rg");
    loadPending();
    EXPECT_EQ(draw(), "rg");
}
