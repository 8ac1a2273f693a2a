#include "h3d-bgfx/hbScene.h"

#include <benchmark/benchmark.h>

#include <deque>
#include <random>

// 10,000 boxes of a town against the volumes of one render: a camera, and a light with its shadow cascades. A plain
// loop over boxes and planes is the reference.

using namespace h3dBgfx;

namespace
{

struct Town
{
    Town()
    {
        std::mt19937 random(1);
        std::uniform_real_distribution<float> place(-500.0f, 500.0f), size(0.5f, 5.0f);
        for (int i = 0; i < 10000; i++)
        {
            const Vec3f center{place(random), size(random), place(random)};
            const Vec3f half{size(random), size(random), size(random)};
            boxes.push_back({center - half, center + half});
            nodes.emplace_back(SceneNodeTypes::Mesh);
            scene.updateRenderableNode(scene.addRenderableNode(&nodes.back(), nullptr, 0, 0), boxes.back());
        }
        for (int i = 0; i < 8; i++)
        {
            Frustum frustum;
            const Matrix4f eye = Matrix4f::compose({0, 20, 0}, Vec3f{-10, 0, 0}, {1, 1, 1});
            if (i == 0)
                frustum.buildViewFrustum(eye, 60.0f, 1.6f, 0.5f, 500.0f);
            else
                frustum.buildBoxFrustum(Matrix4f::compose({0, 0, -20.0f * float(i)}, Vec3f{50, 30, 0}, {1, 1, 1}),
                                        -20.0f * float(i), 20.0f * float(i), -20.0f * float(i), 20.0f * float(i),
                                        300.0f, -300.0f);
            list.add(frustum.planes, 0);
        }
    }

    Scene scene;
    std::deque<SceneNode> nodes;
    std::vector<BoundingBox> boxes;
    sFrustumList list;
};

} // namespace

static void CollectRenderables(benchmark::State& state)
{
    Town town;
    for (auto _ : state)
        town.scene.collectRenderables(town.list, 0);
    state.counters["visible"] = double(town.scene.getVisibleRenderables().size());
}
BENCHMARK(CollectRenderables)->Unit(benchmark::kMicrosecond);

static void CollectRenderables_Reference(benchmark::State& state)
{
    Town town;
    std::vector<VisibleRenderable> visible;
    for (auto _ : state)
    {
        visible.clear();
        for (size_t i = 0; i < town.boxes.size(); i++)
        {
            const BoundingBox& box = town.boxes[i];
            uint32_t bits = 0;
            for (int j = 0; j < town.list.size(); j++)
            {
                bool isInside = true;
                for (int p = 6 * j; p < 6 * j + 6 && isInside; p++)
                {
                    const Plane& plane = town.list.planes[p];
                    isInside = !(plane.distanceTo({plane.normal.x > 0.0f ? box.min.x : box.max.x,
                                                   plane.normal.y > 0.0f ? box.min.y : box.max.y,
                                                   plane.normal.z > 0.0f ? box.min.z : box.max.z}) > 0.0f);
                }
                bits |= uint32_t(isInside) << j;
            }
            if (bits)
                visible.push_back({SceneNodeTypes::Mesh, bits, &town.nodes[i]});
        }
    }
    state.counters["visible"] = double(visible.size());
}
BENCHMARK(CollectRenderables_Reference)->Unit(benchmark::kMicrosecond);
