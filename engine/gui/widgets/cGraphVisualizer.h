#pragma once

#include "engine/core/profiler.h"
#include "engine/gui/cWidget.h"

#include <array>

namespace Zelk
{

/// Curves of the time that profiled nodes took, frame by frame. Dragging scrolls through the profiler's history; a
/// white line marks the current frame. With a single node on show, a paler curve counts how often it ran.
class cGraphVisualizer : public cWidget
{
    CLASS_DECL2(cGraphVisualizer, "cWidget")

public:
    cGraphVisualizer();

    void hideNodes() { mShown.fill(false); }
    void showNode(int node) { mShown[node] = true; }
    static const sGuiColor3f& getNodeColor(int node);

    void setCurrentFrame(int frame) { setScroll(float(frame) * FRAME_WIDTH); }
    int getCurrentFrame() const { return int(mScroll / FRAME_WIDTH); }

    void draw(cGuiRenderer* renderer) override;
    bool handleEvent(sGuiEvent& event) override;

private:
    static constexpr float FRAME_WIDTH = 8.0f;

    using tValue = float (*)(const sProfileNodeInfo&);

    void setScroll(float scroll);
    /// The largest value that a shown node has in any frame.
    float findLargest(tValue value) const;
    void drawCurve(cGuiRenderer* renderer, int node, tValue value, float unitHeight) const;

    std::array<bool, sProfileFrame::MAX_NODES> mShown{};
    float mScroll = 0.0f; // units from the first frame to the current one
    bool mDragging = false;
    float mLastX = 0.0f; // where the finger that drags was
};

} // namespace Zelk
