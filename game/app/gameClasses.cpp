#include "game/app/gameClasses.h"

#include "game/level/nodes/cLevelComponent.h"

// A class inherits the properties that its parent has at that moment: parents stand first.
void registerGameClasses()
{
    static bool registered = false;
    if (std::exchange(registered, true))
        return;

    cLevelComponent::registerClass();
}
