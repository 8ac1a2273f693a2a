/*
 * Draws a frozen picture of the profiler's measurements and lets a developer step through it by
 * hand. Entering pauses the profiler and builds a layout with a list, a graph and a close button.
 * From then on the graph owns the choice of frame: `update` compares it with the frame on show and
 * has the list rebuilt when they differ. A press on a row changes the selection and rebuilds the
 * same list. Leaving drops the layout and lets the profiler run again, so entering and leaving
 * must stay paired.
 */
#include "engine/gui/cGSProfileScreen.h"

#include "engine/core/StateManager.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/text/cLabel.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cGraphVisualizer.h"
#include "engine/gui/widgets/cSprite.h"

#include <algorithm>
#include <vector>

namespace Zelk
{

static constexpr char FONT[] = "fonts/rpgfont.fixfnt";
static constexpr float ROW_HEIGHT = 20.0f;

// The white image is 4 by 4, so a scale of 3 gives a square of 12 units. The anchor puts
// `position` at the middle of the left edge.
static cSprite* addBlank(cWidget* parent, const sGuiVec2& scale, const sGuiVec2& position, const sGuiColor3f& color)
{
    auto* blank = parent->addChild(new cSprite(cSingleton<cGuiManager>::mSingleton->mWhiteImage.get()));
    blank->setAnchorPoint({0.0f, 0.5f});
    blank->setScaleXY(scale);
    blank->setPosition(position);
    blank->setColor(color);
    return blank;
}

void cGSProfileScreen::onEnter(const char* previousState, const char* parameter)
{
    ProfilePause();
    // Both are reset here because the state may be entered again. A frame of -1 differs from the
    // graph's, so the first `update` fills the list.
    mSelected = -1;
    mFrame = -1;
    mLayout = new cDockLayout(eDockLayout::FitCenter, {960.0f, 640.0f}, true);
    // Takes the events that reach the layout, so they do not go on to the state underneath.
    mLayout->setEventHandler(WidgetEventHandler_ReturnTrue, &gDummyEventTarget);
    cSingleton<cGuiManager>::mSingleton->getRootWidget()->addChild(mLayout.get(), cWidget::ON_TOP);
    // Reaches from x -1000 to 3000 and from y -2000 to 2000, well beyond the layout's 960 by 640,
    // so that margins of the window are covered too.
    addBlank(mLayout.get(), {1000.0f, 1000.0f}, {-1000.0f, 0.0f}, {0.1f, 0.08f, 0.07f});

    mList = mLayout->addChild(new cWidget, 0, ListTag);
    mGraph = mLayout->addChild(new cGraphVisualizer, 0, GraphTag);
    mGraph->setPosition(mLayout->mSafeMin);
    mGraph->setContentSize(mLayout->getContentSize());
    // With 300 frames measured this opens at frame 260.
    mGraph->setCurrentFrame(ProfileGetFrameCount() - 40);

    auto* close = mLayout->addChild(new cButton(nullptr, "CLOSE", FONT), 0, CloseTag);
    close->setAnchorPoint({1.0f, 1.0f});
    close->setPosition(mLayout->mSafeMax);
    close->mMargins = {20.0f, 20.0f, 20.0f, 20.0f};
    close->mOnPressed.addHandler({this, &cGSProfileScreen::onButtonPressed}, this);
}

void cGSProfileScreen::onExit(const char* nextState)
{
    mLayout->removeFromParent();
    mLayout.reset();
    ProfileResume();
}

void cGSProfileScreen::update(float dt)
{
    if (mFrame != mGraph->getCurrentFrame())
        showFrame();
}

void cGSProfileScreen::showFrame()
{
    mFrame = mGraph->getCurrentFrame();
    mList->removeAllChildren();
    // `addNode` switches the curves on again for the nodes to be shown.
    mGraph->hideNodes();
    float y = mLayout->mSafeMax.y - 10.0f;

    int count = 0;
    // `count` is used again for the log below, so the nodes must be gathered before that call.
    const sProfileNodeInfo* infos = ProfileGetNodeInfo(mFrame, count);
    std::vector<int> nodes;
    for (int node = 0; node < count; node++)
        if (infos[node].count > 0)
            nodes.push_back(node);
    // Nodes that began at the same moment keep the order of their numbers.
    std::ranges::stable_sort(nodes, {}, [&](int node) { return infos[node].firstBegin; });
    for (int node : nodes)
    {
        addNode(node, infos[node], ProfileGetFrameTime(mFrame), y);
        y -= ROW_HEIGHT;
    }

    const sProfileFrameLogInfo* entries = ProfileGetLog(mFrame, count);
    // Sorted as a copy, since the profiler's own entries are read-only here.
    std::vector<sProfileFrameLogInfo> log(entries, entries + count);
    std::ranges::sort(log, {}, &sProfileFrameLogInfo::value);
    for (const sProfileFrameLogInfo& entry : log)
    {
        addLabel(LocalizedStringPrintf("%s %s %.2fms", entry.name, entry.text, entry.seconds * 1000.0f).c_str(), y,
                 1.0f);
        y -= ROW_HEIGHT;
    }
}

/// A row: the node's colour, what it took, and behind that the part of the frame in which it ran.
void cGSProfileScreen::addNode(int node, const sProfileNodeInfo& info, float frameTime, float y)
{
    const sGuiVec2 left = {mLayout->mSafeMin.x, y};
    const float width = mLayout->getContentSize().x;
    const sGuiColor3f color = cGraphVisualizer::getNodeColor(node);
    const bool shown = mSelected == -1 || mSelected == node;
    if (shown)
    {
        mGraph->showNode(node);
        // Units per second. With a width of 960 and a frame of 0.016 s this is 60000, so a node
        // that ran from 0.004 to 0.008 s starts at 240 and is 240 wide, a scale of 60 on the 4
        // wide image. A frame without a length gives bars of no width instead of a division by
        // zero.
        const float scale = frameTime > 0.0f ? width / frameTime : 0.0f;
        addBlank(mList, {(info.lastEnd - info.firstBegin) * scale / 4.0f, 4.0f},
                 left + sGuiVec2{info.firstBegin * scale, 0.0f}, color)
            ->setOpacity(0.35f);
    }
    addBlank(mList, {3.0f, 3.0f}, left + sGuiVec2{4.0f, 0.0f}, color);
    addLabel(LocalizedStringPrintf("%s %.2f x%d", ProfileNodeName(node), info.total * 1000.0f, info.count).c_str(), y,
             shown ? 1.0f : 0.75f);

    // Lies over the whole row, and its tag carries the node: node 5 gets 108, from which
    // `onButtonPressed` subtracts `FirstNodeTag` again.
    auto* button = mList->addChild(new cButton, 0, FirstNodeTag + node);
    button->setContentSize({width, ROW_HEIGHT});
    button->setAnchorPoint({0.0f, 0.5f});
    button->setPosition(left);
    button->mOnPressed.addHandler({this, &cGSProfileScreen::onButtonPressed}, this);
}

void cGSProfileScreen::addLabel(const char* text, float y, float brightness)
{
    auto* label = mList->addChild(new cLabel(cLocalizedString(text, FromFLOC), FONT));
    label->setAnchorPoint({0.0f, 0.5f});
    // The colour square ends 16 units from the left edge; the text starts just after it.
    label->setPosition({mLayout->mSafeMin.x + 22.0f, y});
    label->setColor({brightness, brightness, brightness});
}

void cGSProfileScreen::onButtonPressed(cButton* button)
{
    if (button->getTag() == CloseTag)
    {
        mStates.popState();
        return;
    }
    // While one node is selected, a press on whichever row brings all of them back.
    mSelected = mSelected == -1 ? int(button->getTag()) - FirstNodeTag : -1;
    // Removes the pressed button together with the old list, so `button` is not used after this.
    showFrame();
}

} // namespace Zelk
