/*
 * Keeps the tree of widgets and works out where each one lies. A parent holds shared references to
 * its children in a list sorted by z order, while a child points back to its parent for the walk
 * upwards. Setters that move or reshape a widget drop its cached transforms, which are computed
 * again when next asked for. World transforms are put together on each call, so moving an ancestor
 * needs no message to its descendants. The properties registered at the start are the same getters
 * and setters, reachable by name for animation and data.
 */
#include "engine/gui/cWidget.h"

#include "engine/gui/cGuiAction.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiMaterial.h"
#include "engine/gui/text/cFont.h"

namespace Zelk
{

namespace
{

// Fallbacks shared by the widgets. They hold real references, so the manager's destructor clears
// them before it lets the resources go.
shared_ptr<cFont> gFont;
shared_ptr<cGuiMaterial> gMaterial;

// Cuts towards zero: 10.7 becomes 10 and -10.7 becomes -10.
sGuiVec2 truncated(const sGuiVec2& v)
{
    return {std::trunc(v.x), std::trunc(v.y)};
}

} // namespace

// The `getProperty` functions further down look these names up again, so a name changed here has
// to change there too.
void cWidget::registerClass()
{
    cClassInfo& info = addClass();
    info.property("Position", &cWidget::getPosition, &cWidget::setPosition);
    info.property("ContentSize", &cWidget::getContentSize, &cWidget::setContentSize);
    info.property("AnchorPoint", &cWidget::getAnchorPoint, &cWidget::setAnchorPoint);
    info.property("Rotation", &cWidget::getRotation, &cWidget::setRotation);
    info.property("Scale", &cWidget::getScale, &cWidget::setScale);
    info.property("ScaleXY", &cWidget::getScaleXY, &cWidget::setScaleXY);
    info.property("Opacity", &cWidget::getOpacity, &cWidget::setOpacity);
    info.property("OpacityHier", &cWidget::getOpacityHier, &cWidget::setOpacityHier);
    info.property("Color", &cWidget::getColor, &cWidget::setColor);
    info.property("Visible", &cWidget::getVisible, &cWidget::setVisible);
    info.property("Active", &cWidget::getActive, &cWidget::setActive);
}

cWidget::cWidget() = default;

// A child that someone else still holds survives this; removing it properly clears its pointer to
// this parent.
cWidget::~cWidget()
{
    stopAllActions();
    removeAllChildren();
}

void cWidget::setPosition(const sGuiVec2& position)
{
    mPosition = position;
    forgetTransforms();
}

void cWidget::setContentSize(const sGuiVec2& size)
{
    mContentSize = size;
    forgetTransforms();
}

void cWidget::setAnchorPoint(const sGuiVec2& anchor)
{
    mAnchorPoint = anchor;
    forgetTransforms();
}

void cWidget::setRotation(float rotation)
{
    mRotation = rotation;
    forgetTransforms();
}

void cWidget::setScaleXY(const sGuiVec2& scale)
{
    mScale = scale;
    forgetTransforms();
}

// A value out of range is reported but stored all the same.
void cWidget::setOpacity(float opacity)
{
    if (opacity < 0.0f || opacity > 1.0f)
        cLogger::logInternal(eLogSeverity::CodeError, "Opacity parameter out of range");
    mOpacity = opacity;
}

void cWidget::setColor(const sGuiColor3f& color)
{
    // Components may go up to 2, unlike opacity, which ends at 1.
    const auto [low, high] = std::minmax({color.r, color.g, color.b});
    if (low < 0.0f || high > 2.0f)
        cLogger::logInternal(eLogSeverity::CodeError, "Color parameter out of range");
    mColor = color;
}

void cWidget::setVisible(bool visible)
{
    mState = visible ? mState | eWidgetState::Visible : mState & ~eWidgetState::Visible;
}

void cWidget::setActive(bool active)
{
    mState = active ? mState | eWidgetState::Active : mState & ~eWidgetState::Active;
}

// Reports the bits that really change, and does so before `mState` is updated, so `onStateChanged`
// still sees the old state. With a state of 0101, switching on 0011 reports 0010 and leaves 0111.
// `setVisible` and `setActive` write the state directly and report nothing.
void cWidget::setStateEnabled(uint32_t bits, bool on)
{
    const uint32_t changed = on ? bits & ~mState : bits & mState;
    if (changed)
        onStateChanged(changed, on);
    mState = on ? mState | bits : mState & ~bits;
    // The marks for gained and lost focus are set only when `Focused` is switched by itself, not
    // along with other bits.
    if (changed && bits == eWidgetState::Focused)
        mState |= on ? eWidgetState::FocusGained : eWidgetState::FocusLost;
}

void cWidget::focus()
{
    if (cGuiFocusHandler* handler = cSingleton<cGuiManager>::mSingleton->mFocusHandler)
        handler->setFocusedWidget(this);
}

void cWidget::adopt(cWidget* child, int zOrder)
{
    if (!child)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Argument must be non-nil");
        return;
    }
    if (child->mParent)
        cLogger::logInternal(eLogSeverity::CodeError, "child already added. It can't be added again");
    if (zOrder == ON_TOP)
    {
        // With siblings at 5 and 1001 the new child gets 1002; with just the one at 5 it gets
        // 1001. Siblings marked `NotCountedOnTop` do not push it higher.
        zOrder = 1000; // ordinary children lie below
        for (const auto& sibling : mChildren)
            if (!(sibling->mState & eWidgetState::NotCountedOnTop))
                zOrder = std::max(zOrder, sibling->mZOrder);
        zOrder++;
    }
    insertChild(child, zOrder);
    child->mParent = this;
}

// Keeps the list sorted. Among equals the newcomer goes last: adding 0 to 0, 0, 5 puts it at index
// 2.
void cWidget::insertChild(const shared_ptr<cWidget>& child, int zOrder)
{
    const auto isInFront = [](int z, const shared_ptr<cWidget>& sibling) { return z < sibling->mZOrder; };
    mChildren.insert(std::upper_bound(mChildren.begin(), mChildren.end(), zOrder, isInFront), child);
    child->mZOrder = zOrder;
}

void cWidget::eraseChild(size_t index)
{
    // Holds the child until its parent pointer is cleared, as the list may have had the last
    // reference.
    const shared_ptr<cWidget> child = mChildren[index];
    mChildren.erase(mChildren.begin() + ptrdiff_t(index));
    // The pointer is left alone if it names another parent.
    if (child->mParent == this)
        child->mParent = nullptr;
}

// The child also moves behind its equals in the list, even when its z order stays the same. A
// widget that is no child of this one is ignored.
void cWidget::reorderChild(cWidget* child, int zOrder)
{
    if (!child)
    {
        cLogger::logInternal(eLogSeverity::CodeError, "Child must be non-nil");
        return;
    }
    const auto found = std::find(mChildren.begin(), mChildren.end(), child);
    if (found == mChildren.end())
        return;
    const shared_ptr<cWidget> held = *found; // let go for a moment, it would be deaf for good
    mChildren.erase(found);
    insertChild(held, zOrder);
}

// Null and strangers are simply not found, which lets `removeChildByTag` pass on a search that
// failed.
void cWidget::removeChild(cWidget* child)
{
    const auto found = std::find(mChildren.begin(), mChildren.end(), child);
    if (found != mChildren.end())
        eraseChild(size_t(found - mChildren.begin()));
}

void cWidget::removeChildByTag(int64_t tag)
{
    if (tag == -1)
        cLogger::logInternal(eLogSeverity::CodeError, "Invalid tag");
    removeChild(getChildByTag(tag));
}

void cWidget::removeAllChildren()
{
    // Looks at the list afresh each time instead of iterating, so it stays valid if a departing
    // child changes it. Taking from the back moves no other entries.
    while (!mChildren.empty())
        eraseChild(mChildren.size() - 1);
}

void cWidget::removeFromParent()
{
    if (mParent)
        mParent->removeChild(this);
}

cWidget* cWidget::getChildByTag(int64_t tag) const
{
    for (const auto& child : mChildren)
        if (child->mTag == tag)
            return child.get();
    return nullptr;
}

// Direct children are checked before the search goes deeper, so a child wins over a grandchild
// with the same tag. Below that it goes branch by branch.
cWidget* cWidget::getChildByTagRec(int64_t tag) const
{
    if (cWidget* found = getChildByTag(tag))
        return found;
    for (const auto& child : mChildren)
        if (cWidget* found = child->getChildByTagRec(tag))
            return found;
    return nullptr;
}

// The inverse is derived from the other transform, so both have to go together.
void cWidget::forgetTransforms()
{
    mNodeToParent.reset();
    mParentToNode.reset();
}

sGuiTransform cWidget::getNodeToParentTransform() const
{
    if (!mNodeToParent)
        mNodeToParent =
            sGuiTransform::placement(truncated(mPosition), -mRotation, mScale, truncated(getAnchorPointInPoints()));
    return *mNodeToParent;
}

sGuiTransform cWidget::getParentToNodeTransform() const
{
    if (!mParentToNode)
        mParentToNode.emplace().inverse(getNodeToParentTransform());
    return *mParentToNode;
}

sGuiTransform cWidget::getNodeToWorldTransform() const
{
    sGuiTransform t = getNodeToParentTransform();
    // Each ancestor's transform is put in front, so a point goes through the widget's own first
    // and the root's last. The cost grows with the depth of the tree.
    for (const cWidget* ancestor = mParent; ancestor; ancestor = ancestor->mParent)
        t.preMul(ancestor->getNodeToParentTransform());
    return t;
}

sGuiTransform cWidget::getWorldToNodeTransform() const
{
    sGuiTransform t;
    t.inverse(getNodeToWorldTransform());
    return t;
}

sGuiVec2 cWidget::convertToWorldSpace(const sGuiVec2& point) const
{
    return getNodeToWorldTransform().transform(point);
}

sGuiVec2 cWidget::convertToNodeSpace(const sGuiVec2& point) const
{
    return getWorldToNodeTransform().transform(point);
}

// Takes the point relative to the anchor instead of the corner, so {0, 0} asks where the anchor
// lies. `convertToNodeSpaceAR` is the way back.
sGuiVec2 cWidget::convertToWorldSpaceAR(const sGuiVec2& point) const
{
    return convertToWorldSpace(point + getAnchorPointInPoints());
}

sGuiVec2 cWidget::convertToNodeSpaceAR(const sGuiVec2& point) const
{
    return convertToNodeSpace(point) - getAnchorPointInPoints();
}

void cWidget::setMaterial(cGuiMaterial* material)
{
    mMaterial = material;
}

// An empty name loads nothing, which takes the widget's own material away and leaves it with the
// global one.
void cWidget::setMaterial(const char* file)
{
    setMaterial(cSingleton<cGuiManager>::mSingleton->load<cGuiMaterial>(eGuiResourceType::Material, file).get());
}

cGuiMaterial* cWidget::_getMaterialToUse() const
{
    return mMaterial ? mMaterial.get() : gMaterial.get();
}

void cWidget::setGlobalMaterial(cGuiMaterial* material)
{
    gMaterial = material;
}

void cWidget::setGlobalMaterial(const char* file)
{
    setGlobalMaterial(cSingleton<cGuiManager>::mSingleton->load<cGuiMaterial>(eGuiResourceType::Material, file).get());
}

void cWidget::setGlobalFont(cFont* font)
{
    gFont = font;
}

// `loadFont` gives null for a font that cannot be loaded, and the global font is then null as well
// rather than the previous one.
void cWidget::setGlobalFont(const char* file)
{
    setGlobalFont(cSingleton<cGuiManager>::mSingleton->loadFont(file).get());
}

cFont* cWidget::getGlobalFont()
{
    return gFont.get();
}

void cWidget::setEventHandler(const tEventHandler& handler, const cWeakPtrBase* owner)
{
    mEventHandler = handler;
    mEventHandlerOwner = cWeakRef(owner);
}

// The lookup by name happens on the first call and its result is kept for good. `registerClass`
// must therefore have run before, which the manager's constructor sees to. The functions below
// work the same way.
cProperty_sGuiVec2* cWidget::getPropertyPosition()
{
    static auto* const property = getPropertyStatic<cProperty_sGuiVec2>("Position");
    return property;
}

cProperty_typed<float>* cWidget::getPropertyScale()
{
    static auto* const property = getPropertyStatic<cProperty_typed<float>>("Scale");
    return property;
}

cProperty_sGuiVec2* cWidget::getPropertyScaleXY()
{
    static auto* const property = getPropertyStatic<cProperty_sGuiVec2>("ScaleXY");
    return property;
}

cProperty_typed<float>* cWidget::getPropertyRotation()
{
    static auto* const property = getPropertyStatic<cProperty_typed<float>>("Rotation");
    return property;
}

cProperty_typed<float>* cWidget::getPropertyOpacity()
{
    static auto* const property = getPropertyStatic<cProperty_typed<float>>("Opacity");
    return property;
}

cProperty_sGuiColor3f* cWidget::getPropertyColor()
{
    static auto* const property = getPropertyStatic<cProperty_sGuiColor3f>("Color");
    return property;
}

cProperty_typed<bool>* cWidget::getPropertyVisible()
{
    static auto* const property = getPropertyStatic<cProperty_typed<bool>>("Visible");
    return property;
}

// For widgets that should swallow whatever reaches them, such as the layout of a screen lying over
// another.
bool WidgetEventHandler_ReturnTrue(cWidget* widget, sGuiEvent& event)
{
    return true;
}

} // namespace Zelk
