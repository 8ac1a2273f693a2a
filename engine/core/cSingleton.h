#pragma once

/// The slot of a manager that exists once. The manager's constructor fills it, its destructor clears it.
template <class T>
struct cSingleton
{
    static inline T* mSingleton = nullptr;
};
