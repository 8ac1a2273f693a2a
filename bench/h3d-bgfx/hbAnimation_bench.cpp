/*
 * Times animation controllers on a crowd that shares one animation, beside plain matrix copies for
 * as many parts. The crowd points the engine's global modules at its own members, writes the
 * animation file in memory, loads it and gives each figure a controller with twelve parts. In the
 * timed loop a controller gets a new time and then poses its parts.
 */
#include "h3d-bgfx/hbAnimation.h"
#include "h3d-bgfx/hbModules.h"
#include "tests/h3d-bgfx/BinaryFile.h"

#include <benchmark/benchmark.h>

#include <deque>

// 300 figures of 12 stiff parts take their pose of this frame from 100 key frames. The reference copies one matrix a
// part.

using namespace h3dBgfx;

namespace
{

constexpr int FIGURE_COUNT = 300, PART_COUNT = 12, FRAME_COUNT = 100;

// A minimal node: its name matches a part in the animation file, and `getANRelTransRef` hands out
// the transform itself for the pose to be written into.
class Part : public IAnimatableNode
{
public:
    explicit Part(int number) : name("part" + std::to_string(number)) {}
    const std::string& getANName() const override { return name; }
    IAnimatableNode* getANParent() const override { return nullptr; }
    Matrix4f& getANRelTransRef() override { return transform; }

    std::string name;
    Matrix4f transform;
};

struct Crowd
{
    Crowd()
    {
        Modules::_engineLog = &log;
        Modules::_engineConfig = &config;
        Modules::_statManager = &stats;
        config.nearestKeyFrames = true;

        BinaryFile file;
        file.put(0x41443348, 2, PART_COUNT, FRAME_COUNT);
        for (int part = 0; part < PART_COUNT; part++)
        {
            file.name("part" + std::to_string(part));
            for (int frame = 0; frame < FRAME_COUNT; frame++)
                file.put(Quaternion(), Vec3f{float(frame), float(part), 0}, Vec3f{1, 1, 1});
        }
        animation.load(file.bytes.data(), int(file.bytes.size()));
        for (int i = 0; i < FIGURE_COUNT; i++)
        {
            controllers.emplace_back();
            for (int part = 0; part < PART_COUNT; part++)
            {
                // A deque does not move its elements when it grows at the end, so the pointers
                // given to the controllers stay valid; a growing vector would break them.
                parts.emplace_back(part);
                controllers.back().registerNode(&parts.back());
            }
            controllers.back().setupAnimStage(0, &animation, 0, "", false);
        }
    }
    ~Crowd()
    {
        // The globals point into this crowd and must not outlive it, as each benchmark makes its
        // own.
        Modules::_engineLog = nullptr;
        Modules::_engineConfig = nullptr;
        Modules::_statManager = nullptr;
    }

    EngineLog log;
    EngineConfig config;
    StatManager stats;
    AnimationResource animation{"walk.anim", 0};
    std::deque<Part> parts;
    std::deque<AnimationController> controllers;
};

} // namespace

static void Animate(benchmark::State& state)
{
    Crowd crowd;
    float time = 0.0f;
    for (auto _ : state)
    {
        for (AnimationController& controller : crowd.controllers)
        {
            // Time runs on from figure to figure: neighbours are 0.37 apart, and a round of 300
            // advances it by 111.
            controller.setAnimParams(0, time += 0.37f, 1.0f);
            controller.animate(false);
        }
        time = time > 10000.0f ? 0.0f : time;
    }
}
BENCHMARK(Animate)->Unit(benchmark::kMicrosecond);

static void Animate_Reference(benchmark::State& state)
{
    Crowd crowd;
    std::vector<Matrix4f> poses(PART_COUNT * FRAME_COUNT);
    for (auto _ : state)
    {
        size_t pose = 0;
        for (Part& part : crowd.parts)
        {
            // 3,600 parts share 1,200 matrices: the index wraps to 0 after 1199, and each matrix
            // is read three times a round.
            part.transform = poses[pose = pose + 1 < poses.size() ? pose + 1 : 0];
            benchmark::DoNotOptimize(part.transform);
        }
    }
}
BENCHMARK(Animate_Reference)->Unit(benchmark::kMicrosecond);
