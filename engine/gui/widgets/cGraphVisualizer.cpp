/*
 * Draws one curve for each shown profiler node and lets a finger scroll through the frames. draw()
 * looks for the largest value over the whole history first, so all time curves share one scale and
 * can be compared. Dragging changes mScroll through setScroll(), which keeps it within the
 * history, and drawCurve() turns it into horizontal positions.
 */
#include "engine/gui/widgets/cGraphVisualizer.h"

#include "engine/gui/drawing/cGuiRenderer.h"
#include "engine/gui/sGuiEvent.h"

#include <algorithm>

namespace Zelk
{

void cGraphVisualizer::registerClass()
{
    addClass();
}

cGraphVisualizer::cGraphVisualizer()
{
    setMaterial("color.gmt");
}

const sGuiColor3f& cGraphVisualizer::getNodeColor(int node)
{
    static constexpr sGuiColor3f COLORS[] = {
        {1.0f, 1.0f, 1.0f}, {1.0f, 0.0f, 0.0f}, {0.0f, 1.0f, 0.0f}, {0.0f, 0.0f, 1.0f}, {0.0f, 1.0f, 1.0f},
        {1.0f, 0.0f, 1.0f}, {1.0f, 1.0f, 0.0f}, {0.5f, 0.5f, 0.5f}, {0.5f, 0.0f, 0.0f}, {0.0f, 0.5f, 0.0f},
        {0.0f, 0.0f, 0.5f}, {0.0f, 0.5f, 0.5f}, {0.5f, 0.0f, 0.5f}, {0.5f, 0.5f, 0.0f},
    };
    // The 14 colours repeat, so node 14 is white again like node 0.
    return COLORS[node % std::size(COLORS)];
}

void cGraphVisualizer::setScroll(float scroll)
{
    // The limit is the last frame: with 100 frames the scroll ends at 99 * 8 = 792.
    mScroll = std::clamp(scroll, 0.0f, float(ProfileGetFrameCount() - 1) * FRAME_WIDTH);
}

void cGraphVisualizer::draw(cGuiRenderer* renderer)
{
    const tValue getTotal = [](const sProfileNodeInfo& info) { return info.total; };
    const tValue getCount = [](const sProfileNodeInfo& info) { return float(info.count); };
    const sGuiVec2 size = getContentSize();
    renderer->setMaterial(_getMaterialToUse());

    // The lower bound avoids a division by 0 and keeps tiny times from being blown up; times
    // beyond 0.1 s run out at the top. With a height of 210 and a slowest time of 0.02 s, a second
    // is 10000 units high, so 0.01 s reaches 100 and the slowest frame stays 10 below the top.
    const float slowest = std::clamp(findLargest(getTotal), 0.001f, 0.1f); // seconds
    for (int node = 0; node < ProfileNodeCount(); node++)
    {
        if (!mShown[node])
            continue;
        const auto [r, g, b] = getNodeColor(node);
        renderer->setColor(r, g, b, getOpacity());
        drawCurve(renderer, node, getTotal, (size.y - 10.0f) / slowest);
        if (std::ranges::count(mShown, true) == 1)
        {
            renderer->setColor(r, g, b, getOpacity() * 0.5f);
            // The highest count reaches half the height. The minimum of 1 prevents a division by 0
            // when the node never ran.
            drawCurve(renderer, node, getCount, size.y / 2.0f / std::max(findLargest(getCount), 1.0f));
        }
    }

    // Has to stand at the same three quarters of the width that drawCurve() uses for the current
    // frame.
    const sGuiVec2 current[] = {{size.x * 0.75f, 0.0f}, {size.x * 0.75f, size.y}};
    renderer->setColor(1.0f, 1.0f, 1.0f, getOpacity());
    renderer->draw(eGuiPrimitive::Lines, current, 2, eGuiVertexFormat::Position);
}

float cGraphVisualizer::findLargest(tValue value) const
{
    // Stays 0 when no node is shown or there are no frames; the callers put a lower bound on it
    // before they divide.
    float largest = 0.0f;
    for (int frame = 0; frame < ProfileGetFrameCount(); frame++)
    {
        int count = 0;
        const sProfileNodeInfo* nodes = ProfileGetNodeInfo(frame, count);
        for (int node = 0; node < count; node++)
            if (mShown[node])
                largest = std::max(largest, value(nodes[node]));
    }
    return largest;
}

void cGraphVisualizer::drawCurve(cGuiRenderer* renderer, int node, tValue value, float unitHeight) const
{
    const float width = getContentSize().x;
    std::vector<sGuiVec2> points;
    for (int frame = 0; frame < ProfileGetFrameCount(); frame++)
    {
        // The scroll cancels the current frame's own offset: at a width of 400 and a scroll of
        // 400, frame 50 lies at 300 + 400 - 400 = 300.
        const float x = width * 0.75f + float(frame) * FRAME_WIDTH - mScroll;
        // One more frame on either side lets the line run right up to the edges.
        if (x >= -FRAME_WIDTH && x <= width + FRAME_WIDTH)
            points.push_back({x, value(getFrame(frame)->nodes[node]) * unitHeight});
    }
    renderer->draw(eGuiPrimitive::LineStrip, points.data(), uint32_t(points.size()), eGuiVertexFormat::Position);
}

bool cGraphVisualizer::handleEvent(sGuiEvent& event)
{
    const sGuiVec2 point = convertToNodeSpace({event.x, event.y});
    const sGuiVec2 size = getContentSize();
    switch (event.kind)
    {
    case eGuiEvent::TouchBegan:
        // A drag has to begin on the widget, but may then leave it.
        mDragging = point.x >= 0.0f && point.y >= 0.0f && point.x <= size.x && point.y <= size.y;
        mLastX = point.x;
        break;
    case eGuiEvent::TouchMoved:
        if (mDragging)
            setScroll(mScroll - (point.x - mLastX)); // the curves follow the finger
        mLastX = point.x;
        break;
    case eGuiEvent::TouchEnded:
    case eGuiEvent::TouchCancelled: mDragging = false; break;
    default: break;
    }
    return cWidget::handleEvent(event); // whatever lies behind the curves can be touched, too
}

} // namespace Zelk
