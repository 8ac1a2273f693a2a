#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cClassInfo.h"
#include "engine/core/cObject.h"
#include "engine/gui/guimath.h"

#include <climits>
#include <cstdint>
#include <optional>
#include <vector>

namespace Zelk
{

class cFont;
class cGuiAction;
class cGuiMaterial;
class cGuiRenderer;
struct sGuiEvent;

using cProperty_sGuiVec2 = cProperty_typed<sGuiVec2>;
using cProperty_sGuiColor3f = cProperty_typed<sGuiColor3f>;

namespace eWidgetState
{
enum Enum : uint32_t
{
    Visible = 0x1,
    Active = 0x2,    // without it neither the widget nor its children get events
    Focusable = 0x4, // the focus cursor may stand on it
    Focused = 0x8,
    NotCountedOnTop = 0x80, // a child that is added on top need not lie over this one
    PreferredFocus = 0x100, // where the focus cursor begins
    ClipToFrame = 0x400,    // scroll areas: hides what lies outside
    RemovalMask = 0x1800,   // when equal to the GUI manager's removal value, the parent drops the widget
    Pressed = 0x4000,       // from here on: what happened since the last frame was drawn
    PressBegan = 0x8000,
    PressEnded = 0x10000,
    FocusGained = 0x40000,
    FocusLost = 0x80000,
    HappenedMask = 0xfc000,
};
}

/// Base of everything in the GUI: a box with a place among its siblings, and its children with it.
///
/// A widget lies at its position in its parent's space with its anchor point, turned and scaled around it. Children
/// with a z-order below 0 lie behind it, the others in front. Events take the opposite way: what lies in front gets
/// them first, and whoever consumes one ends its way.
///
/// Widgets belong to `shared_ptr`s. One that nobody holds any more lives on until the GUI manager's next update, so
/// handlers and actions may remove any widget, their own included. But once let go it is deaf: hold it while moving it
/// from one parent to another.
class cWidget : public cObject
{
    CLASS_DECL2(cWidget, "cObject")

public:
    using tEventHandler = fastdelegate::FastDelegate2<cWidget*, sGuiEvent&, bool>;
    static constexpr int ON_TOP = INT_MAX; // as a z-order: over all siblings there are

    cWidget();
    ~cWidget() override;

    // Placement.
    sGuiVec2 getPosition() const { return mPosition; }
    void setPosition(const sGuiVec2& position);
    sGuiVec2 getContentSize() const { return mContentSize; }
    void setContentSize(const sGuiVec2& size);
    sGuiVec2 getAnchorPoint() const { return mAnchorPoint; } // as a fraction of the content size
    void setAnchorPoint(const sGuiVec2& anchor);
    sGuiVec2 getAnchorPointInPoints() const { return mAnchorPoint * mContentSize; }
    float getRotation() const { return mRotation; } // radians, clockwise
    void setRotation(float rotation);
    float getScale() const { return mScale.x; }
    void setScale(float scale) { setScaleXY({scale, scale}); }
    void setScaleX(float scale) { setScaleXY({scale, mScale.y}); }
    void setScaleY(float scale) { setScaleXY({mScale.x, scale}); }
    sGuiVec2 getScaleXY() const { return mScale; }
    void setScaleXY(const sGuiVec2& scale);

    // Looks.
    float getOpacity() const { return mOpacity; }
    void setOpacity(float opacity);
    float getOpacityHier() const { return mOpacityHier; } // also fades everything below the widget
    void setOpacityHier(float opacity) { mOpacityHier = opacity; }
    sGuiColor3f getColor() const { return mColor; }
    void setColor(const sGuiColor3f& color);
    bool getVisible() const { return mState & eWidgetState::Visible; }
    void setVisible(bool visible);
    bool getActive() const { return mState & eWidgetState::Active; }
    void setActive(bool active);

    uint32_t getState() const { return mState; } // eWidgetState
    /// Switches bits and tells `onStateChanged` which of them changed.
    void setStateEnabled(uint32_t bits, bool on);
    void focus(); // moves the focus cursor here

    // Children. Adding one returns it, so that it can be placed in the same line.
    template <class T>
    T* addChild(T* child, int zOrder = 0)
    {
        adopt(child, zOrder);
        return child;
    }
    template <class T>
    T* addChild(T* child, int zOrder, int64_t tag)
    {
        if (child)
            child->setTag(tag);
        return addChild(child, zOrder);
    }
    void reorderChild(cWidget* child, int zOrder); // in front of those with the same z-order
    void removeChild(cWidget* child);
    void removeChildByTag(int64_t tag);
    void removeAllChildren();
    void removeFromParent();
    cWidget* getChildByTag(int64_t tag) const;
    cWidget* getChildByTagRec(int64_t tag) const; // the whole tree below
    cWidget* getParent() const { return mParent; }
    size_t getChildCount() const { return mChildren.size(); }
    cWidget* getChild(size_t index) const { return mChildren[index].get(); } // the hindmost first
    int getZOrder() const { return mZOrder; }
    int64_t getTag() const { return mTag; } // -1: none
    void setTag(int64_t tag) { mTag = tag; }

    // Between the widget's space, its parent's and the window's. Positions count in whole units here.
    sGuiTransform getNodeToParentTransform() const;
    sGuiTransform getParentToNodeTransform() const;
    sGuiTransform getNodeToWorldTransform() const;
    sGuiTransform getWorldToNodeTransform() const;
    sGuiVec2 convertToWorldSpace(const sGuiVec2& point) const;
    sGuiVec2 convertToNodeSpace(const sGuiVec2& point) const;
    sGuiVec2 convertToWorldSpaceAR(const sGuiVec2& point) const; // the point counts from the anchor
    sGuiVec2 convertToNodeSpaceAR(const sGuiVec2& point) const;

    // Actions run side by side until each is done or stopped.
    cGuiAction* runAction(cGuiAction* action);
    void stopAction(cGuiAction* action);
    void stopActionByTag(int tag); // the first one
    void stopAllActions();
    cGuiAction* getActionByTag(int tag) const;
    /// Calls that the widget owns in the GUI manager's action queue, its actions among them.
    void pauseSchedules(bool recursive);
    void resumeSchedules(bool recursive);

    // What the widget is drawn with; null stands for the material and font of all.
    void setMaterial(cGuiMaterial* material);
    void setMaterial(const char* file);
    cGuiMaterial* _getMaterialToUse() const;
    static void setGlobalMaterial(cGuiMaterial* material);
    static void setGlobalMaterial(const char* file);
    static void setGlobalFont(cFont* font);
    static void setGlobalFont(const char* file);
    static cFont* getGlobalFont();

    /// Takes the widget's events in place of `handleEvent`. When the owner has gone, nobody gets them.
    void setEventHandler(const tEventHandler& handler, const cWeakPtrBase* owner);

    // The walks through the tree. The renderer stands in the parent's space before, in the widget's own in `draw`.
    virtual void drawHier(cGuiRenderer* renderer);
    virtual void draw(cGuiRenderer* renderer) {}
    virtual bool handleEventHier(sGuiEvent& event);
    virtual bool handleEvent(sGuiEvent& event) { return false; }
    bool _handleEvent(sGuiEvent& event); // the handler that was set, else `handleEvent`
    virtual void onStateChanged(uint32_t bits, bool on) {}

    /// For drawing a widget without its parents: brings the renderer into the parent's space.
    void transformAncestors(cGuiRenderer* renderer) const;
    void transform(cGuiRenderer* renderer) const;

    /// Lets the widget go at the next `deleteUnreferencedWidgets`, unless somebody holds it by then.
    void deleteThis() override;
    static void deleteUnreferencedWidgets();

    // What tweens move. These are the properties of every widget; those of its own class have `getProperty`.
    template <class P>
    static P* getPropertyStatic(const char* name);
    static cProperty_sGuiVec2* getPropertyPosition();
    static cProperty_typed<float>* getPropertyScale();
    static cProperty_sGuiVec2* getPropertyScaleXY();
    static cProperty_typed<float>* getPropertyRotation();
    static cProperty_typed<float>* getPropertyOpacity();
    static cProperty_sGuiColor3f* getPropertyColor();
    static cProperty_typed<bool>* getPropertyVisible();

    double mUserValue = 0.0; // free for the game

protected:
    void drawWithChildren(cGuiRenderer* renderer); // the renderer stands in the widget's space

    /// One step of a walk: the child at this index, null past the end. Drops children that are due for removal.
    cWidget* visitChild(size_t index);
    /// Goes from the front to the back through the remaining children: those in front of the widget, or all.
    bool offerToChildren(sGuiEvent& event, size_t& remaining, bool inFront);
    /// The step for an invisible tree: drops children and forgets what happened.
    void checkHier();

    uint32_t mState = eWidgetState::Visible | eWidgetState::Active;

private:
    void adopt(cWidget* child, int zOrder);
    void insertChild(const shared_ptr<cWidget>& child, int zOrder);
    void eraseChild(size_t index);
    void updateActions(float dt);
    void dropStoppedActions();
    void forgetTransforms();

    // What drawing needs lies together: a screen full of widgets is read from memory anew every frame.
    int mZOrder = 0;
    std::vector<shared_ptr<cWidget>> mChildren; // by z-order, then in the order added
    sGuiVec2 mPosition;
    sGuiVec2 mContentSize;
    sGuiVec2 mAnchorPoint;
    sGuiVec2 mScale = {1.0f, 1.0f};
    float mRotation = 0.0f;
    sGuiColor3f mColor;
    float mOpacity = 1.0f;
    float mOpacityHier = 1.0f;
    shared_ptr<cGuiMaterial> mMaterial;

    cWidget* mParent = nullptr;
    int64_t mTag = -1;
    mutable std::optional<sGuiTransform> mNodeToParent; // computed when somebody asks
    mutable std::optional<sGuiTransform> mParentToNode;

    tEventHandler mEventHandler;
    cWeakRef mEventHandlerOwner;

    std::vector<shared_ptr<cGuiAction>> mActions; // stopped ones turn null until the list is not walked
    bool mActionsWalked = false;
    bool mWaitsForDeletion = false;
};

template <class P>
P* cWidget::getPropertyStatic(const char* name)
{
    for (cProperty* property : mClassInfo->mProperties)
        if (property->mName == name)
            if (P* found = dynamic_cast<P*>(property))
                return found;
    return nullptr;
}

/// An event handler that consumes everything: whatever lies behind such a widget is out of reach.
bool WidgetEventHandler_ReturnTrue(cWidget* widget, sGuiEvent& event);

} // namespace Zelk
