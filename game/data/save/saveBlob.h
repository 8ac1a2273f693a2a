#pragma once

#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"
#include "game/data/save/cUserData.h"

#include <tuple>

/// How the values of a save game lie in its blob. One description of each record serves reading and writing:
///
///     writeChunk(blob, WEAPONS, currentWeapon, weapons);
///     read(chunk, currentWeapon, weapons);
///
/// A number is itself and a flag a 32-bit number. An array is its elements, a list its length and its elements, a
/// record its `fields`. What lies past the end of a chunk reads as 0, and a list ends there.
namespace saveBlob
{

inline constexpr char NAME[] = "UserData"; // in the settings store and in the cloud

enum eChunk : uint32_t
{
    CLOUD = Zelk::chunkTag("CLOU"),
    AD_CONSENT = Zelk::chunkTag("ADSC"),
    CURRENCY = Zelk::chunkTag("CURR"),
    PROGRESS = Zelk::chunkTag("PROG"),
    ACTORS = Zelk::chunkTag("ACTR"),
    VEHICLES = Zelk::chunkTag("VHCI"),
    WEAPONS = Zelk::chunkTag("WEPN"),
    STORY_STATISTICS = Zelk::chunkTag("STAT"),
    KILLEMALL = Zelk::chunkTag("KILL"),
    SURVIVAL = Zelk::chunkTag("SURV"),
    FREEROAM_MAP = Zelk::chunkTag("ROAM"),
    GLOBAL_STATISTICS = Zelk::chunkTag("GSTA"),
    CONTROLS = Zelk::chunkTag("CTRL"),
    FREEROAM_RECORDS = Zelk::chunkTag("FRER"),
    RESET_STORIES = Zelk::chunkTag("RSET"),
};

template <class T, class Record>
concept Is = std::same_as<std::remove_const_t<T>, Record>;

// In the order of the blob.
// clang-format off
auto fields(Is<cUserData::sIDSet> auto& set)         { return std::tie(set.bits); }
auto fields(Is<cUserData::sMissionSlot> auto& slot)  { return std::tie(slot.counter, slot.activeID, slot.lastActiveID); }
auto fields(Is<sActorInfo> auto& actor)              { return std::tie(actor.id, actor.value); }
auto fields(Is<sUserVehicleInfo> auto& vehicle)      { return std::tie(vehicle.id, vehicle.levels); }
auto fields(Is<sUserWeaponInfo> auto& weapon)        { return std::tie(weapon.id, weapon.level); }
auto fields(Is<sUserMapKillemallInfo> auto& map)     { return std::tie(map.id, map.stars, map.bestTime); }
auto fields(Is<sUserMapSurvivalInfo> auto& map)      { return std::tie(map.id, map.bestWave, map.bestScore); }
auto fields(Is<sUserMapFreeroamInfo> auto& map)      { return std::tie(map.id, map.bestKills); }
// clang-format on

template <class T>
concept List = requires(T list)
{
    list.clear();
};

template <class T>
void read(Zelk::cChunkReader& chunk, T& value, auto&... more)
{
    if constexpr (std::same_as<T, bool>)
    {
        value = chunk.readInt32(0) != 0;
    }
    else if constexpr (std::is_arithmetic_v<T>)
    {
        if (!chunk.readRaw(&value, sizeof value))
            value = 0;
    }
    else if constexpr (List<T>)
    {
        value.clear();
        for (int count = chunk.readInt32(0); count > 0 && chunk.getChunkRemaining() >= sizeof(int32_t); count--)
            read(chunk, value.emplace_back());
    }
    else if constexpr (std::ranges::range<T>)
    {
        for (auto& element : value)
            read(chunk, element);
    }
    else
    {
        std::apply([&](auto&... field) { read(chunk, field...); }, fields(value));
    }
    (read(chunk, more), ...);
}

template <class T>
T read(Zelk::cChunkReader& chunk)
{
    T value;
    read(chunk, value);
    return value;
}

template <class T>
void write(Zelk::cChunkWriter& chunk, const T& value, const auto&... more)
{
    if constexpr (std::same_as<T, bool>)
    {
        chunk.writeInt32(value);
    }
    else if constexpr (std::is_arithmetic_v<T>)
    {
        chunk.writeRaw(&value, sizeof value);
    }
    else if constexpr (std::ranges::range<T>)
    {
        if constexpr (List<T>)
            chunk.writeInt32(int32_t(value.size()));
        for (const auto& element : value)
            write(chunk, element);
    }
    else
    {
        std::apply([&](const auto&... field) { write(chunk, field...); }, fields(value));
    }
    (write(chunk, more), ...);
}

void writeChunk(Zelk::cChunkWriter& blob, eChunk tag, const auto&... values)
{
    blob.writeChunkBegin(tag);
    write(blob, values...);
    blob.writeChunkEnd();
}

/// Calls `visit(tag, reader)` inside each chunk of a blob.
void forEachChunk(const void* blob, uint32_t size, auto visit)
{
    Zelk::cChunkReader reader(blob, size, true);
    reader.readInt32(0); // unused
    for (uint32_t tag; reader.readChunkBegin(&tag, nullptr); reader.readChunkEnd())
        visit(tag, reader);
}

} // namespace saveBlob
