#include "game/app/states/cGSSplash.h"

#include "engine/frame/cGameEngine.h"
#include "engine/gui/cGuiManager.h"
#include "engine/gui/widgets/cSprite.h"
#include "engine/io/cFileManager.h"
#include "engine/io/cPackage.h"
#include "game/app/cApplication.h"
#include "game/app/gameClasses.h"
#include "game/app/services/cAdmob.h"
#include "game/app/services/cChartboost.h"
#include "game/app/services/cInHouseAds.h"
#include "game/app/services/cSocialGaming.h"
#include "game/app/services/cUnityAds.h"
#include "game/data/records/cGameData.h"
#include "game/data/save/cAchievementData.h"
#include "game/data/save/cUserData.h"
#include "game/level/nodes/cLevelResourceHelper.h"
#include "game/level/nodes/cResourceProject.h"
#include "game/level/terrain/cLevelResources.h"
#include "game/level/terrain/cLightmapper.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "platform/director/shellCalls.h"

using namespace Zelk;

static constexpr int BOOT_FRAME = 3;          // the picture has been drawn twice by then
static constexpr float WIDE_ASPECT = 1.55f;   // width / height above which the wide picture fits better
static const sGuiVec2 BASE_SIZE = {960, 640}; // layout units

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
        if (!cSingleton<cFileManager>::mSingleton->isAllPackageLoaded())
            return;
        mSplashLayout = ShowSplash();
        mFrameCounter = 0;
        mShown = true;
        return;
    }
    if (!cSingleton<cApplication>::mSingleton->isConfigLoaded())
        return;

    if (++mFrameCounter == BOOT_FRAME)
        boot();
}

static void createLightmapper()
{
    constexpr float STRENGTH_BY_DETAIL[] = {1.7f, 1.7f, 1.6f, 1.0f}; // only the highest has real shadows besides
    const int detail = std::clamp(cSingleton<cApplication>::mSingleton->mLevelOfDetail, 0, 3);
    (new cLightmapper)->mStrengthMultiplier = STRENGTH_BY_DETAIL[detail];
}

static void startAdvertising()
{
    constexpr char NO_ID[] = "0"; // Java has the real ones
    cApplication* game = cSingleton<cApplication>::mSingleton;

    auto* chartboost = new cChartboost(NO_ID, NO_ID);
    chartboost->mRewardedVideoEvent.addHandler({game, &cApplication::onVideoAdFinishedChartboost}, &gDummyEventTarget);
    chartboost->mInterstitialFinishedEvent.addHandler({game, &cApplication::onFullscreeAdFinished}, &gDummyEventTarget);
    chartboost->cacheInterstitial(cChartboost::DEFAULT_LOCATION);
    chartboost->cacheRewardedVideoAd(cChartboost::DEFAULT_LOCATION);

    auto* unityAds = new cUnityAds(NO_ID);
    unityAds->mVideoFinishedEvent.addHandler({game, &cApplication::onVideoAdFinished}, &gDummyEventTarget);

    auto* admob = new cAdmob(NO_ID);
    admob->mInterstitialFinishedEvent.addHandler({game, &cApplication::onFullscreeAdFinished}, &gDummyEventTarget);
    admob->setInterstitialKey(NO_ID);
    admob->cacheInterstitial();
}

static void startGamesService()
{
    auto* service = new cSocialGaming;
    service->mSignedInEvent.addHandler({cSingleton<cApplication>::mSingleton, &cApplication::onLocalUserChanged},
                                       &gDummyEventTarget);
}

/// One long frame. Everything made here lives until the application ends.
void cGSSplash::boot()
{
    new cResourceProject("levels/");
    new cGameData;
    new cUserData;
    userData().loadFromConfig();
    cSingleton<cApplication>::mSingleton->startSync();

    new cVoxelFileCache;
    new cLevelResources;
    new cLevelResourceHelper;
    gameData().loadAll();

    createLightmapper();

    new cInHouseAds("inhouseads.json");
    registerGameClasses();
    startAdvertising();
    startGamesService();

    new cAchievementData; // listens to the games service
    achievements().setupAchievements();

    cSingleton<cGameEngine>::mSingleton->mStateManager.changeState("menu");
}

void cGSSplash::onExit(const char* nextState)
{
    if (mSplashLayout)
        mSplashLayout->removeFromParent();
    mSplashLayout.reset();
}

shared_ptr<cDockLayout> cGSSplash::ShowSplash()
{
    cGuiManager& gui = *cSingleton<cGuiManager>::mSingleton;
    const cGameEngine& engine = *cSingleton<cGameEngine>::mSingleton;
    cWidget::setGlobalMaterial("default.gmt");

    const shared_ptr<cDockLayout> layout(new cDockLayout(eDockLayout::FitCenter, BASE_SIZE, true));
    gui.getRootWidget()->addChild(layout.get(), 100, 0);

    const shared_ptr<cSprite> backdrop(new cSprite(gui.mWhiteImage.get()));
    backdrop->setScale(1000.0f);
    backdrop->setColor({0, 0, 0});
    layout->addChild(backdrop.get(), -1, 2);

    const bool wide = float(engine.getWindowWidth()) / float(engine.getWindowHeight()) > WIDE_ASPECT;
    const shared_ptr<cSprite> picture(new cSprite(wide ? "images/splash/splash_wide.jpg" : "images/splash/splash.jpg"));
    const sGuiVec2 visible = layout->mSafeMax - layout->mSafeMin;
    const sGuiVec2 size = picture->getContentSize();
    picture->setScale(std::min(visible.x / size.x, visible.y / size.y));
    picture->setPosition((layout->mSafeMin + layout->mSafeMax) * 0.5f);
    layout->addChild(picture.get(), 0, 1);
    return layout;
}
