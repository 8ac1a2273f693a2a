/*
 * Brings the game up, steps it frame by frame and takes it down again, with singletons as the
 * state its parts share. Launch goes from the engine through safe mode, settings, GUI and level of
 * detail to the states, and later steps lean on earlier ones. A frame drains the shell's events
 * into the GUI and then updates and draws, or only clears the screen while mRunning is off. The
 * level of detail goes from the settings through safe mode into shader preambles and render
 * options. A flag written at launch and at a change of level is erased once the menu has drawn a
 * whole frame.
 */
#include "game/app/cApplication.h"

#include "engine/audio/cAudioEngine.h"
#include "engine/core/random.h"
#include "engine/frame/cGameEngine.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/drawing/cGuiResourceLoader.h"
#include "engine/gui/sGuiEvent.h"
#include "engine/gui/widgets/cButton.h"
#include "engine/gui/widgets/cDockLayout.h"
#include "engine/io/cFileManager.h"
#include "engine/render/cRenderRoot.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/services/cCloudSave.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/cInHouseAds.h"
#include "game/app/services/cRatePrompt.h"
#include "game/app/services/cSocialGaming.h"
#include "game/app/states/cGSBase.h"
#include "game/app/states/cGSCartoon.h"
#include "game/app/states/cGSGame.h"
#include "game/app/states/cGSKillemallBase.h"
#include "game/app/states/cGSMenu.h"
#include "game/app/states/cGSSplash.h"
#include "game/app/states/cGSSurvivalBase.h"
#include "game/audio/cGameMusic.h"
#include "game/audio/cSoundMgr.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "h3d-bgfx/h3d.h"
#include "h3d-bgfx/hbTypes.h"
#include "platform/director/cDirector.h"
#include "platform/director/cGLView.h"
#include "platform/director/cGameControllers.h"
#include "platform/director/shellCalls.h"

#include <bgfx/bgfx.h>

using namespace Zelk;

static const char SETTINGS_SALT[] = "q7Wr3ckV9hav3nT5mZ2kD"; // makes the digest of the settings this game's own
static const char CLOUD_SALT[] = "c8Lm4vNw2rH7xk5Tz9Qb";     // and that of the copy in the cloud
static const char SAFE_MODE[] = "safemode";

static constexpr double FRAME_INTERVAL = 1.0 / 60.0; // seconds
static constexpr double POWER_SAVE_FRAME_INTERVAL = 1.0 / 30.0;
static constexpr float SHADOW_MAP_SIZE = 2048.0f; // pixels
static constexpr int HIGHEST_STORED_DETAIL = 100;

cApplication::cApplication(int levelOfDetail) : mLevelOfDetail(levelOfDetail)
{
    cSingleton<cApplication>::mSingleton = this;
}

cApplication::~cApplication()
{
    // The last state may still use all that follows, and save.
    if (cGameEngine* engine = cSingleton<cGameEngine>::mSingleton)
        engine->endStates();
    // Deleting a null singleton does nothing, so this list also serves after a launch that got
    // only part of the way.
    cButton::mOnPressedGlobal.removeHandler(&cGSSplash::OnButtonPressedGlobal);
    delete cSingleton<cSocialGaming>::mSingleton;
    delete cSingleton<cAdvertising>::mSingleton;
    delete cSingleton<cGameMusic>::mSingleton;
    delete cSingleton<cInHouseAds>::mSingleton;
    delete cSingleton<cSoundMgr>::mSingleton;
    delete cSingleton<cLightmapper>::mSingleton;
    delete cSingleton<cLevelResources>::mSingleton;
    delete cSingleton<cLevelResourceHelper>::mSingleton;
    delete cSingleton<cVoxelFileCache>::mSingleton;
    delete cSingleton<cResourceProject>::mSingleton;
    delete cSingleton<cGameEngine>::mSingleton;
    delete cSingleton<cAchievementData>::mSingleton;
    delete cSingleton<cUserData>::mSingleton;
    delete cSingleton<cGameData>::mSingleton;
    // The unique_ptr members are destroyed only after this body, so their destructors must not
    // reach for application() or for a singleton deleted above.
    cSingleton<cApplication>::mSingleton = nullptr;
}

// --- start, pause and return ----------------------------------------------------------------------------------------

bool cApplication::applicationDidFinishLaunching()
{
    seedRandom();
    const auto [width, height] = cGLView::get().getFrameSize();

    auto* engine = new cGameEngine(cGameEngine::ThreadedTasks);

    // Has to read the flag before the next line writes it anew, or each start would find its own
    // flag and run in safe mode.
    checkSafeMode();
    writeSafeModeFlag(); // until the menu has been drawn

    new cConfig("config.dat", SETTINGS_SALT);
    mDevice = std::make_unique<cDeviceAndSystem>();
    updateAutoPowerSave();
    mCloudSave = std::make_unique<cCloudSave>(CLOUD_SALT);
    onConfigLoaded(config().load());

    cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    gui.setResourceLoader(new cGuiResourceLoader_cFile);
    gui.setWindow({width, height}, {}, getDPI());
    gui.setRootWidget(new cDockLayout);

    engine->setWindowSize(uint32_t(width), uint32_t(height));
    // Comes after onConfigLoaded, which fills mLevelOfDetail from the settings, and after
    // checkSafeMode, which may overrule that value.
    setupLevelOfDetail(false);

    registerStates();
    mRunning = true;
    return true;
}

void cApplication::registerStates()
{
    StateManager& states = cSingleton<cGameEngine>::mSingleton->mStateManager;
    states.registerState("splash", new cGSSplash);
    states.registerState("game", new cGSGame);
    states.registerState("menu", new cGSMenu);
    states.registerState("base", new cGSBase);
    states.registerState("cartoon", new cGSCartoon);
    states.registerState("killemallbase", new cGSKillemallBase);
    states.registerState("survivalbase", new cGSSurvivalBase);
    // The splash state is chosen before the event is raised, so states added by its handlers can't
    // be the first one unless a handler changes the state itself.
    states.changeState("splash");
    mStatesEvent.raiseNow(&states);
}

bool cApplication::applicationDidEnterBackground()
{
    if (cGameEngine* engine = cSingleton<cGameEngine>::mSingleton)
        engine->waitForTasks(); // no frame does so there, and input is still handled
    cDirector::get().pause();
    if (cAudioEngine* audio = cSingleton<cAudioEngine>::mSingleton)
        audio->handleApplicationPause();
    mRunning = false;
    // Tells whether the settings were written. quit ignores the result and ends the process either
    // way.
    return saveConfig();
}

void cApplication::applicationWillEnterForeground()
{
    cDirector::get().resume();
    if (cAudioEngine* audio = cSingleton<cAudioEngine>::mSingleton)
        audio->handleApplicationResume();
    if (cUserData* saveGame = cSingleton<cUserData>::mSingleton)
        saveGame->mCloud.startAnew(); // another phone may have played on
    mRunning = true;
}

void cApplication::quit()
{
    applicationDidEnterBackground();
    terminateProcessJNI();
}

// --- the frame ------------------------------------------------------------------------------------------------------

bool cApplication::step(float dt)
{
    cGameEngine* engine = cSingleton<cGameEngine>::mSingleton;
    if (!engine)
        return true;
    _checkMainThread("cApplication::step");

    if (mRunning)
        engine->beginFrame();
    if (!drainInput())
        return false;
    // A paused game still drains its input above, so events don't pile up, but nothing moves and
    // the screen is only cleared.
    if (mRunning)
        engine->updateAndRender(dt);
    else
        cSingleton<cGuiManager>::mSingleton->clearScreen();
    return true;
}

bool cApplication::drainInput()
{
    sShellEvent event;
    // With a key, an empty event and a touch in the queue, the key goes to the GUI, the empty
    // event is used up and ends the frame, and the touch is handled in the next one.
    while (cDirector::get().popEvent(event))
    {
        if (event.type == eShellEvent::None)
            return false; // what is behind it waits for the next frame
        // These events go on to the GUI as well. The count is read anew, so with two controllers
        // the loss of one changes nothing.
        if (event.type == eShellEvent::ControllerConnected || event.type == eShellEvent::ControllerDisconnected)
            updateAutoPowerSave();
        GuiPushEvent(event);
    }
    return true;
}

/// Who plays with a controller doesn't touch the screen; the system must not take that for idleness.
void cApplication::updateAutoPowerSave()
{
    mDevice->setAutoPowerSave(cGameControllers::get().getCount() == 0);
}

// --- settings -------------------------------------------------------------------------------------------------------

bool cApplication::saveConfig()
{
    if (!cSingleton<cConfig>::mSingleton)
        return false;
    // Comes first, so that what the handlers still change is in the tables when they are copied.
    // The two tables below only write into the config; the one save() at the end stores everything
    // together.
    mBeforeSaveEvent.raiseNow();
    config().setInt("LevelOfDetail", mLevelOfDetail);
    if (cAchievementData* table = cSingleton<cAchievementData>::mSingleton)
        table->saveToConfig();
    if (cUserData* saveGame = cSingleton<cUserData>::mSingleton)
        saveGame->saveToConfig();
    return config().save();
}

void cApplication::onConfigLoaded(bool loaded)
{
    mConfigLoaded = true;
    // Without stored settings mLevelOfDetail still has the constructor's value. It is stored here
    // and read back below, so both cases go the same way from there.
    if (!loaded)
    {
        config().setFloat(SETTING_SOUND_VOLUME, DEFAULT_SOUND_VOLUME);
        config().setFloat(SETTING_MUSIC_VOLUME, DEFAULT_MUSIC_VOLUME);
        config().setInt("ControlMethod", 1);
        config().setInt("LevelOfDetail", mLevelOfDetail);
        config().save();
    }

    if (cAudioEngine* audio = cSingleton<cAudioEngine>::mSingleton)
    {
        audio->setSoundSourceVolume(config().getFloat(SETTING_SOUND_VOLUME, DEFAULT_SOUND_VOLUME));
        audio->setMusicVolume(config().getFloat(SETTING_MUSIC_VOLUME, DEFAULT_MUSIC_VOLUME));
    }
    // Reads the power save setting from the config, so it can't run before the settings are
    // loaded.
    applyFrameRate();

    config().getInt("LevelOfDetail", &mLevelOfDetail);
    cLogger::logInternal(eLogSeverity::ImportantInfo, "detail: load Detail : %d", mLevelOfDetail);
    // The bound is wider than the levels there are: a stored 50 stays 50, counts as Ultra in
    // getDetail and is saved as 50 again, while 250 becomes 100 and -1 becomes 0.
    mLevelOfDetail = std::clamp(mLevelOfDetail, 0, HIGHEST_STORED_DETAIL);

    mRatePrompt = std::make_unique<cRatePrompt>();
}

// --- level of detail ------------------------------------------------------------------------------------------------

void cApplication::setupLevelOfDetail(bool keep)
{
    // One entry for each level, in the order of eDetail; the parentheses mark two literals that
    // make a single entry. A level added to the enum needs an entry here and in SOFT_SHADOWS:
    // without one this table holds a null pointer, which std::string must not be given, and the
    // other a 0.
    static const char* const PREAMBLES[eDetail::Count] = {
        "#define _DISABLE_NORMAL_AND_PARALLAX\n#define _DISABLE_REFRACT\n",
        ("#define _FLAG_COLORING\n#define _DISABLE_NORMAL_AND_PARALLAX\n#define _FLAG_BLOOM\n"
         "#define _FLAG_BLOOM_NO_BLUR\n"),
        "#define _FLAG_COLORING\n#define _FLAG_VIGNETTE\n#define _FLAG_BLOOM\n",
        "#define _FLAG_SHADOWMAP\n#define _FLAG_COLORING\n#define _FLAG_VIGNETTE\n#define _FLAG_BLOOM\n",
    };

    // Overwrites the member itself, so the lowest level is also what the next saveConfig stores,
    // and it remains after safe mode has ended.
    if (!keep && mSafeMode)
        mLevelOfDetail = eDetail::Low;
    mPipelineName = "forward.pipeline";

    constexpr float SOFT_SHADOWS[eDetail::Count] = {1.7f, 1.7f, 1.6f, 1.0f}; // only the highest has real ones besides
    cLightmapper::mStrengthMultiplier = SOFT_SHADOWS[getDetail()];

    const std::string preamble = std::string(PREAMBLES[getDetail()]) + "#define _DISABLE_HW_SHADOW_PCF\n";
    if (cRenderRoot* render = cSingleton<cRenderRoot>::mSingleton)
    {
        // Lower levels leave the option at its last value; their preambles don't define
        // _FLAG_SHADOWMAP.
        if (getDetail() == eDetail::Ultra)
            render->setOption(eRenderOption::ShadowMapSize, SHADOW_MAP_SIZE);
        render->setShaderPreambles(preamble.c_str(), preamble.c_str(), preamble.c_str());
        render->setPipelinePreamble(preamble.c_str());
        render->setOption(eRenderOption::SkipTopMips, float(mMipSkip));
        render->setOption(eRenderOption::PlainShadowSampling, 1.0f);
    }

    constexpr uint32_t detailed = BGFX_RESET_HIDPI | BGFX_RESET_DEPTH_CLAMP;
    cGameEngine& engine = *cSingleton<cGameEngine>::mSingleton;
    const uint32_t flags = engine.getBgfxResetFlags();
    // Touches only these two bits: the lowest level clears both, the others set both, and the
    // remaining reset flags pass through unchanged.
    engine.setBgfxResetFlags(getDetail() == eDetail::Low ? flags & ~detailed : flags | detailed);
}

void cApplication::changeLevelOfDetail(int level)
{
    // Has to be stored before anything is changed, since a crash leaves no later chance. Menu
    // frames erase it again as they do after a launch.
    writeSafeModeFlag(); // the phone may not survive the new shaders
    mLevelOfDetail = level;
    setupLevelOfDetail(false);
    // What is loaded was built with the old preambles. Unloading keeps the handle, so the search
    // can go on from it, and the resource can be loaded again with the new ones. The search starts
    // at 0 and ends when it returns 0.
    for (int type : {h3dBgfx::ResourceTypes::Pipeline, h3dBgfx::ResourceTypes::Shader})
        for (int resource = 0; (resource = h3dGetNextResource(type, resource));)
            h3dUnloadResource(resource);
}

eDetail::Enum cApplication::getDetail() const
{
    return eDetail::Enum(std::clamp<int>(mLevelOfDetail, eDetail::Low, eDetail::Ultra));
}

void cApplication::setPowerSave(bool on)
{
    // Has to come before applyFrameRate, which reads the setting back. The config is only changed
    // in memory here and stored with the next save.
    config().setInt("PowerSaveMode", on);
    applyFrameRate();
}

bool cApplication::isPowerSaveOn() const
{
    return config().getInt("PowerSaveMode", 0) != 0;
}

void cApplication::applyFrameRate()
{
    cDirector::get().setAnimationInterval(isPowerSaveOn() ? POWER_SAVE_FRAME_INTERVAL : FRAME_INTERVAL);
}

// --- safe mode ------------------------------------------------------------------------------------------------------

void cApplication::checkSafeMode()
{
    // Any content counts as a flag; its value isn't looked at.
    if (cSingleton<cFileManager>::mSingleton->loadPersistentData(SAFE_MODE)->getSize() != 0)
        mSafeMode = true;
}

bool cApplication::writeSafeModeFlag()
{
    const int32_t flag = 1;
    // Set even when the write below fails, so that a later erase is still tried.
    mSafeModeFlagWritten = true;
    // Starts the count of menu frames anew: a frame begun before the change says nothing about the
    // new level.
    mMenuFrameBegun = false;
    return cSingleton<cFileManager>::mSingleton->savePersistentData(SAFE_MODE, &flag, sizeof flag);
}

void cApplication::eraseSafeModeFlag()
{
    if (!mSafeModeFlagWritten)
        return;
    cSingleton<cFileManager>::mSingleton->erasePersistentData(SAFE_MODE);
    // From here on setupLevelOfDetail no longer forces the lowest level, so the player's choice
    // holds again.
    mSafeMode = false;
    mSafeModeFlagWritten = false;
}

/// What kills a phone is mostly the first draw with the shaders of the chosen level, and that is the menu's.
void cApplication::onMenuFrame()
{
    // The first call finds false, sets the mark and erases nothing. The second finds true, which
    // means the frame between them was completed. Later calls end at the check in
    // eraseSafeModeFlag, until a new flag is written.
    if (std::exchange(mMenuFrameBegun, true)) // the last one has been drawn and submitted
        eraseSafeModeFlag();
}
