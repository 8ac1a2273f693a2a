#pragma once

#include "engine/gui/cGuiManager.h"

#include <unordered_map>
#include <vector>

/// Lets a controller drive the GUI. It keeps one widget in focus and makes it pulse, moves the focus with the direction
/// keys and the pad, hands it the confirm key, and finds another one when it goes or a window covers it.
///
/// Without a controller it only remembers who asked for the focus last. There is one, in front of everything in the GUI
/// root; it draws nothing.
class cCursor : public Zelk::cWidget, public Zelk::cGuiFocusHandler
{
    CLASS_DECL2(cCursor, "cWidget")

public:
    cCursor();
    ~cCursor() override;

    /// Makes the GUI's cursor, which then lives as long as the root.
    static cCursor* install();

    void setFocusedWidget(cWidget* widget) override; // null: none
    cWidget* getFocusedWidget() const { return mFocused.get(); }
    void setEnabled(bool enabled) override; // off, it leaves the keys and the pad to others
    bool getEnabled() const override { return mEnabled; }

    void setImage(const char* file); // only gives the cursor its size
    void setImage(Zelk::cImage* image);

    bool handleEvent(Zelk::sGuiEvent& event) override;

    static bool isWidgetFocusable(cWidget* widget, bool checkOnScreen);
    /// What is focusable and on the screen, from the front to the back.
    static void collectFocusable(std::vector<cWidget*>& list, cWidget* root);
    /// Shown and active with all its ancestors, and no modal window lies over it.
    static bool canGetEvents(cWidget* widget);
    static bool isOnScreen(const cWidget* widget); // its middle

private:
    void _init();
    /// Offers the event to all that lie in front of the target.
    static void _callHandleEventHier(cWidget* root, Zelk::sGuiEvent& event, const cWidget* target, bool& reached);
    void update(float dt);
    void onControllersChanged();
    bool offerToFocused(Zelk::sGuiEvent& event);

    cWidget* findNeighbour(const cWidget* from, const Zelk::sGuiVec2& direction) const;
    cWidget* findNewFocus() const;
    void follow(const cWidget* widget, float dt);

    void startAnimRec(cWidget* widget);
    void stopAnimRec(cWidget* widget);

    Zelk::weak_ptr<cWidget> mFocused;
    Zelk::weak_ptr<cWidget> mRemembered; // asked for the focus while there was no controller
    Zelk::sGuiVec2 mLastFocusCenter;     // in the window
    bool mEnabled = true;
    bool mControllerPresent = false;
    std::unordered_map<const cWidget*, Zelk::sGuiColor3f> mSavedColors; // from before the pulse
    Zelk::shared_ptr<Zelk::cImage> mImage;
    float mWobbleAngle = 0.0f; // radians
};
