/*
 * Times matrix products and conversions from quaternion to matrix, each next to the same loop with
 * Bullet's types. Every benchmark fills its inputs before the clock runs, then goes over the same
 * 200 elements again and again and writes into a result array that already has its full size, so
 * no allocation is measured.
 */
#include "engine/core/vecmath.h"

#include <benchmark/benchmark.h>
#include <bullet/LinearMath/btTransform.h>

#include <vector>

// A million of each, over as many as a frame's skeletons have and the first cache holds. Bullet is the reference.

static constexpr int COUNT = 200;
// 1,000,000 / 200 = 5,000 rounds. A COUNT that doesn't divide a million would make the total
// smaller.
static constexpr int ROUNDS = 1000000 / COUNT;

// Gives each element another angle, from 0 for the first to 1.99 for the last of 200.
static float turn(int i)
{
    return float(i) * 0.01f;
}

static void MatrixProduct(benchmark::State& state)
{
    std::vector<Zelk::matrix4> a, b, product(COUNT);
    for (int i = 0; i < COUNT; i++)
    {
        a.emplace_back(Zelk::quat({0, 1, 0}, turn(i)), Zelk::vec3{1, 2, 3}, Zelk::vec3{1, 1, 1});
        b.emplace_back(Zelk::quat({1, 0, 0}, turn(i)), Zelk::vec3{3, 2, 1}, Zelk::vec3{1, 1, 1});
    }
    for (auto _ : state)
        for (int round = 0; round < ROUNDS; round++)
        {
            for (int i = 0; i < COUNT; i++)
                product[i] = a[i] * b[i];
            // Makes the compiler treat the results as read after each round. Without it, rounds
            // that overwrite the same results could be merged or removed.
            benchmark::ClobberMemory();
        }
}
BENCHMARK(MatrixProduct)->Unit(benchmark::kMillisecond);

static void MatrixProduct_Reference(benchmark::State& state)
{
    // A btTransform is a 3x3 basis and an origin, so its product has no fourth row to compute.
    std::vector<btTransform> a, b, product(COUNT);
    for (int i = 0; i < COUNT; i++)
    {
        a.emplace_back(btQuaternion({0, 1, 0}, turn(i)), btVector3(1, 2, 3));
        b.emplace_back(btQuaternion({1, 0, 0}, turn(i)), btVector3(3, 2, 1));
    }
    for (auto _ : state)
        for (int round = 0; round < ROUNDS; round++)
        {
            for (int i = 0; i < COUNT; i++)
                product[i] = a[i] * b[i];
            benchmark::ClobberMemory();
        }
}
BENCHMARK(MatrixProduct_Reference)->Unit(benchmark::kMillisecond);

static void QuaternionToMatrix(benchmark::State& state)
{
    std::vector<Zelk::quat> rotations;
    std::vector<Zelk::matrix4> matrices(COUNT);
    for (int i = 0; i < COUNT; i++)
        rotations.emplace_back(Zelk::vec3{0, 1, 0}, turn(i));
    for (auto _ : state)
        for (int round = 0; round < ROUNDS; round++)
        {
            for (int i = 0; i < COUNT; i++)
                matrices[i] = Zelk::matrix4(rotations[i]);
            benchmark::ClobberMemory();
        }
}
BENCHMARK(QuaternionToMatrix)->Unit(benchmark::kMillisecond);

static void QuaternionToMatrix_Reference(benchmark::State& state)
{
    std::vector<btQuaternion> rotations;
    std::vector<btTransform> matrices(COUNT);
    for (int i = 0; i < COUNT; i++)
        rotations.emplace_back(btVector3(0, 1, 0), turn(i));
    for (auto _ : state)
        for (int round = 0; round < ROUNDS; round++)
        {
            // The origin isn't given and becomes zero, so this is a pure rotation.
            for (int i = 0; i < COUNT; i++)
                matrices[i] = btTransform(rotations[i]);
            benchmark::ClobberMemory();
        }
}
BENCHMARK(QuaternionToMatrix_Reference)->Unit(benchmark::kMillisecond);
