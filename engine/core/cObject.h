#pragma once

#include "engine/core/cClassManager.h"
#include "engine/core/cSmartPtr.h"

namespace Zelk
{

class cProperty;

/// Base of all objects that are created by the name of their class and set up through named properties.
class cObject : public cSmartPtrBase
{
public:
    static inline cClassInfo* mClassInfo = nullptr;
    static cObject* newInstance() { return new cObject; }
    static void registerClass();
    virtual cClassInfo* getClass() const { return mClassInfo; }

    /// The property of that name, inherited ones first; null when the class has none.
    cProperty* getProperty(const char* name) const;
};

} // namespace Zelk

/// Stands first in the body of a reflected class and declares what `cObject` has above:
///
///     CLASS_DECL2(cActorMine, "cActorDestroyable")
///
/// The class defines `registerClass`, which begins with `addClass` and goes on with its own properties:
///
///     cClassInfo& info = addClass();
///     info.property("ProxyRadius", &cActorMine::mProxyRadius);
#define CLASS_DECL2(Class, parentName)                                                                                 \
public:                                                                                                                \
    static inline Zelk::cClassInfo* mClassInfo = nullptr;                                                              \
    static Zelk::cObject* newInstance()                                                                                \
    {                                                                                                                  \
        return new Class;                                                                                              \
    }                                                                                                                  \
    static void registerClass();                                                                                       \
    Zelk::cClassInfo* getClass() const override                                                                        \
    {                                                                                                                  \
        return mClassInfo;                                                                                             \
    }                                                                                                                  \
                                                                                                                       \
private:                                                                                                               \
    static Zelk::cClassInfo& addClass()                                                                                \
    {                                                                                                                  \
        return *(mClassInfo = Zelk::cClassManager::addClass(#Class, parentName, newInstance));                         \
    }
