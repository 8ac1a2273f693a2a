/*
 * Brings the program from an empty screen to the menu, one stage after another in update. The
 * package is mounted first, then the splash picture appears, then the settings must have arrived.
 * If they hold no measurement yet, thirty frames with a benchmark viewport choose the level of
 * detail. After that a single long frame in boot creates the services and data and asks for the
 * menu. mFrameCounter serves both the measurement and the wait before boot, and starts again in
 * between.
 */
#include "game/app/states/cGSSplash.h"

#include "engine/frame/cGameEngine.h"
#include "engine/gui/widgets/cViewport3D.h"
#include "engine/io/cFileManager.h"
#include "engine/io/cPackage.h"
#include "engine/render/cRenderNodeCamera.h"
#include "game/app/cApplication.h"
#include "game/app/gameClasses.h"
#include "game/app/services/cAdvertising.h"
#include "game/app/services/cInHouseAds.h"
#include "game/app/services/cSocialGaming.h"
#include "game/app/widgets/cCursor.h"
#include "game/app/widgets/layout.h"
#include "game/audio/cGameMusic.h"
#include "game/audio/sounds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/data/save/settings.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "platform/director/shellCalls.h"

#include <numeric>

using namespace Zelk;

static constexpr int BOOT_FRAME = 3;          // the picture has been drawn twice by then
static constexpr float WIDE_ASPECT = 1.55f;   // width / height above which the wide picture fits better
static const sGuiVec2 BASE_SIZE = {960, 640}; // layout units
static constexpr float CLICK_VOLUME = 0.4f;

static const char MEASURED[] = "AutoDetail"; // a setting

static constexpr int FILLS_PER_FRAME = 25;                           // of the whole screen, by the benchmark's pipeline
static constexpr int OUTLIERS = 5;                                   // frames at either end, which don't count
// Twenty frames count, which makes 500 fills. At 60 frames a second they take 0.33 s and score
// 1500, which is level 3; at 50 the score is 1250 and the level 2; at 30 it is 750 and the level
// 0.
static constexpr float DETAIL_SCORES[] = {800.0f, 1100.0f, 1400.0f}; // fills a second; above each it is a level more

cGSSplash::cGSSplash() = default;
cGSSplash::~cGSSplash() = default;

void cGSSplash::onEnter(const char* previousState, const char* parameter)
{
    mShown = false;
    const std::string package = getApkExpansionFilenameJNI(getObbVersion());
    cSingleton<cFileManager>::mSingleton->loadPackage(package.c_str(), ePackageMode::HeaderInMemory);
}

void cGSSplash::update(float dt)
{
    if (!mShown)
    {
        // ShowSplash asks for a material and a picture by name, so it waits until the package can
        // be searched.
        if (!cSingleton<cFileManager>::mSingleton->isAllPackageLoaded())
            return;
        ShowSplash();
        mShown = true;
        return;
    }
    // Both the test for an earlier measurement and the loading of the save in boot read the
    // settings.
    if (!application().isConfigLoaded())
        return;

    mFrameCounter++;
    // chooseLevelOfDetail writes this setting, so the next update takes the other branch. The
    // comparison there is for equality, so that boot runs once even if further updates come before
    // the state changes.
    if (config().getInt(MEASURED, 0) == 0)
        measure(dt);
    else if (mFrameCounter == BOOT_FRAME)
        boot();
}

void cGSSplash::onExit(const char* nextState)
{
    endMeasuring(); // the application may end in the middle of it
    dismiss(mSplashLayout);
}

void cGSSplash::OnButtonPressedGlobal(cButton* button)
{
    playSound("sounds/button.wav")->setVolume(CLICK_VOLUME);
}

void cGSSplash::ShowSplash()
{
    // Set before the first widget of the splash is made.
    cWidget::setGlobalMaterial("default.gmt");
    mSplashLayout = guiRoot()->addChild(new cDockLayout(eDockLayout::FitCenter, BASE_SIZE, true), eLayer::State, 0);
    cDockLayout* layout = mSplashLayout.get();
    addDimmer(layout, 1.0f, -1);

    // A 16:9 window has 1.78 and gets the wide picture; 3:2 with 1.5 and 4:3 with 1.33 get the
    // other.
    const bool wide = getWindowAspect() > WIDE_ASPECT;
    cSprite* picture = addSprite(layout, wide ? "images/splash/splash_wide.jpg" : "images/splash/splash.jpg",
                                 {.at = (layout->mSafeMin + layout->mSafeMax) * 0.5f});
    const sGuiVec2 visible = layout->mSafeMax - layout->mSafeMin, size = picture->getContentSize();
    // The smaller ratio keeps the whole picture visible and undistorted. For 1920 by 1080 in an
    // area of 960 by 640 the ratios are 0.5 and 0.59, and 0.5 is taken.
    picture->setScale(std::min(visible.x / size.x, visible.y / size.y));

    cCursor::install();
    mFrameCounter = 0;
}

// --- the measurement ------------------------------------------------------------------------------------------------

void cGSSplash::measure(float dt)
{
    if (mFrameCounter == 1)
        beginMeasuring();
    if (mFrameCounter < MEASURED_FRAMES)
    {
        // The counter is already 1 at the first call, so slot 0 keeps its zero. Sorting brings it
        // to the front, where it falls among the outliers.
        mFrameTimes[mFrameCounter] = dt;
        return;
    }
    endMeasuring();
    chooseLevelOfDetail();
    // Starts the wait for BOOT_FRAME anew, so the picture is drawn again before the long frame.
    mFrameCounter = 0;
}

void cGSSplash::beginMeasuring()
{
    using Camera = cRenderNodeCamera;
    mBenchmarkCamera = std::make_unique<Camera>(nullptr, cRenderResPipeline("benchmark.pipeline"),
                                                Camera::RelativeViewport | Camera::AutoAspect | Camera::ResizeBuffers);
    // The viewport gets a bare pointer to the camera, which this state owns.
    mBenchmarkViewport = guiRoot()->addChild(new cViewport3D(mBenchmarkCamera.get()));
}

void cGSSplash::endMeasuring()
{
    // The viewport goes before the camera that it points to.
    dismiss(mBenchmarkViewport);
    mBenchmarkCamera.reset();
}

void cGSSplash::chooseLevelOfDetail()
{
    // Sorted, the fastest and slowest frames lie at the ends, and the sum below skips five on each
    // side.
    std::ranges::sort(mFrameTimes);
    const float seconds = std::accumulate(mFrameTimes.begin() + OUTLIERS, mFrameTimes.end() - OUTLIERS, 0.0f);
    const float score = FILLS_PER_FRAME * (MEASURED_FRAMES - 2 * OUTLIERS) / seconds;
    cLogger::logInternal(eLogSeverity::ImportantInfo, "benchmark: %.1f fillscreen/sec", score);

    // Counts the steps that the score exceeds, which gives 0 to 3. A score equal to a step does
    // not pass it.
    const int level = int(std::ranges::count_if(DETAIL_SCORES, [&](float step) { return score > step; }));
    cLogger::logInternal(eLogSeverity::ImportantInfo, "set detail:%d", level);
    application().mLevelOfDetail = level;
    application().setupLevelOfDetail(true);

    // At once: should this level be too much for the device, a second measurement would undo safe mode.
    config().setInt(MEASURED, 1);
    application().saveConfig();
}

// --- the boot -------------------------------------------------------------------------------------------------------

static void createPlaylist()
{
    auto* music = new cGameMusic;
    for (const char* track :
         {"music/bigwheels.ogg", "music/country.ogg", "music/paradise.ogg", "music/letsdrive.ogg", "music/thunder.ogg"})
        music->addMusic(track);
    music->setMenuMusic("music/main_menu.ogg");
    music->done();
}

static void startGamesService()
{
    auto* service = new cSocialGaming;
    // Binds to the cloud part of the user data, so cUserData must have been created before.
    service->mSignedInEvent.addHandler({&userData().mCloud, &cCloudSync::startSync}, &userData().mCloud);
}

/// One long frame. Everything made here lives until the application ends.
void cGSSplash::boot()
{
    // No pointers are kept here; later lines reach the objects through calls such as userData()
    // and gameData(). An object therefore has to be made before the first line that uses it, as
    // cUserData is before loadFromConfig.
    new cResourceProject("levels/");
    new cGameData;
    new cUserData;
    userData().loadFromConfig();

    new cVoxelFileCache;
    new cLevelResources;
    new cLevelResourceHelper;
    gameData().loadAll();

    new cLightmapper;
    (new cSoundMgr)->loadTypes("sounds/Sounds.json");
    new cInHouseAds("inhouseads.json");
    createPlaylist();

    registerGameClasses();
    cWidget::setGlobalFont(FONT_TEXT);
    cButton::mOnPressedGlobal.addHandler(&cGSSplash::OnButtonPressedGlobal, this);

    new cAdvertising;
    startGamesService();

    new cAchievementData; // listens to the games service
    achievements().setupAchievements();

    startGame();
}

void cGSSplash::startGame()
{
    // Goes to the state manager directly, without a loading window: the splash picture covers the
    // screen until onExit dismisses it.
    cSingleton<cGameEngine>::mSingleton->mStateManager.changeState("menu");
}
