#include "game/app/widgets/layout.h"

using namespace Zelk;

static constexpr float DIMMER_SCALE = 1000.0f; // the white image's few pixels then cover any screen
static constexpr int TITLE_Z = 100;            // over whatever else lies on the panel

void makeModal(cWidget* window)
{
    window->setEventHandler(WidgetEventHandler_ReturnTrue, &gDummyEventTarget);
}

bool isTouchBeside(const cWidget* panel, const sGuiEvent& event)
{
    return event.kind == eGuiEvent::TouchBegan &&
           !isInBox(panel->convertToNodeSpace({event.x, event.y}), {}, panel->getContentSize());
}

bool isBackPress(const sGuiEvent& event)
{
    return (event.kind == eGuiEvent::KeyDown && event.code == eGuiKey::Back) ||
           (event.kind == eGuiEvent::ControllerButtonDown && event.value == eGuiControllerButton::Back);
}

cLocalizedString coinText(int coins)
{
    return LocalizedStringPrintf("\x01%d", coins);
}

cLabel* addLabel(cWidget* parent, const cLocalizedString& text, const char* font, const sPlace& place)
{
    return addWidget(parent, new cLabel(text, font), place);
}

cMultiLabel* addText(cWidget* parent, const cLocalizedString& text, const char* font, float width, const sPlace& place,
                     eMultiLabelAlign::Enum alignment)
{
    auto* label = addWidget(parent, new cMultiLabel(text, width, font), place);
    label->setAlignment(alignment);
    return label;
}

cSprite* addSprite(cWidget* parent, const char* image, const sPlace& place)
{
    return addWidget(parent, new cSprite(image), place);
}

cAnimSprite* addTile(cWidget* parent, const char* image, const sGuiVec2& tileSize, int tile, const sPlace& place)
{
    auto* sprite = addWidget(parent, new cAnimSprite(image, tileSize), place);
    sprite->setTileIndexInt(tile);
    return sprite;
}

cSprite* addDimmer(cWidget* parent, float opacity, int z)
{
    return addWidget(parent, new cSprite(guiManager().mWhiteImage.get()),
                     {.at = DESIGN_CENTER, .z = z, .scale = DIMMER_SCALE, .color = COLOR_BLACK, .opacity = opacity});
}

cSprite9Patch* addPanel(cWidget* parent, const sGuiVec2& size, const sPlace& place, const char* image)
{
    auto* panel = addWidget(parent, new cSprite9Patch(image, size), place);
    panel->setActive(true);
    return panel;
}

cSprite9Patch* addShade(cWidget* parent, const sGuiVec2& size, const sPlace& place)
{
    return addPanel(parent, size, place, "images/panel_highlight.png");
}

cLabel* addHeader(cWidget* panel, const cLocalizedString& title, const char* font)
{
    const sGuiVec2 top = panel->getContentSize() * ANCHOR_TOP;
    addSprite(panel, "images/garage/missions_header.tga", {.at = top});
    return addLabel(panel, title, font, {.at = top, .z = TITLE_Z});
}

cSlider* addBar(cWidget* parent, const char* image, const sGuiRectangle& empty, const sGuiRectangle& full,
                const sPlace& place)
{
    auto* bar = addWidget(parent, new cSlider(image, empty, full, eSliderType::Fill), place);
    bar->setValue(1.0f);
    bar->setActive(false); // a touched slider would take the moves and lifts of all other fingers, too
    return bar;
}

cSlider* addBar(cWidget* parent, const char* image, const sGuiVec2& size, const sPlace& place)
{
    return addBar(parent, image, {0.0f, size.y, size.x, size.y}, {0.0f, 0.0f, size.x, size.y}, place);
}

cButtonNormal* addButton(cWidget* parent, const char* image, const cLocalizedString& text, const sPlace& place,
                         const sPressHandler& handler)
{
    auto* button = addWidget(parent, new cButtonNormal(image, text), place);
    button->mOnPressed.addHandler(handler.call, handler.owner);
    return button;
}

cButtonNormal* addButton(cWidget* parent, cImage* image, const sPlace& place, const sPressHandler& handler)
{
    auto* button = addWidget(parent, new cButtonNormal(image, NO_TEXT), place);
    button->mOnPressed.addHandler(handler.call, handler.owner);
    return button;
}

void pressOnBack(cButton* button)
{
    button->mKeyCode = eGuiKey::Back;
    button->mControllerButton = eGuiControllerButton::Back;
}

cButtonNormal* addCloseButton(cWidget* panel, int tag, const sPressHandler& handler)
{
    auto* button =
        addButton(panel, "images/button_x.png", NO_TEXT, {.at = panel->getContentSize(), .z = 1, .tag = tag}, handler);
    pressOnBack(button);
    return button;
}
