/*
 * Registers the base class of level components, without any properties.
 */
#include "game/level/nodes/cLevelComponent.h"

void cLevelComponent::registerClass()
{
    addClass();
}
