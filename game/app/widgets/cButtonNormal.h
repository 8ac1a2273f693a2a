#pragma once

#include "engine/gui/widgets/cButton.h"

namespace Zelk
{
class cAnimSprite;
}

/// The push button of every window. It flashes under a finger, and while a controller is connected it shows which of
/// its buttons presses it.
class cButtonNormal : public Zelk::cButton
{
    CLASS_DECL2(cButtonNormal, "cButton")

public:
    static constexpr char DEFAULT_IMAGE[] = "images/Button_200.png";

    cButtonNormal();
    explicit cButtonNormal(const Zelk::cLocalizedString& text);
    cButtonNormal(const char* imageFile, const Zelk::cLocalizedString& text);
    cButtonNormal(const char* imageFile, const Zelk::cLocalizedString& text, const char* fontFile);
    cButtonNormal(Zelk::cImage* image, const Zelk::cLocalizedString& text);

    bool handleEvent(Zelk::sGuiEvent& event) override;

    /// For a button that a tap has just brought, or that does something else from now on: a player who taps twice out
    /// of habit would never see it.
    void ignoreDoubleTap();

private:
    void _init();
    void checkController(float dt);
    void feelTouches(float) { mFeelsTouches = true; }

    bool mFeelsTouches = true;
    Zelk::weak_ptr<Zelk::cAnimSprite> mHint; // made once the button has a controller button with a sign
};
