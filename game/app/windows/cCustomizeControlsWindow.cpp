/*
 * Shows the driving controls of the current control scheme as sprites to drag about. addControls()
 * places them from the save data, and onRemove() writes their positions back under the scheme that
 * is current then, so the scheme must not change while the panel is open. Reset works the other
 * way round: it changes the save data at once and moves the sprites after it.
 */
#include "game/app/windows/cCustomizeControlsWindow.h"

#include "game/app/widgets/animations.h"
#include "game/app/widgets/cDraggableSprite.h"
#include "game/app/widgets/layout.h"
#include "game/data/save/cUserData.h"

using namespace Zelk;

namespace
{

struct sControl
{
    eControlButtons::Enum button;
    cCustomizeControlsWindow::eTag tag;
};
/// In the order of the pedals' sheet.
constexpr sControl CONTROLS[] = {
    {eControlButtons::Left, cCustomizeControlsWindow::Left},
    {eControlButtons::Right, cCustomizeControlsWindow::Right},
    {eControlButtons::Backward, cCustomizeControlsWindow::Brake},
    {eControlButtons::Forward, cCustomizeControlsWindow::Gas},
};

constexpr sGuiVec2 PEDAL_SIZE = {128.0f, 128.0f}, PAD_SIZE = {185.0f, 190.0f};
constexpr float FREE_TOP = 60.0f;                    // where the HUD is, no control may go
constexpr float FADE_DELAY = 0.2f, FADE_TIME = 0.2f; // seconds

sGuiVec2 getSavedPosition(eControlButtons::Enum button)
{
    const vec2 position = userData().getControlButtonPosition(userData().getCurrentControlScheme(), button);
    return {position.x, position.y};
}

} // namespace

cCustomizeControlsWindow::cCustomizeControlsWindow(IPanelDock* dock)
    : cDockLayout(eDockLayout::FitWidth, DESIGN_SIZE, true)
{
    makeModal(this);
    cSprite* area =
        addWidget(this, new cSprite(guiManager().mWhiteImage.get()),
                  {.at = {10, 10}, .anchor = ANCHOR_BOTTOM_LEFT, .color = {0.5f, 0.5f, 0.5f}, .opacity = 0.2f});
    // Dividing by the picture's own size makes the area 1180 wide and 80 less than the layout
    // high, whatever the picture measures. It is only a backdrop; the limits for dragging are the
    // `bounds` in addControls().
    area->setScaleXY({1180 / area->getContentSize().x, (getContentSize().y - 80) / area->getContentSize().y});
    addButton(this, cButtonNormal::DEFAULT_IMAGE, "RESET",
              {.at = mSafeMax, .anchor = ANCHOR_TOP_RIGHT, .z = 1, .tag = Reset},
              {this, &cCustomizeControlsWindow::onButtonPressed});
    addControls();

    guiRoot()->addChild(this, eLayer::MenuPanel);
    FadeInHier(this, FADE_DELAY, FADE_TIME, true);
}

void cCustomizeControlsWindow::onRemove()
{
    for (const sControl& control : CONTROLS)
        if (const cWidget* sprite = mControls->getChildByTag(control.tag))
            userData().setControlButtonPosition(userData().getCurrentControlScheme(), control.button,
                                                {sprite->getPosition().x, sprite->getPosition().y});
    FadeOutHier(this, 0.0f, FADE_TIME, true, true);
}

void cCustomizeControlsWindow::addControls()
{
    mControls = addChild(new cWidget, 1);
    // With every scheme but Buttons, one pad steers: it takes the place and tag of Left, and Right
    // gets no sprite.
    const bool padSteers = userData().getCurrentControlScheme() != eControlScheme::Buttons;
    const sGuiRectangle bounds = {0.0f, 0.0f, DESIGN_SIZE.x, mSafeMax.y - FREE_TOP};

    for (int tile = 0; tile < int(std::size(CONTROLS)); tile++)
    {
        const auto [button, tag] = CONTROLS[tile];
        const sGuiVec2 position = getSavedPosition(button);
        // A negative x marks a control that has no place in this scheme.
        if (position.x < 0.0f || (padSteers && tag == Right))
            continue;
        auto* sprite = padSteers && tag == Left
                           ? new cDraggableSprite("images/dpad_base.png", PAD_SIZE, PAD_SIZE, bounds)
                           : new cDraggableSprite("images/pedal.png", PEDAL_SIZE, PEDAL_SIZE, bounds);
        addWidget(mControls, sprite, {.at = position, .tag = tag});
        // The pad gets tile 0, since Left is the first row of CONTROLS.
        sprite->setTileIndexInt(tile);
    }
}

void cCustomizeControlsWindow::onButtonPressed(cButton* button)
{
    if (button->getTag() != Reset)
        return;
    userData().resetControlScheme(userData().getCurrentControlScheme());
    // The sprites must follow the reset, or onRemove() would write the old positions back over it.
    for (const sControl& control : CONTROLS)
        if (cWidget* sprite = mControls->getChildByTag(control.tag))
            sprite->setPosition(getSavedPosition(control.button));
}
