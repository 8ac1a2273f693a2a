/*
 * Draws the widget tree, offers it events, steps the widgets' actions and deletes widgets that
 * nobody holds. Drawing runs from back to front and events from front to back, with the widget
 * itself between its children of negative z-order and the others. The drawing walks go through
 * `visitChild`, which also takes out children that are due. Actions share one scheduled call per
 * widget, and stopped ones stay in the list as nulls while a pass runs. Deletion takes two steps:
 * `deleteThis` lists a widget, and `deleteUnreferencedWidgets` later decides by its reference
 * count.
 */
#include "engine/gui/cWidget.h"

#include "engine/gui/cGuiAction.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiRenderer.h"

// How widgets are drawn, offered events, animated and deleted. Handlers and actions may change the tree on the way, so
// every walk looks at the list anew after each call.

namespace Zelk
{

static std::vector<cWidget*> gUnreferencedWidgets;

void cWidget::drawHier(cGuiRenderer* renderer)
{
    if (!getVisible())
    {
        checkHier();
        return;
    }
    // Cleared before anything is drawn, so that what happens during drawing is still there for the
    // next frame.
    mState &= ~eWidgetState::HappenedMask;
    const bool fades = mOpacityHier != 1.0f; // kept, as drawing may change it
    renderer->pushTransform(eGuiTransform::Model);
    if (fades)
        renderer->pushColorAlphaMultiplier(mOpacityHier);
    transform(renderer);
    drawWithChildren(renderer);
    if (fades)
        renderer->popColorAlphaMultiplier();
    renderer->popTransform(eGuiTransform::Model);
}

void cWidget::drawWithChildren(cGuiRenderer* renderer)
{
    // Both loops share the index. With z-orders -1, 0 and 5 the first loop draws child 0 and stops
    // at 1, then the widget draws itself, then children 1 and 2 follow.
    size_t index = 0;
    for (; index < mChildren.size(); index++)
    {
        cWidget* child = visitChild(index);
        if (!child || child->mZOrder >= 0)
            break;
        child->drawHier(renderer);
    }
    draw(renderer);
    for (; index < mChildren.size(); index++)
        if (cWidget* child = visitChild(index))
            child->drawHier(renderer);
}

void cWidget::checkHier()
{
    mState &= ~eWidgetState::HappenedMask;
    for (size_t index = 0; cWidget* child = visitChild(index); index++)
        child->checkHier();
}

cWidget* cWidget::visitChild(size_t index)
{
    const uint32_t due = cSingleton<cGuiManager>::mSingleton->getRemovalValue();
    // A loop, because the next child slides into the freed index and may be due as well.
    while (index < mChildren.size() && (mChildren[index]->mState & eWidgetState::RemovalMask) == due)
        eraseChild(index);
    return index < mChildren.size() ? mChildren[index].get() : nullptr;
}

void cWidget::transform(cGuiRenderer* renderer) const
{
    renderer->mulTransform(eGuiTransform::Model,
                           sGuiTransform::placement(mPosition, -mRotation, mScale, getAnchorPointInPoints()));
}

void cWidget::transformAncestors(cGuiRenderer* renderer) const
{
    if (!mParent)
        return;
    // The outermost ancestor multiplies first. The widget's own transform is left to the caller.
    mParent->transformAncestors(renderer);
    mParent->transform(renderer);
}

bool cWidget::handleEventHier(sGuiEvent& event)
{
    if (!getVisible() || !getActive())
        return false;
    // The count carries over between the two calls. With z-orders -1, 0 and 5 the first offers
    // children 2 and 1 and leaves 1 remaining, so the second begins at child 0.
    size_t remaining = mChildren.size();
    return offerToChildren(event, remaining, true) || _handleEvent(event) || offerToChildren(event, remaining, false);
}

bool cWidget::offerToChildren(sGuiEvent& event, size_t& remaining, bool inFront)
{
    // Cut down to the list's size each time, as a handler may have removed children.
    while ((remaining = std::min(remaining, mChildren.size())) > 0)
    {
        // Held, so that the child outlasts a handler that removes it.
        const shared_ptr<cWidget> child = mChildren[remaining - 1];
        if (inFront && child->mZOrder < 0)
            return false;
        remaining--;
        if (child->getVisible() && child->getActive() && child->handleEventHier(event))
            return true;
    }
    return false;
}

bool cWidget::_handleEvent(sGuiEvent& event)
{
    if (!mEventHandler)
        return handleEvent(event);
    return mEventHandlerOwner.isAlive() && mEventHandler(this, event);
}

cGuiAction* cWidget::runAction(cGuiAction* action)
{
    if (!action)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Argument must be non-nil");
        return nullptr;
    }
    // During a pass stopped actions leave nulls behind, so the list is not empty and the call is
    // not scheduled twice.
    if (mActions.empty())
        cSingleton<cGuiManager>::mSingleton->mActionQueue.schedule({this, &cWidget::updateActions}, this, 0.0f, false);
    mActions.push_back(action);
    action->mTarget = this;
    action->start();
    return action;
}

void cWidget::updateActions(float dt)
{
    // Counts as a holder: the widget survives even if an action takes it from its parent.
    const shared_ptr<cWidget> held(this);
    mActionsWalked = true;
    for (size_t i = 0; i < mActions.size(); i++) // an action that a step runs is stepped in the same pass
    {
        // A copy, since the step may stop this very action or make the list grow and move. The
        // index stays right because nothing is erased during a pass.
        const shared_ptr<cGuiAction> action = mActions[i];
        if (action && action->step(dt))
            mActions[i].reset();
    }
    mActionsWalked = false;
    dropStoppedActions();
}

void cWidget::dropStoppedActions()
{
    if (mActionsWalked || mActions.empty())
        return;
    std::erase(mActions, nullptr);
    cGuiManager* manager = cSingleton<cGuiManager>::mSingleton;
    if (mActions.empty() && manager)
        manager->mActionQueue.unSchedule({this, &cWidget::updateActions});
}

void cWidget::stopAction(cGuiAction* action)
{
    const auto found = std::find(mActions.begin(), mActions.end(), action);
    // A null argument would otherwise match the entry of a stopped action.
    if (!action || found == mActions.end())
        return;
    found->reset();
    dropStoppedActions();
}

void cWidget::stopActionByTag(int tag)
{
    stopAction(getActionByTag(tag));
}

void cWidget::stopAllActions()
{
    for (auto& action : mActions)
        action.reset();
    dropStoppedActions();
}

cGuiAction* cWidget::getActionByTag(int tag) const
{
    for (const auto& action : mActions)
        if (action && action->mTag == tag)
            return action.get();
    return nullptr;
}

void cWidget::pauseSchedules(bool recursive)
{
    cSingleton<cGuiManager>::mSingleton->mActionQueue.pauseSchedules(this);
    if (recursive)
        for (const auto& child : mChildren)
            child->pauseSchedules(true);
}

void cWidget::resumeSchedules(bool recursive)
{
    cSingleton<cGuiManager>::mSingleton->mActionQueue.resumeSchedules(this);
    if (recursive)
        for (const auto& child : mChildren)
            child->resumeSchedules(true);
}

void cWidget::deleteThis()
{
    // The flag keeps a widget from being listed twice, which would delete it twice.
    if (!mWaitsForDeletion)
        gUnreferencedWidgets.push_back(this);
    mWaitsForDeletion = true;
}

void cWidget::deleteUnreferencedWidgets()
{
    while (!gUnreferencedWidgets.empty()) // a widget that goes may let go its children
    {
        cWidget* widget = gUnreferencedWidgets.back();
        gUnreferencedWidgets.pop_back();
        // Reset before the count is checked: a widget that somebody holds again stays alive and
        // can be listed anew later.
        widget->mWaitsForDeletion = false;
        if (widget->getRefCount() == 0)
            delete widget;
    }
}

} // namespace Zelk
