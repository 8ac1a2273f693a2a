/*
 * Fills two tables from JSON files, the themes and the kind of ground for each texture index, and
 * finds themes by name. The constructor makes the object reachable as the singleton and runs both
 * loaders; each can run again to replace its table. Mistakes in the files are logged, and loading
 * goes on with what could be read.
 */
#include "game/level/terrain/cLevelResources.h"

#include "engine/core/cLogger.h"
#include "engine/io/cJsonFile.h"

#include <algorithm>

using namespace Zelk;

namespace
{

// A word that the file may use. The comparison is exact, so "Snow" is refused.
struct sGroundName
{
    std::string_view name;
    eGroundType::Enum type;
};
constexpr sGroundName GROUND_NAMES[] = {{"snow", eGroundType::Snow},
                                        {"sand", eGroundType::Sand},
                                        {"grass", eGroundType::Grass},
                                        {"rock", eGroundType::Rock},
                                        {"asphalt", eGroundType::Asphalt}};

} // namespace

cLevelResources::cLevelResources()
{
    cSingleton<cLevelResources>::mSingleton = this;
    loadThemes();
    loadGroundTypes();
}

cLevelResources::~cLevelResources()
{
    cSingleton<cLevelResources>::mSingleton = nullptr;
}

void cLevelResources::loadThemes()
{
    const cJsonFile file("levels/themes.json", cJsonFile::Quiet);
    // Without data the themes already loaded stay.
    if (!file.hasData())
        return;
    if (file.getError())
        cLogger::logInternal(eLogSeverity::AssetError, "Error in parsing: levels/themes.json at line:%d",
                             file.getErrorLine());

    // Pointers handed out by `getThemeByName` and `getDefaultTheme` end here.
    mThemes.clear();
    for (const json_node theme : file.root())
        mThemes.push_back({theme.name(), theme.child("path").text(), theme.child("water").text(),
                           theme.child("LightsEnabled").toBool()});
}

void cLevelResources::loadGroundTypes()
{
    // Textures that the file leaves out, or gives a wrong kind, stay `None`.
    mGroundTypes.fill(eGroundType::None);
    const cJsonFile file("levels/ground_types.json", cJsonFile::Quiet);
    if (file.getError())
        cLogger::logInternal(eLogSeverity::AssetError, "Error in parsing: levels/ground_types.json at line:%d (%s)",
                             file.getErrorLine(), file.getError());

    for (const json_node entry : file.root())
    {
        // An empty name would read as 0 and overwrite the first texture's kind.
        if (!*entry.name())
            continue;
        // A negative number turns into a huge one here, so the single check against the table's
        // size refuses it, too.
        const auto texture = size_t(std::strtol(entry.name(), nullptr, 10));
        const auto* ground = std::ranges::find(GROUND_NAMES, entry.text(), &sGroundName::name);
        if (texture >= mGroundTypes.size())
            cLogger::logInternal(eLogSeverity::AssetError,
                                 "invalid ground type index in levels/ground_types.json: '%s'", entry.name());
        else if (ground == std::end(GROUND_NAMES))
            cLogger::logInternal(eLogSeverity::AssetError, "invalid ground type in levels/ground_types.json: '%s'",
                                 entry.text());
        else
            mGroundTypes[texture] = ground->type;
    }
}

const sLevelTheme* cLevelResources::getThemeByName(const std::string& name) const
{
    const auto theme = std::ranges::find(mThemes, name, &sLevelTheme::name);
    return theme == mThemes.end() ? nullptr : &*theme;
}
