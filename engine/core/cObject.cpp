#include "engine/core/cObject.h"

#include "engine/core/cClassInfo.h"

namespace Zelk
{

void cObject::registerClass()
{
    mClassInfo = cClassManager::addClass("cObject", "_", newInstance); // no class has that name: this is the root
}

cProperty* cObject::getProperty(const char* name) const
{
    for (cProperty* property : getClass()->mProperties)
        if (property->mName == name)
            return property;
    return nullptr;
}

} // namespace Zelk
