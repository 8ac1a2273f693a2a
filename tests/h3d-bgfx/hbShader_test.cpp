/*
 * Loads shader resources from text and checks what becomes of each section: parameters, contexts,
 * render states, flag combinations and includes. `load()` also asks for a context, since that is
 * what compiles the contexts, and errors are then taken from the fixture as whole messages.
 * `getContext()` picks a context by ID and flags, and `getCombination()` turns it into a program,
 * or null while an include is missing. The last test runs the game's own materials through the
 * same path and counts the programs that the device really linked.
 */
#include "h3d-bgfx/hbShader.h"

#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbRenderer.h"
#include "tests/h3d-bgfx/SceneFixture.h"

#include <set>

using namespace h3dBgfx;

namespace
{

// The smallest pair of sections that compiles. It goes after the other sections, so it doesn't
// shift the line numbers in their errors.
constexpr const char* CODE = "[[VS]]\nattribute vec3 a_position;\n"
                             "void main() { gl_Position = vec4(a_position, 1.0); }\n"
                             "[[FS]]\nvoid main() { gl_FragColor = vec4(1.0); }\n";

/// Programs that don't link vanish from the device, and nothing else tells.
size_t countLinkedPrograms()
{
    // Asks OpenGL directly, so its context has to be current on this thread. Names from 10000 up
    // aren't looked at; `glIsProgram()` gives 1 for a program and 0 for anything else.
    size_t count = 0;
    for (GLuint name = 1; name < 10000; ++name)
        count += glIsProgram(name);
    return count;
}

template <class T>
T& add(ResourceTypes::Enum type, const std::string& name)
{
    return *Modules::_resourceManager->resolveHandle<T>(h3dAddResource(type, name.c_str(), 0), type);
}

class Shader : public SceneFixture
{
protected:
    /// A new shader with this text. Its contexts are compiled, too.
    ShaderResource& load(const std::string& text)
    {
        // The running number keeps the names apart. With a repeated name, the manager would hand
        // back the earlier resource instead of a new one.
        ShaderResource& shader = add<ShaderResource>(ResourceTypes::Shader, "test" + std::to_string(++_count));
        shader.load(text.data(), int(text.size()));
        shader.getContext(0, 0);
        return shader;
    }

private:
    int _count = 0;
};

} // namespace

// Unit 0 goes to `b`, which asks for it, although `a` is declared first; `a` then gets the next
// free unit, 1. A unit of -1 counts as none given, so `c` gets 2. Filter and address start out as
// anisotropic and repeating, and only what the text names is replaced.
TEST_F(Shader, ParametersHaveUnitsStatesAndDefaults)
{
    const ShaderResource& shader = load(std::string("[[PARAMETERS]]\n"
                                                    "float gloss = 0.5\n"
                                                    "float4 tint = {1 2 3 4} // no commas needed\n"
                                                    "float4 nothing\n"
                                                    "sampler2D a {}\n"
                                                    "sampler2D b { TexUnit = 0 Address = Clamp }\n"
                                                    "samplerCube c { TexUnit = -1 Filter = MinPoint | MagPoint | "
                                                    "MipPoint AddressV = Mirror }\n"
                                                    "[[CONTEXTS]]\n") +
                                        CODE);
    const std::vector<ShaderUniform>& uniforms = shader.getUniforms();
    ASSERT_EQ(uniforms.size(), 3u);
    EXPECT_EQ(uniforms[0].defaultValue[0], 0.5f);
    EXPECT_EQ(uniforms[1].defaultValue[3], 4.0f);
    EXPECT_EQ(uniforms[2].defaultValue[3], 0.0f);

    const std::vector<ShaderSampler>& samplers = shader.getSamplers();
    ASSERT_EQ(samplers.size(), 3u);
    EXPECT_EQ(samplers[0].texUnit, 1);
    EXPECT_EQ(samplers[1].texUnit, 0);
    EXPECT_EQ(samplers[2].texUnit, 2);
    constexpr uint32_t SMOOTH = BGFX_SAMPLER_MIN_ANISOTROPIC | BGFX_SAMPLER_MAG_ANISOTROPIC;
    EXPECT_EQ(samplers[0].samplerState, SMOOTH);
    EXPECT_EQ(samplers[1].samplerState, SMOOTH | BGFX_SAMPLER_UVW_CLAMP);
    EXPECT_EQ(samplers[2].samplerState, uint32_t(BGFX_SAMPLER_POINT | BGFX_SAMPLER_V_MIRROR));
    EXPECT_TRUE(samplers[2].defaultTexture);
}

TEST_F(Shader, ABrokenTextLeavesItEmptyAndSaysWhy)
{
    ShaderResource::setPreambles("", "", ""); // their lines count, too
    const std::string start = "[[PARAMETERS]]\n[[CONTEXTS]]\n";
    const auto parameters = [](const std::string& text) { return "[[PARAMETERS]]\n" + text + "\n[[CONTEXTS]]\n"; };
    const auto context = [&](const std::string& text) { return start + "context A {" + text + "}\n" + CODE; };
    // Together with `tooMany` these make eleven samplers, more than there are free units.
    std::string tenSamplers;
    for (int i = 0; i < 10; ++i)
        tenSamplers += "sampler2D s" + std::to_string(i) + " {}\n";

    const std::pair<std::string, std::string> cases[] = {
        {CODE, "Missing PARAMETERS section"},
        {"[[PARAMETERS]]\n", "Missing CONTEXTS section"},
        {start + "[[CONTEXTS]]\n", "More than one CONTEXTS section"},
        {start + "[[PARAMETERS]]\n", "More than one PARAMETERS section"},
        {start + "[[VS]\n", "Error in section name"},
        {parameters("/* open"), "PARAMETERS: expected */"},
        {parameters("vec4 x"), "PARAMETERS: unexpected token"},
        {parameters("float4 1x"), "PARAMETERS: Invalid identifier (line 2)"},
        {parameters("float4 x = 1"), "PARAMETERS: expected '{' (line 2)"},
        {parameters("float4 x = {1, 2, 3, 4, 5}"), "PARAMETERS: expected '}' (line 2)"},
        {parameters("sampler2D x { TexUnit = 7 }"), "PARAMETERS: texUnit 7 is reserved for SHADOWMAP_SAMPLER"},
        {parameters("sampler2D x { TexUnit = 10 }"), "PARAMETERS: texUnit 11 is reserved for LIGHTMASKMAP_SAMPLER"},
        {parameters("sampler2D x { TexUnit = 11 }"), "PARAMETERS: texUnit exceeds limit"},
        {parameters("sampler2D x { Address = Round }"), "PARAMETERS: Address invalid enum value"},
        {parameters("sampler2D x { Filter = MinPoint | Best }"), "PARAMETERS: Filter invalid enum value"},
        {parameters("sampler2D x { Colour = 1 }"), "PARAMETERS: unexpected/invalid token"},
        {parameters(tenSamplers + "sampler2D tooMany {}"),
         "PARAMETERS: Too many samplers (not enough texture units available)"},
        {start + "#if\n", "CONTEXTS preprocess error: invalid #if syntax"},
        {start + "contexts", "CONTEXTS: unexpected token"},
        {context("DepthTest = Maybe"), "CONTEXTS: DepthTest invalid enum value"},
        {context("CullMode = Both"), "CONTEXTS: CullMode invalid enum value"},
        {context("BlendMode = Func(One, Two)"), "CONTEXTS: invalid BlendMode func  (line 3)"},
        {context("BlendMode = Mix"), "CONTEXTS: unexpected token in BlendMode (line 3)"},
        {context("PixelShader = FS"), "CONTEXTS: Vertex shader referenced by context 'A' not found"},
        {context("VertexShader = VS"), "CONTEXTS: Pixel shader referenced by context 'A' not found"},
    };
    for (const auto& [text, error] : cases)
    {
        const ShaderResource& shader = load(text);
        EXPECT_EQ(takeErrors(), std::vector<std::string>{"Shader resource '" + shader.getName() + "': " + error});
        // Parameters read before the mistake mustn't stay behind. In the case with too many
        // samplers, for instance, the earlier ones were fine.
        EXPECT_TRUE(shader.getSamplers().empty() && shader.getUniforms().empty());
    }
}

// The settings change single fields of the default state. `Always` has to replace the depth test's
// bits, so the expected value clears them first; merely adding the new bits would mix two tests.
// With all the rest switched off, writing RGB and multisampling remain. `Alpha` and its
// spelled-out function must give the same bits.
TEST_F(Shader, ContextsSetTheRenderState)
{
    const std::pair<const char*, uint64_t> cases[] = {
        {"", ShaderContext::DEFAULT_STATE},
        {"DepthTest = Always",
         (ShaderContext::DEFAULT_STATE & ~BGFX_STATE_DEPTH_TEST_MASK) | BGFX_STATE_DEPTH_TEST_ALWAYS},
        {"DepthTest = Disabled CullMode = None DepthWrite = false AlphaWrite = false",
         BGFX_STATE_WRITE_RGB | BGFX_STATE_MSAA},
        {"BlendMode = Alpha", ShaderContext::DEFAULT_STATE | BGFX_STATE_BLEND_ALPHA},
        {"BlendMode = Func(SrcAlpha, InvSrcAlpha) | Equation(Add)",
         ShaderContext::DEFAULT_STATE | BGFX_STATE_BLEND_ALPHA},
        {"AlphaRef = 128", ShaderContext::DEFAULT_STATE | BGFX_STATE_ALPHA_REF(128ull)},
    };
    for (const auto& [settings, state] : cases)
    {
        ShaderResource& shader = load(std::string("[[PARAMETERS]]\n[[CONTEXTS]]\ncontext A { VertexShader = VS "
                                                  "PixelShader = FS ") +
                                      settings + "}\n" + CODE);
        const ShaderContext* context = shader.getContext(ShaderContext::getID("A"), 0);
        ASSERT_TRUE(context) << settings;
        EXPECT_EQ(context->renderState, state) << settings;
        EXPECT_FALSE(shader.getContext(ShaderContext::getID("B"), 0));
    }
}

// `_F02_Red` is tested in the pixel shader, `_F05_Late` only among the contexts, and `_F64_`
// nowhere. So only the first may lead to another program, while the second decides whether `LATE`
// exists at all. Equal pointers from `getCombination()` mean a shared program.
TEST_F(Shader, FlagsThatNobodyTestsShareAProgram)
{
    ShaderResource& shader = load("[[PARAMETERS]]\n[[CONTEXTS]]\n"
                                  "#ifdef _F05_Late\n"
                                  "context LATE { VertexShader = VS PixelShader = FS }\n"
                                  "#endif\n"
                                  "context A { VertexShader = VS PixelShader = FS }\n"
                                  "[[VS]]\nattribute vec3 a_position;\n"
                                  "void main() { gl_Position = vec4(a_position, 1.0); }\n"
                                  "[[FS]]\n"
                                  "#ifdef _F02_Red\n"
                                  "void main() { gl_FragColor = vec4(1.0, 0.0, 0.0, 1.0); }\n"
                                  "#else\n"
                                  "void main() { gl_FragColor = vec4(1.0); }\n"
                                  "#endif\n");
    // The number in the name makes the mask: "_F05_" alone has to match the `_F05_Late` of the
    // text.
    const uint64_t red = ShaderResource::getFlagMask("_F02_Red"), late = ShaderResource::getFlagMask("_F05_"),
                   other = ShaderResource::getFlagMask("_F64_");
    const uint32_t a = ShaderContext::getID("A"), lateId = ShaderContext::getID("LATE");
    const auto combination = [&](uint64_t flags) { return shader.getCombination(*shader.getContext(a, flags), flags); };
    EXPECT_EQ(combination(0), combination(other));
    EXPECT_EQ(combination(red), combination(red | late | other));
    EXPECT_NE(combination(0), combination(red));
    EXPECT_FALSE(shader.getContext(lateId, red));
    EXPECT_TRUE(shader.getContext(lateId, red | late));
}

// An include becomes a code resource of its own, and there is no program until the whole chain is
// loaded. Here the shader needs `paint.glsl`, which in turn needs `missing.glsl`. The `context`
// pointer is fetched once and used again after each load, so loading an include must leave it
// valid.
TEST_F(Shader, WaitsForItsIncludesAndNoticesWhenTheyChange)
{
    CodeResource& paint = add<CodeResource>(ResourceTypes::Code, "paint.glsl");
    ShaderResource& shader = load("[[PARAMETERS]]\n[[CONTEXTS]]\ncontext A { VertexShader = VS PixelShader = FS }\n"
                                  "[[VS]]\nattribute vec3 a_position;\n"
                                  "void main() { gl_Position = vec4(a_position, 1.0); }\n"
                                  "[[FS]]\n"
                                  "// #include \"comment.glsl\"\n"
                                  "#include \"paint.glsl\"\n"
                                  "void main() { gl_FragColor = paint(); }\n");
    const ShaderContext* context = shader.getContext(ShaderContext::getID("A"), 0);
    EXPECT_FALSE(shader.getCombination(*context, 0));
    // An include inside a comment mustn't create a resource, or the shader would wait for a file
    // that it doesn't need.
    EXPECT_FALSE(Modules::_resourceManager->findResource(ResourceTypes::Code, "comment.glsl"));

    const std::string text = "#include \"missing.glsl\"\nvec4 paint() { return white; }\n";
    paint.load(text.data(), int(text.size()));
    EXPECT_FALSE(shader.getCombination(*context, 0));

    // Nobody has added this one by hand; loading `paint.glsl` did, by naming it.
    auto& missing =
        *static_cast<CodeResource*>(Modules::_resourceManager->findResource(ResourceTypes::Code, "missing.glsl"));
    const std::string white = "const vec4 white = vec4(1.0);\n";
    missing.load(white.data(), int(white.size()));
    const ShaderCombination* combination = shader.getCombination(*context, 0);
    ASSERT_TRUE(combination);
    EXPECT_TRUE(bgfx::isValid(combination->program));

    missing.unload();
    // `paint.glsl` still includes `missing.glsl`, so this text would close a circle. It has to be
    // refused, as following it would never end.
    const std::string circle = "#include \"paint.glsl\"\n";
    EXPECT_FALSE(missing.load(circle.data(), int(circle.size())));
    EXPECT_EQ(takeErrors(), std::vector<std::string>{"Code resource 'missing.glsl': #include \"paint.glsl\" leads "
                                                     "back to this file"});
}

/// Every shader of the game, with the flags of its materials and those that code adds, at every level of detail.
TEST_F(Shader, AllOfTheGameCompile)
{
    const uint64_t disintegration = ShaderResource::getFlagMask("_F17_"), voxels = ShaderResource::getFlagMask("_F25_");
    // Flags that aren't written in the materials. They are added to each material's own flags
    // below, so each material is tried with seven sets.
    const uint64_t flagsByCode[] = {
        0,
        disintegration,
        voxels,
        disintegration | voxels,
        SHADER_FLAG_DYNAMIC_BATCHING,
        SHADER_FLAG_DYNAMIC_BATCHING | voxels,
        SHADER_FLAG_SKINNING,
    };
    for (int level = 0; level < 4; ++level)
    {
        setDetail(level);
        h3dSetOption(EngineOptions::TextureLoading, 0.0f);
        // bgfx creates programs on the device only when a frame is processed. Without this one,
        // the fixture's programs could turn up after the count and be taken for the materials'.
        bgfx::frame();
        const size_t builtins = countLinkedPrograms();
        std::set<uint16_t> programs;
        std::vector<MaterialResource*> materials;
        // The path is relative, so the test has to run from the directory that holds `assets`.
        for (const auto& file : std::filesystem::directory_iterator("assets/engine/h3d-bgfx/materials"))
            materials.push_back(&add<MaterialResource>(ResourceTypes::Material, file.path().filename()));
        loadPending();

        for (const MaterialResource* material : materials)
        {
            ShaderResource* shader = material->getShader();
            for (const uint64_t byCode : flagsByCode)
            {
                for (const char* pass : {"GEOMETRY", "SHADOWMAP", "AO", "LIGHT", "BLOOM", "HALO", "FINAL", "FILL"})
                {
                    const uint64_t flags = material->getShaderFlags() | byCode;
                    const ShaderContext* context =
                        shader ? shader->getContext(ShaderContext::getID(pass), flags) : nullptr;
                    // A material without a shader, or a shader without this pass for these flags,
                    // has nothing to compile.
                    if (!context)
                        continue;
                    const ShaderCombination* combination = shader->getCombination(*context, flags);
                    ASSERT_TRUE(combination) << material->getName() << " " << pass;
                    // Several flag sets can share a program, so a set of indices is needed to
                    // count each one once.
                    programs.insert(combination->program.idx);
                }
            }
            // Ending a frame after each material sends its shaders to the device, so the errors
            // taken next belong to this material.
            bgfx::frame();
            for (const std::string& error : mDevice.takeErrors())
                ADD_FAILURE() << material->getName() << " at level " << level << ": " << error;
        }
        // A handle is valid even if linking failed later on. Only the device knows, so the number
        // of its programs must have grown by exactly as many as were asked for.
        EXPECT_EQ(countLinkedPrograms(), builtins + programs.size()) << "at level " << level;
        // Starts the next level with a fresh renderer, without this level's programs. `SetUp()`
        // has to follow after the last level, too, because the test framework calls `TearDown()`
        // once more.
        TearDown();
        SetUp();
    }
}
