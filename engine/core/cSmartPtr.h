#pragma once

#include "engine/core/cLogger.h"

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <utility>

namespace Zelk
{

/// Tells weak referrers whether their object still exists: it counts the objects that had it and are gone. One serves
/// object after object and is never freed, so a referrer may look at any time, and compares with the count it came for.
/// Only four billion objects later could that be the same again.
using tLifeCounter = std::atomic<uint32_t>;

/// Base of every object that others may refer to without owning it.
class cWeakPtrBase
{
public:
    cWeakPtrBase() = default;
    cWeakPtrBase(const cWeakPtrBase&) {} // a copy is another object: it has referrers of its own
    cWeakPtrBase& operator=(const cWeakPtrBase&) { return *this; }
    virtual ~cWeakPtrBase() { endLife(); }

    /// The object's counter, taken on first use. From any thread: hits are remembered on the physics thread.
    const tLifeCounter* getLifeCounter() const
    {
        const tLifeCounter* counter = mLifeCounter;
        return counter ? counter : takeLifeCounter();
    }

protected:
    /// From here on every weak referrer sees the object as gone.
    void endLife()
    {
        if (mLifeCounter)
            returnLifeCounter();
    }

private:
    const tLifeCounter* takeLifeCounter() const;
    void returnLifeCounter();

    mutable std::atomic<tLifeCounter*> mLifeCounter = nullptr; // null until somebody refers to the object
};

/// Base of every object that is shared by counting. The count lies in the object; main thread only.
class cSmartPtrBase : public cWeakPtrBase
{
public:
    cSmartPtrBase() = default;
    cSmartPtrBase(const cSmartPtrBase& other) : cWeakPtrBase(other) {}
    cSmartPtrBase& operator=(const cSmartPtrBase&) { return *this; }
    ~cSmartPtrBase() override
    {
        if (mRefCount != 0)
            cLogger::logInternal(eLogSeverity::CodeError, "Deleting refcounted object with refcount==%d", mRefCount);
    }

    /// Called when the last owner has let go. Classes that must be released otherwise override it.
    virtual void deleteThis() { delete this; }

    void addRef() { ++mRefCount; }
    void release()
    {
        if (--mRefCount != 0)
            return;
        endLife(); // referrers must not reach the object while it is torn down
        deleteThis();
    }
    int getRefCount() const { return mRefCount; }

private:
    int mRefCount = 0; // owners only
};

/// Owning pointer to a `cSmartPtrBase`.
template <class T>
class shared_ptr
{
public:
    shared_ptr() = default;
    shared_ptr(std::nullptr_t) {}
    shared_ptr(T* object) : mObject(object)
    {
        if (mObject)
            mObject->addRef();
    }
    shared_ptr(const shared_ptr& other) : shared_ptr(other.mObject) {}
    shared_ptr(shared_ptr&& other) noexcept : mObject(std::exchange(other.mObject, nullptr)) {}
    template <class U>
    shared_ptr(const shared_ptr<U>& other) : shared_ptr(other.get())
    {}
    ~shared_ptr() { reset(); }

    shared_ptr& operator=(shared_ptr other) noexcept
    {
        std::swap(mObject, other.mObject);
        return *this;
    }

    void reset()
    {
        if (T* object = std::exchange(mObject, nullptr))
            object->release();
    }

    T* get() const { return mObject; }
    T* operator->() const { return checked(); }
    T& operator*() const { return *checked(); }
    explicit operator bool() const { return mObject; }

    friend bool operator==(const shared_ptr& a, const shared_ptr& b) { return a.mObject == b.mObject; }
    friend bool operator==(const shared_ptr& a, const T* b) { return a.mObject == b; }

private:
    T* checked() const
    {
        if (!mObject)
            cLogger::logInternal(eLogSeverity::CodeError, "shared_ptr: NULL pointer exception");
        return mObject;
    }

    T* mObject = nullptr;
};

/// Watches any object without owning it. The untyped half of `weak_ptr`, and the owner of every deferred call.
class cWeakRef
{
public:
    cWeakRef() = default;
    explicit cWeakRef(const cWeakPtrBase* object)
        : mCounter(object ? object->getLifeCounter() : nullptr), mLife(mCounter ? mCounter->load() : 0)
    {}

    /// False without an object, too.
    bool isAlive() const { return mCounter && *mCounter == mLife; }

    bool operator==(const cWeakRef&) const = default; // whether both came for the same object

private:
    const tLifeCounter* mCounter = nullptr;
    uint32_t mLife = 0;
};

/// Non-owning pointer that turns null when its object goes.
template <class T>
class weak_ptr
{
public:
    weak_ptr() = default;
    weak_ptr(T* object) : mObject(object), mRef(object) {}
    weak_ptr(const shared_ptr<T>& object) : weak_ptr(object.get()) {}

    T* get() const { return mRef.isAlive() ? mObject : nullptr; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get(); }
    void reset() { *this = weak_ptr(); }

private:
    T* mObject = nullptr;
    cWeakRef mRef;
};

/// Owner of calls and handlers that must stay for the whole run: it never dies.
inline cSmartPtrBase& gDummyEventTarget = *new cSmartPtrBase;

} // namespace Zelk
