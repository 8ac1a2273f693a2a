#pragma once

#include "engine/core/cEvent.h"
#include "engine/core/cTaskManager.h"

/// Events of the game and its platform services. They may be raised from any thread; the handlers always run on the
/// main thread, when the frame runs its queued calls.
class cEvent0 : public Zelk::cHandlerList<>
{};

template <class T>
class cEvent1 : public Zelk::cHandlerList<T>
{};

namespace Zelk
{

/// Delivers to the handlers there are now, as far as their owners still live then. Off the main thread "now" is the
/// moment of delivery, since the list may only be read on the main thread. The event must outlive the delivery.
template <class... Args>
void raiseGameEvent(cHandlerList<Args...>& event, Args... arguments)
{
    if (cTaskManager::getThreadID() != 0)
        runOnMainThread([&event, arguments...] { cHandlerList(event).callAll(arguments...); });
    else
        runOnMainThread([handlers = event, arguments...] { handlers.callAll(arguments...); });
}

} // namespace Zelk

inline void raiseNow(cEvent0& event)
{
    Zelk::raiseGameEvent(event);
}

template <class T>
void raiseNow(cEvent1<T>& event, std::type_identity_t<T> argument)
{
    Zelk::raiseGameEvent<T>(event, argument);
}
