#pragma once

#include "engine/gui/cWidget.h"

/// A bar of two plain colours that shows itself for a moment whenever its percentage changes. No screen has one yet.
class cProgressBar : public Zelk::cWidget
{
public:
    /// Comes first. The size is the scale of the white image that both parts are made of.
    void create(const Zelk::sGuiColor3f& background, const Zelk::sGuiColor3f& fill, const Zelk::sGuiVec2& size);

    void setPercent(float percent);
    void refresh();
    void update(float dt); // the owner calls it every frame

private:
    void showParts(bool visible);

    float mPercent = 0.0f;
    Zelk::sGuiVec2 mSize = {10.0f, 1.0f};
    Zelk::cWidget* mBackground = nullptr;
    Zelk::cWidget* mFill = nullptr;
    bool mChanged = false;     // since the last update
    float mVisibleTime = 0.0f; // seconds left
};
