/*
 * Connects the engine to the renderer: it looks up the files behind resource names, hands their
 * contents over, and carries the renderer's errors into the log. `update` ends a frame, frees what
 * is unused and then lets `loadResources` work through the waiting list, with `loadResource`
 * taking each entry and `findFile` trying the folders kept in `mResourcePaths`. Model files are
 * rewritten by the functions of modelText first, which may bring further materials along. The file
 * manager and the timer must exist before anything is loaded.
 */
#include "engine/render/cRenderRoot.h"

#include "engine/core/cTimer.h"
#include "engine/io/cFileManager.h"
#include "engine/render/ExtPyro.h"
#include "engine/render/modelText.h"

namespace Zelk
{

static cFileManager& files()
{
    return *cSingleton<cFileManager>::mSingleton;
}

cRenderRoot::cRenderRoot(void* platformData)
{
    cSingleton<cRenderRoot>::mSingleton = this;
    if (!h3dInit(platformData))
    {
        // Fetches the renderer's own messages first, so that the cause stands in the log above the
        // general line.
        printLog();
        cLogger::logInternal(eLogSeverity::CodeError, "h3dInit Failed");
    }
    h3dBgfx::Modules::_extensionManager->installExtension(std::make_unique<h3dPyro::ExtPyro>());
    setOption(eRenderOption::Option4, 8.0f);
    setOption(eRenderOption::SampleLimit, 0.0f);
}

cRenderRoot::~cRenderRoot()
{
    cSingleton<cRenderRoot>::mSingleton = nullptr;
}

void cRenderRoot::setWindowSize(uint32_t width, uint32_t height)
{
    mWindowWidth = width;
    mWindowHeight = height;
    // Raised after both sizes are stored, so listeners that ask for the window size get the new
    // one.
    mWindowSizeEvent.raiseNow();
}

void cRenderRoot::update()
{
    h3dFinalizeFrame();
    // Releasing comes before loading, so what has lost its last user isn't read from its file
    // first.
    h3dReleaseUnusedResources();
    printLog();
    loadResources(mLoadBudget);
}

void cRenderRoot::printLog()
{
    constexpr int ERROR_LEVEL = 1;
    int level = 0;
    // Each call takes one message off the renderer's queue, and an empty text means that none is
    // left. Messages of other levels are taken off too, but not logged.
    for (const char* text = h3dGetMessage(&level, nullptr); *text; text = h3dGetMessage(&level, nullptr))
        if (level == ERROR_LEVEL)
            cLogger::logInternal(eLogSeverity::AssetError, "H3D %s", text);
}

// --- files ----------------------------------------------------------------------------------------------------------

void cRenderRoot::addResourcePath(int type, const std::string& folder)
{
    // Keeps a folder in the list once. Adding it again moves it to the end: with "a/" and "b/" in
    // the list, adding "a/" leaves "b/", "a/", so "b/" is now searched first.
    removeResourcePath(type, folder);
    mResourcePaths[type].push_back(folder);
}

void cRenderRoot::removeResourcePath(int type, const std::string& folder)
{
    std::vector<std::string>& folders = mResourcePaths[type];
    const auto found = std::find(folders.begin(), folders.end(), folder);
    if (found != folders.end())
        folders.erase(found);
}

// Null when no candidate could be loaded; `foundPath` is then left as it was.
shared_ptr<cFile> cRenderRoot::findFile(int type, const std::string& name, std::string& foundPath) const
{
    const auto tryFile = [&](const std::string& path) {
        shared_ptr<cFile> file = files().load(path.c_str());
        if (!file->isLoaded())
            return shared_ptr<cFile>();
        foundPath = path;
        return file;
    };

    if (shared_ptr<cFile> file = tryFile(name))
        return file;
    std::string bareName;
    cFileManager::splitPath(name, nullptr, &bareName);
    // The full name goes through all folders before the bare one does. For "car/wheel" and the
    // folders "x/" and "y/", the order is "car/wheel", "x/car/wheel", "y/car/wheel", "x/wheel",
    // "y/wheel".
    for (const std::string& tail : {name, bareName})
        for (const std::string& folder : mResourcePaths[type])
            if (shared_ptr<cFile> file = tryFile(folder + tail))
                return file;
    return nullptr;
}

/// Registers a material that came inside a model file. The model that names it keeps it alive.
static void addEmbeddedMaterial(const sEmbeddedMaterial& material)
{
    const int resource = h3dAddResource(eRenderResourceType::Material, material.name.c_str(), 0);
    // The `+ 1` hands over the closing zero of the string as well.
    h3dLoadResource(resource, material.text.c_str(), int(material.text.size()) + 1);
    // Gives back the reference that `h3dAddResource` took. The model has to be loaded before
    // unused resources are next released, or the material goes with them.
    h3dRemoveResource(resource);
}

void cRenderRoot::loadResource(int resource)
{
    if (h3dIsResLoaded(resource))
        return;

    std::string name = cFileManager::cleanPath(h3dGetResName(resource));
    // "car.xml#Paint" becomes "car.xml". Without a "#", `rfind` gives `npos` and the name stays
    // whole.
    name = name.substr(0, name.rfind('#')); // what follows it names a part of the same file
    const int type = h3dGetResType(resource);
    if (type == eRenderResourceType::Shader)
        h3dAddResourceRef(resource); // compiling is too dear to let shaders go between two uses
    if (type == eRenderResourceType::Texture && h3dGetOption(eRenderOption::TextureLoading) == 0.0f)
    {
        // Null data tells the renderer that nothing will come, so the texture stops waiting,
        // without a search or a log entry.
        h3dLoadResource(resource, nullptr, 0);
        return;
    }

    std::string path;
    const shared_ptr<cFile> file = findFile(type, name, path);
    if (!file)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "Missing File:%s", name.c_str());
        // Also takes the resource off the waiting list. Without this, `loadResources` would be
        // given the same missing file again and again.
        h3dLoadResource(resource, nullptr, 0);
        return;
    }
    if (type != eRenderResourceType::Model)
    {
        h3dLoadResource(resource, file->getData(), int(file->getSize()));
        return;
    }

    // The macros take the path where the file was found, not the name that was asked for. They are
    // replaced before the materials are cut out, so these get them too.
    std::string text = processPathMacro(path, std::string(file->getData(), file->getSize()));
    if (text.starts_with("<"))
    {
        // Materials are registered before the model is loaded, so that names in its text can find
        // them. For the model "car.xml" and its material "Paint" the prefix is "car" and the full
        // name "car#Paint". The call also removes the block from `text`.
        for (const sEmbeddedMaterial& material : processEmbeddedMaterials(name.substr(0, name.rfind('.')), text))
            addEmbeddedMaterial(material);
        text = convertXmlModel(text);
    }
    h3dLoadResource(resource, text.c_str(), int(text.size()) + 1);
}

void cRenderRoot::loadResourceWithGeometry(int resource)
{
    loadResource(resource);
    if (h3dGetResType(resource) != eRenderResourceType::Model)
        return;
    // Which geometry a model uses is known only once the model itself is loaded, hence the order.
    const int geometry = h3dGetResParamI(resource, H3DModelRes::ModelElem, 0, H3DModelRes::GeoResI);
    if (geometry > 0)
        loadResource(geometry);
}

int cRenderRoot::cloneResource(int resource, const char* name)
{
    // Loads the resource only if it is on the waiting list. One that was already told it has no
    // data is not loaded either, and calling `loadResource` for it regardless would search for its
    // file once more.
    for (int i = 0; const int waiting = h3dQueryUnloadedResource(i); i++)
    {
        if (waiting == resource)
        {
            loadResource(resource);
            // Loading changes the list, so the index `i` can't be used after it.
            break;
        }
    }
    return h3dCloneResource(resource, name);
}

bool cRenderRoot::loadResources(float budget)
{
    const cTimer& timer = *cSingleton<cTimer>::mSingleton;
    const uint64_t start = timer.getPC();
    // Asks for the first entry each time, because loading takes it off the list and may add
    // others, such as the materials a model names.
    while (const int resource = h3dQueryUnloadedResource(0))
    {
        // Holds the resource while it is loaded and its messages are logged.
        h3dAddResourceRef(resource);
        loadResource(resource);
        printLog();
        h3dRemoveResource(resource);
        // Checked after loading, so each call gets at least one waiting resource done, however
        // small the budget. With 0.005 and files of 3 ms each, it stops after the second, at 6 ms.
        // The answer is then false even if that was the last one.
        if (budget > 0.0f && cTimer::getPCDifference(start, timer.getPC()) > budget)
            return false;
    }
    return true;
}

bool cRenderRoot::hasUnloadedResource() const
{
    return h3dQueryUnloadedResource(0) != 0;
}

int cRenderRoot::getUnloadedResourceCount() const
{
    return h3dGetUnloadedResourceCount();
}

void cRenderRoot::releaseUnusedResources()
{
    h3dReleaseUnusedResources();
}

void cRenderRoot::reloadResource(const char* path)
{
    const std::string name = path;
    for (int type = eRenderResourceType::Model; type <= eRenderResourceType::Pipeline; type++)
    {
        int resource = h3dFindResource(type, path);
        const auto isPrefix = [&](const std::string& folder) {
            return folder.size() < name.size() && name.starts_with(folder);
        };
        // A resource may be registered under the whole path or without its folder. With the folder
        // "data/models/", the path "data/models/car.xml" is also looked up as "car.xml". Only the
        // first folder that fits is tried.
        const auto folder = std::find_if(mResourcePaths[type].begin(), mResourcePaths[type].end(), isPrefix);
        if (!resource && folder != mResourcePaths[type].end())
            resource = h3dFindResource(type, path + folder->size());
        if (!resource)
            continue;

        // Must come before `loadResource`, which returns at once for a loaded resource.
        h3dUnloadResource(resource);
        h3dAddResourceRef(resource);
        loadResource(resource);
        h3dRemoveResource(resource);
        // Ends with the first type that has such a resource.
        return;
    }
}

cRenderResMaterial cRenderRoot::findResource(int type, const std::string& name) const
{
    const int resource = h3dFindResource(type, name.c_str());
    if (resource && type != eRenderResourceType::Material)
        cLogger::logInternal(eLogSeverity::CodeError, "Not yet implemented");
    return cRenderResMaterial(type == eRenderResourceType::Material ? resource : 0);
}

// --- options --------------------------------------------------------------------------------------------------------

void cRenderRoot::setOption(int option, float value)
{
    h3dSetOption(option, value);
}

float cRenderRoot::getStat(int stat) const
{
    return h3dGetStat(stat, true);
}

void cRenderRoot::setShaderPreambles(const char* vertex, const char* fragment, const char* contexts)
{
    h3dSetShaderPreambles(vertex, fragment, contexts);
}

void cRenderRoot::setPipelinePreamble(const char* text)
{
    h3dSetPipelinePreamble(text);
}

// --- nodes ----------------------------------------------------------------------------------------------------------

bbox2 cRenderRoot::getLocalAABB(int node) const
{
    bbox2 box;
    const float* relative = nullptr;
    h3dGetNodeTransMats(node, &relative, nullptr);
    if (!relative)
        return box;

    // A copy, because `relative` points to the renderer's own matrix, which the next call
    // overwrites. The node has the identity only while its box is measured.
    const matrix4 kept(relative);
    h3dSetNodeTransMat(node, matrix4().m);
    h3dGetNodeAABB(node, &box.min.x, &box.min.y, &box.min.z, &box.max.x, &box.max.y, &box.max.z, false);
    h3dSetNodeTransMat(node, kept.m);
    return box;
}

// Appends to `children` without clearing it, and leaves out `node` itself. With `recursive`, each
// child is followed by its own descendants: A with a child A1, then B, gives A, A1, B.
void cRenderRoot::getChildNodes(std::vector<int>& children, int node, bool recursive) const
{
    if (!node)
        return;
    for (int i = 0; const int child = h3dGetNodeChild(node, i); i++)
    {
        children.push_back(child);
        if (recursive)
            getChildNodes(children, child, true);
    }
}

void cRenderRoot::getSubMeshes(std::vector<int>& meshes, int node, bool recursive) const
{
    std::vector<int> children;
    getChildNodes(children, node, recursive);
    // Filters only after collecting, so meshes below joints or other meshes are found too when
    // `recursive` is set.
    std::copy_if(children.begin(), children.end(), std::back_inserter(meshes),
                 [](int child) { return h3dGetNodeType(child) == h3dBgfx::SceneNodeTypes::Mesh; });
}

void cRenderRoot::cloneMaterials(int model)
{
    if (h3dGetNodeType(model) != h3dBgfx::SceneNodeTypes::Model)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "node is not a model");
        return;
    }

    std::vector<int> meshes;
    getSubMeshes(meshes, model, true);
    std::unordered_map<int, int> copies; // by original
    for (const int mesh : meshes)
    {
        const int material = h3dGetNodeParamI(mesh, H3DMesh::MatResI);
        // One copy for each original, so meshes that shared a material go on sharing: materials 5,
        // 5 and 7 make two copies.
        const auto [copy, isNew] = copies.try_emplace(material, 0);
        if (isNew)
            copy->second = cloneResource(material, "");
        h3dSetNodeParamI(mesh, H3DMesh::MatResI, copy->second);
    }
    for (const auto& [material, copy] : copies)
        h3dRemoveResource(copy); // from here on the meshes keep it
}

} // namespace Zelk
