// The cloud.

#include "game/app/cApplication.h"

#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/cSocialGaming.h"
#include "game/data/save/cUserData.h"

bool cApplication::isCloudSaveEnabled() const
{
    const cUserData* saveGame = cSingleton<cUserData>::mSingleton;
    // Without a save game there is nothing to sync, and the debug bit overrules the player's
    // setting.
    return saveGame && saveGame->mCloudSaveEnabled && !(mDebugFeatures & CloudSyncDisabled);
}

void cApplication::startSync()
{
    cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton;
    const bool reachable = service && *service->getLoggedInPlayerID() && mDevice->isConnectedToNetwork();
    // An empty player ID counts as not logged in. isCloudSaveEnabled is false without a save game,
    // so it has to stand before userData().
    if (reachable && isCloudSaveEnabled() && userData().mCloudState == eCloudState::Idle)
        userData().loadFromCloud();
}
