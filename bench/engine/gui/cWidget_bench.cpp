#include "engine/gui/cGuiManager.h"
#include "engine/gui/cGuiRendererBgfx.h"
#include "engine/gui/cMultiLabel.h"
#include "engine/gui/cSlider.h"
#include "engine/gui/cSprite.h"
#include "engine/gui/guitweens.h"
#include "engine/io/cFileManager.h"
#include "tests/support/GpuFixture.h"

#include <benchmark/benchmark.h>

using namespace Zelk;

// A full screen of widgets. The references do the same to plain arrays.

namespace
{

/// A GUI on an offscreen device, with a picture and a font of plain blocks.
struct sScreen
{
    sScreen()
    {
        gui.setTypeDirectory(eGuiResourceType::Material, "assets/engine/gui-bgfx/");
        gui.setResourceLoader(new cGuiResourceLoader_cFile);
        gui.setRenderer(new cGuiRendererBgfx(gui.getRendererStat()));
        cWidget::setGlobalMaterial("default.gmt");
        gui.setWindow({1280, 720}, {}, 160);
        gui.setRootWidget(new cWidget);
    }

    void add(cWidget* widget, int index)
    {
        widget->setPosition({float(index % 40 * 32), float(index / 40 * 32)});
        gui.getRootWidget()->addChild(widget);
    }

    static inline cOffscreenDevice& device = *new cOffscreenDevice(1280, 720);
    cFileManager files;
    cGuiManager gui;
};

constexpr int SpriteCount = 300;
constexpr int BarCount = 60;
constexpr int TweenCount = 1000;
constexpr int TreeSize = 5000;

} // namespace

static void DrawHud(benchmark::State& state)
{
    sScreen screen;
    cImage* white = screen.gui.mWhiteImage.get();
    for (int i = 0; i < SpriteCount; i++)
        screen.add(new cSprite(white), i);
    for (int i = 0; i < BarCount; i++)
        screen.add(new cSlider(white, {0, 0, 4, 2}, {0, 2, 4, 2}, eSliderType::Fill), SpriteCount + i);
    for (auto _ : state)
    {
        screen.gui.draw();
        state.PauseTiming();
        bgfx::frame();
        state.ResumeTiming();
    }
    state.counters["submissions"] = screen.gui.getStat(eGuiStat::DrawCount);
}
BENCHMARK(DrawHud)->Unit(benchmark::kMicrosecond);

static void DrawHud_QuadsAlone(benchmark::State& state)
{
    sScreen screen;
    cGuiRenderer& renderer = *screen.gui.getRenderer();
    const sGuiRenderQuad quad = {0, 0, 0, 0, 4, 4, 1, 1};
    for (auto _ : state)
    {
        renderer.begin({0, 0, 1280, 720}, {1280, 720});
        for (int i = 0; i < SpriteCount + 2 * BarCount; i++)
        {
            renderer.setTransform(eGuiTransform::Model, sGuiTransform::translation(float(i), float(i)));
            renderer.draw(&quad, 1, screen.gui.mWhiteImage.get(), {}, 1.0f,
                          screen.gui.getRootWidget()->getMaterialToUse());
        }
        renderer.end();
        state.PauseTiming();
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(DrawHud_QuadsAlone)->Unit(benchmark::kMicrosecond);

static void RunTweens(benchmark::State& state)
{
    sScreen screen;
    for (int i = 0; i < TweenCount; i++)
    {
        auto* widget = new cWidget;
        screen.add(widget, i);
        widget->runAction(new cGuiLinearTo(1e9f, cWidget::getPropertyPosition(), {100.0f, 100.0f}));
    }
    for (auto _ : state)
        screen.gui.update(0.016f);
}
BENCHMARK(RunTweens)->Unit(benchmark::kMicrosecond);

static void RunTweens_PlainArray(benchmark::State& state)
{
    std::vector<sGuiVec2> positions(TweenCount);
    float t = 0.0f;
    for (auto _ : state)
    {
        t += 0.016f / 1e9f;
        for (sGuiVec2& position : positions)
            benchmark::DoNotOptimize(position = sGuiVec2{100.0f, 100.0f} * t);
    }
}
BENCHMARK(RunTweens_PlainArray)->Unit(benchmark::kMicrosecond);

static void DropTree(benchmark::State& state)
{
    sScreen screen;
    for (auto _ : state)
    {
        state.PauseTiming();
        auto* window = new cWidget;
        screen.gui.getRootWidget()->addChild(window);
        for (int i = 0; i < TreeSize; i++)
            window->addChild(new cWidget);
        state.ResumeTiming();
        window->removeFromParent();
        screen.gui.update(0.0f);
    }
}
BENCHMARK(DropTree)->Unit(benchmark::kMicrosecond);

static void DropTree_PlainObjects(benchmark::State& state)
{
    for (auto _ : state)
    {
        state.PauseTiming();
        std::vector<std::unique_ptr<std::array<char, sizeof(cWidget)>>> objects(TreeSize);
        for (auto& object : objects)
            object = std::make_unique<std::array<char, sizeof(cWidget)>>();
        state.ResumeTiming();
        objects.clear();
    }
}
BENCHMARK(DropTree_PlainObjects)->Unit(benchmark::kMicrosecond);

static void FadeTexts(benchmark::State& state)
{
    sScreen screen;
    std::string text;
    while (text.size() < 300)
        text += "#FF8000word #BASEword ";
    std::vector<cMultiLabel*> labels;
    for (int i = 0; i < 50; i++)
    {
        labels.push_back(new cMultiLabel(text.c_str(), 200.0f, "assets/fonts/font.fnt"));
        screen.add(labels.back(), i);
    }
    float opacity = 0.0f;
    for (auto _ : state)
    {
        opacity = opacity < 0.9f ? opacity + 0.01f : 0.0f;
        for (cMultiLabel* label : labels)
            label->setOpacity(opacity);
        screen.gui.draw();
        state.PauseTiming();
        bgfx::frame();
        state.ResumeTiming();
    }
}
BENCHMARK(FadeTexts)->Unit(benchmark::kMicrosecond);
