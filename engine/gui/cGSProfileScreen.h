#pragma once

#include "engine/core/IBaseState.h"
#include "engine/core/profiler.h"
#include "engine/gui/widgets/cDockLayout.h"

namespace Zelk
{

class StateManager;
class cButton;
class cGraphVisualizer;

/// Shows what the profiler measured: the nodes of one frame in the order they began, and their curves over all frames.
/// Dragging chooses the frame, a touch on a node leaves only that one. Push it over the state to be looked at; the
/// history stands still meanwhile. It is for developers: no button of the game leads here.
class cGSProfileScreen : public IBaseState
{
public:
    explicit cGSProfileScreen(StateManager& states) : mStates(states) {}

    void onEnter(const char* previousState, const char* parameter) override;
    void update(float dt) override;
    void onExit(const char* nextState) override;

private:
    enum eTag
    {
        CloseTag = 100,
        ListTag = 101,
        GraphTag = 102,
        FirstNodeTag = 103, // plus the node
    };

    void showFrame(); // builds the list anew
    void addNode(int node, const sProfileNodeInfo& info, float frameTime, float y);
    void addLabel(const char* text, float y, float brightness);
    void onButtonPressed(cButton* button);

    StateManager& mStates;
    shared_ptr<cDockLayout> mLayout;
    cWidget* mList = nullptr;           // the layout's
    cGraphVisualizer* mGraph = nullptr; // the layout's
    int mFrame = -1;                    // the one on show
    int mSelected = -1;                 // the only node on show; -1: all
};

} // namespace Zelk
