/*
 * Builds the docks, back buttons and map tiles that whole screens are put together from. The dock
 * comes first, as the other functions hang their widgets into it or into its children. For a
 * choice of maps a row goes into the dock, and each tile stands at the x that getMapRowX() gives
 * for its index, so the row's width and the tiles share one step.
 */
#include "game/app/states/stateWidgets.h"

#include "engine/gui/widgets/cScrollArea.h"
#include "game/app/widgets/cButtonPanel.h"

using namespace Zelk;

static constexpr float NAME_HEIGHT = 207.0f, RECORD_MARGIN = 16.0f; // on a tile, inside its frame
static constexpr sGuiVec2 ROW_SIZE = {1200.0f, 240.0f};
static constexpr float ROW_STEP = 270.0f, ROW_START = 130.0f;

cDockLayout* addDock(eLayer::Enum layer)
{
    return guiRoot()->addChild(new cDockLayout(eDockLayout::FitWidth, DESIGN_SIZE, true), layer);
}

cButtonNormal* addBackButton(cWidget* dock, const sGuiVec2& at, int tag, const sPressHandler& handler)
{
    cButtonNormal* button =
        addButton(dock, "images/Button_112_back.png", NO_TEXT, {.at = at, .z = 1, .tag = tag}, handler);
    pressOnBack(button); // the focus cannot get here from most places
    return button;
}

cWidget* addMapTile(cWidget* parent, const std::string& icon, const std::string& name, float x, int tag,
                    const sPressHandler& handler)
{
    auto* tile = new cButtonPanel(icon.c_str(), NO_TEXT);
    tile->setSelectedImage("images/garage/level_select.png");
    tile->mOnPressed.addHandler(handler.call, handler.owner);
    addWidget(parent, tile, {.at = {x, 0}, .anchor = ANCHOR_BOTTOM, .tag = tag});
    addLabel(tile, formatText("%s", name.c_str()), FONT_BILLBOARD, {.at = {centerOf(tile).x, NAME_HEIGHT}});
    return tile;
}

void addRecord(cWidget* tile, const cLocalizedString& text, const sGuiVec2& anchor)
{
    // The text takes its x and its anchor from the same value, so it grows inward: on a tile 256
    // wide, 0 starts it at 16 and 1 ends it at 240.
    const float x = std::lerp(RECORD_MARGIN, tile->getContentSize().x - RECORD_MARGIN, anchor.x);
    addLabel(tile, text, FONT_SMALL, {.at = {x, MAP_TILE_FOOT}, .anchor = anchor});
}

cScrollArea* addMapRow(cWidget* dock, int count, int chosen)
{
    auto* row = dock->addChild(new cScrollArea(ROW_SIZE), 2);
    const float width = float(count) * ROW_STEP;
    // Four maps take 1080 of the 1200 units, so the row starts at 60; five take 1350, and max()
    // keeps it at 0.
    row->setPosition({std::max(ROW_SIZE.x - width, 0.0f) / 2.0f, 0.0f});
    row->setVirtualContentSize({width, 128}, true);
    row->setVirtualPosition({float(chosen) * ROW_STEP - 0.5f * ROW_SIZE.x, 0});
    return row;
}

float getMapRowX(int index)
{
    return ROW_START + float(index) * ROW_STEP;
}
