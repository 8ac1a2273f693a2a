/*
 * Builds screens of widgets on a device that renders nothing and measures the CPU time of drawing
 * a HUD, running tweens, dropping a widget tree and fading texts. Each benchmark makes its own
 * screen with its own GUI, while the device is shared by all of them. The HUD also keeps a list of
 * the submissions its widgets should lead to, which its reference replays directly through bgfx.
 * The other references are plain objects, plain memory blocks and the same texts with constant
 * opacity.
 */
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRendererBgfx.h"
#include "engine/gui/guitweens.h"
#include "engine/gui/text/cFont.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/text/cMultiLabel.h"
#include "engine/gui/widgets/cSlider.h"
#include "engine/gui/widgets/cSprite.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

#include <benchmark/benchmark.h>

#include <optional>

using namespace Zelk;

// Screens full of widgets. The references do the same by hand.

namespace
{

/// A GUI on an offscreen device, with the game's pictures.
struct sScreen
{
    sScreen()
    {
        gui.setTypeDirectory(eGuiResourceType::Material, "engine/gui-bgfx/");
        gui.setResourceLoader(new cGuiResourceLoader_cFile);
        gui.setRenderer(new cGuiRendererBgfx(gui.getRendererStat()));
        cWidget::setGlobalMaterial("default.gmt");
        gui.setWindow({1280, 720}, {}, 160);
        gui.setRootWidget(new cWidget);
    }

    void add(cWidget* widget, int index)
    {
        // A grid of 40 columns, 32 apart, fills the width of 1280. Index 85 is column 5 of row 2
        // and lands at (160, 64).
        widget->setPosition({float(index % 40 * 32), float(index / 40 * 32)});
        gui.getRootWidget()->addChild(widget);
    }

    /// Only the CPU's part of a frame is measured.
    void measure(benchmark::State& state, const std::function<void()>& draw)
    {
        for (auto _ : state)
        {
            draw();
            // The frame has to end in each iteration, because that gives back the transient vertex
            // memory the drawing took, but it stays out of the time.
            state.PauseTiming();
            bgfx::frame();
            state.ResumeTiming();
        }
    }

    // Created once for the whole program and never deleted, so screens can come and go on it. With
    // the Noop renderer, bgfx accepts the calls but draws nothing.
    static inline cOffscreenDevice& device = *new cOffscreenDevice(1280, 720, bgfx::RendererType::Noop);
    // Declared before the GUI, so it is there first and goes last.
    sGameContent content;
    cGuiManager gui;
};

/// What the player sees over sixty zombies: five pictures and a health bar each, and forty numbers.
struct sHud : sScreen
{
    // Makes 60 * 5 pictures, 60 bars and 40 labels, 400 widgets in all. With 1, 2 and 5 quads each
    // they come to 300 + 120 + 200 = 620 quads.
    static constexpr int ZOMBIES = 60, NUMBERS = 40;

    /// What the graphics device gets: quads with one texture.
    struct sSubmission
    {
        const cImageBgfx* image;
        uint32_t quads;
    };

    sHud()
    {
        const shared_ptr<cFont> font = gui.load<cFont>(eGuiResourceType::Font, "fonts/numbers.fnt");
        for (int i = 0; i < ZOMBIES; i++)
        {
            // The order of the widgets matters: neighbours with the same texture share a
            // submission, so another order can change the number of submissions.
            for (const char* picture : {"indicator.png", "tick.png", "mission_talk.png", "o2.png", "camera.png"})
            {
                auto* sprite = new cSprite((std::string("images/") + picture).c_str());
                put(sprite, i, sprite->getImage(), 1);
            }
            auto* bar = new cSlider("images/health_bar.png", {0, 16, 128, 16}, {0, 0, 128, 16}, eSliderType::Fill);
            // Fills the bars to different degrees, from 0 for the first zombie to 59/60 for the
            // last.
            bar->setValue(float(i) / ZOMBIES);
            put(bar, i, bar->getImage(), 2);
            if (i < NUMBERS)
                put(new cLabel("12:34", font.get()), i, font->getImage(), 5);
        }
    }

    // Adds the widget and notes the quads it is expected to draw. The caller has to give the right
    // number, five for the text "12:34", because the reference sizes its vertex copy by it.
    void put(cWidget* widget, int zombie, const cImage* image, uint32_t quads)
    {
        // Ten zombies in a row, 128 apart, with 110 between rows: zombie 23 is at (444, 280). All
        // widgets of one zombie get the same position.
        widget->setPosition({float(60 + zombie % 10 * 128), float(60 + zombie / 10 * 110)});
        gui.getRootWidget()->addChild(widget);
        const auto* texture = static_cast<const cImageBgfx*>(image);
        // Compares texture handles and not images, so different pictures on one texture are
        // counted as one submission. Only the last entry is looked at: a texture that returns
        // after another one starts a new submission.
        if (submissions.empty() || submissions.back().image->getTexture().idx != texture->getTexture().idx)
            submissions.push_back({texture, 0});
        submissions.back().quads += quads;
    }

    std::vector<sSubmission> submissions;
};

constexpr int TWEEN_COUNT = 1000;
constexpr int TREE_SIZE = 5000;

} // namespace

static void Hud(benchmark::State& state)
{
    sHud hud;
    hud.measure(state, [&] { hud.gui.draw(); });
    // The GUI's own count from the last draw. It should equal the number the reference reports; if
    // not, the two no longer do the same work.
    state.counters["submissions"] = hud.gui.getStat(eGuiStat::DrawCount);
}
BENCHMARK(Hud)->Unit(benchmark::kMicrosecond);

/// The same submissions, straight to the graphics device: the same vertices, textures, uniforms and state.
static void Hud_Reference(benchmark::State& state)
{
    sHud hud;
    bgfx::VertexLayout layout;
    // The layout takes 8 + 4 + 8 = 20 bytes for a vertex. It has to agree with sGuiVertex, whose
    // size is used for the copies below.
    layout.begin()
        .add(bgfx::Attrib::Position, 2, bgfx::AttribType::Float)
        .add(bgfx::Attrib::Color0, 4, bgfx::AttribType::Uint8, true)
        .add(bgfx::Attrib::TexCoord0, 2, bgfx::AttribType::Float)
        .end();

    // The vertices of a frame lie one behind the other.
    uint32_t vertexCount = 0;
    for (const auto& submission : hud.submissions)
        vertexCount += submission.quads * 4;
    std::vector<sGuiVertex> vertices(vertexCount);
    bgfx::TransientVertexBuffer first;
    // One vertex is taken as a marker before the GUI draws. The GUI's vertices then follow it in
    // the same buffer, so they begin one vertex after first.data.
    bgfx::allocTransientVertexBuffer(&first, 1, layout);
    hud.gui.draw();
    // Has to happen before bgfx::frame, since transient memory belongs to the current frame only.
    std::memcpy(vertices.data(), first.data + sizeof(sGuiVertex), vertexCount * sizeof(sGuiVertex));
    bgfx::frame();

    std::vector<uint16_t> indices;
    // Two triangles for each quad: quad 1 gives 4, 5, 6, 7, 6, 5. The highest index is 4096 * 4 -
    // 1 = 16383, which fits 16 bits. A single submission can't have more than 4,096 quads.
    for (uint32_t quad = 0; quad < 4096; quad++)
        for (uint32_t corner : {0, 1, 2, 3, 2, 1})
            indices.push_back(uint16_t(quad * 4 + corner));
    const auto indexBuffer = bgfx::createIndexBuffer(bgfx::copy(indices.data(), uint32_t(indices.size() * 2)));
    const auto sampler = bgfx::createUniform("u_sampler0", bgfx::UniformType::Sampler);
    const auto color = bgfx::createUniform("u_color", bgfx::UniformType::Vec4);
    const auto color2 = bgfx::createUniform("u_color2", bgfx::UniformType::Vec4);
    const auto& material = *static_cast<cGuiMaterialBgfx*>(hud.gui.getRootWidget()->_getMaterialToUse());
    const float colorValue[4] = {2, 2, 2, 1}, color2Value[4] = {1, 1, 1, 1};
    // Maps the window to clip space: x from 0 to 1280 becomes -1 to 1, and so does y from 0 to
    // 720. The middle, (640, 360), becomes (0, 0).
    const float matrix[16] = {2 / 1280.0f, 0, 0, 0, 0, 2 / 720.0f, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};

    hud.measure(state, [&] {
        const sGuiVertex* vertex = vertices.data();
        // Local to the draw, because the index that setTransform returns is valid only within the
        // frame.
        std::optional<uint32_t> uploadedMatrix;
        for (const auto& [image, quads] : hud.submissions)
        {
            bgfx::TransientVertexBuffer buffer;
            // If the frame's transient memory can't hold the whole submission, the rest of the
            // draw is left out.
            if (bgfx::getAvailTransientVertexBuffer(quads * 4, layout) < quads * 4)
                return;
            bgfx::allocTransientVertexBuffer(&buffer, quads * 4, layout);
            std::memcpy(buffer.data, vertex, buffer.size);
            vertex += quads * 4;
            bgfx::setVertexBuffer(0, &buffer);
            // Always starts at index 0, since the indices count from the start of the vertex
            // buffer set just before.
            bgfx::setIndexBuffer(indexBuffer, 0, quads * 6);
            bgfx::setTexture(0, sampler, image->getTexture(), image->getSamplerFlags());
            if (uploadedMatrix)
            {
                bgfx::setTransform(*uploadedMatrix);
            }
            else // the colours hold for the next submissions, too
            {
                uploadedMatrix = bgfx::setTransform(matrix);
                bgfx::setUniform(color, colorValue);
                bgfx::setUniform(color2, color2Value);
            }
            bgfx::setState(material.getBlendState() | BGFX_STATE_WRITE_RGB | BGFX_STATE_WRITE_A);
            bgfx::submit(cGuiRendererBgfx::VIEW, material.getProgram());
        }
    });
    state.counters["submissions"] = double(hud.submissions.size());
    // The device outlives this function, which the library may call several times, so the handles
    // have to be given back here.
    bgfx::destroy(indexBuffer);
    for (const bgfx::UniformHandle uniform : {sampler, color, color2})
        bgfx::destroy(uniform);
}
BENCHMARK(Hud_Reference)->Unit(benchmark::kMicrosecond);

static void Tweens(benchmark::State& state)
{
    sScreen screen;
    for (int i = 0; i < TWEEN_COUNT; i++)
    {
        auto* widget = new cWidget;
        screen.add(widget, i);
        // With steps of 0.016 the tweens don't get near 1e9 during a run, so all thousand stay
        // active.
        widget->runAction(new cGuiLinearTo(1e9f, cWidget::getPropertyPosition(), {100.0f, 100.0f}));
    }
    for (auto _ : state)
        screen.gui.update(0.016f);
}
BENCHMARK(Tweens)->Unit(benchmark::kMicrosecond);

/// Objects that do nothing but move a point.
static void Tweens_Reference(benchmark::State& state)
{
    struct sMover
    {
        virtual ~sMover() = default;
        // Virtual, so that each step costs an indirect call.
        virtual void step(float dt)
        {
            elapsed += dt;
            position = sGuiVec2{100.0f, 100.0f} * std::min(elapsed / 1e9f, 1.0f);
        }
        float elapsed = 0.0f;
        sGuiVec2 position;
    };
    std::vector<std::unique_ptr<sMover>> movers(TWEEN_COUNT);
    // Hides the new pointers from the optimizer, which might otherwise work out the type and call
    // step directly.
    for (auto& mover : movers)
        benchmark::DoNotOptimize(mover = std::make_unique<sMover>());
    for (auto _ : state)
        for (auto& mover : movers)
            mover->step(0.016f);
}
BENCHMARK(Tweens_Reference)->Unit(benchmark::kMicrosecond);

static void DropTree(benchmark::State& state)
{
    sScreen screen;
    for (auto _ : state)
    {
        state.PauseTiming();
        auto* window = new cWidget;
        screen.gui.getRootWidget()->addChild(window);
        for (int i = 0; i < TREE_SIZE; i++)
            window->addChild(new cWidget);
        state.ResumeTiming();
        // The update is timed together with the removal, so work that the removal leaves for the
        // next update is counted too.
        window->removeFromParent();
        screen.gui.update(0.0f);
    }
}
BENCHMARK(DropTree)->Unit(benchmark::kMicrosecond);

static void DropTree_Reference(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        // Blocks of a widget's size, allocated one by one, so that clearing them shows what
        // freeing the memory alone costs.
        std::vector<std::unique_ptr<std::array<char, sizeof(cWidget)>>> objects(TREE_SIZE);
        for (auto& object : objects)
            object = std::make_unique<std::array<char, sizeof(cWidget)>>();
        state.ResumeTiming();
        objects.clear();
    }
}
BENCHMARK(DropTree_Reference)->Unit(benchmark::kMicrosecond);

/// Fifty coloured texts; the reference are the same ones at rest.
static void drawTexts(benchmark::State& state, float fadedPerFrame)
{
    sScreen screen;
    std::string text;
    // Each piece has 22 characters and two changes of colour; 14 pieces make 308 characters.
    while (text.size() < 300)
        text += "#FF8000word #BASEword ";
    std::vector<cMultiLabel*> labels;
    for (int i = 0; i < 50; i++)
    {
        labels.push_back(new cMultiLabel(text.c_str(), 200.0f, "fonts/font.fnt"));
        screen.add(labels.back(), i);
    }
    float opacity = 0.5f;
    screen.measure(state, [&] {
        // Rises with each frame until it has reached 0.9, then starts again from 0. With a step of
        // 0 it stays at 0.5, so setOpacity gets the same value each time.
        opacity = opacity < 0.9f ? opacity + fadedPerFrame : 0.0f;
        for (cMultiLabel* label : labels)
            label->setOpacity(opacity);
        screen.gui.draw();
    });
}

static void FadeTexts(benchmark::State& state)
{
    drawTexts(state, 0.01f);
}
BENCHMARK(FadeTexts)->Unit(benchmark::kMicrosecond);

static void FadeTexts_Reference(benchmark::State& state)
{
    drawTexts(state, 0.0f);
}
BENCHMARK(FadeTexts_Reference)->Unit(benchmark::kMicrosecond);
