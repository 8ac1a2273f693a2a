#pragma once

#include "engine/core/IBaseState.h"
#include "engine/gui/widgets/cDockLayout.h"

/// The main menu.
class cGSMenu : public Zelk::IBaseState
{
public:
    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

private:
    Zelk::shared_ptr<Zelk::cDockLayout> mBackdrop;
};
