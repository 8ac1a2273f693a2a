#pragma once

#include "game/app/services/cCloudSave.h"
#include "game/app/services/cDeviceAndSystem.h"
#include "game/app/services/cSocialGaming.h"
#include "tests/game/data/save/SaveFixture.h"
#include "tests/support/Phone.h"

/// The save game with the services of a phone.
class CloudFixture : public cPhone, public SaveFixture
{
protected:
    /// As the sign-in does, in a menu.
    static void sync()
    {
        userData().mCloud.startSync();
        answer();
        userData().mCloud.mergeCopy();
    }

    cDeviceAndSystem mDevice;
    std::optional<cCloudSave> mStorage{"salt"}; // a new one has forgotten what was asked
    cSocialGaming mService;
};
