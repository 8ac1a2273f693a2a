#pragma once

#include <vector>

namespace Zelk
{

class cClassInfo;
class cObject;

/// Every reflected class of the engine and the game. Filled once at start-up, parents first; after that levels,
/// templates and spawners create objects by the names of their classes. Names are case-sensitive. Main thread only.
class cClassManager
{
public:
    using tFactory = cObject* (*)();

    /// The new class starts with the properties that its parent has by now.
    static cClassInfo* addClass(const char* name, const char* parentName, tFactory factory);

    static cClassInfo* getClassInfo(const char* name); // null when there is none
    static cClassInfo* getClassInfo(unsigned index) { return msClassInfos[index]; }

    /// A new object that nobody owns yet, or null when no class has that name.
    static cObject* create(const char* name);

    /// In the order registered. Neither the list nor the classes are ever freed.
    static inline std::vector<cClassInfo*>& msClassInfos = *new std::vector<cClassInfo*>;

private:
    static void checkParents();
};

} // namespace Zelk
