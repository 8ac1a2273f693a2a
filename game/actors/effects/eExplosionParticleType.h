#pragma once

/// The looks of "particles/meshExplosion.json".
namespace eExplosionParticleType
{
enum Enum : int
{
    Small = 0,
    Normal = 1,
    Smoke = 2,
    Count = 3,
};
}
