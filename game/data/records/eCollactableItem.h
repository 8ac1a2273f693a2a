#pragma once

/// What lies about as loot. Missions can ask for those from `Water` to `Explosive`.
namespace eCollactableItem
{
enum Enum : int
{
    None = -1,
    Money, // one coin
    Water,
    Food,
    Medicine,
    Cloth,
    Metal,
    Wood,
    Tool,
    Wire,
    Explosive,
    Money5,
    Money10,
    Score1, // of survival; elsewhere these three are worthless
    Score5,
    Score10,
};
constexpr int SLOTS = 15;
} // namespace eCollactableItem

/// What an item is called; all empty for one that no mission can ask for.
struct sCollactableItem
{
    const char* name = ""; // in the mission file
    const char* singular = "";
    const char* plural = "";
};
