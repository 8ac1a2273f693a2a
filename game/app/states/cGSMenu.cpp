#include "game/app/states/cGSMenu.h"

#include "game/app/cApplication.h"
#include "game/app/states/cGSSplash.h"

using namespace Zelk;

void cGSMenu::onEnter(const char* previousState, const char* parameter)
{
    mBackdrop = cGSSplash::ShowSplash();
}

void cGSMenu::update(float dt)
{
    cSingleton<cApplication>::mSingleton->eraseSafeModeFlag(); // this start has come through
}

void cGSMenu::onExit(const char* nextState)
{
    mBackdrop->removeFromParent();
    mBackdrop.reset();
}
