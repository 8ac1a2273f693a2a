#pragma once

#include "game/app/services/cSocialGaming.h"

/// The ID of the player who is signed in to the games service. Empty for nobody, also when there is no such service.
inline std::string getSignedInPlayer()
{
    cSocialGaming* service = cSingleton<cSocialGaming>::mSingleton;
    return service ? service->getLoggedInPlayerID() : "";
}
