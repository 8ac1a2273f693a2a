#pragma once

#include "engine/core/cSingleton.h"
#include "engine/render/cRenderResModel.h"

#include <string>
#include <string_view>
#include <vector>

class cLevel;

/// Keeps the models of the current level in memory, so that actors that wake up find them there, and knows how large a
/// thing is without making it. There is one for all kinds of game, or they would never free each other's models; it
/// must go before the renderer does.
class cLevelResourceHelper
{
public:
    cLevelResourceHelper() { cSingleton<cLevelResourceHelper>::mSingleton = this; }
    ~cLevelResourceHelper() { cSingleton<cLevelResourceHelper>::mSingleton = nullptr; }

    /// Lets go of the last level's models and loads this one's. Nothing when the name is the same as last time.
    void cacheResources(const std::string& levelName, const cLevel* level);

    /// Metres from the origin of such a thing to the farthest corner of its box, at scale 1. The answers are compiled
    /// in; the build measures the models and writes their table.
    static float getTemplateRadius(std::string_view templateName);

    /// Makes one of each template in the level, and writes the source of that table.
    static void generateTemplateInfos(cLevel* level);

private:
    void releaseModels();
    void cacheModel(const std::string& file);

    std::string mLastLevel;
    std::vector<Zelk::cRenderResModel> mCachedModels;
};
