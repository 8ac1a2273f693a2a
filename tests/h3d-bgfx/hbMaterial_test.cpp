/*
 * Checks how a material is read from text and how it changes afterwards. load() makes a resource
 * in the global resource manager, parses the text into it and returns a reference, and the tests
 * then read shader, flags, samplers and uniforms back through the getters. Parse errors do not
 * stop a test: takeErrors() hands them over as a list that is compared as a whole. One test skips
 * load() and parses from a Tokenizer, as a file with a material inside it would.
 */
#include "h3d-bgfx/hbMaterial.h"

#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTokenizer.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

namespace
{

class Material : public RendererFixture
{
protected:
    // The parser's result is dropped, so that a test with a broken text can go on to look at the
    // material and the errors.
    static MaterialResource& load(const std::string& text)
    {
        ResourceManager& resources = *Modules::_resourceManager;
        const int handle = resources.addResource(ResourceTypes::Material, "", 0, true);
        auto& material = *resources.resolveHandle<MaterialResource>(handle, ResourceTypes::Material);
        material.load(text.data(), int(text.size()));
        return material;
    }

    // The index follows the order in which uniforms were added, so it shifts when an earlier one
    // is removed.
    static std::vector<float> getValues(MaterialResource& material, int index = 0)
    {
        std::vector<float> values;
        for (int component = 0; component < 4; ++component)
            values.push_back(material.getParamF(H3DMatRes::UnifValueF4, index, component));
        return values;
    }
};

} // namespace

TEST_F(Material, HoldsWhatItsTextNames)
{
    // Separators are partly optional: "plain" does without '=' and commas, and what follows // is
    // skipped up to the end of the line.
    MaterialResource& material = load("Shader = car.shader // with paint\n"
                                      "ShaderFlag _F25_VoxelColoring = true\n"
                                      "ShaderFlag _F03_Tinted = false\n"
                                      "Sampler albedoMap = { map = paint.png mipmaps = false sRGB = true minLOD = 2 }\n"
                                      "Sampler empty {}\n"
                                      "float4 tint = [1, 0.5]\n"
                                      "float4 plain [1 2 3 4]\n");
    EXPECT_EQ(takeErrors(), std::vector<std::string>());
    EXPECT_EQ(material.getShader()->getName(), "car.shader");
    // Flag numbers count from one, so _F25_ is bit 24. _F03_ is set to false and leaves bit 2
    // clear.
    EXPECT_EQ(material.getShaderFlags(), uint64_t(1) << 24);
    // Only two numbers were given for "tint"; the rest are filled with 0.
    EXPECT_EQ(getValues(material, 0), (std::vector<float>{1, 0.5f, 0, 0}));
    EXPECT_EQ(getValues(material, 1), (std::vector<float>{1, 2, 3, 4}));

    const Resource* texture = Modules::_resourceManager->findResource(ResourceTypes::Texture, "paint.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->getFlags(), uint32_t(ResourceFlags::NoTexMipmaps | ResourceFlags::TexSRGB));
    EXPECT_EQ(material.getParamI(H3DMatRes::SampTexResI, 0), texture->getHandle());
    // A sampler without a map still takes its place in the list, with 0 as its texture.
    EXPECT_EQ(material.getParamI(H3DMatRes::SampTexResI, 1), 0);
    EXPECT_EQ(material.getSamplers()[0].minLOD, 2);
}

TEST_F(Material, ABrokenTextLeavesItEmptyAndSaysWhy)
{
    const std::pair<const char*, const char*> cases[] = {
        {"link = other.material", "Error while parsing material"},
        {"Sampler a { colour = red }", "Error while parsing sampler"},
        {"Sampler a { map = a.png", "Error while parsing sampler"},
        {"float4 a = [1 2 3 4 5]", "Error while parsing float4. expected ']'"},
    };
    for (const auto& [text, error] : cases)
    {
        // The valid shader and uniform in front show that a later error also drops what was
        // already parsed.
        const MaterialResource& material = load(std::string("Shader = a.shader float4 b = [1] ") + text);
        EXPECT_EQ(takeErrors(), std::vector<std::string>{"Material resource '': " + std::string(error)});
        EXPECT_TRUE(!material.getShader() && material.getSamplers().empty() && material.getUniforms().empty());
    }
}

TEST_F(Material, InsideAnotherFileItEndsBehindItsBrace)
{
    // The closing brace is consumed, so an enclosing parser finds its own next token, here "Mesh".
    Tokenizer tokens("float4 tint = [1] } Mesh");
    MaterialResource material("", 0);
    EXPECT_TRUE(material.load(tokens));
    EXPECT_STREQ(tokens.current(), "Mesh");
}

TEST_F(Material, ChangesAtRunTime)
{
    MaterialResource& material = load("float4 tint = [1]");
    // The last argument decides whether an unknown uniform is added or refused.
    EXPECT_FALSE(material.setUniform("glow", 1, 2, 3, 4, false));
    EXPECT_TRUE(material.setUniform("glow", 1, 2, 3, 4, true));
    EXPECT_TRUE(material.setUniform("tint", 5, 6, 7, 8, false));
    EXPECT_EQ(getValues(material, 0), (std::vector<float>{5, 6, 7, 8}));
    EXPECT_EQ(getValues(material, 1), (std::vector<float>{1, 2, 3, 4}));
    EXPECT_TRUE(material.removeUniform("tint"));
    EXPECT_FALSE(material.removeUniform("tint"));

    EXPECT_FALSE(material.setShaderFlag("shiny", true));
    EXPECT_EQ(material.getPassThroughMask(), ~uint64_t(0));
    EXPECT_TRUE(material.setShaderFlag("_F17_Disintegration", true));
    EXPECT_TRUE(material.setShaderFlag("_F02_", false));
    EXPECT_EQ(material.getShaderFlags(), uint64_t(1) << 16);
    // Setting a flag takes its bit out of the mask whether it goes on or off: _F17_ clears bit 16
    // and _F02_ clears bit 1. The refused "shiny" leaves the mask alone.
    EXPECT_EQ(material.getPassThroughMask(), ~(uint64_t(1) << 16 | uint64_t(1) << 1));

    const auto copy = material.clone();
    EXPECT_EQ(static_cast<MaterialResource&>(*copy).getShaderFlags(), material.getShaderFlags());
    // With "tint" removed, "glow" has moved to index 0.
    EXPECT_EQ(getValues(static_cast<MaterialResource&>(*copy)), (std::vector<float>{1, 2, 3, 4}));

    material.setParamI(H3DMatRes::MatLinkI, 0, 1);
    // The material's own handle is a valid one, but of the wrong type for a shader.
    material.setParamI(H3DMatRes::MatShaderI, 0, material.getHandle());
    EXPECT_EQ(takeErrors(), (std::vector<std::string>{"H3DMatRes::MatLinkI is not supported",
                                                      "Invalid handle in h3dSetResParamI for H3DMatRes::MatShaderI"}));
}

TEST_F(Material, ABlurredReflectionIsAWeakOne)
{
    Modules::_engineConfig->reflectionAdjust = true;
    // The third component is replaced by a strength that falls as minLOD rises and stays between 0
    // and 1: 3 gives 0.5, while 8 and -6 end at the bounds.
    for (const auto& [minLOD, strength] : {std::pair("3", 0.5f), {"8", 0.0f}, {"-6", 1.0f}})
    {
        MaterialResource& material = load(std::string("float4 reflectionParams = [1, 1, 1, 1] "
                                                      "Sampler reflectionMap { minLOD = ") +
                                          minLOD + " }");
        EXPECT_EQ(getValues(material), (std::vector<float>{1, 1, strength, 1}));
    }
}
