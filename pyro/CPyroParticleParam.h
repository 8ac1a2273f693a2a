#pragma once

#include "pyro/CArchive.h"

#include <array>
#include <vector>

namespace PyroParticles
{

/// A number that changes along a life: keys at positions from 0 to 1, and straight lines between them.
class CPyroParticleParam
{
public:
    void read(Engine::CArchive& file);
    static void skip(Engine::CArchive& file, int count);

    float at(float position) const; // 0 without keys
    void scale(float factor);

private:
    struct sKey
    {
        float position, value;
    };
    std::vector<sKey> mKeys;
};

/// A colour that changes along a life.
class CPyroParticleColorParam
{
public:
    using tColor = std::array<float, 4>; // red, green, blue, alpha: 0 to 1

    void read(Engine::CArchive& file);
    tColor at(float position) const; // white without keys

private:
    struct sKey
    {
        float position;
        tColor color;
    };
    std::vector<sKey> mKeys;
};

} // namespace PyroParticles
