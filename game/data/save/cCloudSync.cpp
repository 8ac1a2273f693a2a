#include "game/data/save/cCloudSync.h"

#include "game/app/cApplication.h"
#include "game/app/services/cCloudSave.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/data/save/saveBlob.h"
#include "game/data/save/signedInPlayer.h"

using namespace Zelk;

static bool isOnline()
{
    cDeviceAndSystem* device = cSingleton<cDeviceAndSystem>::mSingleton;
    return device && device->isConnectedToNetwork();
}

static bool isDisabledByShell()
{
    const cApplication* application = cSingleton<cApplication>::mSingleton;
    return application && application->isCloudSyncDisabled();
}

void cCloudSync::startSync()
{
    if (mState != eState::Unknown || !mSaveGame.mCloudSaveEnabled || isDisabledByShell())
        return;
    mPlayerID = getSignedInPlayer();
    if (mPlayerID.empty() || !isOnline())
        return;
    mState = eState::Awaited;
    cSingleton<cCloudSave>::mSingleton->loadData(saveBlob::NAME, {this, &cCloudSync::onCloudLoadFinished}, nullptr);
}

void cCloudSync::onCloudLoadFinished(bool success, cCloudSaveData* data, cSmartPtrBase* context)
{
    if (mState != eState::Awaited)
        return;
    if (!success || getSignedInPlayer() != mPlayerID) // then nobody knows whose copy this is
    {
        mState = eState::Unknown;
        return;
    }
    if (!data) // there is a copy, but it is damaged: neither merge it nor write over it
        return leaveAlone();
    mState = eState::HeldBack;
    mCopy = data->mData;
}

void cCloudSync::mergeCopy()
{
    if (mState != eState::HeldBack)
        return;
    mState = eState::Merged;
    mSaveGame.mergeCloudCopy(std::exchange(mCopy, {}));
}

void cCloudSync::leaveAlone()
{
    mState = eState::LeftAlone;
}

void cCloudSync::setEnabled(bool enabled)
{
    mSaveGame.mCloudSaveEnabled = enabled;
    mState = eState::Unknown;
    startSync();
}

void cCloudSync::send(const void* saveGame, uint32_t size)
{
    if (mState == eState::Merged && getSignedInPlayer() == mPlayerID)
        cSingleton<cCloudSave>::mSingleton->saveData(saveBlob::NAME, saveGame, size, {}, nullptr);
}
