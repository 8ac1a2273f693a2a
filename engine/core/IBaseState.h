#pragma once

#include "engine/core/cSmartPtr.h"

namespace Zelk
{

/// Stands for the absence of a state in the names that the callbacks get.
inline constexpr char g_szInvalidState[] = "invalid state";

/// A top-level state of the game, such as the menu or a run.
class IBaseState : public cWeakPtrBase
{
public:
    virtual void onEnter(const char* previousState, const char* parameter) {}
    virtual void update(float dt) {} // every frame while the state is on the stack, also below others
    virtual void onExit(const char* nextState) {}
    virtual void onOverride(const char* newState) {}    // another state was pushed over this one
    virtual void onResume(const char* previousState) {} // and was popped again
};

} // namespace Zelk
