/*
 * Loads the models of a level ahead of use and tells how far a template's thing reaches from its
 * origin. `cacheResources` lets go of the former models, then loads those of the templates that
 * the level's nodes use: voxel files into the shared voxel cache, others into a list here. Radii
 * come from a compiled table that is searched by a hash of the template's name.
 * `generateTemplateInfos` writes that table by making a node of each template and measuring its
 * box.
 */
#include "game/level/nodes/cLevelResourceHelper.h"

#include "LevelResourceHelperData.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/voxels/cVoxelFileCache.h"

#include <algorithm>

#include <bx/hash.h>

#include <cstdio>
#include <unordered_set>

using namespace Zelk;

static constexpr float UNKNOWN_RADIUS = 100.0f; // metres: rather awake too early than pop up in sight

static const char TABLE_FILE[] = "../Source/Game/LevelResourceHelperData.h";
static const char TABLE_HEAD[] = "#pragma once\n"
                                 "//this file is generated. do not modify.\n"
                                 "struct sLevelTemplateInfo\n"
                                 "{\n"
                                 "\tunsigned int mNameHash;\n"
                                 "\tfloat mRadius; // sphere around (0,0,0)\n"
                                 "} sTemplateInfos[] =\n"
                                 "{\n";

// Used for writing the table and for searching it. With another hash function lookups would miss
// until the table is written anew and compiled.
static uint32_t hashName(std::string_view name)
{
    return bx::hash<bx::HashMurmur2A>(name.data(), uint32_t(name.size()));
}

static float measureRadius(const cNodeTemplate& nodeTemplate, cLevel* level)
{
    const shared_ptr<cNode> node(cNode::create(nodeTemplate.mID, 0));
    // A template that gives no node goes into the table with radius 0.
    if (!node)
        return 0.0f;

    vec3 center, size;
    // The node is told its level but not added to the level's list, so it is gone when this
    // function returns.
    node->setLevel(level);
    node->create();
    node->getLocalBB(center, size);
    node->destroy();
    // The larger of the centre and its negative is its distance from 0 on each axis; half the size
    // on top of that reaches the farthest corner. Centre (0, 1, 0) and size (2, 2, 2) give (1, 2,
    // 1), a radius of 2.449.
    return length(max(center, -center) + size * 0.5f);
}

void cLevelResourceHelper::cacheResources(const std::string& levelName, const cLevel* level)
{
    if (levelName == mLastLevel)
        return;
    mLastLevel = levelName;
    // Done before loading, so that the models of two levels needn't fit in memory together.
    releaseModels();
    if (!level)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Cannot load level resources");
        return;
    }

    // Many nodes share a template; the set has each template handled once. Nodes without a
    // template and templates without a model file are passed over.
    std::unordered_set<const cNodeTemplate*> seen;
    for (const shared_ptr<cNode>& node : level->getNodes())
    {
        const cNodeTemplate* nodeTemplate = node->getTemplate();
        if (nodeTemplate && seen.insert(nodeTemplate).second && *nodeTemplate->getModelFilename())
            cacheModel(nodeTemplate->getModelFilename());
    }
}

float cLevelResourceHelper::getTemplateRadius(std::string_view templateName)
{
    const auto* info = std::ranges::find(sTemplateInfos, hashName(templateName), &sLevelTemplateInfo::mNameHash);
    if (info != std::end(sTemplateInfos))
        return info->mRadius;

    cLogger::logInternal(eLogSeverity::CodeError, "Cannot find %s in template radius database. please regenerate",
                         std::string(templateName).c_str());
    return UNKNOWN_RADIUS;
}

void cLevelResourceHelper::generateTemplateInfos(cLevel* level)
{
    // Making every kind of actor may go wrong; the old table stays until the new one is whole.
    const std::string draft = std::string(TABLE_FILE) + ".temp";
    std::FILE* file = std::fopen(draft.c_str(), "w");
    if (!file)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Cannot write LevelResourceHelperData.h.temp");
        return;
    }

    std::fputs(TABLE_HEAD, file);
    std::unordered_set<uint32_t> hashes;
    for (const auto& nodeTemplate : cSingleton<cResourceProject>::mSingleton->mNodeTemplates.getTemplates())
    {
        const uint32_t hash = hashName(nodeTemplate->mName);
        std::fprintf(file, "\t{ 0x%08x, %.3ff}, // %s\n", hash, measureRadius(*nodeTemplate, level),
                     nodeTemplate->mName.c_str());
        // Of two templates with the same hash a lookup finds the first, so the second would be
        // given the wrong radius. The entry is written all the same and the clash logged.
        if (!hashes.insert(hash).second)
            cLogger::logInternal(eLogSeverity::CodeError, "hash collision");
    }
    std::fputs("};\n", file);
    std::fclose(file);
    // The draft is closed by now, so its whole text is written before it takes the table's name.
    std::rename(draft.c_str(), TABLE_FILE);
}

void cLevelResourceHelper::releaseModels()
{
    for (cRenderResModel& model : mCachedModels)
        model.unload();
    mCachedModels.clear();
    // Voxel models are not in the list above; the shared cache has to drop them itself.
    cSingleton<cVoxelFileCache>::mSingleton->forgetModels();
}

void cLevelResourceHelper::cacheModel(const std::string& file)
{
    // The result of loading a voxel file is not used here: what counts is that the cache then has
    // it.
    if (cVoxelFileCache::isVoxelFile(file))
        cSingleton<cVoxelFileCache>::mSingleton->loadVoxelData(file.c_str(), nullptr, false);
    else
        mCachedModels.emplace_back(file).loadFromFile();
}
