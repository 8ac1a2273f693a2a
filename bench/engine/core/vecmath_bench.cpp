#include "engine/core/vecmath.h"

#include <benchmark/benchmark.h>
#include <bullet/LinearMath/btTransform.h>

#include <vector>

// A million of each, over as many as a frame's skeletons have and the first cache holds. Bullet is the reference.

static constexpr int gCount = 200;
static constexpr int gRounds = 1000000 / gCount;

static float turn(int i)
{
    return float(i) * 0.01f;
}

static void MatrixProduct(benchmark::State& state)
{
    std::vector<Zelk::matrix4> a, b, product(gCount);
    for (int i = 0; i < gCount; i++)
    {
        a.emplace_back(Zelk::quat({0, 1, 0}, turn(i)), Zelk::vec3{1, 2, 3}, Zelk::vec3{1, 1, 1});
        b.emplace_back(Zelk::quat({1, 0, 0}, turn(i)), Zelk::vec3{3, 2, 1}, Zelk::vec3{1, 1, 1});
    }
    for (auto _ : state)
        for (int round = 0; round < gRounds; round++)
        {
            for (int i = 0; i < gCount; i++)
                product[i] = a[i] * b[i];
            benchmark::ClobberMemory();
        }
}
BENCHMARK(MatrixProduct)->Unit(benchmark::kMillisecond);

static void MatrixProduct_Reference(benchmark::State& state)
{
    std::vector<btTransform> a, b, product(gCount);
    for (int i = 0; i < gCount; i++)
    {
        a.emplace_back(btQuaternion({0, 1, 0}, turn(i)), btVector3(1, 2, 3));
        b.emplace_back(btQuaternion({1, 0, 0}, turn(i)), btVector3(3, 2, 1));
    }
    for (auto _ : state)
        for (int round = 0; round < gRounds; round++)
        {
            for (int i = 0; i < gCount; i++)
                product[i] = a[i] * b[i];
            benchmark::ClobberMemory();
        }
}
BENCHMARK(MatrixProduct_Reference)->Unit(benchmark::kMillisecond);

static void QuaternionToMatrix(benchmark::State& state)
{
    std::vector<Zelk::quat> rotations;
    std::vector<Zelk::matrix4> matrices(gCount);
    for (int i = 0; i < gCount; i++)
        rotations.emplace_back(Zelk::vec3{0, 1, 0}, turn(i));
    for (auto _ : state)
        for (int round = 0; round < gRounds; round++)
        {
            for (int i = 0; i < gCount; i++)
                matrices[i] = Zelk::matrix4(rotations[i]);
            benchmark::ClobberMemory();
        }
}
BENCHMARK(QuaternionToMatrix)->Unit(benchmark::kMillisecond);

static void QuaternionToMatrix_Reference(benchmark::State& state)
{
    std::vector<btQuaternion> rotations;
    std::vector<btTransform> matrices(gCount);
    for (int i = 0; i < gCount; i++)
        rotations.emplace_back(btVector3(0, 1, 0), turn(i));
    for (auto _ : state)
        for (int round = 0; round < gRounds; round++)
        {
            for (int i = 0; i < gCount; i++)
                matrices[i] = btTransform(rotations[i]);
            benchmark::ClobberMemory();
        }
}
BENCHMARK(QuaternionToMatrix_Reference)->Unit(benchmark::kMillisecond);
