#pragma once

#include "engine/core/cSingleton.h"
#include "engine/core/cTaskManager.h"

/// Java calls back on whatever thread it likes, even from inside the call that asked. So a native only takes copies of
/// its values and posts them with this. The call runs in one of the main thread's next frames, if the service still
/// exists then; it reaches the handlers that were added in the meantime, too.
template <class Service, class Call>
void postTo(Call call)
{
    Zelk::runOnMainThread([call = std::move(call)] {
        if (Service* service = cSingleton<Service>::mSingleton)
            call(*service);
    });
}
