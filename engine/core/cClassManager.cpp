/*
 * Keeps the list of reflected classes, ties each to its parent by name and creates objects through
 * the factory found under a class name.
 */
#include "engine/core/cClassManager.h"

#include "engine/core/cClassInfo.h"

namespace Zelk
{

cClassInfo* cClassManager::addClass(const char* name, const char* parentName, tFactory factory)
{
    if (getClassInfo(name))
        cLogger::logInternal(eLogSeverity::CodeError, "multiple definition of class:%s", name);
    if (!*parentName)
        cLogger::logInternal(eLogSeverity::CodeError, "missing/invalid parentName for class %s in CLASS_DECL2", name);

    cClassInfo* info = new cClassInfo(name, parentName, factory);
    // Copies the pointers, so parent and child share the property objects. Properties added to the
    // parent later don't reach the child, and a parent registered later gives it none.
    if (const cClassInfo* parent = getClassInfo(parentName))
        info->mProperties = parent->mProperties;
    msClassInfos.push_back(info);
    checkParents();
    return info;
}

cClassInfo* cClassManager::getClassInfo(const char* name)
{
    // A linear search in registration order; the first match wins.
    for (cClassInfo* info : msClassInfos)
        if (info->mName == name)
            return info;
    return nullptr;
}

cObject* cClassManager::create(const char* name)
{
    const cClassInfo* info = getClassInfo(name);
    return info ? info->create() : nullptr;
}

// Runs after each registration over the whole list, so a class still without a parent is tried
// again; one whose parent never comes keeps null.
void cClassManager::checkParents()
{
    for (cClassInfo* info : msClassInfos)
        if (!info->mParent)
            info->mParent = getClassInfo(info->mParentName.c_str()); // some are registered before their parent
}

} // namespace Zelk
