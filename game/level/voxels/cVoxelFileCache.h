#pragma once

#include "engine/core/cSingleton.h"
#include "engine/render/cRenderResModel.h"
#include "game/level/voxels/sVoxelData.h"

#include <unordered_map>

/// Reads every voxel file once, and makes models of voxels. There is one; it must go before the renderer does. Main
/// thread only.
class cVoxelFileCache
{
public:
    cVoxelFileCache();
    ~cVoxelFileCache();

    static bool isVoxelFile(const std::string& modelFile) { return modelFile.find(".qb") != std::string::npos; }

    /// One matrix of a file; without a name, the first that is not the pivot. All share it: change a `clone`. Null when
    /// the file is missing or refused.
    const sVoxelData* loadVoxelData(const char* file, const char* matrixName, bool withPalette);

    /// Builds the model of that name anew: the voxels in the box (null: all), and all of a second set if there is one.
    /// Nodes that show the old model are to be replaced.
    ///
    /// Call it freely. Models of equal voxels share one geometry, and when the voxels under a name have changed, only
    /// the faces near the change are worked out again.
    Zelk::cRenderResModel generateModel(const std::string& name, const sVoxelData* set, const sVoxelBox* box,
                                        const sVoxelData* secondSet);
    /// The same for a set with a palette, and without those savings.
    Zelk::cRenderResModel generateModel(const std::string& name, const sVoxelData* set);

    /// Stops keeping geometry for models to come: when the level changes. Those that exist stay as they are.
    void forgetModels();

private:
    struct sMeshed;

    std::shared_ptr<const sMeshed> getMeshed(const std::string& name, const sVoxelData& set, const sVoxelBox& box);
    void forgetDeadModels();

    std::unordered_map<std::string, std::unique_ptr<sVoxelData>> mSets;
    std::vector<std::shared_ptr<const sMeshed>> mUndented;                   // shared by all models that look so
    std::unordered_map<std::string, std::shared_ptr<const sMeshed>> mModels; // what each name was last built from
};
