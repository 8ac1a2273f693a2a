#pragma once

#include <cstring>
#include <type_traits>
#include <utility>

namespace fastdelegate
{

/// A call that is not made yet: an object with one of its member functions, or a plain function.
/// Small, copied freely, and comparable, so that whoever added a delegate can find and remove it again.
/// It owns nothing: whoever keeps one beside a weak owner asks that owner first. Once its call has begun it is not
/// looked at any more, so the call may move or remove it.
template <class R, class... Args>
class FastDelegate
{
public:
    FastDelegate() = default;

    template <class T, class C>
    FastDelegate(T* object, R (C::*function)(Args...))
    {
        bind<C>(static_cast<C*>(object), function);
    }

    template <class T, class C>
    FastDelegate(const T* object, R (C::*function)(Args...) const)
    {
        bind<const C>(static_cast<const C*>(object), function);
    }

    FastDelegate(R (*function)(Args...))
    {
        if (!function)
            return;
        std::memcpy(mFunction, &function, sizeof function);
        mInvoke = [](const FastDelegate& self, Args... args) -> R {
            R (*call)(Args...);
            std::memcpy(&call, self.mFunction, sizeof call);
            return call(std::forward<Args>(args)...);
        };
    }

    /// A lambda without captures counts as a plain function.
    template <class F>
    requires(std::is_convertible_v<F, R (*)(Args...)>&& std::is_class_v<F>) FastDelegate(F function)
        : FastDelegate(static_cast<R (*)(Args...)>(function))
    {}

    R operator()(Args... args) const { return mInvoke(*this, std::forward<Args>(args)...); }

    bool empty() const { return !mInvoke; }
    explicit operator bool() const { return mInvoke; }
    void clear() { *this = FastDelegate(); }

    bool operator==(const FastDelegate& other) const
    {
        return mObject == other.mObject && std::memcmp(mFunction, other.mFunction, sizeof mFunction) == 0;
    }

private:
    template <class C, class Function>
    void bind(C* object, Function function)
    {
        static_assert(sizeof function <= sizeof mFunction);
        if (!function)
            return;
        mObject = const_cast<void*>(static_cast<const void*>(object));
        std::memcpy(mFunction, &function, sizeof function);
        mInvoke = [](const FastDelegate& self, Args... args) -> R {
            Function call;
            std::memcpy(&call, self.mFunction, sizeof call);
            return (static_cast<C*>(self.mObject)->*call)(std::forward<Args>(args)...);
        };
    }

    void* mObject = nullptr;                                        // null for a plain function
    unsigned char mFunction[2 * sizeof(void*)] = {};                // a function or member-function pointer
    R (*mInvoke)(const FastDelegate& self, Args... args) = nullptr; // knows the type behind the bytes; null: empty
};

// The return type stands last and is void unless given: FastDelegate2<cWidget*, sGuiEvent&, bool>.
template <class R = void>
using FastDelegate0 = FastDelegate<R>;
template <class A, class R = void>
using FastDelegate1 = FastDelegate<R, A>;
template <class A, class B, class R = void>
using FastDelegate2 = FastDelegate<R, A, B>;
template <class A, class B, class C, class R = void>
using FastDelegate3 = FastDelegate<R, A, B, C>;

} // namespace fastdelegate
