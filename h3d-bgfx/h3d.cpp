/*
 * Turns flat C calls with integer handles into calls on the objects behind them. A typical call
 * resolves its handle through the helpers at the top, which raise an error naming the function
 * when nothing is found, and then either forwards to the object or one of the managers in Modules,
 * or answers with a fallback value. Null texts become empty ones and null output pointers are
 * skipped before anything is forwarded. Little state is kept here: whether start-up succeeded and
 * the last message fetched. Ray and frustum queries work in two steps, since one call runs the
 * test and leaves its results in the scene manager, and another reads them by index.
 */
#include "h3d-bgfx/h3d.h"

#include "h3d-bgfx/hbCamera.h"
#include "h3d-bgfx/hbLight.h"
#include "h3d-bgfx/hbMesh.h"
#include "h3d-bgfx/hbPipeline.h"
#include "h3d-bgfx/hbRenderer.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTexture.h"

using namespace h3dBgfx;

namespace
{

// Set by a successful h3dInit and cleared by h3dRelease, so start-up runs once per init and
// release pair however often h3dInit is called.
bool initialized = false;

// Gives back the same pointer, not a copy, so the text lives only as long as the caller keeps it.
const char* orEmpty(const char* text)
{
    return text ? text : "";
}

// Lets a caller pass null for any output it does not want. T is deduced from both arguments, so
// the value must have exactly the type the pointer points to; a double for a float pointer does
// not compile.
template <class T>
void put(T* out, const T& value)
{
    if (out)
        *out = value;
}

// Each component is tested for null separately, so a caller can ask for y alone.
void put(float* x, float* y, float* z, const Vec3f& v)
{
    put(x, v.x);
    put(y, v.y);
    put(z, v.z);
}

// The object behind a handle, or null and a raised error that names the function.

Resource* getResource(int handle, const char* function)
{
    // This lookup takes any type of resource; the template overload below is for callers that need
    // one particular type.
    Resource* resource = Modules::_resourceManager->resolveHandle(handle);
    if (!resource)
        Modules::setError("Invalid resource handle in ", function);
    return resource;
}

// Nothing ties T to the type argument, so a new caller has to pass two that belong together. The
// helpers from getGeometry on fix such pairs in one place.
template <class T>
T* getResource(int handle, ResourceTypes::Enum type, const char* function)
{
    T* resource = Modules::_resourceManager->resolveHandle<T>(handle, type);
    if (!resource)
        Modules::setError("Invalid resource handle in ", function);
    return resource;
}

// Raises the error itself, so callers only choose what to answer. Callers for which a stale handle
// is no error, such as h3dRenderNodes and h3dPrefetchNode, ask the scene manager directly instead.
SceneNode* getNode(int handle, const char* function)
{
    SceneNode* node = Modules::_sceneManager->resolveHandle(handle);
    if (!node)
        Modules::setError("Invalid node handle in ", function);
    return node;
}

template <class T>
T* getNode(int handle, SceneNodeTypes::Enum type, const char* function)
{
    T* node = Modules::_sceneManager->resolveHandle<T>(handle, type);
    if (!node)
        Modules::setError("Invalid node handle in ", function);
    return node;
}

GeometryResource* getGeometry(int handle, const char* function)
{
    return getResource<GeometryResource>(handle, ResourceTypes::Geometry, function);
}

MaterialResource* getMaterial(int handle, const char* function)
{
    return getResource<MaterialResource>(handle, ResourceTypes::Material, function);
}

TextureResource* getTexture(int handle, const char* function)
{
    return getResource<TextureResource>(handle, ResourceTypes::Texture, function);
}

PipelineResource* getPipeline(int handle, const char* function)
{
    return getResource<PipelineResource>(handle, ResourceTypes::Pipeline, function);
}

ModelNode* getModel(int handle, const char* function)
{
    return getNode<ModelNode>(handle, SceneNodeTypes::Model, function);
}

CameraNode* getCamera(int handle, const char* function)
{
    return getNode<CameraNode>(handle, SceneNodeTypes::Camera, function);
}

// Zero is accepted, only negative numbers fail: 0 and 0 pass, 3 and -1 raise the error.
bool areCounts(int first, int second, const char* function)
{
    const bool valid = first >= 0 && second >= 0;
    if (!valid)
        Modules::setError("Negative count in ", function);
    return valid;
}

// Run first by the calls that add nodes, so a wrong parent is reported before any other handle is
// looked at and nothing has been created yet.
bool isRoot(int parent, const char* function)
{
    if (parent != SceneManager::ROOT_HANDLE)
        Modules::setError("Invalid handle, only RootHandle is allowed", function);
    return parent == SceneManager::ROOT_HANDLE;
}

/// Positions are read from this node next. A model keeps itself up to date; the others follow from the whole scene.
void updateBeforeReading(SceneNode& node)
{
    // Meshes and joints take the second branch too, so asking about a single part brings the whole
    // scene up to date.
    if (node.getType() == SceneNodeTypes::Model)
        node.updateTransform();
    else
        Modules::_sceneManager->updateNodes();
}

// The result is a reference to the node's own list, not a copy, so it must not be held across
// calls that change or remove the node.
const std::vector<ModelPart*>& getChildren(SceneNode& node)
{
    // The function returns a reference, so node types without children need a list that outlives
    // the call. This one is shared and stays empty.
    static const std::vector<ModelPart*> none;
    switch (node.getType())
    {
    case SceneNodeTypes::Model: return static_cast<ModelNode&>(node).getChildren();
    // Meshes and joints are both ModelPart, so one cast serves the two; the cast is valid only
    // because the type was tested first.
    case SceneNodeTypes::Mesh:
    case SceneNodeTypes::Joint: return static_cast<ModelPart&>(node).getChildren();
    }
    return none;
}

// Walks the tree depth first and merges each child's box, which already covers that child's own
// children. It updates nothing, so the caller has to run updateBeforeReading beforehand.
BoundingBox getBoxWithChildren(SceneNode& node)
{
    // A copy, so that the unions below do not widen the box stored in the node.
    BoundingBox box = node.getBBox();
    for (ModelPart* child : getChildren(node))
        box.makeUnion(getBoxWithChildren(*child)); // joints have none
    return box;
}

} // namespace

// Start, frames, options, messages

bool h3dInit(void* platformData)
{
    // The short circuit keeps Modules::init from running again after a success, while a failed
    // start leaves the flag false and can be tried again.
    initialized = initialized || Modules::init();
    return initialized;
}

void h3dRelease()
{
    Modules::release();
    // Without this the next h3dInit would answer true without starting the modules again.
    initialized = false;
}

const char* h3dGetVersionString()
{
    return Modules::versionString;
}

bool h3dCheckExtension(const char* name)
{
    return Modules::_extensionManager->checkExtension(orEmpty(name));
}

void h3dHandleBgfxReset(bool before)
{
    Modules::reset(before);
}

void h3dRender(int camera)
{
    if (CameraNode* node = getCamera(camera, __func__))
        Modules::_renderer->render(*node);
}

// Renders with a set of chosen nodes. Handles that no longer resolve are left out without raising
// an error, so a list that is slightly out of date still works.
void h3dRenderNodes(int camera, const int* nodes, int count)
{
    CameraNode* node = getCamera(camera, "h3dRender");
    if (!node)
        return;
    // Even an empty list hands the renderer a set, which is different from h3dRender, where no set
    // is passed at all. With a count of 0 or less the nodes pointer is not read.
    NodeSet owners;
    for (int i = 0; i < count; i++)
        if (const SceneNode* owner = Modules::_sceneManager->resolveHandle(nodes[i]))
            owners.insert(owner);
    // The set lives on this function's stack, so the renderer may use the pointer only until
    // render returns.
    Modules::_renderer->render(*node, &owners);
}

void h3dFinalizeFrame()
{
    Modules::_renderer->finalizeFrame();
}

bool h3dGetError()
{
    return Modules::getError();
}

// Fetches one message per call. When there is none the answer is an empty text, and level and time
// keep whatever the caller had in them.
const char* h3dGetMessage(int* level, float* time)
{
    // Being static, it is overwritten by the next message fetched; a caller that collects messages
    // has to copy each text first.
    static LogMessage message; // keeps the text alive
    if (!Modules::_engineLog->getMessage(message))
        return "";
    put(level, message.level);
    put(time, message.time);
    return message.text.c_str();
}

float h3dGetOption(int option)
{
    return Modules::_engineConfig->getOption(option);
}

bool h3dSetOption(int option, float value)
{
    return Modules::_engineConfig->setOption(option, value);
}

float h3dGetStat(int stat, bool reset)
{
    return Modules::_statManager->getStat(stat, reset);
}

int h3dGetCaps(int cap)
{
    return CapsManager::getCap(cap);
}

void h3dShowOverlays(const void* overlays)
{
    Modules::setError("h3dShowOverlays not supported");
}

void h3dClearOverlays()
{
    Modules::setError("h3dClearOverlays not supported");
}

// Resources

int h3dAddResource(int type, const char* name, int flags)
{
    return Modules::_resourceManager->addResource(type, orEmpty(name), uint32_t(flags), true);
}

void h3dAddResourceRef(int resource)
{
    if (Resource* r = getResource(resource, __func__))
        Modules::_resourceManager->addResourceRef(*r);
}

// Answers 0 when the source handle is invalid, so the result needs checking before it is used as a
// handle.
int h3dCloneResource(int resource, const char* name)
{
    Resource* r = getResource(resource, __func__);
    return r ? Modules::_resourceManager->cloneResource(*r, orEmpty(name)) : 0;
}

int h3dRemoveResource(int resource)
{
    Resource* r = getResource(resource, __func__);
    // A bad handle gives -1 because 0 is a real answer here: no references are left.
    return r ? Modules::_resourceManager->removeResource(*r, true) : -1;
}

void h3dReleaseUnusedResources()
{
    Modules::_resourceManager->releaseUnusedResources();
}

// Finding nothing is an ordinary outcome: the answer is 0, and this function raises no error for
// it.
int h3dFindResource(int type, const char* name)
{
    const Resource* r = Modules::_resourceManager->findResource(type, orEmpty(name));
    return r ? r->getHandle() : 0;
}

// The returned handle can be passed back as start to go on from there; an answer of 0 ends the
// walk.
int h3dGetNextResource(int type, int start)
{
    const Resource* r = Modules::_resourceManager->getNextResource(type, start);
    return r ? r->getHandle() : 0;
}

int h3dGetResType(int resource)
{
    const Resource* r = getResource(resource, __func__);
    return r ? r->getType() : 0;
}

const char* h3dGetResName(int resource)
{
    const Resource* r = getResource(resource, __func__);
    return r ? r->getName().c_str() : "";
}

int h3dQueryUnloadedResource(int index)
{
    return Modules::_resourceManager->queryUnloadedResource(index);
}

int h3dGetUnloadedResourceCount()
{
    return Modules::_resourceManager->getUnloadedResourceCount();
}

bool h3dIsResLoaded(int resource)
{
    const Resource* r = getResource(resource, __func__);
    return r && r->isLoaded();
}

bool h3dLoadResource(int resource, const char* data, int size)
{
    Resource* r = getResource(resource, __func__);
    if (!r)
        return false;
    // Written before loading, so that whatever load adds to the log comes after the name of the
    // resource it concerns.
    Modules::_engineLog->writeInfo("Loading resource '%s'", r->getName().c_str());
    return r->load(data, size);
}

void h3dUnloadResource(int resource)
{
    if (Resource* r = getResource(resource, __func__))
        r->unload();
}

int h3dGetResElemCount(int resource, int elem)
{
    Resource* r = getResource(resource, __func__);
    return r ? r->getElemCount(elem) : 0;
}

// A bad handle gives -1 here, unlike h3dGetResElemCount, which gives 0.
int h3dFindResElem(int resource, int elem, int param, const char* value)
{
    Resource* r = getResource(resource, __func__);
    return r ? r->findElem(elem, param, orEmpty(value)) : -1;
}

// The argument order changes on the way: callers pass index before param, the resource takes param
// first. Both are plain integers, so the compiler would not notice a mix-up. The other parameter
// calls below do the same.
int h3dGetResParamI(int resource, int elem, int index, int param)
{
    Resource* r = getResource(resource, __func__);
    return r ? r->getParamI(param, index) : INVALID_INT;
}

void h3dSetResParamI(int resource, int elem, int index, int param, int value)
{
    if (Resource* r = getResource(resource, __func__))
        r->setParamI(param, index, value);
}

float h3dGetResParamF(int resource, int elem, int index, int param, int component)
{
    Resource* r = getResource(resource, __func__);
    // The fallback is NaN, which compares unequal even to itself, so callers have to test for it
    // with isnan and not with ==.
    return r ? r->getParamF(param, index, component) : INVALID_FLOAT;
}

void h3dSetResParamF(int resource, int elem, int index, int param, int component, float value)
{
    if (Resource* r = getResource(resource, __func__))
        r->setParamF(param, index, component, value);
}

const char* h3dGetResParamStr(int resource, int elem, int index, int param)
{
    Resource* r = getResource(resource, __func__);
    return r ? r->getParamStr(param, index) : "";
}

void h3dSetResParamStr(int resource, int elem, int index, int param, const char* value)
{
    if (Resource* r = getResource(resource, __func__))
        r->setParamStr(param, index, orEmpty(value));
}

// Gives a pointer to the stream's data, or null for a bad handle. The mapping is ended by
// h3dUnmapResStream, which takes only the resource and neither index nor stream.
void* h3dMapResStream(int resource, int elem, int index, int stream, bool read, bool write)
{
    Resource* r = getResource(resource, __func__);
    return r ? r->mapStream(stream, index, read, write) : nullptr;
}

void h3dUnmapResStream(int resource)
{
    if (Resource* r = getResource(resource, __func__))
        r->unmapStream();
}

// Resources of one type

bool h3dLoadGeometry(int geometry, int vertexCount, int indexCount)
{
    GeometryResource* r = getGeometry(geometry, __func__);
    // The order of the tests matters: counts are checked before the casts, since -1 as uint32_t
    // would become 4294967295 and be taken for a huge buffer.
    return r && areCounts(vertexCount, indexCount, __func__) && r->load(uint32_t(vertexCount), uint32_t(indexCount));
}

int h3dCreateTexture(const char* name, int width, int height, int depth, int format, int flags, const void* pixels)
{
    using Format = bgfx::TextureFormat;
    // The position in this table is the format number callers pass, so entries must not be
    // reordered. h3dLoadTexture has its own table: the two agree from 0 to 6, but 7 is PTC12 here
    // and Unknown there.
    constexpr Format::Enum FORMATS[] = {Format::Unknown, Format::RGBA8,   Format::BC1,     Format::BC2,
                                        Format::BC3,     Format::RGBA16F, Format::RGBA32F, Format::PTC12,
                                        Format::PTC12A,  Format::PTC14,   Format::PTC14A,  Format::ETC1};
    // The cast to size_t covers both ends with one comparison: -1 turns into a huge number and,
    // like 12 and above, becomes Unknown, while 2 picks BC1.
    const Format::Enum chosen = size_t(format) < std::size(FORMATS) ? FORMATS[format] : Format::Unknown;
    auto texture =
        std::make_unique<TextureResource>(orEmpty(name), width, height, depth, chosen, uint32_t(flags), pixels);
    // The manager takes over the texture, so from here on the handle is the only way to reach it.
    // A result of 0 is written to the log as debug information and does not raise the error flag
    // here.
    const int handle = Modules::_resourceManager->addNonExistingResource(std::move(texture), true);
    if (handle == 0)
        Modules::_engineLog->writeDebugInfo(
            "Failed to add resource in h3dCreateTexture; maybe the name is already in use?");
    return handle;
}

bool h3dLoadTexture(int texture, int width, int height, int depth, int format, int flags, const void* pixels)
{
    using Format = bgfx::TextureFormat;
    // Numbers 0 to 13 are valid here. PTC12 is 8, ETC1 is 12 and R8 is 13, so a number meant for
    // h3dCreateTexture cannot be reused above 6.
    constexpr Format::Enum FORMATS[] = {
        Format::Unknown, Format::RGBA8, Format::BC1,    Format::BC2,   Format::BC3,    Format::RGBA16F, Format::RGBA32F,
        Format::Unknown, Format::PTC12, Format::PTC12A, Format::PTC14, Format::PTC14A, Format::ETC1,    Format::R8};
    const Format::Enum chosen = size_t(format) < std::size(FORMATS) ? FORMATS[format] : Format::Unknown;
    TextureResource* r = getTexture(texture, __func__);
    return r && r->load(width, height, depth, chosen, uint32_t(flags), pixels);
}

bool h3dReadTexture(int texture, int mipLevel, int* width, int* height, int* components, void* destination, int size)
{
    TextureResource* r = getTexture(texture, "h3dGetTextureRenderTargetData/h3dReadTexture");
    return r && r->read(mipLevel, width, height, components, destination, size);
}

// Takes no handle because the preambles belong to the shader class as a whole. All three are set
// together, so a null for one replaces it with an empty text and does not keep the earlier one.
void h3dSetShaderPreambles(const char* vertex, const char* fragment, const char* contexts)
{
    ShaderResource::setPreambles(orEmpty(vertex), orEmpty(fragment), orEmpty(contexts));
}

bool h3dShaderPreLoadCombination(int shader, uint64_t flags)
{
    auto* r = getResource<ShaderResource>(shader, ResourceTypes::Shader, __func__);
    if (r)
        r->preLoadCombination(flags);
    // True means only that the handle was valid; it says nothing about how the preloading went.
    // h3dModelCompileShaderCombination answers in the same way.
    return r != nullptr;
}

bool h3dModelCompileShaderCombination(int model, uint64_t flagsToAdd, uint64_t flagsToRemove)
{
    auto* r = getResource<ModelResource>(model, ResourceTypes::Model, "h3dShaderPreLoadCombination");
    if (r)
        r->preloadShaderCombination(flagsToAdd, flagsToRemove);
    return r != nullptr;
}

bool h3dSetMaterialUniform(int material, const char* name, float a, float b, float c, float d, bool create)
{
    MaterialResource* r = getMaterial(material, __func__);
    return r && r->setUniform(orEmpty(name), a, b, c, d, create);
}

bool h3dSetMaterialSampler(int material, const char* name, int texture, int minLOD, bool create)
{
    MaterialResource* r = getMaterial(material, __func__);
    // The texture is looked up only after the material was found, so a call with two bad handles
    // raises one error. It also means that a non-null t implies a non-null r, which the next line
    // relies on.
    TextureResource* t = r ? getTexture(texture, __func__) : nullptr;
    return t && r->setSampler(orEmpty(name), t, minLOD, create);
}

bool h3dRemoveMaterialSampler(int material, const char* name)
{
    MaterialResource* r = getMaterial(material, "h3dSetMaterialSampler");
    return r && r->removeSampler(orEmpty(name));
}

bool h3dSetMaterialShaderFlag(int material, const char* flag, bool on)
{
    MaterialResource* r = getMaterial(material, __func__);
    return r && r->setShaderFlag(orEmpty(flag), on);
}

void h3dSetPipelinePreamble(const char* text)
{
    PipelineResource::setPreamble(orEmpty(text));
}

void h3dResizePipelineBuffers(int pipeline, int width, int height)
{
    if (PipelineResource* r = getPipeline(pipeline, __func__))
        r->resize(width, height);
}

bool h3dGetRenderTargetData(int pipeline, const char* target, const char* file)
{
    if (pipeline == 0)
    {
        reportStubbed("Implement this");
        return false;
    }
    const PipelineResource* r = getPipeline(pipeline, __func__);
    return r && r->getRenderTargetData(orEmpty(target), orEmpty(file));
}

// Nodes

int h3dAddModel(int parent, int modelResource)
{
    // The parent is checked before the resource, and a wrong one ends the call with 0.
    if (!isRoot(parent, __func__))
        return 0;
    const auto* r = getResource<ModelResource>(modelResource, ResourceTypes::Model, __func__);
    // A valid resource that is still waiting for its data is not treated as an error: it leaves a
    // debug message and the call answers 0. Callers can ask h3dIsResLoaded first.
    if (r && !r->isLoaded())
        Modules::_engineLog->writeDebugInfo("Unloaded Model resource passed to h3dAddModel");
    return r && r->isLoaded() ? ModelNode::addNodes(*r) : 0;
}

int h3dAddModelNode(int parent, const char* name, int geometry)
{
    if (!isRoot(parent, __func__))
        return 0;
    GeometryResource* r = getGeometry(geometry, __func__);
    if (!r)
        return 0;
    // Builds a one-node template on the stack, so that a model made by hand goes through the same
    // ModelNode constructor argument as any other template. Unlike h3dAddModel, this call does not
    // ask whether the geometry is loaded.
    ModelNodeTpl blueprint(orEmpty(name));
    blueprint.geometry = r;
    return Modules::_sceneManager->addNode(std::make_unique<ModelNode>(blueprint), true);
}

int h3dAddLightNode(int parent, const char* name, int material, const char* lightingContext, const char* shadowContext)
{
    if (!isRoot(parent, __func__))
        return 0;
    MaterialResource* r = nullptr;
    // The material is optional. A handle that resolves to nothing, such as 0, gives a light
    // without material and no error, while a handle to some other type of resource makes
    // getMaterial raise the error and the call answer 0. The untyped lookup comes first to tell
    // the two cases apart.
    if (Modules::_resourceManager->resolveHandle(material) && !(r = getMaterial(material, __func__)))
        return 0;
    return Modules::_sceneManager->addNode(
        std::make_unique<LightNode>(r, orEmpty(lightingContext), orEmpty(shadowContext)), true);
}

int h3dAddCameraNode(int parent, const char* name, int pipeline)
{
    if (!isRoot(parent, __func__))
        return 0;
    PipelineResource* r = getPipeline(pipeline, __func__);
    // A camera cannot do without its pipeline, so a bad pipeline handle creates no node.
    return r ? Modules::_sceneManager->addNode(std::make_unique<CameraNode>(r), true) : 0;
}

void h3dRemoveNode(int node)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return;
    // Parts of a model cannot be removed one by one. The refusal goes to the log as an error but
    // does not pass through setError.
    if (n->getType() == SceneNodeTypes::Mesh || n->getType() == SceneNodeTypes::Joint)
        Modules::_engineLog->writeError("Cannot remove Mesh/Joint nodes");
    else
        Modules::_sceneManager->removeNode(*n, true);
}

int h3dRemoveAllNodes()
{
    return Modules::_sceneManager->removeAllNodes();
}

int h3dGetNodeCount()
{
    return Modules::_sceneManager->getNodeCount();
}

int h3dGetNodeType(int node)
{
    const SceneNode* n = getNode(node, __func__);
    return n ? n->getType() : 0;
}

int h3dGetNodeParent(int node)
{
    const SceneNode* n = getNode(node, __func__);
    // Only parts have a parent to report. Models, lights and cameras give 0, not the root handle,
    // and raise no error.
    const bool isPart = n && (n->getType() == SceneNodeTypes::Mesh || n->getType() == SceneNodeTypes::Joint);
    return isPart ? static_cast<const ModelPart*>(n)->getParent().getHandle() : 0;
}

int h3dGetNodeChild(int node, int index)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return 0;
    const std::vector<ModelPart*>& children = getChildren(*n);
    // A negative index becomes a huge size_t and fails the same test as one past the end. Both
    // give 0 without an error, so callers can count up from 0 until they get 0.
    return size_t(index) < children.size() ? children[index]->getHandle() : 0;
}

int h3dGetNodeWorld(int node)
{
    const SceneNode* n = getNode(node, __func__);
    return n ? n->getWorld() : 0;
}

void h3dSetNodeWorld(int node, int world)
{
    if (SceneNode* n = getNode(node, __func__))
        n->setWorld(uint16_t(world));
}

int h3dGetNodeFlags(int node)
{
    const SceneNode* n = getNode(node, __func__);
    return n ? n->getFlags() : 0;
}

void h3dSetNodeFlags(int node, int flags, bool recursive)
{
    // The flags are cut to their low 16 bits, so 65537 arrives as 1; h3dSetNodeWorld treats its
    // number in the same way.
    if (SceneNode* n = getNode(node, __func__))
        n->setFlags(uint16_t(flags), recursive);
}

bool h3dCheckNodeTransFlag(int node, bool reset)
{
    SceneNode* n = getNode(node, __func__);
    if (n)
        updateBeforeReading(*n); // a part may not know yet that its model has moved
    return n && n->checkTransformFlag(reset);
}

void h3dGetNodeTransform(int node, float* tx, float* ty, float* tz, float* rx, float* ry, float* rz, float* sx,
                         float* sy, float* sz)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return;
    const Matrix4f* relative = nullptr;
    // Passing null for the second matrix asks for the relative one only, so the values below are
    // relative to the parent.
    n->getTransMatrices(&relative, nullptr);
    Vec3f translation, rotation, scale;
    relative->decompose(translation, rotation, scale);
    put(tx, ty, tz, translation);
    // The decomposed angles are in radians and callers expect degrees: a quarter turn of about
    // 1.5708 comes out as 90. h3dSetNodeTransform passes its degrees on unchanged.
    put(rx, ry, rz, rotation * RAD_TO_DEG);
    put(sx, sy, sz, scale);
}

void h3dSetNodeTransform(int node, float tx, float ty, float tz, float rx, float ry, float rz, float sx, float sy,
                         float sz)
{
    if (SceneNode* n = getNode(node, __func__))
        n->setTransform({tx, ty, tz}, {rx, ry, rz}, {sx, sy, sz});
}

void h3dGetNodeTransformQ(int node, float* tx, float* ty, float* tz, float* qx, float* qy, float* qz, float* qw,
                          float* sx, float* sy, float* sz)
{
    SceneNode* n = getNode(node, "h3dGetNodeTransform");
    if (!n)
        return;
    const Matrix4f* relative = nullptr;
    n->getTransMatrices(&relative, nullptr);
    Vec3f translation, scale;
    // The type of this variable selects the decompose overload that yields a quaternion instead of
    // three angles.
    Quaternion rotation{0.0f, 0.0f, 0.0f, 0.0f};
    relative->decompose(translation, rotation, scale);
    put(tx, ty, tz, translation);
    put(qx, qy, qz, {rotation.x, rotation.y, rotation.z});
    put(qw, rotation.w);
    put(sx, sy, sz, scale);
}

void h3dSetNodeTransformQ(int node, float tx, float ty, float tz, float qx, float qy, float qz, float qw, float sx,
                          float sy, float sz)
{
    // Normalizing keeps the length of the quaternion from distorting the matrix: (0, 0, 0, 2) is
    // used as (0, 0, 0, 1), no rotation.
    if (SceneNode* n = getNode(node, "h3dSetNodeTransform"))
        n->setTransform(Matrix4f::compose({tx, ty, tz}, Quaternion{qx, qy, qz, qw}.normalized(), {sx, sy, sz}));
}

void h3dGetNodeTransMats(int node, const float** relative, const float** absolute)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return;
    const Matrix4f *own = nullptr, *world = nullptr;
    // Only the matrices the caller has room for are requested. The caller receives pointers, not
    // copies, so the values should be read or copied before the node changes.
    n->getTransMatrices(relative ? &own : nullptr, absolute ? &world : nullptr);
    put(relative, own ? own->x : nullptr);
    put(absolute, world ? world->x : nullptr);
}

void h3dSetNodeTransMat(int node, const float* matrix)
{
    if (!matrix)
    {
        Modules::setError("Invalid pointer in h3dSetNodeTransMat");
        return;
    }
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return;
    // The caller's 16 floats are copied into a matrix first, so the array is not needed after the
    // call.
    Matrix4f copy;
    std::copy_n(matrix, 16, copy.x);
    n->setTransform(copy);
}

void h3dPrefetchNode(int node)
{
    // A bad handle is ignored without an error, because this is only a hint and skipping it
    // changes no result.
    if (const SceneNode* n = Modules::_sceneManager->resolveHandle(node))
        n->prefetchPlace();
}

int h3dGetNodeParamI(int node, int param)
{
    SceneNode* n = getNode(node, __func__);
    return n ? n->getParamI(param) : INVALID_INT;
}

void h3dSetNodeParamI(int node, int param, int value)
{
    if (SceneNode* n = getNode(node, __func__))
        n->setParamI(param, value);
}

float h3dGetNodeParamF(int node, int param, int component)
{
    SceneNode* n = getNode(node, __func__);
    return n ? n->getParamF(param, component) : INVALID_FLOAT;
}

void h3dSetNodeParamF(int node, int param, int component, float value)
{
    if (SceneNode* n = getNode(node, __func__))
        n->setParamF(param, component, value);
}

const char* h3dGetNodeParamStr(int node, int param)
{
    SceneNode* n = getNode(node, __func__);
    return n ? n->getParamStr(param) : "";
}

void h3dSetNodeParamStr(int node, int param, const char* value)
{
    if (SceneNode* n = getNode(node, __func__))
        n->setParamStr(param, orEmpty(value));
}

void h3dGetNodeAABB(int node, float* minX, float* minY, float* minZ, float* maxX, float* maxY, float* maxZ,
                    bool includeChildren)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return;
    // Has to come before either box is read, or a node that has just moved would report its old
    // place.
    updateBeforeReading(*n);
    const BoundingBox box = includeChildren ? getBoxWithChildren(*n) : n->getBBox();
    put(minX, minY, minZ, box.min);
    put(maxX, maxY, maxZ, box.max);
}

void h3dGetMeshNodeLocalAABB(int mesh, float* minX, float* minY, float* minZ, float* maxX, float* maxY, float* maxZ)
{
    const auto* n = getNode<MeshNode>(mesh, SceneNodeTypes::Mesh, __func__);
    if (!n)
        return;
    // No update is needed before this, unlike in h3dGetNodeAABB, because the local box does not
    // depend on where the node stands.
    const BoundingBox& box = n->getLocalBBox();
    put(minX, minY, minZ, box.min);
    put(maxX, maxY, maxZ, box.max);
}

int h3dCastRay(int maxResults, float ox, float oy, float oz, float dx, float dy, float dz)
{
    // The ray is tested against world positions, so pending moves have to be applied first. The
    // hits stay in the scene manager for h3dGetCastRayResult.
    Modules::_sceneManager->updateNodes();
    return Modules::_sceneManager->castRay({ox, oy, oz}, {dx, dy, dz}, maxResults);
}

bool h3dGetCastRayResult(int index, int* node, float* distance, float* intersection)
{
    CastRayResult result;
    if (!Modules::_sceneManager->getCastRayResult(index, result))
        return false;
    put(node, result.node->getHandle());
    put(distance, result.distance);
    // The null test has to be made here: put would skip a null first pointer, but null plus 1 and
    // plus 2 are not null and would be written to.
    if (intersection)
        put(intersection, intersection + 1, intersection + 2, result.intersection);
    return true;
}

bool h3dCheckIntersection(int node, float ox, float oy, float oz, float dx, float dy, float dz)
{
    SceneNode* n = getNode(node, __func__);
    if (!n)
        return false;
    updateBeforeReading(*n);
    // Filled by the test but not handed out; callers who need the point of impact use h3dCastRay.
    Vec3f intersection;
    return Modules::_sceneManager->checkIntersection(*n, {ox, oy, oz}, {dx, dy, dz}, intersection);
}

int h3dFrustumTest(int camera, bool, bool)
{
    CameraNode* node = getCamera(camera, "h3dCheckNodeVisibility");
    return node ? Modules::_sceneManager->frustumTest(*node) : -1;
}

int h3dGetFrustumTestResult(int index)
{
    const SceneNode* node = Modules::_sceneManager->getFrustumTestResult(index);
    // An index without a result gives 0 and raises no error, so callers can read on until 0.
    return node ? node->getHandle() : 0;
}

int h3dCheckNodeVisibility(int node, int camera, bool, bool)
{
    SceneNode* n = getNode(node, __func__);
    CameraNode* c = n ? getCamera(camera, __func__) : nullptr;
    // A bad handle gives -1, the same number as a culled node; only h3dGetError tells the two
    // apart.
    return c ? Modules::_sceneManager->checkNodeVisibility(*n, *c) : -1;
}

// Nodes of one type

void h3dSetupModelAnimStage(int model, int stage, int animation, int layer, const char* startNode, bool additive)
{
    ModelNode* n = getModel(model, __func__);
    if (!n)
        return;
    AnimationResource* r = nullptr;
    // Animation 0 is let through as null, while any other handle must resolve to an animation or
    // the stage is left as it was.
    if (animation != 0 && !(r = getResource<AnimationResource>(animation, ResourceTypes::Animation, __func__)))
        return;
    n->setupAnimStage(stage, r, layer, orEmpty(startNode), additive);
}

void h3dSetModelAnimParams(int model, int stage, float time, float weight)
{
    if (ModelNode* n = getModel(model, __func__))
        n->setAnimParams(stage, time, weight);
}

bool h3dSetModelMorpher(int model, const char* target, float weight)
{
    ModelNode* n = getModel(model, __func__);
    return n && n->setMorphParam(orEmpty(target), weight);
}

void h3dUpdateModel(int model, int flags)
{
    if (ModelNode* n = getModel(model, __func__))
        n->update(flags);
}

void h3dSetModelHardwareInstanceData(int model, const float* data, int count, int stride)
{
    ModelNode* n = getModel(model, __func__);
    // The model is checked first, so a bad handle raises only its own error. A count of 0 passes
    // and is forwarded.
    if (n && areCounts(count, stride, __func__))
        n->setHardwareInstanceData(data, count, stride);
}

void h3dSetupCameraView(int camera, float fov, float aspect, float near, float far)
{
    if (CameraNode* n = getCamera(camera, __func__))
        n->setupViewParams(fov, aspect, near, far);
}

void h3dGetCameraProjMat(int camera, float* matrix)
{
    if (!matrix)
    {
        Modules::setError("Invalid pointer in h3dGetCameraProjMat");
        return;
    }
    CameraNode* n = getCamera(camera, __func__);
    if (!n)
        return;
    // Brings the camera up to date before its projection matrix is read. The caller's array must
    // have room for 16 floats.
    n->updateTransform();
    std::copy_n(n->getProjMat().x, 16, matrix);
}
