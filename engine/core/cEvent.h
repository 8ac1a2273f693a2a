#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSmartPtr.h"

#include <type_traits>
#include <vector>

namespace Zelk
{

/// Delegates with weak owners, in the order in which they are called. A handler whose owner is gone is never called
/// again, so nobody needs to unsubscribe before dying; its place is reused by the next one added.
template <class... Args>
class cHandlerList
{
public:
    using tHandler = fastdelegate::FastDelegate<void, Args...>;

    /// A handler without an owner is never called.
    void addHandler(const tHandler& handler, const cWeakPtrBase* owner)
    {
        for (sHandler& slot : mHandlers)
        {
            if (!slot.owner.isAlive())
            {
                slot = {cWeakRef(owner), handler};
                return;
            }
        }
        mHandlers.push_back({cWeakRef(owner), handler});
    }

    /// Removes the first handler that equals the given one.
    void removeHandler(const tHandler& handler)
    {
        for (auto it = mHandlers.begin(); it != mHandlers.end(); ++it)
        {
            if (it->handler == handler)
            {
                mHandlers.erase(it);
                return;
            }
        }
    }

    bool hasLiveHandler() const
    {
        for (const sHandler& slot : mHandlers)
            if (slot.owner.isAlive())
                return true;
        return false;
    }

    /// Calls every live handler. They may add and remove handlers meanwhile.
    void callAll(Args... args) const
    {
        for (size_t i = 0; i < mHandlers.size(); i++)
            if (mHandlers[i].owner.isAlive())
                mHandlers[i].handler(args...);
    }

private:
    struct sHandler
    {
        cWeakRef owner;
        tHandler handler;
    };
    std::vector<sHandler> mHandlers;
};

/// Event of the engine, delivered at once on the calling thread, which must be the main thread.
template <class T = void>
class cEvent : public cHandlerList<T>
{
public:
    void raiseNow(T argument)
    {
        if constexpr (std::is_pointer_v<T> && std::is_base_of_v<cSmartPtrBase, std::remove_pointer_t<T>>)
        {
            const shared_ptr<std::remove_pointer_t<T>> held(argument); // a handler may drop the last other owner
            this->callAll(argument);
        }
        else
        {
            this->callAll(argument);
        }
    }
};

template <>
class cEvent<void> : public cHandlerList<>
{
public:
    void raiseNow() { callAll(); }
};

/// One value on its way into a scheduled call that takes a shared argument.
template <class T>
class cEventParam : public cSmartPtrBase
{
public:
    explicit cEventParam(T value) : mValue(std::move(value)) {}
    T mValue;
};

} // namespace Zelk
