#include "game/app/gameClasses.h"

#include "game/app/widgets/cButtonNormal.h"
#include "game/app/widgets/cButtonUpgrade.h"
#include "game/app/widgets/cCursor.h"
#include "game/app/widgets/cSliderEx.h"
#include "game/level/nodes/cLevelComponent.h"
#include "game/level/terrain/cLevelComponent_Heightmap.h"

// A class inherits the properties that its parent has at that moment: parents stand first.
void registerGameClasses()
{
    static bool registered = false;
    if (std::exchange(registered, true))
        return;

    cButtonNormal::registerClass();
    cButtonUpgrade::registerClass();
    cCursor::registerClass();
    cSliderEx::registerClass();
    cLevelComponent::registerClass();
    cLevelComponent_Heightmap::registerClass();
}
