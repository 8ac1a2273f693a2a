#include "game/app/states/cGSMenu.h"

#include "game/app/cApplication.h"

using namespace Zelk;

void cGSMenu::onEnter(const char* previousState, const char* parameter) {}

void cGSMenu::update(float dt)
{
    cSingleton<cApplication>::mSingleton->eraseSafeModeFlag(); // this start has come through
}

void cGSMenu::onExit(const char* nextState) {}
