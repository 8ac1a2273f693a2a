/*
 * Carries out state changes that were queued with a due time on the manager's own clock. `init`
 * has to come before `registerState`, and the first registered state becomes the bottom of the
 * stack. Each `update` advances the clock, enters that first state once, runs the due commands and
 * then updates the stacked states from the top down. The stack holds names only, and each use
 * looks up the state in the registry.
 */
#include "engine/core/StateManager.h"

#include "engine/core/cMemory.h"

#include <cstring>
#include <iterator>

namespace Zelk
{

// An empty string passes, which the default parameter relies on. 63 characters are accepted, 64
// are not.
static bool isValidName(const char* szState)
{
    constexpr size_t MAX_LENGTH = 63;
    if (!szState)
        cLogger::logInternal(eLogSeverity::CodeError, "szState mustn't be NULL");
    else if (std::strlen(szState) > MAX_LENGTH)
        cLogger::logInternal(eLogSeverity::CodeError, "szState length too long");
    else
        return true;
    return false;
}

StateManager::StateManager()
{
    clear();
}

StateManager::~StateManager()
{
    term();
}

void StateManager::init()
{
    mFirstUpdatePending = true;
    mOpen = true;
}

void StateManager::term()
{
    // `clear` closes the manager, so the destructor does nothing after an explicit `term`.
    if (!mOpen)
        return;
    for (auto name = mStack.rbegin(); name != mStack.rend(); ++name)
        if (IBaseState* state = getStateClass(name->c_str()))
            state->onExit(g_szInvalidState);
    clear();
}

void StateManager::clear()
{
    mStack.clear();
    mRegistry.clear();
    mCommands.clear();
    mFirstUpdatePending = false;
    mOpen = false;
    mClock = 0.0f;
}

bool StateManager::registerState(const char* name, IBaseState* state)
{
    // The name is checked before it becomes a std::string, which must not be built from null. A
    // name already taken keeps its first state and gives false.
    if (!mOpen || !isValidName(name) || !mRegistry.try_emplace(name, state).second)
        return false;
    if (mRegistry.size() == 1)
        mStack.push_back(name);
    return true;
}

IBaseState* StateManager::getStateClass(const char* name) const
{
    if (!isValidName(name))
        return nullptr;
    const auto found = mRegistry.find(name);
    return found != mRegistry.end() ? found->second : nullptr;
}

void StateManager::changeState(const char* name, const char* parameter, float delay, bool clearQueue)
{
    queueEntry(eOperation::Change, name, parameter, delay, clearQueue);
}

void StateManager::pushState(const char* name, const char* parameter, float delay, bool clearQueue)
{
    queueEntry(eOperation::Push, name, parameter, delay, clearQueue);
}

void StateManager::popState(int count, float delay, bool clearQueue)
{
    if (clearQueue)
        mCommands.clear();
    // With a count of 3 and a delay of 2 at clock 10 the due times are 12, 0 and 0; the last two
    // wait behind the first. A count of 0 queues nothing, but clearQueue still applies.
    for (int i = 0; i < count; i++)
        mCommands.push_back({eOperation::Pop, "", "", i == 0 ? mClock + delay : 0.0f}); // the others follow at once
}

void StateManager::popAllStates(float delay, bool clearQueue)
{
    if (clearQueue)
        mCommands.clear();
    mCommands.push_back({eOperation::PopAll, "", "", mClock + delay});
}

void StateManager::update(float dt)
{
    if (mRegistry.empty())
        return;
    // Written as a negation so that NaN is caught, too. It only logs; the update goes on with the
    // value.
    if (!(dt >= 0.0f && dt < 100.0f))
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid delta time. Possibly uninitialized variable");
    mClock += dt;

    // Comes before the queue, so commands queued before the first update find the initial state
    // entered.
    if (mFirstUpdatePending)
    {
        mFirstUpdatePending = false;
        enter(g_szInvalidState, "");
    }

    // The first command that is not due yet holds back all behind it. States may queue and clear commands meanwhile, so
    // each one leaves the queue before it is carried out.
    while (!mCommands.empty() && mCommands.front().dueTime <= mClock)
    {
        const sCommand command = std::move(mCommands.front());
        mCommands.erase(mCommands.begin());
        execute(command);
    }

    for (size_t i = mStack.size(); i-- > 0;)
        if (IBaseState* state = getStateClass(mStack[i].c_str()))
            state->update(dt);
}

const char* StateManager::getState() const
{
    // Points into the stack's own string, so it is good only until the stack changes.
    return mStack.empty() ? nullptr : mStack.back().c_str();
}

IBaseState* StateManager::getCurrentStateClass() const
{
    if (!mStack.empty())
        return getStateClass(mStack.back().c_str());
    cLogger::logInternal(eLogSeverity::CodeError, "no current state");
    return nullptr;
}

std::string StateManager::getRegisteredStateName(unsigned index) const
{
    // The index follows the hash map's order, not that of registration, and a further registration
    // may change it.
    return index < mRegistry.size() ? std::next(mRegistry.begin(), index)->first : "";
}

void StateManager::queueEntry(eOperation operation, const char* name, const char* parameter, float delay,
                              bool clearQueue)
{
    // Checked before clearing, so a refused call leaves the queue as it was. Whether the name is
    // registered shows only in `enter`.
    if (!isValidName(name) || !isValidName(parameter))
        return;
    if (clearQueue)
        mCommands.clear();
    mCommands.push_back({operation, name, parameter, mClock + delay});
}

void StateManager::execute(const sCommand& command)
{
    switch (command.operation)
    {
    case eOperation::Push:
    case eOperation::Change: open(command); break;
    case eOperation::Pop: pop(); break;
    case eOperation::PopAll:
        // The states in between are resumed before they exit: from A, B, C, first C exits and B
        // resumes, then B exits and A resumes.
        while (mStack.size() > 1)
            pop();
        break;
    }
}

void StateManager::open(const sCommand& command)
{
    // A copy, since the stack's string is gone or may have moved by the time `enter` gets it.
    const std::string previous = mStack.back();
    const char* name = command.name.c_str();
    // Opening the current state again does nothing, not even with a new parameter.
    if (previous == name)
        return;

    IBaseState* state = getCurrentStateClass();
    if (command.operation == eOperation::Push)
    {
        if (state)
            state->onOverride(name);
    }
    else
    {
        // Told while the old state is still on top, so `getState` gives its own name during the
        // callback; `onEnter` comes after the push and sees the new one.
        if (state)
            state->onExit(name);
        mStack.pop_back();
    }
    mStack.push_back(name);
    enter(previous.c_str(), command.parameter.c_str());
}

void StateManager::pop()
{
    // The bottom state can be changed but not popped.
    if (mStack.size() < 2)
        return;
    const std::string removed = mStack.back();
    if (IBaseState* state = getCurrentStateClass())
        state->onExit(mStack[mStack.size() - 2].c_str());
    mStack.pop_back();
    if (IBaseState* state = getCurrentStateClass())
        state->onResume(removed.c_str());
}

void StateManager::enter(const char* previousState, const char* parameter)
{
    cMemory::setMark(getState());
    // An unregistered name stays on the stack, where `update` passes over it.
    if (IBaseState* state = getCurrentStateClass())
        state->onEnter(previousState, parameter);
    else
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid state name : %s", getState());
}

} // namespace Zelk
