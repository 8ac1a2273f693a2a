/*
 * Measures building a collision shape from a wavy surface, through BulletShapeStaticConcave and
 * through Bullet's own mesh shape. The surface is made once before the clock runs; each iteration
 * builds a shape and destroys it.
 */
#include "engine/physics/BulletShape.h"

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>

#include <benchmark/benchmark.h>

// A collision mesh of 20,000 triangles, as a level may load it. The reference is Bullet's search tree alone; the rest
// is the knowledge of inner edges.

using namespace Zelk;

namespace
{

struct sSurface
{
    sSurface()
    {
        // 101 x 101 vertices enclose 100 x 100 cells of two triangles each.
        constexpr int SIDE = 101;
        for (int i = 0; i < SIDE * SIDE; i++)
        {
            const float x = float(i % SIDE), z = float(i / SIDE);
            vertices.emplace_back(x, std::sin(x * 0.3f) + std::sin(z * 0.2f), z);
            // The last column and the last row start no cell. Vertex 0 gives the triangles 0, 101,
            // 1 and 1, 101, 102, which share the edge from 1 to 101.
            if (i % SIDE + 1 < SIDE && i / SIDE + 1 < SIDE)
                indices.insert(indices.end(), {i, i + SIDE, i + 1, i + 1, i + SIDE, i + SIDE + 1});
        }
    }

    std::vector<btVector3> vertices;
    std::vector<int> indices;
};

} // namespace

static void CollisionMesh(benchmark::State& state)
{
    const sSurface surface;
    for (auto _ : state)
    {
        BulletShapeStaticConcave shape;
        shape.setData(surface.vertices, surface.indices);
    }
}
BENCHMARK(CollisionMesh)->Unit(benchmark::kMillisecond);

static void CollisionMesh_Reference(benchmark::State& state)
{
    sSurface surface;
    for (auto _ : state)
    {
        // Bullet keeps pointers to these arrays and doesn't copy them, so the surface has to
        // outlive the mesh.
        btTriangleIndexVertexArray mesh(int(surface.indices.size() / 3), surface.indices.data(), 3 * sizeof(int),
                                        int(surface.vertices.size()), surface.vertices.data()->m_floats,
                                        sizeof(btVector3));
        const btBvhTriangleMeshShape shape(&mesh, true);
    }
}
BENCHMARK(CollisionMesh_Reference)->Unit(benchmark::kMillisecond);
