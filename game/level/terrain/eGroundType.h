#pragma once

/// What a wheel or a foot stands on.
namespace eGroundType
{
enum Enum : int
{
    None = 0,
    Snow = 1,
    Sand = 2,
    Grass = 3,
    Rock = 4,
    Asphalt = 5,
    Water = 6, // never the terrain's answer: for wheels below the water level
};
}
