#pragma once

#include "h3d-bgfx/hbTypes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace h3dBgfx
{

class ResourceManager;

/// A named, typed, counted piece of data to draw with. Two counts keep it alive: references held by other renderer
/// objects (`SmartResPtr`), and references that the host holds as handles. Nothing is deleted before
/// `ResourceManager::releaseUnusedResources` runs.
///
/// A type overrides what it supports; the operations here report misuse and answer neutrally.
class Resource
{
public:
    Resource(int type, const std::string& name, uint32_t flags);
    virtual ~Resource() = default;
    Resource(const Resource&) = delete;
    Resource& operator=(const Resource&) = delete;

    int getType() const { return _type; }
    const std::string& getName() const { return _name; }
    int getHandle() const { return _handle; } // 0 until the manager has it
    uint32_t getFlags() const { return _flags; }
    bool isLoaded() const { return (_flags & ResourceFlags::Loaded) != 0; }

    /// A new resource with the same content, or null when the type can't be copied. The manager adds name and flags.
    virtual std::unique_ptr<Resource> clone();

    virtual void initDefault() {} // puts the empty default state in place
    virtual void release() {}     // frees the data and the references on other resources

    /// Takes the bytes of the resource's file. A type calls this first and parses only when it answers true. Without
    /// data the resource stays empty and is not asked for again.
    virtual bool load(const char* data, int size);

    /// The graphics device goes away (true), or is back (false). Going away unloads, so that the file is loaded anew.
    virtual void reset(bool before);

    virtual int getElemCount(int elem);
    virtual int getParamI(int param, int index);
    virtual void setParamI(int param, int index, int value);
    virtual float getParamF(int param, int index, int component);
    virtual void setParamF(int param, int index, int component, float value);
    virtual const char* getParamStr(int param, int index);
    virtual void setParamStr(int param, int index, const char* value);
    virtual void* mapStream(int stream, int index, bool read, bool write);
    virtual void unmapStream();

    void setFlag(uint32_t flag, bool on);
    void setFlags(uint32_t flags); // the whole word; drops the loaded bit and leaves the manager's state byte alone
    void unload();
    int findElem(int elem, int param, const char* text); // the first index whose text parameter equals this, or -1

    void addInternalRef()
    {
        if (_internalRefs++ == 0)
            updateState();
    }
    void dropInternalRef()
    {
        if (--_internalRefs == 0)
            updateState();
    }

private:
    friend class ResourceManager;

    uint8_t computeState() const;
    void updateState(); // tells the manager

    const int _type;
    std::string _name;
    int _handle = 0;
    uint32_t _flags = 0;
    uint32_t _internalRefs = 0;
    uint32_t _userRefs = 0;
};

/// Holds one internal reference on a resource.
template <class T>
class SmartResPtr
{
public:
    SmartResPtr(T* resource = nullptr) : _resource(resource) { add(); }
    SmartResPtr(const SmartResPtr& other) : SmartResPtr(other._resource) {}
    SmartResPtr(SmartResPtr&& other) noexcept : _resource(std::exchange(other._resource, nullptr)) {}
    ~SmartResPtr() { drop(); }

    SmartResPtr& operator=(SmartResPtr other) noexcept
    {
        std::swap(_resource, other._resource);
        return *this;
    }

    T* get() const { return _resource; }
    T* operator->() const { return _resource; }
    T& operator*() const { return *_resource; }
    explicit operator bool() const { return _resource != nullptr; }
    bool operator==(const SmartResPtr&) const = default;

    int getHandle() const { return _resource ? _resource->getHandle() : 0; }

private:
    void add()
    {
        if (_resource)
            _resource->addInternalRef();
    }
    void drop()
    {
        if (_resource)
            _resource->dropInternalRef();
    }

    T* _resource;
};

/// The table of all resources. A handle is an index into it; 0 is none, and freed handles come back lowest first.
/// Beside the resources lies one state byte each, so that the questions of every frame (what waits for data, what does
/// nobody use) touch bytes only.
class ResourceManager
{
public:
    using TypeFunc = void (*)();
    using FactoryFunc = std::unique_ptr<Resource> (*)(const std::string& name, uint32_t flags);

    ResourceManager();
    ~ResourceManager();

    /// The initialisation function runs at once, and again after every graphics reset; the release function at the end.
    void registerResType(int type, const char* name, TypeFunc init, TypeFunc release, FactoryFunc factory);
    template <class T>
    void registerResType(int type, const char* name, TypeFunc init = nullptr, TypeFunc release = nullptr)
    {
        registerResType(type, name, init, release, [](const std::string& name, uint32_t flags) {
            return std::unique_ptr<Resource>(std::make_unique<T>(name, flags));
        });
    }

    /// Makes what all resources of a type share anew. For the time after a graphics reset.
    void initResTypes();

    /// The resource of that type and name, made when it is new. `userCall` adds a reference for the host. 0 when the
    /// type is unknown.
    int addResource(int type, const std::string& name, uint32_t flags, bool userCall);
    int addResource(std::unique_ptr<Resource> resource);
    int addNonExistingResource(std::unique_ptr<Resource> resource, bool userCall); // 0 when the name is taken
    int cloneResource(Resource& source, const std::string& name);                  // 0 when that fails

    void addResourceRef(Resource& resource);
    int removeResource(Resource& resource, bool userCall); // the references that the host still holds

    /// Null for 0, unknown and freed handles, and when the resource has another type.
    Resource* resolveHandle(int handle) const
    {
        return uint32_t(handle) < _resources.size() ? _resources[handle].get() : nullptr;
    }
    template <class T>
    T* resolveHandle(int handle, int type) const
    {
        Resource* resource = resolveHandle(handle);
        return resource && resource->getType() == type ? static_cast<T*>(resource) : nullptr;
    }

    Resource* findResource(int type, const std::string& name) const; // ASCII letter case doesn't matter
    Resource* getNextResource(int type, int handle) const;           // type 0: any
    int queryUnloadedResource(int n) const;                          // 0 when fewer are waiting
    int getUnloadedResourceCount() const;

    /// Deletes what nobody references, with everything that only those held.
    void releaseUnusedResources();
    void clear();

private:
    friend class Resource;

    struct ResourceState
    {
        enum Flags : uint8_t
        {
            Unloaded = 0x1, // waits for data
            Unreferenced = 0x2,
        };
    };

    struct RegEntry
    {
        std::string name;
        TypeFunc init = nullptr;
        TypeFunc release = nullptr;
        FactoryFunc factory = nullptr;
    };

    bool isNameUsed(const std::string& name) const;
    void deleteResource(int handle);

    std::vector<std::unique_ptr<Resource>> _resources; // slot 0 stays empty
    std::vector<uint8_t> _states;
    std::vector<uint32_t> _nameHashes; // of the lower-case names
    std::unordered_map<int, RegEntry> _types;
};

} // namespace h3dBgfx
