/*
 * Checks how a pipeline text becomes frame buffers, views and commands, and how its render targets
 * get their sizes. load() parses a text into a new resource, and the tests compare the resulting
 * views, the buffers that were created and the errors that were reported. Views and frame buffers
 * keep the order of the text and are referred to by index.
 */
#include "h3d-bgfx/hbPipeline.h"

#include "h3d-bgfx/hbMaterial.h"
#include "h3d-bgfx/hbShader.h"
#include "tests/h3d-bgfx/RendererFixture.h"

using namespace h3dBgfx;

namespace
{

class Pipeline : public RendererFixture
{
protected:
    // Whether parsing succeeded is not returned; tests see it from takeErrors() and from what the
    // pipeline holds.
    static PipelineResource& load(const std::string& text)
    {
        ResourceManager& resources = *Modules::_resourceManager;
        const int handle = resources.addResource(ResourceTypes::Pipeline, "", 0, true);
        auto& pipeline = *resources.resolveHandle<PipelineResource>(handle, ResourceTypes::Pipeline);
        pipeline.load(text.data(), int(text.size()));
        return pipeline;
    }
};

} // namespace

TEST_F(Pipeline, StagesHaveTargetsFlagsAndCommands)
{
    // Has to come before load(), as the parser refuses commands it does not know. The text writes
    // it in lower case, so case does not matter in the lookup.
    PipelineResource::registerCommand("DrawNothing", nullptr, nullptr);
    const PipelineResource& pipeline =
        load("FrameBuffer GLOW { scale = 0.5 }\n"
             "View Scene {\n"
             "  Target = GLOW\n"
             "  Clear { color = true depth = false colorValue = {0.5, 0 0, 1} }\n"
             "  Discard { color0 = true depth = true }\n"
             "  DrawRenderable { context = GEOMETRY useFirstLight = true }\n"
             "  drawnothing {}\n"
             "  SetUniform { material = a.material uniform = tint value = {1, 2, 3, 4} }\n"
             "  SetUniform { material = a.material uniform = glow }\n"
             "}\n"
             "ViewGen ShadowMap { context = SHADOWMAP mapWidth = 512 }\n"
             "View Final { BindBuffer { sourceRT = GLOW sampler = glowMap bufIndex = 0 }\n"
             "             DrawQuad { material = final.material context = FINAL } }\n"
             "View Empty {}\n");
    EXPECT_EQ(takeErrors(), std::vector<std::string>());
    ASSERT_EQ(pipeline.getViews().size(), 4u);
    EXPECT_EQ(pipeline.getFeatures(), uint32_t(PipelineResource::CameraFrustum));

    const PipelineView& scene = pipeline.getViews()[0];
    // Targets are stored as indices of frame buffers, and GLOW is the first.
    EXPECT_EQ(scene.target, 0);
    // Clear and Discard add to the same flags; "depth = false" adds nothing.
    EXPECT_EQ(scene.clearFlags, BGFX_CLEAR_COLOR | BGFX_CLEAR_DISCARD_COLOR_0 | BGFX_CLEAR_DISCARD_DEPTH);
    EXPECT_EQ(scene.clearColor, (std::array{0.5f, 0.0f, 0.0f, 1.0f}));
    // Target, Clear and Discard are settings of the view, which leaves four commands.
    ASSERT_EQ(scene.commands.size(), 4u);
    EXPECT_EQ(scene.commands[0].context, ShaderContext::getID("GEOMETRY"));
    EXPECT_TRUE(scene.commands[0].useFirstLight);
    EXPECT_EQ(scene.commands[1].kind, PipelineCommand::Registered);
    EXPECT_EQ(scene.commands[3].name, "glow");
    EXPECT_EQ(scene.commands[3].values, (std::array{1.0f, 2.0f, 3.0f, 4.0f})) << "those of the command before";

    EXPECT_TRUE(pipeline.getViews()[1].generated);
    EXPECT_EQ(pipeline.getViews()[1].commands[0].mapWidth, 512);
    // A view that names no target draws to that of the camera.
    EXPECT_EQ(pipeline.getViews()[2].target, PipelineView::CAMERA_TARGET);
    EXPECT_EQ(pipeline.getViews()[2].commands[0].renderTarget, 0);
    EXPECT_EQ(pipeline.getViews()[2].commands[1].material->getName(), "final.material");
}

TEST_F(Pipeline, ABrokenTextLeavesItEmptyAndSaysWhy)
{
    // The later cases show that the name of a generator, unlike that of a command, must match in
    // case: "shadowmap" is read as an ordinary view, so "context" is taken for a command.
    const std::pair<const char*, const char*> cases[] = {
        {"/*", "Pipeline: expected */"},
        {"#else", "Pipeline preprocess failed: unexpected #else"},
        {"Window A {}", "Invalid pipeline object:Window"},
        {"FrameBuffer A", "Framebuffer expected: '{' or '['"},
        {"FrameBuffer A { colour = 1 }", "Framebuffer: invalid attribute"},
        {"FrameBuffer A { format = RGB3 }", "Unknown RenderTarget format"},
        {"FrameBuffer A { width = 1", "Framebuffer expected: '}'"},
        {"Texture A", "Texture expected: '{'"},
        {"View A", "Error in view 'A': View: expected '{'"},
        {"View A { Clear { color = true }", "Error in view 'A': View: expected '}'"},
        {"View A { Target = B }", "Error in view 'A': Reference to undefined render target in Target"},
        {"View A { Paint {} }", "Error in view 'A': Invalid Command: Paint"},
        {"View A { Clear { colorValue = 1 } }", "Error in view 'A': View Clear: expected '{'"},
        {"View A { Discard { color0 true } }", "Error in view 'A': Discard: expected '='"},
        {"View A { BindBuffer { sampler = s bufIndex = 0 } }",
         "Error in view 'A': Missing/Invalid BindBuffer attribute"},
        {"View A { DrawRenderable { useFirstLight = true } }",
         "Error in view 'A': Missing DrawRenderable attribute 'context'"},
        {"View A { DrawQuad { context = A } }", "Error in view 'A': Missing DrawQuad attribute 'material'"},
        {"View A { DrawQuad { context = A", "Error in view 'A': DrawQuad: expected '}'"},
        {"ViewGen shadowmap { context = A }", "Error in view 'shadowmap': Invalid Command: context"},
        {"ViewGen ShadowMap { }", "Error in view 'ShadowMap': Missing ViewGen ShadowMap attribute 'context'"},
    };
    for (const auto& [text, error] : cases)
    {
        // The valid frame buffer and view in front show that an error drops them too. The line
        // break lets "#else" begin a line of its own, as a preprocessor directive must.
        const PipelineResource& pipeline = load(std::string("FrameBuffer F {} View V {}\n") + text);
        EXPECT_EQ(takeErrors(), std::vector<std::string>{"Pipeline resource '': " + std::string(error)}) << text;
        EXPECT_TRUE(pipeline.getViews().empty() && !pipeline.getFrameBuffer(0)) << text;
    }
}

TEST_F(Pipeline, RenderTargetsFollowTheCamera)
{
    PipelineResource& pipeline = load("Texture COLOUR { scale = 2 }\n"
                                      "Texture DEPTH { format = D24 scale = 2 depthIsTexture = true }\n"
                                      "FrameBuffer BOTH [COLOUR, DEPTH]\n"
                                      "FrameBuffer HALF { scale = 0.5 depthBuf = true maxSamples = 4 }\n"
                                      "FrameBuffer FIXED { width = 384 height = 256 }\n");
    const auto getSizes = [&] {
        std::vector<int> sizes;
        // The first index past the end gives null, which ends the loop.
        for (int i = 0; const PipelineFrameBuffer* buffer = pipeline.getFrameBuffer(i); ++i)
        {
            EXPECT_TRUE(bgfx::isValid(buffer->handle)) << buffer->name;
            sizes.insert(sizes.end(), {buffer->createdWidth, buffer->createdHeight});
        }
        return sizes;
    };
    // The fixture's size is 320 x 240: twice that for BOTH, half for HALF, while FIXED keeps its
    // own numbers.
    EXPECT_EQ(getSizes(), (std::vector<int>{640, 480, 160, 120, 384, 256}));
    const int generation = pipeline.getParamI(H3DPipeRes::GenerationI, 0);
    pipeline.resize(101, 50);
    // Half of 101 is rounded up to 51. FIXED does not follow the camera.
    EXPECT_EQ(getSizes(), (std::vector<int>{202, 100, 51, 25, 384, 256}));
    // One resize counts once, however many buffers are made anew.
    EXPECT_EQ(pipeline.getParamI(H3DPipeRes::GenerationI, 0), generation + 1);
    EXPECT_EQ(takeErrors(), std::vector<std::string>());
}

TEST_F(Pipeline, FrameBuffersMakeDoWithTheTexturesThatExist)
{
    // NONE does not exist, and SMALL has half the size of BIG, which comes first. Both are
    // reported and left out, so the buffer is made with BIG alone and has its width of 320.
    const PipelineResource& pipeline = load("Texture BIG {}\nTexture SMALL { scale = 0.5 }\n"
                                            "FrameBuffer F [BIG, NONE, SMALL]\n");
    EXPECT_EQ(takeErrors(), (std::vector<std::string>{"Error in '': Texture 'NONE' not found for framebuffer 'F'",
                                                      "Error in '': Texture 'SMALL' size mismatch for framebuffer "
                                                      "'F'"}));
    EXPECT_EQ(pipeline.getFrameBuffer(0)->createdWidth, 320);
}
