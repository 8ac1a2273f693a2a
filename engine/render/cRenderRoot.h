#pragma once

#include "engine/core/cEvent.h"
#include "engine/core/cSingleton.h"
#include "engine/core/vecmath.h"
#include "engine/io/cFile.h"
#include "engine/render/cRenderResMaterial.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Zelk
{

using eRenderResourceType = h3dBgfx::ResourceTypes;
using eRenderOption = h3dBgfx::EngineOptions;
using eRenderStat = h3dBgfx::EngineStats;

/// The engine's hold on the 3D renderer: starts it, finds the files of its resources and feeds them to it, and passes
/// on options and preambles. Main thread only.
class cRenderRoot
{
public:
    explicit cRenderRoot(void* platformData);
    ~cRenderRoot();

    void setWindowSize(uint32_t width, uint32_t height);
    uint32_t getWindowWidth() const { return mWindowWidth; }
    uint32_t getWindowHeight() const { return mWindowHeight; }

    /// Once a frame: frees what nobody uses any more, and loads what waits, within `mLoadBudget`.
    void update();
    void printLog(); // the renderer's errors go to the engine's log

    // Where files are looked for: under their own name first, then in the folders of their type. A folder ends in "/".
    void addResourcePath(int type, const std::string& folder);
    void removeResourcePath(int type, const std::string& folder);

    // Loading. Who needs to know whether it worked asks the resource.
    void loadResource(int resource);
    void loadResource(const cRenderResource& resource) { loadResource(resource.getHandle()); }
    void loadResourceWithGeometry(int resource);
    void reloadResource(const char* path); // its file has changed
    void releaseUnusedResources();

    // What waits for its file. The budget is in seconds, 0 or less for no limit; true when nothing waits any more.
    bool loadResources(float budget);
    bool hasUnloadedResource() const;
    int getUnloadedResourceCount() const;

    /// A copy, which the caller holds. What waits for its file is loaded first, as the copy has none.
    int cloneResource(int resource, const char* name);
    /// Empty when there is none of that name. Works for materials only.
    cRenderResMaterial findResource(int type, const std::string& name) const;

    void setOption(int option, float value);
    float getStat(int stat) const; // and resets it
    void setShaderPreambles(const char* vertex, const char* fragment, const char* contexts);
    void setPipelinePreamble(const char* text);
    void showOverlays(const void* overlays) { h3dShowOverlays(overlays); } // the renderer knows none yet
    void clearOverlays() { h3dClearOverlays(); }

    // Nodes.
    bbox2 getLocalAABB(int node) const; // before the node's own transformation
    void getChildNodes(std::vector<int>& children, int node, bool recursive) const;
    void getSubMeshes(std::vector<int>& meshes, int node, bool recursive) const;
    void cloneMaterials(int model); // its meshes no longer share them with other models

    float mLoadBudget = -1.0f; // seconds a frame may spend on loading; below 0: no limit
    cEvent<> mWindowSizeEvent;

private:
    static constexpr int TYPE_COUNT = H3DEXTPyro::RESOURCE_TYPE + 1; // that is the last

    shared_ptr<cFile> findFile(int type, const std::string& name, std::string& foundPath) const;

    std::vector<std::string> mResourcePaths[TYPE_COUNT];
    uint32_t mWindowWidth = 320;
    uint32_t mWindowHeight = 240;
};

} // namespace Zelk
