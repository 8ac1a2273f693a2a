/*
 * Reads the settings of explosions from a JSON file into one description for each type. The names
 * of the top-level objects are type numbers; `readExplosionDescs` checks them and lets `readDesc`
 * fill the matching entry. Every key is optional, and one that is absent leaves the field as it
 * was.
 */
#include "game/actors/effects/sExplosionDesc.h"

#include "engine/core/cLogger.h"
#include "engine/io/cJsonFile.h"

using namespace Zelk;

namespace
{

// The field's own type picks the conversion at compile time, and whatever is not a vector, bool or
// int is read as a float. A new field of another type therefore needs a branch of its own here.
// Vectors are arrays of three numbers.
template <class T>
void read(json_node object, const std::string& key, T& value)
{
    const json_node node = object.child(key.c_str());
    if (!node)
        return;
    if constexpr (std::is_same_v<T, vec3>)
        value = {node.child(0).toFloat(), node.child(1).toFloat(), node.child(2).toFloat()};
    else if constexpr (std::is_same_v<T, bool>)
        value = node.toBool();
    else if constexpr (std::is_same_v<T, int>)
        value = node.toInt();
    else
        value = node.toFloat();
}

/// The keys of the four kinds differ in how they begin: "SmokeLife", "DebrisLife", "SparkLife", "SparkTrailLife".
void readCubes(json_node object, const std::string& kind, sExplosionDesc::sCubes& cubes)
{
    // Keys are put together from the kind and a common ending: "Smoke" and "StartVelXZ" give
    // "SmokeStartVelXZ". A changed ending changes the key of all four kinds.
    read(object, kind + "ParticleCount", cubes.count);
    read(object, kind + "Life", cubes.life);
    read(object, kind + "StartVelYMin", cubes.minUpSpeed);
    read(object, kind + "StartVelYMax", cubes.maxUpSpeed);
    read(object, kind + "StartVelXZ", cubes.sideSpeed);
    read(object, kind + "RotationSpeed", cubes.rotationSpeed);
    read(object, kind + "ScaleMin", cubes.minScale);
    read(object, kind + "ScaleMax", cubes.maxScale);
    read(object, kind + "Gravity", cubes.gravity);
}

void readDesc(json_node object, sExplosionDesc& desc)
{
    read(object, "BaseColorLDR", desc.baseColor);
    read(object, "BaseColorIntensity", desc.baseIntensity);
    read(object, "GlowColorLDR", desc.glowColor);
    read(object, "GlowColorIntensity", desc.glowIntensity);

    readCubes(object, "Smoke", desc.smoke);
    readCubes(object, "Debris", desc.debris);
    readCubes(object, "Spark", desc.sparks);
    readCubes(object, "SparkTrail", desc.trails);

    // From here on the keys belong to a single effect and are written out in full.
    read(object, "SmokeContinuousEmit", desc.continuousSmoke);
    read(object, "SmokeContinuousEmittingFreq", desc.smokeRate);
    read(object, "SparkSubEmitDuration", desc.trailTime);
    read(object, "SparkTrailEmittingFreq", desc.puffsPerSpark);

    read(object, "ShockwaveCount", desc.shockwaveCount);
    read(object, "ShockwaveLife", desc.shockwaveLife);
    read(object, "ShockwaveScaleSpeed", desc.shockwaveGrowth);
}

} // namespace

tExplosionDescs readExplosionDescs(const char* path)
{
    tExplosionDescs descs;
    const cJsonFile file(path, cJsonFile::Quiet);
    // A file without data is passed over in silence, and the descriptions keep their defaults;
    // only data that can't be parsed is reported.
    if (file.hasData() && !file)
        cLogger::logInternal(eLogSeverity::AssetError, "Cannot parse %s", path);

    for (const json_node object : file.root())
    {
        const int type = std::atoi(object.name());
        // The number becomes an index below, so it has to be checked first. A bad one ends the
        // reading, but what came before it stays: with the keys "0", "3", "1", the first is read,
        // the second reported and the third left at its defaults.
        if (type < 0 || type >= eExplosionParticleType::Count)
        {
            cLogger::logInternal(eLogSeverity::AssetError, "Invalid type in %s", path);
            break;
        }
        // If a type comes twice, the later object overrides just the fields it names.
        readDesc(object, descs[type]);
    }
    return descs;
}
