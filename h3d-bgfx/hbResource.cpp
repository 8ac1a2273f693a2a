/*
 * Keeps resources in a table that owns them and is indexed by handle, with default behaviour for
 * the resources themselves. Three arrays run in step: the resource, a state byte and a hash of its
 * name. The state byte repeats what flags and reference counts say, so that scans for unloaded or
 * unused entries needn't touch the resources; changes to either must reach it through updateState.
 * A resource is added, found by queryUnloadedResource, given its data by load, and deleted by
 * releaseUnusedResources once both its counts are 0.
 */
#include "h3d-bgfx/hbResource.h"

#include "h3d-bgfx/hbModules.h"

namespace h3dBgfx
{

// Loaded is masked out because a new resource has no data yet, whatever flags the caller passes.
Resource::Resource(int type, const std::string& name, uint32_t flags)
    : _type(type), _name(name), _flags(flags & ~ResourceFlags::Loaded)
{}

// The null result makes cloneResource fail with handle 0.
std::unique_ptr<Resource> Resource::clone()
{
    Modules::_engineLog->writeDebugInfo("Resource cloning not implemented for type %i", _type);
    return nullptr;
}

// Returns true only when this call made the resource loaded; a second load needs unload first.
bool Resource::load(const char* data, int size)
{
    if (isLoaded())
        return false;
    if (!data || size <= 0)
    {
        Modules::_engineLog->writeWarning("Resource '%s' of type %i: No data loaded (file not found?)", _name.c_str(),
                                          _type);
        // Without this the resource would count as waiting, and queryUnloadedResource would offer
        // it again and again.
        setFlag(ResourceFlags::NotQueried, true);
        return false;
    }
    setFlag(ResourceFlags::Loaded, true);
    return true;
}

// Acts only on the call with before set; the other one does nothing here.
void Resource::reset(bool before)
{
    if (before)
        unload();
}

// With a count of 0, findElem ends without asking for strings and returns -1.
int Resource::getElemCount(int elem)
{
    Modules::setError("Invalid elem in h3dGetResElemCount");
    return 0;
}

int Resource::getParamI(int param, int index)
{
    Modules::setError("Invalid elem or param in h3dGetResParamI");
    return INVALID_INT;
}

void Resource::setParamI(int param, int index, int value)
{
    Modules::setError("Invalid elem or param in h3dSetResParamI");
}

float Resource::getParamF(int param, int index, int component)
{
    Modules::setError("Invalid elem, param or component in h3dGetResParamF");
    return INVALID_FLOAT;
}

void Resource::setParamF(int param, int index, int component, float value)
{
    Modules::setError("Invalid elem, param or component in h3dSetResParamF");
}

const char* Resource::getParamStr(int param, int index)
{
    Modules::setError("Invalid elem or param in h3dGetResParamStr");
    // An empty string rather than null, since findElem passes the result to strcmp.
    return "";
}

void Resource::setParamStr(int param, int index, const char* value)
{
    Modules::setError("Invalid elem or param in h3dSetResParamStr");
}

void* Resource::mapStream(int stream, int index, bool read, bool write)
{
    Modules::setError("Invalid operation in h3dMapResStream");
    return nullptr;
}

void Resource::unmapStream()
{
    Modules::setError("Invalid operation by h3dUnmapResStream");
}

void Resource::setFlag(uint32_t flag, bool on)
{
    _flags = on ? _flags | flag : _flags & ~flag;
    // Only these two flags enter computeState, so others leave the state byte as it is.
    if (flag & (ResourceFlags::NotQueried | ResourceFlags::Loaded))
        updateState();
}

void Resource::setFlags(uint32_t flags)
{
    _flags = flags & ~ResourceFlags::Loaded;
}

// Afterwards the resource counts as waiting for data again, unless NotQueried is set.
void Resource::unload()
{
    release();
    initDefault();
    setFlag(ResourceFlags::Loaded, false);
}

// Gives the first match, with upper and lower case told apart, or -1.
int Resource::findElem(int elem, int param, const char* text)
{
    const int count = getElemCount(elem);
    for (int i = 0; i < count; i++)
        if (std::strcmp(getParamStr(param, i), text) == 0)
            return i;
    return -1;
}

uint8_t Resource::computeState() const
{
    using State = ResourceManager::ResourceState;
    // Either flag ends the waiting: Loaded because the data is there, NotQueried because nobody
    // should ask for it.
    const bool isWaiting = !(_flags & (ResourceFlags::Loaded | ResourceFlags::NotQueried));
    const bool isUnused = _internalRefs == 0 && _userRefs == 0;
    return (isWaiting ? State::Unloaded : 0) | (isUnused ? State::Unreferenced : 0);
}

void Resource::updateState()
{
    // Handle 0 means not in the table yet; addResource computes the state when it assigns one.
    if (_handle != 0)
        Modules::_resourceManager->_states[_handle] = computeState();
}

namespace
{

// FNV-1a over the name with A to Z in lower case, so "Box" and "box" get the same hash. Names that
// isEqual takes as equal must hash alike, or the lookups would miss them. The product wraps at 32
// bits, as the algorithm intends.
uint32_t hashName(const std::string& name)
{
    uint32_t hash = 2166136261u;
    for (unsigned char c : name)
        hash = (hash ^ (c >= 'A' && c <= 'Z' ? c + 32u : c)) * 16777619u;
    return hash;
}

} // namespace

ResourceManager::ResourceManager()
{
    constexpr size_t TYPICAL_SCENE = 1000;
    _resources.reserve(TYPICAL_SCENE);
    _states.reserve(TYPICAL_SCENE);
    _nameHashes.reserve(TYPICAL_SCENE);
    // Fills slot 0 with an empty entry, so that handle 0 can stand for no resource.
    _resources.emplace_back();
    _states.push_back(0);
    _nameHashes.push_back(0);
}

ResourceManager::~ResourceManager()
{
    // Resources go before the release functions of their types run, so none outlives its type.
    clear();
    for (const auto& [type, entry] : _types)
        if (entry.release)
            entry.release();
}

void ResourceManager::registerResType(int type, const char* name, TypeFunc init, TypeFunc release, FactoryFunc factory)
{
    // Registering a type again replaces its entry. init runs here at once and again with each
    // initResTypes.
    _types[type] = {name, init, release, factory};
    if (init)
        init();
}

void ResourceManager::initResTypes()
{
    for (const auto& [type, entry] : _types)
        if (entry.init)
            entry.init();
}

// Returns the handle of an existing resource with the same type and name, in which case flags are
// ignored, or else creates one. Gives 0 for an unknown type or when the factory returns null.
int ResourceManager::addResource(int type, const std::string& name, uint32_t flags, bool userCall)
{
    constexpr uint32_t ALWAYS = ResourceFlags::Unnamed | ResourceFlags::NotQueried;
    // Both flags are needed to skip the search and drop the name; with just one of them, a named
    // resource is still shared.
    const bool isAnonymous = (flags & ALWAYS) == ALWAYS;
    if (!isAnonymous && !name.empty())
    {
        if (Resource* existing = findResource(type, name))
        {
            if (userCall)
                addResourceRef(*existing);
            return existing->_handle;
        }
    }

    const auto entry = _types.find(type);
    if (entry == _types.end())
        return 0;
    std::unique_ptr<Resource> resource = entry->second.factory(isAnonymous ? std::string() : name, flags);
    if (!resource)
        return 0;
    resource->_userRefs = userCall ? 1 : 0;
    // Without a name there is no file to ask for.
    if (name.empty())
        resource->_flags |= ResourceFlags::NotQueried;
    return addResource(std::move(resource));
}

int ResourceManager::addResource(std::unique_ptr<Resource> resource)
{
    // Takes the lowest free slot: if 2 of the handles 1 to 3 was deleted, the next resource gets
    // 2. An old handle can therefore come to mean another resource.
    size_t handle = 1;
    while (handle < _resources.size() && _resources[handle])
        ++handle;
    if (handle == _resources.size())
    {
        _resources.emplace_back();
        _states.push_back(0);
        _nameHashes.push_back(0);
    }
    resource->_handle = int(handle);
    // State and hash are read before the move, which leaves the pointer empty.
    _states[handle] = resource->computeState();
    _nameHashes[handle] = hashName(resource->_name);
    _resources[handle] = std::move(resource);
    return int(handle);
}

int ResourceManager::addNonExistingResource(std::unique_ptr<Resource> resource, bool userCall)
{
    // On failure the resource is destroyed, since this function already owns it.
    if (isNameUsed(resource->_name))
        return 0;
    resource->_userRefs += userCall ? 1 : 0;
    return addResource(std::move(resource));
}

int ResourceManager::cloneResource(Resource& source, const std::string& name)
{
    if (isNameUsed(name))
    {
        Modules::_engineLog->writeDebugInfo("Name '%s' used for h3dCloneResource already exists", name.c_str());
        return 0;
    }
    std::unique_ptr<Resource> copy = source.clone();
    if (!copy)
        return 0;
    Resource& clone = *copy;
    clone._name = name;
    clone._flags = source._flags; // with the loaded bit: nobody has a file to load the copy from
    clone._internalRefs = 0;
    clone._userRefs = 1;
    const int handle = addResource(std::move(copy));
    if (name.empty())
    {
        // The name needs the handle, so it comes after adding: a clone of "stone" at handle 12
        // becomes "stone|12". The hash must follow, or findResource would not find it.
        clone._name = source._name + "|" + std::to_string(handle);
        _nameHashes[handle] = hashName(clone._name);
    }
    return handle;
}

void ResourceManager::addResourceRef(Resource& resource)
{
    ++resource._userRefs;
    resource.updateState();
}

// Only lowers the count, not below 0, and returns what is left. Deleting is up to
// releaseUnusedResources.
int ResourceManager::removeResource(Resource& resource, bool userCall)
{
    if (userCall && resource._userRefs > 0)
    {
        --resource._userRefs;
        resource.updateState();
    }
    return int(resource._userRefs);
}

Resource* ResourceManager::findResource(int type, const std::string& name) const
{
    const uint32_t hash = hashName(name);
    // The hash rules out most entries cheaply, and comparing the names settles collisions. The
    // null check matters because free slots hold hash 0, which a name could have too.
    for (size_t handle = 1; handle < _resources.size(); handle++)
        if (_nameHashes[handle] == hash && _resources[handle] && _resources[handle]->_type == type &&
            isEqual(_resources[handle]->_name.c_str(), name.c_str()))
            return _resources[handle].get();
    return nullptr;
}

// Unlike findResource, looks across all types. An empty name never counts as used.
bool ResourceManager::isNameUsed(const std::string& name) const
{
    if (name.empty())
        return false;
    const uint32_t hash = hashName(name);
    for (size_t handle = 1; handle < _resources.size(); handle++)
        if (_nameHashes[handle] == hash && _resources[handle] &&
            isEqual(_resources[handle]->_name.c_str(), name.c_str()))
            return true;
    return false;
}

Resource* ResourceManager::getNextResource(int type, int handle) const
{
    // Starts after the given handle, so 0 or less begins at the first resource and passing each
    // result's handle walks through all of them.
    for (size_t next = size_t(std::max(handle, 0)) + 1; next < _resources.size(); next++)
        if (_resources[next] && (type == ResourceTypes::Undefined || _resources[next]->_type == type))
            return _resources[next].get();
    return nullptr;
}

int ResourceManager::queryUnloadedResource(int n) const
{
    for (size_t handle = 1; handle < _states.size(); handle++)
        if ((_states[handle] & ResourceState::Unloaded) && n-- == 0)
            return int(handle);
    return 0;
}

int ResourceManager::getUnloadedResourceCount() const
{
    // Slot 0 and free slots have state 0, so they don't count.
    return int(std::count_if(_states.begin(), _states.end(), [](uint8_t s) { return s & ResourceState::Unloaded; }));
}

void ResourceManager::releaseUnusedResources()
{
    std::vector<int> unused;
    do
    {
        // If resource 5 holds the last reference to 3 and 8, releasing it makes both unused: 8 is
        // still ahead in this pass, 3 waits for the next. The loop ends with a pass that finds
        // nothing.
        unused.clear();
        for (size_t handle = 1; handle < _states.size(); handle++)
        {
            if (_states[handle] & ResourceState::Unreferenced)
            {
                unused.push_back(int(handle));
                _resources[handle]->release(); // may leave others unused; those come with this pass or the next one
            }
        }
        for (int handle : unused)
        {
            Modules::_engineLog->writeInfo("Removed resource '%s'", _resources[handle]->_name.c_str());
            deleteResource(handle);
        }
    } while (!unused.empty());
}

// The slot stays, so the other handles remain valid, and addResource can fill it again.
void ResourceManager::deleteResource(int handle)
{
    _resources[handle].reset();
    _states[handle] = 0;
    _nameHashes[handle] = 0;
}

// Goes by no reference count. The arrays keep their length, and slot 0 stays in place.
void ResourceManager::clear()
{
    // All give up their references on each other before the first one dies.
    for (const auto& resource : _resources)
        if (resource)
            resource->release();
    for (size_t handle = 1; handle < _resources.size(); handle++)
        deleteResource(int(handle));
}

} // namespace h3dBgfx
