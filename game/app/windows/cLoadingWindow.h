#pragma once

#include "engine/core/cEvent.h"
#include "engine/gui/widgets/cDockLayout.h"

namespace eLoadingWindowMode
{
enum Enum
{
    Career = 0, // tells the day
    Default = 1,
    Survival = 2,
};
}

/// Covers the screen and swallows all input while one state makes way for the next. Whoever starts the change adds his
/// handlers and calls `show`; the window raises its events in their order, fades out and removes itself.
class cLoadingWindow : public Zelk::cDockLayout
{
public:
    cLoadingWindow();

    void show(eLoadingWindowMode::Enum mode);

    /// What the window shows, for a layout of the same kind that stands in for it.
    static void addPicture(Zelk::cDockLayout* layout, bool fade);

    Zelk::cEvent<> mDeinitEvent;   // the screen is covered: the leaving side tears down
    Zelk::cEvent<> mInitEvent;     // a few frames later: the entering side builds
    Zelk::cEvent<> mFinishedEvent; // the renderer has loaded everything

    static inline bool sNeedFade = true; // false: the next window is there at once, as its picture already shows

private:
    void update(float dt);
    void beginTearDown();
    void beginBuilding();
    void finish();

    int mUpdateCount = 0; // since `show`
    bool mFinished = false;
};
