/*
 * Carries a change of state through a loading window. The window queues the change when its init
 * event comes, and at its finished event it looks up the new state by name and tells it. The state
 * that is left only hears the deinit event.
 */
#include "game/app/states/cGameState.h"

#include "engine/frame/cGameEngine.h"

using namespace Zelk;

namespace
{

StateManager& states()
{
    return cSingleton<cGameEngine>::mSingleton->mStateManager;
}

/// A loading window that knows where it leads.
class cTransitionWindow : public cLoadingWindow
{
public:
    cTransitionWindow(const char* state, const char* parameter) : mTarget(state), mParameter(parameter)
    {
        mInitEvent.addHandler({this, &cTransitionWindow::queueChange}, this);
        mFinishedEvent.addHandler({this, &cTransitionWindow::tellTarget}, this);
    }

private:
    // The change runs in the next frame, before the window's next step.
    void queueChange() { states().changeState(mTarget.c_str(), mParameter.c_str()); }

    void tellTarget()
    {
        // A target that is a plain IBaseState gives null here and is not told.
        if (auto* target = dynamic_cast<cGameState*>(states().getStateClass(mTarget.c_str())))
            target->onLoadingFinished();
    }

    // Copies, because the events come frames after the caller's strings may have gone.
    const std::string mTarget, mParameter;
};

} // namespace

void cGameState::changeBehindLoadingWindow(const char* state, const char* parameter, eLoadingWindowMode::Enum mode)
{
    auto* window = new cTransitionWindow(state, parameter);
    window->mDeinitEvent.addHandler({this, &cGameState::onLoadingDeinit}, this);
    window->show(mode);
}

void cGameState::changeAtOnce(const char* state)
{
    states().changeState(state);
}
