#pragma once

#include "engine/core/cSingleton.h"
#include "game/level/terrain/eGroundType.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

struct sLevelTheme
{
    std::string name;
    std::string path;
    std::string water; // the material
    bool lightsEnabled = false;
};

/// What all terrains share: the themes, and the kind of ground that each texture index stands for. A singleton.
///
///     levels/themes.json         { "desert": { "water": "water.material" } }
///     levels/ground_types.json   { "0": "sand", "12": "asphalt" }
class cLevelResources
{
public:
    cLevelResources(); // reads both files
    ~cLevelResources();
    cLevelResources(const cLevelResources&) = delete;
    cLevelResources& operator=(const cLevelResources&) = delete;

    void loadThemes();
    void loadGroundTypes();

    const sLevelTheme* getThemeByName(const std::string& name) const; // the first of that name, or null
    const sLevelTheme* getDefaultTheme() const { return mThemes.empty() ? nullptr : &mThemes.front(); }

    eGroundType::Enum getGroundType(uint8_t texture) const
    {
        return texture < mGroundTypes.size() ? mGroundTypes[texture] : eGroundType::None;
    }

private:
    std::vector<sLevelTheme> mThemes;
    std::array<eGroundType::Enum, 124> mGroundTypes = {}; // for every tile of the atlas
};
