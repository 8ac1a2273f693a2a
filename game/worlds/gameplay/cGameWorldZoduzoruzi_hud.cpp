#include "game/worlds/gameplay/cGameWorldZoduzoruzi.h"

#include "game/actors/player/cActorVehicle.h"
#include "game/app/hud/banners.h"
#include "game/app/hud/cFuelAmmoComponent.h"
#include "game/app/widgets/animations.h"
#include "game/audio/sounds.h"
#include "game/data/save/cUserData.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruziCallback.h"

using namespace Zelk;

static constexpr int CORNER_BUTTON_Z = 3, POPUP_Z = 25;
static constexpr int DONE_BANNER_TAG = 777, POPUP_TAG = 999;
static constexpr sGuiColor3f COLOR_SIGNAL = {0.0f, 1.0f, 0.0f};

static constexpr sGuiVec2 MISSION_ROW_SIZE = {192.0f, 36.0f};
static constexpr float MISSION_TEXT_INDENT = 45.0f; // past the slot's sign

// --- what is always there -------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::setupUI()
{
    constexpr float BLINK_TIME = 0.15f; // seconds

    const auto addCornerButton = [this](const char* image, float fromRight, eButtonTag tag, float rightMargin) {
        const sGuiVec2 at = mHudRoot->mSafeMax - sGuiVec2{fromRight, 16.0f};
        cButton* button = addWidget(mHudRoot.get(), new cButton(image),
                                    {.at = at, .anchor = ANCHOR_RIGHT, .z = CORNER_BUTTON_Z, .tag = tag});
        button->mOnPressed.addHandler({this, &cGameWorldZoduzoruzi::onButtonPressed}, this);
        button->setStateEnabled(eWidgetState::Focusable, false);
        button->mMargins = {.left = 40.0f, .right = rightMargin, .top = 45.0f, .bottom = 45.0f};
        return button;
    };
    pressOnBack(addCornerButton("images/ingame_pause.png", 0.0f, PauseButton, 45.0f));
    addCornerButton("images/camera.png", 52.0f, CameraButton, 0.0f);

    mReloadLabel =
        addLabel(mHudRoot.get(), "Reloading...", FONT_SMALL,
                 {.at = {480.0f, mHudRoot->mSafeMax.y}, .anchor = ANCHOR_TOP, .z = HUD_Z, .color = COLOR_SIGNAL});
    mReloadLabel->runAction(blink(BLINK_TIME, 0.0f));
    mReloadLabel->setVisible(false);
}

void cGameWorldZoduzoruzi::dayAnnouncement()
{
    announceDay(mHudRoot.get(), mCurrentDay);
}

void cGameWorldZoduzoruzi::onButtonPressed(cButton* button)
{
    switch (button->getTag())
    {
    case PauseButton: pauseGame(); break;
    case ToCampButton:
        bankEarnings(); // first, since leaving saves the game
        mCallback->exitToBase();
        break;
    case MenuButton: mCallback->exitToBase(); break;
    case RestartButton:
        bankEarnings();
        restart();
        break;
    case ResumeButton: resumeGame(); break;
    case HelpButton: showHelpScreen(); break;
    case CameraButton: mView.switchMode(); break;
    }
}

cButton* cGameWorldZoduzoruzi::addRunButton(cWidget* parent, const char* image, const cLocalizedString& text,
                                            const sGuiVec2& position, eButtonTag tag)
{
    return addButton(parent, image, text, {.at = position, .z = HUD_Z, .tag = tag},
                     {this, &cGameWorldZoduzoruzi::onButtonPressed});
}

// --- gauges ---------------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::createGauge(eGauge kind)
{
    constexpr float FUEL_BAR_HEIGHT = 32.0f;

    mGaugeHeight = mHudRoot->mSafeMin.y - (kind == eGauge::AmmoOnly ? FUEL_BAR_HEIGHT : 0.0f);
    mFuelAmmoGauge = addWidget(mControlsRoot.get(), new cFuelAmmoComponent(kind == eGauge::FuelAndAmmo),
                               {.at = {getSafeSize().x * 0.5f, mGaugeHeight}, .z = HUD_Z});
    mFuelAmmoGauge->setAmmoValue(0.0f);
}

void cGameWorldZoduzoruzi::updateGauge(float dt)
{
    mFuelAmmoGauge->setFuelValue(mPlayerVehicle->getFuelNormalized());
    mFuelAmmoGauge->setAmmoValue(mPlayerVehicle->getAmmoNormalized());
    makeWayForMessages(*mFuelAmmoGauge, mGaugeHeight, dt);
}

void cGameWorldZoduzoruzi::makeWayForMessages(cWidget& widget, float usualHeight, float dt) const
{
    constexpr float DIVE = 200.0f, SPEED = 400.0f; // units, and units a second

    const sGuiVec2 position = widget.getPosition();
    widget.setPosition({position.x, moveTowards(position.y, usualHeight - (mMessageShown ? DIVE : 0.0f), SPEED * dt)});
}

sGuiVec2 cGameWorldZoduzoruzi::getSafeSize() const
{
    return mHudRoot->mSafeMax - mHudRoot->mSafeMin;
}

// --- missions -------------------------------------------------------------------------------------------------------

static void announceMissionDone(cDockLayout* hud, const sMission& mission, int slot)
{
    constexpr float DROP = 120.0f, LINE_HEIGHT = 40.0f;
    constexpr float STRIKE_DELAY = 0.6f, STRIKE_FADE = 0.2f, HOLD = 2.0f; // seconds

    playSound("sounds/missiondone.wav");
    for (size_t i = 0; i < hud->getChildCount(); i++)
        if (cWidget* earlier = hud->getChild(i); earlier->getTag() == DONE_BANNER_TAG)
            earlier->setPosition(earlier->getPosition() - sGuiVec2{0.0f, LINE_HEIGHT});

    cWidget* banner = addTile(hud, "images/mission_bg.png", MISSION_ROW_SIZE, slot, {.tag = DONE_BANNER_TAG});
    cLabel* label = addLabel(banner, formatText("%s", mission.getInfo(0).c_str()), FONT_TEXT,
                             {.at = {MISSION_TEXT_INDENT, centerOf(banner).y}, .anchor = ANCHOR_LEFT});
    const float width = std::max(MISSION_ROW_SIZE.x, label->getContentSize().x) + MISSION_TEXT_INDENT;
    banner->setPosition(belowTop(*hud, DROP) + sGuiVec2{0.5f * (MISSION_ROW_SIZE.x - width), 0.0f});

    fadeIn(strikeThrough(label), STRIKE_DELAY, STRIKE_FADE);
    AnimateInOutSprite(banner, 0.0f, HOLD);
}

/// Answers whether the mission is done.
bool cGameWorldZoduzoruzi::showObjective(cLabel* label, const sMission& mission)
{
    const int remaining = userData().getMissionCounter(mission.id);
    const cLocalizedString objective = formatText("%s", mission.getInfo(remaining).c_str());
    label->setTextIfChanged(objective);
    if (remaining == 0 && label->getChildCount() == 0)
        strikeThrough(label);
    return remaining == 0;
}

void cGameWorldZoduzoruzi::refreshMissionLabels()
{
    mMissionRowsOutdated = true; // one blast may count twenty kills, which are worth one chime
}

void cGameWorldZoduzoruzi::updateMissionRows()
{
    if (!std::exchange(mMissionRowsOutdated, false))
        return;
    int row = 0;
    for (int slot = 0; slot < cUserData::MISSION_SLOTS; slot++)
        if (const sMission* mission = getActiveMission(slot))
            drawMissionRow(*mission, slot, row++);
}

void cGameWorldZoduzoruzi::drawMissionRow(const sMission& mission, int slot, int row)
{
    constexpr float BOUNCE = 1.2f, PROGRESS_VOLUME = 0.3f;

    const sGuiVec2 left = {mHudRoot->mSafeMin.x, mHudRoot->mSafeMax.y - 20.0f - MISSION_ROW_SIZE.y * float(row)};
    cLabel*& label = mMissionLabels[slot];
    if (!label)
    {
        addTile(mHudRoot.get(), "images/mission_bg.png", MISSION_ROW_SIZE, slot,
                {.at = left + sGuiVec2{5.0f, 0.0f}, .anchor = ANCHOR_LEFT, .z = HUD_Z});
        label = addLabel(mHudRoot.get(), NO_TEXT, FONT_TEXT, {.z = HUD_Z});
    }
    const bool done = showObjective(label, mission);
    label->setPosition(left + sGuiVec2{MISSION_TEXT_INDENT + centerOf(label).x, 0.0f}); // it bounces about its middle

    if (!std::exchange(mMissionProgressed[slot], false))
        return;
    label->stopAllActions();
    label->runAction(AnimateBounceScale(BOUNCE));
    if (done)
        announceMissionDone(mHudRoot.get(), mission, slot);
    else
        playSound("sounds/missionprogress.wav")->setVolume(PROGRESS_VOLUME);
}

// --- health bars -----------------------------------------------------------------------------------------------------

void cGameWorldZoduzoruzi::addToHpComponentUpdateList(cActorDestroyable* actor)
{
    if (std::ranges::none_of(mHpComponents, [&](const auto& listed) { return listed.get() == actor; }))
        mHpComponents.emplace_back(actor);
}

void cGameWorldZoduzoruzi::updateHpComponents()
{
    std::erase_if(mHpComponents, [](const auto& actor) { return !actor; });
    for (size_t i = 0; i < mHpComponents.size(); i++)
        mHpComponents[i]->updateHpSlider();
}

// --- popups ---------------------------------------------------------------------------------------------------------

cWidget* cGameWorldZoduzoruzi::openPopup()
{
    if (mPauseMenu)
        mPauseMenu->removeFromParent();
    mPauseMenu = addWidget(mHudRoot.get(), new cWidget,
                           {.at = {DESIGN_CENTER.x, 0.5f * mHudRoot->mSafeMax.y}, .z = POPUP_Z, .tag = POPUP_TAG});
    makeModal(mPauseMenu.get());
    return mPauseMenu.get();
}

void cGameWorldZoduzoruzi::addPopupHeader(const cLocalizedString& title, float y)
{
    addSprite(mPauseMenu.get(), "images/results_header.png", {.at = {0.0f, y}});
    addLabel(mPauseMenu.get(), title, FONT_BILLBOARD, {.at = {0.0f, y}, .color = COLOR_GOLD});
}

void cGameWorldZoduzoruzi::createIngameMenu()
{
    createPauseMenu("HELP", HelpButton);
}

void cGameWorldZoduzoruzi::createPauseMenu(const cLocalizedString& middleText, eButtonTag middleTag)
{
    constexpr char BUTTON[] = "images/Button_200.png";

    const bool over = mPhase == ePhase::WaitingForResults;
    if (mPauseMenu && !over)
        return;

    cWidget* menu = openPopup();
    addSprite(menu, "images/pause_panel.png", {.at = {0, 28}});
    addLabel(menu, "PAUSED", FONT_BILLBOARD, {.at = {0, 187}});
    addRunButton(menu, BUTTON, "TO CAMP", {0, -93}, ToCampButton);
    addRunButton(menu, BUTTON, middleText, {0, 28}, middleTag);
    if (!over)
        pressOnBack(addRunButton(menu, BUTTON, "RESUME", {0, 116}, ResumeButton));
}

void cGameWorldZoduzoruzi::showHelpScreen()
{
    constexpr sGuiVec2 SIZE = {694.0f, 785.0f};

    cWidget* help = openPopup();
    help->setScale(std::min(getSafeSize().y / SIZE.y, 1.0f));
    addPanel(help, SIZE, {});
    addPopupHeader("HELP", 337.0f);
    addSprite(help, "images/Help.png", {.at = {7, 1}});
    addRunButton(help, "images/Button_200.png", "GOT IT", {0, -335}, ResumeButton);
}

// --- power-ups ------------------------------------------------------------------------------------------------------

static constexpr int ADD_HP_TAG = 1;

void cGameWorldZoduzoruzi::showPowerupUI()
{
    constexpr const char* POWERUPS[] = {"ADD HP", "POWERUP2", "POWERUP3"};

    auto* chooser = guiRoot()->addChild(new cDockLayout(eDockLayout::FitCenter, DESIGN_SIZE, true), eLayer::Popup);
    chooser->setEventHandler({this, &cGameWorldZoduzoruzi::onPowerupUIFinished}, this);
    addDimmer(chooser)->setTag(POPUP_TAG);
    addLabel(chooser, "ACTIVATE POWERUP", FONT_TEXT, {.at = {480, 400}});
    for (int i = 0; i < std::ssize(POWERUPS); i++)
        addWidget(chooser, new cButton(nullptr, POWERUPS[i], FONT_TEXT),
                  {.at = {280.0f + 200.0f * float(i), 300.0f}, .tag = ADD_HP_TAG + i})
            ->mOnPressed.addHandler({this, &cGameWorldZoduzoruzi::onPowerupButtonPressed}, this);
}

void cGameWorldZoduzoruzi::onPowerupButtonPressed(cButton* button)
{
    const int tag = int(button->getTag());
    addLabel(mHudRoot.get(), tag == ADD_HP_TAG ? "ADD HP ACTIVATED" : formatText("POWERUP%d ACTIVATED", tag), FONT_TEXT,
             {.at = {480.0f, mHudRoot->mSafeMax.y}, .anchor = ANCHOR_TOP, .z = HUD_Z, .color = COLOR_SIGNAL})
        ->runAction(after(1.0f, new cGuiRemove));
    mTimeScale = 1.0f;
    button->getParent()->removeFromParent();
}

bool cGameWorldZoduzoruzi::onPowerupUIFinished(cWidget* chooser, sGuiEvent& event)
{
    if (event.kind == eGuiEvent::TouchBegan)
    {
        mTimeScale = 1.0f;
        chooser->removeFromParent();
    }
    return true;
}
