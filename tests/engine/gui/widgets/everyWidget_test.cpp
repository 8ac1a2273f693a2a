/*
 * Builds one crowded screen over a 3D scene and checks that it fits windows of several shapes,
 * survives a graphics reset and leaves the 3D picture independent of the viewport's own place.
 * SetUp() prepares the scene, then the GUI; buildScreen() fills the root through the add
 * functions, which place their widgets with put(). The places come from the layout's safe area at
 * that moment, so the screen has to be built again after each setWindow().
 */
#include "engine/gui/text/cLabel.h"
#include "engine/gui/text/cMultiLabel.h"
#include "engine/gui/text/cSysLabel.h"
#include "engine/gui/widgets/cAnimSprite.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cCheckbox.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "engine/gui/widgets/cParticle2D.h"
#include "engine/gui/widgets/cScrollArea.h"
#include "engine/gui/widgets/cSlider.h"
#include "engine/gui/widgets/cSprite9Patch.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "tests/engine/gui/GuiFixture.h"
#include "tests/engine/render/RenderFixture.h"
#include "tests/support/JavaMachine.h"

#include <algorithm>

namespace
{

constexpr sGuiColor3f SUN = {1.0f, 0.84f, 0.25f}; // brings bone-coloured letters to the yellow of titles
constexpr char BILLBOARD[] = "fonts/font_billboard.fnt";

/// A car on its plain, and a garage window before it that is made of every widget there is, with the game's pictures.
class EveryWidget : public RenderFixture
{
protected:
    static void SetUpTestSuite() { startJavaMachine(); } // the device is that of all GUI tests
    static void TearDownTestSuite() {}

    void SetUp() override
    {
        RenderFixture::SetUp();
        setDetail("#define _FLAG_SHADOWMAP\n#define _DISABLE_HW_SHADOW_PCF\n");
        addGround(0xff84b1cd); // sand
        addSun();
        addModel("vehicles/Pickup/pickup.h3d", CAR, 0.0f);
        // Four wheels, 0.95 to each side and 1.42 to the front and back of the body; 0.45 below
        // CAR puts their origins at height 0.5.
        for (const float x : {-0.95f, 0.95f})
            for (const float z : {-1.42f, 1.42f})
                addModel("vehicles/Pickup/wheel.h3d", CAR + vec3{x, -0.45f, z}, 0.0f);
        addModel("models/buildings/barn.h3d", {-8.0f, 0.0f, -19.0f}, 0.4f);
        addModel("models/buildings/water_tower.h3d", {9.0f, 0.0f, -26.0f}, 0.0f);
        addModel("models/scenery/acacia.h3d", {17.0f, 0.0f, -16.0f}, 0.0f);
        mCamera = addCamera({5.2f, 3.4f, 9.0f}, {0.0f, 0.3f, 0.0f});
        mCamera->setProjection(50.0f, 1.0f, 0.5f, 300.0f, 0.6f, 0.0f);

        mGui.emplace();
        mGui->setTypeDirectory(eGuiResourceType::Material, "engine/gui-bgfx/");
        mGui->setTypeDirectory(eGuiResourceType::Particle2D, "particles/");
        mGui->setResourceLoader(new cGuiResourceLoader_cFile);
        mGui->setRenderer(new cGuiRendererBgfx(mGui->getRendererStat()));
        cWidget::setGlobalMaterial("default.gmt");
        // Comes before the font, so that the font finds its page fonts/font.png in the atlas. The
        // loader and the renderer have to be set by then, as the atlas is loaded through the
        // manager.
        loadAtlas();
        cWidget::setGlobalFont("fonts/font.fnt");
        setWindow(1280, 720, {});
        mGui->setRootWidget(new cDockLayout);
    }

    void TearDown() override
    {
        // Nearly the reverse of SetUp(): the atlas goes before the manager that loaded it, and the
        // manager with its widgets before the camera, whose bare pointer the viewports were given.
        mAtlas.reset();
        mGui.reset();
        mCamera.reset();
        setDetail("");
        RenderFixture::TearDown();
    }

    // The device, the 3D root and the GUI each get the window size. They must agree, or points
    // projected from the 3D view would miss their place in the layout. The insets are left, right,
    // top and bottom.
    void setWindow(int width, int height, const sGuiVec4& insets)
    {
        mDevice.resize(width, height);
        mRoot->setWindowSize(uint32_t(width), uint32_t(height));
        mGui->setWindow({float(width), float(height)}, insets, 160);
    }

    void addModel(const char* file, const vec3& position, float angle)
    {
        auto* model = new cRenderNodeModel(mWorld.get(), file, 0);
        model->setTransform(position, ypr{angle, 0.0f, 0.0f}, {1.0f, 1.0f, 1.0f});
    }

    /// Most texts, plain colour and some pictures come from one texture from now on.
    void loadAtlas()
    {
        writeFile("test_atlas/garage.atlas", R"({ atlas = { width = 1024 height = 512 } images = [
            { font = "fonts/font.png" ext = "fonts/font_coin.png" }
            "images/panel.png" "images/panel_highlight.png" "images/garage/upgrade_panel.png"
            "images/garage/upgrade_bar.png" "images/slider_sound.png" "images/health_bar.png" ] })");
        mAtlas = mGui->loadResource(eGuiResourceType::ImageAtlas, "test_atlas/garage.atlas");
    }

    void buildScreen();

    sPicture draw()
    {
        mRoot->update();
        mGui->draw();
        return mDevice.finishFrame();
    }

    static constexpr vec3 CAR = {0.0f, 0.95f, 0.0f};
    std::unique_ptr<cRenderNodeCamera> mCamera;
    std::optional<cGuiManager> mGui;
    shared_ptr<cGuiResource> mAtlas;
};

// Returns the widget with its own type, so that a call like setValue() or setColor() can follow at
// once. The position is where the anchor point lands: by default the widget's centre, with {0, 0}
// its lower left corner and with {1, 0.5f} the middle of its right edge.
template <class Widget>
Widget* put(cWidget* parent, Widget* widget, const sGuiVec2& position, const sGuiVec2& anchor = {0.5f, 0.5f})
{
    parent->addChild(widget);
    widget->setPosition(position);
    widget->setAnchorPoint(anchor);
    return widget;
}

// Places are offsets from the tile's lower left corner. Picture, price and bar become children of
// the parent itself and not of the tile's background; the test's check for a scrolling parent
// relies on that.
void addTile(cWidget* parent, const sGuiVec2& corner, const char* sheet, int tile, int price, float level)
{
    put(parent, new cSprite("images/garage/upgrade_panel.png"), corner, {0, 0});
    put(parent, new cAnimSprite(sheet, {256, 128}), corner + sGuiVec2{115, 110})->setTileIndexInt(tile);
    put(parent, new cLabel(LocalizedStringPrintf("\x01%d", price)), corner + sGuiVec2{22, 197}, {0, 0.5f});
    auto* bar = new cSlider("images/garage/upgrade_bar.png", {0, 0, 208, 32}, {0, 32, 208, 32}, eSliderType::Fill);
    put(parent, bar, corner + sGuiVec2{115, 24})->setValue(level);
}

void addTopBar(cDockLayout* layout)
{
    const float left = layout->mSafeMin.x, right = layout->mSafeMax.x, y = layout->mSafeMax.y - 45;
    put(layout, new cButton("images/Button_112_back.png"), {left + 70, y});
    auto* player = new cSysLabel("Жанна", 30); // a name that the game's fonts can't write
    player->mDropShadow = true;
    player->setDropShadowParams(2, -2, 1);
    put(layout, player, {left + 150, y}, {0, 0.5f});
    put(layout, new cLabel("DUST DEVIL", "fonts/font_big.fnt"), {(left + right) / 2, y});
    put(layout, new cSprite("images/money_header.png"), {right - 310, y - 2}, {0, 0.5f});
    // An octal escape ends after three digits, so this is the character 1 followed by 1250. A
    // hexadecimal escape would swallow the digits of the price as well.
    put(layout, new cLabel("\0011250", BILLBOARD), {right - 190, y}, {1, 0.5f});
    put(layout, new cButton("images/Button_112.png", "GO", BILLBOARD), {right - 70, y});
}

void addWindow(cDockLayout* layout, const sGuiVec2& corner)
{
    auto* panel = put(layout, new cSprite9Patch("images/panel.png", {730, 320}), corner, {0, 0});
    const auto addShade = [panel](float height, float bottom) {
        put(panel, new cSprite9Patch("images/panel_highlight.png", {440, height}), {20, bottom}, {0, 0});
    };
    put(panel, new cSprite("images/garage/missions_header.tga"), {240, 282});
    put(panel, new cLabel("MACHINE GUN", BILLBOARD), {240, 282})->setColor(SUN);
    addShade(110, 142);
    // Anchored at its top left corner, the text grows downwards from y = 242, ten below the upper
    // edge of the shade, which reaches from 142 to 252.
    put(panel,
        new cMultiLabel("TALKS A LOT, NEVER LISTENS.\nSPITS #FF6A00LEAD#BASE AS LONG AS YOU FEED IT. "
                        "BEST SERVED TO A CROWD.",
                        410),
        {30, 242}, {0, 1});

    addShade(114, 18);
    const char* const names[] = {"MUSIC", "SOUND"};
    for (int i = 0; i < 2; i++)
    {
        const float y = 104 - 52.0f * float(i);
        put(panel, new cLabel(names[i]), {30, y}, {0, 0.5f});
        auto* volume = new cSlider("images/slider_sound.png", {0, 0, 300, 46}, {300, 0, 43, 46}, eSliderType::Knob);
        volume->setBaseBorder(21);
        put(panel, volume, {290, y})->setValue(0.45f + 0.4f * float(i));
    }

    addTile(panel, {485, 90}, "images/garage/weapons.png", 0, 450, 5 / 16.0f);
    put(panel, new cButton("images/Button_200.png", "UPGRADE", BILLBOARD), {600, 50});
    auto* favourite = new cCheckbox("images/garage/star_rampage.png", {32, 0, 32, 32}, {0, 0, 32, 32});
    put(panel, favourite, {685, 287})->setChecked(true);
}

void addUpgrades(cDockLayout* layout)
{
    const float width = layout->mSafeMax.x - layout->mSafeMin.x;
    auto* area = new cScrollArea({width, 230});
    put(layout, area, layout->mSafeMin, {0, 0});
    area->setStateEnabled(eWidgetState::ClipToFrame, true);
    // The first four tiles show pictures 0 to 3 of the upgrades, the other four pictures 8, 10, 12
    // and 14 of the weapons. Prices go from 300 to 1350, levels from 2/16 to 9/16.
    for (int i = 0; i < 8; i++)
        addTile(area, {10 + 240.0f * float(i), 5}, i < 4 ? "images/garage/upgrades.png" : "images/garage/weapons.png",
                i < 4 ? i : i * 2, 300 + 150 * i, float(2 + i) / 16.0f);
    // A margin of 10 and eight tiles of 240 make a content 1930 wide, while the frame keeps the
    // width of the safe area.
    area->setVirtualContentSize({10 + 240 * 8, 230}, true);
}

/// What the player reads or touches.
std::vector<cWidget*> findContent(cWidget* widget)
{
    std::vector<cWidget*> found;
    const std::string& name = widget->getClass()->mName;
    if (name.ends_with("abel") || name == "cButton" || name == "cSlider" || name == "cCheckbox")
        found.push_back(widget);
    for (size_t i = 0; i < widget->getChildCount(); i++)
        std::ranges::copy(findContent(widget->getChild(i)), std::back_inserter(found));
    return found;
}

sGuiRectangle getBox(const cWidget* widget)
{
    // Maps two opposite corners to world space, so the size includes the scale of the layout. This
    // holds for widgets that are not rotated.
    const sGuiVec2 low = widget->convertToWorldSpace({});
    const sGuiVec2 size = widget->convertToWorldSpace(widget->getContentSize()) - low;
    return {low.x, low.y, size.x, size.y};
}

void EveryWidget::buildScreen()
{
    cWidget* root = mGui->getRootWidget();
    root->removeAllChildren();
    root->addChild(new cViewport3D(mCamera.get()));
    auto* layout = new cDockLayout(eDockLayout::FitCenter, {1200, 675}, true);
    root->addChild(layout);
    addTopBar(layout);
    // The panel is 730 wide and 320 high: this leaves 44 to the right of it and puts it from 90
    // below the middle to 230 above.
    addWindow(layout, {layout->mSafeMax.x - 774, (layout->mSafeMin.y + layout->mSafeMax.y) / 2 - 90});
    addUpgrades(layout);

    // project() gives fractions of the window; times its size they become window points, which the
    // layout turns into its own units. So the bar and the smoke stay at the car whatever shape the
    // window has.
    const auto getPlace = [&](const vec3& point) {
        float x, y;
        EXPECT_TRUE(mCamera->project(point, x, y));
        return layout->convertToNodeSpace({x * float(mDevice.getWidth()), y * float(mDevice.getHeight())});
    };
    auto* health = new cSlider("images/health_bar.png", {0, 16, 128, 16}, {0, 0, 128, 16}, eSliderType::Fill);
    put(layout, health, getPlace(CAR + vec3{0.0f, 1.8f, 0.0f}))->setValue(0.7f);
    auto* smoke = new cParticle2D("enginesmoke.pyro");
    smoke->setEmitterScale(0.5f);
    put(layout, smoke, getPlace(CAR + vec3{0.0f, 0.3f, 2.0f}));
    for (int i = 0; i < 60; i++)
        mGui->update(1 / 30.0f);
}

} // namespace

TEST_F(EveryWidget, FitsEveryWindow)
{
    struct
    {
        const char* name;
        int width, height;
        sGuiVec4 insets; // left, right, top, bottom
    } const windows[] = {
        {"phone", 1280, 720, {}}, {"long_phone", 1600, 720, {80, 40, 0, 20}}, {"tablet", 1024, 768, {}}};
    for (const auto& [name, width, height, insets] : windows)
    {
        setWindow(width, height, insets);
        buildScreen();
        draw().save(std::string("every_widget_") + name + ".png");

        const std::vector<cWidget*> content = findContent(mGui->getRootWidget());
        for (const cWidget* widget : content)
        {
            const sGuiRectangle box = getBox(widget);
            // The direct parent decides. Tiles in the scroll area may reach past the sides of the
            // window, but the limits above and below hold for them too.
            const bool scrolls = dynamic_cast<cScrollArea*>(widget->getParent());
            // For the long phone a box has to lie between 80 and 1560 across and between 20 and
            // 720 up.
            EXPECT_TRUE(scrolls || (box.x >= insets.x && box.x + box.width <= float(width) - insets.y)) << name;
            EXPECT_TRUE(box.y >= insets.w && box.y + box.height <= float(height) - insets.z) << name;
            for (const cWidget* other : content)
                EXPECT_TRUE(other == widget || !Overlaps(box, getBox(other)))
                    << name << ": " << box.x << ' ' << box.y << " and " << getBox(other).x << ' ' << getBox(other).y;
        }
    }
}

TEST_F(EveryWidget, LooksTheSameAfterAGraphicsReset)
{
    buildScreen();
    // No update of the GUI runs between the two pictures, so the smoke has not moved on.
    const sPicture before = draw();
    loseDevice();
    mGui->reloadGraphicsResources();
    EXPECT_TRUE(draw() == before);
}

TEST_F(EveryWidget, AViewportShowsItsCameraWhereverItLies)
{
    auto* viewport = new cViewport3D(mCamera.get());
    mGui->getRootWidget()->addChild(new cViewport3D);
    mGui->getRootWidget()->addChild(viewport);
    const sPicture picture = draw();
    // Place, size and scale of the widget must not matter to the 3D picture.
    viewport->setPosition({300, 200});
    viewport->setContentSize({50, 50});
    viewport->setScale(0.5f);
    EXPECT_TRUE(draw() == picture);

    mGui->getRenderer()->setFlags(eGuiRendererFlag::Hide3D);
    const sPicture hidden = draw();
    // No other widget draws here, so with the 3D view hidden each channel, alpha too, has to be
    // zero.
    EXPECT_TRUE(std::ranges::all_of(hidden.rgba, [](uint8_t channel) { return channel == 0; }));
}
