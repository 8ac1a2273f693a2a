/*
 * Draws a car's run as a picture from above, the map's tolls in grey and the path over them. Steps
 * are only stored while the run lasts; drawing turns them into pixels afterwards. Ground and trail
 * share one scale with the world's origin in the middle, so 1200 pixels at 3 a metre cover 400
 * metres a side.
 */
#include "tests/player/cTrail.h"

#include "tests/support/GpuFixture.h"

using namespace Zelk;

static constexpr int SIDE = 1200;    // pixels
static constexpr float SCALE = 3.0f; // pixels a metre
static constexpr float FAST = 20.0f; // metres a second
static constexpr int PAINFUL = 10;   // of health, at once

static void paint(sPicture& chart, int x, int y, int radius, const vec3& colour)
{
    // Clipped to the chart, so a place beyond the edge paints nothing or only what reaches inside.
    for (int row = std::max(y - radius, 0); row <= std::min(y + radius, SIDE - 1); row++)
        for (int column = std::max(x - radius, 0); column <= std::min(x + radius, SIDE - 1); column++)
            std::ranges::copy(std::array{colour.x, colour.y, colour.z}, &chart.rgba[4 * (row * SIDE + column)]);
}

void cTrail::follow(const cActorVehicle& car, int timesStuck)
{
    mSteps.push_back({car.getPosition(), car.getSpeed(), car.getHealth(), timesStuck});
}

void cTrail::draw(const cRoadMap& map, const std::string& file) const
{
    sPicture chart{SIDE, SIDE, std::vector<uint8_t>(4 * SIDE * SIDE, 255)};
    for (int y = 0; y < SIDE; y++)
        for (int x = 0; x < SIDE; x++)
        {
            const float toll = map.getToll(vec3{float(x - SIDE / 2), 0.0f, float(y - SIDE / 2)} * (1.0f / SCALE));
            // The root keeps high tolls apart: 0 gives white, 100 gives 255 / 2.5 = 102.
            const float grey = 255.0f / (1.0f + 0.15f * std::sqrt(std::max(toll, 0.0f)));
            paint(chart, x, y, 0, {grey, grey, grey});
        }

    // Each step is compared with the one before, so the first is not painted. Later marks cover
    // earlier ones.
    for (size_t i = 1; i < mSteps.size(); i++)
    {
        const sStep &step = mSteps[i], &before = mSteps[i - 1];
        const int x = SIDE / 2 + int(step.place.x * SCALE), y = SIDE / 2 + int(step.place.z * SCALE);
        paint(chart, x, y, 0, mix(vec3{255, 128, 0}, vec3{0, 160, 0}, saturate(step.speed / FAST)));
        if (before.health - step.health >= PAINFUL)
            paint(chart, x, y, 2, {255, 0, 0});
        if (step.timesStuck > before.timesStuck)
            paint(chart, x, y, 4, {0, 0, 255});
    }
    chart.save(file);
}
