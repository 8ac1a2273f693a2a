#pragma once

#include "engine/core/IBaseState.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace Zelk
{

/// Runs the game's states: a stack of names, the top one current. Changes are queued as timed commands and carried out
/// at the start of an update, never at the call. The registered states live until the process ends. Names and
/// parameters have at most 63 characters; longer ones are refused. A change to a name that nobody registered leaves the
/// old state and runs none until the next change.
class StateManager
{
public:
    StateManager();
    ~StateManager();

    void init();
    void term(); // exits every stacked state, from the top down
    void clear();

    /// The first state registered is the one the first update enters.
    bool registerState(const char* name, IBaseState* state);
    IBaseState* getStateClass(const char* name) const;

    void changeState(const char* name, const char* parameter = "", float delay = 0.0f, bool clearQueue = false);
    void pushState(const char* name, const char* parameter = "", float delay = 0.0f, bool clearQueue = false);
    void popState(int count = 1, float delay = 0.0f, bool clearQueue = false);
    void popAllStates(float delay = 0.0f, bool clearQueue = false);

    void update(float dt);

    const char* getState() const; // the current state's name, or null
    unsigned getStateStackSize() const { return unsigned(mStack.size()); }
    IBaseState* getCurrentStateClass() const;
    bool isStateChangePending() const { return !mCommands.empty(); }
    unsigned getNumberOfRegisteredStates() const { return unsigned(mRegistry.size()); }
    std::string getRegisteredStateName(unsigned index) const;

private:
    enum class eOperation
    {
        Push,
        Change,
        Pop,
        PopAll,
    };
    struct sCommand
    {
        eOperation operation;
        std::string name;
        std::string parameter;
        float dueTime; // seconds of mClock
    };

    void queueEntry(eOperation operation, const char* name, const char* parameter, float delay, bool clearQueue);
    void execute(const sCommand& command);
    void open(const sCommand& command); // push or change
    void pop();
    void enter(const char* previousState, const char* parameter); // the top of the stack

    std::vector<std::string> mStack; // bottom first
    std::unordered_map<std::string, IBaseState*> mRegistry;
    std::vector<sCommand> mCommands; // in the order queued
    bool mFirstUpdatePending = false;
    bool mOpen = false;
    float mClock = 0.0f; // seconds updated since the last clear
};

} // namespace Zelk
